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
