// Jolts the game screen. It moves the screen's pivot, so that the screen may be laid out anew meanwhile, and
// puts it back when it ends.
#pragma once

#include "platform/basics/Random.h"
#include "platform/display/DisplayObject.h"
#include "platform/motion/Clock.h"

class GameFieldTiltAnimator {
public:
    GameFieldTiltAnimator(std::shared_ptr<DisplayObject> screen, Clock& clock);
    ~GameFieldTiltAnimator();

    // Each shake is two moves to places drawn by chance and one move back.
    void tiltGameField(int repeatCount, std::function<void()> onComplete);

private:
    std::shared_ptr<DisplayObject> _screen;
    Point _rest;
    Clock& _parentClock;
    const std::shared_ptr<Clock> _clock = std::make_shared<Clock>();
    Random _random;
};
