// Lets the player choose two gems anywhere. Its owner exchanges them; a use then tells whether they match,
// and the turn that follows plays it.
#pragma once

#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"

class GemsSwapPattern : public BaseBoosterBehaviorPattern {
public:
    // Always two places, the first choice and the second; none where nothing is chosen.
    explicit GemsSwapPattern(GameSession& session) : BaseBoosterBehaviorPattern(session) {
        _targetCells = {nullptr, nullptr};
    }

    bool canApplyToCell(const CellModel* cell) const override;
    bool applyToCell(CellModel*) override { return applyInternal(); }

protected:
    // Another touch replaces the second choice, and one on the first drops it.
    void onCellTouch(CellModel* cell) override;
    bool applyInternal() override { return _session.combinations.hasMatch(); }
};
