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

// What is heard in a screen lies in its packs. It is heard until the view has gone, and on while a turned
// phone builds it anew.
void Screen::beginView() {
    Dialog::beginView();
    const Hold sounds = audioManager()->holdSounds(assetManager());
    keep(sounds);
    keepForShowing(sounds);
}
