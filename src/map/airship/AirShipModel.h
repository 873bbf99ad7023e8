// Finds a place for the airship: beside a level, clear of everything that the player wants to see. All places
// are those of the land.
#pragma once

#include "platform/basics/Geometry.h"

#include <optional>
#include <vector>

class Container;

class AirShipModel {
public:
    static constexpr float STEP_SIZE_PX = 50; // between two places that are tried, in large art
    static float step();

    void addLockRectangles(const std::vector<Rect>& areas); // that the ship must not cover
    void addReservedList(const std::vector<Point>& places); // for when it is crowded
    void clear();
    bool isFree(const Rect& place) const;

    // The middle of a place of `size` inside `area`, or else the closest reserved place, or none.
    std::optional<Point> getFreePositionNearMapPoint(const Rect& level, Point size, const Rect& area) const;
    std::optional<Point> getClosestReservedPointByPoint(Point point) const;

    void changeOffset(float x); // the map was moved: after a real move the last position means nothing

    static void draw(Container& layer, const Rect& area); // outlines a part of the stage, for developers

    std::optional<Point> lastPosition;
    int previousVisitedLocationID = 0;

private:
    std::vector<Rect> _lockAreas;
    std::vector<Point> _reserved;
    float _offsetX = 0;
};
