#include "framework/dialogs/Screen.h"

#include "framework/audio/AudioManager.h"
#include "framework/dialogs/ScreenManager.h"

Screen::Screen() {
    useAsyncDialogMode = false;
    isHideOnHideComplete = false;
    isShowTweenEnabled = isHideTweenEnabled = false;
}

void Screen::hide(bool force) {
    screenManager()->hide(*this, force);
}

// What is heard in a screen lies in its packs.
void Screen::beginView() {
    Dialog::beginView();
    audioManager()->addAssetManager(assetManager().get());
}

void Screen::endView() {
    audioManager()->removeAssetManager(assetManager().get());
    Dialog::endView();
}
