#include "game/tutorial/GameFieldTutorial.h"

#include "core/Log.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/layouts/ResizeManager.h"
#include "game/GameScreen.h"
#include "game/boosters/BoostersController.h"
#include "game/screen/BoardControls.h"
#include "game/tutorial/TutorialController.h"
#include "heroes/HeroesController.h"
#include "hud/panels/CoinsPanel.h"
#include "platform/display/Stage.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/BackKey.h"

// What ends a step that is about a part of the screen.
enum class LessonAnswer { TAP, BOOSTER, DIALOG, TIME, PURCHASE, DESTROY_SKILL, USEFUL_SKILL };

struct GameFieldTutorial::Highlight {
    const char* key;
    const char* path; // of what is pointed at
    LessonAnswer answer;
    std::vector<const char*> companions = {}; // highlighted with it
    const char* booster = "";
};

template <class Controller> static Controller& lessonService() {
    return *SystemManager::getInstance()->getController<Controller>();
}
static SystemManager& lessonSystem() {
    return *SystemManager::getInstance();
}

GameFieldTutorial::GameFieldTutorial(TutorialController& lessons, GameScreen& screen,
                                     std::function<void()> onSecondStep, std::function<void()> onComplete)
    : _lessons(lessons),
      _screen(screen),
      _board(screen.board()->model()),
      _steps(LessonStep::readAll(_board)),
      _onSecondStep(std::move(onSecondStep)),
      _onComplete(std::move(onComplete)),
      _rotationHold(lessonSystem().resizeManager()->rotationLock().hold("lesson")) {
    const auto keepsLocks = [](const LessonStep& step) {
        return step.has("arrow") || step.has("highlightHeroPanelSkill1");
    };
    _unlockStep = std::max(0, static_cast<int>(std::ranges::count_if(_steps, keepsLocks)) - 1);
}

GameFieldTutorial::~GameFieldTutorial() {
    clear();
    _screen.showCoinsInsteadOfSettings(false);
}

int GameFieldTutorial::currentStep() const {
    return _board.currentTutorialStep;
}

bool GameFieldTutorial::isTutorialBySkillType(HeroTypes::SkillKind skill) const {
    return !_steps.empty() &&
           stepBefore().has(skill == HeroTypes::DESTROY_SKILL ? "highlightHeroPanelSkill1"
                                                              : "highlightHeroPanelSkill2");
}

bool GameFieldTutorial::holdsBuyButton() const {
    return !_chargeDialog.expired() && !(_step && _step->has("highlightBuyButton"));
}

// The steps

void GameFieldTutorial::drawTutorial() {
    clear();
    if (std::exchange(_isUnlocking, false))
        allow(true, true);
    _lessons.dispatch(TutorialController::HIDE_TUTORIAL);
    const size_t number = currentStep();
    if (number >= _steps.size()) {
        Log::log(LOG, this, "GameFieldTutorial delete");
        if (_onComplete)
            _onComplete();
        return _lessons.completeTutorial();
    }
    if (number > 0 && _onSecondStep)
        std::exchange(_onSecondStep, nullptr)();
    if (!beginStep(_steps[number]))
        return _lessons.completeTutorial();
    layOut();
    _lessons.trackTutorialStep();
    _lessons.dispatch(TutorialController::SHOW_TUTORIAL);
    ++_board.currentTutorialStep;
    // The button of a skill that is taught fills itself whenever it reads its count.
    if (std::ranges::any_of(HeroTypes::SKILL_KINDS,
                            [this](auto skill) { return isTutorialBySkillType(skill); }))
        lessonService<HeroesController>().updateHeroActiveSkill();
}

void GameFieldTutorial::allow(bool boosters, bool skills) {
    _boostersHold = boosters ? nullptr : _screen.controls().holdBoosters("lesson");
    _skillsHold = skills ? nullptr : _screen.controls().holdSkills("lesson");
}

// False where there is nothing to show.
bool GameFieldTutorial::beginStep(const LessonStep& step) {
    Log::log(LOG, this, "create");
    _step = &step;
    const bool isFree = step.has("match");
    if (currentStep() == 0 || isFree)
        allow(false, false);
    _isUnlocking = currentStep() == _unlockStep;
    if (isFree)
        wait(_board.on(BaseGameFieldEvent::MATCHED_COMBINATION, [this] { endStepAfter(2); }));
    else
        showGems(step);
    showHighlights(step);
    if (_hasGems)
        waitForGems();
    return isFree || !_highlighted.empty();
}

// The step is answered, and stays as it looks for a while. A next step also waits until the board rests.
void GameFieldTutorial::endStepAfter(double seconds) {
    _step = nullptr;
    _answers.clear();
    _arrow = nullptr;
    if (_mask)
        _mask->close();
    lessonSystem().clock().cancel(_pause);
    _pause = lessonSystem().clock().call(seconds, [this] {
        _pause = 0;
        _isDue = true;
        const bool wasLast = currentStep() >= static_cast<int>(_steps.size());
        if (wasLast || lessonService<TQSwapGamePlayController>().swapCommand())
            drawTutorial();
    });
}

void GameFieldTutorial::boardWaits() {
    if (_isDue)
        drawTutorial();
}

void GameFieldTutorial::onResize() {
    if (_step)
        layOut();
}

void GameFieldTutorial::clear() {
    _isDue = _hasGems = false;
    lessonSystem().clock().cancel(std::exchange(_pause, 0));
    _step = nullptr;
    _anchor = {};
    _answers.clear();
    _highlighted.clear();
    _pointed = nullptr;
    _arrow = nullptr;
    _bubble = nullptr;
    if (_mask)
        std::exchange(_mask, nullptr)->removeFromParent(true);
    releaseGems();
}

// The gems

void GameFieldTutorial::showGems(const LessonStep& step) {
    constexpr float DIM = 0.3f;
    const TQGameFieldView& view = *_screen.board()->view();
    for (const CellModel* cell : _board.cells()) {
        const auto gem = cell->gem() ? view.getEntityViewByModel(*cell->gem()) : nullptr;
        if (!gem)
            continue;
        const auto mark = step.markAt({cell->rowAtStart, cell->columnAtStart});
        const bool isClickable = mark == LessonStep::CLICKABLE || mark == LessonStep::CLICKABLE_WITH_HINT;
        _heldGems.push_back(gem);
        gem->disabled = !isClickable;
        gem->setAlpha(mark == LessonStep::NO_MARK ? DIM : 1);
        if (mark == LessonStep::NO_MARK) {
            for (const FeaturePtr& feature : cell->getFeatures())
                if (feature->type() == CellFeatureTypes::GRID_FEATURE_ELEMENT)
                    dimThorns(view.getCellFeatureByModel(*feature), DIM);
            continue;
        }
        _highlighted.push_back(gem);
        _hasGems = true;
        if (mark == LessonStep::CLICKABLE_WITH_HINT || mark == LessonStep::NOT_CLICKABLE_WITH_HINT)
            gem->animate({.repeatCount = 2});
        if (isClickable && stepBefore().isAboutBoosterOrSkill())
            _pointed = gem;
        if (mark == LessonStep::CLICKABLE_WITH_HINT && stepBefore().has("highlightBuyButton"))
            _anchor = "text";
    }
}

void GameFieldTutorial::dimThorns(const std::shared_ptr<DisplayObject>& thorns, float alpha) {
    if (!thorns)
        return;
    thorns->setAlpha(alpha);
    _dimmedThorns.push_back(thorns);
}

void GameFieldTutorial::releaseGems() {
    for (const auto& dimmed : std::exchange(_dimmedThorns, {}))
        if (const auto thorns = dimmed.lock())
            thorns->setAlpha(1);
    for (const auto& held : std::exchange(_heldGems, {}))
        if (const auto gem = held.lock()) {
            gem->disabled = false;
            gem->setAlpha(1);
        }
}

// A lesson names cells by where they were when the level began, and some may have moved since.
Point GameFieldTutorial::stagePlace(CellPosition cellAtStart) const {
    const auto found = std::ranges::find_if(_board.cells(), [cellAtStart](const CellModel* cell) {
        return CellPosition{cell->rowAtStart, cell->columnAtStart} == cellAtStart;
    });
    const CellPosition cell = found == _board.cells().end() ? cellAtStart : (*found)->position();
    const TQGameFieldView& view = *_screen.board()->view();
    return view.cellsGroundLayer().toGlobal(view.getCellCenterPoint(cell));
}

// Gems are matched, or hit by what the player has in hand.
void GameFieldTutorial::waitForGems() {
    wait(_board.on(BaseGameFieldEvent::MATCHED_COMBINATION, [this] { endStepAfter(2); }));
    wait(_board.on(BaseGameFieldEvent::GAME_BOOSTER_USE_COMPLETE, [this] { endStepAfter(3); }));
    wait(_board.on(BaseGameFieldEvent::CELL_SELECTED, [this] {
        if (_arrow)
            _arrow->nextPoint();
    }));
    if (!stepBefore().isAboutBoosterOrSkill())
        return;
    auto& heroes = lessonService<HeroesController>();
    wait(heroes.on(HeroSkillEvent::ACTIVATION_STEP, [this] { drawTutorial(); }));
    wait(heroes.on(HeroSkillEvent::ACTIVATION_COMPLETE, [this] { endStepAfter(0); }));
    // A booster that has found its target is used with a button.
    auto& boosters = lessonService<BoostersController>();
    wait(boosters.on(BoostersController::BOOSTER_TARGET, [this] {
        if (const auto button = partOfScreen("BoostersAction.BtnAccept")) {
            makeArrow();
            _arrow->pointAt(TutorialMask::areaOf(*button));
        }
    }));
    wait(boosters.on(BoostersController::BOOSTER_TARGET_IS_LOST, [this] { showArrow(); }));
    wait(boosters.on(BoostersController::BOOSTER_CONFIRM, [this] { _arrow = nullptr; }));
}

// The parts of the screen

std::shared_ptr<DisplayObject> GameFieldTutorial::partOfScreen(std::string_view path) const {
    return GUIUtil::getChildByPath(path, _screen.viewObject().get());
}

void GameFieldTutorial::showHighlights(const LessonStep& step) {
    using enum LessonAnswer;
    static constexpr const char *HERO = "PersPosition.ContainerPers", *COINS = "PanelCoins.tfCount";
    static const Highlight HIGHLIGHTS[] = {
        {"highlightBooster1", "Boosters.BtnBoostersBow", BOOSTER, {}, BoosterTypes::BOOSTER_MAGIC_BOW},
        {"highlightBooster2", "Boosters.BtnBoostersMirror", BOOSTER, {}, BoosterTypes::BOOSTER_MAGIC_MIRROR},
        {"highlightBooster3", "Boosters.BtnBoostersLamp", BOOSTER, {}, BoosterTypes::BOOSTER_MAGIC_LAMP},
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
    for (const Highlight& highlight : HIGHLIGHTS) {
        if (!step.has(highlight.key) || !canBeUsed(highlight))
            continue;
        if (highlight.answer == TIME)
            _screen.showCoinsInsteadOfSettings(true);
        const auto root = highlight.answer == PURCHASE ? _chargeDialog.lock() : _screen.viewObject();
        const auto thing = GUIUtil::getChildByPath(highlight.path, root.get());
        if (!thing || TutorialMask::areaOf(*thing).empty()) {
            Log::warn(LOG, this, "there is no", highlight.path, "to show");
            continue;
        }
        _highlighted.push_back(_pointed = thing);
        for (const char* path : highlight.companions)
            if (const auto companion = partOfScreen(path))
                _highlighted.push_back(companion);
        if (highlight.answer == DIALOG || highlight.answer == TIME || highlight.answer == PURCHASE)
            _anchor = highlight.key;
        waitFor(highlight);
    }
}

bool GameFieldTutorial::canBeUsed(const Highlight& highlight) const {
    if (highlight.answer == LessonAnswer::PURCHASE)
        return !_chargeDialog.expired();
    auto& boosters = lessonService<BoostersController>();
    return highlight.answer != LessonAnswer::BOOSTER || // a lesson never makes the player buy one
           (boosters.getBoosterByID(highlight.booster).amount() > 0 &&
            boosters.isBoosterAvailable(highlight.booster));
}

void GameFieldTutorial::waitFor(const Highlight& highlight) {
    switch (highlight.answer) {
    case LessonAnswer::TAP:
        // Not every highlighted object is touchable, so the lesson listens on the stage.
        return wait(lessonSystem().stage()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
            const auto isTapped = [&touch](const auto& thing) {
                return !dynamic_cast<GemView*>(thing.get()) &&
                       TutorialMask::areaOf(*thing).contains(touch.global);
            };
            if (touch.phase == TouchPhase::ENDED && !touch.cancelled &&
                std::ranges::any_of(_highlighted, isTapped))
                drawTutorial();
        }));
    case LessonAnswer::BOOSTER:
        allow(true, false);
        return wait(lessonService<BoostersController>().on(BoostersController::ASK_BOOSTER_CONFIRM,
                                                           [this] { drawTutorial(); }));
    case LessonAnswer::DIALOG:
        return waitForChargeDialog();
    case LessonAnswer::TIME:
        return showPresent();
    case LessonAnswer::PURCHASE:
        return waitForPurchase();
    case LessonAnswer::DESTROY_SKILL:
        allow(false, true);
        break;
    case LessonAnswer::USEFUL_SKILL:
        _skillsHold.reset();
        break;
    }
    wait(lessonService<HeroesController>().on(HeroSkillEvent::ACTIVATION_START, [this] { drawTutorial(); }));
}

// A player whose skill is charged already has nothing to learn about buying a charge.
void GameFieldTutorial::waitForChargeDialog() {
    allow(false, true);
    wait(lessonService<HeroesController>().on(HeroSkillEvent::ACTIVATION_START,
                                              [this] { _lessons.completeTutorial(); }));
    wait(lessonSystem().dialogManager()->on(DialogConstants::SHOW_START, [this](const Dialog* dialog) {
        if (dialog->request().type() == TypeKey::of<ChargeHeroSkill>())
            _backHold = lessonService<BackKey>().hold("lesson"); // the way on leads through this dialog
    }));
    wait(lessonSystem().dialogManager()->on(DialogConstants::SHOW_COMPLETE, [this](const Dialog* dialog) {
        if (dialog->request().type() != TypeKey::of<ChargeHeroSkill>())
            return;
        _chargeDialog = dialog->viewObject();
        drawTutorial();
    }));
}

// The counter only pretends that coins are given, since the charge that this lesson buys is free.
void GameFieldTutorial::showPresent() {
    constexpr int PRESENT = 29;
    _screen.coinsPanel().animateCountTo(lessonService<PlayerController>().mePlayerModel().coins() + PRESENT);
    _pause = lessonSystem().clock().call(2, [this] { drawTutorial(); });
}

void GameFieldTutorial::waitForPurchase() {
    _highlighted.push_back(_chargeDialog.lock());
    auto& heroes = lessonService<HeroesController>();
    wait(heroes.on(HeroSkillEvent::UPDATE_COUNT_ACTIVE_SKILL, [this, &heroes] {
        if (heroes.cantUseSkill(HeroTypes::DESTROY_SKILL))
            return;
        _chargeDialog.reset();
        _backHold = nullptr;
        _answers.clear();
        // The present is spent, so the counter returns to the coins that the player really has.
        _screen.coinsPanel().animateCountTo(lessonService<PlayerController>().mePlayerModel().coins());
        heroes.activateSkill(HeroTypes::DESTROY_SKILL);
        drawTutorial();
    }));
    wait(lessonSystem().dialogManager()->on(DialogConstants::DIALOGS_QUEUE_COMPLETE,
                                            [this] { _lessons.completeTutorial(); }));
}

// How it is shown

void GameFieldTutorial::layOut() {
    if (_highlighted.empty())
        return;
    showMask();
    showArrow();
    showBubble(); // it is inserted below the hand
}

// The mask is invisible and only stops touches, because the dim gems show what the lesson is about.
void GameFieldTutorial::showMask() {
    const auto dialog = _chargeDialog.lock();
    Container& layer = *(dialog && dialog->parent() ? dialog : _screen.viewObject())->parent();
    TutorialMask::Objects touchable = _highlighted;
    for (const char* path : {"BoostersAction.BtnAccept", "BoostersAction.BtnCancel"})
        if (const auto button = _hasGems ? partOfScreen(path) : nullptr)
            touchable.push_back(button);
    if (_mask)
        _mask->removeFromParent(true);
    layer.add(_mask = std::make_shared<TutorialMask>(layer, std::move(touchable), 0));
}

const Pack& GameFieldTutorial::pack() const {
    return static_cast<const GUIView&>(*_screen.viewObject()).assetManager();
}

void GameFieldTutorial::makeArrow() {
    const Container& ground = _screen.board()->view()->cellsGroundLayer();
    const float cell = ground.matrixTo(lessonSystem().dialogsLayer()).map({0, 0, BoardArt::CELL, 0}).width;
    _arrow = std::make_unique<HelpArrow>(pack()->getTexture("BgArrowTutorial"), cell * 1.2f);
}

void GameFieldTutorial::showArrow() {
    _arrow = nullptr;
    const std::vector<CellPosition>& cells = _step->arrow;
    if (cells.empty() && !_pointed)
        return;
    makeArrow();
    if (cells.empty()) {
        const Rect area = TutorialMask::areaOf(*_pointed);
        return _anchor == "highlightCoins" ? _arrow->pointUprightAt(area) : _arrow->pointAt(area);
    }
    std::vector<Point> path;
    for (CellPosition cell : cells)
        path.push_back(stagePlace(cell));
    const CellPosition way = cells.size() > 1 ? cells[1] - cells[0] : CellPosition{};
    if (std::abs(way.row) > 1 || std::abs(way.column) > 1)
        _arrow->setPoints(std::move(path));
    else
        _arrow->setPath(std::move(path));
}

void GameFieldTutorial::showBubble() {
    if (_step->text.empty())
        return;
    _bubble = std::make_unique<BubbleText>(pack(), lessonSystem().languageManager()->get(_step->text));
    const DisplayObject* space = lessonSystem().dialogsLayer();
    if (_pointed && !_anchor.empty())
        return _bubble->placeBeside(TutorialMask::areaOf(*_pointed, space), _anchor);
    Rect subject;
    for (const auto& thing : _hasGems || !_pointed ? _highlighted : TutorialMask::Objects{_pointed})
        subject = subject.united(TutorialMask::areaOf(*thing, space));
    std::vector<Rect> others;
    for (const char* path : {"Elements.PanelTimeMoves", "Elements.PanelIngrid", "Elements.ProgressBar",
                             "PersPosition.ContainerPers", "BossPosition.ContainerBoss"})
        if (const auto part = partOfScreen(path))
            others.push_back(TutorialMask::areaOf(*part, space));
    _bubble->placeWhereFree(subject, TutorialMask::areaOf(_screen.board()->view()->entitisLayer(), space),
                            others);
}
