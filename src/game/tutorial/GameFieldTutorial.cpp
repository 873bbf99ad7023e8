/*
 * Leads the player through the steps of a level's lesson. `drawTutorial` clears the screen of the
 * old step, checks and shows the next one, and then raises the board's step counter; the listeners
 * set up on the way call it again, at once or through `endStepAfter`. While a step is being drawn
 * `currentStep` is its own number, but afterwards it is that of the following step, and
 * `stepBefore` gives the one on the screen. `completeTutorial` ends this object too, so no member
 * may be touched after it.
 */
#include "game/tutorial/GameFieldTutorial.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/layouts/ResizeManager.h"
#include "game/GameScreen.h"
#include "game/boosters/BoostersController.h"
#include "game/screen/BoardControls.h"
#include "game/tutorial/TutorialController.h"
#include "heroes/SkillsController.h"
#include "match3/mechanics/moves/MoveSearch.h"
#include "platform/display/Stage.h"

// What ends a step that is about a part of the screen.
enum class LessonAnswer { TAP, BOOSTER, DIALOG, TIME, PURCHASE, DESTROY_SKILL, USEFUL_SKILL };

struct GameFieldTutorial::Highlight {
    std::string key;
    std::string path; // of what is pointed at
    LessonAnswer answer;
    std::vector<const char*> companions = {}; // highlighted with it
    // Set only with BOOSTER, where `canBeUsed` looks up how many the player has.
    std::string booster = {};
};

template <class Controller> static Controller& lessonService() {
    return *SystemManager::getInstance()->getController<Controller>();
}
static SystemManager& lessonSystem() {
    return *SystemManager::getInstance();
}

GameFieldTutorial::GameFieldTutorial(TutorialController& lessons, GameScreen& screen)
    : _lessons(lessons),
      _screen(screen),
      _board(screen.board()->model()),
      _steps(LessonStep::readAll(_board)),
      _rotationHold(lessonSystem().resizeManager()->rotationLock().hold("lesson")),
      _purchase(
          screen, [this] { drawTutorial(); }, [&lessons] { lessons.completeTutorial(); }) {
    const auto keepsLocks = [](const LessonStep& step) {
        return step.has("arrow") || step.has("highlightHeroPanelSkill1");
    };
    // The count serves as the number of a step, which holds as long as the steps that keep the
    // locks come first. With three of them, numbered 0 to 2, boosters and skills are given back at
    // step 3; with none, at step 1.
    _unlockStep = std::max(1, static_cast<int>(std::ranges::count_if(_steps, keepsLocks)));
}

GameFieldTutorial::~GameFieldTutorial() {
    clear();
}

int GameFieldTutorial::currentStep() const {
    return _board.currentTutorialStep;
}

bool GameFieldTutorial::holdsBuyButton() const {
    // The button is free only while the step about it waits for its answer, and held again once
    // that is given. `clear` leaves WAITS before it drops the view, so `_view` can be read here.
    return _purchase.dialog() && !(_stage == Stage::WAITS && _view->step().has("highlightBuyButton"));
}

// The order of the steps

void GameFieldTutorial::drawTutorial() {
    clear();
    // Comes before `beginStep`, because a step may take one of the locks again for itself.
    if (currentStep() == _unlockStep)
        allow(true, true);
    _lessons.dispatch(TutorialController::HIDE_TUTORIAL);
    const size_t number = currentStep();
    // The answer to the last step leads here: with four steps the counter stands at 4 after the
    // last was drawn.
    if (number >= _steps.size()) {
        Log::log(LOG, this, "GameFieldTutorial delete");
        return _lessons.completeTutorial();
    }
    const LessonStep& step = _steps[number];
    // A step that can't be shown ends the whole lesson; the ones after it are not tried.
    if (!canFollow(step) || !beginStep(step))
        return _lessons.completeTutorial();
    layOut();
    _lessons.trackTutorialStep();
    _lessons.dispatch(TutorialController::SHOW_TUTORIAL);
    // The calls above still run with this step's own number. From here on `stepBefore` is the step
    // on the screen, which `isTutorialBySkillType` needs in the loop below.
    ++_board.currentTutorialStep;
    // A skill that is taught is charged for the occasion.
    for (const HeroTypes::SkillKind skill : HeroTypes::SKILL_KINDS)
        if (isTutorialBySkillType(skill))
            lessonService<SkillsController>().fill(skill);
}

// Chance may have taken the gems of a second move.
bool GameFieldTutorial::canFollow(const LessonStep& step) const {
    // The first step, an arrow without exactly two cells, and a step after a booster or a skill
    // pass unchecked. For the others, a missing cell or a swap that the search refuses gives
    // false.
    if (currentStep() == 0 || step.arrow.size() != 2 || stepBefore().isAboutBoosterOrSkill())
        return true;
    CellModel* from = _board.fieldUtils().getCellAt(step.arrow[0].row, step.arrow[0].column);
    CellModel* to = _board.fieldUtils().getCellAt(step.arrow[1].row, step.arrow[1].column);
    return from && to && MoveSearch(_board).canSwapCellsWithCombo(*from, to);
}

bool GameFieldTutorial::isTutorialBySkillType(HeroTypes::SkillKind skill) const {
    return stepBefore().has("highlightHeroPanelSkill" + std::to_string(skill));
}

void GameFieldTutorial::allow(bool boosters, bool skills) {
    // A hold lasts until its member is assigned again. `clear` doesn't touch it, so a lock taken
    // in one step goes on through the next ones until another call changes it.
    _boostersHold = boosters ? nullptr : _screen.controls().holdBoosters("lesson");
    _skillsHold = skills ? nullptr : _screen.controls().holdSkills("lesson");
}

// False where there is nothing to show.
bool GameFieldTutorial::beginStep(const LessonStep& step) {
    Log::log(LOG, this, "create");
    _stage = Stage::WAITS;
    _view.emplace(_screen, step);
    const bool isFree = step.has("match");
    // Has to precede `showHighlights`, which may open boosters or skills again for the part it
    // points at.
    if (currentStep() == 0 || isFree)
        allow(false, false);
    if (isFree)
        wait(_board.on(BaseGameFieldEvent::MATCHED_COMBINATION, [this] { endStepAfter(2); }));
    else
        _view->showGems(stepBefore());
    showHighlights(step);
    if (_view->hasGems())
        waitForGems();
    // A free match counts as a step even with an empty view, since its listener will end it. Any
    // other step with nothing in view would leave the player without a hint.
    return isFree || !_view->isEmpty();
}

// The step is answered, and stays as it looks for a while. A next step also waits until the board rests.
void GameFieldTutorial::endStepAfter(double seconds) {
    _stage = Stage::ANSWERED;
    // Without its listeners the step can't be answered a second time during the pause, say by a
    // cascade of further matches.
    _answers.clear();
    _view->close();
    lessonSystem().clock().cancel(_pause);
    _pause = lessonSystem().clock().call(seconds, [this] {
        _pause = 0;
        _stage = Stage::DUE;
        // The counter is already one ahead, so with three steps it is 3 while the last one shows.
        // That one needs no resting board, as drawing after it only completes the lesson. In other
        // cases the stage stays DUE, and `boardWaits` draws the next step later.
        const bool wasLast = currentStep() >= static_cast<int>(_steps.size());
        if (wasLast || lessonService<TQSwapGamePlayController>().isWaiting())
            drawTutorial();
    });
}

void GameFieldTutorial::boardWaits() {
    if (_stage == Stage::DUE)
        drawTutorial();
}

// A dialog finds its new place after the screen.
void GameFieldTutorial::onResize() {
    // The number of this call isn't kept, so `clear` can't cancel it. The guard covers a lesson
    // that ends before the call comes, and the check of the stage a step that was answered
    // meanwhile.
    lessonSystem().clock().call(0, _alive.guard([this] {
        if (_stage == Stage::WAITS)
            layOut();
    }));
}

// While a dialog belongs to the lesson, the mask lies over it.
void GameFieldTutorial::layOut() {
    const auto dialog = _purchase.dialog();
    _view->layOut(dialog && dialog->parent() ? dialog : _screen.viewObject());
}

void GameFieldTutorial::clear() {
    _stage = Stage::ANSWERED;
    // The pending call holds a bare `this`, so it must be gone before the lesson is. Setting the
    // number to 0 keeps a later `clear` from cancelling it twice.
    lessonSystem().clock().cancel(std::exchange(_pause, 0));
    _answers.clear();
    _purchase.stopWaiting();
    _view.reset();
}

// The parts of the screen

std::shared_ptr<DisplayObject> GameFieldTutorial::partOfScreen(std::string_view path) const {
    return GUIUtil::getChildByPath(path, _screen.viewObject().get());
}

void GameFieldTutorial::showHighlights(const LessonStep& step) {
    using enum LessonAnswer;
    static constexpr const char *HERO = "PersPosition.ContainerPers", *COINS = "PanelCoins.tfCount";
    static const Highlight OTHERS[] = {
        {"highlightElement1", "Elements.PanelTimeMoves", TAP},
        {"highlightElement2", "Elements.PanelTimeMoves", TAP},
        {"highlightPanel", "Elements.PanelIngrid", TAP, {"Elements.PanelTimeMoves", "Elements.ProgressBar"}},
        {"highlightBack", "Elements.PanelIngrid", TAP, {"Elements.PanelTimeMoves", "Elements.ProgressBar"}},
        {"highlightForClickHeroPanelSkill1", "SpellPers.ItemSpell1", DIALOG, {HERO}},
        {"highlightCoins", COINS, TIME},
        {"highlightBuyButton", "BtnChargingMoney", PURCHASE, {COINS}},
        {"highlightHeroPanelSkill1", "SpellPers.ItemSpell1", DESTROY_SKILL, {HERO}},
        {"highlightHeroPanelSkill2", "SpellPers.ItemSpell2", USEFUL_SKILL, {HERO}},
        {"highlightBossPanel", "BossPosition.ContainerBoss", TAP},
    };
    // Whatever ends a step asks for its highlight long afterwards.
    static const std::vector<Highlight> HIGHLIGHTS = [] {
        std::vector<Highlight> all;
        for (const BoosterTypes::Booster& booster : BoosterTypes::BOOSTERS) {
            const std::string id(booster.id);
            all.push_back(
                {"highlightBooster" + id, std::string("Boosters.") + booster.button, BOOSTER, {}, id});
        }
        all.insert(all.end(), std::begin(OTHERS), std::end(OTHERS));
        return all;
    }();
    for (const Highlight& highlight : HIGHLIGHTS) {
        // A part that is passed over here or below adds nothing to the view. If the step has
        // nothing else to show, `beginStep` returns false and the lesson ends.
        if (!step.has(highlight.key) || !canBeUsed(highlight))
            continue;
        // The coins are shown before the lookup, since a part without an area is skipped.
        if (highlight.answer == TIME)
            _purchase.showCoins();
        // `canBeUsed` has turned down a purchase without a dialog, so the root is not null in that
        // case.
        const auto root = highlight.answer == PURCHASE ? _purchase.dialog() : _screen.viewObject();
        const auto thing = GUIUtil::getChildByPath(highlight.path, root.get());
        if (!thing || TutorialMask::areaOf(*thing).empty()) {
            Log::warn(LOG, this, "there is no", highlight.path, "to show");
            continue;
        }
        _view->pointAt(thing);
        for (const char* path : highlight.companions)
            if (const auto companion = partOfScreen(path))
                _view->add(companion);
        waitFor(highlight);
    }
}

bool GameFieldTutorial::canBeUsed(const Highlight& highlight) const {
    if (highlight.answer == LessonAnswer::PURCHASE)
        return _purchase.dialog() != nullptr;
    auto& boosters = lessonService<BoostersController>();
    return highlight.answer != LessonAnswer::BOOSTER || // a lesson never makes the player buy one
           (boosters.getBoosterByID(highlight.booster).amount() > 0 &&
            boosters.isBoosterAvailable(highlight.booster));
}

// What ends a step

void GameFieldTutorial::waitFor(const Highlight& highlight) {
    // The two skill answers break out of the switch to share the listener below it; the others
    // return.
    switch (highlight.answer) {
    case LessonAnswer::TAP:
        // Not every highlighted object is touchable, so the lesson listens on the stage.
        return wait(lessonSystem().stage()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
            if (touch.phase == TouchPhase::ENDED && !touch.cancelled && _view->isTapped(touch.global))
                drawTutorial();
        }));
    case LessonAnswer::BOOSTER:
        allow(true, false);
        return wait(lessonService<BoostersController>().on(BoostersController::ASK_BOOSTER_CONFIRM,
                                                           [this] { drawTutorial(); }));
    case LessonAnswer::DIALOG:
        allow(false, true);
        // This handler only hides the hints. Going on to the next step is left to the callbacks
        // that `_purchase` was given in the constructor.
        return _purchase.waitForDialog([this] { _view->hideHints(); });
    case LessonAnswer::TIME:
        _purchase.showPresent();
        // Nothing is asked of the player here, and unlike `endStepAfter` this doesn't wait for the
        // board to rest. The number goes into `_pause` so that `clear` can cancel the call.
        _pause = lessonSystem().clock().call(2, [this] { drawTutorial(); });
        return;
    case LessonAnswer::PURCHASE:
        _view->letTouch(_purchase.dialog());
        return _purchase.waitForPurchase();
    case LessonAnswer::DESTROY_SKILL:
        allow(false, true);
        break;
    case LessonAnswer::USEFUL_SKILL:
        // Opens the skills and leaves the hold on boosters as it was, whereas DESTROY_SKILL takes
        // that hold anew.
        _skillsHold.reset();
        break;
    }
    wait(lessonService<SkillsController>().on(HeroSkillEvent::ACTIVATION_START, [this] { drawTutorial(); }));
}

// Gems are matched, or hit by what the player has in hand.
void GameFieldTutorial::waitForGems() {
    wait(_board.on(BaseGameFieldEvent::MATCHED_COMBINATION, [this] { endStepAfter(2); }));
    wait(_board.on(BaseGameFieldEvent::GAME_BOOSTER_USE_COMPLETE, [this] { endStepAfter(3); }));
    wait(_board.on(BaseGameFieldEvent::CELL_SELECTED, [this] { _view->nextPoint(); }));
    // The counter isn't raised yet, so this is the step shown before the one being drawn. If it
    // was about a booster or a skill, the gems are targets for it, and its own events can end the
    // step as well.
    if (!stepBefore().isAboutBoosterOrSkill())
        return;
    auto& skills = lessonService<SkillsController>();
    wait(skills.on(HeroSkillEvent::ACTIVATION_STEP, [this] { drawTutorial(); }));
    // Even with no seconds to wait this goes through `endStepAfter`, so that the next step comes
    // only when the board rests. A mere step of the activation above draws at once.
    wait(skills.on(HeroSkillEvent::ACTIVATION_COMPLETE, [this] { endStepAfter(0); }));
    // A booster that has found its target is used with a button.
    auto& boosters = lessonService<BoostersController>();
    // The arrow goes to the button once there is a target, comes back to the gems if the target is
    // lost, and disappears when the use is confirmed.
    wait(boosters.on(BoostersController::BOOSTER_TARGET, [this] {
        if (const auto button = partOfScreen("BoostersAction.BtnAccept"))
            _view->moveArrowTo(*button);
    }));
    wait(boosters.on(BoostersController::BOOSTER_TARGET_IS_LOST, [this] { _view->showArrow(); }));
    wait(boosters.on(BoostersController::BOOSTER_CONFIRM, [this] { _view->hideArrow(); }));
}
