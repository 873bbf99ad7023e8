// When a request that repeats itself may be sent again. Each attempt doubles the pause before the next, so
// that no answer of a server can make the game ask without end.
#pragma once

#include "platform/basics/Event.h"
#include "platform/motion/Clock.h"

#include <functional>

class Attempts {
public:
    explicit Attempts(double firstPause, double longestPause = 300);

    // At once where the pause is over, else then. Of several that wait only the last one is made.
    void make(std::function<void()> attempt);
    void again(std::function<void()> attempt); // after one that has failed, whoever had made it
    void succeeded();                          // the next one need not wait
    void failed();                             // the next one waits from now on
    void forget();                             // none waits any more, and the next one need not

    // For whoever makes them in their own time.
    bool isDue() const;
    void noteOne();

private:
    const double _firstPause, _longestPause;
    double _pause = 0, _last = 0; // the pause after the last attempt, and when that was
    CallId _timer = 0;
    Alive _alive;
};
