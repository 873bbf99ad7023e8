/*
 * Keeps the accepted list of locations and answers from it which one a level belongs to. Searches
 * by level cap the level first, then look for the range that holds it, and indexOfLevel turns the
 * result into a place in the list.
 */
#include "map/LocationModel.h"

#include "core/Log.h"

#include <algorithm>

void LocationModel::initList(const Json& file) {
    std::string problem;
    auto list = LocationList::read(file, problem);
    if (!list)
        return Log::error(LOG, this, "refused:", problem);
    _locations = std::move(list->locations);
    _finalLevel = list->finalLevel;
    for (const LocationVO& location : _locations)
        Log::log(LOG, this, "location[to]", location.to, "maxlevel" + std::to_string(capped(location.to)));
}

const LocationVO* LocationModel::location(int locId) const {
    const auto found = std::ranges::find(_locations, locId, &LocationVO::locId);
    return found == _locations.end() ? nullptr : &*found;
}

int LocationModel::locationHolding(int level) const {
    const auto found = std::ranges::find_if(_locations, [&](const LocationVO& location) {
        return level >= location.from && level <= location.to;
    });
    return found == _locations.end() ? 0 : found->locId;
}

// Level 0 counts as location 1, so where that one holds level 1, beginsLocation(1) is false.
int LocationModel::levelOfLocation(int level) const {
    level = capped(level);
    return level == 0 ? 1 : locationHolding(level);
}

int LocationModel::indexOfLevel(int level) const {
    // The pointer leads into _locations, so its distance from the start is the index.
    const LocationVO* found = location(levelOfLocation(level));
    return found ? static_cast<int>(found - _locations.data()) : 0;
}

int LocationModel::firstLevelOfLocationByLocations(int locId) const {
    const LocationVO* found = location(locId);
    return found ? found->from : 0;
}

// Each pack holds the pictures of four lands.
std::string LocationModel::finishedLocationPack(int locId) {
    // Rounds up: locations 1 to 4 give pack 1, and 5 gives 8 / 4 = 2.
    return "OpenLocationPrt" + std::to_string((std::max(1, locId) + 3) / 4);
}
