/*
 * Draws a filled convex outline as a fan of triangles without a texture. The factories compute
 * outlines for a rounded rectangle and a thick line; the constructor turns an outline into
 * vertices, indices and bounds, and later just the colour changes.
 */
#include "developer/widgets/FlatShape.h"

#include "platform/display/Painter.h"

#include <numbers>

// The outline must not be empty, and its points must follow each other around the shape.
FlatShape::FlatShape(const std::vector<Point>& outline, Color color) {
    Point least = outline.front(), most = least;
    for (const Point place : outline) {
        _corners.push_back({.position = place, .color = color});
        least = {std::min(least.x, place.x), std::min(least.y, place.y)};
        most = {std::max(most.x, place.x), std::max(most.y, place.y)};
    }
    _bounds = {least.x, least.y, most.x - least.x, most.y - least.y};
    // Every triangle starts at point 0: five points give 0-1-2, 0-2-3 and 0-3-4. Fewer than three
    // points give none.
    for (uint16_t corner = 2; corner < outline.size(); ++corner)
        _triangles.insert(_triangles.end(), {0, static_cast<uint16_t>(corner - 1), corner});
}

std::shared_ptr<FlatShape> FlatShape::rectangle(float width, float height, float radius, Color color) {
    constexpr int STEPS = 3; // to a corner
    const Point centres[] = {{width - radius, height - radius},
                             {radius, height - radius},
                             {radius, radius},
                             {width - radius, radius}};
    std::vector<Point> outline;
    // Each corner turns a quarter further, so the centres above must keep their order. Corner 1
    // starts at the angle where corner 0 ended, and the straight edges arise between the arcs.
    for (int corner = 0; corner < 4; ++corner)
        for (int step = 0; step <= STEPS; ++step) {
            const float angle =
                std::numbers::pi_v<float> / 2 * static_cast<float>(corner * STEPS + step) / STEPS;
            outline.push_back(centres[corner] + Point{std::cos(angle), std::sin(angle)} * radius);
        }
    return std::make_shared<FlatShape>(outline, color);
}

std::shared_ptr<FlatShape> FlatShape::line(Point from, Point to, float thickness, Color color) {
    const Point along = to - from;
    // Half the thickness, at a right angle to the line: from 0, 0 to 10, 0 with thickness 4 it is
    // 0, 2. The two ends must differ, as the length divides here.
    const Point aside = Point{-along.y, along.x} * (thickness / 2 / std::hypot(along.x, along.y));
    return std::make_shared<FlatShape>(std::vector{from + aside, to + aside, to - aside, from - aside},
                                       color);
}

void FlatShape::setColor(Color color) {
    for (Vertex& corner : _corners)
        corner.color = color;
    changed();
}

void FlatShape::draw(Painter& painter) {
    painter.triangles(nullptr, _corners, _triangles);
}
