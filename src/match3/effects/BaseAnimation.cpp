#include "match3/effects/BaseAnimation.h"

BaseAnimation::BaseAnimation() {
    setTouchable(false);
    setVisible(false);
}

void BaseAnimation::start(double delay) {
    _isPlaying = true;
    if (delay > 0) {
        _clock.call(delay, [this] { start(); });
        return;
    }
    setVisible(true);
    startPlay();
}

void BaseAnimation::onAnimationComplete() {
    _isPlaying = false;
    setVisible(false);
    if (const auto complete = std::exchange(onComplete, nullptr))
        complete();
}

bool BaseAnimation::advance(double seconds) {
    _clock.advance(seconds);
    return _isPlaying;
}

void BaseAnimation::empty() {
    _clock.purge();
    _isPlaying = false;
    onComplete = nullptr;
    setVisible(false);
    removeFromParent();
}
