// The locations of the map, and which of them has a level.
#pragma once

#include "published/LocationList.h"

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
