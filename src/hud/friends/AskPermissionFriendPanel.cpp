/*
 * Asks for access to the player's friends on a click and dispatches the answer as ANSWERED. The
 * panel starts hidden and doesn't react to the answer itself; that is left to whoever listens.
 */
#include "hud/friends/AskPermissionFriendPanel.h"

#include "framework/widgets/ZButton.h"
#include "social/InviteFriendsService.h"

void AskPermissionFriendPanel::assignView() {
    attach<ZButton>(buttonName).click([this] {
        getController<InviteFriendsService>()->askForPermisssionForFriends(
            forView([this](bool isGranted) { dispatch(ANSWERED, isGranted); }));
    });
    setVisible(false); // until somebody's friends can't be seen
}

void AskPermissionFriendPanel::updateTexts() {
    translate(descriptionName, _descriptionText);
    translate(buttonName + ".txt", buttonText);
}

// The key is kept even without a view, for updateTexts to read later; with one, the text changes
// at once.
void AskPermissionFriendPanel::setDescriptionText(std::string key) {
    _descriptionText = std::move(key);
    if (viewObject())
        updateTexts();
}

// Unlike the text, this is not remembered when there is no view.
void AskPermissionFriendPanel::setVisible(bool isVisible) {
    if (viewObject())
        viewObject()->setVisible(isVisible);
}
