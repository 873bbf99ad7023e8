// The shapes that match: walks from a first gem, each step by a direction. The finest come first. What moves
// and shuffles ask of a cell follows from them; `MatchMasks` looks for the same lines and squares in whole
// rows, and a test compares the two.
#pragma once

#include "match3/board/cells/DirectionType.h"
#include "match3/board/gems/GemCombinationType.h"

#include <algorithm>
#include <array>
#include <span>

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

// The shortest matches as one of their gems sees them: the steps from it over the others.
struct Walk {
    std::array<int, 3> directions;
    int count;
    constexpr std::span<const int> steps() const { return std::span(directions).first(count); }
};

// A line from either end and from its middle, and then a square from each of its corners.
inline constexpr size_t LINE_WALKS = 6;
inline constexpr auto WALKS = [] {
    std::array<Walk, LINE_WALKS + 4> walks{};
    size_t ends = 0;
    size_t middles = 4;
    for (const MatchShape& line : SHAPES) {
        if (line.type != MATCH_3LINE)
            continue;
        const int onward = line.steps[0];
        const int back = opposingDirection(onward);
        walks[ends++] = {{back, back}, 2};
        walks[ends++] = {{onward, onward}, 2};
        walks[middles++] = {{back, onward, onward}, 3};
    }
    const MatchShape& square = *std::ranges::find(SHAPES, MATCH_4SQUARE, &MatchShape::type);
    const auto [across, down, back] = std::array{square.steps[0], square.steps[1], square.steps[2]};
    const int up = opposingDirection(down);
    const Walk corners[] = {{{across, down, back}, 3},
                            {{back, down, across}, 3},
                            {{back, up, across}, 3},
                            {{across, up, back}, 3}};
    std::ranges::copy(corners, walks.begin() + LINE_WALKS);
    return walks;
}();

}
