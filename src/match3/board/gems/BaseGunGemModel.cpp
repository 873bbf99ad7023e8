/*
 * A gun works through a list of colours, each with the number of matches it takes to charge.
 * Matches arrive through matchMeBy, directly or from the neighbour scan, and end in charge, which
 * marks the gun as matched once the count is used up. shoot clears that mark, and changeMarker
 * then moves on to the next colour. A shot also leaves _canCharge false until resetCharge or a
 * booster sets it again.
 */
#include "match3/board/gems/BaseGunGemModel.h"

#include "match3/board/BoardContext.h"
#include "match3/board/cells/CellModel.h"
#include "match3/board/gems/MatchDataVO.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <algorithm>

static constexpr int FULL_TURN = 360;

BaseGunGemModel::BaseGunGemModel(BoardContext& context)
    : BaseGemModel(*context.gemOptions),
      _context(context) {
    indestructible = true;
    canTransform = false;
}

void BaseGunGemModel::modifyInternalAfter(const GemRecord& record) {
    if (!record.details)
        return;
    _rotatable = record.details->rotatable;
    // Brings a negative angle into the range that directionOf knows, so -90 becomes 270.
    _angle = record.details->angle < 0 ? record.details->angle + FULL_TURN : record.details->angle;
    _aimDirection = directionOf(_angle);
    for (const ColorCount& color : record.details->colors)
        if (color.count > 0)
            _actualColors.push_back(color);
    nextColor();
}

// Up is 0, and the angle grows clockwise. An odd angle aims down.
int BaseGunGemModel::directionOf(int angle) const {
    const bool known = angle >= 0 && angle < FULL_TURN && angle % ROTATE_ANGLE == 0;
    return known ? (DirectionType::UP + angle / ROTATE_ANGLE) % DirectionType::COUNT : DirectionType::DOWN;
}

// Two colours take turns, beginning with the second. Of three or more the next one is drawn by chance.
void BaseGunGemModel::nextColor() {
    // _colorIndex starts at -1, which the max lifts to 0, so the first pick of two is index 1,
    // then 0, then 1 again.
    const int count = static_cast<int>(_actualColors.size());
    _colorIndex = count == 2 ? (std::max(_colorIndex, 0) + 1) % 2
                             : _context.random.getNextRandomIndex(_colorIndex, count);
    // Without colours the count is 0, so the first charge that gets through fills the gun at once.
    const ColorCount next = count ? _actualColors[_colorIndex] : ColorCount{-1, 0};
    _color = next.color;
    _chargeCount = _maxChargeCount = next.count;
}

void BaseGunGemModel::charge(int color, int amount) {
    // GUN_BULLET passes for whatever colour is current. A gun that is already charged takes
    // nothing more until it has shot.
    if ((color != _color && color != GemTypes::GUN_BULLET) || _matched || !(_canCharge || _canChargeAtOnce))
        return;
    _shooted = false;
    _chargeCount -= amount;
    // The count may drop below zero: 2 left and an amount of 3 gives -1, which is charged just the
    // same.
    if (_chargeCount <= 0) {
        priority = ++_context.gunPriority;
        _matched = activated = combinationReserved = true;
    }
    dispatch(CHARGED);
}

void BaseGunGemModel::matchMeBy(const MatchDataVO& data) {
    if (activated || _matched)
        return;
    if (const BaseGemModel* gem = data.gem()) {
        if (!gem->affectedByCellFeature())
            charge(gem->type());
    } else if (data.booster) {
        // Set before the charge, so a booster also works on a gun that has shot and was not reset.
        _canCharge = true;
        charge(_color, data.booster->count.value_or(1));
    } else if (data.parameters &&
               (data.parameters->bySpecial || data.parameters->type == GemTypes::GUN_BULLET)) {
        // The full maximum covers whatever is left, so one such hit is enough.
        charge(_color, _maxChargeCount);
    }
}

void BaseGunGemModel::checkGunAroundAndChargeIt(CellModel& cell, const MatchDataVO& data) {
    if (cell.hasBlockGemFeature())
        return;
    for (int side : DirectionType::SIDES) {
        CellModel* neighbor = cell.getNeighborAt(side);
        auto* gun = neighbor && !neighbor->isInClosedByDoorsArea()
                        ? dynamic_cast<BaseGunGemModel*>(neighbor->gem())
                        : nullptr;
        if (!gun)
            continue;
        // Lets charge accept the match although _canCharge may be false after a shot. It holds for
        // this one call only.
        gun->_canChargeAtOnce = true;
        gun->matchMeBy(data);
        gun->_canChargeAtOnce = false;
    }
}

bool BaseGunGemModel::shoot() {
    if (!_matched)
        return false;
    _canCharge = _matched = false;
    _shooted = true;
    dispatch(SHOOT);
    return true;
}

void BaseGunGemModel::changeMarker() {
    if (_chargeCount > 0)
        return;
    nextColor();
    dispatch(CHARGED);
    dispatch(COLOR_CHANGE);
}

void BaseGunGemModel::resetCharge() {
    _shooted = false;
    _canCharge = true;
}

void BaseGunGemModel::rotate() {
    if (_rotatable) {
        // Wraps at a full turn: 315 goes on to 0.
        _angle = _angle + ROTATE_ANGLE < FULL_TURN ? _angle + ROTATE_ANGLE : 0;
        _aimDirection = directionOf(_angle);
    }
    dispatch(ROTATION_CHANGE);
}

void BaseGunGemModel::rotateTo(int direction) {
    if (_rotatable) {
        // The reverse of directionOf. Adding COUNT first keeps the remainder from going negative
        // for directions numbered below UP.
        const int turns = (direction + DirectionType::COUNT - DirectionType::UP) % DirectionType::COUNT;
        _angle = DirectionType::getType(direction) == DirectionType::NO ? 0 : turns * ROTATE_ANGLE;
        _aimDirection = direction;
    }
    dispatch(ROTATION_CHANGE);
}

bool BaseGunGemModel::isRequiredBy(const LevelObjectiveVO& objective) const {
    return objective.isActual && objective.type() == GemTypes::GUN_BULLET && !requirement;
}
