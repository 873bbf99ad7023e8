// One breath of a picture: it shrinks, swells past its size and returns to it, in three equal steps.
//
//     BreatheEffect{.delta = 0.1f}.play(face);
#pragma once

#include <memory>

class DisplayObject;

struct BreatheEffect {
    static constexpr float PLAIN_DELTA = 0.2f;

    double seconds = 1;
    float delta = PLAIN_DELTA; // how far it shrinks and swells, as a share of its size
    double delay = 0;
    bool isCentered = true; // an object that has no pivot of its own breathes around its middle

    void play(const std::shared_ptr<DisplayObject>& target) const;
};
