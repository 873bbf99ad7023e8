/*
 * Adds to the picker what single dialogs need: two of them show what was promised for afterwards
 * as they begin to hide, and the one for lives gets a button that also shares.
 */
#include "features/friends/FriendPickers.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ZButton.h"
#include "social/FriendsController.h"

// What was promised for afterwards waits behind this dialog.
static void showNext(const ShowRequest& next) {
    if (next)
        SystemManager::getInstance()->dialogManager()->show(next);
}

void InviteFriendDialog::hideStart() {
    showNext(arguments().next);
    FriendPicker::hideStart();
}

void AskResourceFriendDialog::hideStart() {
    showNext(arguments().next);
    FriendPicker::hideStart();
}

void AskLifeFriendDialog::assignView() {
    // The base goes first: it makes the choice that attachSendButton() reads, and empties the list
    // of buttons that this one joins.
    FriendPicker::assignView();
    attachSendButton("BtnAskShare",
                     [this] { getController<FriendsController>()->askLifeFriendsAndShare(chosen()); });
}

void AskLifeFriendDialog::updateTexts() {
    FriendPicker::updateTexts();
    translate("BtnAskShare.txt", "send_and_share_btn");
}
