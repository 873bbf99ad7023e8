// What one gem does where it stands: it draws the eye, glows, shivers or bursts. A gem does one of these at a
// time; see GemView::animate.
#pragma once

#include "match3/effects/BoardArt.h"
#include "platform/basics/Random.h"
#include "platform/motion/Clock.h"

#include <functional>

class DisplayObject;
class GemView;

struct GemAnimation {
    enum Kind {
        IDLE,      // rocks like a picture on its pin
        GLOW,      // pulses in a light of its colour, until something else begins
        VIBRATION, // is pushed out and comes back
        DESTROY,   // vanishes in a burst of its colour
    };
    Kind kind = IDLE;
    double delay = 0;
    double seconds = 0.5;                     // of one round
    int repeatCount = 0;                      // rounds after the first
    float angle = 0.22f;                      // how far it rocks, in radians
    float amplitude = 10;                     // how far it is pushed, in points
    float startScale = 1.5f, endScale = 1.5f; // of the light
    std::function<void()> onComplete = nullptr;
};

class GemAnimator : public Animated {
public:
    GemAnimator(GemView& gem, const BoardArt& art, GemAnimation animation);
    // Puts the gem back as it was, without a word.
    void end();

    // It ends with the round that it is in.
    void stopAfterStep() { _isLastRound = true; }

    bool advance(double seconds) override;

private:
    void show(double time);

    GemView* _gem; // none once it is over
    GemAnimation _animation;
    std::shared_ptr<DisplayObject> _light;
    Random _random;
    Point _place, _push;
    double _time = 0;
    int _round = -1;
    bool _isLastRound = false;
};
