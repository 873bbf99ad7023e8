// Other games that the player may try.
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "features/promo/InGameBanner.h"
#include "features/promo/PopupCrossPromoController.h"
#include "features/promo/PromoDialogs.h"
#include "features/promo/Promotion.h"
#include "features/promo/offers/Offers.h"
#include "features/promo/offers/OffersHelper.h"
#include "features/promo/offers/OffersReward.h"
#include "features/promo/sister/FakeIOSAdvertisementDialog.h"
#include "features/promo/sister/LocationPromoDialog.h"
#include "features/promo/sister/XPromoDialogController.h"
#include "framework/dialogs/DialogManager.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"
#include "resource/MobileBackloadAssetsUpdater.h"

// The conditions and callbacks hold plain pointers to the models, so the models must live as long
// as the offerings can call them. The banner and the offers also bring a callback that moves their
// own counter.
static void makeOffers(SystemManager& systemManager) {
    Offerings& offerings = *systemManager.getModel<Offerings>();
    auto* banner = systemManager.getModel<InGameBanner>();
    offerings.offer(
        Occasion::FIRST_MAP, BannerPromo{}, [banner] { return banner->canShowPromo(); },
        [banner] { banner->incrementShoPromoCounter(); });
    auto* offers = systemManager.getModel<Offers>();
    // initialised() is asked first because canShowPromo() logs a warning where there is no current
    // offer. An accepted list alone passes the first test, and the second then says no.
    offerings.offer(
        Occasion::FIRST_MAP, OffersPromo{},
        [offers] { return offers->initialised() && offers->canShowPromo(); },
        [offers] { offers->incrementShoPromoCounter(); });

    // Shared by both offers of the sister game, so that they agree on where the map ends. The one
    // for the first map also waits while the base content is in use.
    const auto isAtEndOfMap = [sister = systemManager.getController<XPromoDialogController>()] {
        return sister->isMapDone() && sister->isLocationPromoAvailable();
    };
    offerings.offer(Occasion::IDLE_ON_MAP, LocationPromo{}, isAtEndOfMap);
    offerings.offer(Occasion::FIRST_MAP, LocationPromo{}, [isAtEndOfMap] {
        return isAtEndOfMap() && !MobileBackloadAssetsUpdater::isBaseContentUsed();
    });
}

// The order matters: OffersHelper looks up Offers in its constructor, and makeOffers() needs
// InGameBanner, Offers and XPromoDialogController, so it comes last. The map, game, server, player
// and shop controllers must be registered before this call, as the constructors use them.
void registerPromo(SystemManager& systemManager) {
    DialogManager& dialogs = *systemManager.dialogManager();
    systemManager.registerModel(std::make_shared<InGameBanner>(dialogs));
    systemManager.registerModel(std::make_shared<Offers>(dialogs));
    systemManager.registerController(std::make_shared<OffersHelper>(systemManager));
    systemManager.registerController(std::make_shared<Promotion>(systemManager));
    systemManager.registerController(std::make_shared<XPromoDialogController>(systemManager));
    systemManager.registerController(std::make_shared<PopupCrossPromoController>(systemManager));

    dialogs.bind<PopupCrossPromo2>();
    dialogs.bind<PopupCrossPromo3>();
    dialogs.bind<PopupCrossPromoGreeting>();
    dialogs.bind<OffersReward>();
    dialogs.bind<LocationPromoDialog>();
    dialogs.bind<FakeIOSAdvertisementDialog>();

    makeOffers(systemManager);
}
