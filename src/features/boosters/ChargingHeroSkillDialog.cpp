/*
 * Shows one skill of the active hero and sells a charge for it. beginShowing sets up the offer and
 * the listeners of the showing, and assignView builds the pictures and the button. A purchase sets
 * _isBuying, which disables the button; after that either a new skill count closes the dialog or
 * the cancelled coin purchase frees the button again.
 */
#include "features/boosters/ChargingHeroSkillDialog.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/Placement.h"
#include "framework/widgets/ZButton.h"
#include "game/tutorial/GameFieldTutorial.h"
#include "game/tutorial/TutorialController.h"
#include "heroes/HeroLook.h"
#include "heroes/SkillsController.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "shop/ShopController.h"

static SkillsController& skills() {
    return *SystemManager::getInstance()->getController<SkillsController>();
}

bool ChargingHeroSkillDialog::isModal() const {
    return !getController<TutorialController>()->hasAnyTutorial();
}

HeroTypes::SkillKind ChargingHeroSkillDialog::skill() const {
    return arguments().isUsefulSkill ? HeroTypes::USEFUL_SKILL : HeroTypes::DESTROY_SKILL;
}

void ChargingHeroSkillDialog::assignView() {
    part("BtnClose").setVisible(!getController<TutorialController>()->isSkillTutorial());

    const int hero = HeroTypes::getId(getController<HeroesController>()->getActivatedHero());
    // Kinds of skills count from one and the array from zero, so kind 2 takes skills[1].
    for (const auto& [place, picture] : {std::pair("ContainerSpellProgressOver", "SpellProgressOver"),
                                         {"ContainerGlass", HeroLook::of(hero).skills[skill() - 1]}})
        Placement::fill(container(place), assetManager()->getImage(picture));
    // The glass is added after the skill's picture so that it lies over it; without the image the
    // skill is shown bare.
    if (const auto glass = assetManager()->getImage("GlassSkils")) {
        Container& place = container("ContainerGlass");
        Placement::fit(*glass, place.ownBounds());
        place.add(glass);
    }

    // The pointer has to be set before the first updateBuyButton below, which uses it unchecked.
    _buyButton = &attach<ZButton>("BtnChargingMoney").click([this] { buy(); });
    for (const auto& event : {TutorialController::SHOW_TUTORIAL, TutorialController::HIDE_TUTORIAL})
        keep(getController<TutorialController>()->on(event, [this] { updateBuyButton(); }));
    keep(_offer.on(Offer::CHANGE, [this] { updateBuyButton(); }));
    updateBuyButton();
}

// A purchase outlasts a turned phone. It can be tried again when the coin shop was closed without coins.
void ChargingHeroSkillDialog::beginShowing() {
    // The flag is reset here and not in assignView, so a view that is built again in the same
    // showing still finds the purchase running.
    _isBuying = false;
    _offer.sell([skill = skill()] { return skills().chargeItem(skill); });
    keepForShowing(skills().on(HeroSkillEvent::UPDATE_COUNT_ACTIVE_SKILL, [this] {
        // The count can also change without a purchase, and then the dialog stays.
        if (_isBuying)
            hide();
    }));
    keepForShowing(getController<ShopController>()->on(ShopController::PURCHASE_FOR_INAPP_CASH_CANCEL,
                                                       [this] { setBuying(false); }));
}

void ChargingHeroSkillDialog::setBuying(bool isBuying) {
    _isBuying = isBuying;
    // The flag may change while there is no view; the new one reads it when assignView calls
    // updateBuyButton.
    if (viewObject())
        updateBuyButton();
}

void ChargingHeroSkillDialog::updateBuyButton() {
    text("BtnChargingMoney.txt").setText(_offer.priceText());
    // The cast gives null when no lesson runs or when it is of another kind, and then only a
    // running purchase disables the button.
    const auto* lesson =
        dynamic_cast<GameFieldTutorial*>(getController<TutorialController>()->getCurrentTutorial());
    _buyButton->setEnabled(!_isBuying && !(lesson && lesson->holdsBuyButton()));
}

void ChargingHeroSkillDialog::buy() {
    if (!_offer.stands())
        return;
    // The flag is set before the request, so a count that changes during the call already closes
    // the dialog.
    setBuying(true);
    skills().activateSkillInCredit(skill(), getController<TutorialController>()->isSkillTutorial());
}

void ChargingHeroSkillDialog::updateTexts() {
    const int hero = HeroTypes::getId(getController<HeroesController>()->getActivatedHero());
    translate("tfTitle", "instant_ability_title");
    translate("txt", HeroLook::of(hero).skillTextKey + ("desc_" + std::to_string(skill())));
}
