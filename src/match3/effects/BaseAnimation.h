// An effect: plays once over the board, on a clock of its own, and then takes itself away. Effects are used
// again and again; see EffectsFactory.
//
//     auto splash = effects.receiveAnimation<ColorSplash>();
//     splash->init(gem.type(), 128, 448, 0.5);
//     splash->setPosition(place);
//     layer.add(splash);
//     splash->start(0.1);
//     clock.add(splash);
#pragma once

#include "match3/effects/AnimationType.h"
#include "platform/basics/Random.h"
#include "platform/display/Container.h"
#include "platform/motion/Clock.h"

#include <functional>
#include <memory>

class BoardArt;
class EffectsFactory;

class BaseAnimation : public Container, public Animated {
public:
    static constexpr const char* LOG = "BaseAnimation";

    BaseAnimation();

    AnimationType animationType() const { return AnimationType::getType(_type); }

    // It waits and plays while a clock holds it, and is not seen before.
    // True when this call really started it for the first time since it was emptied or stopped.
    bool start(double delay = 0);
    // Calls off a start that still waits; what moves goes on. False where it had not been started.
    bool stop();
    // Called once, perhaps inside `start`. An effect that was emptied before stays quiet.
    std::function<void()> onComplete;

    // Ends it at once and takes it off the board. Nobody is called back.
    virtual void empty();

    bool advance(double seconds) override;

protected:
    // Moves what there is to see. Ends, now or later, with one call of `onAnimationComplete`.
    virtual void startPlay() = 0;
    void onAnimationComplete();

    // What it starts here ends with it.
    Clock& clock() { return _clock; }
    const BoardArt& art() const { return *_art; }
    // Effects have a random source of their own, so that they never change how a level plays.
    Random& random() { return _random; }

private:
    friend class EffectsFactory; // gives it its type, its pictures and its random source

    int _type = AnimationType::DEFAULT;
    Clock _clock;
    std::shared_ptr<const BoardArt> _art;
    Random _random;
    CallId _delayedStart = 0;
    bool _isStarted = false, _isPlaying = false;
};
