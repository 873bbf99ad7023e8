#include "match3/view/GemAnimation.h"

#include "match3/board/gems/SorvanithGemTypes.h"
#include "match3/view/GemView.h"
#include "platform/display/Image.h"

#include <algorithm>
#include <cmath>
#include <numbers>

static constexpr double GLOW_FADE_TIME = 1.0 / 6;
static constexpr float GLOW_ALPHA = 0.7f;

static std::string splashOf(const BaseGemModel& gem) {
    const bool isColored = GemTypes::isTrueColorType(gem.type());
    return std::string("TQ_SplashSmall") + (isColored ? SorvanithGemTypes::COLOR_NAMES[gem.type()] : "White");
}

GemAnimator::GemAnimator(GemView& gem, const BoardArt& art, GemAnimation animation)
    : _gem(&gem),
      _animation(std::move(animation)),
      _random(static_cast<uint64_t>(gem.gem()->row() * 31 + gem.gem()->column())),
      _place(gem.position()) {
    if (_animation.kind != GemAnimation::GLOW && _animation.kind != GemAnimation::DESTROY)
        return;
    _light = art.image(splashOf(*gem.gem()));
    _light->setAlpha(0);
    gem.insert(_light, 0);
}

void GemAnimator::end() {
    GemView& gem = *std::exchange(_gem, nullptr);
    if (_light)
        _light->removeFromParent(true);
    gem.setRotation(0);
    gem.setScale(1);
    if (_animation.kind == GemAnimation::VIBRATION)
        gem.setPosition(_place);
}

bool GemAnimator::advance(double seconds) {
    if (!_gem)
        return false;
    _time += seconds;
    if (_time < _animation.delay)
        return true;
    const double rounds = (_time - _animation.delay) / _animation.seconds;
    const int round = static_cast<int>(rounds);
    const bool isEndless = _animation.kind == GemAnimation::GLOW;
    if (round > _round && _round >= 0 && (_isLastRound || (!isEndless && round > _animation.repeatCount))) {
        const auto complete = std::move(_animation.onComplete);
        _gem->stopAnimation();
        if (complete)
            complete();
        return false;
    }
    if (std::exchange(_round, round) != round)
        _push = {static_cast<float>(_random.between(0, 1) * 2 - 1),
                 static_cast<float>(_random.between(0, 1) * 2 - 1)};
    show(rounds - round);
    return true;
}

// `part` of the round has passed.
void GemAnimator::show(double part) {
    const auto wave = static_cast<float>(std::sin(part * 2 * std::numbers::pi));
    const auto hill = static_cast<float>(std::sin(part * std::numbers::pi));
    const auto passed = static_cast<float>(part);
    switch (_animation.kind) {
    case GemAnimation::IDLE:
        _gem->setRotation(_animation.angle * wave);
        _gem->setScale(1 + 0.1f * hill);
        break;
    case GemAnimation::GLOW:
        _light->setAlpha(GLOW_ALPHA *
                         static_cast<float>(std::min((_time - _animation.delay) / GLOW_FADE_TIME, 1.0)));
        _light->setScale(_animation.startScale + (_animation.endScale - _animation.startScale) * hill);
        break;
    case GemAnimation::VIBRATION:
        _gem->setPosition(_place + _push * (_animation.amplitude * hill));
        break;
    case GemAnimation::DESTROY:
        for (const auto& part : _gem->children())
            part->setVisible(part == _light);
        _light->setAlpha(1 - passed);
        _light->setScale(1 + 2 * passed);
        break;
    }
}
