/*
 * Effects that play behind a gem, and the registry that makes them by kind. Each animator builds
 * its tweens in constructAnimation on the inherited clock and reports back through the inherited
 * callback. The registry keeps one maker for a kind, and a maker copies its settings for every new
 * animator, so animators share no state.
 */
#include "attic/gems/GemAnimators.h"

#include "core/config/Device.h"
#include "platform/basics/Random.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <numbers>

namespace {

class GemDestroyAnimator : public GemAnimator {
public:
    // The base takes the callback out first, and the rest of the settings then moves into the
    // member. The callback in `_splash` is therefore spent, and the one to call is the base's.
    explicit GemDestroyAnimator(GemSplash splash)
        : GemAnimator(std::move(splash.onComplete)),
          _splash(std::move(splash)) {}

private:
    void constructAnimation() override {
        // The pictures vanish at once, even with a delay. The dot does not exist yet, so hiding
        // the children cannot touch it.
        showPictures(false);
        _clock.call(_splash.delay, [this] { splash(); });
    }
    void restoreGem() override { showPictures(true); }
    void showPictures(bool isShown) {
        for (const auto& picture : _gem->children())
            picture->setVisible(isShown);
    }
    void splash() {
        const auto dot = _gem->splash();
        addBehindGem(dot);
        dot->setPosition(_splash.startPosition);
        dot->setScale(_splash.startScale);
        tween(_clock, dot, _splash.seconds).to(SCALE, _splash.endScale).onUpdate([this, dot] {
            // The followed object is held weakly: once it is gone, the dot stays where it last
            // was.
            if (const auto followed = _splash.followed.lock())
                dot->setPosition(_gem->toLocal(followed->toGlobal({})));
        });
        // Fading takes 0.1 seconds longer than scaling, 0.6 against 0.5 by default, so the
        // callback comes after both.
        tween(_clock, dot, _splash.seconds + 0.1).to(ALPHA, 0).onComplete([this] { callComplete(); });
    }

    const GemSplash _splash;
};

class GemSimpleDestroyAnimator : public GemAnimator {
public:
    explicit GemSimpleDestroyAnimator(GemScraps scraps)
        : GemAnimator(std::move(scraps.onComplete)),
          _scraps(std::move(scraps)) {}

private:
    void constructAnimation() override {
        const auto dots = std::make_shared<FrameClip>(_gem->art().textures("TQ_SmallDots"), _scraps.fps);
        dots->setPivot(dots->ownBounds().center());
        dots->setPosition(_scraps.startPosition);
        // The column seeds the angle, so gems of one column get the same turn and a replay looks
        // alike.
        dots->setRotation(static_cast<float>(Random(_gem->gem()->column()).unit() * 2 * std::numbers::pi));
        dots->setScale(Device::isHD() ? 0.8f : 1);
        dots->setLoop(false);
        dots->setCurrentFrame(1);
        addBehindGem(dots);
        _clock.add(dots);
        // The end is timed by the clock, not by the clip: 10 frames at 30 a second give 9 / 30 =
        // 0.3 seconds. The rate must not be zero.
        _clock.call((dots->frameCount() - 1) / double{_scraps.fps}, [this] { finish(); });
    }

    const GemScraps _scraps;
};

class GemFallDownAnimator : public GemAnimator {
public:
    explicit GemFallDownAnimator(GemSwing swing)
        : GemAnimator(std::move(swing.onComplete)),
          _swing(std::move(swing)) {}

private:
    void constructAnimation() override {
        const std::shared_ptr<Container> copy = _gem->copy();
        // The copy brings its own place and scale along. The empty matrix drops them before it
        // goes behind the gem.
        copy->setMatrix({});
        addBehindGem(copy);
        tween(_clock, copy, _swing.seconds)
            .delay(_swing.delay)
            .to(ROTATION, _swing.angle)
            .repeat(2, true)
            .onComplete([this] { finish(); });
    }

    const GemSwing _swing;
};

}

GemSplash GemSplash::plain() {
    return {.endScale = Device::isHD() ? 2.0f : 3.0f};
}

std::shared_ptr<GemAnimator> makeGemAnimator(GemSplash splash) {
    return std::make_shared<GemDestroyAnimator>(std::move(splash));
}

std::shared_ptr<GemAnimator> makeGemAnimator(GemScraps scraps) {
    return std::make_shared<GemSimpleDestroyAnimator>(std::move(scraps));
}

std::shared_ptr<GemAnimator> makeGemAnimator(GemSwing swing) {
    return std::make_shared<GemFallDownAnimator>(std::move(swing));
}

GemAnimators GemAnimators::standard() {
    // The captured settings are constant and serve many calls, so a copy takes the callback of
    // this one.
    const auto playing = [](auto animation) {
        return [animation](std::function<void()> onComplete) {
            auto one = animation;
            one.onComplete = std::move(onComplete);
            return makeGemAnimator(std::move(one));
        };
    };
    GemAnimators kinds;
    kinds.registerGemAnimator(IDLE, playing(GemRocking{}));
    kinds.registerGemAnimator(DESTROY, playing(GemSplash::plain()));
    kinds.registerGemAnimator(SIMPLE_DESTROY, playing(GemScraps{}));
    kinds.registerGemAnimator(SUPER_DESTROY, playing(GemSplash{}));
    kinds.registerGemAnimator(SUPER_FALL_DOWN, playing(GemSplash{}));
    kinds.registerGemAnimator(VIBRATION, playing(GemShiver{}));
    // The callback of a glow sits in its nested rocking, out of reach of `playing`.
    kinds.registerGemAnimator(GLOW, [](std::function<void()> onComplete) {
        return makeGemAnimator(
            GemGlow{.rocking = GemRocking{.fps = 15, .onComplete = std::move(onComplete)}});
    });
    kinds.registerGemAnimator(FALL_DOWN, playing(GemSwing{}));
    return kinds;
}

// For an unregistered kind the callback is dropped without being called, so a caller that waits
// for it must check for null.
std::shared_ptr<GemAnimator> GemAnimators::createByType(Kind kind, std::function<void()> onComplete) const {
    const auto found = _makers.find(kind);
    return found == _makers.end() ? nullptr : found->second(std::move(onComplete));
}
