/*
 * Measures ways on the stage and turns them into flight times that depend on the scale of the
 * screen.
 */
#include "game/boosters/Flights.h"

#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/display/DisplayObject.h"

#include <algorithm>
#include <cmath>

static float screenScale() {
    return SystemManager::getInstance()->resizeManager()->appScale();
}

float distanceOnStage(const DisplayObject& layer, Point from, Point to) {
    const Point way = layer.toGlobal(to) - layer.toGlobal(from);
    return std::hypot(way.x, way.y);
}

double throwSeconds(float distance) {
    return std::clamp(distance / 500.0 * screenScale(), 0.5, 2.0) * 2 / 3;
}

double flightSeconds(float distance, float speed) {
    // At scale 2 and speed 500, a distance of 1000 takes one second.
    return distance / (speed * screenScale());
}
