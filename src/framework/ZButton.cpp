/*
 * Collects click callbacks and runs them in the order they were added when a touch ends on the
 * button without being cancelled.
 */
#include "framework/ZButton.h"

ZButton& ZButton::click(std::function<void()> callback) {
    _clicks.push_back(std::move(callback));
    return *this;
}

void ZButton::beginView() {
    keep(viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        if (touch.phase != TouchPhase::ENDED || touch.cancelled)
            return;
        for (auto& click : std::vector(_clicks)) // they may end the button
            click();
    }));
}
