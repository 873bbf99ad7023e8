#include "map/LocationModel.h"

#include "core/Log.h"
#include "core/utils/ObjectUtil.h"

#include <algorithm>

void LocationModel::initList(const Json& file) {
    const JsonReader document(file, "locations.json"), data = document.object("data");
    const int finalLevel = data.integer("max_level");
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

int LocationModel::levelOfLocation(int level) const {
    level = capped(level);
    return level == 0 ? 1 : locationHolding(level);
}

int LocationModel::indexOfLevel(int level) const {
    const LocationVO* found = location(levelOfLocation(level));
    return found ? static_cast<int>(found - _locations.data()) : 0;
}

int LocationModel::firstLevelOfLocationByLocations(int locId) const {
    const LocationVO* found = location(locId);
    return found ? found->from : 0;
}

// Each pack holds the pictures of four lands.
std::string LocationModel::finishedLocationPack(int locId) {
    return "OpenLocationPrt" + std::to_string((std::max(1, locId) + 3) / 4);
}
