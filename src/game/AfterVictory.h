// What else a won level brings: an achievement for its boss, and a word about friends who were left behind.
#pragma once

#include "platform/basics/Json.h"

#include <string>

class SystemManager;

namespace AfterVictory {

inline constexpr int FIRST_LEVEL = 6; // before it nobody is compared with friends

// "BOSS_1_15" for the boss at the end of the first location, "BOSS_1_5" for that of its secret path; "" for
// any other level.
std::string bossAchievement(int level);
void unlockBossAchievement(SystemManager& systemManager, int level);

// After a win that raised the player's level: whether a dialog tells that a friend was left behind. Whoever
// has a score in the won level has come further since their own level was told.
bool checkOvertake(SystemManager& systemManager, const Json& levelTop);

// Whether a friend led the level's top before, and the player's points have now reached that friend's.
bool isFriendBeaten(const Json& topBefore, int points, const std::string& playerID);

}
