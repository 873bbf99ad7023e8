// The locations of the map, each with a run of levels, as "locations.json" lists them.
#pragma once

#include "platform/basics/Json.h"

#include <vector>

struct LocationVO {
    int locId = 0; // counted from 1
    int from = 0, to = 0;
};

class LocationModel {
public:
    static constexpr const char* LOG = "LocationModel";

    // A wrong list is refused whole, and the old one stays.
    void initList(const Json& file);

    const std::vector<LocationVO>& locations() const { return _locations; }
    int maxLocation() const { return static_cast<int>(_locations.size()); }
    int finalLevel() const { return _finalLevel; } // that the map offers; -1 before a list was read
    // Levels beyond the last one belong to its location; 0 for a level of none.
    int levelOfLocation(int level) const;
    int indexOfLevel(int level) const; // of its location in the list, or 0
    // The pack with the picture of the location that was finished last.
    static std::string finishedLocationPack(int location);

private:
    std::vector<LocationVO> _locations;
    int _finalLevel = -1;
};
