#include "match3/turn/LevelTurns.h"

#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/board/machinery/DoorsController.h"
#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/board/machinery/PlatformsModel.h"
#include "match3/board/machinery/ReedController.h"
#include "match3/board/machinery/TimerBombModel.h"
#include "match3/mechanics/moves/ChainInteractiveEntityCommand.h"
#include "match3/mechanics/moves/CheckMatchCommand.h"
#include "match3/mechanics/moves/FixMatchCombinationsCommand.h"
#include "match3/mechanics/moves/FullDownGemsCommand.h"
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

LevelTurns::LevelTurns(std::shared_ptr<GameFieldModel> board, IGameFieldView* view, Clock& clock,
                       TurnHelpers& helpers)
    : _helpers(helpers),
      _board(std::move(board)),
      _combinations(*_board),
      _game{*_board, _combinations, clock, view, [this] { return makePlayback(); }, {}},
      _commands(std::make_unique<GameCommandsMap>(_game)),
      _stepController([this](int step) { return processStepChange(step); }),
      _boosterStepController([this](int step) { return processBoosterStepChance(step); }) {
    for (const StepPlace& step : END_OF_TURN)
        _stepController.addNewStep(step.id, step.priority);
    for (const StepPlace& step : END_OF_BOOSTER)
        _boosterStepController.addNewStep(step.id, step.priority);
    _timerBombsMax = _prevTimerBombs = _board->timerBombModel().timerBombsMax;
}

bool LevelTurns::processStepChange(int step) {
    if (_isOver)
        return false;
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

bool LevelTurns::processBoosterStepChance(int step) {
    if (_isOver)
        return false;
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

void LevelTurns::logStep(const char* prefix, int step) const {
    if (board().context().log)
        board().context().log(LogLevel::Info, std::string("Step ") + prefix + getTypeName(step));
}

// The level

bool LevelTurns::tell(const Event<>& event) {
    if (!_isOver)
        board().dispatch(event);
    return !_isOver;
}

void LevelTurns::useCommand(std::shared_ptr<BaseGameCommand> command, std::function<void(bool)> then) {
    if (_isOver)
        return;
    const BaseGameCommand& wanted = *command;
    if (const auto found = _adapted.find(typeid(wanted)); found != _adapted.end())
        command = found->second();
    _commands->addCommandToQueue(std::move(command), std::move(then));
}

void LevelTurns::adaptCommand(std::type_index command, MakeCommand replacement) {
    _adapted[command] = std::move(replacement);
}

void LevelTurns::start() {
    if (_game.view)
        _game.view->draw();
    if (!_now.isStopped)
        startFalling();
}

void LevelTurns::end() {
    lockTouches(false);
    _isOver = true;
    _boosterCancel.stop();
    _now.isWaiting = false;
    _commands.reset();
    _game.view = nullptr;
    if (BossLevelModel* boss = board().bossLevelModel())
        boss->changeBossCooldownLimit(0);
}

void LevelTurns::reset() {
    _now = {};
    _stepController.reset();
    _boosterStepController.reset();
    lockTouches(false);
}

void LevelTurns::clear() {
    _commands->clearCurrentQueue();
    _helpers.fieldActions.reset();
    _combinations.clearCurrentCombinations();
    _now.isWaiting = false;
}

TQSwapWaitMatchCommand* LevelTurns::swapCommand() const {
    return _now.isWaiting ? dynamic_cast<TQSwapWaitMatchCommand*>(_commands->currentCommand()) : nullptr;
}

ChainInteractiveEntityCommand* LevelTurns::chainCommand() const {
    return _now.isWaiting ? dynamic_cast<ChainInteractiveEntityCommand*>(_commands->currentCommand())
                          : nullptr;
}

bool LevelTurns::isSwapping() const {
    const TQSwapWaitMatchCommand* command = swapCommand();
    return command && command->isSwapping();
}

void LevelTurns::pause() {
    _isPaused = true;
    _commands->pause();
}

// What goes on goes on; only where the board waits does a new turn begin.
void LevelTurns::resume() {
    if (!_isPaused || _now.isGameFinish)
        return;
    const bool rests = _now.isStopped || (_now.isWaiting && !isSwapping() && !chainCommand());
    if (rests && board().count() <= 0)
        return;
    _isPaused = false;
    if (rests)
        _commands->clearCurrentQueue();
    _commands->resume();
    if (rests)
        completeCascade();
}

void LevelTurns::lockTouches(bool lock) {
    if (_helpers.setTouchable && !_isOver)
        _helpers.setTouchable(!lock);
}

// The cascade: a fall, a search, what it found, and so on until a search finds nothing

void LevelTurns::startFalling() {
    useCommand(std::make_shared<FullDownGemsCommand>(), [this](bool) { afterFall(); });
}

void LevelTurns::afterFall() {
    if (board().doorsController().updateDoors()) {
        startFalling();
        return;
    }
    removeButterflies();
    if (_combinations.checkForPhaseActivated())
        ++_stepController.getStep(CHECK_GUN_ACTIVATE_STEP)->repeatCount;
    startSearch();
}

// Those of the last stage fly off.
void LevelTurns::removeButterflies() {
    std::vector<GemPtr> gems;
    for (const CellModel* cell : board().cells())
        if (cell->gem() && cell->gem()->type() == GemTypes::BUTTERFLY_3 && !cell->isInClosedByDoorsArea())
            gems.push_back(cell->gemPtr());
    for (const GemPtr& gem : gems) {
        gem->isElementReadyFroCollectAny = true;
        gem->setCount(0);
    }
    _combinations.generateMatchCombination(GemCombinationType::MATCH_SINGLE, std::move(gems));
}

void LevelTurns::startSearch() {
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

bool LevelTurns::findCombinations() {
    const bool found = _combinations.searchCombinations();
    board().doorsController().setDoorButtonsActivated();
    return found;
}

void LevelTurns::searchCombinations() {
    bool found = findCombinations();
    if (releaseGems(board(), !found) && !found) {
        found = findCombinations();
        releaseGems(board(), !found);
    }
    if (_isOver)
        return;
    if (found && _now.cascades++ < MAX_CASCADES) {
        limitTimerBombs();
        useCommand(makePlayback(), [this](bool) { startFalling(); });
    } else {
        _combinations.clearCurrentCombinations();
        endCascade();
    }
}

std::shared_ptr<BaseGameCommand> LevelTurns::makePlayback() {
    return std::make_shared<MatchEntitiesCombination>(
        _helpers.fieldActions,
        [this](const GemCombinationModel& combination) { collectCombination(combination); });
}

// The blasts that a combination set off follow it.
static void forEach(const GemCombinationModel& combination,
                    const std::function<void(const GemCombinationModel&)>& tell) {
    tell(combination);
    for (const auto& blast : combination.subCombinations())
        forEach(*blast, tell);
}

void LevelTurns::collectCombination(const GemCombinationModel& combination) {
    if (_helpers.score)
        forEach(combination, [this](const GemCombinationModel& one) {
            if (!_isOver && (!one.gems().empty() || !one.cellFeatures.empty()))
                _helpers.score->collectCombination(one);
        });
    if (_helpers.chargeCurrentHeroSkill)
        forEach(combination, [this](const GemCombinationModel& one) {
            if (!_isOver && !one.gems().empty())
                _helpers.chargeCurrentHeroSkill(one);
        });
}

void LevelTurns::endCascade() {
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

void LevelTurns::completeCascade() {
    _boosterStepController.reset();
    lockTouches(false);
    _now.lockBoosters = false;
    if (tell(BaseGameFieldEvent::CASCADE_COMPLETE))
        startTurn();
}

void LevelTurns::startTurn() {
    _now.isTurnDone = _now.isFirstRun = _now.isBugMove = _now.isStopped = _now.isWaiting = false;
    _now.cascades = 0;
    _combinations.combinationsInfo().clear();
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

void LevelTurns::afterMoveCheck(bool canMove) {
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

void LevelTurns::waitForSwap() {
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
    if (_helpers.activateTutorial && !_isOver)
        _helpers.activateTutorial();
}

void LevelTurns::countMove() {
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

void LevelTurns::stopGame(const Event<>& event) {
    _now.isStopped = _now.isGameFinish = true;
    pause();
    tell(event);
}
