// The shapes that match: walks from a first gem, each step by a direction. The finest come first.
#pragma once

#include "match3/board/cells/DirectionType.h"
#include "match3/board/gems/GemCombinationType.h"

#include <algorithm>
#include <array>

struct MatchShape {
    static constexpr int STEPS_MAX = 4;

    int type;
    int stepCount;
    std::array<int, STEPS_MAX> steps;

    // Every shape but a line of three leaves a special gem.
    constexpr bool hasConvertation() const { return type != GemCombinationType::MATCH_3LINE; }
    // Any match holds a line of three or a square, so a probe looks only for shapes that report such a type.
    static constexpr bool isFastPattern(int type) {
        return type == GemCombinationType::MATCH_3LINE || type == GemCombinationType::MATCH_4SQUARE;
    }
};

namespace CombinationsConfig {

using namespace DirectionType;
using namespace GemCombinationType;

inline constexpr MatchShape SHAPES[] = {
    {MATCH_5LINE, 4, {RIGHT, RIGHT, RIGHT, RIGHT}},
    {MATCH_5LINE, 4, {DOWN, DOWN, DOWN, DOWN}},
    {MATCH_L, 4, {DOWN, DOWN, RIGHT, RIGHT}},
    {MATCH_L, 4, {DOWN, DOWN, LEFT, LEFT}},
    {MATCH_L, 4, {RIGHT, RIGHT, DOWN, DOWN}},
    {MATCH_L, 4, {UP, UP, RIGHT, RIGHT}},
    {MATCH_T, 4, {RIGHT, RIGHT, DOWN_LEFT, DOWN}},
    {MATCH_T, 4, {DOWN, DOWN, UP_RIGHT, RIGHT}},
    {MATCH_T, 4, {DOWN, DOWN_LEFT, RIGHT, RIGHT}},
    {MATCH_T, 4, {DOWN, DOWN, UP_LEFT, LEFT}},
    {MATCH_4LINE_H, 3, {RIGHT, RIGHT, RIGHT}},
    {MATCH_4LINE_V, 3, {DOWN, DOWN, DOWN}},
    {MATCH_4SQUARE, 3, {RIGHT, DOWN, LEFT}}, // only in games whose rules know squares
    {MATCH_3LINE, 2, {RIGHT, RIGHT}},
    {MATCH_3LINE, 2, {DOWN, DOWN}},
};
static_assert(std::ranges::max(SHAPES, {}, &MatchShape::stepCount).stepCount <= MatchShape::STEPS_MAX);

}
