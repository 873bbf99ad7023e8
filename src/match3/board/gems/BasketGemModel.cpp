/*
 * Takes the first goal of its record and counts it down with each match of that colour.
 */
#include "match3/board/gems/BasketGemModel.h"

#include "match3/board/BoardEvents.h"

void BasketGemModel::modifyInternalAfter(const GemRecord& record) {
    _hasGoal = record.details && !record.details->goals.empty();
    if (_hasGoal)
        _goal = record.details->goals.front();
}

void BasketGemModel::updateCount(int color, int) {
    const bool counts = color == _goal.color && _goal.count > 0;
    // The bool subtracts 1 for a match that counts and 0 otherwise, so the count stops at zero.
    _goal.count -= counts;
    isElementReadyFroCollectAny = _hasGoal && _goal.count <= 0;
    if (counts)
        dispatch(GemEvent::COUNT_CHANGE);
}

std::string BasketGemModel::toString() const {
    return "[BasketGem:" + std::to_string(_type) + "/" + std::to_string(_subType) + " {" +
           std::to_string(_row) + "," + std::to_string(_column) + "} " + std::to_string(_count) + ", " +
           goalsToString({_goal}) + "] ";
}
