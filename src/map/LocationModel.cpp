#include "map/LocationModel.h"

#include "core/Log.h"

#include <algorithm>

void LocationModel::initList(const Json& file) {
    const JsonReader document(file, "locations.json");
    const int finalLevel = document.object("data").integer("max_level");
    std::vector<LocationVO> locations;
    for (const JsonReader& record : document.list("locations")) {
        const int from = record.integerFrom("from", 1, 1'000'000);
        locations.push_back(
            {record.integerFrom("locId", 1, 1000), from, record.integerFrom("to", from, 1'000'000)});
    }
    if (locations.empty())
        document.refuse("locations", "a location");
    if (!document.ok())
        return Log::error(LOG, "refused:", document.problem());
    _locations = std::move(locations);
    _finalLevel = finalLevel;
}

int LocationModel::levelOfLocation(int level) const {
    if (_finalLevel != -1)
        level = std::min(level, _finalLevel);
    if (level == 0)
        return 1;
    const auto found = std::ranges::find_if(_locations, [&](const LocationVO& location) {
        return level >= location.from && level <= location.to;
    });
    return found == _locations.end() ? 0 : found->locId;
}

int LocationModel::indexOfLevel(int level) const {
    const auto found = std::ranges::find(_locations, levelOfLocation(level), &LocationVO::locId);
    return found == _locations.end() ? 0 : static_cast<int>(found - _locations.begin());
}

// Four to a pack.
std::string LocationModel::finishedLocationPack(int location) {
    return "OpenLocationPrt" + std::to_string((std::max(1, location) + 3) / 4);
}
