// Why gems leave the board together: a shape, a single gem, or a special gem that went off.
#pragma once

#include "match3/board/gems/GemTypes.h"

#include <span>
#include <string>

struct BoardContext;

namespace GemCombinationType {

inline constexpr int NO_COMBINATION = 0;
inline constexpr int MATCH_SINGLE = 1;
inline constexpr int MATCH_3LINE = 2;
inline constexpr int MATCH_4LINE_H = 3;
inline constexpr int MATCH_4LINE_V = 4;
inline constexpr int MATCH_4SQUARE = 5;
inline constexpr int MATCH_T = 6;
inline constexpr int MATCH_L = 7;
inline constexpr int MATCH_5LINE = 8;
inline constexpr int ACTIVATE_V_BOMB = 9;
inline constexpr int ACTIVATE_H_BOMB = 10;
inline constexpr int ACTIVATE_CROSS_BOMB = 11;
inline constexpr int ACTIVATE_X_CROSS_BOMB = 12;
inline constexpr int ACTIVATE_AROUND_BOMB = 13;
inline constexpr int ACTIVATE_BIG_AROUND_BOMB = 14;
inline constexpr int ACTIVATE_COLOR_BOMB = 15;
inline constexpr int ACTIVATE_PAINTER_BOMB = 16;

// What the gem that started a combination turns into, and what logs call the combination.
struct Record {
    const char* name;
    int rewardType;
};

inline constexpr Record RECORDS[] = {
    {"NO_COMBINATION", GemSubType::SIMPLE},       {"MATCH_SINGLE", GemSubType::SIMPLE},
    {"MATCH_3LINE", GemSubType::SIMPLE},          {"MATCH_4LINE_H", GemSubType::V_BOMB},
    {"MATCH_4LINE_V", GemSubType::H_BOMB},        {"MATCH_4SQUARE", GemSubType::SIMPLE},
    {"MATCH_T", GemSubType::X_CROSS_BOMB},        {"MATCH_L", GemSubType::CROSS_BOMB},
    {"MATCH_5LINE", GemSubType::BIG_AROUND_BOMB},
};

// The records that a board plays by. Blasts have none of their own: they get that of no combination.
class Dictionary {
public:
    constexpr void setup(std::span<const Record> records) { _records = records; }
    constexpr void empty() { _records = {}; }

    constexpr bool isRegistered(int type) const {
        return type >= NO_COMBINATION && type < std::ssize(_records);
    }
    constexpr const Record& getType(int type) const {
        return isRegistered(type) ? _records[type] : RECORDS[NO_COMBINATION];
    }

private:
    std::span<const Record> _records = RECORDS;
};

constexpr const Record& getType(int type) {
    return Dictionary().getType(type);
}
// By the board's own records. Its log is told of a type without one.
const char* getCombinationTypeName(int type, const BoardContext& context);
constexpr bool isTypeOfCombinationActivatedByBomb(int type) {
    return type >= ACTIVATE_V_BOMB && type <= ACTIVATE_PAINTER_BOMB;
}
// The type itself for a shape that leaves a special gem, else 0.
constexpr int validateSubType(int type) {
    return type >= MATCH_4LINE_H && type <= MATCH_5LINE ? type : 0;
}

// The shape that a level's number stands for; `NO_COMBINATION` where it stands for none.
int translateOldMatchType(int code);
// Levels name a special gem by the shape that makes it; every other number is a subtype already.
int subTypeFromConfig(int code);

}
