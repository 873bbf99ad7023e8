#include "game/top/TopFriendsDialog.h"

#include "game/top/TopFriendsList.h"

void TopFriendsDialog::beginView() {
    Dialog::beginView();
    attach(_friends = makeComponent<TopFriendsList>());
    _friends->initialize(assetManager(), viewContainer());
    fillFriends(*_friends);
    keep(_friends->on(TopFriendsList::UPDATE_PERMISSION_FRIEND, [this] { fillFriends(*_friends); }));
}

void TopFriendsDialog::fillFriends(TopFriendsList& list) {
    list.requestTop(level());
}

void TopFriendsDialog::centerDialog() {
    Dialog::centerDialog();
    if (guiView())
        _friends->centerBeside(*guiView());
}
