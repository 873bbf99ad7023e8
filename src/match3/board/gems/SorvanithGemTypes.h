// The plain colours of this game, and how its pictures are called.
#pragma once

#include "match3/board/gems/GemTypes.h"

#include <algorithm>
#include <cstdint>
#include <vector>

namespace SorvanithGemTypes {

inline constexpr int ENTITY_RED = 0;
inline constexpr int ENTITY_ORANGE = 1;
inline constexpr int ENTITY_YELLOW = 2;
inline constexpr int ENTITY_GREEN = 3;
inline constexpr int ENTITY_BLUE = 4;
inline constexpr int ENTITY_VIOLET = 5;

inline constexpr const char* COLOR_NAMES[] = {"Red", "Orange", "Yellow", "Green", "Blue", "Pink"};
inline constexpr uint32_t COLORS[] = {0xFF0000, 0xFF8000, 0xFFFF00, 0x00FF00, 0x0080FF, 0x8000FF};

inline constexpr int FIELD_SIZE = 9;
inline constexpr const char* ENTITY_PREFIX = "entity_"; // followed by the type

// The plain colours in order, without the excluded ones.
inline std::vector<int> getColorTypes(const std::vector<int>& excluded = {}) {
    std::vector<int> types;
    for (int type = 0; type < GemTypes::COLOR_COUNT; ++type)
        if (std::find(excluded.begin(), excluded.end(), type) == excluded.end())
            types.push_back(type);
    return types;
}

}
