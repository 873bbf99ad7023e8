// What may lie in a cell: the numbers that levels, objectives and the board's rules share.
#pragma once

#include <array>
#include <cstdint>

namespace GemTypes {

inline constexpr int HAS_NO_COLOR = -2;    // a gem without a colour, such as a colour bomb
inline constexpr int HAS_NO_GEM_TYPE = -1; // no gem
inline constexpr int SIMPLE_GEM_TYPE = 0;  // 0 to 5 are the six plain colours
inline constexpr int COLOR_COUNT = 6;
inline constexpr int FIRST_TO_COLLECT = 6; // 6 to 9 are ingredients, the ball is the fifth
inline constexpr int BALL = 10;
inline constexpr int PATCH = 11;
inline constexpr int STONE = 16;
inline constexpr int BASKET = 17;
inline constexpr int REED_GENERATOR = 18;
inline constexpr int COCOON = 22; // 23 to 25 are cocoons with 1 to 3 layers
inline constexpr int DOOR_BUTTON_TYPE = 26;
inline constexpr int DOOR_MULTI_BUTTON_TYPE = 27;
inline constexpr int BOMB_TYPE = 30;          // 30 to 35: how old levels write timer bombs of colours 0 to 5
inline constexpr int LABEL_ELEMENT_TYPE = 36; // 36 to 41 are labels
inline constexpr int GUN = 42;
inline constexpr int GUN_BULLET = 43;
inline constexpr int WITCH_GUN = 44;
inline constexpr int PIZZA = 50;
inline constexpr int BUTTERFLY_1 = 51; // 51 to 53 match like colours
inline constexpr int BUTTERFLY_2 = 52;
inline constexpr int BUTTERFLY_3 = 53;
inline constexpr int BUTTERFLY_4 = 54;
inline constexpr int BUTTERFLY_5 = 55;
inline constexpr int DEFAULT_GEM_TYPE = 99; // a level leaves the gem to chance
inline constexpr int TRACERY_FOR_BOSS = 303;

// What the rules ask of a kind of gem. A plain colour has none of these.
enum Trait : uint8_t {
    NEVER_MATCHES = 1,   // and so it never moves in a shuffle
    HAS_LAYERS = 2,      // its count; whatever hits it takes one
    HEARS_MATCHES = 4,   // beside it, while nobody hears when it goes itself
    HIT_FROM_BESIDE = 8, // by such a match
    SHIELDED = 16,       // no booster, skill or gun reaches it
    STAYS = 32,          // the cat can't let it change places
    KEEPS_REEDS_OFF = 64,
    IS_MUTE = 128, // when a booster hits it, nothing beside it hears of that

    OBSTACLE = NEVER_MATCHES | HAS_LAYERS | HEARS_MATCHES | HIT_FROM_BESIDE | STAYS | KEEPS_REEDS_OFF,
};

struct Kind {
    int type;
    int traits;
};

// All that have any, but for the patches: they are obstacles too, and GemOptions says which types they have.
inline constexpr Kind KINDS[] = {
    {STONE, OBSTACLE | IS_MUTE},
    {BASKET, HEARS_MATCHES | SHIELDED | STAYS},
    {REED_GENERATOR, NEVER_MATCHES | SHIELDED | STAYS | KEEPS_REEDS_OFF},
    {COCOON, HAS_LAYERS | HEARS_MATCHES | HIT_FROM_BESIDE},
    {DOOR_BUTTON_TYPE, STAYS},
    {DOOR_MULTI_BUTTON_TYPE, STAYS},
    {GUN, NEVER_MATCHES | HEARS_MATCHES | HIT_FROM_BESIDE | STAYS | KEEPS_REEDS_OFF},
    {WITCH_GUN, STAYS | KEEPS_REEDS_OFF},
    {PIZZA, HEARS_MATCHES | SHIELDED | STAYS | KEEPS_REEDS_OFF},
};

// Chances of a level are listed in this order.
inline constexpr int COLOR_TYPES[] = {0, 1, 2, 3, 4, 5, BUTTERFLY_1, BUTTERFLY_2, BUTTERFLY_3};

// The traits by type, since the search for matches asks for them all the time.
inline constexpr auto TRAITS = [] {
    std::array<uint8_t, DEFAULT_GEM_TYPE> traits{};
    for (const Kind& kind : KINDS)
        traits[kind.type] = static_cast<uint8_t>(kind.traits);
    return traits;
}();
constexpr int traitsOf(int type) {
    return static_cast<size_t>(type) < TRAITS.size() ? TRAITS[type] : 0;
}

constexpr bool isTrueColorType(int type) {
    return type >= 0 && type < COLOR_COUNT;
}
// The place of a colour in that list; -1 for whatever has none.
constexpr int colorIndexOf(int type) {
    if (isTrueColorType(type))
        return type;
    return type >= BUTTERFLY_1 && type <= BUTTERFLY_3 ? COLOR_COUNT + type - BUTTERFLY_1 : -1;
}
constexpr bool isColorType(int type) {
    return colorIndexOf(type) != -1;
}
constexpr bool isCollectableType(int type) {
    return type >= FIRST_TO_COLLECT && type <= BALL;
}
constexpr int getCollectTypeByIndex(int index) {
    return index >= 0 && index <= BALL - FIRST_TO_COLLECT ? FIRST_TO_COLLECT + index : -1;
}
constexpr bool isOldBombType(int type) {
    return type >= BOMB_TYPE && type < BOMB_TYPE + COLOR_COUNT;
}
constexpr int getTimerBombColor(int type) {
    return type - BOMB_TYPE;
}
constexpr bool isCocoonType(int type) {
    return type >= COCOON && type <= COCOON + 3;
}
constexpr bool isButterflyType(int type) {
    return type >= BUTTERFLY_1 && type <= BUTTERFLY_5;
}
constexpr bool isDoorButtonType(int type) {
    return type == DOOR_BUTTON_TYPE || type == DOOR_MULTI_BUTTON_TYPE;
}
constexpr bool isLabelType(int type) {
    return type >= LABEL_ELEMENT_TYPE && type < LABEL_ELEMENT_TYPE + COLOR_COUNT;
}

}

// What a gem can do besides being matched.
namespace GemSubType {

inline constexpr int SIMPLE = 0;
inline constexpr int H_BOMB = 1;
inline constexpr int V_BOMB = 2;
inline constexpr int CROSS_BOMB = 3;
inline constexpr int X_CROSS_BOMB = 4;
inline constexpr int AROUND_BOMB = 5;
inline constexpr int BIG_AROUND_BOMB = 6;
inline constexpr int TIMER_BOMB = 7;
inline constexpr int COLOR_BOMB = 8;
inline constexpr int CHAIN_AROUND_BOMB = 9;
inline constexpr int CHAIN_CLONE_BOMB = 10;
inline constexpr int BUG = 11;
inline constexpr int PAINTER_BOMB = 20;

// The subtype itself for a gem that goes off, else 0.
constexpr int isSpecial(int subType) {
    const bool special = (subType >= H_BOMB && subType <= CHAIN_CLONE_BOMB && subType != TIMER_BOMB) ||
                         subType == PAINTER_BOMB;
    return special ? subType : SIMPLE;
}

}

// The subtype by which a goal asks for timer bombs.
namespace FieldElementSubTypes {

inline constexpr int BOMB_ELEMENT = GemSubType::TIMER_BOMB;

}
