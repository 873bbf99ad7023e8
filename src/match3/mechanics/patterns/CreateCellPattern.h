// Turns a hole into a cell that gems fall into.
#pragma once

#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"

class CreateCellPattern : public BaseBoosterBehaviorPattern {
public:
    using BaseBoosterBehaviorPattern::BaseBoosterBehaviorPattern;

    // Platforms need the holes on their way.
    bool canApplyToCell(const CellModel* cell) const override;
    // Every hole that could be opened when it was first asked.
    std::vector<CellModel*> getTargetCells() override;
    bool applyToCell(CellModel* cell) override;
};
