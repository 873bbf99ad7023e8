/*
 * Counts frames in windows of at least a second, while a timer averages the latest rate once a
 * second.
 */
#include "app/FPSCounter.h"

#include "platform/display/Stage.h"

FPSCounter::FPSCounter(Stage& stage)
    : _stage(stage),
      _windowStart(stage.clock().now()),
      _frameListener(stage.on(Stage::FRAME, [this] { frame(); })),
      _timer(stage.clock().repeat(1, [this] { sample(); })) {
    frame();
    sample();
}

FPSCounter::~FPSCounter() {
    // The timer's callback holds `this`, so it must not outlive the counter.
    _stage.clock().cancel(_timer);
}

void FPSCounter::frame() {
    _frames++;
    const double elapsed = _stage.clock().now() - _windowStart;
    if (elapsed < 1)
        return;
    // 61 frames in 1.02 seconds give 59, as the fraction is dropped.
    _rate = static_cast<int>(_frames / elapsed);
    _frames = 0;
    _windowStart += elapsed;
}

void FPSCounter::sample() {
    _samples++;
    _sum += _rate;
    _mean = static_cast<int>(_sum / _samples);
}
