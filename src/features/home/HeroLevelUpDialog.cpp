/*
 * Tells the player of a new hero or a new skill on top of what GoodNewsDialog does. The request is
 * copied to _news when showing begins; the view then gets the hero's animated figure, which cheers
 * once the dialog has fully appeared. When the dialog is done, openNext() may lead on to the
 * skills, reading the copy.
 */
#include "features/home/HeroLevelUpDialog.h"

#include "framework/dialogs/DialogManager.h"
#include "game/figures/CharacterAnimation.h"
#include "heroes/HeroLook.h"
#include "hud/friends/Sharing.h"
#include "platform/text/Text.h"
#include "resource/ConstantsAsset.h"

#include <nlohmann/json.hpp>

HeroLevelUpDialog::HeroLevelUpDialog() {
    setViewClassName("PopupsPack_2.PopupGetNewSkin");
}

HeroLevelUpDialog::~HeroLevelUpDialog() = default;

std::vector<std::string> HeroLevelUpDialog::additionalPackNames() {
    // The last pack depends on the hero in the request, so the list can't be a constant;
    // assignView() builds the figure from it.
    return {ConstantsAsset::COMMON_ELEMENTS_BOX, "HeroSkins", ConstantsAsset::COMMON_ELEMENTS,
            CharacterAnimation::heroAsset(HeroTypes::getName(arguments().heroID))};
}

void HeroLevelUpDialog::assignView() {
    GoodNewsDialog::assignView();
    Container& place = container("ContainerPers");
    _figure = CharacterAnimation::hero(HeroTypes::getName(arguments().heroID), assetManager());
    if (_figure)
        _figure->standIn(place, place.ownBounds());
}

void HeroLevelUpDialog::unassignView() {
    _figure.reset();
}

void HeroLevelUpDialog::onShowComplete() {
    if (_figure)
        _figure->play(CharacterAnimation::Mood::HAPPY);
}

void HeroLevelUpDialog::updateTexts() {
    GoodNewsDialog::updateTexts();
    // Level 1 means the hero has just joined; from level 2 on it is a skill that is new.
    translate("tfNew", arguments().heroLevel > 1 ? "new_skill_text" : "new_hero_text");
    const HeroTypes::Hero* hero = HeroTypes::find(arguments().heroID);
    const int level = arguments().heroLevel;
    // Levels start at 1 because the number becomes part of the text key: level 2 ends in "desc_2".
    // With a bad request the description is emptied and the title is not translated here.
    if (!hero || level < 1) {
        Log::error(LOG, this, "Hero levelUp Dialog error: some params is null", arguments().heroID, level);
        return text("txt").setText("");
    }
    translate("tfTitle", hero->textKey);
    translate("txt", HeroLook::of(hero->id).skillTextKey + ("desc_" + std::to_string(level)));
}

void HeroLevelUpDialog::tellFriends() {
    Sharing::post("hero_levelup", {{"hero", HeroTypes::getName(arguments().heroID)}},
                  "Post was delivered successfully");
}

void HeroLevelUpDialog::baseCloseButton_onClick() {
    Log::user(LOG, this, "--[DLG] baseCloseButton_onClick");
    GoodNewsDialog::baseCloseButton_onClick();
}

void HeroLevelUpDialog::openNext() {
    if (_news.showSkillsDialog)
        dialogManager()->show(HeroSkills{_news.heroID});
}
