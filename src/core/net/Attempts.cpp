#include "core/net/Attempts.h"

#include "platform/machine/Machine.h"

#include <algorithm>

Attempts::Attempts(double firstPause, double longestPause)
    : _firstPause(firstPause),
      _longestPause(longestPause) {}

void Attempts::make(std::function<void()> attempt) {
    Clock& clock = Machine::current().clock;
    clock.cancel(std::exchange(_timer, 0));
    if (const double rest = _last + _pause - clock.now(); _pause > 0 && rest > 0) {
        _timer = clock.call(rest, _alive.guard([this, attempt = std::move(attempt)] {
            _timer = 0;
            noteOne();
            attempt();
        }));
        return;
    }
    noteOne();
    attempt();
}

void Attempts::again(std::function<void()> attempt) {
    failed();
    make(std::move(attempt));
}

// A server that says nothing is given up after ten seconds or more, and that was no calm.
void Attempts::failed() {
    if (!isDue())
        return;
    _pause = std::clamp(2 * _pause, _firstPause, _longestPause);
    _last = Machine::current().clock.now();
}

bool Attempts::isDue() const {
    return Machine::current().clock.now() >= _last + _pause;
}

// After a calm that was twice as long as its pause, an attempt is a first one.
void Attempts::noteOne() {
    const double now = Machine::current().clock.now();
    _pause = now >= _last + 2 * _pause ? _firstPause : std::min(_pause * 2, _longestPause);
    _last = now;
}

void Attempts::succeeded() {
    _pause = 0;
}

void Attempts::forget() {
    Machine::current().clock.cancel(std::exchange(_timer, 0));
    _pause = 0;
}
