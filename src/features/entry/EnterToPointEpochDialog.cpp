/*
 * Lets the player start a boss level without extra power or with one of several strengths, each
 * with its own button and offer. beginShowing must come before assignOwnParts, which expects an
 * offer for each type. A click on a strength either starts the level at once, if it is free, or
 * buys it and starts when the purchase succeeds. While _isBuying is set, allowStart keeps all the
 * start buttons disabled.
 */
#include "features/entry/EnterToPointEpochDialog.h"

#include "framework/widgets/ZButton.h"
#include "game/LevelsModel.h"
#include "hud/panels/MapInterfaces.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "resource/ResourceManager.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

namespace {

// A class of its own, because the game's wooden button stands in for every plain ZButton, and these neither
// click like wood nor sink.
class BossDamageButton : public ZButton {};

}

static std::string nameOfButton(int type) {
    return "BtnStartBoss_" + std::to_string(type);
}

int EnterToPointEpochDialog::skin() const {
    const auto record = getModel<LevelsModel>()->getLevelById(level());
    // An unknown level and a level without a boss both count as skin 0.
    return record && record->boss ? record->boss->skin : 0;
}

bool EnterToPointEpochDialog::isVIP() {
    return getController<PlayerController>()->mePlayerModel().isVIP();
}

void EnterToPointEpochDialog::beginShowing() {
    _isBuying = false;
    // An offer is created at the first showing and kept for later ones, where try_emplace finds it
    // and only what it sells is set again.
    for (int type = 1; type <= StartLevelBossDamageController::DAMAGE_TYPES; ++type)
        _offers.try_emplace(type, *systemManager()).first->second.sell([this, type] {
            return isFree(type) ? nullptr : _damage.itemOf(type);
        });
}

// Power that was bought for a level which then didn't begin is still there.
bool EnterToPointEpochDialog::isFree(int type) const {
    // If type 2 gives 20 and the player owns 20 for this level, type 2 is free; type 1 still costs
    // coins unless they are a VIP.
    return (type == 1 && isVIP()) || _damage.ownedDamage(level()) == _damage.getDamageByType(type);
}

void EnterToPointEpochDialog::assignOwnParts() {
    _btnEmpty = &attach<ZButton>("BtnStartBoss_Empty").click([this] { startLevel(); });
    // The buttons belong to the view. The list must start empty for each new one, because
    // allowStart finds the button of a type at type - 1.
    _btnsPower.clear();
    for (int type = 1; type <= StartLevelBossDamageController::DAMAGE_TYPES; ++type) {
        _btnsPower.push_back(
            &attach<BossDamageButton>(nameOfButton(type)).click([this, type] { buyDamage(type); }));
        keep(_offers.at(type).on(Offer::CHANGE, [this, type] { showPrice(type); }));
        showPrice(type);
    }
    keep(
        getController<PlayerController>()->mePlayerModel().on(MePlayerModel::CHANGE, [this] { showHero(); }));
    showBoss();
}

void EnterToPointEpochDialog::showPrice(int type) {
    const std::string button = nameOfButton(type);
    const bool isFree = this->isFree(type);
    text(button + ".tfCountDamage").setText("+" + std::to_string(_damage.getDamageByType(type)));
    text(button + ".tfCountCoins").setText(_offers.at(type).priceText());
    part(button + ".tfCountCoins").setVisible(!isFree);
    part(button + ".IconCoin").setVisible(!isFree);
    part(button + ".tfNext").setVisible(isFree);
}

// The villain may be a stranger to the land on the map. Each land has two, so the skin tells where he is at
// home.
void EnterToPointEpochDialog::showBoss() {
    // Skins count from 0 and packs from 1: skins 0 and 1 are in pack 1, skins 2 and 3 in pack 2.
    _pictures = resourceManager()->getAssetManagerByPackName(IMapController::bossPack(skin() / 2 + 1));
    _pictures->load(forView([this] {
        Container& box = container("ContainerBoss");
        const Rect room = box.ownBounds();
        const auto boss = _pictures->getImage("ImageBoss" + std::to_string(skin()));
        if (!boss)
            return;
        // The smaller ratio keeps the whole picture inside without distortion: for 400 by 400 in a
        // room of 200 by 300 the ratios are 0.5 and 0.75, and 0.5 is used.
        boss->setScale(std::min(room.width / boss->width(), room.height / boss->height()));
        boss->setPosition(room.center() - Point{boss->width(), boss->height()} * 0.5f);
        box.add(boss);
    }));
}

void EnterToPointEpochDialog::updateOwnTexts() {
    // The text keys count from 1, so skin 0 is called by "boss1".
    translate("tfBossName", "boss" + std::to_string(skin() + 1));
    translate("BtnStartBoss_Empty.txt", "no_power_text");
    for (int type = 1; type <= StartLevelBossDamageController::DAMAGE_TYPES; ++type) {
        translate(nameOfButton(type) + ".tfDamage", "power_text");
        translate(nameOfButton(type) + ".tfNext", "continue_btn");
    }
}

// A VIP never goes without power, and nobody with less than they own.
void EnterToPointEpochDialog::allowStart(bool isAllowed) {
    // Whoever calls this while a purchase runs can't enable the buttons again.
    isAllowed = isAllowed && !_isBuying;
    const int owned = _damage.ownedDamage(level());
    _btnEmpty->setEnabled(isAllowed && !isVIP() && owned == 0);
    // With 20 owned, a type that gives 10 is disabled, while those that give 20 or 30 can be
    // chosen.
    for (int type = 1; type <= StartLevelBossDamageController::DAMAGE_TYPES; ++type)
        _btnsPower[type - 1]->setEnabled(isAllowed && _damage.getDamageByType(type) >= owned);
}

void EnterToPointEpochDialog::buyDamage(int type) {
    if (!_offers.at(type).stands())
        return;
    if (isFree(type)) {
        // A VIP who owns nothing yet is given the power before the level starts; power that is
        // already owned is not added again.
        if (_damage.ownedDamage(level()) == 0)
            _damage.addDamageBuyVip(level());
        return startLevel();
    }
    _isBuying = true;
    allowStart(false);
    // The level is read before the purchase begins, so the request below doesn't need the dialog's
    // arguments any more.
    const Json parameters = {{"id", level()}};
    // The flag is cleared before showHero, so that a refresh of the buttons no longer sees a
    // purchase. If the dialog is already closing, a successful purchase doesn't start the level.
    _damage.purchase(type, level(), forShowing([this](bool success) {
                         _isBuying = false;
                         if (viewObject())
                             showHero();
                         if (success && !isHiding())
                             startLevel();
                     }));
    // Sent without waiting for the outcome of the purchase.
    getController<ServerConnection>()->apiRequest("level/prepare", parameters);
}
