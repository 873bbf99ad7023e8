// Collects every gem of the colour aimed at, or presses every door button.
#pragma once

#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"

class ColorCollectorPattern : public BaseBoosterBehaviorPattern {
public:
    using BaseBoosterBehaviorPattern::BaseBoosterBehaviorPattern;

    bool canApplyToCell(const CellModel* cell) const override;
    bool canHoverEntity(const CellModel* cell) const override {
        return canApplyToCell(cell) && !isLocked(*cell->gem());
    }
    // Follows the finger, and keeps the last colour while there is no gem under it.
    std::vector<CellModel*> getTargetCells() override;

protected:
    bool applyInternal() override;
};
