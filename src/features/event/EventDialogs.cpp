/*
 * Fills the three dialogs of the event. Their view names contain the event number that was kept
 * when showing began, and the invitation and the rules also add the phase to their text keys. The
 * reward dialog has the longest path: take locks the button and sends the request, and answered
 * either unlocks it again or closes the dialog, after asking for the next invitation if another
 * phase follows.
 */
#include "features/event/EventDialogs.h"

#include "features/event/EventRewardsBar.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "hud/friends/Sharing.h"
#include "resource/ConstantsAsset.h"
#include "services/BackKey.h"

static EventLocationController& event() {
    return *SystemManager::getInstance()->getController<EventLocationController>();
}

// The invitation

std::string EventDialog::viewClassName() const {
    return "PopupKingRock" + eventId();
}

void EventDialog::assignView() {
    attach<ZButton>("BtnBegin").click([this] {
        // At the event's map already, or after the event has ended, the button merely closes the
        // dialog.
        if (!screenManager()->shows<EventLocation>() && getModel<EventLocationModel>()->isAvailable())
            screenManager()->show(EventLocation{});
        hide();
    });
    // One picture for the first phase, and one for all others.
    const bool isFirst = event().getCurrentPhase() <= 1;
    // An event of a single phase reports phase 0, which counts as the first here. For event 12 the
    // names are ImageKingRock12_1 and ImageKingRock12_2, and the drawing may lack either.
    const std::string picture = "ImageKingRock" + eventId();
    for (const bool first : {true, false})
        if (const std::string name = picture + (first ? "_1" : "_2"); hasPart(name))
            part(name).setVisible(first == isFirst);
    attach(makeComponent<EventRewardsBar>(viewObject(), assetManager()));
}

void EventDialog::updateTexts() {
    translate("tfTitle", ofPhase("challenge_tittle"));
    translate("txt", ofPhase("challenge_descr"));
    translate("BtnBegin.txt", "challenge_button");
}

void EventDialog::hideStart() {
    if (getModel<EventLocationModel>()->isInEventLocation())
        event().goToNextPhase();
}

// The rules

std::string InfoDialog::viewClassName() const {
    return "PopupLocation_" + eventId() + ".PopupCondition";
}

void InfoDialog::assignView() {
    attach(makeComponent<EventRewardsBar>(viewObject(), assetManager()));
}

void InfoDialog::updateTexts() {
    translate("tfTitle", ofPhase("challenge_tittle"));
    translate("txt", ofPhase("challenge_descr_hint"));
}

// The reward

std::string AwardDialog::viewClassName() const {
    return "PopupLocation_" + eventId() + ".PopupPrize";
}

std::vector<std::string> AwardDialog::additionalPackNames() {
    return {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX,
            "AnimEventReward" + eventId()};
}

// While it waited for its turn, its player may have gone.
void AwardDialog::callShowStart() {
    if (getModel<EventLocationModel>()->getRewardsForLevel(arguments().level))
        DialogOfEvent::callShowStart();
    else
        hide(true);
}

void AwardDialog::assignView() {
    _btnTake = &attach<ZButton>("BtnTake").click([this] { take(); });
    // The view can be assigned while an answer is still awaited. The back key's hold shows that,
    // and keeps the reward from being requested twice.
    _btnTake->setEnabled(!_backHold);
    _share = hasPart("CheckTell") ? &attach<CheckBox>("CheckTell.CheckBox") : nullptr;
}

void AwardDialog::unassignView() {
    _prize.reset();
    // An answer may come when the view is gone; answered checks this pointer before it touches the
    // button.
    _btnTake = nullptr;
}

void AwardDialog::updateTexts() {
    translate("tfTitle", "event_award_title");
    translate("BtnTake.txt", "take_btn");
}

// The picture of the prize comes to life.
void AwardDialog::onShowComplete() {
    const std::string name = "AnimEventReward" + eventId();
    DisplayObject& picture = part("ImagePrize");
    picture.setVisible(false);
    _prize = std::make_unique<SimpleAnimationComponentExt>(name);
    _prize->initialize(assetManager(), displayContainer());
    _prize->play(name, "action");
    // The hidden picture still serves as the anchor: its centre, in the container's coordinates,
    // is where the animation goes.
    if (const auto& prize = _prize->displayObject())
        prize->setPosition(picture.bounds(displayContainer().get()).center());
}

void AwardDialog::take() {
    _btnTake->setEnabled(false);
    _spinner = spinnerManager()->show("event reward");
    _backHold = getController<BackKey>()->hold("event reward");
    // The check box is read now and its value travels with the request, so the answer does not
    // depend on the view.
    getModel<EventLocationModel>()->acceptReward(
        arguments().level, forShowing([this, isShared = _share && _share->checked()](
                                          const ServerAnswer& answer) { answered(answer, isShared); }));
}

// After a failure the dialog stays open, so that the player can try again.
void AwardDialog::answered(const ServerAnswer& answer, bool isShared) {
    // Both holds are released before the result is looked at, so a failure does not leave the
    // player behind a spinner.
    _spinner = _backHold = nullptr;
    if (!answer.ok()) {
        if (_btnTake)
            _btnTake->setEnabled(true);
        return dialogManager()->showConnectionErrorDialogServer();
    }
    if (isShared)
        Sharing::post("reward_new_year", Json::object());
    // After the final level's reward this is false, and no invitation follows.
    if (event().isNextPhaseAvailable(arguments().level))
        dialogManager()->show(EventInvitation{});
    hide();
}
