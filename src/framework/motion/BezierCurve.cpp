/*
 * Finds points on a curve by drawing its control points together, pair by pair, until one is left.
 * Sampling and both ways of drawing rest on that same step.
 */
#include "framework/motion/BezierCurve.h"

#include "platform/display/Bitmap.h"

static constexpr float CURVE_LINE_WIDTH = 2;

// Each two neighbours give way to the point between them.
static void interpolateNeighbours(std::vector<Point>& points, float position) {
    // Works in place because each point reads only its right neighbour, which has not been changed
    // yet. At 0.5 the values 0, 10, 30 become 5, 20 and then 12.5.
    for (size_t index = 0; index + 1 < points.size(); ++index)
        points[index] = points[index] + (points[index + 1] - points[index]) * position;
    points.pop_back();
}

Point BezierCurve::getPointAtPosition(float position) const {
    // A copy, as the steps use the points up. With no control point at all, front would be
    // undefined.
    std::vector<Point> points = controlPoints;
    while (points.size() > 1)
        interpolateNeighbours(points, position);
    return points.front();
}

std::vector<Point> BezierCurve::getCurvePoints(int segments) const {
    std::vector<Point> points{controlPoints.front()};
    // Four segments give the positions 0.25, 0.5, 0.75 and 1 after the start. The casts keep the
    // division from being one of whole numbers.
    for (int index = 1; index <= segments; ++index)
        points.push_back(getPointAtPosition(static_cast<float>(index) / static_cast<float>(segments)));
    return points;
}

void BezierCurve::draw(Bitmap& surface, int segments) const {
    Point last = controlPoints.front();
    for (Point point : getCurvePoints(segments))
        surface.line(std::exchange(last, point), point, CURVE_LINE_WIDTH, 0x000000);
}

void BezierCurve::drawCurveEnvelope(Bitmap& surface, float position) const {
    constexpr Color COLORS[] = {0x808080, 0x0000ff, 0x00ff00, 0xff00ff};
    std::vector<Point> points = controlPoints;
    // Four control points give three lines, then two, then one, and the last circle marks the
    // point on the curve.
    for (size_t level = 0; points.size() > 1; ++level) {
        const Color color = COLORS[level % std::size(COLORS)];
        for (size_t index = 0; index + 1 < points.size(); ++index)
            surface.line(points[index], points[index + 1], CURVE_LINE_WIDTH, color);
        interpolateNeighbours(points, position);
        for (Point point : points)
            surface.circle(point, CURVE_LINE_WIDTH, color);
    }
}
