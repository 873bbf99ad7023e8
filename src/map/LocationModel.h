// The locations of the map, each with a run of levels, as "locations.json" lists them.
#pragma once

#include "platform/basics/Json.h"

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
    const LocationVO* location(int locId) const; // none where it is unknown
    int maxLocation() const { return static_cast<int>(_locations.size()); }
    int finalLevel() const { return _finalLevel; } // that the map offers; -1 before a list was read
    // Levels beyond the last one belong to its location; 0 for a level of none.
    int levelOfLocation(int level) const;
    int indexOfLevel(int level) const; // of its location in the list, or 0
    bool beginsLocation(int level) const { return levelOfLocation(level - 1) < levelOfLocation(level); }
    int firstLevelOfLocationByLocations(int locId) const; // 0 for an unknown location

    static std::string finishedLocationPack(int locId); // with the picture for its end

protected:
    int capped(int level) const { return _finalLevel == -1 ? level : std::min(level, _finalLevel); }
    int locationHolding(int level) const;

    int _finalLevel = -1;

private:
    std::vector<LocationVO> _locations;
};
