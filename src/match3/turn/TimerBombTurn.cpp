/*
 * Ties bomb timers and the cap on new bombs to one turn. `collect` fixes which bombs may tick, and
 * both methods that change timers walk that list. `moveCounted` restores the level's cap and notes
 * the bomb count, from which `limit` later works out the loss.
 */
#include "match3/turn/TimerBombTurn.h"

#include "match3/board/machinery/TimerBombModel.h"

#include <algorithm>

static bool isFreeBomb(const BaseGemModel& gem) {
    return gem.isBomb() && !gem.combinationReserved && !gem.isDestroyed();
}

TimerBombTurn::TimerBombTurn(GameFieldModel& board)
    : _board(board),
      _timerBombsMax(board.timerBombModel().timerBombsMax),
      _prevTimerBombs(_timerBombsMax) {}

void TimerBombTurn::collect() {
    _bombsInTurn.clear();
    for (const CellModel* cell : _board.cells())
        if (cell->gem() && isFreeBomb(*cell->gem()) && !cell->isInClosedByDoorsArea())
            _bombsInTurn.push_back(cell->gemPtr());
}

void TimerBombTurn::moveCounted() {
    if (_timerBombsMax == 0)
        return;
    _prevTimerBombs = _board.timerBombModel().getTimerBombsCount();
    _board.timerBombModel().timerBombsMax = _timerBombsMax;
}

void TimerBombTurn::limit() {
    TimerBombModel& bombs = _board.timerBombModel();
    // A cap that already differs counts as lowered, so further calls do nothing until
    // `moveCounted` restores it. With a cap of 3 and bombs falling from 3 to 1, it becomes 1.
    if (_timerBombsMax == 0 || bombs.timerBombsMax != _timerBombsMax)
        return;
    if (const int gone = _prevTimerBombs - bombs.getTimerBombsCount(); gone > 0)
        bombs.timerBombsMax = std::max(_timerBombsMax - gone, 0);
}

void TimerBombTurn::modifyTimerBombsCount(int delta) {
    for (const GemPtr& gem : _bombsInTurn)
        if (isFreeBomb(*gem))
            gem->setTimer(gem->timer() + delta);
}

GemPtr TimerBombTurn::findExploding() {
    for (const GemPtr& gem : _bombsInTurn) {
        // A bomb destroyed or reserved since `collect` is still listed, so it is passed over here.
        if (!isFreeBomb(*gem))
            continue;
        gem->setTimer(gem->timer() - 1);
        if (gem->timer() < 0)
            return gem;
    }
    _board.context().warn("TQSwapGamePlayController.explodeAvailableBomb => warn: " +
                          std::to_string(_bombsInTurn.size()));
    return nullptr;
}
