// Destroys what one cell holds, however many layers it has.
#pragma once

#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"

class EraseCellContentPattern : public BaseBoosterBehaviorPattern {
public:
    using BaseBoosterBehaviorPattern::BaseBoosterBehaviorPattern;

    bool canApplyToCell(const CellModel* cell) const override;
    std::vector<CellModel*> getTargetCells() override;
    // False where the gem only changed: a butterfly grew, or a button opened its doors.
    bool applyToCell(CellModel* cell) override;

protected:
    bool applyInternal() override { return applyToCell(hoverCell()); }
};
