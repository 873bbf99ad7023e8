/*
 * Flips the console's visibility on each click from a translucent button whose size depends on the
 * platform.
 */
#include "attic/developer/DebugButton.h"

#include "core/config/Device.h"
#include "developer/console/DebugConsole.h"
#include "platform/display/Stage.h"

static ButtonLook sliderLook(float scale) {
    const Point size = Device::isWindows() ? Point{150, 55} : Point{200, 100};
    return {.width = size.x * scale, .height = size.y * scale};
}

DebugButton::DebugButton(DebugConsole& console, float appScale)
    : LabelButton("", sliderLook(appScale), [&console] { console.setVisible(!console.isVisible()); }),
      _ownTouches(on(TOUCH, [this] { stopTouch(); })) {
    setAlpha(0.6F);
    updatePosition();
}

// Each half is cut to a whole number by itself: a stage 801 wide and a button 150 wide give x =
// 400 - 75 = 325.
void DebugButton::updatePosition() {
    const Stage& stage = *Stage::current();
    setPosition(
        {std::trunc(stage.stageWidth() / 2) - std::trunc(width() / 2), stage.stageHeight() - height()});
}
