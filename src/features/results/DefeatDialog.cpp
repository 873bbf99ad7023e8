/*
 * Shows a lost level and leads on to a new attempt or out of the game. The buttons only note the
 * choice and hide the dialog; what follows is decided in onHideComplete(), from the replay flag,
 * which is reset at each showing.
 */
#include "features/results/DefeatDialog.h"

#include "features/results/Replay.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "game/LevelTitle.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "services/CurrentMobile.h"
#include "services/MobileController.h"

DefeatDialog::DefeatDialog() {
    constexpr const char* VIEW = "PopupsPack_1.PopupLevelLose";
    setViewClassNames(VIEW, VIEW, "PopupPrefailLoseVictoryRate.PopupLevelLose");
}

void DefeatDialog::assignView() {
    attach<ZButton>("BtnReplay").click([this] {
        // Must be set before hiding, since it is read when the dialog has gone.
        _isReplay = true;
        hide();
    });
    // Whoever logs in as somebody who has not come this far can't go on here.
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, [this] {
        // After losing level 12, a login as a player at level 5 closes the dialog, and without the
        // replay flag that leaves the level. A player at level 12 or above can stay.
        if (mobile().isInSocialNetwork() &&
            getController<PlayerController>()->mePlayerModel().level() < level())
            hide();
    }));
    if (!arguments().isBoss)
        audioManager()->playSound(AudioName::LOSE);
}

void DefeatDialog::updateTexts() {
    translate("tfTitle", "lose_lvl_title");
    translate("tfDescr", "ask_friend");
    // If no combination was left, that reason takes the place of the level's title.
    text("tfLevel").setText(arguments().isOverCombination ? languageManager()->get("no_comb_text")
                                                          : levelTitle(level()));
}

void DefeatDialog::baseCloseButton_onClick() {
    if (!arguments().isBoss)
        Log::log(LOG, this, "showPayPromoDialog");
    hide();
}

void DefeatDialog::onHideComplete() {
    if (_isReplay)
        replayLevel(level());
    else
        getController<GameController>()->exitGame(true);
}
