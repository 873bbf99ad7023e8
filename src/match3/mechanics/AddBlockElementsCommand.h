// The boss puts timer bombs, thorns, reeds or stones on the board.
#pragma once

#include "match3/mechanics/BossSKillCommand.h"

class AddBlockElementsCommand : public BossSKillCommand {
public:
    explicit AddBlockElementsCommand(BossSkillInfoVO& skill) : BossSKillCommand(skill) {}

protected:
    void executeExt() override;
};
