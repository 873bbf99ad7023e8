// The faces that stand at the levels: the player, who walks on after a win, and the friends.
#pragma once

#include "framework/components/GUIComponentExt.h"
#include "map/MapPoint.h"

class PlayerModel;

class MapPlayerAvatar : public GUIComponent {
public:
    MapPlayerAvatar();

    void stand(const MapPoint& point, bool isRaised); // raised above the stars
    // The stars of the level that was left fall, then it walks.
    void walk(MapPoint& from, const MapPoint& to, std::function<void()> arrived);

private:
    void assignView() override;
    Point placeAt(const MapPoint& point, bool isRaised) const;
};

// One friend at a level; a touch brings up to two more who stand there as well.
class MapFriendAvatar : public GUIComponent {
public:
    explicit MapFriendAvatar(const PlayerModel& player);

    void stand(const MapPoint& point, bool isPassed, int above);

private:
    void assignView() override;

    const PlayerModel& _player;
};

class MapFriends {
public:
    // The player's avatar stands for the friends at its own level; there may be none.
    MapFriends(Pack pictures, const MapPoints& points, const MapPlayerAvatar* me);

private:
    std::shared_ptr<MapFriendAvatar> show(const PlayerModel& player, int above);
    void listen(DisplayObject& avatar, int level);
    void showOthers(int level);

    Pack _pictures;
    const MapPoints& _points;
    const int _playerLevel;
    std::map<int, std::vector<const PlayerModel*>> _atLevel;
    std::vector<std::shared_ptr<MapFriendAvatar>> _shown, _others;
    std::vector<Listener> _listeners;
    bool _isTouched = false; // one of them, just now
};
