/*
 * Answers which location a level belongs to and which neighbours to keep built, and remembers the
 * location shown. Location ids begin at 1, while the controller's show methods take places in the
 * list from 0.
 */
#include "attic/vertical/MapControllerBase.h"

#include "core/Log.h"
#include "player/PlayerController.h"

namespace vertical {

int LocationModel::maxlevel() const {
    return capped(locations().empty() ? 0 : locations().back().to);
}

// Levels past the end count as the last one, and 0 or less gives location 1.
int LocationModel::getLocationByLevel(int level) const {
    level = std::min(level, maxlevel());
    return level <= 0 ? 1 : checkLocationLevel(level);
}

std::optional<Point> LocationModel::getStartPositionLocation(int locId) const {
    const LocationVO* found = location(locId);
    return found ? std::optional(Point{float(found->x), float(found->y)}) : std::nullopt;
}

std::vector<int> LocationModel::withNeighbours(int locId) const {
    std::vector<int> ids{locId};
    if (locId != 1)
        ids.insert(ids.begin(), locId - 1);
    if (locId < totalLocations())
        ids.push_back(locId + 1);
    return ids;
}

// If location 2 begins at level 16, 16 opens it and 17 doesn't. openNewLocation is only ever
// raised here, so a later false answer leaves it set.
bool LocationModel::checkOpenLocation(int level) {
    const bool opens = level > maxlevel() || getLocationByLevel(level - 1) < getLocationByLevel(level);
    openNewLocation |= opens;
    return opens;
}

int MapControllerBase::playerLevel() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel().level();
}

void MapControllerBase::showLocationSafely(int index) {
    index = std::min(_modelLocations.totalLocations() - 1, std::max(0, index));
    Log::log(LOG, "showLocationSafely. nextLocationId", index);
    showLocation(index);
}

void MapControllerBase::showLatestLocation() {
    // -1 stands for no location, as it does in _lastSelectedLocation.
    _currentLocationId = -1;
    showLocationSafely(_lastSelectedLocation != -1 ? _lastSelectedLocation : getLatestLocationIndex());
}

void MapControllerBase::setLastSelectedLocation(int index) {
    _lastSelectedLocation = index;
    Log::log(LOG, "_lastSelectedLocation", index);
}

}
