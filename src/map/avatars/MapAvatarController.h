// The player's face on the map. After a win it waits until the player has read everything, lets the stars
// fall on the level that was won, walks to the next one and opens it. Its view is the layer of all points.
#pragma once

#include "map/avatars/MapAvatars.h"
#include "map/points/MapPoint.h"

class MapAvatarController : public Component {
public:
    static constexpr Event<> MAP_AVATAR_IS_MOVED{"map_avatar_is_moved"},
        MAP_AVATAR_IS_STOPED{"map_avatar_is_stoped"};

    struct Walk {
        std::shared_ptr<MapPoint> to;
        // Where there is one, it is played before the stars and calls back at its end.
        std::function<void(std::function<void()> done)> reveal;
        // Where there is one, it takes the place of opening the level.
        std::function<void()> onAvatarMoveComplete;
    };

    // `mayWalk` is asked when nothing else is in the way; after a no the avatar stays for good.
    MapAvatarController(Pack pictures, std::function<bool()> mayWalk);

    MapPlayerAvatar& playerAvatar() const { return *_avatar; }

    void startOnMapPoint(std::shared_ptr<MapPoint> point, bool isRaised);
    void moveToMapPoint(Walk walk);
    void stayToMapPoint(); // opens the level that it stands on, as if it had walked there
    void dropStars();      // on the level that it stands on, where no level is left to walk to

private:
    void assignView() override;
    Point fitTo(const MapPoint& point, bool isRaised);
    void start();
    void walk();
    void arrive();

    const Pack _pictures;
    const std::function<bool()> _mayWalk;
    std::shared_ptr<MapPlayerAvatar> _avatar;
    std::shared_ptr<MapPoint> _point; // that it stands on or leaves
    Walk _walk;
};
