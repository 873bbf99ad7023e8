#include "features/boosters/BoosterDialogs.h"

#include "framework/layouts/GUIUtil.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "game/boosters/BoostersController.h"
#include "game/tutorial/Tutorial.h"
#include "hud/Sharing.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

static BoostersController& boosters() {
    return *SystemManager::getInstance()->getController<BoostersController>();
}

// Discovered

std::string BoosterDiscoveredDialog::boosterName() const {
    return languageManager()->get(BoosterTypes::wordsOf(std::to_string(arguments().item->id)).name);
}

void BoosterDiscoveredDialog::assignView() {
    GoodNewsDialog::assignView();
    GUIUtil::fill(container("ContainerImage"),
                  assetManager()->getImage("ImagesBooster_" + std::to_string(arguments().item->id)));
}

void BoosterDiscoveredDialog::updateTexts() {
    GoodNewsDialog::updateTexts();
    translate("tfTitle", "new_booster_title");
    text("tfBooster").setText(boosterName());
}

void BoosterDiscoveredDialog::tellFriends() {
    Sharing::post("discover_booster", {{"key", arguments().item->name}, {"booster", boosterName()}});
}

void BoosterDiscoveredDialog::openNext() {
    boosters().announceOpenedBooster();
}

// For sale

bool BuyBoosterDialog::isModal() const {
    return !getController<Tutorial>()->hasAnyTutorial();
}

// Whoever has just seen one is offered the next one the next time.
void BuyBoosterDialog::chooseItem() {
    _item = arguments().item;
    const std::vector<std::string> open = boosters().getAvailableBoosterTypes();
    if (_item || open.empty())
        return;
    if (_next >= open.size())
        _next = 0;
    _item = boosters().itemOf(open[_next++]);
}

void BuyBoosterDialog::assignView() {
    constexpr int LESSON = 3; // no way leads out of it
    part("BtnClose").setVisible(isModal() || getController<GameController>()->currentLevel() != LESSON);
    if (!_item) // the phone may have been turned
        chooseItem();
    auto& buy = attach<ZButton>("BtnChargingMoney");
    buy.setEnabled(_item != nullptr);
    if (!_item)
        return;
    GUIUtil::fill(container("ContainerGlass"),
                  assetManager()->getImage("ImagesBooster_" + std::to_string(_item->id)));
    buy.click([this, &buy] {
        buy.setEnabled(false);
        getController<ShopController>()->buyStuff(
            {.item = _item,
             .done = forView([this, &buy](const ServerAnswer& answer) {
                 buy.setEnabled(true);
                 if (!answer.ok())
                     return Log::error(LOG, "the booster was not sold:", answer.error);
                 boosters().dispatch(BoostersController::BOOSTER_UPDATE);
                 hide();
             }),
             .cancelled = forView([&buy] { buy.setEnabled(true); })});
    });
}

void BuyBoosterDialog::updateTexts() {
    if (!_item)
        return;
    const BoosterTypes::Words& words = BoosterTypes::wordsOf(std::to_string(_item->id));
    translate("tfTitle", words.name);
    translate("txt", words.hint);
    text("BtnChargingMoney.txt").setText(std::to_string(_item->priceNow()));
}
