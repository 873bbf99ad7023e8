// The faces on the vertical map, and the player's walk from the level just won to the next.
#pragma once

#include "map/vertical/MapPoint.h"

namespace vertical {

class MapAvatarBase : public GUIComponent {
public:
    // From now on a tap fans out the friends of this point, and the next one folds them back.
    void addTouchListener(MapPoint& currentPoint);
    void removeTouchListener() { _touchListener = {}; }

protected:
    explicit MapAvatarBase(const char* view);

private:
    Listener _touchListener;
    bool _isNeedShowFriendsAvatars = true;
};

class MapPlayerAvatar : public MapAvatarBase {
public:
    MapPlayerAvatar() : MapAvatarBase("VerticalMap.AvaPlayerPointCat") {}

private:
    void assignView() override;
};

class MapFriendAvatar : public MapAvatarBase {
public:
    explicit MapFriendAvatar(const PlayerModel& player);

private:
    void assignView() override;

    const std::string _photo;
    const bool _isVIP;
};

// Its view is the layer of a location's points, which must outlive it.
class MapAvatarController : public Component {
public:
    static constexpr Event<> MAP_AVATAR_IS_MOVED{"map_avatar_is_moved"},
        MAP_AVATAR_IS_STOPED{"map_avatar_is_stoped"};
    // Shows whatever must be seen before the walk, and then calls `goOn`.
    using Reveal = std::function<void(std::function<void()> goOn)>;

    explicit MapAvatarController(MapSetup setup) : _setup(std::move(setup)) {}

    void startOnMapPoint(MapPoint& point, bool isPrevious);
    void moveToMapPoint(MapPoint& point, bool isMaxLevel = false, Reveal revealBonusPoints = nullptr);
    void stayToMapPoint(MapPoint& point);

private:
    void assignView() override;
    void unassignView() override;
    Point placeOn(MapPoint& point) const;
    void tryToMoveAvatar();
    void walk();
    void arrive();

    const MapSetup _setup;
    std::shared_ptr<MapPlayerAvatar> _playerAvatar;
    MapPoint *_previous = nullptr, *_target = nullptr;
    bool _isMaxLevel = false;
    Reveal _reveal;
    Listener _dialogsListener;
};

}
