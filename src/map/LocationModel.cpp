#include "map/LocationModel.h"

#include "core/Log.h"
#include "core/utils/ObjectUtil.h"

#include <algorithm>

void LocationModel::initList(const Json& file) {
    const JsonReader document(file, "locations.json"), data = document.object("data");
    const int finalLevel = data.integer("max_level"), safeFinalLevel = data.integer("max_safe_level", 0);
    std::vector<LocationVO> locations;
    for (const JsonReader& record : document.list("locations")) {
        const int from = record.integerFrom("from", 1, 1'000'000);
        locations.push_back({record.integerFrom("locId", 1, 1000), from,
                             record.integerFrom("to", from, 1'000'000), record.integer("x", 0),
                             record.integer("y", 0), record.integer("id", 0),
                             record.integer("lock", 0) == 1});
    }
    if (locations.empty())
        document.refuse("locations", "a location");
    if (!document.ok())
        return Log::error(LOG, this, "refused:", document.problem());
    _locations = std::move(locations);
    _finalLevel = finalLevel;
    _safeFinalLevel = safeFinalLevel;
    for (const LocationVO& location : _locations)
        Log::log(LOG, this, "location[to]", location.to, "maxlevel" + std::to_string(capped(location.to)));
    if (document.has("homeLocation"))
        _homeLocation = file["homeLocation"];
    _eventLocations = document.has("eventLocations") ? file["eventLocations"] : Json::array();
}

const LocationVO* LocationModel::find(int LocationVO::*key, int value) const {
    const auto found = std::ranges::find(_locations, value, key);
    return found == _locations.end() ? nullptr : &*found;
}

LocationVO LocationModel::findOrEmpty(int LocationVO::*key, int value) const {
    const LocationVO* found = find(key, value);
    return found ? *found : LocationVO{};
}

int LocationModel::locationHolding(int level) const {
    const auto found = std::ranges::find_if(_locations, [&](const LocationVO& location) {
        return level >= location.from && level <= location.to;
    });
    return found == _locations.end() ? 0 : found->locId;
}

int LocationModel::levelOfLocation(int level) const {
    level = capped(level);
    return level == 0 ? 1 : locationHolding(level);
}

int LocationModel::indexOfLevel(int level) const {
    const LocationVO* found = location(levelOfLocation(level));
    return found ? static_cast<int>(found - _locations.data()) : 0;
}

int LocationModel::firstLevelOfLocationByLocations(int locId) const {
    return findOrEmpty(&LocationVO::locId, locId).from;
}

std::string LocationModel::bossPack(int locId) {
    return (locId < 10 ? "BossLocation_0" : "BossLocation_") + std::to_string(locId);
}

// Each pack holds the pictures of four lands.
std::string LocationModel::finishedLocationPack(int locId) {
    return "OpenLocationPrt" + std::to_string((std::max(1, locId) + 3) / 4);
}

// Questions that nobody asks yet

void LocationModel::checkForMaxSafeLevel(int level) {
    if (level != -1 && level <= _safeFinalLevel + 1)
        _finalLevel = _safeFinalLevel;
}

int LocationModel::checkLocationLevel(int level) const {
    return playerLevel == 0 ? 1 : locationHolding(level);
}

int LocationModel::lastLevelOfLocationByLocation(int locId) const {
    return findOrEmpty(&LocationVO::locId, locId).to;
}

int LocationModel::firstLevelOfLocationBylevel(int level) const {
    return findOrEmpty(&LocationVO::from, level).id;
}

int LocationModel::lastLevelOfLocationByLevel(int level) const {
    return findOrEmpty(&LocationVO::to, level).id;
}

int LocationModel::numLevelOfLocation(int id) const {
    const LocationVO* found = find(&LocationVO::id, id);
    return found ? found->to - found->from + 1 : 0;
}

const Json& LocationModel::child(const Json& layout, const std::string& kind, int number) {
    static const Json NONE;
    const std::string name = kind + std::to_string(number);
    for (const Json& part : ObjectUtil::valueOf(layout, "c"))
        if (const std::string found = ObjectUtil::text(part, "name");
            found == name || found == name + "_1" || found == name + "_2")
            return part;
    return NONE;
}

// Friends who unlock a location

void LocationModel::initFriendsUnlock(const Json& records) {
    _unlocks.clear();
    for (const Json& record : records)
        _unlocks.push_back(
            {ObjectUtil::integer(record, "level_id"), ObjectUtil::text(record, "who_unlock_user_id")});
}

std::vector<std::string> LocationModel::getCurrentLvlUnLockersIds() const {
    std::vector<std::string> ids;
    for (const Unlock& unlock : _unlocks)
        if (unlock.level == playerLevel)
            ids.push_back(unlock.friendID);
    return ids;
}

bool LocationModel::alreadyHelpedToUnLock(const std::string& friendID) const {
    return std::ranges::find(_unlocks, friendID, &Unlock::friendID) != _unlocks.end();
}

std::vector<int> LocationModel::getUnlockers() const {
    std::vector<int> levels;
    for (const LocationVO& location : _locations)
        if (location.lock)
            levels.push_back(location.to);
    if (!levels.empty())
        levels.pop_back();
    return levels;
}

int LocationModel::getNumberLocationUnlockers(int number) const {
    constexpr int WHEN_THERE_ARE_FEWER = 3;
    for (const LocationVO& location : _locations)
        if (location.lock && --number == 0)
            return location.id;
    return WHEN_THERE_ARE_FEWER;
}

int LocationModel::getUnLocksCount(int locId) const {
    const std::string own = std::to_string(locId);
    return ObjectUtil::integer(_unlocksConfig, _unlocksConfig.contains(own) ? own : "0");
}
