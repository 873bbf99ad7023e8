/*
 * Shows points as a text that springs up, rises and fades. `init` must run before the start, as it
 * makes the text and sets the distance and the time.
 */
#include "match3/effects/FloatingScoreAnimation.h"

#include "platform/motion/Tween.h"
#include "platform/text/Text.h"

void FloatingScoreAnimation::init(int points, float distance, double seconds, const std::string& font,
                                  float size, Color color) {
    static constexpr float WIDTH = 234, HEIGHT = 94;
    // The text is rebuilt only when font, size or colour differ from those of the kept one;
    // otherwise just the number changes.
    if (!_text || _style != std::tie(font, size, color)) {
        _style = {font, size, color};
        removeAll(true);
        add(_text = std::make_shared<Text>(
                WIDTH, HEIGHT, "", TextStyle{.font = font, .size = size, .color = color, .wrap = false}));
        _text->setPivot({WIDTH / 2, HEIGHT / 2});
    }
    _text->setText(std::string("+").append(std::to_string(points)));
    _distance = distance;
    _seconds = seconds;
}

void FloatingScoreAnimation::startPlay() {
    _text->setAlpha(1);
    _text->setScale(0.2f);
    _text->setY(0);
    tween(clock(), _text, _seconds / 2, Ease::OUT_ELASTIC).to(SCALE, 1);
    tween(clock(), _text, _seconds).to(Y, -_distance);
    // Waits 0.4 of the time and fades for 0.6, so it ends with the rise: 0.8 and 1.2 make up the
    // default 2 seconds.
    tween(clock(), _text, 0.6 * _seconds).delay(0.4 * _seconds).to(ALPHA, 0).onComplete([this] {
        onAnimationComplete();
    });
}
