#include "match3/turn/TQSwapGamePlayController.h"

#include "match3/board/BossLevelModel.h"
#include "match3/board/DoorsController.h"
#include "match3/board/GemModelGenerator.h"
#include "match3/board/GunEntitiesController.h"
#include "match3/board/PlatformsModel.h"
#include "match3/board/ReedController.h"
#include "match3/board/TimerBombModel.h"
#include "match3/mechanics/ChainInteractiveEntityCommand.h"
#include "match3/mechanics/CheckMatchCommand.h"
#include "match3/mechanics/FixMatchCombinationsCommand.h"
#include "match3/mechanics/FullDownGemsCommand.h"
#include "match3/turn/MatchEntitiesCombination.h"
#include "match3/turn/ShowCommand.h"
#include "match3/turn/TQSwapWaitMatchCommand.h"

using namespace StepType;

namespace {

struct StepPlace {
    int id;
    int priority;
};

// After a move. Steps of one priority run as they stand here.
constexpr StepPlace END_OF_TURN[] = {
    {CHECK_BOSS_SKILLS_STEP, 0},
    {CHECK_GUN_ACTIVATE_STEP, 2},
    {CHECK_GUN_ROTATE_STEP, 3},
    {CHECK_GUN_RESET_STEP, 4},
    {ROTATE_PIZZA_STEP, 5},
    {CHECK_MOVE_PLATFORM_STEP, 5},
    {CHECK_WITCH_GUN_ACTIVATE_STEP, 5},
    {CHECK_MOVE_BUG_STEP, 6},
    {CHECK_SPAWN_BUG_STEP, 7},
    {CHECK_REED_ELEMENT_STEP, 8},
    {CHECK_MOVE_FIELD_STEP, 9},
    {CHECK_TIMER_BOMBS_STEP, 10},
    {CHECK_LOOSE_STEP, 11},
    {COMPLETE_CASCADE_STEP, 13},
};

// After a booster or a hero's skill.
constexpr StepPlace END_OF_BOOSTER[] = {
    {CHECK_GUN_ACTIVATE_STEP, 0},
    {CHECK_GUN_ROTATE_STEP, 1},
    {CHECK_GUN_RESET_STEP, 2},
    {CHECK_MOVE_FIELD_STEP, 3},
};

}

TQSwapGamePlayController::TQSwapGamePlayController(Clock& clock)
    : _clock(clock),
      _stepController([this](int step) { return processStepChange(step); }),
      _boosterStepController([this](int step) { return processBoosterStepChance(step); }) {
    for (const StepPlace& step : END_OF_TURN)
        _stepController.addNewStep(step.id, step.priority);
    for (const StepPlace& step : END_OF_BOOSTER)
        _boosterStepController.addNewStep(step.id, step.priority);
}

TQSwapGamePlayController::~TQSwapGamePlayController() {
    clearGameSession();
}

bool TQSwapGamePlayController::processStepChange(int step) {
    logStep("", step);
    switch (step) {
    case CHECK_BOSS_SKILLS_STEP:
        checkBossSkills();
        break;
    case CHECK_GUN_ACTIVATE_STEP:
        activateGuns();
        break;
    case CHECK_GUN_ROTATE_STEP:
        for (const auto& gun : board().gunsController().guns())
            board().gunsController().rotateGun(*gun);
        next();
        break;
    case CHECK_GUN_RESET_STEP:
        resetGuns();
        break;
    case ROTATE_PIZZA_STEP:
        rotatePizzas();
        break;
    case CHECK_MOVE_PLATFORM_STEP:
        movePlatforms();
        break;
    case CHECK_WITCH_GUN_ACTIVATE_STEP:
        activateWitchGuns();
        break;
    case CHECK_MOVE_BUG_STEP:
        moveBugs();
        break;
    case CHECK_SPAWN_BUG_STEP:
        spawnBugs();
        break;
    case CHECK_REED_ELEMENT_STEP:
        growReeds();
        break;
    case CHECK_MOVE_FIELD_STEP:
        moveField();
        break;
    case CHECK_TIMER_BOMBS_STEP:
        modifyTimerBombsCount(-1);
        next();
        break;
    case CHECK_LOOSE_STEP:
        checkLoose();
        break;
    case COMPLETE_CASCADE_STEP:
        completeCascade();
        break;
    }
    return true;
}

bool TQSwapGamePlayController::processBoosterStepChance(int step) {
    logStep("BOOSTERS_", step);
    switch (step) {
    case CHECK_GUN_ACTIVATE_STEP:
        activateGuns();
        break;
    case CHECK_GUN_ROTATE_STEP:
        for (const auto& gun : board().gunsController().guns())
            board().gunsController().rotateShootedGuns(*gun);
        nextBoosterStep();
        break;
    case CHECK_GUN_RESET_STEP:
        resetGuns();
        break;
    case CHECK_MOVE_FIELD_STEP:
        moveField();
        break;
    }
    return true;
}

void TQSwapGamePlayController::logStep(const char* prefix, int step) const {
    if (board().context().log)
        board().context().log(LogLevel::Info, std::string("Step ") + prefix + getTypeName(step));
}

// The session

bool TQSwapGamePlayController::tell(const Event<>& event) {
    const std::shared_ptr<Session> session = _session;
    session->board->dispatch(event);
    return _session == session;
}

void TQSwapGamePlayController::useCommand(std::shared_ptr<BaseGameCommand> command,
                                          std::function<void(bool)> then) {
    const BaseGameCommand& wanted = *command;
    if (const auto found = _session->adapted.find(typeid(wanted)); found != _session->adapted.end())
        command = found->second();
    _session->commands->addCommandToQueue(std::move(command), std::move(then));
}

void TQSwapGamePlayController::adaptCommand(std::type_index command, MakeCommand replacement) {
    if (_session)
        _session->adapted[command] = std::move(replacement);
}

void TQSwapGamePlayController::runGameSession(std::shared_ptr<GameFieldModel> board, IGameFieldView* view) {
    if (_session) {
        _session->board->context().warn("[BaseGamePlayController]:: runGameSession, game is running...");
        return;
    }
    _session = std::make_shared<Session>(std::move(board), _clock, view);
    _session->game.makePlayback = [this] { return makePlayback(); };
    _now = {};
    _isGamePaused = false;
    _timerBombsMax = _prevTimerBombs = this->board().timerBombModel().timerBombsMax;
}

void TQSwapGamePlayController::clearGameSession() {
    if (!_session)
        return;
    _boosterCancel.stop();
    _now.isWaiting = false;
    _fieldActions.reset();
    if (BossLevelModel* boss = board().bossLevelModel())
        boss->changeBossCooldownLimit(0);
    _bombsInTurn.clear();
    // A command, or a listener of the board, may be what ends it.
    const std::shared_ptr<Session> ended = std::move(_session);
    ended->commands.reset();
    _clock.call(0, [ended] {});
    lockTouches(false);
}

void TQSwapGamePlayController::startGame() {
    if (!_session)
        return;
    if (_session->game.view)
        _session->game.view->draw();
    if (!_now.isStopped)
        startFalling();
}

void TQSwapGamePlayController::restartGame() {
    _now = {};
    _stepController.reset();
    _boosterStepController.reset();
    lockTouches(false);
}

void TQSwapGamePlayController::clear() {
    if (!_session)
        return;
    _session->commands->clearCurrentQueue();
    _fieldActions.reset();
    combinations().clearCurrentCombinations();
    _now.isWaiting = false;
}

void TQSwapGamePlayController::inject(IGameFieldView* view) {
    if (_session)
        _session->game.view = view;
}

GameCommandsMap* TQSwapGamePlayController::getGameCommandsMap() const {
    return _session ? _session->commands.get() : nullptr;
}

void TQSwapGamePlayController::touch(TouchPhase phase, CellModel* cell, Point global) {
    BaseGameCommand* running = _session ? _session->commands->currentCommand() : nullptr;
    if (auto* command = dynamic_cast<InteractiveGameCommand*>(running))
        command->touch(phase, cell, global);
}

TQSwapWaitMatchCommand* TQSwapGamePlayController::swapCommand() const {
    return _now.isWaiting ? dynamic_cast<TQSwapWaitMatchCommand*>(_session->commands->currentCommand())
                          : nullptr;
}

ChainInteractiveEntityCommand* TQSwapGamePlayController::chainCommand() const {
    return _now.isWaiting ? dynamic_cast<ChainInteractiveEntityCommand*>(_session->commands->currentCommand())
                          : nullptr;
}

bool TQSwapGamePlayController::isSwapping() const {
    const TQSwapWaitMatchCommand* command = swapCommand();
    return command && command->isSwapping();
}

void TQSwapGamePlayController::setScoreController(GameScoreController& score) {
    if (_scoreController)
        return;
    _scoreController = &score;
    _scoreListener = score.on(ScoreEvent::CHANGE,
                              [this](const GemCombinationModel* combination) { hitBoss(*combination); });
}

void TQSwapGamePlayController::pauseGame() {
    if (!_session)
        return;
    _isGamePaused = true;
    _session->commands->pause();
}

// What goes on goes on; only where the board waits does a new turn begin.
void TQSwapGamePlayController::resumeGame() {
    if (!_session || !_isGamePaused || _now.isGameFinish)
        return;
    const bool rests = _now.isStopped || (_now.isWaiting && !isSwapping() && !chainCommand());
    if (rests && board().count() <= 0)
        return;
    _isGamePaused = false;
    if (rests)
        _session->commands->clearCurrentQueue();
    _session->commands->resume();
    if (rests)
        completeCascade();
}

void TQSwapGamePlayController::lockTouches(bool lock) {
    if (setTouchable)
        setTouchable(!lock);
}

// The cascade: a fall, a search, what it found, and so on until a search finds nothing

void TQSwapGamePlayController::startFalling() {
    useCommand(std::make_shared<FullDownGemsCommand>(), [this](bool) { afterFall(); });
}

void TQSwapGamePlayController::afterFall() {
    if (board().doorsController().updateDoors()) {
        startFalling();
        return;
    }
    removeButterflies();
    if (combinations().checkForPhaseActivated())
        ++_stepController.getStep(CHECK_GUN_ACTIVATE_STEP)->repeatCount;
    startSearch();
}

// Those of the last stage fly off.
void TQSwapGamePlayController::removeButterflies() {
    std::vector<GemPtr> gems;
    for (const CellModel* cell : board().cells())
        if (cell->gem() && cell->gem()->type() == GemTypes::BUTTERFLY_3 && !cell->isInClosedByDoorsArea())
            gems.push_back(cell->gemPtr());
    for (const GemPtr& gem : gems) {
        gem->isElementReadyFroCollectAny = true;
        gem->setCount(0);
    }
    combinations().generateMatchCombination(GemCombinationType::MATCH_SINGLE, std::move(gems));
}

void TQSwapGamePlayController::startSearch() {
    if (_now.isFirstRun)
        useCommand(std::make_shared<FixMatchCombinationsCommand>(), [this](bool) { searchCombinations(); });
    else
        searchCombinations();
}

// Gems that survived a hit sit out the search that follows it, and some are still marked when nothing goes
// on. True when that kept any from matching.
static bool releaseGems(const GameFieldModel& board, bool isOver) {
    bool released = false;
    for (const CellModel* cell : board.cells()) {
        BaseGemModel* gem = cell->gem();
        if (!gem || cell->isInClosedByDoorsArea())
            continue;
        released = !std::exchange(gem->canMatchRightNow, true) || released;
        if (!isOver || !gem->combinationReserved || gem->phaseActivation || gem->type() == GemTypes::GUN)
            continue;
        gem->combinationReserved = gem->activated = false;
        released = true;
    }
    return released;
}

bool TQSwapGamePlayController::findCombinations() {
    const bool found = combinations().searchCombinations();
    board().doorsController().setDoorButtonsActivated();
    return found;
}

void TQSwapGamePlayController::searchCombinations() {
    bool found = findCombinations();
    if (releaseGems(board(), !found) && !found) {
        found = findCombinations();
        releaseGems(board(), !found);
    }
    if (found && _now.cascades++ < MAX_CASCADES) {
        limitTimerBombs();
        useCommand(makePlayback(), [this](bool) { startFalling(); });
    } else {
        combinations().clearCurrentCombinations();
        endCascade();
    }
}

std::shared_ptr<BaseGameCommand> TQSwapGamePlayController::makePlayback() {
    return std::make_shared<MatchEntitiesCombination>(
        _fieldActions, [this](const GemCombinationModel& combination) { collectCombination(combination); });
}

// The blasts that a combination set off follow it.
static void forEach(const GemCombinationModel& combination,
                    const std::function<void(const GemCombinationModel&)>& tell) {
    tell(combination);
    for (const auto& blast : combination.subCombinations())
        forEach(*blast, tell);
}

void TQSwapGamePlayController::collectCombination(const GemCombinationModel& combination) {
    if (_scoreController)
        forEach(combination, [this](const GemCombinationModel& one) {
            if (!one.gems().empty() || !one.cellFeatures.empty())
                _scoreController->collectCombination(one);
        });
    if (chargeCurrentHeroSkill)
        forEach(combination, [this](const GemCombinationModel& one) {
            if (!one.gems().empty())
                chargeCurrentHeroSkill(one);
        });
}

void TQSwapGamePlayController::endCascade() {
    if (checkWin())
        return;
    // Guns that were charged meanwhile shoot before anything else.
    StepController& steps = _now.isTurnDone ? _stepController : _boosterStepController;
    if (_now.cascades < MAX_CASCADES && board().gunsController().hasActivatedGuns())
        ++steps.getStep(CHECK_GUN_ACTIVATE_STEP)->repeatCount;
    if (_now.isTurnDone)
        next();
    else if (_now.isBoosterApply)
        nextBoosterStep();
    else
        completeCascade();
}

// The turn

void TQSwapGamePlayController::completeCascade() {
    _boosterStepController.reset();
    lockTouches(false);
    _now.lockBoosters = false;
    if (tell(BaseGameFieldEvent::CASCADE_COMPLETE))
        startTurn();
}

void TQSwapGamePlayController::startTurn() {
    _now.isTurnDone = _now.isFirstRun = _now.isBugMove = _now.isStopped = _now.isWaiting = false;
    _now.cascades = 0;
    combinations().combinationsInfo().clear();
    board().reedController().update();
    _stepController.reset();
    for (const CellModel* cell : board().cells()) {
        BaseGemModel* gem = cell->gem();
        if (!gem || cell->isInClosedByDoorsArea())
            continue;
        if (gem->combinationReserved)
            gem->combinationReserved = gem->activated = false;
        gem->isSelected = false;
    }
    useCommand(std::make_shared<CheckMatchCommand>(), [this](bool canMove) { afterMoveCheck(canMove); });
}

void TQSwapGamePlayController::afterMoveCheck(bool canMove) {
    if (std::exchange(board().shuffling, false)) {
        board().availableCombination.clear();
        if (tell(BaseGameFieldEvent::CASCADE_BEGIN))
            useCommand(std::make_shared<ShowCommand>(&IGameFieldView::showShuffle), [this](bool) {
                if (tell(BaseGameFieldEvent::CASCADE_COMPLETE))
                    waitForSwap();
            });
    } else if (canMove) {
        waitForSwap();
    } else {
        stopGame(BaseGameFieldEvent::GAME_NO_COMBINATIONS);
    }
}

void TQSwapGamePlayController::waitForSwap() {
    collectTimerBombs();
    _now.isWaiting = true;
    board().activateInteractiveEntity = nullptr;
    const auto move = [this](bool isMove) {
        _now.isWaiting = false;
        if (isMove)
            countMove();
        else
            waitForSwap();
    };
    useCommand(std::make_shared<TQSwapWaitMatchCommand>(), [this, move](bool) {
        if (board().activateInteractiveEntity)
            useCommand(std::make_shared<ChainInteractiveEntityCommand>(), move);
        else
            move(true);
    });
    if (activateTutorial)
        activateTutorial();
}

void TQSwapGamePlayController::countMove() {
    _now.isTurnDone = true;
    if (!board().freezeStepOrTimeCounter && board().count() > 0) {
        board().setCount(board().count() - 1);
        if (!tell(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE))
            return;
    }
    _prevTimerBombs = board().timerBombModel().getTimerBombsCount();
    board().timerBombModel().timerBombsMax = _timerBombsMax;
    board().platformsModel().updateStepMehanics();
    if (board().hasGemModelGenerator()) {
        board().gemModelGenerator().recalculateLabelMechanics();
        board().gemModelGenerator().recalculateSpawnMechanics();
        board().gemModelGenerator().recalculateCocoonMechanics();
    }
    board().gunsController().recalculateWitchGunPeriod();

    if (!tell(BaseGameFieldEvent::MATCHED_COMBINATION))
        return;
    lockTouches(true);
    if (tell(BaseGameFieldEvent::CASCADE_BEGIN))
        searchCombinations();
}

void TQSwapGamePlayController::stopGame(const Event<>& event) {
    _now.isStopped = _now.isGameFinish = true;
    pauseGame();
    tell(event);
}
