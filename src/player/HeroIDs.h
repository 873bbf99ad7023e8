// The numbers by which the game server knows the heroes, and what friends give them.
#pragma once

namespace HeroTypes {

inline constexpr int PIG_ID = 1, GIRL_ID = 2, CAT_ID = 3, NO_ID = -1;
// Every hero's next level takes it, and friends send it to each other.
inline constexpr int VIRAL_RESOURCE_ID = 6;

}
