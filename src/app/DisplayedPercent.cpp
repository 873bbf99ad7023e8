/*
 * Lets a shown percent run after the real one, a step for each successful advance(). A step that
 * has grown stays so after the gap has closed.
 */
#include "app/DisplayedPercent.h"

#include <algorithm>

void DisplayedPercent::setReal(double percent) {
    const int whole = static_cast<int>(std::clamp(percent, 0.0, 100.0));
    if (whole < _real && whole > _value)
        _value = whole;
    _real = whole;
}

bool DisplayedPercent::advance(double now) {
    constexpr double FINISH_STEP = 2, FAR = 20, INTERVAL = 0.017;
    const double gap = _real - _value;
    if (_real == 100)
        _step = FINISH_STEP;
    else if (gap > FAR)
        _step = FINISH_STEP / 2;
    // Below 100 it moves at most once in 0.017 seconds. At 100 each call adds 2, so 90 needs five
    // calls.
    if (gap <= 0 || (_real < 100 && now - _time <= INTERVAL))
        return false;
    _time = now;
    _value = std::min(_value + _step, 100.0);
    return true;
}
