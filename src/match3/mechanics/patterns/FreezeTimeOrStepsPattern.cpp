/*
 * Counts the seconds down with a repeating clock call while the board's freeze counter is raised.
 * That counter is shared, so overlapping freezes each add one and the board thaws when the last is
 * taken off.
 */
#include "match3/mechanics/patterns/FreezeTimeOrStepsPattern.h"

#include "match3/board/machinery/TimerBombModel.h"

#include <algorithm>

bool FreezeTimeOrStepsPattern::applyInternal() {
    board().timerBombModel().modifyTimerBombsCount(_settings.timerBombBonus);
    ++board().freezeStepOrTimeCounter;
    _ticks = _session.clock.repeat(1, [this] { tick(); });
    _levelEnd = board().on(BaseGameFieldEvent::GAME_SESSION_OVER, [this] { stop(); });
    // The first tick comes at once: 3 seconds give 3 now, then 2, 1 and 0. It follows the setting
    // of _ticks, because a freeze of 0 seconds stops within it.
    tick();
    return true;
}

void FreezeTimeOrStepsPattern::tick() {
    const int left = std::max(_settings.seconds--, 0);
    if (_settings.onTick)
        _settings.onTick(left);
    // Of two freezes the player sees the longer one.
    if (left >= board().freezeSecondsLeft - 1)
        board().freezeSecondsLeft = left;
    if (left == 0)
        stop();
    // Whoever sees the count may end the level, and this with it.
    auto complete = _alive.guard([this] {
        // The callback is moved out before it runs, since it may destroy the pattern that holds
        // it.
        if (_settings.onComplete)
            std::exchange(_settings.onComplete, nullptr)();
    });
    board().dispatch(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE);
    if (left == 0)
        complete();
}

void FreezeTimeOrStepsPattern::stop() {
    // A zero _ticks means no freeze is running, so repeated stops lower the shared counter only
    // once.
    if (!_ticks)
        return;
    _session.clock.cancel(std::exchange(_ticks, 0));
    if (--board().freezeStepOrTimeCounter == 0)
        board().freezeSecondsLeft = 0;
}
