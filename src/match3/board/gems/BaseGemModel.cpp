/*
 * Keeps the state of one gem and announces its changes as events. Types and subtypes pass through
 * the gem options, which may alter them, and the colour for matching is worked out anew from the
 * result. A level record is applied through the same setters, in an order that matters. The type,
 * subtype and layers then decide whether the gem counts toward a goal.
 */
#include "match3/board/gems/BaseGemModel.h"

#include "match3/board/BoardEvents.h"
#include "match3/board/cells/CellTypes.h"
#include "match3/board/level/FieldEditorVO.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <algorithm>

BaseGemModel::BaseGemModel(const GemOptions& options) : _options(options) {
    _row = _column = 0;
}

void BaseGemModel::setType(int type) {
    ++_changes;
    _type = _options.processType(type, _subType);
    _toCollect = _options.isIngridientElement(_type);
    canTransform = GemTypes::isColorType(_type) && _count == -1;
    findColor();
}

// Must run again after a change to the type, to _interactive or to _toCollect, because the colour
// is stored and not worked out when asked for.
void BaseGemModel::findColor() {
    _matchColor = _interactive || _toCollect ? -1 : GemTypes::colorIndexOf(_type);
}

void BaseGemModel::setSubType(int subType) {
    ++_changes;
    _subType = subType;
    _type = _options.processType(_type, subType);
    _interactive = _options.checkIsInteractive(subType);
    findColor();
    phaseExplosion = _options.getPhaseExplosion(subType);
    // A subtype can take the freedom to move away but can't give it back.
    movable = movable && _options.isMovable(subType);
    timeBonus = 0;
    // A blast counts down even a gem without layers, whose count is -1.
    if (_count < -1)
        setCount(-1);
}

void BaseGemModel::setCount(int count) {
    ++_changes;
    _countChanged = true;
    const bool hasLayers = has(GemTypes::HAS_LAYERS);
    if (count < _count && hasLayers) {
        isElementReadyFroCollectAny = count <= 0;
        isElementCounterDecreased = !isElementReadyFroCollectAny;
        // Only patches save up the layers they lose: from 3 to 1 adds 2 and leaves the gem
        // decreased, from 1 to 0 adds 1 and makes it ready. A drop below 0 adds nothing.
        if (count >= 0 && isPatch())
            reservedCount += _count - count;
    }
    // With its layers used up, such a gem is judged by goals as one that never had any.
    if (hasLayers && !isPatch() && count <= 0 && _startCount > 0)
        _startCount = -1;

    // Counts below -1 only say how often a gem without lives was hit.
    const int lives = count < -1 ? _count : count;
    // A plain gem at -1 that is hit goes to -2; lives stays -1, so it may still transform.
    const bool plainColor = GemTypes::isTrueColorType(_type);
    _countColorGem = _countColorGem || (plainColor && lives > 0 && _subType == GemSubType::SIMPLE);
    canTransform = plainColor && lives == -1;
    _count = count;
    // Otherwise the change stays pending until updateChangeCount is called, and several changes
    // then give one event.
    if (_options.needCountUpdate())
        updateChangeCount();
}

void BaseGemModel::setStartCount(int count) {
    if (!isPatch() && !isBomb())
        _startCount = count;
}

void BaseGemModel::setTimer(int timer) {
    _timer = timer;
    dispatch(GemEvent::TIMER_CHANGE);
}

void BaseGemModel::setPosition(int row, int column) {
    _row = row;
    _column = column;
    if (_label)
        _label->setPosition(row, column);
}

void BaseGemModel::setAffectedBy(std::optional<int> featureType) {
    const bool wasAffected = affectedByCellFeature();
    if (!featureType)
        _affectedCellFeatureTypes.clear();
    else if (std::ranges::count(_affectedCellFeatureTypes, *featureType) == 0)
        _affectedCellFeatureTypes.push_back(*featureType);
    // Listeners hear of the first feature and of the clearing, not of a second kind that joins the
    // first.
    if (affectedByCellFeature() != wasAffected)
        dispatch(GemEvent::CELL_FEATURE_AFFECT_CAHNGE);
}

bool BaseGemModel::isHidden() const {
    return std::ranges::any_of(_affectedCellFeatureTypes, [](int type) {
        return CellFeatureTypes::has(type, CellFeatureTypes::HIDES_GEM);
    });
}

// The type and subtype come first, because they reset the movability, colour and time bonus that
// the record then narrows or overwrites. A count of 0 or less and a timer of -1 leave the present
// values alone.
void BaseGemModel::modify(const GemRecord& record) {
    setType(record.type);
    setSubType(record.subType);
    movable = movable && record.movable;
    canJump = record.canJump;
    if (record.count > 0)
        setCount(record.count);
    if (record.timer != -1)
        setTimer(record.timer);
    isHasLabel = record.isHasLabel;
    if (isHasLabel)
        appendLabel();
    canTransform = canTransform && record.canTransform;
    _interactive = _interactive || record.interactive;
    // The record may have made the gem interactive, which takes its colour away.
    findColor();
    timeBonus = record.timeBonus;
    // Has to follow the count, which it copies; patches and bombs ignore it.
    setStartCount(_count);
    if (record.marks) {
        for (const auto& [flag, value] : record.marks->flags)
            this->*flag = value;
        for (const auto& [number, value] : record.marks->numbers)
            this->*number = value;
    }
    modifyInternalAfter(record);
}

void BaseGemModel::appendLabel() {
    if (_label)
        return;
    // The label is a gem of its own under the same options, and starts at the position of its
    // owner.
    _label = std::make_shared<BaseGemModel>(_options);
    _label->setType(_options.getLabelElementType());
    _label->setPosition(_row, _column);
}

void BaseGemModel::removeLabel() {
    // The pointer is emptied first, so the gem has no label any more while the label is being
    // destroyed.
    if (GemPtr label = std::move(_label))
        label->destroy();
}

void BaseGemModel::reserveColorToChange(int color) {
    if (color == GemTypes::HAS_NO_COLOR || GemTypes::isTrueColorType(color))
        _reservedColor = color;
}

// Leaves the type as it is: it drops the reservation and passes the colour on to the listeners.
void BaseGemModel::changeColor(int color) {
    if (!GemTypes::isColorType(color))
        return;
    _reservedColor = GemTypes::HAS_NO_COLOR;
    dispatch(GemEvent::COLOR_CHANGE, color);
}

void BaseGemModel::updateChangeCount() {
    if (!_countChanged)
        return;
    _countChanged = false;
    dispatch(GemEvent::COUNT_CHANGE);
}

// Every other gem also counts toward a goal whose turn comes later.
static bool waitsForItsGoal(int type) {
    return type == GemTypes::BASKET || GemTypes::isDoorButtonType(type) || GemTypes::isLabelType(type);
}

bool BaseGemModel::isRequiredBy(const LevelObjectiveVO& objective) const {
    if (objective.objectiveType() != LevelObjectiveTypes::ENTITY_TYPE || activated ||
        (!objective.isActual && waitsForItsGoal(_type)))
        return false;
    const bool sameType = _type == objective.type();
    const bool sameSubType = _subType == objective.subType();
    const bool anySubType = objective.subType() == GemSubType::SIMPLE;

    // A gem that began with layers counts on its last one: at 3 or 2 it isn't required, at 1 it
    // is.
    if (_startCount != -1)
        return sameType && anySubType && _count < 2;
    if (_subType == GemSubType::SIMPLE)
        return sameType && anySubType && objective.startCount == -1;
    if (_subType == GemSubType::BUG && sameSubType)
        return true;
    // Colour bombs are asked for without a colour, but take one when they go off.
    const bool anyColor = objective.type() == GemTypes::HAS_NO_COLOR && sameSubType;
    return objective.startCount == -1 && (anyColor || (sameType && (sameSubType || anySubType)));
}

// Puts the former type and subtype in place for the one question and then swaps them back. The
// setters are bypassed, so no event goes out and the colour stays; count, start count and
// activation are the present ones.
bool BaseGemModel::isPreviousRequiredBy(const LevelObjectiveVO& objective) {
    std::swap(_type, previousType);
    std::swap(_subType, previousSubType);
    const bool required = isRequiredBy(objective);
    std::swap(_type, previousType);
    std::swap(_subType, previousSubType);
    return required;
}

// Marks the gem and frees nothing, so a holder may keep it and comeBack can undo the mark; the
// requirement isn't restored by that.
void BaseGemModel::destroy() {
    _destroyed = true;
    requirement = nullptr;
}

std::string BaseGemModel::toString() const {
    const auto word = [](bool value) { return value ? "true" : "false"; };
    return "[Gem:" + std::to_string(_type) + "/" + std::to_string(_subType) + " {" + std::to_string(_row) +
           "," + std::to_string(_column) + "} count:" + std::to_string(_count) +
           " phase:" + std::to_string(phaseExplosion) + " inCombination: " + word(combinationReserved) +
           " activated: " + word(activated) + " ] ";
}
