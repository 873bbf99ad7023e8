#include "match3/view/FieldEntityView.h"

void FieldEntityView::setAnimatedNow(bool isAnimated) {
    if (std::exchange(_isAnimated, isAnimated) && !isAnimated)
        dispatch(ANIMATION_COMPLETE);
}

void FieldEntityView::dispose() {
    setAnimatedNow(false);
    Container::dispose();
}
