/*
 * Joins the hero, the hero's skills, the boss and the boosters to the board that is played. The
 * constructor registers the skill commands, assignView() connects the booster panels and listens
 * to skill events, join() builds what a level needs and leave() takes it down again. Between them
 * lies the stage in BoostersController: join() fills it with pictures and callbacks, and the skill
 * commands are given it when they are made. _isTeaBreak links the skill events with the board
 * events, which both decide whether skill buttons can be touched.
 */
#include "game/Companions.h"

#include "framework/dialogs/DialogManager.h"
#include "game/GameBoard.h"
#include "game/boosters/BoostersController.h"
#include "game/skills/CatSkills.h"
#include "game/skills/GirlSkills.h"
#include "game/skills/PigSkills.h"
#include "match3/board/level/BossLevelModel.h"
#include "player/DialogRequests.h"

using namespace HeroTypes;

// On lower levels the hero and the skill buttons stay hidden, even when a hero is available.
static constexpr int FIRST_LEVEL_WITH_HERO = 3;

template <class Command> static void addSkill(const char* name, const PlayStage& stage) {
    auto& heroes = *SystemManager::getInstance()->getController<HeroesController>();
    // The lambda keeps references to the controller and the stage after this function has
    // returned, so both must live as long as the command is registered.
    heroes.addSkillCommand(name, [&](const HeroDataVO&) { return std::make_shared<Command>(heroes, stage); });
}

Companions::Companions() {
    // A reference, not a copy: join() and leave() assign to this same object, so commands
    // registered once find the stage of whichever board is played.
    const PlayStage& stage = getController<BoostersController>()->stage;
    addSkill<CatDestroySkillCommand>("cat_1", stage);
    addSkill<CatUsefulSkillCommand>("cat_2", stage);
    addSkill<GirlDestroySkillCommand>("redhat_1", stage);
    addSkill<GirlUsefulSkillCommand>("redhat_2", stage);
    addSkill<PigsDestroySkillCommand>("pig_1", stage);
    // Registered apart from the others because its command also takes the cooldown, which is read
    // from the hero at the moment of use.
    getController<HeroesController>()->addSkillCommand("pig_2", [&stage](const HeroDataVO& hero) {
        return std::make_shared<PigsUsefulSkillCommand>(stage, hero.usefulSkill.coolDown);
    });
}

std::vector<std::string> Companions::packNames(const FieldEditorVO* level) {
    std::vector<std::string> names{"AnimBooster", "HeroSkins", "EnemySkins"};
    const std::string& hero = getController<HeroesController>()->getActivatedHero();
    // The cat has pack 1 and the girl pack 2; every other name, also an empty one, leads to pack
    // 3.
    names.push_back("AnimPersAndSkill_" + std::to_string(hero == CAT_NAME ? 1 : hero == GIRL_NAME ? 2 : 3));
    if (level && level->boss)
        names.push_back(CharacterAnimation::bossAsset(level->boss->skin));
    return names;
}

void Companions::assignView() {
    _boosters.setViewObject(getViewChildByPath("Boosters"));
    _boosterBar.setViewObject(getViewChildByPath("BoostersAction"));
    followSkills();
}

void Companions::unassignView() {
    // The board's parts and any booster in use end first, while the booster panels still have
    // their views.
    leave();
    _boosterBar.setViewObject(nullptr);
    _boosters.setViewObject(nullptr);
}

// The board

void Companions::join(GameBoard& board, const Pack& pictures) {
    GameFieldModel& model = board.model();
    auto& heroes = *getController<HeroesController>();
    const bool hasHero =
        model.id() >= FIRST_LEVEL_WITH_HERO && heroes.getAvailabilityHero(heroes.getActivatedHero());
    const bool hasBoss = model.bossLevelModel() != nullptr;
    // Set both ways for every board, because the same drawing serves levels with and without a
    // hero or boss.
    part("PersPosition").setVisible(hasHero);
    part("SpellPers").setVisible(hasHero);
    part("BossPosition").setVisible(hasBoss);
    part("Elements.ProgressBar.CounterBoss").setVisible(hasBoss);
    if (hasHero) {
        _hero = makeComponent<ActivatedHeroLayer>(pictures, model);
        _hero->setViewObject(getViewChildByPath("PersPosition"));
        addSkills(pictures);
        // The launcher is given _skills, so the buttons have to be made before it.
        _sparks = std::make_unique<HeroSkillParticleLauncher>(*board.view(), pictures, _skills);
    }
    if (hasBoss) {
        _boss = makeComponent<BossAnimatedView>(pictures, model);
        _boss->setViewObject(getViewChildByPath("BossPosition.ContainerBoss"));
        _bossCounter = makeComponent<BossSkillCounter>(pictures, *model.bossLevelModel());
        _bossCounter->setViewObject(getViewChildByPath("Elements.ProgressBar.CounterBoss"));
    }
    // The callbacks look up their buttons when they are called, and give no place for a skill
    // button that isn't there. They hold this object, so leave() has to empty the stage again.
    getController<BoostersController>()->stage = {
        .pack = pictures,
        .isOnButtons =
            [this](Point place) {
                // A hidden skill panel still has bounds, so its visibility is checked too;
                // otherwise places on a level without a hero would count as buttons.
                const DisplayObject& skills = part("SpellPers");
                return _boosterBar.isContainPoint(place) ||
                       (skills.visible() && skills.ownBounds().contains(skills.toLocal(place)));
            },
        .boosterButton = [this](const std::string& id) { return _boosters.getBoosterButtonPositionByID(id); },
        .usefulSkillButton = [this] { return middleOf(skillButton(USEFUL_SKILL)); },
        .movesCounter =
            [this] {
                const DisplayObject& counter = part("Elements.PanelTimeMoves.tfMovesCount");
                return std::optional(counter.bounds(counter.root()));
            }};
    followBoard(model);
}

void Companions::leave() {
    // The booster and the skill are called off while the stage still has its pictures and
    // callbacks; only then is it emptied.
    getController<BoostersController>()->cancelUsingBooster();
    getController<HeroesController>()->deactivateSkill();
    getController<BoostersController>()->stage = {};
    _boardListeners.clear();
    _sparks.reset();
    _bossCounter.reset();
    _boss.reset();
    _hero.reset();
    // The list is empty before the first button is disposed of, so anything that asks for skill
    // buttons meanwhile finds none rather than a half-ended one.
    for (const auto& skill : std::exchange(_skills, {}))
        skill->dispose();
    _isTeaBreak = false;
}

void Companions::followBoard(GameFieldModel& board) {
    _boosters.inject(board);
    _boardListeners.push_back(
        board.on(BaseGameFieldEvent::CASCADE_BEGIN, [this] { enabledSkillButton(false); }));
    // Buttons come back when the board rests, except during the tea break: cascades may end in the
    // middle of it, and the buttons must wait for the skill's own end.
    for (const auto& rests : {BaseGameFieldEvent::CASCADE_COMPLETE, BaseGameFieldEvent::ENABLE_TOUCHES})
        _boardListeners.push_back(board.on(rests, [this] { enabledSkillButton(!_isTeaBreak); }));
}

// The skills

void Companions::addSkills(const Pack& pictures) {
    auto& heroes = *getController<HeroesController>();
    for (auto [kind, place] : {std::pair{DESTROY_SKILL, "SpellPers.ItemSpell1"},
                               std::pair{USEFUL_SKILL, "SpellPers.ItemSpell2"}}) {
        part(place).setVisible(heroes.isSkillAvaliable(kind));
        // A skill that isn't available has its place hidden and gets no button, so skillButton()
        // can return null for it.
        if (!heroes.isSkillAvaliable(kind))
            continue;
        _skills.push_back(makeComponent<HeroItemSpell>(pictures, kind));
        _skills.back()->click([this, kind] { useSkill(kind); });
        _skills.back()->setViewObject(getViewChildByPath(place));
    }
}

void Companions::useSkill(SkillKind skill) {
    auto& heroes = *getController<HeroesController>();
    // If a skill was called off, the tap is used up: it neither starts another nor opens the
    // charge dialog.
    if (heroes.cancelCurrentActiveSkill())
        return;
    if (heroes.cantUseSkill(skill))
        dialogManager()->show(ChargeHeroSkill{skill == USEFUL_SKILL});
    else
        heroes.activateSkill(skill);
}

void Companions::followSkills() {
    auto* heroes = getController<HeroesController>();
    keep(heroes->on(HeroSkillEvent::ACTIVATION_START, [this](const HeroSkillUse& use) {
        // Assigned at each start, so another skill also clears a flag left from before.
        _isTeaBreak = use.name == PIG_NAME && use.skill == USEFUL_SKILL;
    }));
    keep(heroes->on(HeroSkillEvent::ACTIVATION_APPLY, [this] { lockBoosterAndSkillPanel(false); }));
    for (const auto& end : {HeroSkillEvent::ACTIVATION_COMPLETE, HeroSkillEvent::ACTIVATION_CANCEL})
        keep(heroes->on(end, [this] {
            // The flag is cleared and both panels open together. After other skills nothing is
            // unlocked here, and the skill buttons wait for the board's rest events.
            if (std::exchange(_isTeaBreak, false))
                lockBoosterAndSkillPanel(true);
        }));
}

std::shared_ptr<HeroItemSpell> Companions::skillButton(SkillKind skill) const {
    const auto found = std::ranges::find(_skills, skill, [](const auto& button) { return button->skill(); });
    return found == _skills.end() ? nullptr : *found;
}

// Gives the middle of the button's own bounds in global coordinates, or nothing when there is no
// button or it has no view.
std::optional<Point> Companions::middleOf(const std::shared_ptr<Component>& button) const {
    if (!button || !button->viewObject())
        return std::nullopt;
    return button->viewObject()->toGlobal(button->viewObject()->ownBounds().center());
}

void Companions::enabledSkillButton(bool enabled) {
    // Changes only whether the views take touches, not the enabled state that enable() sets. Each
    // button needs its view here, which addSkills() assigns right after making it.
    for (const auto& skill : _skills)
        skill->viewObject()->setTouchable(enabled);
}

// Despite the name, true unlocks: it opens the boosters and makes the skill buttons touchable, and
// false shuts both.
void Companions::lockBoosterAndSkillPanel(bool enabled) {
    enabled ? _boosters.unlock() : _boosters.lock();
    enabledSkillButton(enabled);
}

// Sets the two groups apart from each other. On a board without a hero _skills is empty, and only
// the boosters are affected.
void Companions::enable(bool boosters, bool skills) {
    _boosters.enabledOpenBooster(boosters);
    for (const auto& skill : _skills)
        skill->setEnabled(skills);
}
