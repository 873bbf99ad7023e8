/*
 * Answers each question by going through the board's cells anew, so no count of bombs is kept that
 * could become stale.
 */
#include "match3/board/machinery/TimerBombModel.h"

#include "match3/board/FieldUtils.h"

#include <algorithm>

TimerBombModel::TimerBombModel(const TimerBombRecord& record, FieldUtils& fieldUtils)
    : timerBombsMax(record.maxCount),
      _record(record),
      _fieldUtils(fieldUtils) {}

bool TimerBombModel::checkTimerBombsFinish() const {
    return std::ranges::any_of(_fieldUtils.cells(), [](const CellModel* cell) {
        const BaseGemModel* gem = cell->gem();
        // Not just zero, since a change by `delta` can take a timer below it.
        return gem && gem->isBomb() && gem->timer() <= 0 && !cell->isInClosedByDoorsArea();
    });
}

void TimerBombModel::modifyTimerBombsCount(int delta) {
    // Bombs reserved for a combination keep their time.
    for (const CellModel* cell : _fieldUtils.cells())
        if (BaseGemModel* gem = cell->gem(); gem && gem->isBomb() && !gem->combinationReserved)
            gem->setTimer(gem->timer() + delta);
}

int TimerBombModel::getTimerBombsCount() const {
    return static_cast<int>(std::ranges::count_if(_fieldUtils.cells(), [](const CellModel* cell) {
        const BaseGemModel* gem = cell->gem();
        // Activated bombs no longer count towards the number on the board.
        return gem && gem->isBomb() && !gem->activated;
    }));
}

double TimerBombModel::chanceOf(int color) const {
    // A negative color becomes a huge index in the cast and so gets 0, like one beyond the list.
    return static_cast<size_t>(color) < _record.chances.size() ? _record.chances[color] : 0;
}
