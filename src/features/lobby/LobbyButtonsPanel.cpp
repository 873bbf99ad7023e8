#include "features/lobby/LobbyButtonsPanel.h"

#include "framework/dialogs/DialogManager.h"
#include "map/MapController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "services/Online.h"
#include "shop/FirstPaidModel.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/VIPController.h"
#include "shop/WheelOfFortuneController.h"

static const SocialManager& network() {
    return SystemManager::getInstance()->getController<MobileController>()->mobile().socialManager();
}

void LobbyButtonsPanel::assignView() {
    addOffers();
    addInvitation();
    addArrows();
}

void LobbyButtonsPanel::addOffers() {
    attach<ZButton>("MapRightPanel.BtnVip").click([] { getController<VIPController>()->showVIPDialog(); });
    attach<ZButton>("MapRightPanel.BtnWheel").click([] {
        if (network().isSocOfflineAndNoInitializing())
            dialogManager()->showConnectionErrorDialogServer();
        else
            whenOnline([] { dialogManager()->show(WheelOfFortune{}); });
    });
    attach<ZButton>("MapRightPanel.BtnSale").click([] {
        whenOnline([] { dialogManager()->show(FirstPurchase{}); });
    });
    attach<ZButton>("MapRightPanel.BtnSaleStartPack").click([] { dialogManager()->show(StarterPack{}); });
    attach<ZButton>("MapRightPanel.BtnSaleHelloween").click([] { dialogManager()->show(SeasonalSale{}); });
    part("MapRightPanel.BtnSaleHelloween").setVisible(false); // No season is on.

    const auto refresh = [this] { showOffers(); };
    keep(getController<PlayerController>()->on(PlayerController::ME_UPDATED, refresh));
    keep(getModel<FirstPaidModel>()->on(FirstPaidModel::PAYED_STATE_CHANGED, refresh));
    keep(getController<OnePurchaseSaleController>()->on(OnePurchaseSaleController::UPDATED_SALE_DATA,
                                                        refresh));
    showOffers();
}

void LobbyButtonsPanel::showOffers() {
    const std::pair<std::string, bool> offers[] = {
        {"BtnVip.CheckVip", getController<PlayerController>()->mePlayerModel().isVIP()},
        {"BtnWheel", getController<WheelOfFortuneController>()->isAvailable()},
        {"BtnSale",
         !network().isNoSocialNetwork() && getModel<FirstPaidModel>()->isFirstPaidOfferAvailable()},
        {"BtnSaleStartPack", getController<OnePurchaseSaleController>()->isAvailable()},
    };
    for (const auto& [name, isThere] : offers)
        part("MapRightPanel." + name).setVisible(isThere);
}

void LobbyButtonsPanel::addInvitation() {
    ZButton& button = attach<ZButton>("SettingsButtons.BtnAddFriend").click([] {
        whenOnline([] { dialogManager()->show(InviteFriends{}); });
    });
    const auto refresh = [&button] {
        button.viewObject()->setVisible(!network().isNoSocialNetwork() && !network().isSocOffline());
        button.setEnabled(getController<PlayerController>()->hasFriendToInvite());
    };
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, refresh));
    keep(getController<PlayerController>()->on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE, refresh));
    keep(dialogManager()->on(DialogConstants::HIDE_COMPLETE, refresh));
    refresh();
}

void LobbyButtonsPanel::addArrows() {
    auto& map = *getController<MapController>();
    _left = &attach<ZButton>("BtnLeft").click([&map] { map.showPreviousLocation(); });
    _right = &attach<ZButton>("BtnRight").click([&map] { map.showNextLocation(); });
    setNavigationButtonState(_areArrowsEnabled);
    keep(map.on(MapController::SHOW_LOCATION, [this] { showArrows(); }));
    showArrows();
}

// At the player's own land the right arrow only leads to the download of more.
void LobbyButtonsPanel::showArrows() {
    const MapController& map = *getController<MapController>();
    part("BtnLeft").setVisible(map.currentLocationId() > 0);
    part("BtnRight")
        .setVisible(map.currentLocationId() != map.getLatestLocationIndex() || map.isBeyondBaseContent());
}

void LobbyButtonsPanel::setNavigationButtonState(bool isEnabled) {
    _areArrowsEnabled = isEnabled;
    if (!viewObject())
        return;
    _left->setEnabled(isEnabled);
    _right->setEnabled(isEnabled);
}
