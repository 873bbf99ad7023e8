// The dialogs that sell coins, lives and offers.
#include "core/SystemManager.h"
#include "features/shop/BuyGoodsDialog.h"
#include "features/shop/BuyLifeDialog.h"
#include "features/shop/VIPDialog.h"
#include "features/shop/VipTopMenuControllerJS.h"
#include "features/shop/coins/CashShopDialog.h"
#include "features/shop/offers/FirstPaidDialog.h"
#include "features/shop/offers/OnePurchaseSaleDialogs.h"
#include "framework/dialogs/DialogManager.h"
#include "hud/panels/MapButtons.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "services/Online.h"
#include "shop/FirstPaidModel.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/VIPController.h"

// Gives the map its shop buttons: each entry has a name, an action and, where needed, a test that
// is asked anew instead of being stored as a result. The lambdas hold plain pointers and
// references to controllers, models and the system manager, so these must outlive the buttons.
static void addMapButtons(SystemManager& systemManager) {
    MapButtons& buttons = *systemManager.getModel<MapButtons>();
    DialogManager& dialogs = *systemManager.dialogManager();
    auto* vip = systemManager.getController<VIPController>();
    buttons.add({"BtnVip", [vip] { vip->showVIPDialog(); }});
    // A mark inside the VIP button, with no action of its own; its test follows the current
    // player, also after another account has logged in.
    buttons.add({"BtnVip.CheckVip", nullptr, [players = systemManager.getController<PlayerController>()] {
                     return players->mePlayerModel().isVIP();
                 }});
    // Needs both a social network and an available first-purchase offer. The press goes through
    // whenOnline, unlike that of the starter pack.
    buttons.add({"BtnSale", [&dialogs] { whenOnline([&dialogs] { dialogs.show(FirstPurchase{}); }); },
                 [&systemManager] {
                     Mobile& mobile = systemManager.getController<MobileController>()->mobile();
                     return !mobile.socialManager().isNoSocialNetwork() &&
                            systemManager.getModel<FirstPaidModel>()->isFirstPaidOfferAvailable();
                 }});
    buttons.add(
        {"BtnSaleStartPack", [&dialogs] { dialogs.show(StarterPack{}); },
         [sale = systemManager.getController<OnePurchaseSaleController>()] { return sale->isAvailable(); }});
    buttons.add({"BtnSaleHelloween", [&dialogs] { dialogs.show(SeasonalSale{}); },
                 [] { return false; }}); // no season is on
    // The tests above depend on these two sources, so their events tell the buttons that an answer
    // may have changed.
    buttons.follow(*systemManager.getModel<FirstPaidModel>(), FirstPaidModel::PAYED_STATE_CHANGED);
    buttons.follow(*systemManager.getController<OnePurchaseSaleController>(),
                   OnePurchaseSaleController::UPDATED_SALE_DATA);
}

// Expects the controllers and models used here to be registered already, the VIPController first
// of all, as the top menu's controller is built on a reference to it.
void registerShop(SystemManager& systemManager) {
    systemManager.registerController(
        std::make_shared<VipTopMenuControllerJS>(*systemManager.getController<VIPController>()));

    DialogManager& dialogs = *systemManager.dialogManager();
    // Each dialog is tied to the request that its class names in DialogFor, so showing a BuyLife
    // request opens BuyLifeDialog. A new dialog of the shop needs its line here.
    dialogs.bind<CashShopDialog>();
    dialogs.bind<BuyLifeDialog>();
    dialogs.bind<VIPDialog>();
    dialogs.bind<FirstPaidDialog>();
    dialogs.bind<StarterPackSaleDialog>();
    dialogs.bind<HalloweenSaleDialog>();
    dialogs.bind<ActionDialog>();
    dialogs.bind<BuyGoodsDialog>();

    addMapButtons(systemManager);
    Offerings& offerings = *systemManager.getModel<Offerings>();
    // True while the starter pack can still be bought, not once it has been. Passed on as a
    // function, so the answer is that of the moment when it is asked.
    const auto isStarterPackSold = [sale = systemManager.getController<OnePurchaseSaleController>()] {
        return sale->isAvailable();
    };
    offerings.offer(Occasion::FIRST_MAP, StarterPack{}, isStarterPackSold);
    offerings.offer(Occasion::IDLE_IN_LEVEL, StarterPack{}, isStarterPackSold);
    // Asks only the offer itself; the social network, which the map button also checks, plays no
    // part here.
    offerings.offer(
        Occasion::IDLE_IN_LEVEL, FirstPurchase{},
        [offer = systemManager.getModel<FirstPaidModel>()] { return offer->isFirstPaidOfferAvailable(); });
}
