#include "game/tutorial/GameFieldTutorial.h"

#include "core/Log.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/GUIUtil.h"
#include "game/Companions.h"
#include "game/GameScreen.h"
#include "game/boosters/BoostersController.h"
#include "game/tutorial/Tutorial.h"
#include "heroes/HeroesController.h"
#include "hud/CoinsPanel.h"
#include "platform/display/Stage.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"

// What ends a step that is about a part of the screen.
enum class Answer { TAP, BOOSTER, DIALOG, TIME, PURCHASE, SKILL };

struct GameFieldTutorial::Part {
    const char* key;
    const char* path;
    Answer answer;
    const char* booster = "";
};

static SystemManager& system() {
    return *SystemManager::getInstance();
}
static HeroesController& heroes() {
    return *system().getController<HeroesController>();
}

GameFieldTutorial::GameFieldTutorial(Tutorial& lessons, GameScreen& screen)
    : _lessons(lessons),
      _screen(screen),
      _board(screen.board()->model()),
      _steps(LessonStep::readAll(_board)) {
    const auto keepsLocks = [](const LessonStep& step) {
        return step.has("arrow") || step.has("highlightHeroPanelSkill1");
    };
    _unlockStep = std::max(0, static_cast<int>(std::ranges::count_if(_steps, keepsLocks)) - 1);
}

GameFieldTutorial::~GameFieldTutorial() {
    clear();
    _screen.companions().enable(true, true);
    if (_coins) {
        setVisible("PanelCoins", false);
        setVisible("SettingsButtonsGame", true);
    }
}

int GameFieldTutorial::currentStep() const {
    return _board.currentTutorialStep;
}

bool GameFieldTutorial::isTutorialBySkillType(HeroTypes::SkillKind skill) const {
    return !_steps.empty() &&
           stepBefore().has(skill == HeroTypes::DESTROY_SKILL ? "highlightHeroPanelSkill1"
                                                              : "highlightHeroPanelSkill2");
}

// The steps

void GameFieldTutorial::drawTutorial() {
    clear();
    _lessons.dispatch(Tutorial::HIDE_TUTORIAL);
    if (std::exchange(_isUnlocking, false))
        _screen.companions().enable(true, true);
    const size_t step = currentStep();
    if (step >= _steps.size() || !showStep(_steps[step]))
        return _lessons.completeTutorial();
    _isShown = true;
    if (currentStep() == _toldSteps) { // a step may be drawn anew
        _lessons.trackTutorialStep();
        ++_toldSteps;
    }
    ++_board.currentTutorialStep;
    _lessons.dispatch(Tutorial::SHOW_TUTORIAL);
}

// The next step comes after a while, and not before the board rests.
void GameFieldTutorial::later(double seconds) {
    const std::shared_ptr<TutorialMask> mask = std::exchange(_mask, nullptr);
    clear();
    if ((_mask = mask))
        _mask->close();
    _pause = system().clock().call(seconds, [this] {
        _pause = 0;
        _isDue = true;
        if (system().getController<TQSwapGamePlayController>()->swapCommand())
            drawTutorial();
    });
}

void GameFieldTutorial::boardWaits() {
    if (_isDue)
        drawTutorial();
}

void GameFieldTutorial::onResize() {
    if (!_isShown)
        return;
    --_board.currentTutorialStep;
    drawTutorial();
}

// What the player had in hand is gone, so it is taken up once more.
void GameFieldTutorial::leaveView() {
    if (_isShown) {
        --_board.currentTutorialStep;
        if (_hasGems && currentStep() > 0 && stepBefore().isAboutHelp())
            --_board.currentTutorialStep;
    }
    clear();
    _isDue = true;
}

void GameFieldTutorial::clear() {
    _isShown = _isDue = _hasGems = false;
    system().clock().cancel(std::exchange(_pause, 0));
    _answers.clear();
    _things.clear();
    _pointed = nullptr;
    _arrow = nullptr;
    _bubble = nullptr;
    if (_mask)
        std::exchange(_mask, nullptr)->removeFromParent(true);
    releaseGems();
}

// False where there is nothing to show.
bool GameFieldTutorial::showStep(const LessonStep& step) {
    if (currentStep() == 0)
        _screen.companions().enable(false, false);
    _isUnlocking = currentStep() == _unlockStep;
    const bool isFree = step.has("match");
    if (isFree) {
        _screen.companions().enable(false, false);
        wait(_board.on(BaseGameFieldEvent::MATCHED_COMBINATION, [this] { later(2); }));
    } else {
        showGems(step);
    }
    showParts(step);
    if (_things.empty())
        return isFree;
    if (_hasGems)
        waitForGems(step);
    showMask();
    showArrow(step);
    showBubble(step);
    return true;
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
        gem->disabled = !isClickable;
        gem->setAlpha(mark == LessonStep::NO_MARK && !step.field.empty() ? DIM : 1);
        if (mark == LessonStep::NO_MARK)
            continue;
        _things.push_back(gem);
        _hasGems = true;
        if (mark == LessonStep::CLICKABLE_WITH_HINT || mark == LessonStep::NOT_CLICKABLE_WITH_HINT)
            gem->animate({.repeatCount = 2});
        if (isClickable && stepBefore().isAboutHelp())
            _pointed = gem;
    }
}

void GameFieldTutorial::releaseGems() {
    const TQGameFieldView* view = _screen.board() ? _screen.board()->view() : nullptr;
    for (const CellModel* cell : _board.cells())
        if (const auto gem = view && cell->gem() ? view->getEntityViewByModel(*cell->gem()) : nullptr) {
            gem->disabled = false;
            gem->setAlpha(1);
        }
}

// A cell may have moved since the level began.
Point GameFieldTutorial::stagePlace(CellPosition cellAtStart) const {
    const auto found = std::ranges::find_if(_board.cells(), [cellAtStart](const CellModel* cell) {
        return CellPosition{cell->rowAtStart, cell->columnAtStart} == cellAtStart;
    });
    const CellPosition cell = found == _board.cells().end() ? cellAtStart : (*found)->position();
    const TQGameFieldView& view = *_screen.board()->view();
    return view.cellsGroundLayer().toGlobal(view.getCellCenterPoint(cell));
}

float GameFieldTutorial::cellSize() const {
    const Container& ground = _screen.board()->view()->cellsGroundLayer();
    return ground.matrixTo(nullptr).map({0, 0, BoardArt::CELL, BoardArt::CELL}).width;
}

// Gems are matched, or hit by what the player has in hand.
void GameFieldTutorial::waitForGems(const LessonStep& step) {
    wait(_board.on(BaseGameFieldEvent::MATCHED_COMBINATION, [this] { later(2); }));
    wait(_board.on(BaseGameFieldEvent::GAME_BOOSTER_USE_COMPLETE, [this] { later(3); }));
    wait(_board.on(BaseGameFieldEvent::CELL_SELECTED, [this] {
        if (_arrow)
            _arrow->nextPoint();
    }));
    if (!stepBefore().isAboutHelp())
        return;
    wait(heroes().on(HeroSkillEvent::ACTIVATION_STEP, [this] { drawTutorial(); }));
    wait(heroes().on(HeroSkillEvent::ACTIVATION_COMPLETE, [this] { later(0); }));
    // A booster that has found its target is used with a button.
    auto& boosters = *system().getController<BoostersController>();
    wait(boosters.on(BoostersController::BOOSTER_TARGET, [this] {
        if (const auto button = visiblePart("BoostersAction.BtnAccept"))
            pointAt(*button);
    }));
    wait(boosters.on(BoostersController::BOOSTER_TARGET_IS_LOST, [this, &step] { showArrow(step); }));
    wait(boosters.on(BoostersController::BOOSTER_CONFIRM, [this] { _arrow = nullptr; }));
}

// The parts of the screen

std::shared_ptr<DisplayObject> GameFieldTutorial::partOfScreen(std::string_view path) const {
    return GUIUtil::getChildByPath(path, _screen.viewObject().get());
}

std::shared_ptr<DisplayObject> GameFieldTutorial::visiblePart(std::string_view path) const {
    const auto part = partOfScreen(path);
    for (const DisplayObject* seen = part.get(); seen && seen != _screen.viewObject().get();
         seen = seen->parent())
        if (!seen->visible())
            return nullptr;
    return part;
}

void GameFieldTutorial::setVisible(std::string_view path, bool isVisible) {
    if (const auto part = partOfScreen(path))
        part->setVisible(isVisible);
}

void GameFieldTutorial::showParts(const LessonStep& step) {
    static constexpr Part PARTS[] = {
        {"highlightBooster1", "Boosters.BtnBoostersBow", Answer::BOOSTER, BoosterTypes::BOOSTER_MAGIC_BOW},
        {"highlightBooster2", "Boosters.BtnBoostersMirror", Answer::BOOSTER,
         BoosterTypes::BOOSTER_MAGIC_MIRROR},
        {"highlightBooster3", "Boosters.BtnBoostersLamp", Answer::BOOSTER, BoosterTypes::BOOSTER_MAGIC_LAMP},
        {"highlightElement1", "Elements.PanelTimeMoves", Answer::TAP},
        {"highlightElement2", "Elements.PanelTimeMoves", Answer::TAP},
        {"highlightPanel", "Elements.PanelIngrid", Answer::TAP},
        {"highlightBack", "Elements.PanelIngrid", Answer::TAP},
        {"highlightForClickHeroPanelSkill1", "SpellPers.ItemSpell1", Answer::DIALOG},
        {"highlightCoins", "PanelCoins", Answer::TIME},
        {"highlightBuyButton", "BtnChargingMoney", Answer::PURCHASE},
        {"highlightHeroPanelSkill1", "SpellPers.ItemSpell1", Answer::SKILL},
        {"highlightHeroPanelSkill2", "SpellPers.ItemSpell2", Answer::SKILL},
        {"highlightBossPanel", "BossPosition.ContainerBoss", Answer::TAP},
    };
    for (const Part& part : PARTS) {
        if (!step.has(part.key) || !prepare(part))
            continue;
        const auto thing = part.answer == Answer::PURCHASE
                               ? GUIUtil::getChildByPath(part.path, _dialog->viewObject().get())
                               : visiblePart(part.path);
        if (!thing) {
            Log::warn(LOG, "there is no", part.path, "to show");
            continue;
        }
        _things.push_back(_pointed = thing);
        waitFor(part);
    }
}

// False where the player can't use it.
bool GameFieldTutorial::prepare(const Part& part) {
    const auto skill = part.path == std::string_view("SpellPers.ItemSpell2") ? HeroTypes::USEFUL_SKILL
                                                                             : HeroTypes::DESTROY_SKILL;
    switch (part.answer) {
    case Answer::TAP:
        return true;
    case Answer::BOOSTER: {
        _screen.companions().enable(true, false);
        auto& boosters = *system().getController<BoostersController>();
        const bool isOwned = boosters.getBoosterByID(part.booster).amount() > 0; // a lesson costs nothing
        return isOwned && boosters.isBoosterAvailable(part.booster);
    }
    case Answer::DIALOG:
        _screen.companions().enable(false, true);
        return heroes().isSkillAvaliable(skill) && system().dialogManager()->isBound<ChargeHeroSkill>();
    case Answer::TIME: {
        constexpr int PRESENT = 29;
        _coins = makeComponent<CoinsPanel>();
        _coins->setViewObject(partOfScreen(part.path));
        _coins->animateCountTo(system().getController<PlayerController>()->mePlayerModel().coins() + PRESENT);
        setVisible("PanelCoins", true);
        setVisible("SettingsButtonsGame", false);
        return true;
    }
    case Answer::PURCHASE:
        return _dialog != nullptr;
    case Answer::SKILL:
        _screen.companions().enable(false, true);
        if (const HeroSkillVO* data = heroes().currentHeroActoveSkillsData(skill)) {
            heroes().setCurrentHeroActiveSkillsCount(skill, data->count);
            heroes().updateHeroActiveSkill();
        }
        return heroes().isSkillAvaliable(skill);
    }
    return false;
}

void GameFieldTutorial::waitFor(const Part& part) {
    switch (part.answer) {
    case Answer::TAP:
        // A villain, for one, has no ear for touches.
        wait(system().stage()->on(DisplayObject::TOUCH, [this, thing = _pointed](const Touch& touch) {
            if (touch.phase == TouchPhase::ENDED &&
                TutorialMask::areaOf(*thing, nullptr).contains(touch.global))
                drawTutorial();
        }));
        break;
    case Answer::BOOSTER:
        wait(system().getController<BoostersController>()->on(BoostersController::ASK_BOOSTER_CONFIRM,
                                                              [this] { drawTutorial(); }));
        break;
    case Answer::DIALOG:
        wait(system().dialogManager()->on(DialogConstants::SHOW_COMPLETE, [this](Dialog* dialog) {
            if (dialog->request().type() != TypeKey::of<ChargeHeroSkill>())
                return;
            _dialog = dialog;
            if (auto* backKey = system().getController<BackKey>())
                _backHold = backKey->hold("lesson"); // the way on is through this dialog
            drawTutorial();
        }));
        break;
    case Answer::TIME:
        _pause = system().clock().call(2, [this] { drawTutorial(); });
        break;
    case Answer::PURCHASE:
        wait(heroes().on(HeroSkillEvent::UPDATE_COUNT_ACTIVE_SKILL, [this] {
            _dialog = nullptr;
            _backHold = nullptr;
            _answers.clear();
            heroes().activateSkill(HeroTypes::DESTROY_SKILL);
            drawTutorial();
        }));
        break;
    case Answer::SKILL:
        wait(heroes().on(HeroSkillEvent::ACTIVATION_START, [this] { drawTutorial(); }));
        break;
    }
}

// How it is shown

void GameFieldTutorial::showMask() {
    const bool isInDialog = _dialog && _dialog->viewObject();
    Container& layer = *(isInDialog ? _dialog : &_screen)->viewObject()->parent();
    TutorialMask::Objects touchable = _things;
    if (const auto bar = _hasGems ? partOfScreen("BoostersAction") : nullptr)
        touchable.push_back(bar);
    layer.add(_mask = std::make_shared<TutorialMask>(layer, std::move(touchable),
                                                     _hasGems ? 0 : TutorialMask::DARKNESS));
}

const Pack& GameFieldTutorial::pack() const {
    return static_cast<const GUIView&>(*_screen.viewObject()).assetManager();
}

void GameFieldTutorial::pointAt(const DisplayObject& thing) {
    _arrow = std::make_unique<HelpArrow>(pack()->getTexture("BgArrowTutorial"), cellSize() * 1.2f);
    _arrow->pointAt(TutorialMask::areaOf(thing, nullptr));
}

void GameFieldTutorial::showArrow(const LessonStep& step) {
    _arrow = nullptr;
    if (step.arrow.empty()) {
        if (_pointed)
            pointAt(*_pointed);
        return;
    }
    std::vector<Point> path;
    for (CellPosition cell : step.arrow)
        path.push_back(stagePlace(cell));
    _arrow = std::make_unique<HelpArrow>(pack()->getTexture("BgArrowTutorial"), cellSize());
    const CellPosition way = path.size() > 1 ? step.arrow[1] - step.arrow[0] : CellPosition{};
    if (std::abs(way.row) > 1 || std::abs(way.column) > 1)
        _arrow->setPoints(std::move(path));
    else
        _arrow->setPath(std::move(path));
}

void GameFieldTutorial::showBubble(const LessonStep& step) {
    if (step.text.empty())
        return;
    Rect area;
    for (const auto& thing : _things)
        area = area.united(TutorialMask::areaOf(*thing, nullptr));
    const float x = !step.arrow.empty() ? stagePlace(step.arrow[0]).x
                    : _pointed          ? TutorialMask::areaOf(*_pointed, nullptr).center().x
                                        : area.center().x;
    _bubble = std::make_unique<BubbleText>(pack(), system().languageManager()->get(step.text), area, x);
}
