// The boss puts timer bombs, thorns, reeds or stones on the board.
#pragma once

#include "match3/mechanics/boss/BossSKillCommand.h"

// Works out its cells through helpers that pass lists of cell pointers, while addBlock takes a
// single cell that it may change. It adds no fields: the skill is held by reference in the base,
// so it must outlive the command.
class AddBlockElementsCommand : public BossSKillCommand {
public:
    explicit AddBlockElementsCommand(BossSkillInfoVO& skill) : BossSKillCommand(skill) {}

protected:
    void executeExt() override;

private:
    bool isValid(const CellModel& cell) const;
    std::vector<CellModel*> chooseCells();
    std::vector<CellModel*> cellsOf(const std::vector<CellPosition>& places) const;
    std::vector<CellModel*> validOf(std::span<CellModel* const> cells) const;
    std::vector<CellModel*> draw(std::span<CellModel* const> candidates, int count);
    std::vector<CellModel*> drawAnywhere(int count);
    std::vector<CellModel*> drawPlacement();
    void findPlacements();
    void addBlock(CellModel& cell);
};
