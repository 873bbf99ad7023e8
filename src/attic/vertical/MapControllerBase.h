// What the parts of the vertical map share. A screen that shows the map derives its own controller from this.
#pragma once

#include "attic/map/LockedLocations.h"
#include "core/SystemManager.h"
#include "map/IMapLocation.h"
#include "resource/AssetManagerExt.h"

class ILevelModel;
class Texture;

namespace vertical {

class HiddenLayer;
class ScrollerMap;

// The locations, with the questions that only the vertical map asks.
class LocationModel : public LockedLocations {
public:
    int totalLocations() const { return maxLocation(); }
    int maxlevel() const;
    int getLocationByLevel(int level) const;
    std::optional<Point> getStartPositionLocation(int locId) const;
    std::vector<int> withNeighbours(int locId) const;
    std::vector<int> getListLocationForLoad(int level) const {
        return withNeighbours(getLocationByLevel(level));
    }
    bool checkOpenLocation(int level);

    bool openNewLocation = false;
    // The sky and the scroller of the map, for as long as one is shown.
    const HiddenLayer* hiddenLayer = nullptr;
    const ScrollerMap* scrollerMap = nullptr;
};

namespace MapControllerEvent {
// The ids of the locations whose views are to stay built.
constexpr Event<std::vector<int>> UPDATE_LOAD_LOCATIONS{"[MapControllerEvent]::update_load_locations"};
// A screen's controller sends this when a newly opened location is ready.
constexpr Event<const IMapLocation*> LOCATION_LOADED{"[MapControllerEvent]::move_hidden_layer"};
}

class MapControllerBase : public EventDispatcher {
public:
    static constexpr const char* LOG = "MapController";

    explicit MapControllerBase(SystemManager& systemManager) : _systemManager(systemManager) {}

    LocationModel& modelLocations() { return _modelLocations; }
    int playerLevel() const;
    bool mapIsMoved() const { return _mapIsMoved; }
    // The player has touched the level, or the avatar has reached it.
    virtual void mapPointSelected([[maybe_unused]] int level) {}

    // These count locations by their place in the list.
    virtual void showLocation(int index) { _currentLocationId = index; }
    void showLocationSafely(int index);
    void showLatestLocation();
    int getLocationIndexByLevel(int level) const { return _modelLocations.indexOfLevel(level); }
    int getLatestLocationIndex() const { return getLocationIndexByLevel(playerLevel()); }
    int currentLocationId() const { return _currentLocationId; }
    int lastSelectedLocation() const { return _lastSelectedLocation; }
    void setLastSelectedLocation(int index);

    bool isPointsLocked = false;

protected:
    SystemManager& _systemManager;
    bool _mapIsMoved = false;

private:
    LocationModel _modelLocations;
    int _currentLocationId = 0, _lastSelectedLocation = -1;
};

// What a screen gives the map. All of it must outlive the map.
struct MapSetup {
    MapControllerBase& controller;
    Pack pack; // "VerticalMap" over "CommonElements", loaded
    // The catalogue of levels, and what describes the font in the picture "digits". Without both the map
    // refuses to be built.
    ILevelModel* LevelModelType = nullptr;
    std::string (*MapPointBitmapFont)(const Texture& digits) = nullptr;
};

}
