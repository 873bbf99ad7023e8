#include "match3/board/gems/BasketGemModel.h"

#include "match3/board/BoardEvents.h"

void BasketGemModel::modifyInternalAfter(const GemRecord& record) {
    if (record.details && !record.details->goals.empty())
        _goal = record.details->goals.front();
}

void BasketGemModel::updateCount(int color, int) {
    if (color != _goal.color || _goal.count <= 0)
        return;
    --_goal.count;
    isElementReadyFroCollectAny = _goal.count == 0;
    dispatch(GemEvent::COUNT_CHANGE);
}

std::string BasketGemModel::toString() const {
    return "[BasketGem:" + std::to_string(_type) + "/" + std::to_string(_subType) + " {" +
           std::to_string(_row) + "," + std::to_string(_column) + "} " + std::to_string(_count) + ", " +
           goalsToString({_goal}) + "] ";
}
