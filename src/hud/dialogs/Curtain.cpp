#include "hud/dialogs/Curtain.h"

#include "core/config/Device.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"
#include "platform/text/Text.h"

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
    animateShowByTweenFun = fade(1, 0.3);
    animateHideByTweenFun = fade(0, HIDE_DELAY);
}

void BetweenScreensMediator::beginShowing() {
    keepForShowing(systemManager()->touchLock().hold("curtain"));
    _backHold = getController<BackKey>()->hold("curtain");
    _isScreenShown = false;
    keepForShowing(screenManager()->on(DialogConstants::SHOW_COMPLETE, [this](Dialog* screen) {
        if (screen->hasComeIn()) // the old one, which was turned
            return;
        _backHold.reset();
        _isScreenShown = true;
        hideWhenDone();
    }));
}

void BetweenScreensMediator::endShowing() {
    _backHold.reset();
}

void BetweenScreensMediator::assignView() {
    // The words are fixed, because the curtain may be shown before any texts are loaded.
    text("tfLoading")
        .setText(languageManager()->currentLanguageCode() == "ru" ? "Загрузка..." : "Loading...");
    const auto* back = dynamic_cast<Container*>(&part("ScreenLoaderBg"));
    if (auto* picture =
            dynamic_cast<Image*>(back && back->count() > 0 ? back->at(0).get() : &part("ScreenLoaderBg")))
        picture->setSmooth(false);
    viewObject()->setAlpha(0);
}

// The curtain must be opaque from now on, even where its fade was cut short.
void BetweenScreensMediator::onShowComplete() {
    viewObject()->setAlpha(1);
    clock().call(0, forShowing([this] { hideWhenDone(); }));
}

void BetweenScreensMediator::hideWhenDone() {
    if (_isScreenShown && isShown())
        hide();
}

// It covers the screen and a little more, whatever the screen's shape.
void BetweenScreensMediator::placeParts() {
    constexpr float MARGIN = 0.2f;
    float width = resizeManager()->stageWidth(), height = resizeManager()->stageHeight();
    DisplayObject& picture = part("ScreenLoaderBg");
    auto& view = *viewObject();
    view.setScale(1);
    view.setPosition({0, 0});
    Rect bounds = picture.bounds(&view);
    if (bounds.empty())
        return;
    float scale = std::max(width / bounds.width, height / bounds.height) + MARGIN;
    view.setScale(scale);
    view.setPosition(Point{width / 2, height / 2} - bounds.center() * scale);

    // A long and narrow window shows only a strip of the curtain, so what is pinned to it shrinks.
    const float emblemRoom = 740 * Device::qualityCoeff();
    const float shrink = std::min(1.0f, std::min(width, height) / scale / emblemRoom);
    for (const char* name : {"Emblem", "tfLoading"}) {
        part(name).setScale(shrink);
        part(name).setPosition(bounds.center() + (drawnPlace(name) - bounds.center()) * shrink);
    }
}
