// A curve of any degree. The game only asks for single points; the rest is for looking at a curve.
#pragma once

#include "platform/basics/Geometry.h"

#include <vector>

class Bitmap;

struct BezierCurve {
    std::vector<Point> controlPoints; // at least one

    Point getPointAtPosition(float position) const;
    std::vector<Point> getCurvePoints(int segments) const; // one more than that
    void draw(Bitmap& surface, int segments) const;
    // The lines by which the point at this position is found.
    void drawCurveEnvelope(Bitmap& surface, float position) const;

    static Point getCurvePointAtPosition(const std::vector<Point>& points, float position) {
        return BezierCurve{points}.getPointAtPosition(position);
    }
    static void drawCurve(Bitmap& surface, const std::vector<Point>& points, int segments) {
        BezierCurve{points}.draw(surface, segments);
    }
};
