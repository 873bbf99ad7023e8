// Destroys gems that the player picks one by one.
#pragma once

#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"

class SelectiveExplosionPattern : public BaseBoosterBehaviorPattern {
public:
    SelectiveExplosionPattern(GameSession& session, int count)
        : BaseBoosterBehaviorPattern(session),
          _countToExplose(count) {}

    bool canApplyToCell(const CellModel* cell) const override;
    bool applyToCell(CellModel* cell) override;

protected:
    // A pick is never taken back.
    void onCellTouch(CellModel* cell) override;
    bool applyInternal() override;

private:
    int _countToExplose;
};
