#include "match3/effects/FloatingScoreAnimation.h"

#include "platform/motion/Tween.h"
#include "platform/text/Text.h"

// A blast shows few points in many cells; those are small and soon gone.
static constexpr int LARGE_FROM = 30;

void FloatingScoreAnimation::init(int points) {
    static constexpr float WIDTH = 234, HEIGHT = 94;
    if (!_text) {
        _text = std::make_shared<Text>(
            WIDTH, HEIGHT, "", TextStyle{.font = "derezabold", .size = 64, .color = 0xfff3d6, .wrap = false});
        _text->setPivot({WIDTH / 2, HEIGHT / 2});
        add(_text);
    }
    _text->setText(std::string("+").append(std::to_string(points)));
    _isLarge = points >= LARGE_FROM;
}

void FloatingScoreAnimation::startPlay() {
    const double seconds = _isLarge ? 1 : 0.6;
    const float size = _isLarge ? 1 : 0.6f;
    _text->setAlpha(1);
    _text->setScale(0.2f * size);
    _text->setY(0);
    tween(clock(), _text, seconds / 2, Ease::OUT_ELASTIC).to(SCALE, size);
    tween(clock(), _text, seconds).to(Y, -size * BoardArt::CELL);
    tween(clock(), _text, 0.6 * seconds).delay(0.4 * seconds).to(ALPHA, 0).onComplete([this] {
        onAnimationComplete();
    });
}
