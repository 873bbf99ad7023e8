// The locations of the map, with questions that no map of the game asks: about friends who unlock the next
// one, a time after which it opens, and an end that is safe for a player who is not beyond it. Whatever is
// not found is 0.
#pragma once

#include "map/LocationModel.h"

#include <nlohmann/json.hpp>

class LockedLocations : public LocationModel {
public:
    void initList(const Json& file);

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

private:
    LocationVO findOrEmpty(int LocationVO::* key, int value) const;
    static const Json& child(const Json& layout, const std::string& kind, int number);

    int _safeFinalLevel = -1;
    Json _homeLocation, _eventLocations, _unlocksConfig;
    std::vector<Unlock> _unlocks;
    double _openLocationTime = 0;
};
