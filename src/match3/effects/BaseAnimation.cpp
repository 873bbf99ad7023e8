/*
 * Runs one effect from its start, which may first wait on the effect's own clock, to its end, when
 * it hides itself and calls back. `advance` answers true through the wait and the play alike.
 */
#include "match3/effects/BaseAnimation.h"

BaseAnimation::BaseAnimation() {
    setTouchable(false);
    setVisible(false);
}

bool BaseAnimation::start(double delay) {
    _isPlaying = true;
    if (delay > 0) {
        _delayedStart = _clock.call(delay, [this] { start(); });
        return false;
    }
    const bool isFirst = !std::exchange(_isStarted, true);
    setVisible(true);
    startPlay();
    return isFirst;
}

bool BaseAnimation::stop() {
    if (_isStarted)
        _clock.cancel(std::exchange(_delayedStart, 0));
    return std::exchange(_isStarted, false);
}

void BaseAnimation::onAnimationComplete() {
    _isPlaying = false;
    setVisible(false);
    // Taken out before the call, so that it cannot run twice, even if it starts the effect again.
    if (const auto complete = std::exchange(onComplete, nullptr))
        complete();
}

bool BaseAnimation::advance(double seconds) {
    _clock.advance(seconds);
    return _isPlaying;
}

void BaseAnimation::empty() {
    _clock.purge();
    _isStarted = _isPlaying = false;
    onComplete = nullptr;
    setVisible(false);
    removeFromParent();
}
