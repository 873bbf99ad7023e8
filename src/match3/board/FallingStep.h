// How one gem moves one cell under gravity: straight on, through holes and over patches, else sideways; never
// into a cell that is filled from above, and never back to where it may have come from. Balls take the same
// step along their paths.
#pragma once

#include "match3/board/FieldUtils.h"

#include <algorithm>

class BallsSettings;

class FallingStep {
public:
    explicit FallingStep(const FieldUtils& fieldUtils) : _fieldUtils(fieldUtils) {}

    // Moves the cell's gem one cell on; true when it moved.
    bool fallGemFrom(CellModel& cell) {
        return cell.gem() && std::ranges::any_of(cell.fallTargets(), &CellModel::isPassable) &&
               cell.hasMovableEntity() && cell.canJump && step(cell);
    }
    // Whether a gem is on its way into a spawn.
    bool isSpawnWaitingForVerticalFalling(const CellModel& spawn);

    // Claims the free cells ahead of every ball, so that no gem comes to rest there.
    void reserveBallPathes(BallsSettings& balls);
    // Moves the cell's ball one cell along its path; true when it moved.
    static bool moveBallByPath(CellModel& cell, BallsSettings& balls);

private:
    bool step(CellModel& cell);
    bool stepStraight(CellModel& cell);
    bool stepSideways(CellModel& cell, int direction);
    CellModel* findRest(CellModel& cell, const GemPtr& gem, bool isFirstStep);
    bool isWaitingForVerticalFalling(const CellModel& cell);
    bool isClaimed(CellModel& cell) const;
    bool isClaimedByOther(CellModel& cell, const GemPtr& gem) const;

    const FieldUtils& _fieldUtils;
    // The cells that the running step has looked at. Gravity may lead round in a ring.
    CellBitMatrix _triedTargets{_fieldUtils.rowCount()};
    CellBitMatrix _triedSources{_fieldUtils.rowCount()};
};
