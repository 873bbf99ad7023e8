/*
 * Plays the blasts of special gems: stripes along a line, scraps thrown at targets, and a clip of
 * sparks. `init` takes the measures, and `startPlay` hangs the motion on the effect's clock; where
 * several things move, the last one reports the end. Images are made when first needed, since the
 * art is there only after the factory has handed the effect out. They are kept, so each play
 * resets what the one before left behind.
 */
#include "match3/effects/ExplosionAnimations.h"

#include "core/Log.h"
#include "match3/board/gems/SorvanithGemTypes.h"
#include "match3/effects/ColorSplash.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <numbers>

static constexpr float TURN = 2 * std::numbers::pi_v<float>;

void BaseLinearExplosionAnimation::init(float before, float after) {
    // Both reaches together must be more than zero, since shares of the length are worked out here
    // and for the pivot.
    _length = before + after;
    Log::info("BaseLinearExplosionAnimation", "init length:", _length, "share:", before / _length);
}

void LinearExplosionAnimation::init(float before, float after) {
    BaseLinearExplosionAnimation::init(before, after);
    for (int number = 0; number < STRIPES_TOTAL; ++number) {
        std::shared_ptr<Image>& stripe = _stripes[number];
        if (!stripe)
            add(stripe = art().image("stripe"));
        const Texture& picture = *stripe->texture();
        // The pivot splits the picture as the bomb splits the line. With 192 before and 320 after
        // it sits at 192 / 512, or 0.375 of the width, so the stretched stripe reaches just as far
        // to each side.
        stripe->setPivotX(picture.width() * before / _length);
        // The rows lie at -24, 0 and 24.
        stripe->setY(static_cast<float>(number - STRIPES_TOTAL / 2) * 24);
        stripe->setVisible(false);
    }
}

void LinearExplosionAnimation::startPlay() {
    static constexpr double STRETCH_TIME = 0.15, START_INTERVAL = 0.05;
    double delay = 0;
    for (const auto& stripe : _stripes) {
        const Texture& picture = *stripe->texture();
        stripe->setScaleX(16 / picture.width());
        stripe->setScaleY(0.1f);
        auto thin = std::make_shared<Tween>(stripe, STRETCH_TIME);
        // Stripes start at 0, 0.05 and 0.1 seconds and take 0.15 to stretch and 0.15 to thin, so
        // the third is through last, at 0.4, and ends the effect.
        thin->to(SCALE_Y, 0.1f).onComplete([this, stripe] {
            stripe->setVisible(false);
            if (stripe == _stripes[STRIPES_TOTAL - 1])
                onAnimationComplete();
        });
        tween(clock(), stripe, STRETCH_TIME)
            .delay(delay)
            .onStart([stripe] { stripe->setVisible(true); })
            .to(SCALE_X, _length / picture.width())
            .to(SCALE_Y, 1)
            .next(std::move(thin));
        delay += START_INTERVAL;
    }
}

void ColorBombActivateAnimation::init(Point bomb, std::vector<Point> targets, int color,
                                      std::function<void(size_t)> onHit) {
    _bomb = bomb;
    _targets = std::move(targets);
    _color = color;
    _onHit = std::move(onHit);
    // Grows to the largest number of targets so far and never shrinks; scraps beyond the present
    // targets stay hidden.
    while (_scraps.size() < _targets.size())
        add(_scraps.emplace_back(art().image("scrap")));
    for (const auto& scrap : _scraps)
        scrap->setVisible(false);
}

void ColorBombActivateAnimation::empty() {
    _onHit = nullptr;
    BaseAnimation::empty();
}

void ColorBombActivateAnimation::startPlay() {
    static constexpr double INTERVAL = 0.033;
    // With no targets there is no scrap to report the end, so it is reported here, still inside
    // `start`.
    if (_targets.empty())
        return onAnimationComplete();
    // Scraps fly equally long, so they arrive in the order they left. The tenth leaves after 9 *
    // 0.033, about 0.3 seconds.
    for (size_t target = 0; target < _targets.size(); ++target)
        clock().call(static_cast<double>(target) * INTERVAL, [this, target] { throwScrap(target); });
}

void ColorBombActivateAnimation::throwScrap(size_t target) {
    const auto& scrap = _scraps[target];
    const int color = _color >= 0 ? _color : random().below(GemTypes::COLOR_COUNT);
    scrap->setColor(paperColorOf(color));
    scrap->setPosition(_bomb);
    // Makes the scrap 0.65 of a cell, or 83.2 points, across whatever the picture's width. The
    // burst below reads this scale and doubles it.
    scrap->setScale(0.65f * BoardArt::CELL / scrap->texture()->width());
    scrap->setRotation(0);
    scrap->setAlpha(1);
    scrap->setBlend(Blend::NORMAL);
    scrap->setVisible(true);

    auto burst = std::make_shared<Tween>(scrap, 0.25);
    burst->to(SCALE, 2 * scrap->scaleX()).to(ALPHA, 0);
    tween(clock(), scrap, 0.5)
        .to(X, _targets[target].x)
        .to(Y, _targets[target].y)
        .to(ROTATION, TURN)
        .next(std::move(burst))
        .onComplete([this, target] {
            _scraps[target]->setBlend(Blend::ADD);
            _onHit(target);
            if (target + 1 == _targets.size())
                onAnimationComplete();
        });
}

void SequenceSparks::startPlay() {
    if (!_clip) {
        add(_clip = std::make_shared<FrameClip>(art().textures("TQ_SmallDots"), 30));
        _clip->setPivot({_clip->width() / 2, _clip->height() / 2});
        _clip->setLoop(false);
        // Listened to once, when the clip is made; another listener for each play would report the
        // end more than once.
        _end = _clip->on(FrameClip::COMPLETE, [this] { onAnimationComplete(); });
    }
    _clip->stop();
    _clip->play();
    // Sized by its height: 192 points with frames 256 high is a scale of 0.75.
    _clip->setScale(_size / _clip->texture()->height());
    _clip->setRotation(static_cast<float>(random().unit()) * TURN);
    clock().add(_clip);
}
