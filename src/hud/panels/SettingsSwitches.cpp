/*
 * Connects the buttons of the settings to sound, music, notifications, language, full screen and
 * the log for support. The on/off switches keep no state: ToggleButton asks isOn, passes the
 * opposite to setOn and draws the answer. The language and full screen buttons likewise read their
 * state from its manager each time they draw it.
 */
#include "hud/panels/SettingsSwitches.h"

#include "core/config/AppConfig.h"
#include "core/utils/StringUtil.h"
#include "framework/audio/AudioManager.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/machine/Machine.h"
#include "platform/text/Text.h"
#include "services/CurrentMobile.h"
#include "services/Online.h"

void ToggleButton::beginView() {
    ZButton::beginView();
    keep(on(TRIGGERED, [this] {
        setOn(!isOn());
        // The icon is drawn from a fresh isOn, not from the value just asked for, so it shows what
        // was really set.
        refresh();
    }));
    refresh();
}

void ToggleButton::refresh() {
    // The icon marks the off state, so it is hidden while the switch is on.
    part(iconName()).setVisible(!isOn());
}

void ToggleSoundButton::beginView() {
    ToggleButton::beginView();
    // The sound can also be switched elsewhere, and then no press of this button would redraw it.
    keep(audioManager()->on(AudioManager::SOUND_ON_CHANGE, [this] { refresh(); }));
}

bool ToggleSoundButton::isOn() const {
    return audioManager()->isSoundOn();
}

void ToggleSoundButton::setOn(bool isOn) {
    audioManager()->setSoundOn(isOn);
}

void ToggleMusicButton::beginView() {
    ToggleButton::beginView();
    keep(audioManager()->on(AudioManager::MUSIC_ON_CHANGE, [this] { refresh(); }));
}

bool ToggleMusicButton::isOn() const {
    return audioManager()->isMusicOn();
}

void ToggleMusicButton::setOn(bool isOn) {
    audioManager()->setMusicOn(isOn);
}

bool ToggleNotificationButton::isOn() const {
    return mobile().isLocalPushEnabled();
}

void ToggleNotificationButton::setOn(bool isOn) {
    mobile().setIsLocalPushEnabled(isOn);
}

void ToggleLanguageButton::beginView() {
    ZButton::beginView();
    keep(on(TRIGGERED, [this] { nextLanguage(); }));
    showCode();
}

void ToggleLanguageButton::nextLanguage() {
    auto codes = AppConfig::languageCodeArray();
    auto current = std::ranges::find(codes, languageManager()->currentLanguageCode());
    // A current language that isn't in the list has no successor, so the press changes nothing.
    if (current == codes.end())
        return;
    // The iterator is moved on before it is compared, so the other branch already reads the next
    // code. After the last one it starts over: with en, de and fr, fr leads to en.
    languageManager()->setCurrentLanguageCode(++current == codes.end() ? codes.front() : *current);
    showCode();
}

void ToggleLanguageButton::showCode() {
    std::string code = languageManager()->currentLanguageCode();
    // The letter is taken as unsigned because toupper is undefined for negative values, which a
    // plain char may have.
    std::ranges::transform(code, code.begin(), [](unsigned char letter) { return std::toupper(letter); });
    text("txt").setText(code);
}

void FullScreenButton::beginView() {
    ZButton::beginView();
    setEnabled(resizeManager()->isFullScreenAvailable());
    if (Machine::current().phone.facts.system.find("Mac OS") != std::string::npos)
        viewObject()->setVisible(false);
    keep(on(TRIGGERED, [] {
        audioManager()->playSound("click");
        resizeManager()->toggleFullScreen();
    }));
    // The icons follow the manager's event instead of the press, so they also change when full
    // screen is entered or left in another way.
    keep(resizeManager()->on(ResizeManager::FULL_SCREEN_CHANGE, [this] { showState(); }));
    showState();
}

void FullScreenButton::showState() {
    // The two icons replace each other, so a drawing that lacks either is left as it is.
    if (!hasPart("IconFullscreen") || !hasPart("IconFullscreenOff"))
        return;
    part("IconFullscreen").setVisible(!resizeManager()->isFullScreen());
    part("IconFullscreenOff").setVisible(resizeManager()->isFullScreen());
}

void ToggleFeedbackButton::beginView() {
    ZButton::beginView();
    if (hasPart("IconMusic_off")) // drawn as a copy of the music button
        part("IconMusic_off").setVisible(false);
    keep(on(TRIGGERED, [] {
        whenOnline([] {
            if (Log::isLogSent()) // no upload is running
                Log::sendMobileLog();
        });
    }));
}
