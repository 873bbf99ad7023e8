/*
 * Wires the lobby's buttons to what they open, and shows, hides or disables them as the state of
 * the game changes. Assigning the view attaches the offers, the invitation and the arrows. From
 * then on the invitation and the arrows refresh themselves through listeners, whereas the offers
 * are laid out only when the owning screen calls showOffers.
 */
#include "features/lobby/LobbyButtonsPanel.h"

#include "framework/dialogs/DialogManager.h"
#include "hud/panels/MapButtons.h"
#include "map/MapController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/CurrentMobile.h"
#include "services/Online.h"

static const SocialManager& network() {
    return mobile().socialManager();
}

void LobbyButtonsPanel::assignView() {
    addOffers();
    addInvitation();
    addArrows();
}

void LobbyButtonsPanel::addOffers() {
    for (const MapButton& button : getModel<MapButtons>()->all())
        if (button.press)
            attach<ZButton>("MapRightPanel." + button.name).click(button.press);
}

void LobbyButtonsPanel::showOffers() {
    std::map<float, DisplayObject*> column; // all, by the height at which they are drawn
    for (const MapButton& button : getModel<MapButtons>()->all()) {
        const std::string path = "MapRightPanel." + button.name;
        part(path).setVisible(button.isThere());
        // Two offers may be drawn at the same height. One that is there takes the entry, while a
        // hidden one only fills an empty entry, so that its height still counts as a free place.
        if (button.press && (button.isThere() || !column.contains(drawnPlace(path).y)))
            column[drawnPlace(path).y] = &part(path);
    }
    // Visible buttons take the heights from the top without gaps: with heights 100, 200 and 300
    // and the middle offer hidden, the button drawn at 300 moves to 200.
    auto place = column.begin();
    for (const auto& [height, button] : column)
        if (button->visible())
            button->setY((place++)->first);
}

void LobbyButtonsPanel::addInvitation() {
    ZButton& button = attach<ZButton>("SettingsButtons.BtnAddFriend").click([] {
        whenOnline([] { dialogManager()->show(InviteFriends{}); });
    });
    // Without a usable network the button disappears, but with nobody left to invite it stays and
    // is only disabled.
    const auto refresh = [&button] {
        button.viewObject()->setVisible(!network().isNoSocialNetwork() && !network().isSocOffline());
        button.setEnabled(getController<PlayerController>()->hasFriendToInvite());
    };
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, refresh));
    keep(mobile().on(Mobile::INTERNET_AVAILABLE_CHANGE, refresh));
    keep(getController<PlayerController>()->on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE, refresh));
    keep(dialogManager()->on(DialogConstants::HIDE_COMPLETE, refresh));
    refresh();
}

void LobbyButtonsPanel::addArrows() {
    auto& map = *getController<MapController>();
    _left = &attach<ZButton>("BtnLeft").click([&map] { map.showPreviousLocation(); });
    _right = &attach<ZButton>("BtnRight").click([&map] { map.showNextLocation(); });
    // Applies a state that was set before there was a view. Both arrows must be attached by now,
    // since the call dereferences them.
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
    // Without a view there are no arrows to change, so the flag alone is kept until assignView
    // applies it.
    if (!viewObject())
        return;
    _left->setEnabled(isEnabled);
    _right->setEnabled(isEnabled);
}
