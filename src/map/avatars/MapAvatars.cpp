/*
 * Fills the avatar drawings with a photo and a VIP mark. The player's mark follows its model,
 * while a friend's photo and mark are copied at construction and stay as they were.
 */
#include "map/avatars/MapAvatars.h"

#include "framework/widgets/ImageLoader.h"
#include "player/PlayerController.h"

MapAvatar::MapAvatar(const char* view) {
    setViewClassName(view);
    viewOptions.isScale = false;
}

void MapPlayerAvatar::assignView() {
    MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
    attach<ImageLoader>(_drawing.photo).setUrl(player.photoBigURL());
    if (hasPart("WebAvatarMap"))
        part("WebAvatarMap").setVisible(false);
    const auto showVip = [this, &player] { part(_drawing.vip).setVisible(player.isVIP()); };
    // The listener runs only on a change, so showVip() is also called once directly for the first
    // state.
    keep(player.on(MePlayerModel::CHANGE, showVip));
    showVip();
}

MapFriendAvatar::MapFriendAvatar(const PlayerModel& player)
    : MapAvatar("CommonElements.AvatarFriendMap"),
      _photo(player.photoBigURL()),
      _isVIP(player.isVIP()) {}

void MapFriendAvatar::assignView() {
    attach<ImageLoader>("ContainerAvatar").setUrl(_photo);
    part("VipAvatar").setVisible(_isVIP);
}
