/*
 * Keeps a half transparent quad at the size of the stage, and fades it by the alpha of the
 * container around it.
 */
#include "framework/dialogs/Shade.h"

#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

Shade::Shade() : _quad(std::make_shared<Quad>(1.0f, 1.0f, 0x060e2d)) {
    setName("shade");
    setVisible(false);
    _quad->setAlpha(0.5f);
    add(_quad);
    ResizeManager& screen = *SystemManager::getInstance()->resizeManager();
    const auto fill = [this, &screen] {
        _quad->resize(static_cast<float>(screen.stageWidth()), static_cast<float>(screen.stageHeight()));
    };
    _resizeListener = screen.on(ResizeManager::RESIZE, fill);
    fill();
}

void Shade::fade(bool isShown, double seconds) {
    if (std::exchange(_isShown, isShown) == isShown)
        return;
    Clock& clock = SystemManager::getInstance()->clock();
    // An earlier tween has to go, or its end would change visibility and alpha in the middle of
    // this fade.
    clock.removeWithTarget(this);
    setAlpha(1);
    setVisible(isShown || seconds > 0);
    if (seconds <= 0)
        return;
    // fade(false, 0.25) stays visible while alpha goes from 1 to 0, then is hidden with alpha back
    // at 1.
    setAlpha(isShown ? 0 : 1);
    tween(clock, shared_from_this(), seconds).to(ALPHA, isShown ? 1 : 0).onComplete([this] {
        setVisible(_isShown);
        setAlpha(1);
    });
}

void Shade::vanish(double seconds) {
    _isShown = false;
    Clock& clock = SystemManager::getInstance()->clock();
    clock.removeWithTarget(this);
    setAlpha(0);
    // This tween has no property to move and serves as a timer; alpha stays 0 until the shade is
    // shown again.
    tween(clock, shared_from_this(), seconds).onComplete([this] { setVisible(false); });
}
