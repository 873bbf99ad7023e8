/*
 * Fills two dialogs about boosters. The first shows a newly opened booster and hands the remaining
 * news on to the next dialog, one at a time. The second sells one open booster: beginShowing picks
 * it and gives it to the offer, and the view, the texts and the purchase then all work from that
 * offer.
 */
#include "features/boosters/BoosterDialogs.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/Placement.h"
#include "framework/widgets/ZButton.h"
#include "game/boosters/BoostersController.h"
#include "game/tutorial/TutorialController.h"
#include "hud/friends/Sharing.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"

#include <nlohmann/json.hpp>

static BoostersController& boosters() {
    return *SystemManager::getInstance()->getController<BoostersController>();
}

// Discovered

std::string BoosterDiscoveredDialog::boosterName() const {
    // An item whose name is no known booster gives an empty name here, and assignView then leaves
    // the picture out.
    const BoosterTypes::Booster* booster = BoosterTypes::findByKey(arguments().item->name);
    return booster ? languageManager()->get(booster->name) : "";
}

void BoosterDiscoveredDialog::assignView() {
    GoodNewsDialog::assignView();
    if (const BoosterTypes::Booster* booster = BoosterTypes::findByKey(arguments().item->name))
        Placement::fill(container("ContainerImage"), assetManager()->getImage(booster->picture));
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
    // The list gets shorter by one with each dialog, which ends the chain: with A, B and C
    // waiting, the next dialog shows A and is given B and C.
    if (!_news.others.empty())
        dialogManager()->show(BoosterDiscovered{
            _news.others.front(), {_news.others.begin() + 1, _news.others.end()}, _news.level});
}

// For sale

bool BuyBoosterDialog::isModal() const {
    return !getController<TutorialController>()->hasAnyTutorial();
}

// Whoever has just seen one is offered the next one the next time.
void BuyBoosterDialog::beginShowing() {
    const std::vector<std::string> open = boosters().getAvailableBoosterTypes();
    // The list is read anew at each showing and may have become shorter, so the index is checked
    // before use. With three boosters open, the showings take 1, 2, 0, 1 and so on; with one, each
    // takes 0.
    if (_next >= open.size())
        _next = 0;
    const std::string id = open.empty() ? "" : open[_next++];
    _offer.sell([id] { return boosters().itemOf(id); });
}

void BuyBoosterDialog::assignView() {
    part("BtnClose").setVisible(!getController<TutorialController>()->isSkillTutorial());
    auto& button = attach<ZButton>("BtnChargingMoney").click([this] { buy(); });
    const auto showOffer = [this, &button] {
        text("BtnChargingMoney.txt").setText(_offer.priceText());
        button.setEnabled(_offer.isOpen());
    };
    keep(_offer.on(Offer::CHANGE, showOffer));
    showOffer();
    // Without an item there is no id to find a picture by; the button and its price are already
    // set by then.
    if (!_offer.item())
        return;
    const std::string id = std::to_string(_offer.item()->id);
    // An unknown id is only logged; the picture is taken from wordsOf in either case.
    if (!BoosterTypes::find(id))
        Log::warn(LOG, this, "(addSkillBackImage) Set default avatar for booster:", id);
    Placement::fill(container("ContainerGlass"), assetManager()->getImage(BoosterTypes::wordsOf(id).picture));
}

void BuyBoosterDialog::buy() {
    // Any answer, sold or refused, refreshes the boosters and closes the dialog. The second
    // callback given to the offer just logs, so after it the dialog stays open.
    const auto bought = [this](const ServerAnswer& answer) {
        boosters().dispatch(BoostersController::BOOSTER_UPDATE);
        Log::log(LOG, this, "the answer to the purchase:", answer.ok() ? "sold" : "refused");
        if (!answer.ok())
            Log::error(LOG, this, "Response data error", answer.error);
        hide();
    };
    _offer.buy(forShowing(bought), forShowing([this] { Log::log(LOG, this, "buy booster error"); }));
}

void BuyBoosterDialog::updateTexts() {
    if (!_offer.item())
        return;
    const BoosterTypes::Booster& words = BoosterTypes::wordsOf(std::to_string(_offer.item()->id));
    translate("tfTitle", words.name);
    translate("txt", words.hint);
}
