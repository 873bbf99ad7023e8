// The player's face on the vertical map, and its walk from the level just won to the next.
#pragma once

#include "attic/vertical/MapPoint.h"

namespace vertical {

// Its view is the layer of a location's points, which must outlive it.
class MapAvatarController : public Component {
public:
    static constexpr Event<> MAP_AVATAR_IS_MOVED{"map_avatar_is_moved"},
        MAP_AVATAR_IS_STOPED{"map_avatar_is_stoped"};
    // Shows whatever must be seen before the walk, and then calls `walk`.
    using Reveal = std::function<void(std::function<void()> walk)>;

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
    Listener _dialogsListener, _tapListener;
};

}
