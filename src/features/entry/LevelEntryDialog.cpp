/*
 * Builds the shared part of a level's opening dialog and ties the hero picker to the rest of it. A
 * CHANGE from the picker runs showHero, which refreshes the name, the skill rings and the
 * permission to start for the hero who is activated now. The stars stay hidden until the dialog
 * has finished appearing; then the won ones go to an animation and the skill items are created.
 */
#include "features/entry/LevelEntryDialog.h"

#include "features/entry/HeroSkillsBar.h"
#include "features/entry/HeroesSelector.h"
#include "framework/dialogs/ConnectionError.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "game/LevelTitle.h"
#include "game/LevelsModel.h"
#include "game/top/TopFriendsList.h"
#include "game/tutorial/TutorialController.h"
#include "heroes/HeroesController.h"
#include "hud/motion/DialogTweenHelper.h"
#include "match3/board/level/LevelTypes.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"

static std::string nameOfStar(int star) {
    return "StarsPanel.Star_" + std::to_string(star) + "_popup";
}

void LevelEntryDialog::fillFriends(TopFriendsList& list) {
    list.requestLatestTop(level());
}

void LevelEntryDialog::assignView() {
    // The derived dialog's parts must be there first, because showHero below ends in its
    // allowStart.
    assignOwnParts();
    for (int star = 1; star <= 3; ++star)
        part(nameOfStar(star)).setVisible(false);

    _skills = makeComponent<HeroSkillsBar>(assetManager());
    _heroes = makeComponent<HeroesSelector>(assetManager());
    attach(_skills).setViewObject(viewObject());
    attach(_heroes).setViewObject(getViewChildByPath("ContainerPers"));
    keep(_heroes->on(HeroesSelector::CHANGE, [this] { showHero(); }));
    attach<ZButton>("BtnLeft").click([this] { _heroes->previousHero(); });
    attach<ZButton>("BtnRight").click([this] { _heroes->nextHero(); });
    // Another player has other heroes and stars.
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, [this] { recreateView(); }));
    // The listener hears only changes made after it was added, so the hero who stands there from
    // the beginning needs this call.
    showHero();
    prepareLesson();
}

// A hero who has the skill that the level teaches goes along, and nobody else.
void LevelEntryDialog::prepareLesson() {
    const auto& tutorial = *getController<TutorialController>();
    const auto skill = tutorial.hasTutorialForSkillByLevel(level());
    if (!skill)
        return;
    // The order matters: selecting the hero runs showHero through CHANGE, and a charge set before
    // that would last only until this hero came on stage.
    _heroes->selectLastAvailableHero();
    _skills->setFullSkillProgressForTutorial(*skill);
    for (const char* name : {"BtnLeft", "BtnRight"})
        part(name).setVisible(tutorial.isTutorialReplayEnabled());
}

void LevelEntryDialog::showHero() {
    nameHero();
    _skills->showSkillsForActivatedHero();
    allowStart(_heroes->isHeroEnabled());
}

void LevelEntryDialog::updateTexts() {
    updateOwnTexts();
    text("tfLevel").setText(levelTitle(level()));
    nameHero();
}

// A hero who is still locked tells the level that brings them, as at home.
void LevelEntryDialog::nameHero() {
    text("tfName").setText(_heroes->getHeroName());
    const auto& heroes = *getController<HeroesController>();
    const HeroDataVO* hero = heroes.getHeroByName(heroes.getActivatedHero());
    // The level shown is one more than minLevelUser, so 9 reads as level 10. A hero without data
    // gets the plain skills caption.
    if (hero && !heroes.getAvailabilityHero(heroes.getActivatedHero()))
        translate("tfSpels", "from_level_text", {hero->minLevelUser + 1});
    else
        translate("tfSpels", "skills");
}

void LevelEntryDialog::onShowComplete() {
    const auto progress = getModel<LevelsModel>()->getLevelProgressByLevel(level());
    DialogTweenHelper::Stars stars{.title = part("title_bg").shared_from_this(),
                                   .description = part("tfLevel").shared_from_this(),
                                   .entity = forView([this] { starsShown(); })};
    // No progress counts as 0 stars and adds nothing; with 2 stars, Star_1 and Star_2 are animated
    // and Star_3 stays hidden.
    for (int star = 1; star <= (progress ? progress->stars : 0); ++star)
        stars.stars.push_back(part(nameOfStar(star)).shared_from_this());
    DialogTweenHelper::animateStars(std::move(stars));
    _skills->createSkillItems();
}

void LevelEntryDialog::startLevel() {
    // Taken before hide(), and held by a shared pointer, so that the scores outlive the closing
    // and can still be passed to startGame.
    const std::shared_ptr<const Json> levelTop = friends().levelTop();
    hide();
    GameController& game = *getController<GameController>();
    if (!game.canPay()) // endless lives have just ended
        dialogManager()->show(getModel<LevelsModel>()->entryDialogOf(level()));
    else if (!game.startGame(level(), levelTop)) // the server may have sent one that can't be played
        dialogManager()->show(ConnectionError{});
}
