/*
 * Keeps two counts for a goal: the collected one, which takes its new value at once, and the shown
 * one, which follows step by step. Each setCurrentCount adds a step and announces the change; each
 * updateVisualCount takes one away. The last step sets the shown count to the collected one, so
 * the two agree once no step is left.
 */
#include "match3/board/level/LevelObjectiveVO.h"

#include "match3/board/level/FieldEditorVO.h"

LevelObjectiveVO::LevelObjectiveVO(const ObjectiveRecord& record)
    : startCount(record.startCount),
      order(record.order),
      iteration(record.iteration),
      isActual(record.isActual),
      rewardType(record.rewardType),
      rewardSubType(record.rewardSubType),
      _type(record.type),
      _subType(record.subType),
      _objectiveType(record.objectiveType),
      _objectiveCount(record.objectiveCount) {
    // Leaves one step waiting: the shown count stays 0 until updateVisualCount or showWholeCount
    // runs.
    if (record.currentCount > 0)
        setCurrentCount(record.currentCount);
}

void LevelObjectiveVO::setType(int type) {
    _type = type;
    dispatch(CHANGE);
}

void LevelObjectiveVO::setSubType(int subType) {
    _subType = subType;
    dispatch(CHANGE);
}

void LevelObjectiveVO::setObjectiveCount(int count) {
    _objectiveCount = count;
    dispatch(CHANGE);
}

void LevelObjectiveVO::setCurrentCount(int count) {
    // Must precede the increment: the flag is set only if an earlier step is still waiting.
    _needsVisualUpdate = _visualSteps > 0;
    ++_visualSteps;
    _lastChange = count - _currentCount;
    _currentCount = count;
    // Once set it stays, even if the count falls or the goal grows later.
    _completed = _completed || percentComplete() >= 1;
    dispatchRequirementChange();
}

double LevelObjectiveVO::percentComplete() const {
    return _objectiveCount > 0 ? static_cast<double>(_currentCount) / _objectiveCount : 1;
}

// One collected thing reached the counter: it shows the last change, and in the end what was collected.
void LevelObjectiveVO::updateVisualCount() {
    if (_visualSteps > 0) {
        --_visualSteps;
        // Counts of 2 and then 5 leave two steps and a last change of 3: the first call shows 0 +
        // 3 = 3, the second 5.
        _visualCount = _visualSteps ? _visualCount + _lastChange : _currentCount;
        _needsVisualUpdate = _visualSteps > 0;
    }
    dispatch(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE);
}

void LevelObjectiveVO::showWholeCount() {
    while (_visualSteps > 0)
        updateVisualCount();
}

bool LevelObjectiveVO::isLabel() const {
    return GemTypes::isLabelType(_type);
}

std::string LevelObjectiveVO::toString() const {
    const auto text = [](int value) { return std::to_string(value); };
    return "[Objective: " + text(_objectiveType) + ", " + text(_objectiveCount) + " | " + text(_type) + "/" +
           text(_subType) + " count: " + text(_currentCount) + "/" + text(startCount) + " " + text(order) +
           "/" + text(iteration) + " " + (isActual ? "true" : "false") + "]";
}
