#include "match3/view/FieldEntityView.h"

#include "platform/motion/Tween.h"

void FieldEntityView::setAnimatedNow(bool isAnimated) {
    if (std::exchange(_isAnimated, isAnimated) && !isAnimated)
        dispatch(ANIMATION_COMPLETE);
}

void FieldEntityView::unfold(float from, bool mustBeSeen) {
    static constexpr double TIME = 0.3;
    setScale(from);
    Tween& unfolding = tween(*_clock, shared_from_this(), TIME, Ease::OUT_BACK).to(SCALE, 1);
    if (!mustBeSeen)
        return;
    setAnimatedNow(true);
    unfolding.onComplete([this] { setAnimatedNow(false); });
}

void FieldEntityView::dispose() {
    _listeners.clear();
    setAnimatedNow(false);
    Container::dispose();
}
