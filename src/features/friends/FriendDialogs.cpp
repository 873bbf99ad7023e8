#include "features/friends/FriendDialogs.h"

#include "core/Log.h"
#include "framework/dialogs/DialogManager.h"
#include "services/Online.h"
#include "social/FriendsController.h"

// What was promised for afterwards waits behind this dialog.
static void showNext(const ShowRequest& next) {
    if (next)
        SystemManager::getInstance()->dialogManager()->show(next);
}

BaseFriendDialog::Purpose InviteFriendDialog::purpose() const {
    return {RequestType::INVITE, languageManager()->get("invite_title"), "invite_text_1", "solve_friends_1"};
}

void InviteFriendDialog::hideStart() {
    showNext(arguments().next);
    BaseFriendDialog::hideStart();
}

BaseFriendDialog::Purpose AskResourceFriendDialog::purpose() const {
    return {RequestType::RESOURCE_ASK, languageManager()->get("ask_gift_from_friend"), "ask_resorces",
            "solve_friends_1", "Ask resource message"};
}

void AskResourceFriendDialog::hideStart() {
    showNext(arguments().next);
    BaseFriendDialog::hideStart();
}

// ---- Asking for lives

BaseFriendDialog::Purpose AskLifeFriendDialog::purpose() const {
    return {RequestType::LIFE_ASK, languageManager()->get("ask_life_friend_text"), "ask_life_tex_1",
            "solve_friends_2"};
}

void AskLifeFriendDialog::assignView() {
    BaseFriendDialog::assignView();
    attachSendButton("BtnAskShare", [this] { pressSendAndShare(); });
}

void AskLifeFriendDialog::updateTexts() {
    BaseFriendDialog::updateTexts();
    translate("BtnAskShare.txt", "send_and_share_btn");
}

void AskLifeFriendDialog::log(const std::string& step) const {
    Log::log(FriendsController::LOG, this, "AskLifeFriendDialog :: " + step);
}

void AskLifeFriendDialog::pressSend() {
    log("sendButton_onClick() player click button");
    whenOnline([this] {
        log("sendLifeFriends()");
        BaseFriendDialog::pressSend();
    });
}

void AskLifeFriendDialog::pressSendAndShare() {
    log("onSendAndShareButtonClick() player click button");
    whenOnline([this] {
        log("sendAndShare()");
        getController<FriendsController>()->askLifeFriendsAndShare(chosen(), beginSending());
    });
}

void AskLifeFriendDialog::pressPermission() {
    log("onPermissionClickHandler() player click button");
    whenOnline([this] {
        log("permissionHandler()");
        BaseFriendDialog::pressPermission();
    });
}

void AskLifeFriendDialog::permissionAnswered(bool isGranted) {
    log("getPermissionClickHandler()");
    BaseFriendDialog::permissionAnswered(isGranted);
}
