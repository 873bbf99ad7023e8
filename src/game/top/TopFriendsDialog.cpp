#include "game/top/TopFriendsDialog.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/ResizeManager.h"
#include "game/top/TopFriendsList.h"
#include "player/DialogRequests.h"

void TopFriendsDialog::beginView() {
    Dialog::beginView();
    attach(_friends = makeComponent<TopFriendsList>());
    _friends->initialize(assetManager(), viewContainer());
    if (hasComeIn() && _friends->viewObject())
        _friends->viewObject()->setAlpha(1);
    fillFriends(*_friends);
    keep(_friends->on(TopFriendsList::INVITE, [this] { inviteFriends(); }));
    keep(_friends->on(TopFriendsList::UPDATE_PERMISSION_FRIEND, [this] { fillFriends(*_friends); }));
    constexpr int AFTER_THE_LIST = -1; // which has its new size then
    keep(resizeManager()->on(ResizeManager::RESIZE, [this] { placeParts(); }, AFTER_THE_LIST));
}

// Also with a view that takes the place of one that was still moving in.
void TopFriendsDialog::showStart() {
    _friends->fade(true);
}

void TopFriendsDialog::hideStart() {
    if (_friends) // else it never was seen
        _friends->fade(false);
}

// It comes back before whatever else waits: that may lead on to the next level.
void TopFriendsDialog::inviteFriends() {
    if (comesBack())
        dialogManager()->stackAsFirst(request());
    dialogManager()->stackAsFirst(InviteFriends{});
    hide();
}

void TopFriendsDialog::fillFriends(TopFriendsList& list) {
    list.requestTop(level());
}

void TopFriendsDialog::placeParts() {
    Dialog::placeParts();
    if (guiView())
        _friends->centerBeside(*guiView());
}
