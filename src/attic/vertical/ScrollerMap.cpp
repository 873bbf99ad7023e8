/*
 * Lets a finger drag the layer of lands and asks for the lands near the visible place. A touch
 * moves the layer at once, and the next stage frame brings it back within its limits. Loading is
 * checked when a touch ends or a move to a point completes, not during the drag. The limits take
 * effect only after onUpdate has run, because keepInLimits waits for the right limit stored there.
 */
#include "attic/vertical/ScrollerMap.h"

#include "framework/layouts/ResizeManager.h"
#include "platform/display/Stage.h"
#include "platform/motion/Tween.h"

namespace vertical {

void ScrollerMap::assignView() {
    keep(viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) { touched(touch); }));
    keep(systemManager()->stage()->on(Stage::FRAME, [this] { keepInLimits(); }));
}

void ScrollerMap::onUpdate() {
    const HiddenLayer* sky = _controller.modelLocations().hiddenLayer;
    _skyHeight = sky && sky->viewObject() ? sky->viewObject()->height() : 0;
    if (!_rightLimit)
        _rightLimit = viewObject()->x();
}

void ScrollerMap::moveToPlayerPoint(const DisplayObject& point) {
    const float y = viewObject()->toLocal(point.toGlobal({})).y;
    const float middle = systemManager()->stage()->stageHeight() / 2 / resizeManager()->appScale();
    tween(clock(), viewObject(), 0, Ease::OUT).to(Y, middle - y).onComplete(forView([this] { checkLoad(); }));
}

void ScrollerMap::touched(const Touch& touch) {
    if (!isScrollEnabled)
        return;
    const float y = touch.global.y;
    // Leaving the window ends the drag, and coming back does nothing until a new touch begins, so
    // the layer does not jump.
    if (y < 0 || y > systemManager()->stage()->stageHeight()) {
        _isStartScroll = false;
    } else if (touch.phase == TouchPhase::BEGAN) {
        clock().removeWithTarget(viewObject().get());
        _isStartScroll = true;
        dispatch(MAP_CLICK_BEGAN, {0, std::exchange(_pointerY, y)});
    } else if (_isStartScroll) {
        viewObject()->setY(viewObject()->y() + y - std::exchange(_pointerY, y));
    }
    if (touch.phase == TouchPhase::ENDED) {
        _isStartScroll = false;
        checkLoad();
    }
}

void ScrollerMap::keepInLimits() {
    DisplayObject& layer = *viewObject();
    freezed = layer.y() == _previousY;
    // Zero is applied last, so a layer shorter than the window rests at 0 and not at a positive
    // down limit.
    if (!freezed && _rightLimit)
        layer.setPosition(
            {std::min(layer.x(), *_rightLimit), std::min(0.f, std::max(layer.y(), downLimit()))});
    _previousY = layer.y();
}

float ScrollerMap::downLimit() const {
    const float scale = viewObject()->parent()->scaleY();
    const float window = !resizeManager()->isFullScreen() ? 700 : scale == 1 ? 900 : 800;
    return std::trunc((scale > 1 ? 800 * scale : window / scale) - viewObject()->height());
}

void ScrollerMap::checkLoad() {
    const LocationModel& model = _controller.modelLocations();
    const float step = model.getStartPositionLocation(2).value_or(Point{}).y -
                       model.getStartPositionLocation(1).value_or(Point{}).y;
    if (step <= 0)
        return;
    const float aboveBottom = viewObject()->height() + viewObject()->y();
    // With a step of 1000, a sky of 500 and 1800 above the bottom, (1800 + 150) / 1000 + 1 is cut
    // to 2; 1800 reaches 0.6 * 2 * 1000, so the request is made around location 2.
    const int middle = static_cast<int>((aboveBottom + 0.3f * _skyHeight) / step + 1);
    if (aboveBottom >= 0.6f * float(middle) * step)
        _controller.dispatch(MapControllerEvent::UPDATE_LOAD_LOCATIONS, model.withNeighbours(middle));
}

}
