/*
 * Connects the buttons around the map with their dialogs and decides which of them can be seen.
 * assignView() wires the clicks and subscribes to the events that can change an offer or a login,
 * then calls showOffers() and showFriends() once for the state at the start. Both work everything
 * out afresh from the controllers, so they can be called at any time while the view is there.
 */
#include "map/LobbyButtonsPanel.h"

#include "framework/dialogs/DialogManager.h"
#include "hud/Online.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "shop/FirstPaidModel.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/VIPController.h"
#include "shop/WheelOfFortuneController.h"
#include "social/SmartViralQueueController.h"

static Mobile& phone() {
    return SystemManager::getInstance()->getController<MobileController>()->mobile();
}

void LobbyButtonsPanel::assignView() {
    attach<ZButton>("MapRightPanel.BtnVip").click([] {
        dialogManager()->show(BuyVip{getController<VIPController>()->getCurrentVIP()});
    });
    attach<ZButton>("MapRightPanel.BtnWheel").click([] {
        whenOnline([] { dialogManager()->show(WheelOfFortune{}); });
    });
    attach<ZButton>("MapRightPanel.BtnSale").click([] {
        whenOnline([] { dialogManager()->show(FirstPurchase{}); });
    });
    attach<ZButton>("MapRightPanel.BtnSaleStartPack").click([] { dialogManager()->show(StarterPack{}); });
    part("MapRightPanel").setVisible(true);
    part("MapRightPanel.BtnSaleHelloween").setVisible(false);

    attach<ZButton>("SettingsButtons.BtnFb").click([] { phone().socialLogIn("fb"); });
    _invite = &attach<ZButton>("SettingsButtons.BtnAddFriend").click([] {
        whenOnline([] { dialogManager()->show(InviteFriends{}); });
    });
    // The panel needs its view before the button that opens it is attached, and it starts closed.
    _google.setViewObject(getViewChildByPath("SettingsButtons.PanelGoogle"));
    _google.opensWith(attach<ZButton>("SettingsButtons.BtnGoogle"));
    _google.close();

    keep(getController<PlayerController>()->on(PlayerController::ME_UPDATED, [this] { showOffers(); }));
    keep(getModel<FirstPaidModel>()->on(FirstPaidModel::PAYED_STATE_CHANGED, [this] { showOffers(); }));
    keep(getController<OnePurchaseSaleController>()->on(OnePurchaseSaleController::UPDATED_SALE_DATA,
                                                        [this] { showOffers(); }));
    // A login changes whether the player is a guest, which both the sale and the corner buttons
    // depend on.
    keep(phone().on(Mobile::MOBILE_AUTHORIZED, [this] {
        showOffers();
        showFriends();
    }));
    // Nothing here listens to the invitation queue itself, so the end of each dialog is the moment
    // to look at it again.
    keep(dialogManager()->on(DialogConstants::HIDE_COMPLETE, [this](Dialog*) { showFriends(); }));
    showOffers();
    showFriends();
}

void LobbyButtonsPanel::unassignView() {
    _google.setViewObject(nullptr);
    // The button was attached for the view that is going, so the pointer must not outlast it.
    _invite = nullptr;
}

void LobbyButtonsPanel::showOffers() {
    const MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
    const bool isGuest = phone().socialManager().isNoSocialNetwork();
    part("MapRightPanel.BtnVip.CheckVip").setVisible(player.isVIP());
    const std::pair<const char*, bool> offers[] = {
        {"BtnVip", getController<VIPController>()->getCurrentVIP() != nullptr},
        {"BtnWheel", getController<WheelOfFortuneController>()->isAvailable()},
        {"BtnSale", !isGuest && getModel<FirstPaidModel>()->isFirstPaidOfferAvailable()},
        {"BtnSaleStartPack", getController<OnePurchaseSaleController>()->isAvailable()},
    };
    constexpr float STEP = 150;
    float y = 0;
    for (const auto& [name, isThere] : offers) {
        // Buttons that are hidden take no room: with only BtnVip and BtnSale on offer, they stand
        // at 0 and 150, and BtnWheel lies unseen at 150 too.
        DisplayObject& button = part(std::string("MapRightPanel.") + name);
        button.setVisible(isThere);
        button.setY(y);
        y += isThere ? STEP : 0;
    }
}

// A guest can log in; whoever has done that can bring friends.
void LobbyButtonsPanel::showFriends() {
    const SocialManager& social = phone().socialManager();
    part("SettingsButtons.BtnFb")
        .setVisible(social.isNoSocialNetwork() && !social.isSocOfflineAndNoInitializing());
    // Guests and players who are offline don't see the invitation at all; with nobody left to
    // invite it stays in sight but is disabled.
    _invite->viewObject()->setVisible(!social.isNoSocialNetwork() && !social.isSocOffline());
    const auto& queue = *getController<SmartViralQueueController>();
    _invite->setEnabled(!queue.getAllInviteUsers(RequestType::INVITE).empty());
    part("SettingsButtons.BtnGoogle").setVisible(phone().gameService().authenticated());
}
