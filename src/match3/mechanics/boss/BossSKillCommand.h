// The base of what a boss's skill does to the board. Each completes at once.
#pragma once

#include "match3/board/level/BossLevelModel.h"
#include "match3/mechanics/queue/BaseGameCommand.h"

class BossSKillCommand : public BaseGameCommand {
protected:
    // The skill of the boss on the board that the command will run on.
    explicit BossSKillCommand(BossSkillInfoVO& skill) : bossSkillInfo(skill) {}

    BossSkillInfoVO& bossSkillInfo;
};
