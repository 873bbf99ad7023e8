// Knows which location the map shows, goes from one to the next, and opens the level that the player chose.
#pragma once

#include "core/Lock.h"
#include "hud/panels/MapInterfaces.h"
#include "map/LocationModel.h"
#include "platform/basics/Geometry.h"

class LevelsModel;
class MePlayerModel;
class SystemManager;

class MapController : public EventDispatcher, public IMapController {
public:
    static constexpr const char* LOG = "MapController";
    struct Shown {
        int location; // in the list, from 0
        bool forChest;
    };
    static constexpr Event<Shown> SHOW_LOCATION{"showLocation"};
    static constexpr Event<Point> STOP_DRAG_MAP{"stop_drag_map"}; // where the map is as the finger lifts

    // The levels and the player must be registered before.
    explicit MapController(SystemManager& systemManager);

    LocationModel& modelLocations() { return _locations; }

    int currentLocationId() const override { return _currentLocationId; }
    void showLocationSafely(int location, bool isForChest) override; // the nearest one that there is
    void showNextLocation();
    void showPreviousLocation();
    // That of a new win on a secret path, the one picked by hand, or the player's. One that is shown already
    // is built anew.
    void showLatestLocation();
    bool noUpdateMapWhenLoadContentComplete = false; // for once it stays, where it is the right one
    int lastSelectedLocation() const { return _lastSelectedLocation; } // -1 where none was picked
    void forgetChoice() { setLastSelectedLocation(-1); }
    void finishedLocation();        // the next one is to be shown
    bool hasOpenedLocation() const; // by the last win, and the map has not led there yet
    int getLocationIndexByLevel(int level) const { return _locations.indexOfLevel(level); }
    int getLatestLocationIndex() const; // of the player's level
    bool isBeyondBaseContent() const;   // the player has come further than the lands that are installed
    int calculateLocationID() const;    // what showLatestLocation would show

    // Opens the level's entry dialog, or offers a life to a player who has none.
    void mapPointSelected(int level);
    void goToHomeLocation();

    bool mapIsMoved() const { return _pointsLock.isHeld(); } // by a finger, whose touch chooses no level
    Lock& pointsLock() { return _pointsLock; }

private:
    void showLocation(int location, bool isForChest);
    int chooseLocation();
    void submitStars();
    void setLastSelectedLocation(int location, const char* why = "");
    LevelsModel& levels() const;
    MePlayerModel& player() const;

    SystemManager& _systemManager;
    LocationModel _locations;
    Lock _pointsLock;
    int _currentLocationId = 0, _lastSelectedLocation = -1;
    int _lastStarsCount = 0;
    std::vector<Listener> _listeners;
};
