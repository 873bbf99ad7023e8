/*
 * Answers questions about the map's locations by searching the list that LocationModel loads, and
 * keeps beside it the records of friends who unlock them. initList must run before the location
 * queries, initFriendsUnlock before those about friends who helped, and setUnLocksConfig before
 * the counts. Several answers also depend on playerLevel, which is set from outside.
 */
#include "attic/map/LockedLocations.h"

#include "core/utils/ObjectUtil.h"

#include <algorithm>

void LockedLocations::initList(const Json& file) {
    LocationModel::initList(file);
    _safeFinalLevel = ObjectUtil::integer(ObjectUtil::valueOf(file, "data"), "max_safe_level");
    _homeLocation = ObjectUtil::valueOf(file, "homeLocation");
    _eventLocations = ObjectUtil::valueOf(file, "eventLocations");
}

// The key is a pointer to the member to compare, so one search serves id, locId, from and to. The
// first match is returned as a copy, and an empty location stands for none.
LocationVO LockedLocations::findOrEmpty(int LocationVO::* key, int value) const {
    const auto found = std::ranges::find(locations(), value, key);
    return found == locations().end() ? LocationVO{} : *found;
}

void LockedLocations::checkForMaxSafeLevel(int level) {
    // With a safe level of 100, players up to level 101 get 100 as the final level, while 102 and
    // the special value -1 leave it alone.
    if (level != -1 && level <= _safeFinalLevel + 1)
        _finalLevel = _safeFinalLevel;
}

int LockedLocations::checkLocationLevel(int level) const {
    // While playerLevel is 0 the answer is location 1, whatever level is asked for.
    return playerLevel == 0 ? 1 : locationHolding(level);
}

int LockedLocations::lastLevelOfLocationByLocation(int locId) const {
    return findOrEmpty(&LocationVO::locId, locId).to;
}

int LockedLocations::firstLevelOfLocationBylevel(int level) const {
    return findOrEmpty(&LocationVO::from, level).id;
}

int LockedLocations::lastLevelOfLocationByLevel(int level) const {
    return findOrEmpty(&LocationVO::to, level).id;
}

int LockedLocations::numLevelOfLocation(int id) const {
    const LocationVO found = findOrEmpty(&LocationVO::id, id);
    // Without this check an empty location would count as 0 - 0 + 1 = 1 level. A real one from 11
    // to 25 has 15.
    return found.id == 0 ? 0 : found.to - found.from + 1;
}

// Searches the direct children in "c" and takes the first that fits, so their order decides
// between "Point_7" and "Point_7_1". Whole names are compared, so 7 does not find "Point_70". The
// result is a reference into the layout, which must outlive it.
const Json& LockedLocations::child(const Json& layout, const std::string& kind, int number) {
    static const Json NONE;
    const std::string name = kind + std::to_string(number);
    for (const Json& part : ObjectUtil::valueOf(layout, "c"))
        if (const std::string found = ObjectUtil::text(part, "name");
            found == name || found == name + "_1" || found == name + "_2")
            return part;
    return NONE;
}

// Friends who unlock a location

void LockedLocations::initFriendsUnlock(const Json& records) {
    // New records replace the old ones instead of joining them.
    _unlocks.clear();
    for (const Json& record : records)
        _unlocks.push_back(
            {ObjectUtil::integer(record, "level_id"), ObjectUtil::text(record, "who_unlock_user_id")});
}

std::vector<std::string> LockedLocations::getCurrentLvlUnLockersIds() const {
    std::vector<std::string> ids;
    for (const Unlock& unlock : _unlocks)
        if (unlock.level == playerLevel)
            ids.push_back(unlock.friendID);
    return ids;
}

bool LockedLocations::alreadyHelpedToUnLock(const std::string& friendID) const {
    // Counts help with any level, not just the player's present one.
    return std::ranges::find(_unlocks, friendID, &Unlock::friendID) != _unlocks.end();
}

std::vector<int> LockedLocations::getUnlockers() const {
    std::vector<int> levels;
    for (const LocationVO& location : locations())
        if (location.lock)
            levels.push_back(location.to);
    // pop_back on an empty vector is undefined, hence the check. Locked locations that end at 20,
    // 35 and 50 give 20 and 35.
    if (!levels.empty())
        levels.pop_back();
    return levels;
}

int LockedLocations::getNumberLocationUnlockers(int number) const {
    constexpr int WHEN_THERE_ARE_FEWER = 3;
    for (const LocationVO& location : locations())
        if (location.lock && --number == 0)
            return location.id;
    return WHEN_THERE_ARE_FEWER;
}

int LockedLocations::getUnLocksCount(int locId) const {
    const std::string own = std::to_string(locId);
    // A location without an entry of its own takes the one under "0".
    return ObjectUtil::integer(_unlocksConfig, _unlocksConfig.contains(own) ? own : "0");
}
