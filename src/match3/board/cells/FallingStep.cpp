// How one gem moves one cell under gravity: straight on, through holes and over patches, else sideways; never
// into a cell that is filled from above, and never back to where it may have come from.
#include "match3/board/FieldUtils.h"

#include <algorithm>

// A head is a spawn, or hangs below nothing but holes and patches up to one or to the edge.
bool CellModel::isTop() const {
    return isHead(0);
}

bool CellModel::isHead(uint32_t question) const {
    if (hasWaitingSpawn())
        return true;
    const std::span<CellModel* const> previous = _strongPrevious;
    for (const CellModel* cell : previous)
        if (cell->ableToContain() && (!cell->_gem || cell->_gem->isBlocker()))
            return false;
    if (previous.empty())
        return true;

    // In a gravity ring every cell is asked once.
    _triedHead = question ? question : ++_fieldUtils._questions;
    return std::ranges::all_of(previous, [&](const CellModel* cell) {
        return cell->_triedHead == _triedHead || cell->isHead(_triedHead);
    });
}

bool CellModel::fallGemFrom() {
    if (!hasMovableEntity() || !canJump)
        return false;
    _fieldUtils._fall = ++_fieldUtils._questions;
    return stepStraight() || stepSideways(true) || stepSideways(false);
}

bool CellModel::stepStraight() {
    for (int i = 0; i < _gravityOutCount; ++i) {
        CellModel* target = _reachable[_gravityOut[i]];
        if (!target || _gem->incomingPosesBitMatrix.hasPosition(target->_row, target->_column))
            continue;
        if (target->take(_gem, true)) {
            moveGemTo(*target);
            return true;
        }
    }
    return false;
}

// Whether the gem can stay here, or pass towards a cell where it can; that cell is then kept for it.
bool CellModel::take(const GemPtr& gem, bool firstStep) {
    if (_triedTarget == _fieldUtils._fall)
        return false;
    _triedTarget = _fieldUtils._fall;
    if (!isPassable() || isTop())
        return false;
    const bool claimed = isClaimedByOther(*gem);
    if (ableToContain() && !_gem && !claimed) {
        if (!firstStep)
            _claim = gem;
        return true;
    }
    if ((claimed && !firstStep) || !canJump)
        return false;
    for (int i = 0; i < _gravityOutCount; ++i)
        if (CellModel* next = _reachable[_gravityOut[i]]; next && next->take(gem, false))
            return true;
    return false;
}

bool CellModel::stepSideways(bool left) {
    // Where a cell has two ways out, its gems never slide.
    if (_gravityOutCount != 1)
        return false;
    const int direction =
        left ? DirectionType::toLeft(_gravityOut[0]) : DirectionType::toRight(_gravityOut[0]);
    CellModel* target = _reachable[direction];
    if (!target || target->_gem || !target->ableToContain())
        return false;
    if (_gem->incomingPosesBitMatrix.hasPosition(target->_row, target->_column))
        return false;
    if (target->_gravityOutCount) {
        const CellPosition slide = DirectionType::relativePosition(direction);
        const CellPosition onward = DirectionType::relativePosition(target->_gravityOut[0]);
        if (slide.row != onward.row && slide.column != onward.column)
            return false;
    }
    if (target->isWaitingForVerticalFalling() || target->isClaimedByOther(*_gem))
        return false;
    moveGemTo(*target);
    return true;
}

bool CellModel::isWaitingForVerticalFalling() {
    if (_triedSource == _fieldUtils._fall)
        return false;
    _triedSource = _fieldUtils._fall;
    if (hasMovableEntity())
        return true;
    if (!isPassable())
        return false;
    if (ableToContain() && isTop())
        return true;
    for (CellModel* cell : prevCellsByGravity())
        if (cell->canJump && cell->isWaitingForVerticalFalling())
            return true;
    return false;
}

bool CellModel::isSpawnWaitingForVerticalFalling(CellModel& spawn) {
    spawn._fieldUtils._fall = ++spawn._fieldUtils._questions;
    spawn._triedSource = spawn._fieldUtils._fall;
    for (CellModel* cell : spawn.prevCellsByGravity())
        if (cell->isWaitingForVerticalFalling())
            return true;
    return false;
}

// A claim ends when its gem has left the board.
bool CellModel::isClaimed() {
    if (!_claim)
        return false;
    const CellModel* place = _fieldUtils.getCellByEntity(*_claim);
    if (!_claim->isDestroyed() && place && (place->_gem == _claim || place->_parked == _claim))
        return true;
    _claim = nullptr;
    return false;
}

void CellModel::moveGemTo(CellModel& target) {
    // A gem that falls on through the cell gives up its claim, so that another one can land there.
    if (target._claim == _gem)
        target._claim = nullptr;
    target._parked = std::move(target._gem);
    target._gem = std::move(_gem);
    target._gem->setPosition(target._row, target._column);
    target._gem->incomingPosesBitMatrix.addMatrix(target.incomingPosesBitMatrix);
    target.updateGemEffect();

    _gem = std::move(_parked);
    if (_gem) {
        _gem->setPosition(_row, _column);
        updateGemEffect();
    }
}
