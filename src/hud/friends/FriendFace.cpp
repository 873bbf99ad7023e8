/*
 * Shows a player's picture and VIP ribbon in a frame that stays hidden until show gets a player.
 */
#include "hud/friends/FriendFace.h"

#include "framework/widgets/ImageLoader.h"
#include "player/PlayerModel.h"

void FriendFace::assignView() {
    // Drawings name the picture's holder in either of two ways.
    _picture = &attach<ImageLoader>(hasPart("ContainerAvatar") ? "ContainerAvatar" : "ContainerAva");
    show(nullptr);
}

void FriendFace::show(const PlayerModel* player) {
    viewObject()->setVisible(player != nullptr);
    if (!player)
        return;
    _picture->setUrl(player->photoURL());
    part("VipAvatar").setVisible(player->isVIP());
}
