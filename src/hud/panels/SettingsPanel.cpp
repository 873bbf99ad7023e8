/*
 * Opens and closes the panels in the corner and fills them with their buttons. Each way of opening
 * or closing goes through setOpen, which stores the state and applies it to the view if there is
 * one. The panels differ just in what their assignView attaches.
 */
#include "hud/panels/SettingsPanel.h"

#include "hud/panels/SettingsSwitches.h"
#include "platform/display/Stage.h"
#include "services/CurrentMobile.h"

void CornerPanel::setOpen(bool isOpen) {
    _isOpen = isOpen;
    // Without a view the state is still kept, and beginView applies it to the next one.
    if (viewObject())
        viewObject()->setVisible(isOpen);
}

void CornerPanel::opensWith(ZButton& button) {
    button.click([this] { setOpen(!_isOpen); });
    keep(systemManager()->stage()->on(DisplayObject::TOUCH, [this, &button](const Touch& touch) {
        // A touch on the button itself must not close the panel here, because the click that
        // follows would find it closed and open it again.
        if (touch.phase == TouchPhase::BEGAN && _isOpen && !touch.on(*viewObject()) &&
            !touch.on(*button.viewObject()))
            close();
    }));
}

void SettingsPanel::assignView() {
    attach<ToggleMusicButton>("BtnMusic");
    attach<ToggleSoundButton>("BtnSound");
    // Drawings differ: the feedback button has one of two names, and the full screen button may be
    // missing.
    attach<ToggleFeedbackButton>(hasPart("BtnFeedback") ? "BtnFeedback" : "BtnMessage");
    if (hasPart("BtnFullscreen"))
        attach<FullScreenButton>("BtnFullscreen");
    _exit = &attach<ZButton>("BtnExit").click(_onExit);
}

void StartScrceenSettingsPanel::assignView() {
    attach<ToggleMusicButton>("BtnMusic");
    attach<ToggleSoundButton>("BtnSound");
    attach<ToggleFeedbackButton>("BtnMessage");
    attach<ToggleLanguageButton>("BtnLanguage");
    attach<ToggleNotificationButton>("BtnNotify");
}

void GooglePanel::assignView() {
    auto& games = mobile().gameService();
    attach<ZButton>("BtnAchieve").click([&games] { games.showAchievements(); });
    part("BtnQuests").setVisible(false); // nothing would answer it yet
    attach<ZButton>("BtnAskGifts").click([&games] { games.giftsShowInbox(); });
}
