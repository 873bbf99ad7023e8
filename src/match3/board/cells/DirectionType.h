// The eight directions by their numbers, clockwise from down, and none. Level files carry these numbers.
#pragma once

#include "match3/board/cells/CellPosition.h"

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
constexpr int toLeft(int direction) {
    return getType(direction) == NO ? NO : (direction + 1) % COUNT;
}
constexpr int toRight(int direction) {
    return getType(direction) == NO ? NO : (direction + 7) % COUNT;
}
constexpr int opposingDirection(int direction) {
    return getType(direction) == NO ? NO : (direction + 4) % COUNT;
}

}
