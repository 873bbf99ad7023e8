// A level on the map with all that it can show. No map of the game shows this yet.
#pragma once

#include "attic/map/Particles.h"
#include "map/points/MapPoint.h"

class LevelPreview;
class MapFriendAvatar;
class PlayerModel;

class FullMapPoint : public MapPoint {
public:
    using MapPoint::MapPoint;

    void showPreview(); // the shape of its board, on a card above it
    void hidePreview();
    void createShineForOpenLevel();            // sparks fly up from its preview, or else from itself
    void addFriend(const PlayerModel& player); // two at most

private:
    void unassignView() override;
    void removePreview();

    ParticleManager _sparks;
    std::shared_ptr<LevelPreview> _preview;
    std::vector<std::shared_ptr<MapFriendAvatar>> _friends;
};
