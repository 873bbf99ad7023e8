// How panels come and go: like paper that is pushed in from an edge, goes a little too far and settles.
#pragma once

#include "platform/motion/Tween.h"

#include <functional>

struct Slide {
    // Moves a view and then calls back once.
    using Function =
        std::function<void(const std::shared_ptr<DisplayObject>& view, std::function<void()> onComplete)>;

    Point direction; // (0, 1): downwards
    double seconds = 0.5;
    Ease ease = Ease::IN_OUT_BACK;

    Function in() const;  // from beyond the edge to where the view stands
    Function out() const; // until it can't be seen
};

// How a manager's popups come and go unless they have a way of their own. Read anew at every use.
struct SlideSettings {
    double showTweenTimeSec = 0.5, hideTweenTimeSec = 0.5;
    Ease showTweenTransition = Ease::IN_OUT_BACK, hideTweenTransition = Ease::IN_OUT_BACK;
    Point showTweenDirection{0, 1}, hideTweenDirection{0, -1};

    Slide::Function in() const {
        return Slide{showTweenDirection, showTweenTimeSec, showTweenTransition}.in();
    }
    Slide::Function out() const {
        return Slide{hideTweenDirection, hideTweenTimeSec, hideTweenTransition}.out();
    }
};
