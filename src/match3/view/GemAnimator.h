// What one gem does where it stands: it rocks to draw the eye, shivers, or glows. A gem does one of these at
// a time; see GemView::animate.
#pragma once

#include "platform/basics/Event.h"
#include "platform/display/DisplayObject.h"
#include "platform/motion/Clock.h"

#include <functional>
#include <optional>
#include <vector>

class GemView;

// Rocks like a picture on its pin, with a shine of its colour behind it.
struct GemRocking {
    double delay = 0;    // seconds
    int repeatCount = 0; // rounds after the first
    float angle = 0;     // about which it rocks, in radians
    float fps = 30;
    std::function<void()> onComplete = nullptr;
};

// Is pushed out and comes back.
struct GemShiver {
    double delay = 0;
    double seconds = 0.5; // of one step
    int repeatCount = 0;
    float amplitude = 10; // how far, in points
    Point direction{};    // of the first push: -1, 0 or 1 on each axis
    std::function<void()> onComplete = nullptr;
};

// Stands in a light of its colour until it is stopped.
struct GemGlow {
    float startScale = 1, endScale = 1; // the light pulses between the two, unless it starts at 1
    std::optional<GemRocking> rocking;  // the gem also rocks, and the glow ends with that
};

// Plays one of them on a clock of its own.
class GemAnimator : public EventDispatcher, public Animated {
public:
    static constexpr Event<> DESTROY_COMPLETE{"EntityAnimationDestroyComplete"};

    explicit GemAnimator(std::function<void()> onComplete) : _onComplete(std::move(onComplete)) {}

    void setUp(GemView& gem) { _gem = &gem; }

    void play(); // starts, or goes on after a pause
    void pause();
    void stop();  // like a pause, but `play` does not go on with it
    void reset(); // the next `play` starts from the beginning
    bool isStarted() const { return _state == State::PLAYING || _state == State::STOPPED; }
    virtual void stopAfterStep() {} // it ends with the round that it is in
    // Puts the gem back as it was. Only an animation that asks for it is told of its completion then.
    void destroy();
    bool completeOnDestroy = false;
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
    void finish(); // it is destroyed, and tells that it has completed

    GemView* _gem = nullptr; // none once it is destroyed
    Clock _clock;

private:
    enum class State { NEW, PLAYING, PAUSED, STOPPED };

    void clear();

    std::function<void()> _onComplete;
    State _state = State::NEW;
    std::vector<std::shared_ptr<DisplayObject>> _shown;
};

std::shared_ptr<GemAnimator> makeGemAnimator(GemRocking rocking);
std::shared_ptr<GemAnimator> makeGemAnimator(GemShiver shiver);
std::shared_ptr<GemAnimator> makeGemAnimator(GemGlow glow);
