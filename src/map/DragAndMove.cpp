/*
 * Turns one finger's touches into movement of the map's layer. touched() only records where the
 * finger is; frame() does the moving, by _pull while a finger holds the layer and by the fading
 * _throw once it is free. Drags, throws and jumps all end in limitMovingPath(), which brings the
 * layer back to the nearest allowed() place. onAppResize() has to run before the layer can go
 * left, because _furthestOffset starts at 0.
 */
#include "map/DragAndMove.h"

#include "core/config/Device.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/display/Stage.h"
#include "platform/motion/Tween.h"

void DragAndMove::assignView() {
    _touchID.reset();
    _throw = {};
    // Without this the first frame would measure its length from 0 or from the time of an earlier
    // view.
    _lastFrame = clock().now();
    keep(viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) { touched(touch); }));
    keep(systemManager()->stage()->on(Stage::FRAME, [this] { frame(); }));
}

void DragAndMove::onAppResize(float mapWidth) {
    const float hiddenPixels = _kind == Kind::LANDS ? 5 : 15; // of the map's right edge
    const float window = static_cast<float>(resizeManager()->stageWidth()) + hiddenPixels;
    _mapWidth = mapWidth;
    // For an event's map 3000 wide, a stage of 985 and a parent scale of 0.5, the window covers
    // 1000 / 0.5 = 2000, so the layer may go 1000 to the left. A map narrower than its window gets
    // 0.
    _furthestOffset = std::max(0.0f, mapWidth - window / viewObject()->parent()->scaleX());
    // A glide that is still running would overwrite the position set below.
    clock().removeWithTarget(viewObject().get());
    viewObject()->setX(-_restingOffset);
}

void DragAndMove::reset() {
    _throw = {};
    if (_kind == Kind::EVENT)
        viewObject()->setX(-_restingOffset);
}

void DragAndMove::setViewXPosition(int x, bool moveNow, bool animated) {
    constexpr double GLIDE_SECONDS = 0.5;
    const auto offset = static_cast<float>(x);
    if (_kind == Kind::EVENT)
        _restingOffset = offset;
    if (!moveNow)
        return;
    if (animated && _kind == Kind::LANDS)
        tween(clock(), viewObject(), GLIDE_SECONDS, Ease::OUT).to(X, offset);
    else
        viewObject()->setX(viewObject()->x() - offset);
    limitMovingPath();
}

void DragAndMove::touched(const Touch& touch) {
    constexpr float EDGE = 10; // a touch that begins this near to the map's corner is no drag
    if (touch.phase == TouchPhase::BEGAN && !_touchID && !_swapLock.isHeld()) {
        clock().removeWithTarget(viewObject().get());
        _touchID = touch.id;
        _finger = _oldFinger = touch.global;
        _start = viewObject()->position();
        _grip = touch.global - _start;
        _pull = _throw = _flick = {};
    }
    // An empty _touchID equals no id, so a touch that began under the lock is ignored until it
    // ends, as is a second finger.
    if (_touchID != touch.id)
        return;
    if (touch.phase == TouchPhase::MOVED && !_swapLock.isHeld()) {
        _finger = touch.global;
        if (_grip.x > EDGE && _grip.y > EDGE)
            dispatch(DRAG_MAP);
    } else if (touch.phase == TouchPhase::ENDED) {
        _touchID.reset();
        const Point way = (_finger - _oldFinger) * leverage();
        // A shorter way adds no flick, and the speed measured in the last frame stands.
        _flick = way.length() > TAP_REACH * Device::qualityCoeff() ? way : Point{};
        dispatch(STOP_DRAG_MAP, viewObject()->position());
    }
}

// How far the layer goes, in its own measure, for each pixel that the finger moves.
float DragAndMove::leverage() const {
    constexpr float ACCELERATION = 0.45f, DESIGN_WIDTH = 2048, LANDS_FACTOR = 1.5f;
    return ACCELERATION * (_kind == Kind::LANDS ? LANDS_FACTOR * _mapWidth / DESIGN_WIDTH
                                                : 1 / viewObject()->parent()->scaleX());
}

float DragAndMove::dragDistance() const {
    const Point way = _pull + (_finger - _oldFinger) * leverage();
    return std::abs(allowed(viewObject()->position() + way).x - _start.x);
}

// The finger's speed is measured in every frame, so a finger that rests before it lifts throws nothing. On a
// slow phone a whole flick may lie between two frames.
void DragAndMove::frame() {
    constexpr float STANDSTILL = 0.01f, SHORTEST_FRAME = 0.5f;
    const auto sixtieths = static_cast<float>(60 * (clock().now() - _lastFrame));
    _lastFrame = clock().now();
    if (sixtieths <= 0)
        return;
    // The divisor has a floor, so that a very short frame can't blow up the speed: after 0.1
    // sixtieths the way is doubled, not multiplied by ten.
    const Point flick = std::exchange(_flick, {}) * (1 / std::max(sixtieths, SHORTEST_FRAME));
    if (!_touchID && flick.length() > _throw.length())
        _throw = flick;
    viewObject()->setPosition(viewObject()->position() + (_touchID ? _pull : _throw * sixtieths));
    if (_touchID) {
        _pull = (_finger - std::exchange(_oldFinger, _finger)) * leverage();
        _throw = _pull * (1 / std::max(sixtieths, SHORTEST_FRAME));
    } else {
        // At 30 frames a second sixtieths is 2 and 0.95 squared leaves about 0.90, so the glide
        // slows alike at any frame rate.
        _throw = _throw.length() > STANDSTILL ? _throw * std::pow(friction, sixtieths) : Point{};
    }
    limitMovingPath();
    if (_parallax)
        _parallax(viewObject()->position());
}

Point DragAndMove::allowed(Point wanted) const {
    return {std::min(std::max(wanted.x, -_furthestOffset), limitContainer.x),
            std::min(std::max(wanted.y, 0.0f), limitContainer.y)};
}

void DragAndMove::limitMovingPath() {
    const Point wanted = viewObject()->position(), place = allowed(wanted);
    if (place.x != wanted.x && !_touchID)
        _throw.x = 0;
    viewObject()->setPosition(place);
}
