/*
 * Plays one GemAnimation on a gem and puts the gem back afterwards. After setUp, the first play
 * calls constructAnimation, and advance then drives its tweens, timers and clips through the
 * animator's own clock, so that a pause holds them together. What addBehindGem put up is removed
 * by clear, which also has restoreGem undo changes to the gem itself. finish and destroy let go of
 * the gem, and GemAnimators finds the maker for a kind.
 */
#include "match3/view/GemAnimation.h"

#include "core/config/Device.h"
#include "match3/board/cells/CellTypes.h"
#include "match3/effects/ColorSplash.h"
#include "match3/view/GemView.h"
#include "platform/basics/Random.h"
#include "platform/display/Image.h"
#include "platform/motion/Skeleton.h"
#include "platform/motion/Tween.h"
#include "resource/ConstantsAsset.h"

#include <cmath>
#include <numbers>

void GemAnimator::setUp(GemView& gem, GemAnimation animation) {
    _gem = &gem;
    _animation = std::move(animation);
}

// The old state decides: from NEW the animation is built, from PAUSED its clock merely runs on.
// After stop, isStarted still holds, so play does nothing until reset has brought back NEW.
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

// The clock is emptied first, so that no tween is left to act on pictures about to go. restoreGem
// runs only after a play, because subclasses save what they restore in constructAnimation.
void GemAnimator::clear() {
    _clock.purge();
    for (const auto& object : std::exchange(_shown, {}))
        object->removeFromParent(true);
    if (std::exchange(_state, State::NEW) != State::NEW)
        restoreGem();
}

// clear needs the gem, so the pointer is dropped after it, yet before the callback. A callback
// that calls destroy again thus returns at once.
void GemAnimator::destroy() {
    if (!_gem)
        return;
    clear();
    _gem = nullptr;
    if (_animation.completeOnDestroy)
        callComplete();
    dispatch(DESTROY_COMPLETE);
}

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

// The callback is taken out before it is called, so it runs at most once, even if it destroys the
// animator.
void GemAnimator::callComplete() {
    _animation.completeOnDestroy = false;
    if (const auto complete = std::exchange(_animation.onComplete, nullptr))
        complete();
}

void GemAnimator::finish() {
    _animation.completeOnDestroy = true;
    destroy();
}

namespace {

std::shared_ptr<Image> splashFor(const GemView& view) {
    const BaseGemModel& gem = *view.gem();
    const bool isHidden = gem.isAffectedBy(CellFeatureTypes::REED_FEATURE_ELEMENT);
    return view.art().image(splashPictureOf(isHidden ? GemTypes::HAS_NO_COLOR : gem.type()));
}

class GemIdleAnimator : public GemAnimator {
protected:
    void constructAnimation() override {
        _clock.call(_animation.delay, [this] { rock(); });
    }
    void restoreGem() override {
        if (!std::exchange(_isRocking, false))
            return;
        _shine = nullptr;
        _gem->setRotation(0);
        _gem->setScale(1);
    }
    // At 30 fps a round lasts 10 / 30, a third of a second. At a quarter of it the gem is turned
    // 0.22 radians past its angle, at three quarters as far the other way, and halfway it is 1.1
    // times its size. Both sines end at 0, so rounds join without a jump.
    void rock() {
        static constexpr float FRAMES = 10, SWING = 0.22f, SWELL = 0.1f;
        if (!std::exchange(_isRocking, true))
            addShine();
        if (_shine)
            _shine->play("idle", 0, FRAMES / _animation.fps, 1);
        const auto show = [this](float share) {
            const float half = share * std::numbers::pi_v<float>;
            _gem->setRotation(_animation.angle + SWING * std::sin(2 * half));
            _gem->setScale(1 + SWELL * std::sin(half));
        };
        // A repeatCount of 2 passes this test twice, which gives three rounds. Once stopAfterStep
        // has set it to 0, the round under way is the last.
        during(FRAMES / _animation.fps, show, [this] { _animation.repeatCount-- > 0 ? rock() : finish(); });
    }
    // Behind a gem that shows its colour, that colour swells and fades.
    void addShine() {
        const BaseGemModel& gem = *_gem->gem();
        if (!GemTypes::isTrueColorType(gem.type()) ||
            gem.isAffectedBy(CellFeatureTypes::REED_FEATURE_ELEMENT))
            return;
        _shine = _gem->art().puppet(ConstantsAsset::IDLE_GEM_ANIMATIONS[gem.type()]);
        if (!_shine)
            return;
        addBehindGem(_shine->display());
        _clock.add(_shine);
    }

    std::shared_ptr<Armature> _shine;
    bool _isRocking = false;
};

class GemGlowAnimator : public GemIdleAnimator {
    void constructAnimation() override {
        static constexpr double FADE_TIME = 1.0 / 6, PULSE_TIME = 0.7;
        addBehindGem(_light = splashFor(*_gem));
        _light->setScale(1.5f);
        _light->setAlpha(0);
        tween(_clock, _light, FADE_TIME).to(ALPHA, 0.7f);
        if (_animation.hasIdleChild) {
            // The child rocks at 15 fps whatever the animation asks for, so a round lasts 10 / 15
            // of a second. Without a child no timer leads to finish, and the light stays until it
            // is ended from outside.
            _animation.fps = 15;
            GemIdleAnimator::constructAnimation();
        } else if (_animation.startScale != 1) {
            _light->setScale(_animation.startScale);
            tween(_clock, _light, PULSE_TIME).to(SCALE, _animation.endScale).repeat(0, true);
        }
    }
    // Before the child starts, or without one, there is no round to wait for. Otherwise the light
    // goes out at once while the gem completes its swing.
    void stopAfterStep() override {
        if (!_isRocking)
            return finish();
        _light->setVisible(false);
        GemIdleAnimator::stopAfterStep();
    }

    std::shared_ptr<Image> _light;
};

class GemBlowVibrationAnimation : public GemAnimator {
    void constructAnimation() override {
        _place = _gem->position();
        // The seed depends on the cell alone: row 2, column 3 gives 65, and the same pushes each
        // time.
        _random = Random(static_cast<uint64_t>(_gem->gem()->row() * 31 + _gem->gem()->column()));
        _clock.call(_animation.delay, [this] { push(_animation.direction * _animation.amplitude); });
    }
    void restoreGem() override { _gem->setPosition(_place); }

    // Out in half a step, and back in a whole one.
    void push(Point way) {
        const auto out = [this, way](float share) { _gem->setPosition(_place + way * share); };
        during(_animation.seconds / 2, out, [this, out] {
            during(
                _animation.seconds, [out](float share) { out(1 - share); }, [this] { pushAgain(); });
        });
    }
    void pushAgain() {
        const auto side = [this] { return _random.below(2) ? _animation.amplitude : -_animation.amplitude; };
        _animation.repeatCount-- > 0 ? push({side(), side()}) : finish();
    }

    Point _place;
    Random _random;
};

// Plays the three kinds that replace the gem by a splash. The animator stays until its gem goes.
class GemDestroyAnimator : public GemAnimator {
    void constructAnimation() override {
        // The pictures vanish before the delay, not after it. The splash joins the children later
        // and so stays visible.
        showPictures(false);
        _clock.call(_animation.delay, [this] { splash(); });
    }
    void restoreGem() override { showPictures(true); }
    void showPictures(bool isShown) {
        for (const auto& picture : _gem->children())
            picture->setVisible(isShown);
    }
    void splash() {
        const auto dot = splashFor(*_gem);
        addBehindGem(dot);
        dot->setPosition(_animation.startPosition.value_or(Point{}));
        const bool isPlain = _animation.kind == GemAnimation::DESTROY;
        dot->setScale(isPlain ? 1 : _animation.startScale);
        tween(_clock, dot, _animation.seconds)
            .to(SCALE, !isPlain         ? _animation.endScale
                       : Device::isHD() ? 2
                                        : 3)
            .onUpdate([this, dot] {
                // The place is converted to the gem's coordinates at each update, since both may
                // move. Once `followed` is gone, the splash stays where it last was.
                if (const auto followed = _animation.followed.lock())
                    dot->setPosition(_gem->toLocal(followed->toGlobal({})));
            });
        // Fading takes 0.1 seconds longer than growing, 0.6 with the default 0.5. finish is not
        // used here, because destroying the animator would show the gem again.
        tween(_clock, dot, _animation.seconds + 0.1).to(ALPHA, 0).onComplete([this] { callComplete(); });
    }
};

class GemSimpleDestroyAnimator : public GemAnimator {
    void constructAnimation() override {
        const auto dots = std::make_shared<FrameClip>(_gem->art().textures("TQ_SmallDots"), _animation.fps);
        dots->setPivot(dots->ownBounds().center());
        dots->setPosition(_animation.startPosition.value_or(Point{}));
        dots->setRotation(static_cast<float>(Random(_gem->gem()->column()).unit() * 2 * std::numbers::pi));
        dots->setScale(Device::isHD() ? 0.8f : 1);
        dots->setLoop(false);
        dots->setCurrentFrame(1);
        addBehindGem(dots);
        _clock.add(dots);
        // The clip starts at frame 1, so one frame's time is left out: 7 frames at 30 fps end
        // after 0.2 seconds.
        _clock.call((dots->frameCount() - 1) / double{_animation.fps}, [this] { finish(); });
    }
};

class GemFallDownAnimator : public GemAnimator {
    void constructAnimation() override {
        const std::shared_ptr<Container> copy = _gem->copy();
        // The copy carries the gem's own matrix, which would apply twice inside the gem, so it is
        // cleared.
        copy->setMatrix({});
        addBehindGem(copy);
        tween(_clock, copy, _animation.seconds)
            .delay(_animation.delay)
            .to(ROTATION, _animation.angle)
            .repeat(2, true)
            .onComplete([this] { finish(); });
    }
};

template <class Animator> std::shared_ptr<GemAnimator> makeGemAnimator() {
    return std::make_shared<Animator>();
}

}

const GemAnimators& GemAnimators::standard() {
    // Built on the first call and shared afterwards. GemDestroyAnimator serves three kinds and
    // tells DESTROY from the others by itself.
    static const GemAnimators all = [] {
        GemAnimators kinds;
        kinds.registerGemAnimator(GemAnimation::IDLE, makeGemAnimator<GemIdleAnimator>);
        kinds.registerGemAnimator(GemAnimation::DESTROY, makeGemAnimator<GemDestroyAnimator>);
        kinds.registerGemAnimator(GemAnimation::SIMPLE_DESTROY, makeGemAnimator<GemSimpleDestroyAnimator>);
        kinds.registerGemAnimator(GemAnimation::SUPER_DESTROY, makeGemAnimator<GemDestroyAnimator>);
        kinds.registerGemAnimator(GemAnimation::SUPER_FALL_DOWN, makeGemAnimator<GemDestroyAnimator>);
        kinds.registerGemAnimator(GemAnimation::VIBRATION, makeGemAnimator<GemBlowVibrationAnimation>);
        kinds.registerGemAnimator(GemAnimation::GLOW, makeGemAnimator<GemGlowAnimator>);
        kinds.registerGemAnimator(GemAnimation::FALL_DOWN, makeGemAnimator<GemFallDownAnimator>);
        return kinds;
    }();
    return all;
}

std::shared_ptr<GemAnimator> GemAnimators::createByType(GemAnimation::Kind kind) const {
    const auto found = _makers.find(kind);
    return found == _makers.end() ? nullptr : found->second();
}
