// Destroys the gems of a chain that the player drew through one colour, one by one.
#pragma once

#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"

class ChainGemMechanicPattern : public BaseBoosterBehaviorPattern {
public:
    using BaseBoosterBehaviorPattern::BaseBoosterBehaviorPattern;

    // The target cells are all of the colour that the finger touched last.
    bool canApplyToCell(const CellModel* cell) const override;
    bool applyToCell(CellModel* cell) override;

protected:
    void onCellHover(CellModel* cell) override;
};
