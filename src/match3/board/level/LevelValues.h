// How the readers of a level take its numbers.
#pragma once

#include "platform/basics/Json.h"

#include <limits>
#include <vector>

namespace LevelValues {

inline constexpr int ANY = std::numeric_limits<int>::max();
inline constexpr int LAYERS_MAX = 1000;
inline constexpr int COUNT_MAX = 1'000'000; // of moves, and of what a goal asks for; both are added to
// No level needs more rows or columns; a wrong number would otherwise fill the memory.
inline constexpr int LEVEL_SIZE_MAX = 1000;

// A value that may be missing, but may not lie beyond these bounds.
inline int within(const JsonReader& json, const char* key, int otherwise, int lowest, int highest) {
    return json.has(key) ? json.integerFrom(key, lowest, highest) : otherwise;
}

inline std::vector<int> integersOf(const JsonReader& list) {
    std::vector<int> values;
    for (const JsonReader& value : list.list())
        values.push_back(value.integer());
    return values;
}

// The two numbers of a place. It may lie beside the board, but not absurdly far from it.
inline std::pair<int, int> pairOf(const JsonReader& list, const char* expected) {
    const std::vector<int> values = integersOf(list);
    const auto isNear = [](int value) { return value >= -LEVEL_SIZE_MAX && value <= LEVEL_SIZE_MAX; };
    if (values.size() >= 2 && isNear(values[0]) && isNear(values[1]))
        return {values[0], values[1]};
    list.refuse("", expected);
    return {};
}

}
