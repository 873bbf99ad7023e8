// What every location has, of the lands or of an event: its drawing, its levels, the player who walks from
// one to the next, and the friends.
#pragma once

#include "map/IMapLocation.h"
#include "map/avatars/MapAvatarController.h"
#include "map/points/MapPoints.h"

class AvatarsMouseOverController;

class SubLocationMap : public GUIComponent, public IMapLocation {
public:
    static constexpr Event<> READY{"ready"}; // also when its drawing can't be had; it has no view then

    // Loads its pack, and then stands in `layer`, behind whatever is there.
    void build(std::shared_ptr<Container> layer);
    Rect size(); // of the land, without what juts out of it
    void update() override;
    const DisplayObject* view() const override { return viewObject().get(); }
    std::optional<float> playerX() const; // in the land's measure; none where the player is elsewhere
    bool isAvatarBehind() const;          // another device has won more since the land appeared

protected:
    // What the player's avatar does when the land appears.
    struct Way {
        enum Deed {
            STAND, // nothing is new here
            STARS, // those that were won fall on `from`; there is no level to go on to
            OPEN,  // the first level of a new land, where it stands
            WALK,  // from the level that was won to the next one, and open that
        } deed = STAND;
        std::shared_ptr<MapPoint> from; // where it stands at first; none where the player is elsewhere
        MapAvatarController::Walk walk = {};
    };

    explicit SubLocationMap(const std::string& name); // of its drawing and its pack

    void assignView() override;
    void unassignView() override;
    virtual std::shared_ptr<MapPoint> pointOf(int level) const { return _points->getPointByLevelId(level); }
    virtual Way wayAfterWin(int unlockedLevel); // which is 0 where no win is new
    virtual bool mayWalk() const { return true; }

    MapPoints& points() const { return *_points; }
    static int playerLevel();
    static int finalLevel();
    static Hold spinnerUnlessCurtain(std::string who);

private:
    std::shared_ptr<MapPoint> home() const; // the player's latest level; none where that is elsewhere
    void addPlayer();
    void walkStarted();
    void walkEnded();
    void showFriends();

    std::shared_ptr<MapPoints> _points;
    std::shared_ptr<MapAvatarController> _player; // none where the player is in another location
    std::shared_ptr<MapPoint> _lastHome;
    std::shared_ptr<AvatarsMouseOverController> _friends;
    std::vector<std::pair<std::string, int>> _friendsPlaces; // their ids and levels
    Hold _spinner, _touchHold, _backHold;
    Alive _alive;
};
