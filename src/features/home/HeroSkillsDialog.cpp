/*
 * Lets the player leaf through the open heroes and start a level-up. showHero() is the centre: it
 * settles _place, tells the shared controller which hero is meant, and redraws pictures, skills,
 * numbers and texts from that. The controller's events come back as UPDATE_STATS, which refreshes
 * the numbers, or LEVEL_UP_HERO, which closes the dialog. If resources are short, upgrade() hands
 * over to the dialog of missing resources.
 */
#include "features/home/HeroSkillsDialog.h"

#include "features/home/NotEnoughResourcesDialog.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/GUIView.h"
#include "framework/layouts/Placement.h"
#include "framework/widgets/ZButton.h"
#include "game/tutorial/HeroLevelUpTutorial.h"
#include "heroes/HeroLook.h"
#include "heroes/HeroesController.h"
#include "platform/display/Filter.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/text/Text.h"
#include "services/CurrentMobile.h"

static constexpr int HEROES = std::size(HERO_LOOKS), SKILLS = 3;

static bool isOpen(const HeroLook& hero) {
    return SystemManager::getInstance()->getController<HeroesController>()->getAvailabilityHero(
        HeroTypes::getName(hero.id));
}

// Subtracting addresses gives an index only because HeroLook::of() returns a reference into
// HERO_LOOKS itself; a copy would break this.
static int placeOf(int heroID) {
    return static_cast<int>(&HeroLook::of(heroID) - HERO_LOOKS);
}

void HeroSkillsDialog::beginShowing() {
    _place = placeOf(arguments().heroID);
    keepForShowing(_controller.on(HeroSkillsDialogController::LEVEL_UP_HERO, [this] {
        audioManager()->playSound(AudioName::HERO_LEVELUP);
        hide();
    }));
}

void HeroSkillsDialog::assignView() {
    _upgrade = &attach<ZButton>("BtnSkillUp").click([this] { upgrade(); });
    attach<ZButton>("BtnLeft").click([this] { showHero(_place - 1, -1); });
    attach<ZButton>("BtnRight").click([this] { showHero(_place + 1, 1); });
    keep(_controller.on(HeroSkillsDialogController::UPDATE_STATS, [this] { showNumbers(); }));
    // Other heroes may be open after a login, so the search starts again from the hero of the
    // request.
    keep(mobile().on(Mobile::MOBILE_AUTHORIZED, [this] { showHero(placeOf(arguments().heroID), 1); }));
    showPicture("ItemResource_1.ContainerImage", "ImageResource_1");
    showHero(_place, 1);
}

void HeroSkillsDialog::onShowComplete() {
    HeroLevelUpTutorial::arrived(HeroLevelUpTutorial::SKILLS, *this);
}

// The hero

void HeroSkillsDialog::showHero(int place, int direction) {
    // A button that is held was pressed for the last one.
    systemManager()->stage()->giveUpPresses(*viewObject());
    // HEROES is added first because % keeps the sign in C++. With five heroes, -1 becomes 4 and 5
    // becomes 0.
    const auto wrapped = [](int number) { return (number + HEROES) % HEROES; };
    _place = wrapped(place);
    // Steps over heroes who aren't open, in the direction the player was going. The count of tries
    // ends the loop after HEROES - 1 steps even if nobody is open, and then a closed hero is
    // shown.
    for (int tries = 1; tries < HEROES && !isOpen(HERO_LOOKS[_place]); ++tries)
        _place = wrapped(_place + direction);
    const bool isChoice = std::ranges::count_if(HERO_LOOKS, isOpen) > 1;
    part("BtnLeft").setVisible(isChoice);
    part("BtnRight").setVisible(isChoice);
    const HeroLook& look = HERO_LOOKS[_place];
    // Must come before showSkill() and showNumbers(), which ask the controller about its current
    // hero.
    _controller.setHero(look.id);
    Placement::stand(container("ContainerImage"),
                     GUIView::create(assetManager(), look.teacher, {.isScale = false}));
    showPicture("ItemResource_2.ContainerImage", look.resource);
    for (int number = 1; number <= SKILLS; ++number)
        showSkill(number);
    showNumbers();
    updateTexts();
}

void HeroSkillsDialog::showPicture(const std::string& path, const char* picture) {
    Placement::fill(container(path), assetManager()->getImage(picture));
}

void HeroSkillsDialog::showSkill(int number) {
    const std::string name = "ItemSkill" + std::to_string(number);
    showPicture(name + ".ContainerSkill", HERO_LOOKS[_place].skills[number - 1]);
    if (const auto glass = assetManager()->getImage("GlassSkils")) {
        // The glass goes into the same container after the picture, so that it lies on top.
        Placement::fit(*glass, part(name + ".ContainerSkill").ownBounds());
        container(name + ".ContainerSkill").add(glass);
    }
    const bool isLocked = _controller.isSkillLockedForHeroLevel(number);
    auto grey = Filter::colors();
    grey->adjustSaturation(-1);
    // Passing null takes away the grey that an earlier hero may have left on this item.
    part(name).setFilter(isLocked ? grey : nullptr);
    part("LockSkill" + std::to_string(number)).setVisible(isLocked);
}

// The next level

void HeroSkillsDialog::showNumbers() {
    for (const char* name : {"ItemResource_1", "ItemResource_2", "tfNecessary", "BtnSkillUp"})
        part(name).setVisible(!_controller.isAtLastLevel());
    // A level-up may still be under way from before the dialog was opened, so the state comes from
    // the controller and not from the button.
    _upgrade->setEnabled(!_controller.isLevelingUp());
    showNeed("ItemResource_2.tfResourceCount", _controller.heroResource());
    showNeed("ItemResource_1.tfResourceCount", _controller.viralResource());
}

void HeroSkillsDialog::showNeed(const std::string& path, const HeroSkillsDialogController::Need& need) {
    constexpr Color ENOUGH = 0x008F00, TOO_LITTLE = 0xFF0000;
    // With 3 owned and 5 required this reads "3/5" in the colour for too little; having more than
    // enough is shown as it is, such as "7/5".
    text(path).setText(std::to_string(need.owned) + "/" + std::to_string(need.required));
    text(path).setColor(need.missing() == 0 ? ENOUGH : TOO_LITTLE);
}

void HeroSkillsDialog::upgrade() {
    if (_controller.hasEnough()) {
        // Disabled before the call, since levelUpHero() can fail at once and dispatch
        // UPDATE_STATS, which enables the button again. The other way round it would stay
        // disabled.
        _upgrade->setEnabled(false); // until the answer
        return _controller.levelUpHero();
    }
    HeroLevelUpTutorial::finish(false);
    hide();
    // The hero is taken from the controller, as the player may have moved on from the one in the
    // request.
    dialogManager()->show(NotEnoughResources{_controller.heroID()});
}

void HeroSkillsDialog::updateTexts() {
    const HeroLook& look = HERO_LOOKS[_place];
    // Every id in HERO_LOOKS must be known to HeroTypes, because the result is used without a
    // check.
    translate("tfNamePers", HeroTypes::find(look.id)->textKey);
    translate("BtnSkillUp.tfSkillUp", "upgrate_btn");
    translate("tfNecessary", "required");
    for (int number = 1; number <= SKILLS; ++number) {
        const std::string place = "TitleTxtSkill" + std::to_string(number), key = look.skillTextKey;
        translate(place + ".tfSkillTitle", key + "name_" + std::to_string(number));
        translate(place + ".txt", key + "desc_" + std::to_string(number));
    }
}
