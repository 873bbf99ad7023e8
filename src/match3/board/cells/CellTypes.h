// The kinds of cells, of what cells give birth to, and of what lies on them. Level files carry these numbers.
#pragma once

namespace CellModelType {

inline constexpr int CLOSED = 0; // a hole
inline constexpr int NORMAL = 1;
inline constexpr int CUSHION = 2; // gems stop here
inline constexpr int NORAML_JUMP = 3;
inline constexpr int PATH_TOP_LEFT = 4;
inline constexpr int PATH_TOP_RIGHT = 5;
inline constexpr int PATH_BOTTOM_LEFT = 6;
inline constexpr int PATH_BOTTOM_RIGHT = 7;
inline constexpr int PATH_HORIZONTAL = 8;
inline constexpr int PATH_VERTICAL = 9;
inline constexpr int PATH_CROSSWAY = 10;
inline constexpr int MOVABLE_CELLS = 90; // everything above belongs to the platform of that number

constexpr bool isPathType(int type) {
    return type >= PATH_TOP_LEFT && type <= PATH_CROSSWAY;
}

}

namespace SpawnCellType {

inline constexpr int HAS_NO_SPAWN = -1;
inline constexpr int SPAWN_COLLECT = 0; // the exit where ingredients leave the board
inline constexpr int SPAWN_GENERATE_NORMAL_GEM = 1;
inline constexpr int SPAWN_GENERATE_COLLECT_GEM_RND = 2;
inline constexpr int SPAWN_COLLECT_FIRST = 3; // 3 to 6 give one kind of ingredient each
inline constexpr int SPAWN_COLLECT_LAST = 6;
inline constexpr int SPAWN_EMPTY = 7; // starts empty, and
inline constexpr int BALL = 7;        // later gives balls
inline constexpr int EMPTY_PRESET = 8;
inline constexpr int LABEL_GEM = 9;
inline constexpr int LABEL_AT_START = 10;
inline constexpr int LABEL_AT_START_ONE = 11;
inline constexpr int LABEL_AT_START_TWO = 12;
inline constexpr int COCOON_SPAWN = 13;
inline constexpr int BUG = 16;

// The place of an ingredient's spawn in the list of ingredients, the ball's included; -1 for others.
constexpr int getIndexForGenerateGemType(int spawn) {
    return spawn >= SPAWN_COLLECT_FIRST && spawn <= BALL ? spawn - SPAWN_COLLECT_FIRST : -1;
}

}

namespace CellFeatureTypes {

inline constexpr int REED_FEATURE_ELEMENT = 1;
inline constexpr int GRID_FEATURE_ELEMENT = 2;
inline constexpr int TRACERY = 3;
inline constexpr int DOOR = 4;
inline constexpr const char* FEATURE_PREFIX = "cellFeature_";

// What the rules ask of a kind.
enum Trait {
    COVERS_GEM = 1,      // whatever hits the gem hits this first
    HOLDS_GEM = 2,       // which neither falls nor changes places
    HIDES_GEM = 4,       // which can't match, nor be chosen by its colour
    HIT_FROM_BESIDE = 8, // by a match
    HAS_LAYERS = 16,     // each with a picture, and a goal counts the last one
};

struct Kind {
    int type;
    int traits;
    const char* layerName; // of the board, on which its picture lies
};

inline constexpr Kind KINDS[] = {
    {REED_FEATURE_ELEMENT, COVERS_GEM | HOLDS_GEM | HIDES_GEM | HIT_FROM_BESIDE, "_cellsFeatureLayer"},
    {GRID_FEATURE_ELEMENT, COVERS_GEM | HOLDS_GEM | HAS_LAYERS, "_gemsEffectsLayer"},
    {TRACERY, HAS_LAYERS, "_middleLayer"},
    {DOOR, 0, "_cellsFeatureLayer"},
};

constexpr const Kind* find(int type) {
    for (const Kind& kind : KINDS)
        if (kind.type == type)
            return &kind;
    return nullptr;
}
constexpr bool has(int type, int trait) {
    const Kind* kind = find(type);
    return kind && kind->traits & trait;
}

}
