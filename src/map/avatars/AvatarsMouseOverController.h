// The faces of friends at their levels, one at each. A touch on it, or on the player's, brings up to two more
// who stand there as well; a touch elsewhere sends them away again. Its view is the layer of all points.
#pragma once

#include "map/avatars/MapAvatars.h"
#include "map/points/MapPoints.h"

class AvatarsMouseOverController : public Component {
public:
    using PointOf =
        std::function<std::shared_ptr<MapPoint>(int level)>; // where a friend of that level stands

    AvatarsMouseOverController(Pack pictures, PointOf pointOf);

    void initializePlayerAvatar(const MapPlayerAvatar& avatar); // before any friend is added
    void addFriend(const PlayerModel& player);                  // whose level is on this map

private:
    void assignView() override;
    void unassignView() override;
    std::shared_ptr<MapFriendAvatar> createFriendAvatar(const PlayerModel& player, int above);
    void placeInLand(MapFriendAvatar& avatar, const Rect& slot, int level, int above) const;
    void placeInEvent(MapFriendAvatar& avatar, const Rect& slot, int level, int above) const;
    void listen(const std::shared_ptr<DisplayObject>& avatar, int level);
    void showFriendsOnLevel(int level);

    const Pack _pictures;
    const PointOf _pointOf;
    const int _playerLevel;
    std::shared_ptr<DisplayObject> _playerAvatar, _selected;
    std::map<int, std::vector<std::string>> _notShown; // the ids of friends, by their levels
    std::vector<std::shared_ptr<MapFriendAvatar>> _extras;
};
