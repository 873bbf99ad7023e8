// A finger, or the mouse, on the display.
#pragma once

#include "platform/basics/Geometry.h"

#include <memory>

class DisplayObject;

// STATIONARY comes once a frame while a finger rests.
enum class TouchPhase { HOVER, BEGAN, MOVED, STATIONARY, ENDED };

struct Touch {
    int id = 0;
    TouchPhase phase = TouchPhase::HOVER;
    Point global; // in stage coordinates
    Point previous;
    double time = 0;
    int taps = 0;           // quick touches at one place in a row
    bool cancelled = false; // the system took the finger away
    // What lay under the finger when it came down, or lies under the mouse. An object that the mouse leaves
    // hears one more HOVER, whose target lies elsewhere.
    std::shared_ptr<DisplayObject> target;

    // Where the finger is, as `space` sees it.
    Point in(const DisplayObject& space) const;
    // True when `object` is the target or holds it.
    bool on(const DisplayObject& object) const;
};
