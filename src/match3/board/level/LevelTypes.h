// What a level asks for, and what its boss can do.
#pragma once

namespace LevelType {

inline constexpr int MOVES = 0;
inline constexpr int FULL_DOWN_ELEMENTS = 1; // bring the ingredients down
inline constexpr int TIME = 2;
inline constexpr int ERA_OF_TRANSITION = 3; // a boss

}

namespace LevelObjectiveTypes {

inline constexpr int CELL_TYPE = 0;
inline constexpr int ENTITY_TYPE = 1;
inline constexpr int CELL_FEATURE_TYPE = 2;

}

namespace BossConstants {

inline constexpr int DESTROY_SKILL = 1;
inline constexpr int REGENERATION_SKILL = 2;
inline constexpr int COLORIZE_SKILL = 3;
inline constexpr int BOMB_BLOCKER_SKILL = 4;
inline constexpr int THORN_BLOCKER_SKILL = 5;
inline constexpr int REED_BLOCKER_SKILL = 6;
inline constexpr int STONE_BLOCKER_SKILL = 7;

constexpr bool isBlockerSkills(int skill) {
    return skill >= BOMB_BLOCKER_SKILL && skill <= STONE_BLOCKER_SKILL;
}

}
