// The boss turns cells into holes.
#pragma once

#include "match3/mechanics/boss/BossSKillCommand.h"

// Filters and draws the cells in executeExt, then empties them one at a time through removeCell.
class DestroyCellsCommand : public BossSKillCommand {
public:
    explicit DestroyCellsCommand(BossSkillInfoVO& skill) : BossSKillCommand(skill) {}

protected:
    void executeExt() override;

private:
    void removeCell(CellModel& cell);
};
