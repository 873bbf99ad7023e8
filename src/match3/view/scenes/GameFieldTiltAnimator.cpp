/*
 * Shakes the screen by a row of short pivot tweens on a clock of its own, which hangs on the
 * parent clock as long as the animator lives. Destroying the animator drops the moves and the
 * callback still waiting, and only then restores the pivot, so that no tween can shift it
 * afterwards.
 */
#include "match3/view/scenes/GameFieldTiltAnimator.h"

#include "match3/art/BoardArt.h"
#include "platform/motion/Tween.h"

GameFieldTiltAnimator::GameFieldTiltAnimator(std::shared_ptr<DisplayObject> screen, Clock& clock)
    : _screen(std::move(screen)),
      _rest{_screen->pivotX(), _screen->pivotY()},
      _parentClock(clock) {
    _parentClock.add(_clock);
}

GameFieldTiltAnimator::~GameFieldTiltAnimator() {
    _clock->purge();
    _parentClock.remove(_clock.get());
    _screen->setPivot(_rest);
}

void GameFieldTiltAnimator::tiltGameField(int repeatCount, std::function<void()> onComplete) {
    static constexpr double MOVE_TIME = 1.0 / 16;
    static constexpr float SHIFT = BoardArt::CELL / 15;
    const auto shift = [this] { return SHIFT * static_cast<float>(2 * _random.unit() - 1); };
    // A count of 2 gives 6 moves, or 0.375 s. A count of 0 still gives one shake, but without the
    // callback below.
    const int moves = 3 * std::max(repeatCount, 1);
    for (int move = 0; move < moves; ++move) {
        const Point pivot = move % 3 == 2 ? _rest : _rest + Point{shift(), shift()};
        tween(*_clock, _screen, MOVE_TIME).delay(move * MOVE_TIME).to(PIVOT_X, pivot.x).to(PIVOT_Y, pivot.y);
    }
    if (repeatCount > 0 && onComplete)
        _clock->call(moves * MOVE_TIME, std::move(onComplete));
}
