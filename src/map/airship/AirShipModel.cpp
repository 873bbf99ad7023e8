/*
 * Searches for a spot by trying rectangles of the ship's size against locked areas. The add
 * methods only append, so clear() has to come before each new survey, then the locked areas, then
 * the reserved places, which are found by testing against those areas. A search beside a level
 * falls back on the reserved places when no spot there fits. The last position is kept here for
 * the caller; the searches do not read it.
 */
#include "map/airship/AirShipModel.h"

#include "core/config/Device.h"
#include "platform/display/Container.h"
#include "platform/display/Image.h"

#include <limits>

float AirShipModel::step() {
    return STEP_SIZE_PX * Device::qualityCoeff();
}

void AirShipModel::addLockRectangles(const std::vector<Rect>& areas) {
    _lockAreas.insert(_lockAreas.end(), areas.begin(), areas.end());
}

void AirShipModel::addReservedList(const std::vector<Point>& places) {
    _reserved.insert(_reserved.end(), places.begin(), places.end());
}

// The last position and the offset stay, because move() still needs the position after its survey.
void AirShipModel::clear() {
    _lockAreas.clear();
    _reserved.clear();
}

bool AirShipModel::isFree(const Rect& place) const {
    const float touch = 5 * Device::qualityCoeff(); // so little may overlap
    // Both sides must exceed the limit to count. At a coefficient of 1, an overlap of 100 by 4 is
    // still free and one of 6 by 6 is not.
    return std::ranges::none_of(_lockAreas, [&](const Rect& area) {
        const Rect overlap = area.intersected(place);
        return overlap.width > touch && overlap.height > touch;
    });
}

std::optional<Point> AirShipModel::getFreePositionNearMapPoint(const Rect& level, Point size,
                                                               const Rect& area) const {
    // Down the level's left side, along its top and its bottom, down its right side.
    const float left = level.x - size.x, top = level.y - size.y;
    // The lines are paths of the ship's top left corner. For a level of 100 by 100 at 500, 400 and
    // a ship of 200 by 100, the first runs from 300, 300 down to 300, 500, so the ship touches the
    // level's side but never covers it.
    const struct {
        Point start, direction;
        float length;
    } lines[] = {{{left, top}, {0, 1}, size.y + level.height},
                 {{left, top}, {1, 0}, size.x + level.width},
                 {{left, level.bottom()}, {1, 0}, size.x + level.width},
                 {{level.right(), top}, {0, 1}, size.y + level.height}};
    // The order is the preference: the first fit wins, even if a later side has more room. The
    // start itself is not tried, the first attempt is one step further.
    for (const auto& [start, direction, length] : lines)
        for (float way = step(); way <= length; way += step()) {
            const Point corner = start + direction * way;
            const Rect place{corner.x, corner.y, size.x, size.y};
            if (area.contains(corner) && place.right() <= area.right() && place.bottom() <= area.bottom() &&
                isFree(place))
                return place.center();
        }
    return getClosestReservedPointByPoint({level.x, level.y});
}

// Of two that differ by less than a whole unit, the first one wins.
std::optional<Point> AirShipModel::getClosestReservedPointByPoint(Point point) const {
    std::optional<Point> closest;
    float best = std::numeric_limits<float>::max();
    for (const Point place : _reserved)
        if (const float distance = (place - point).length(); distance < best) {
            // After a distance of 100.9 the limit is 100, so a later 100.2 does not replace it but
            // 99.8 does.
            best = std::trunc(distance);
            closest = place;
        }
    return closest;
}

void AirShipModel::changeOffset(float x) {
    const float realMove = 20 * Device::qualityCoeff();
    const float offset = std::trunc(std::abs(x));
    // Compares with the previous call. At a coefficient of 1, going from 0 to -15 keeps the
    // position, and from there to -40 is 25 and drops it.
    if (std::abs(offset - std::exchange(_offsetX, offset)) > realMove)
        lastPosition.reset();
}

void AirShipModel::draw(Container& layer, const Rect& area) {
    const auto outline = std::make_shared<Quad>(area.width, area.height);
    outline->setAlpha(0.5f);
    outline->setPosition(layer.toLocal({area.x, area.y}));
    layer.add(outline);
}
