// How the readers of a level take its numbers.
#pragma once

#include "platform/basics/Json.h"

#include <limits>
#include <vector>

namespace LevelValues {

inline constexpr int ANY = std::numeric_limits<int>::max();
inline constexpr int LAYERS_MAX = 1000;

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

}
