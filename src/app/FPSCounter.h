// Measures how many frames the game really shows in a second, on average.
#pragma once

#include "platform/basics/Event.h"
#include "platform/motion/Clock.h"

class Stage;

class FPSCounter {
public:
    explicit FPSCounter(Stage& stage);
    ~FPSCounter();

    int fps() const { return _mean; } // 0 until the first second is over

private:
    void frame();
    void sample();

    Stage& _stage;
    int _frames = 0, _rate = 0, _samples = 0, _mean = 0;
    double _windowStart, _sum = 0;
    Listener _frameListener;
    CallId _timer;
};
