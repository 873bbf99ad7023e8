#include "hud/friends/AskPermissionFriendPanel.h"

#include "framework/widgets/ZButton.h"
#include "social/InviteFriendsService.h"

void AskPermissionFriendPanel::assignView() {
    attach<ZButton>(buttonName).click([this] {
        getController<InviteFriendsService>()->askForPermisssionForFriends(forView([this](bool isGranted) {
            if (onUpdate)
                onUpdate(isGranted);
        }));
    });
    setVisible(false); // until somebody's friends can't be seen
}

void AskPermissionFriendPanel::updateTexts() {
    translate(descriptionName, descriptionText);
    translate(buttonName + ".txt", buttonText);
}

void AskPermissionFriendPanel::setVisible(bool isVisible) {
    if (viewObject())
        viewObject()->setVisible(isVisible);
}
