/*
 * Follows the first finger put down on the view and reports one gesture for it, either as soon as
 * it has gone far enough or when it is lifted. Other fingers are ignored meanwhile.
 */
#include "features/promo/PromoDialogMobileSwipeController.h"

#include "platform/display/Container.h"
#include "platform/display/Touch.h"

#include <cmath>

PromoDialogMobileSwipeController::PromoDialogMobileSwipeController(DisplayObject& view,
                                                                   std::function<void(int)> report)
    : _view(view),
      _report(std::move(report)),
      _touchListener(view.on(DisplayObject::TOUCH, [this](const Touch& touch) { onTouch(touch); })) {}

void PromoDialogMobileSwipeController::onTouch(const Touch& touch) {
    if (touch.phase == TouchPhase::BEGAN && !_start)
        _start = {touch.id, touch.global.x};
    const bool isEnded = touch.phase == TouchPhase::ENDED;
    if (!_start || _start->finger != touch.id || !(isEnded || touch.phase == TouchPhase::MOVED))
        return;
    const float way = std::trunc(touch.global.x - _start->x);
    // On a view 400 wide a swipe takes 100; a way of 99.8 is cut to 99 and still ends as a tap.
    const bool isSwipe = std::abs(way) >= SWAP_DISTANCE_PERCENT * _view.bounds(_view.root()).width;
    if (!isSwipe && !isEnded)
        return;
    // Forgetting the finger keeps the rest of its movement from reporting again.
    _start.reset();
    if (!touch.cancelled)
        _report(!isSwipe ? TAP : way < 0 ? LEFT : RIGHT);
}
