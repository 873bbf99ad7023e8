/*
 * Ties one button to each booster and keeps it in step with BoostersController. A press goes
 * through use(), which starts the booster; events from the controller then change count, lock,
 * icon and visibility. An icon hidden during a use comes back through the listener set in
 * inject(), when the board reports that the use is complete. assignView() makes the buttons, so
 * inject() has icons to show only after it.
 */
#include "game/boosters/BoosterPanel.h"

#include "framework/audio/AudioManager.h"
#include "framework/layouts/GUIUtil.h"
#include "game/LevelsModel.h"
#include "game/boosters/BoosterCommands.h"
#include "game/boosters/BoostersController.h"

using Boosters = BoostersController;

// One button

BoosterView::BoosterView(std::string id) : _id(std::move(id)) {
    // use() plays the booster's own sound, and none for a press it refuses.
    disableSound();
    click([this] { use(); });
}

void BoosterView::assignView() {
    auto* boosters = getController<Boosters>();
    keep(boosters->getBoosterByID(_id).on(BoosterModel::CHANGE, [this] { showCount(); }));
    keep(boosters->on(Boosters::BOOSTER_UPDATE, [this] { showCount(); }));
    for (auto [event, isLocked] :
         {std::pair{Boosters::BOOSTER_BUTTON_LOCK, true}, {Boosters::BOOSTER_BUTTON_UNLOCK, false}})
        keep(boosters->on(event, [this, isLocked = isLocked] {
            _isLocked = isLocked;
            updateEnabled();
        }));
    keep(boosters->on(Boosters::BOOSTER_BUTTON_HIDE, [this, boosters] {
        // The event reaches every button, so each checks whether the booster in use is its own.
        if (boosters->currentBooster() && boosters->currentBooster()->id() == _id)
            part("IconBooster").setVisible(false);
    }));
    // The events only tell of changes, so the state at the start is read here.
    showCount();
    updateEnabled();
}

void BoosterView::showCount() {
    const int amount = getController<Boosters>()->getBoosterByID(_id).amount();
    text("BoostersBg.BoosterCounter.tfBosterCount").setText(amount > 0 ? std::to_string(amount) : "+");
}

void BoosterView::setGreyedOut(bool isGreyedOut) {
    _isGreyedOut = isGreyedOut;
    updateEnabled();
}

void BoosterView::updateEnabled() {
    // Three separate reasons to be disabled, and lifting one doesn't undo the others: a button
    // that is greyed out stays so when BOOSTER_BUTTON_UNLOCK comes.
    setEnabled(!_isGreyedOut && !_isLocked && getController<Boosters>()->isBoosterAvailable(_id));
}

void BoosterView::use() {
    auto* boosters = getController<Boosters>();
    const auto& board = getModel<LevelsModel>()->gameSessionFieldModel();
    // The gems on the board change as the level goes on, so the lamp's are counted at the press.
    if (boosters->isLocked() || !board ||
        (_id == BoosterTypes::BOOSTER_MAGIC_LAMP && !MagicLampBoosterCommand::hasEnoughGems(*board)))
        return;
    boosters->startBoosterUse(_id);
    if (const char* sound = BoosterTypes::wordsOf(_id).sound)
        audioManager()->playSound(sound);
}

void BoosterView::appeared() {
    constexpr double SECONDS = 0.3;
    DisplayObject& icon = part("IconBooster");
    // The panel calls this for all its buttons, but only a hidden icon has to fade in.
    if (icon.visible())
        return;
    icon.setVisible(true);
    icon.setAlpha(0);
    tween(clock(), icon.shared_from_this(), SECONDS, Ease::IN_BACK).to(ALPHA, 1);
}

// All of them

void BoosterPanel::assignView() {
    for (const BoosterTypes::Booster& booster : BoosterTypes::BOOSTERS) {
        _buttons.push_back(makeComponent<BoosterView>(std::string(booster.id)));
        attach(_buttons.back()).setViewObject(getViewChildByPath(booster.button));
    }
    // While one is used, its bar stands in their place.
    auto* boosters = getController<Boosters>();
    keep(boosters->on(Boosters::ASK_BOOSTER_CONFIRM, [this] { viewObject()->setVisible(false); }));
    for (const auto& end : {Boosters::BOOSTER_CONFIRM, Boosters::BOOSTER_CANCEL})
        keep(boosters->on(end, [this] { viewObject()->setVisible(true); }));
}

void BoosterPanel::unassignView() {
    // The listener walks _buttons, so it is stopped before they go.
    _useListener.stop();
    _buttons.clear();
}

void BoosterPanel::inject(GameFieldModel& board) {
    const auto showIcons = [this] {
        for (const auto& button : _buttons)
            button->appeared();
    };
    // There is one listener for the panel, so a new board takes the place of the former one.
    _useListener = board.on(BaseGameFieldEvent::GAME_BOOSTER_USE_COMPLETE, showIcons);
    showIcons(); // the level may begin anew while one acts
}

void BoosterPanel::enabledOpenBooster(bool enabled) {
    for (const auto& button : _buttons)
        button->setGreyedOut(!enabled);
}

std::optional<Point> BoosterPanel::getBoosterButtonPositionByID(const std::string& id) const {
    for (const auto& button : _buttons)
        if (button->id() == id && button->viewObject())
            return button->viewObject()->toGlobal(button->viewObject()->ownBounds().center());
    // Reached for an unknown id and for a button without a view; the caller has to choose another
    // place.
    return std::nullopt;
}
