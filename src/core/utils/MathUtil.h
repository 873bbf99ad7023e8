// Chance and curves for everything outside the board. (A board has a random source of its own.)
#pragma once

#include "platform/basics/Geometry.h"
#include "platform/basics/Random.h"

#include <vector>

namespace MathUtil {

// Seeded by the time at start-up; a test puts its own seed here.
extern Random random;

// Any index but the last one, so that nothing is picked twice in a row. Without a last one (-1) the end of
// the list can't be picked.
int getNextRandomIndex(int lastIndex, int count);

// Points from `start` to `end`, bent towards `control`, one for each step of a way that is 1 long.
std::vector<Point> getBezierQuadraticPoints(Point start, Point control, Point end, double step = 0.01);

}
