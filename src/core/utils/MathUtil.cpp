/*
 * Holds the shared random source and computes points along a curve.
 */
#include "core/utils/MathUtil.h"

#include <chrono>

namespace MathUtil {

// Built before main starts, so the initialisers of other files' globals must not rely on it.
Random random(static_cast<uint64_t>(std::chrono::system_clock::now().time_since_epoch().count()));

int getNextRandomIndex(int lastIndex, int count) {
    return random.getNextRandomIndex(lastIndex, count);
}

std::vector<Point> getBezierQuadraticPoints(Point start, Point control, Point end, double step) {
    std::vector<Point> points;
    for (double way = 0; way <= 1 && step > 0; way += step) {
        // The three weights add up to 1; halfway they are 0.25, 0.5 and 0.25. A step of 0 or less
        // gives no points instead of an endless loop.
        double left = 1 - way;
        points.push_back(start * static_cast<float>(left * left) +
                         control * static_cast<float>(2 * way * left) + end * static_cast<float>(way * way));
    }
    return points;
}

}
