/*
 * Fills one friend's cell with first name, picture and VIP ribbon, when its view is assigned and
 * again at each refreshData.
 */
#include "hud/friends/FriendAvatarItem.h"

#include "framework/widgets/ImageLoader.h"
#include "platform/text/Text.h"
#include "player/PlayerModel.h"

FriendAvatarItem::FriendAvatarItem() {
    setViewClassName("CommonElements.TopListAvatarFriend");
    viewOptions.isScale = false;
}

void FriendAvatarItem::assignView() {
    _picture = &attach<ImageLoader>("AvatarFriend.ContainerAvatar");
    refreshData();
}

void FriendAvatarItem::refreshData() {
    // Without a view there are no parts to fill; assignView calls this again once there is one.
    if (!viewObject())
        return;
    const PlayerModel* user = dataProvider().value_or(nullptr);
    text("AvatarFriend.tfName").setText(user ? user->firstName() : "");
    part("AvatarFriend.VipAvatar").setVisible(user && user->isVIP());
    if (user)
        _picture->setUrl(user->photoURL());
}
