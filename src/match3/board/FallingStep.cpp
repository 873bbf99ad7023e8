#include "match3/board/FallingStep.h"

#include "match3/board/machinery/BallsSettings.h"

// Notes the cell, and tells whether it was noted before.
static bool wasTried(CellBitMatrix& tried, const CellModel& cell) {
    if (tried.hasPosition(cell.row(), cell.column()))
        return true;
    tried.addPosition(cell.row(), cell.column());
    return false;
}

// Whether the cell's gem may have come from the target.
static bool mayHaveComeFrom(const CellModel& cell, const CellModel& target) {
    return cell.gem()->hasPassed(cell.incomingPosesBitMatrix(), target.position());
}

bool FallingStep::step(CellModel& cell) {
    _triedTargets.clear();
    _triedSources.clear();
    if (stepStraight(cell))
        return true;
    // Where a cell has two ways out, its gems never slide.
    return cell.gravityOut().size() == 1 &&
           (stepSideways(cell, DirectionType::toLeft(cell.gravityDirection())) ||
            stepSideways(cell, DirectionType::toRight(cell.gravityDirection())));
}

bool FallingStep::stepStraight(CellModel& cell) {
    for (const int direction : cell.gravityOut()) {
        CellModel* target = cell.getNeighborAt(direction);
        if (!target || mayHaveComeFrom(cell, *target))
            continue;
        CellModel* rest = findRest(*target, cell.gemPtr(), true);
        if (!rest)
            continue;
        // A place further on is kept for the gem while it is on its way.
        if (rest != target)
            rest->reservedBy = cell.gemPtr();
        cell.moveGemTo(*target);
        return true;
    }
    return false;
}

// Where the gem comes to rest if it goes into the cell: there, or in one that it can pass on to. None without
// room.
CellModel* FallingStep::findRest(CellModel& cell, const GemPtr& gem, bool isFirstStep) {
    if (!cell.isPassable() || wasTried(_triedTargets, cell) || cell.isTop())
        return nullptr;
    const bool isTaken = isClaimedByOther(cell, gem);
    if (cell.ableToContain() && !cell.gem() && !isTaken)
        return &cell;
    if ((isTaken && !isFirstStep) || !cell.canJump)
        return nullptr;
    for (const int direction : cell.gravityOut()) {
        CellModel* next = cell.getNeighborAt(direction);
        if (CellModel* rest = next ? findRest(*next, gem, false) : nullptr)
            return rest;
    }
    return nullptr;
}

bool FallingStep::stepSideways(CellModel& cell, int direction) {
    CellModel* target = cell.getNeighborAt(direction);
    if (!target || target->gem() || !target->ableToContain() || mayHaveComeFrom(cell, *target))
        return false;
    // The gem must be able to fall on without turning back.
    if (!target->isBottom()) {
        const CellPosition slide = DirectionType::relativePosition(direction);
        const CellPosition onward = DirectionType::relativePosition(target->gravityDirection());
        if (slide.row != onward.row && slide.column != onward.column)
            return false;
    }
    if (isWaitingForVerticalFalling(*target) || isClaimedByOther(*target, cell.gemPtr()))
        return false;
    cell.moveGemTo(*target);
    return true;
}

// Whether the cell will be filled straight from above, by a gem on its way or by a new one.
bool FallingStep::isWaitingForVerticalFalling(const CellModel& cell) {
    if (wasTried(_triedSources, cell))
        return false;
    if (cell.hasMovableEntity())
        return true;
    if (!cell.isPassable())
        return false;
    if (cell.ableToContain() && cell.isTop())
        return true;
    return std::ranges::any_of(cell.prevCellsByGravity(), [this](const CellModel* above) {
        return above->canJump && isWaitingForVerticalFalling(*above);
    });
}

bool FallingStep::isSpawnWaitingForVerticalFalling(const CellModel& spawn) {
    _triedSources.clear();
    _triedSources.addPosition(spawn.row(), spawn.column());
    return std::ranges::any_of(spawn.prevCellsByGravity(), [this](const CellModel* above) {
        return isWaitingForVerticalFalling(*above);
    });
}

// A claim ends when its gem has left the board.
bool FallingStep::isClaimed(CellModel& cell) const {
    if (!cell.reservedBy)
        return false;
    const CellModel* place = _fieldUtils.getCellByEntity(*cell.reservedBy);
    if (cell.reservedBy->isDestroyed() || !place || !place->holds(*cell.reservedBy))
        cell.reservedBy = nullptr;
    return cell.reservedBy != nullptr;
}

bool FallingStep::isClaimedByOther(CellModel& cell, const GemPtr& gem) const {
    return cell.reservedBy != gem && isClaimed(cell);
}

// Balls

void FallingStep::reserveBallPathes(BallsSettings& balls) {
    for (const CellModel* cell : balls.findBallsInField()) {
        const std::vector<CellModel*>* path = balls.getPath(*cell->gem());
        const int next = balls.getNextCellIndex(*cell->gem());
        // A ball that has not moved yet claims nothing.
        if (!path || next <= 0)
            continue;
        for (size_t i = next; i < path->size(); ++i) {
            CellModel& ahead = *(*path)[i];
            if (ahead.isInClosedByDoorsArea() || !(*path)[i - 1]->isNeighborCell(ahead, true) ||
                ahead.gem() || isClaimed(ahead))
                break;
            ahead.reservedBy = cell->gemPtr();
        }
    }
}

bool FallingStep::moveBallByPath(CellModel& cell, BallsSettings& balls) {
    CellModel* next = balls.getNextPathStep(cell);
    if (next)
        cell.moveGemTo(*next);
    return next != nullptr;
}
