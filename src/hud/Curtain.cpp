/*
 * Fades a loader picture in over the old screen, lets the next screen begin, and fades out once
 * that screen is shown. Two things must have happened before it hides: its own fade has ended and
 * SHOW_COMPLETE has come, and whichever is last calls hide. Touch is held from the start of the
 * fade until the view is unassigned, the back key only until the new screen is shown.
 */
#include "hud/Curtain.h"

#include "framework/ResizeManager.h"
#include "framework/ScreenManager.h"
#include "platform/Text.h"
#include "platform/Tween.h"

namespace {

constexpr double FADE_TIME = 0.6;

// The whole screen fades, with the game's usual ease.
Slide::Function fade(float alpha, double delay) {
    return [=](const std::shared_ptr<DisplayObject>& view, std::function<void()> onComplete) {
        tween(SystemManager::getInstance()->clock(), view, FADE_TIME, Ease::IN_OUT_BACK)
            .delay(delay)
            .to(ALPHA, alpha)
            .onComplete(std::move(onComplete));
    };
}

}

BetweenScreensMediator::BetweenScreensMediator() {
    setViewClassName("ScreenLoader");
    useAsyncDialogMode = false;
    animateShowByTweenFun = [this](const std::shared_ptr<DisplayObject>& view, std::function<void()> shown) {
        _touchHold = TouchLock::hold("curtain");
        _animCompleted = false;
        // With the delay, the next screen begins 0.3 + 0.6 = 0.9 seconds after the fade is asked
        // for.
        fade(1, 0.3)(view, forView([this, shown = std::move(shown)] {
                         shown(); // the next screen begins
                         // Set only after shown() has returned. If the next screen completes
                         // within that call, screenShown just notes it in _delayedHide, and the
                         // hide follows below.
                         _animCompleted = true;
                         if (std::exchange(_delayedHide, false))
                             hide();
                     }));
    };
    animateHideByTweenFun = fade(0, HIDE_DELAY);
}

void BetweenScreensMediator::assignView() {
    _backHold = getController<BackKey>()->hold("curtain");
    _delayedHide = false;
    translate("tfLoading", "loading_text");
    viewObject()->setAlpha(0);
    keep(screenManager()->on(DialogConstants::SHOW_COMPLETE, [this] { screenShown(); }));
}

void BetweenScreensMediator::unassignView() {
    _touchHold.reset();
    _backHold.reset();
}

void BetweenScreensMediator::screenShown() {
    _backHold.reset();
    if (_animCompleted)
        hide();
    else
        _delayedHide = true;
}

// It covers the screen and a little more, whatever the screen's shape.
void BetweenScreensMediator::centerDialog() {
    constexpr float MARGIN = 0.2f;
    float width = resizeManager()->stageWidth(), height = resizeManager()->stageHeight();
    DisplayObject& picture = part("ScreenLoaderBg");
    auto& view = *viewObject();
    view.setScale(1);
    view.setPosition({0, 0});
    Rect bounds = picture.bounds(&view);
    // An empty picture would make the divisions below divide by zero.
    if (bounds.empty())
        return;
    // The larger ratio covers both sides. A stage of 1000 x 600 and a picture of 500 x 400 give
    // max(2, 1.5) + 0.2 = 2.2, so the picture is drawn at 1100 x 880.
    float scale = std::max(width / bounds.width, height / bounds.height) + MARGIN;
    view.setScale(scale);
    view.setPosition(Point{width / 2, height / 2} - bounds.center() * scale);
}
