/*
 * Gives a screen its defaults and ties a hold on its pack's sounds to its view, passing that hold
 * on where the view is rebuilt from the same pack.
 */
#include "framework/dialogs/Screen.h"

#include "framework/audio/AudioManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/layouts/ResizeManager.h"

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
    _sounds = audioManager()->holdSounds(assetManager());
    constexpr int BEFORE_THE_REBUILDING = 1; // which loads the pack's other pictures
    keep(resizeManager()->on(
        ResizeManager::QUALITY_TYPE_CHANGE, [this] { _sounds.reset(); }, BEFORE_THE_REBUILDING));
}

void Screen::endView() {
    // Kept in a local, the hold lasts until Dialog::endView() has run, and longer only where the
    // rebuilding takes it too.
    const Hold sounds = std::move(_sounds);
    if (isRebuildingView() && assetManager()->name() == assetPackName())
        keepWhileRebuilding(sounds);
    Dialog::endView();
}

void Screen::playMusic(const std::string& name) {
    if (!hasComeIn() || audioManager()->currentMusicName().empty())
        audioManager()->playMusic(name, true);
}
