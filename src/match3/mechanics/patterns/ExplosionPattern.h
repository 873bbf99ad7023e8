// Destroys everything that can go on a line, on both diagonals or on a cross through the cell aimed at.
#pragma once

#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"

class ExplosionPattern : public BaseBoosterBehaviorPattern {
public:
    // Rows and columns are whole; the arms of crosses end at closed doors.
    enum Shape { HORIZONTAL_EXPLOSION, VERTICAL_EXPLOSION, X_CROSS_EXPLOSION, CROSS_EXPLOSION };

    ExplosionPattern(GameSession& session, Shape shape)
        : BaseBoosterBehaviorPattern(session),
          _shape(shape) {}

    bool canApplyToCell(const CellModel* cell) const override;
    bool canHoverEntity(const CellModel* cell) const override { return cell && cell->gem(); }
    // Those of the cell under the finger, which `apply` then destroys; none without one.
    std::vector<CellModel*> getTargetCells() override;
    bool applyToCell(CellModel* cell) override;

protected:
    bool applyInternal() override;

private:
    void hit(CellModel& cell);

    Shape _shape;
};
