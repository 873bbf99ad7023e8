/*
 * Asks for permission to see the player's friends and passes the answer to onUpdate, if that is
 * set. The panel hides itself as soon as it gets its view.
 */
#include "hud/AskPermissionFriendPanel.h"

#include "framework/widgets/ZButton.h"
#include "social/FriendsController.h"

void AskPermissionFriendPanel::assignView() {
    attach<ZButton>("BtnOK").click([this] {
        getController<FriendsController>()->askForPermissionForFriends(forView([this](bool isGranted) {
            if (onUpdate)
                onUpdate(isGranted);
        }));
    });
    setVisible(false); // until somebody's friends can't be seen
}

void AskPermissionFriendPanel::updateTexts() {
    translate("txt", descriptionText);
    translate("BtnOK.txt", "ok_btn");
}

// Visibility is not remembered: a call that comes before there is a view has no effect.
void AskPermissionFriendPanel::setVisible(bool isVisible) {
    if (viewObject())
        viewObject()->setVisible(isVisible);
}
