#include "map/DragAndMove.h"

#include "map/MapController.h"
#include "platform/motion/Tween.h"

#include <algorithm>
#include <cmath>

void DragAndMove::assignView() {
    constexpr double FRAME = 1.0 / 60;
    _speed = 0;
    _isHeld = false;
    keep(viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) { touched(touch); }));
    _frames = clock().repeat(FRAME, [this] { frame(FRAME); });
}

void DragAndMove::setWindow(float width) {
    _window = width;
    moveTo(viewObject()->x());
}

void DragAndMove::moveTo(float x) {
    const float furthest = std::min(0.0f, _window - landWidth());
    viewObject()->setX(std::clamp(x, furthest, 0.0f));
    if (viewObject()->x() != x)
        _speed = 0;
}

void DragAndMove::showMiddle(float x, bool isAnimated) {
    constexpr double SECONDS = 0.5;
    const float before = viewObject()->x();
    _speed = 0;
    moveTo(_window / 2 - x);
    const float goal = viewObject()->x();
    if (!isAnimated)
        return;
    viewObject()->setX(before);
    tween(clock(), viewObject(), SECONDS, Ease::OUT).to(X, goal);
}

void DragAndMove::touched(const Touch& touch) {
    const auto place = [&] { return viewObject()->parent()->toLocal(touch.global).x; };
    auto& map = *getController<MapController>();
    switch (touch.phase) {
    case TouchPhase::BEGAN:
        clock().removeWithTarget(viewObject().get());
        _isHeld = !blockSwap;
        _speed = 0;
        _start = viewObject()->x();
        _finger = place();
        break;
    case TouchPhase::MOVED:
        if (!_isHeld)
            return;
        _speed = (place() - _finger) * 60;
        moveTo(viewObject()->x() + place() - std::exchange(_finger, place()));
        map.mapIsMoved = map.mapIsMoved || std::abs(viewObject()->x() - _start) > TAP_REACH;
        break;
    case TouchPhase::ENDED:
        // Levels hear of the touch before the map does.
        _isHeld = map.mapIsMoved = false;
        break;
    default:
        break;
    }
}

void DragAndMove::frame(double seconds) {
    constexpr float FRICTION = 0.95f, SLOWEST = 10;
    if (_isHeld || std::abs(_speed) < SLOWEST)
        return;
    _speed *= FRICTION;
    moveTo(viewObject()->x() + _speed * static_cast<float>(seconds));
}
