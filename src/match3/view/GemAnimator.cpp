/*
 * Runs a rocking, a shiver or a glow on a gem, each built by the makeGemAnimator overload for its
 * settings. The base class keeps the state, the clock and the pictures behind the gem, while
 * subclasses build the motion in constructAnimation and undo it in restoreGem. setUp has to come
 * before play, which does nothing without a gem. Each round ends in a callback that either starts
 * the next one or calls finish, and this leads through destroy to the completion callback and
 * DESTROY_COMPLETE.
 */
#include "match3/view/GemAnimator.h"

#include "match3/board/cells/CellTypes.h"
#include "match3/view/GemView.h"
#include "platform/basics/Random.h"
#include "platform/display/Image.h"
#include "platform/motion/Skeleton.h"
#include "platform/motion/Tween.h"
#include "resource/ConstantsAsset.h"

#include <cmath>
#include <numbers>

void GemAnimator::play() {
    if (_gem && !isStarted() && std::exchange(_state, State::PLAYING) == State::NEW)
        constructAnimation();
}

void GemAnimator::pause() {
    if (isStarted())
        _state = State::PAUSED;
}

void GemAnimator::stop() {
    if (isStarted())
        _state = State::STOPPED;
}

void GemAnimator::reset() {
    if (_gem)
        clear();
}

void GemAnimator::clear() {
    _clock.purge();
    for (const auto& object : std::exchange(_shown, {}))
        object->removeFromParent(true);
    if (std::exchange(_state, State::NEW) != State::NEW)
        restoreGem();
}

// The gem is restored before anyone is told, so the completion callback and the listeners of
// DESTROY_COMPLETE find it in its normal state and may start something new on it.
void GemAnimator::destroy() {
    if (!_gem)
        return;
    clear();
    _gem = nullptr;
    if (completeOnDestroy)
        callComplete();
    dispatch(DESTROY_COMPLETE);
}

// Time that passes while it is paused or stopped is dropped, not caught up later. The result turns
// false once destroy has let go of the gem.
bool GemAnimator::advance(double seconds) {
    if (_state == State::PLAYING)
        _clock.advance(seconds);
    return _gem != nullptr;
}

void GemAnimator::addBehindGem(std::shared_ptr<DisplayObject> object) {
    _gem->insert(object, 0);
    _shown.push_back(std::move(object));
}

void GemAnimator::during(double seconds, std::function<void(float)> show, std::function<void()> then) {
    tween(_clock, nullptr, seconds).to([] { return 0.0f; }, std::move(show), 1).onComplete(std::move(then));
}

void GemAnimator::callComplete() {
    if (const auto complete = std::exchange(_onComplete, nullptr))
        complete();
}

void GemAnimator::finish() {
    completeOnDestroy = true;
    destroy();
}

namespace {

class GemIdleAnimator : public GemAnimator {
public:
    // The base is initialised first and takes the callback. The rest of the settings then moves
    // into _rocking, whose own onComplete must not be used any more.
    explicit GemIdleAnimator(GemRocking rocking)
        : GemAnimator(std::move(rocking.onComplete)),
          _rocking(std::move(rocking)) {}

    void stopAfterStep() override { _rocking.repeatCount = 0; }

protected:
    void constructAnimation() override {
        _clock.call(_rocking.delay, [this] { rock(); });
    }
    // During the delay nothing has been turned or scaled yet, so there is nothing to undo.
    void restoreGem() override {
        if (!std::exchange(_isRocking, false))
            return;
        _shine = nullptr;
        _gem->setRotation(0);
        _gem->setScale(1);
    }
    void rock() {
        static constexpr float FRAMES = 10, SWING = 0.22f, SWELL = 0.1f;
        if (!std::exchange(_isRocking, true))
            addShine();
        if (_shine)
            _shine->play("idle", 0, FRAMES / _rocking.fps, 1);
        // With an angle of 0 the turn runs 0, 0.22, 0, -0.22, 0 over the quarters of a round,
        // while the scale rises once to 1.1 and returns to 1.
        const auto show = [this](float share) {
            const float half = share * std::numbers::pi_v<float>;
            _gem->setRotation(_rocking.angle + SWING * std::sin(2 * half));
            _gem->setScale(1 + SWELL * std::sin(half));
        };
        during(FRAMES / _rocking.fps, show, [this] { _rocking.repeatCount-- > 0 ? rock() : finish(); });
    }
    // Behind a gem that shows its colour, that colour swells and fades.
    void addShine() {
        const BaseGemModel& gem = *_gem->gem();
        if (!GemTypes::isTrueColorType(gem.type()) || gem.isHidden())
            return;
        _shine = _gem->art().puppet(ConstantsAsset::IDLE_GEM_ANIMATIONS[gem.type()]);
        if (!_shine)
            return;
        addBehindGem(_shine->display());
        // On the animator's own clock the shine pauses with the gem, and clear drops it with the
        // tweens.
        _clock.add(_shine);
    }

    GemRocking _rocking;
    std::shared_ptr<Armature> _shine;
    bool _isRocking = false;
};

class GemGlowAnimator : public GemIdleAnimator {
public:
    // value_or copies the rocking, so `glow` is still whole when it moves into _glow. Without a
    // rocking the base gets default settings and no callback, and the end of such a glow is told
    // by DESTROY_COMPLETE alone.
    explicit GemGlowAnimator(GemGlow glow)
        : GemIdleAnimator(glow.rocking.value_or(GemRocking{})),
          _glow(std::move(glow)) {}

    void stopAfterStep() override {
        if (!_isRocking)
            return finish();
        _light->setVisible(false);
        GemIdleAnimator::stopAfterStep();
    }

private:
    void constructAnimation() override {
        static constexpr double FADE_TIME = 1.0 / 6, PULSE_TIME = 0.7;
        addBehindGem(_light = _gem->splash());
        _light->setScale(1.5f);
        _light->setAlpha(0);
        tween(_clock, _light, FADE_TIME).to(ALPHA, 0.7f);
        // The rocking decides when the glow ends. In the other cases the light either pulses or,
        // with a startScale of 1, keeps its size of 1.5, until someone ends it.
        if (_glow.rocking) {
            GemIdleAnimator::constructAnimation();
        } else if (_glow.startScale != 1) {
            _light->setScale(_glow.startScale);
            tween(_clock, _light, PULSE_TIME).to(SCALE, _glow.endScale).repeat(0, true);
        }
    }

    const GemGlow _glow;
    std::shared_ptr<Image> _light;
};

class GemBlowVibrationAnimation : public GemAnimator {
public:
    explicit GemBlowVibrationAnimation(GemShiver shiver)
        : GemAnimator(std::move(shiver.onComplete)),
          _shiver(std::move(shiver)) {}

    void stopAfterStep() override { _shiver.repeatCount = 0; }

private:
    void constructAnimation() override {
        _place = _gem->position();
        _random = Random(static_cast<uint64_t>(_gem->gem()->row() * 31 + _gem->gem()->column()));
        _clock.call(_shiver.delay, [this] { push(_shiver.direction * _shiver.amplitude); });
    }
    void restoreGem() override { _gem->setPosition(_place); }

    // Out in half a step, and back in a whole one.
    void push(Point way) {
        const auto out = [this, way](float share) { _gem->setPosition(_place + way * share); };
        // `out` is captured by value because push has returned by the time this runs. With steps
        // of 0.5 seconds the gem goes out in 0.25 and back in 0.5.
        during(_shiver.seconds / 2, out, [this, out] {
            during(_shiver.seconds, [out](float share) { out(1 - share); }, [this] { pushAgain(); });
        });
    }
    void pushAgain() {
        // Each axis draws its own sign, so later pushes are diagonal: an amplitude of 10 may give
        // (10, -10).
        const auto side = [this] { return _random.below(2) ? _shiver.amplitude : -_shiver.amplitude; };
        _shiver.repeatCount-- > 0 ? push({side(), side()}) : finish();
    }

    GemShiver _shiver;
    Point _place;
    Random _random;
};

}

std::shared_ptr<GemAnimator> makeGemAnimator(GemRocking rocking) {
    return std::make_shared<GemIdleAnimator>(std::move(rocking));
}

std::shared_ptr<GemAnimator> makeGemAnimator(GemShiver shiver) {
    return std::make_shared<GemBlowVibrationAnimation>(std::move(shiver));
}

std::shared_ptr<GemAnimator> makeGemAnimator(GemGlow glow) {
    return std::make_shared<GemGlowAnimator>(std::move(glow));
}
