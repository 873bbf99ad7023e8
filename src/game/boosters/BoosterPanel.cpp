#include "game/boosters/BoosterPanel.h"

#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "game/boosters/BoostersController.h"
#include "match3/board/GameFieldModel.h"

using Boosters = BoostersController;

// One button

BoosterView::BoosterView(std::string id) : _id(std::move(id)) {
    disableSound();
    click([this] { use(); });
}

void BoosterView::assignView() {
    auto* boosters = getController<Boosters>();
    keep(boosters->getBoosterByID(_id).on(BoosterModel::CHANGE, [this] { update(); }));
    keep(boosters->on(Boosters::BOOSTER_UPDATE, [this] { update(); }));
    keep(boosters->on(Boosters::BOOSTER_BUTTON_LOCK, [this] { setEnabled(false); }));
    keep(boosters->on(Boosters::BOOSTER_BUTTON_UNLOCK, [this] { update(); }));
    keep(boosters->on(Boosters::BOOSTER_DESTROYED, [this] { showIcon(); }));
    update();
}

void BoosterView::update() {
    auto* boosters = getController<Boosters>();
    const int amount = boosters->getBoosterByID(_id).amount();
    Component::text("BoostersBg.BoosterCounter.tfBosterCount")
        .setText(amount > 0 ? std::to_string(amount) : "+");
    setEnabled(boosters->isBoosterAvailable(_id));
}

// The icon leaves the button for the player's hand.
void BoosterView::use() {
    auto* boosters = getController<Boosters>();
    boosters->startBoosterUse(_id);
    if (!boosters->currentBooster())
        return;
    part("IconBooster").setVisible(false);
    part("IconBooster").setAlpha(0);
    if (_id == BoosterTypes::BOOSTER_MAGIC_BOW)
        audioManager()->playSound(AudioName::ACTIVATE_BOOSTER_1);
    if (_id == BoosterTypes::BOOSTER_MAGIC_MIRROR)
        audioManager()->playSound(AudioName::ACTIVATE_BOOSTER_2);
}

void BoosterView::showIcon() {
    constexpr double SECONDS = 0.3;
    if (part("IconBooster").visible())
        return;
    part("IconBooster").setVisible(true);
    tween(clock(), part("IconBooster").shared_from_this(), SECONDS, Ease::IN_BACK).to(ALPHA, 1);
}

// All of them

void BoosterPanel::assignView() {
    using namespace BoosterTypes;
    for (auto [name, id] : {std::pair{"BtnBoostersBow", BOOSTER_MAGIC_BOW},
                            std::pair{"BtnBoostersMirror", BOOSTER_MAGIC_MIRROR},
                            std::pair{"BtnBoostersLamp", BOOSTER_MAGIC_LAMP}}) {
        _buttons.push_back(makeComponent<BoosterView>(id));
        _buttons.back()->setViewObject(getViewChildByPath(name));
        attach(_buttons.back());
    }
    // While one is used, its bar stands in their place.
    auto* boosters = getController<Boosters>();
    keep(boosters->on(Boosters::ASK_BOOSTER_CONFIRM, [this] { viewObject()->setVisible(false); }));
    for (const auto& end : {Boosters::BOOSTER_CONFIRM, Boosters::BOOSTER_CANCEL})
        keep(boosters->on(end, [this] { viewObject()->setVisible(true); }));
}

void BoosterPanel::unassignView() {
    _boardListeners.clear();
    _buttons.clear();
}

void BoosterPanel::inject(GameFieldModel& board) {
    _boardListeners.clear();
    for (const auto& busy : {BaseGameFieldEvent::MATCHED_COMBINATION, BaseGameFieldEvent::CASCADE_BEGIN})
        _boardListeners.push_back(board.on(busy, [this] { lock(); }));
    for (const auto& rests : {BaseGameFieldEvent::CASCADE_COMPLETE, BaseGameFieldEvent::ENABLE_TOUCHES})
        _boardListeners.push_back(board.on(rests, [this] { unlock(); }));
}

void BoosterPanel::enabledOpenBooster(bool enabled) {
    for (const auto& button : _buttons)
        button->setEnabled(enabled && getController<Boosters>()->isBoosterAvailable(button->id()));
}

std::optional<Point> BoosterPanel::getBoosterButtonPositionByID(const std::string& id) const {
    for (const auto& button : _buttons)
        if (button->id() == id)
            return button->viewObject()->toGlobal(button->viewObject()->ownBounds().center());
    return std::nullopt;
}
