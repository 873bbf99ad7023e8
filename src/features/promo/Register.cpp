#include "features/promo/Register.h"

#include "core/SystemManager.h"
#include "features/promo/FakeIOSAdvertisementDialog.h"
#include "features/promo/InGameBanner.h"
#include "features/promo/Offers.h"
#include "features/promo/OffersReward.h"
#include "features/promo/PopupCrossPromoController.h"
#include "features/promo/PromoDialogs.h"
#include "features/promo/Promotion.h"
#include "features/promo/XPromoDialogController.h"
#include "framework/dialogs/DialogManager.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"

void registerPromo(SystemManager& systemManager) {
    systemManager.registerController(std::make_shared<Promotion>(systemManager));
    systemManager.registerModel(std::make_shared<InGameBanner>(systemManager));
    systemManager.registerModel(std::make_shared<Offers>(systemManager));
    systemManager.registerController(std::make_shared<PopupCrossPromoController>(systemManager));
    systemManager.registerController(std::make_shared<XPromoDialogController>(systemManager));

    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<PopupCrossPromo2>();
    dialogs.bind<PopupCrossPromo3>();
    dialogs.bind<PopupCrossPromoGreeting>();
    dialogs.bind<OffersReward>();
    dialogs.bind<LocationPromoDialog>();
    dialogs.bind<FakeIOSAdvertisementDialog>();

    Offerings& offerings = *systemManager.getModel<Offerings>();
    offerings.offer(Occasion::FIRST_MAP, BannerPromo{.isAtStart = true},
                    [banner = systemManager.getModel<InGameBanner>()] { return banner->canShowPromo(); });
    offerings.offer(Occasion::FIRST_MAP, OffersPromo{.isAtStart = true},
                    [offers = systemManager.getModel<Offers>()] { return offers->canShowPromo(); });
    const auto isMapDone = [sister = systemManager.getController<XPromoDialogController>()] {
        return sister->isMapDone() && sister->isLocationPromoAvailable();
    };
    offerings.offer(Occasion::FIRST_MAP, LocationPromo{}, isMapDone);
    offerings.offer(Occasion::IDLE_ON_MAP, LocationPromo{}, isMapDone);
}
