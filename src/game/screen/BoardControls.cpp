/*
 * Keeps the boosters and the hero's skills in step with what the board is doing. Events of the
 * board and the boosters choose a state, and `setState` derives from it the holds on rotation and
 * the back key and what can be pressed. The view must be there before `join`, and `leave` must
 * come before another `join`, because the skills and listeners are added to those already held.
 * `_board` is null between levels, and the updates and position queries check for that. Presses on
 * a skill go to the skills controller, whose events come back to redraw the hint and the buttons.
 */
#include "game/screen/BoardControls.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/layouts/ResizeManager.h"
#include "game/boosters/BoostersController.h"
#include "game/tutorial/TutorialController.h"
#include "heroes/HeroLook.h"
#include "heroes/SkillsController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/BackKey.h"

using HeroTypes::DESTROY_SKILL, HeroTypes::USEFUL_SKILL;

void BoardControls::assignView() {
    _boosters->setViewObject(getViewChildByPath("Boosters"));
    _boosterBar->setViewObject(getViewChildByPath("BoostersAction"));
    followSkills();
    // `_skills` is still empty here, so this call hides the hint and shows the boosters.
    showAimedSkill();
    // Whoever logs in or out in the middle of a level may lack its hero.
    keep(getController<PlayerController>()->on(PlayerController::AUTH_COMPLETE, [this] { updateButtons(); }));
    // The back key puts back a booster that is being aimed, and closes the shop while one is paid for.
    auto* boosters = getController<BoostersController>();
    keep(boosters->on(BoostersController::ASK_BOOSTER_CONFIRM, [this] { setState(State::AIMS); }));
    keep(boosters->on(BoostersController::BOOSTER_CONFIRM, [this] { setState(State::PLAYS); }));
    // In portrait the booster's bar lies where the skills are.
    if (!resizeManager()->isPortraitOrientation())
        return;
    // Alpha is used because `join` already decides the visibility by whether there is a hero. The
    // skills come back at BOOSTER_DESTROYED, not at the confirmation.
    keep(boosters->on(BoostersController::ASK_BOOSTER_CONFIRM, [this] { part("SpellPers").setAlpha(0); }));
    keep(boosters->on(BoostersController::BOOSTER_DESTROYED, [this] { part("SpellPers").setAlpha(1); }));
}

void BoardControls::unassignView() {
    // This also drops both holds, so a view that goes in the middle of a cascade leaves neither
    // the rotation nor the back key held.
    leave();
    _boosterBar->setViewObject(nullptr);
    _boosters->setViewObject(nullptr);
}

// The board

void BoardControls::join(TQGameFieldView& field, const Pack& pictures, bool hasHero) {
    GameFieldModel& board = field.board();
    _board = &board;
    _pictures = pictures;
    part("SpellPers").setVisible(hasHero);
    if (hasHero) {
        addSkills();
        // The launcher is given `_skills`, so the buttons must have been added before.
        _sparks = std::make_unique<HeroSkillParticleLauncher>(field, pictures, _skills);
    }
    _boosters->inject(board);
    using namespace BaseGameFieldEvent;
    for (const auto& event : {MATCHED_COMBINATION, CASCADE_BEGIN})
        _boardListeners.push_back(board.on(event, [this] { setState(State::PLAYS); }));
    for (const auto& event : {CASCADE_COMPLETE, ENABLE_TOUCHES, GAME_IS_LOST, GAME_NO_COMBINATIONS})
        _boardListeners.push_back(board.on(event, [this] { setState(State::RESTS); }));
    // Only a resting board moves on to COLLECTS. An item that flies in the middle of a cascade
    // must not replace PLAYS, which keeps the buttons locked.
    board.context().callbacks.add(AnimatorCallbackManager::REQUIREMENT_FLY_START, [this] {
        if (_state == State::RESTS)
            setState(State::COLLECTS);
    });
    // This comes last because `updateButtons` needs the board and the skills that were set above.
    setState(State::RESTS);
}

void BoardControls::leave() {
    getController<BoostersController>()->cancelUsingBooster();
    _boardListeners.clear();
    // `unassignView` calls `leave` even if it was called before, so there may be no board any
    // more.
    if (_board)
        _board->context().callbacks.remove(AnimatorCallbackManager::REQUIREMENT_FLY_START);
    // The launcher was built on the skills, so it goes before they do.
    _sparks.reset();
    _skills.clear();
    // The board becomes null before the state is set, so the `updateButtons` inside `setState`
    // returns at once and doesn't touch a board that is being left.
    _board = nullptr;
    _pictures = {};
    setState(State::RESTS);
}

void BoardControls::setState(State state) {
    _state = state;
    const bool isBackHeld = state == State::COLLECTS || state == State::PLAYS;
    // The holds are worked out anew from each state, and assigning null gives up the earlier one.
    // No event handler has to remember to release anything.
    _rotationHold = isBoardBusy() ? resizeManager()->rotationLock().hold("cascade") : nullptr;
    _backHold = isBackHeld ? getController<BackKey>()->hold("cascade") : nullptr;
    updateButtons();
    // Listeners hear this each time RESTS is set, even if the board was resting already, and also
    // from `join` and `leave`.
    if (state == State::RESTS)
        dispatch(BOARD_RESTS);
}

void BoardControls::updateButtons() {
    // The two locks call this when they change, which may happen between levels.
    if (!_board)
        return;
    // A busy board and a held `_boostersLock` are passed on separately, and both are applied at
    // each call, so the end of one doesn't lift the other.
    isBoardBusy() ? _boosters->lock() : _boosters->unlock();
    _boosters->enabledOpenBooster(!_boostersLock.isHeld());
    part("SpellPers").setTouchable(!isBoardBusy() && _board->freezeStepOrTimeCounter == 0);
    for (const auto& skill : _skills) {
        skill->setEnabled(!_skillsLock.isHeld());
        skill->viewObject()->setVisible(getController<SkillsController>()->isSkillAvaliable(skill->skill()));
    }
}

// The skills

void BoardControls::addSkills() {
    for (auto [kind, place] : {std::pair{DESTROY_SKILL, "SpellPers.ItemSpell1"},
                               std::pair{USEFUL_SKILL, "SpellPers.ItemSpell2"}}) {
        // Only a skill that is available now gets a button. The place of the other is hidden, and
        // `updateButtons` doesn't reach it, since it walks over `_skills`.
        const bool isAvailable = getController<SkillsController>()->isSkillAvaliable(kind);
        part(place).setVisible(isAvailable);
        if (!isAvailable)
            continue;
        _skills.push_back(makeComponent<HeroItemSpell>(_pictures, kind));
        _skills.back()->click([this, kind = kind] { activateSkill(kind); });
        _skills.back()->setViewObject(getViewChildByPath(place));
    }
}

void BoardControls::activateSkill(HeroTypes::SkillKind skill) {
    Log::log(LOG, this,
             skill == USEFUL_SKILL ? "GameScreen.onUsefulButtonClick" : "GameScreen.onDestructButtonClick");
    auto& skills = *getController<SkillsController>();
    // While a skill is active, a press on either button only cancels it. The player has to press
    // again to start the other one.
    if (skills.cancelCurrentActiveSkill())
        return;
    if (!skills.cantUseSkill(skill))
        skills.activateSkill(skill);
    else
        dialogManager()->show(ChargeHeroSkill{skill == USEFUL_SKILL});
}

void BoardControls::followSkills() {
    using namespace HeroSkillEvent;
    auto* skills = getController<SkillsController>();
    for (const auto& event : {ACTIVATION_START, ANIMATION_TRIGGER, ACTIVATION_COMPLETE, ACTIVATION_CANCEL})
        keep(skills->on(event, [this] {
            showAimedSkill();
            updateButtons();
        }));
}

// A sign in the place of the boosters says what the skill waits for.
void BoardControls::showAimedSkill() {
    const auto& skills = *getController<SkillsController>();
    bool isAnyAimed = false;
    for (const auto& button : _skills) {
        const bool isAimed = skills.isAimed(button->skill());
        button->showAimed(isAimed);
        isAnyAimed |= isAimed;
        if (isAimed)
            translate("SkillHint.txt",
                      HeroLook::of(skills.hero()).skillTextKey + ("desc_" + std::to_string(button->skill())));
    }
    part("SkillHint").setVisible(isAnyAimed);
    // Alpha hides the boosters without touching their visibility, and it returns to 1 as soon as
    // no skill is aimed.
    part("Boosters").setAlpha(isAnyAimed ? 0 : 1);
}

// For the commands

bool BoardControls::isLessonRunning() const {
    return getController<TutorialController>()->hasAnyTutorial();
}

std::optional<Point> BoardControls::getBoosterButtonPositionByID(const std::string& id) const {
    return _boosters->getBoosterButtonPositionByID(id);
}

std::optional<Point> BoardControls::usefulButtonPosition() const {
    // Without a joined board there is no answer, even if the view has the button. The centre is
    // taken in the button's own space and then made global.
    const auto button = _board ? getViewChildByPath("SpellPers.ItemSpell2") : nullptr;
    return button ? std::optional(button->toGlobal(button->ownBounds().center())) : std::nullopt;
}

std::optional<Rect> BoardControls::movesCounter() const {
    const auto counter = _board ? getViewChildByPath("Elements.PanelTimeMoves.tfMovesCount") : nullptr;
    return counter ? std::optional(counter->matrixTo(nullptr).map(counter->ownBounds())) : std::nullopt;
}
