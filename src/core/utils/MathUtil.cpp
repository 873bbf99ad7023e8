#include "core/utils/MathUtil.h"

#include <chrono>

namespace MathUtil {

Random random(static_cast<uint64_t>(std::chrono::system_clock::now().time_since_epoch().count()));

double randomRangeNumber(double min, double max) {
    return min + random.unit() * (max - min);
}

int randomRangeInt(int min, int max) {
    return min + static_cast<int>(std::floor(random.unit() * (max - min + 1)));
}

int getNextRandomIndex(int lastIndex, int count) {
    return random.getNextRandomIndex(lastIndex, count);
}

std::vector<Point> getBezierQuadraticPoints(Point start, Point control, Point end, double step) {
    std::vector<Point> points;
    for (double way = 0; way <= 1 && step > 0; way += step) {
        double left = 1 - way;
        points.push_back(start * static_cast<float>(left * left) +
                         control * static_cast<float>(2 * way * left) + end * static_cast<float>(way * way));
    }
    return points;
}

float getAngleBetweenPoints(Point from, Point to) {
    return std::atan2(to.y - from.y, to.x - from.x);
}

}
