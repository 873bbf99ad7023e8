/*
 * Tells the base dialog what each kind of request is called and which texts it shows, and leaves
 * the list and the choice to it. Asking for lives adds a button that sends and shares, and wraps
 * the base's steps in log entries: one at the press, another when whenOnline runs the action.
 */
#include "features/friends/FriendDialogs.h"

#include "core/Log.h"
#include "services/Online.h"
#include "social/FriendsController.h"

BaseFriendDialog::Purpose InviteFriendDialog::purpose() const {
    return {.type = RequestType::INVITE,
            .title = languageManager()->get("invite_title"),
            .description = "invite_text_1",
            .permissionText = "solve_friends_1",
            .next = arguments().next};
}

BaseFriendDialog::Purpose AskResourceFriendDialog::purpose() const {
    return {.type = RequestType::RESOURCE_ASK,
            .title = languageManager()->get("ask_gift_from_friend"),
            .description = "ask_resorces",
            .permissionText = "solve_friends_1",
            .messageOfATap = "Ask resource message",
            .next = arguments().next};
}

// ---- Asking for lives

BaseFriendDialog::Purpose AskLifeFriendDialog::purpose() const {
    // The two fields left out keep their defaults: the usual message for a tap, and nothing to
    // show afterwards.
    return {.type = RequestType::LIFE_ASK,
            .title = languageManager()->get("ask_life_friend_text"),
            .description = "ask_life_tex_1",
            .permissionText = "solve_friends_2"};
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
        // The qualified name goes straight to the base. A plain call would come back to this
        // override and ask again.
        BaseFriendDialog::pressSend();
    });
}

void AskLifeFriendDialog::pressSendAndShare() {
    log("onSendAndShareButtonClick() player click button");
    whenOnline([this] {
        log("sendAndShare()");
        // beginSending() is called in here and not at the press, so the buttons rest only once the
        // request is really being made.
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
    // Records that an answer came, not which; the base gets the answer itself.
    log("getPermissionClickHandler()");
    BaseFriendDialog::permissionAnswered(isGranted);
}
