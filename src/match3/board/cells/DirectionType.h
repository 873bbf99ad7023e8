// The eight directions by their numbers, clockwise from down, and none. Level files carry these numbers.
#pragma once

#include "match3/board/cells/CellPosition.h"

#include <array>

namespace DirectionType {

inline constexpr int DOWN = 0;
inline constexpr int DOWN_LEFT = 1;
inline constexpr int LEFT = 2;
inline constexpr int UP_LEFT = 3;
inline constexpr int UP = 4;
inline constexpr int UP_RIGHT = 5;
inline constexpr int RIGHT = 6;
inline constexpr int DOWN_RIGHT = 7;
inline constexpr int NO = 8;

inline constexpr int COUNT = 8;
inline constexpr int SIDES[] = {DOWN, LEFT, UP, RIGHT};
inline constexpr CellPosition STEPS[] = {{1, 0},  {1, -1}, {0, -1}, {-1, -1}, {-1, 0},
                                         {-1, 1}, {0, 1},  {1, 1},  {0, 0}};

constexpr int getType(int id) {
    return id >= 0 && id < COUNT ? id : NO;
}
constexpr CellPosition relativePosition(int direction) {
    return STEPS[getType(direction)];
}
constexpr bool isSide(int direction) {
    return getType(direction) != NO && direction % 2 == 0;
}
// Turns by eighths: to the left is clockwise, as the board is drawn.
constexpr int toSideBySteps(int direction, bool left, int steps) {
    return getType(direction) == NO ? NO : (direction + (left ? steps : COUNT - steps % COUNT)) % COUNT;
}
constexpr int toLeft(int direction) {
    return toSideBySteps(direction, true, 1);
}
constexpr int toRight(int direction) {
    return toSideBySteps(direction, false, 1);
}
constexpr int opposingDirection(int direction) {
    return toSideBySteps(direction, true, COUNT / 2);
}
// The two sides that a corner lies between; a side is near to itself only.
constexpr std::array<int, 2> nearSides(int direction) {
    return isSide(direction) ? std::array{direction, direction}
                             : std::array{toLeft(direction), toRight(direction)};
}

}
