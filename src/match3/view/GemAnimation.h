// What one gem does where it stands: it draws the eye, glows, shivers or bursts. A gem does one of these at a
// time; see GemView::animate.
#pragma once

#include "platform/basics/Event.h"
#include "platform/display/DisplayObject.h"
#include "platform/motion/Clock.h"

#include <functional>
#include <map>
#include <optional>

class GemView;

struct GemAnimation {
    // The game uses IDLE, VIBRATION and GLOW.
    enum Kind {
        IDLE,            // rocks like a picture on its pin
        DESTROY,         // vanishes in a splash of its colour
        SIMPLE_DESTROY,  // throws scraps
        SUPER_DESTROY,   // vanishes in a splash that goes from the start scale to the end scale
        SUPER_FALL_DOWN, // glows where `followed` is
        VIBRATION,       // is pushed out and comes back
        GLOW,            // stands in a light of its colour
        FALL_DOWN,       // a copy of it swings to the angle and back
    };
    Kind kind = IDLE;
    double delay = 0;     // seconds; for a glow, until its idle child starts
    double seconds = 0.5; // of one step
    int repeatCount = 0;  // rounds after the first
    float angle = 0;      // radians
    float amplitude = 10; // how far a vibration pushes, in points
    // A glow without a child pulses between the two, unless it starts at 1.
    float startScale = 1, endScale = 1;
    float fps = 30;                       // of the idle move and of the scraps
    Point direction{};                    // of a vibration's first push: -1, 0 or 1 on each axis
    bool hasIdleChild = false;            // a glowing gem also rocks, and the glow ends with that
    std::optional<Point> startPosition{}; // of a splash, seen from the gem's middle
    std::weak_ptr<DisplayObject> followed{};
    bool completeOnDestroy = false;
    std::function<void()> onComplete = nullptr;
};

// Plays one GemAnimation on a clock of its own.
class GemAnimator : public EventDispatcher, public Animated {
public:
    static constexpr Event<> DESTROY_COMPLETE{"EntityAnimationDestroyComplete"};

    void setUp(GemView& gem, GemAnimation animation);

    void play(); // starts, or goes on after a pause
    void pause();
    void stop();  // like a pause, but `play` does not go on with it
    void reset(); // the next `play` starts from the beginning
    bool isStarted() const { return _state == State::PLAYING || _state == State::STOPPED; }
    // It ends with the round that it is in.
    virtual void stopAfterStep() { _animation.repeatCount = 0; }
    // Puts the gem back as it was. Only an animation that asks for it is told of its completion then.
    void destroy();
    bool isDestroyed() const { return !_gem; }

    bool advance(double seconds) override;

protected:
    virtual void constructAnimation() = 0;
    virtual void restoreGem() {}

    // Shows something behind the gem until the animator is destroyed.
    void addBehindGem(std::shared_ptr<DisplayObject> object);
    // Calls `show` with the share of the time that has passed, and at the end `then`.
    void during(double seconds, std::function<void(float)> show, std::function<void()> then);
    void callComplete();
    void finish(); // completes and is destroyed

    GemView* _gem = nullptr; // none once it is destroyed
    GemAnimation _animation;
    Clock _clock;

private:
    enum class State { NEW, PLAYING, PAUSED, STOPPED };

    void clear();

    State _state = State::NEW;
    std::vector<std::shared_ptr<DisplayObject>> _shown;
};

// Which animator plays which kind of animation.
class GemAnimators {
public:
    using Make = std::shared_ptr<GemAnimator> (*)();

    static const GemAnimators& standard(); // all eight kinds

    void registerGemAnimator(GemAnimation::Kind kind, Make make) { _makers[kind] = make; }
    std::shared_ptr<GemAnimator> createByType(GemAnimation::Kind kind) const; // none for an unknown kind
    void clear() { _makers.clear(); }

private:
    std::map<GemAnimation::Kind, Make> _makers;
};
