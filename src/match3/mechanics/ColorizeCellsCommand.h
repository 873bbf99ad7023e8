// The boss gives gems that the player needs other colours.
#pragma once

#include "match3/mechanics/BossSKillCommand.h"

class ColorizeCellsCommand : public BossSKillCommand {
public:
    explicit ColorizeCellsCommand(BossSkillInfoVO& skill) : BossSKillCommand(skill) {}

protected:
    void executeExt() override;
};
