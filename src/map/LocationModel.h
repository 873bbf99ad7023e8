// The locations of the map, each with a run of levels, as "locations.json" lists them.
#pragma once

#include "platform/basics/Json.h"

#include <map>
#include <nlohmann/json.hpp>
#include <vector>

struct LocationVO {
    int locId = 0; // counted from 1
    int from = 0, to = 0;
    int x = 0, y = 0; // where its map begins
    int id = 0;
    bool lock = false; // friends would have to unlock it
};

class LocationModel {
public:
    static constexpr const char* LOG = "LocationModel";

    // A wrong list is refused whole, and the old one stays.
    void initList(const Json& file);

    const std::vector<LocationVO>& locations() const { return _locations; }
    const LocationVO* location(int locId) const { return find(&LocationVO::locId, locId); }
    int maxLocation() const { return static_cast<int>(_locations.size()); }
    int finalLevel() const { return _finalLevel; } // that the map offers; -1 before a list was read
    // Levels beyond the last one belong to its location; 0 for a level of none.
    int levelOfLocation(int level) const;
    int indexOfLevel(int level) const; // of its location in the list, or 0
    bool beginsLocation(int level) const { return levelOfLocation(level - 1) < levelOfLocation(level); }
    int firstLevelOfLocationByLocations(int locId) const; // 0 for an unknown location

    // The packs with a location's villains, and with the picture for its end.
    static std::string bossPack(int locId);
    static std::string finishedLocationPack(int locId);

    // Nothing uses the rest yet. Whatever is not found is 0.
    void setFinalLevel(int level) { _finalLevel = level; }
    void checkForMaxSafeLevel(int level); // the map ends at its safe level for a player who is not beyond it
    int checkLocationLevel(int level) const; // its location, also beyond the final level
    int lastLevelOfLocationByLocation(int locId) const;
    int firstLevelOfLocationBylevel(int level) const; // the id of the location that begins with it
    int lastLevelOfLocationByLevel(int level) const;  // the id of the location that ends with it
    int numLevelOfLocation(int id) const;
    const Json& homelocation() const { return _homeLocation; }
    const Json& eventLocations() const { return _eventLocations; }
    int playerLevel = 0; // as it was when the map was built

    // The part "Point_7", "Point_7_1" or "Point_7_2" of a layout of points, or the star's; null for none.
    static const Json& getPointConfig(int number, const Json& layout) {
        return child(layout, "Point_", number);
    }
    static const Json& getStarConfig(int number, const Json& layout) {
        return child(layout, "Star_", number);
    }

    // Locations that friends unlock, or that open after a time.
    struct Unlock {
        int level = 0;
        std::string friendID;
    };
    void initFriendsUnlock(const Json& records); // of {"level_id", "who_unlock_user_id"}
    const std::vector<Unlock>& getUnlockersFriend() const { return _unlocks; }
    std::vector<std::string> getCurrentLvlUnLockersIds() const;
    bool alreadyHelpedToUnLock(const std::string& friendID) const;
    std::vector<int> getUnlockers() const;            // the last levels of the locked locations but the last
    int getNumberLocationUnlockers(int number) const; // the id of the n-th locked location
    void setUnLocksConfig(Json config) { _unlocksConfig = std::move(config); }
    int getUnLocksCount(int locId) const; // how many friends it takes
    static bool unLockWithInvite(int level) { return level == 25; }
    void setOpenLocationTimer(double seconds) { _openLocationTime = seconds; }
    void stopLockTimer() { _openLocationTime = 0; }
    double openLocationTime() const { return _openLocationTime; }

protected:
    int capped(int level) const { return _finalLevel == -1 ? level : std::min(level, _finalLevel); }

private:
    const LocationVO* find(int LocationVO::*key, int value) const;
    LocationVO findOrEmpty(int LocationVO::*key, int value) const;
    int locationHolding(int level) const;
    static const Json& child(const Json& layout, const std::string& kind, int number);

    std::vector<LocationVO> _locations;
    int _finalLevel = -1, _safeFinalLevel = -1;
    Json _homeLocation, _eventLocations, _unlocksConfig;
    std::vector<Unlock> _unlocks;
    double _openLocationTime = 0;
};
