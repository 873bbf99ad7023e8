// How much a combination hurts the boss of a boss level.
#pragma once

#include "match3/board/level/BossLevelModel.h"
#include "match3/match/GemCombinationModel.h"

struct BossDamage {
    int amount = 0;
    bool showsAtOnce = false; // otherwise the player sees it when the collected gems arrive

    // `score` is what one thing in the combination is worth.
    static BossDamage of(const GemCombinationModel& combination, int score, const BossLevelModel& boss);
};
