/*
 * Finds the places of levels in the drawing by their names and puts a MapPoint on each. _points
 * then serves every later search, update and reveal, in the order of the drawing's children.
 */
#include "map/points/MapPoints.h"

#include <charconv>

// "Point_12", or "Point_S_10003" on the secret path; 0 for any other name.
static int levelOfPlace(std::string_view name) {
    int level = 0;
    // The longer prefix is tried first, since "Point_" is also found in "Point_S_10003" and no
    // number follows it there. A failed conversion leaves level at 0.
    for (const std::string_view prefix : {"Point_S_", "Point_"})
        if (const size_t found = name.find(prefix); found != name.npos) {
            std::from_chars(name.data() + found + prefix.size(), name.data() + name.size(), level);
            break;
        }
    return level;
}

void MapPoints::assignView() {
    for (const auto& child : displayContainer()->children()) {
        const auto place = std::dynamic_pointer_cast<Container>(child);
        const int level = place ? levelOfPlace(place->name()) : 0;
        if (level == 0)
            continue;
        // The bounds are taken before the point changes the drawing, so its socket and glow do not
        // widen the slot.
        _points.push_back(makeComponent<MapPoint>(level, place->bounds(viewObject().get())));
        _points.back()->initialize(_pictures, place);
        attach(_points.back());
    }
}

std::shared_ptr<MapPoint> MapPoints::getPointByLevelId(int level) const {
    const auto found = std::ranges::find(_points, level, &MapPoint::idLevel);
    return found == _points.end() ? nullptr : *found;
}

std::vector<Rect> MapPoints::getListOfPointsBounds(const DisplayObject& space) const {
    std::vector<Rect> bounds;
    for (const auto& point : _points)
        bounds.push_back(viewObject()->matrixTo(&space).map(point->slot()));
    return bounds;
}

void MapPoints::update() {
    for (const auto& point : _points)
        point->update();
}

void MapPoints::hideBonusPoints() {
    for (const auto& point : _points)
        if (point->isBonus())
            point->setVisibility(false);
}

void MapPoints::revealBonusPoints(std::function<void()> onComplete) {
    constexpr double SECONDS = 0.3;
    double delay = 0;
    for (const auto& point : _points)
        if (point->isBonus()) {
            // Three bonus points appear at 0, 0.3 and 0.6 seconds, and onComplete follows at 0.9.
            // A point whose branch is not available stays invisible even then.
            clock().call(delay, forView([point = point.get()] { point->setVisibility(true); }));
            delay += SECONDS;
        }
    clock().call(delay, forView(std::move(onComplete)));
}
