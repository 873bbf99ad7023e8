/*
 * Drives a level as a chain of steps, most of which queue a command or announce an event and start
 * the next step afterwards. A turn waits for a swap, counts the move, then searches, plays and
 * falls until nothing is found; after that EndOfTurn's table runs, and its steps may start the
 * loop again. `_phase` decides which table nextStep follows and when input is taken. Listeners may
 * end the level during an announcement, so `_isOver` or the result of announce is checked before
 * going on, and `_commands` is gone once `end` has run.
 */
#include "match3/turn/LevelTurns.h"

#include "match3/actions/CombinationToActionsAdapter.h"
#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/board/machinery/DoorsController.h"
#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/board/machinery/PlatformsModel.h"
#include "match3/board/machinery/ReedController.h"
#include "match3/mechanics/moves/ChainInteractiveEntityCommand.h"
#include "match3/mechanics/moves/CheckMatchCommand.h"
#include "match3/mechanics/moves/FixMatchCombinationsCommand.h"
#include "match3/mechanics/moves/FullDownGemsCommand.h"
#include "match3/turn/BaseBoosterCommand.h"
#include "match3/turn/MatchEntitiesCombination.h"
#include "match3/turn/ShowCommand.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "match3/turn/TQSwapWaitMatchCommand.h"

LevelTurns::LevelTurns(TQSwapGamePlayController& controller, std::shared_ptr<GameFieldModel> board,
                       Clock& clock)
    : _controller(controller),
      _board(std::move(board)),
      _combinations(*_board),
      _game{*_board, _combinations, clock, nullptr, [this] { return makePlayback(); }},
      _commands(std::make_unique<GameCommandsMap>(_game)),
      _stepController(_board->context(), [this](TurnStep step) { return processStepChange(step); }),
      _boosterStepController(_board->context(), [this](TurnStep step) { return processBoosterStepChance(step); }),
      _endOfTurn(*this, *_board),
      _timerBombs(*_board) {
    _stepController.debug = _boosterStepController.debug = true;
    _boosterStepController.debugPrefix = "BOOSTERS_";
    EndOfTurn::addMoveSteps(_stepController);
    EndOfTurn::addBoosterSteps(_boosterStepController);
    // The hit itself was taken earlier; this tells the view about it when the collected gems
    // arrive. The callback holds a bare pointer to the boss, so `end` has to remove it.
    if (BossLevelModel* boss = _board->bossLevelModel())
        _board->context().callbacks.add(AnimatorCallbackManager::REQUIREMENT_FLY_END,
                                        [boss] { boss->dispatch(BossEvent::DAMAGE_CHANGE); });
}

// Steps and commands

bool LevelTurns::processStepChange(TurnStep step) {
    using namespace StepType;
    // A step that is neither here nor the check for a win goes to EndOfTurn::run, so a new step
    // needs a place in one of the two tables.
    static constexpr std::pair<TurnStep, void (LevelTurns::*)()> OWN_STEPS[] = {
        {START_FALLING_STEP, &LevelTurns::startFalling},
        {SEARCH_COMBINATIONS_STEP, &LevelTurns::startSearch},
        {END_CASCADE_STEP, &LevelTurns::endCascade},
        {START_CASCADE_STEP, &LevelTurns::startCascade},
        {COMPLETE_CASCADE_STEP, &LevelTurns::completeCascade},
        {START_TURN_STEP, &LevelTurns::startTurn},
        {START_GAME_STEP, &LevelTurns::startGame},
        {CANCEL_BOOSTER_STEP, &LevelTurns::cancelBooster},
    };
    if (_isOver)
        return false;
    // The one step whose result matters to its caller: endCascade stops when it is true.
    if (step == CHECK_WIN_GAME_STEP)
        return _bonusRound.checkWin();
    for (const auto& [own, run] : OWN_STEPS)
        if (own == step) {
            (this->*run)();
            return true;
        }
    _endOfTurn.run(step, false);
    return true;
}

bool LevelTurns::processBoosterStepChance(TurnStep step) {
    if (!_isOver)
        _endOfTurn.run(step, true);
    return true;
}

// After a move the table leads to COMPLETE_CASCADE_STEP by itself, as its last entry. After a
// booster that step follows when the short table has run out, and in the other phases at once, so
// the boss, guns and bugs do nothing after the opening fall.
void LevelTurns::nextStep() {
    if (_phase == Phase::MOVE_CASCADE)
        _stepController.runNextStaticStep();
    else if (_phase != Phase::BOOSTER_CASCADE || !_boosterStepController.runNextStaticStep())
        runStep(StepType::COMPLETE_CASCADE_STEP);
}

void LevelTurns::repeatGunsStep() {
    ++_stepController.getStep(StepType::CHECK_GUN_ACTIVATE_STEP)->repeatCount;
}

bool LevelTurns::announce(const Event<>& event) {
    if (!_isOver)
        board().dispatch(event);
    // Asked again after the dispatch, because a listener may have called `end`. On false the
    // caller must not start anything more.
    return !_isOver;
}

// Once the level is over the command is dropped and `then` is not called; the queue no longer
// exists by then.
void LevelTurns::useCommand(std::shared_ptr<BaseGameCommand> command, std::function<void(bool)> then) {
    if (!_isOver)
        _commands->addCommandToQueue(adapted(std::move(command)), std::move(then));
}

std::shared_ptr<BaseGameCommand> LevelTurns::adapted(std::shared_ptr<BaseGameCommand> command) const {
    // The lookup goes by the actual class of the command, not by its base. A replacement is made
    // without the arguments of the command it replaces.
    const BaseGameCommand& wanted = *command;
    const auto found = _adapted.find(typeid(wanted));
    return found == _adapted.end() ? command : found->second();
}

TQSwapWaitMatchCommand* LevelTurns::swapCommand() const {
    // Null outside of WAITING, which also keeps `_commands` from being touched after `end`, since
    // that leaves the phase at STOPPED.
    return _phase == Phase::WAITING ? dynamic_cast<TQSwapWaitMatchCommand*>(_commands->currentCommand())
                                    : nullptr;
}

ChainInteractiveEntityCommand* LevelTurns::chainCommand() const {
    return _phase == Phase::WAITING
               ? dynamic_cast<ChainInteractiveEntityCommand*>(_commands->currentCommand())
               : nullptr;
}

bool LevelTurns::isSwapping() const {
    return (swapCommand() && swapCommand()->isSwapping()) || (chainCommand() && chainCommand()->isApplied());
}

// The level

// Also when the view was built anew: the play then goes on from the board as it stands.
void LevelTurns::startGame() {
    // What was still flying to its goal when the last view ended has arrived.
    if (_phase != Phase::FIRST_FALL)
        for (const ObjectivePtr& goal : std::vector(board().objectives()))
            goal->showWholeCount();
    if (_isOver)
        return;
    if (view()) {
        view()->draw();
        view()->lockTouches(_isTouchLocked);
    }
    // A stopped level is drawn again but does not start to move.
    if (_phase != Phase::STOPPED)
        runStep(StepType::START_FALLING_STEP);
}

// Touches are released while the view is still there. `_isOver` is set before the last event, so
// that listeners which try to announce or queue something get nowhere, and the queue is dropped
// only after that event. Calls that use the queue directly, such as pause and clear, must come
// before this.
void LevelTurns::end() {
    lockTouches(false);
    _isOver = true;
    _phase = Phase::STOPPED;
    _boosterCancel.stop();
    board().dispatch(BaseGameFieldEvent::GAME_SESSION_OVER);
    _commands.reset();
    setView(nullptr);
    board().context().callbacks.remove(AnimatorCallbackManager::REQUIREMENT_FLY_END);
    if (BossLevelModel* boss = board().bossLevelModel())
        boss->changeBossCooldownLimit(0);
}

// Makes the next start an opening fall again. It does not bring back a level that `end` has
// closed, because `_isOver` stays set.
void LevelTurns::reset() {
    _phase = Phase::FIRST_FALL;
    _cascades = 0;
    _isGameFinish = false;
    _bonusRound.reset();
    _stepController.reset();
    _boosterStepController.reset();
    lockTouches(false);
}

void LevelTurns::clear() {
    _commands->clearCurrentQueue();
    _controller.fieldActions().reset();
    finishCombinations();
    // The command that waited for a swap went with the queue, so the phase must not claim that
    // input is still taken.
    if (_phase == Phase::WAITING)
        _phase = Phase::BETWEEN_TURNS;
}

// What was found has counted toward the goals already, and must not be found again.
void LevelTurns::finishCombinations() {
    using Stage = GemCombinationModel::Stage;
    FieldActionsModel& actions = _controller.fieldActions();
    // A copy, so that the loop does not depend on the list staying the same while combinations are
    // counted and finished.
    const auto found = _combinations.currentCombinations();
    for (const auto& combination : found) {
        // A later stage means that the combination was counted already, and a second time would
        // add to goals and score twice.
        if (combination->stage == Stage::FOUND)
            _controller.countCombination(*this, *combination);
        if (_isOver)
            return;
        // Setting the stage and testing the old one in one go makes sure that each combination is
        // finished once.
        if (std::exchange(combination->stage, Stage::PLAYED) != Stage::PLAYED)
            actions.finish(
                CombinationToActionsAdapter(board(), actions.factory()).convertToActionsChain(*combination));
    }
    _combinations.clearCurrentCombinations();
}

void LevelTurns::pause() {
    _commands->pause();
}

// A cascade continues where it was paused. A board that was waiting for the player begins a new turn.
void LevelTurns::resume() {
    if (!_commands->isPaused() || _isGameFinish)
        return;
    // A swap or chain under way counts as play and not as rest, so it continues where it was.
    const bool rests = _phase == Phase::STOPPED || (_phase == Phase::WAITING && !isSwapping());
    if (rests && board().count() <= 0)
        return;
    // Cleared before the queue resumes, or the old waiting command would go on beside the new
    // turn. COMPLETE_CASCADE_STEP then leads through startTurn, which checks the moves and waits
    // afresh.
    if (rests)
        _commands->clearCurrentQueue();
    _commands->resume();
    if (rests)
        runStep(StepType::COMPLETE_CASCADE_STEP);
}

void LevelTurns::stopGame(const Event<>& event) {
    if (_isOver)
        return;
    // Set before the announcement, so that listeners find a stopped level. Unlike `end` this keeps
    // the queue and the view; resume refuses to go on until reset clears `_isGameFinish`.
    _phase = Phase::STOPPED;
    _isGameFinish = true;
    if (view())
        view()->lockRotation(false);
    pause();
    announce(event);
}

// The screen may turn again whenever it takes touches again.
void LevelTurns::lockTouches(bool isLocked) {
    _isTouchLocked = isLocked;
    if (!view())
        return;
    view()->lockTouches(isLocked);
    if (!isLocked)
        view()->lockRotation(false);
}

// The cascade: a fall, a search, what it found, and so on until a search finds nothing

void LevelTurns::startFalling() {
    useCommand(std::make_shared<FullDownGemsCommand>(), [this](bool) { afterFall(); });
}

void LevelTurns::afterFall() {
    // A change of the doors may leave new room, so gems fall again until the doors stay as they
    // are.
    if (board().doorsController().updateDoors())
        return startFalling();
    removeButterflies();
    if (_combinations.checkForPhaseActivated())
        repeatGunsStep();
    runStep(StepType::SEARCH_COMBINATIONS_STEP);
}

// Butterflies of the last stage fly off.
void LevelTurns::removeButterflies() {
    // Gathered first and changed afterwards, so that the scan sees the board as the fall left it.
    std::vector<GemPtr> gems;
    for (const CellModel* cell : board().cells())
        if (cell->gem() && cell->gem()->type() == GemTypes::BUTTERFLY_3 && !cell->isInClosedByDoorsArea())
            gems.push_back(cell->gemPtr());
    for (const GemPtr& gem : gems) {
        gem->isElementReadyFroCollectAny = true;
        gem->setCount(0);
    }
    if (gems.empty())
        return;
    board().context().write(LogLevel::Info, TQSwapGamePlayController::LOG,
                            "[TQSwapGamePlayController] removeButterfly :: gems: " +
                                std::to_string(gems.size()));
    // Made ahead of the search, so that the butterflies are played together with what it finds.
    _combinations.generateMatchCombination(GemCombinationType::MATCH_SINGLE, std::move(gems));
}

void LevelTurns::startSearch() {
    if (_phase == Phase::FIRST_FALL)
        useCommand(std::make_shared<FixMatchCombinationsCommand>(), [this](bool) { searchCombinations(); });
    else
        searchCombinations();
}

// Lets gems match again that survived a hit and so sat out one search. True when there were any.
static bool releaseSurvivors(const GameFieldModel& board) {
    bool released = false;
    // The exchange stands on the left of the `||` on purpose: the other way round, the first gem
    // released would keep the later ones from being reached.
    for (const CellModel* cell : board.cells())
        if (cell->gem() && !cell->isInClosedByDoorsArea())
            released = !std::exchange(cell->gem()->canMatchRightNow, true) || released;
    return released;
}

// The same for those that a finished combination left reserved.
static bool releaseReserved(const GameFieldModel& board) {
    bool released = false;
    for (const CellModel* cell : board.cells()) {
        BaseGemModel* gem = cell->gem();
        // Guns and gems with a phase activation stay reserved, and so does what lies behind closed
        // doors.
        if (!gem || !gem->combinationReserved || gem->phaseActivation || gem->type() == GemTypes::GUN ||
            cell->isInClosedByDoorsArea())
            continue;
        gem->combinationReserved = gem->activated = false;
        released = true;
    }
    return released;
}

bool LevelTurns::findCombinations() {
    // Most steps at the end of a turn ask for a search although they have changed nothing.
    const BoardVersion version = board().version();
    // The shortcut counts only while the list is empty: combinations made before the search, such
    // as butterflies, still have to be played.
    if (_combinations.currentCombinations().empty() && _nothingIn == version)
        return false;

    // Gems that the first search had to pass over may match once they are released.
    for (int attempt = 0; attempt < 2; ++attempt) {
        const bool found = _combinations.searchCombinations();
        board().doorsController().setDoorButtonsActivated();
        // Done even when something was found, so that a survivor sits out this one search and no
        // more.
        const bool hadSurvivors = releaseSurvivors(board());
        if (found)
            return true;
        // releaseReserved comes first so that it runs in either case. Something released on the
        // second attempt brings no third, but the version is not noted either, so the next call
        // searches again.
        if (releaseReserved(board()) || hadSurvivors)
            continue;
        // Noted only when nothing was found and nothing released, for then the same board would
        // give the same answer.
        _nothingIn = version;
        break;
    }
    return false;
}

void LevelTurns::searchCombinations() {
    const bool found = findCombinations();
    if (_isOver)
        return;
    // Only searches that found something are counted. From 0, the first MAX_CASCADES of them in a
    // turn are played; what is found after that is thrown away and the cascade ends, so a board
    // that keeps matching cannot hold up the turn for good.
    if (found && _cascades++ < MAX_CASCADES) {
        playCombinations();
    } else {
        _combinations.clearCurrentCombinations();
        runStep(StepType::END_CASCADE_STEP);
    }
}

void LevelTurns::playCombinations() {
    _timerBombs.limit();
    // Closes the loop: playing leads to a fall, and the fall to the next search.
    useCommand(makePlayback(), [this](bool) { runStep(StepType::START_FALLING_STEP); });
}

std::shared_ptr<BaseGameCommand> LevelTurns::makePlayback() {
    return std::make_shared<MatchEntitiesCombination>(
        _controller.fieldActions(),
        [this](const GemCombinationModel& combination) { _controller.countCombination(*this, combination); });
}

void LevelTurns::endCascade() {
    // Comes before the other steps, so that a level already won does not go through the boss, the
    // bombs and the check for a loss.
    if (_stepController.runStep(StepType::CHECK_WIN_GAME_STEP))
        return;
    // Guns that were charged meanwhile shoot before anything else.
    StepController& steps = _phase == Phase::MOVE_CASCADE ? _stepController : _boosterStepController;
    // The limit applies here as well, or guns that charge each other could keep the turn going.
    if (_cascades < MAX_CASCADES && board().gunsController().hasActivatedGuns())
        ++steps.getStep(StepType::CHECK_GUN_ACTIVATE_STEP)->repeatCount;
    nextStep();
}

// The turn

void LevelTurns::completeCascade() {
    _boosterStepController.reset();
    lockTouches(false);
    _phase = Phase::BETWEEN_TURNS;
    // The score controller forgets its last match type on this event.
    if (announce(BaseGameFieldEvent::CASCADE_COMPLETE))
        runStep(StepType::START_TURN_STEP);
}

// Gives the new turn a fresh start, with the cascade count at 0 and the table at its beginning,
// before it asks whether a move is left. Gems behind closed doors keep what they remember.
void LevelTurns::startTurn() {
    _cascades = 0;
    _combinations.combinationsInfo().clear();
    board().reedController().update();
    _stepController.reset();
    for (const CellModel* cell : board().cells())
        if (cell->gem() && !cell->isInClosedByDoorsArea())
            cell->gem()->forgetTurn();
    useCommand(std::make_shared<CheckMatchCommand>(), [this](bool canMove) { afterMoveCheck(canMove); });
}

void LevelTurns::afterMoveCheck(bool canMove) {
    // After a shuffle `canMove` is not looked at. The stored combination is cleared because it
    // belongs to the board before the shuffle, and the player may move once the shuffle has been
    // shown.
    if (std::exchange(board().shuffling, false)) {
        board().availableCombination.clear();
        if (announce(BaseGameFieldEvent::CASCADE_BEGIN))
            useCommand(std::make_shared<ShowCommand>(&IGameFieldView::showShuffle), [this](bool) {
                if (announce(BaseGameFieldEvent::CASCADE_COMPLETE))
                    waitForSwap();
            });
    } else if (canMove) {
        waitForSwap();
    } else {
        stopGame(BaseGameFieldEvent::GAME_NO_COMBINATIONS);
    }
}

void LevelTurns::waitForSwap() {
    _timerBombs.collect();
    _phase = Phase::WAITING;
    // Cleared before waiting, so that a value found afterwards comes from this wait. If there is
    // one, a chain follows, and a chain that turns out to be no move leads back here without
    // costing one.
    board().activateInteractiveEntity = nullptr;
    useCommand(std::make_shared<TQSwapWaitMatchCommand>(), [this](bool) {
        if (!board().activateInteractiveEntity)
            return countMove();
        useCommand(std::make_shared<ChainInteractiveEntityCommand>(),
                   [this](bool isMove) { isMove ? countMove() : waitForSwap(); });
    });
    // Sent after the command is queued, so that a listener can already find it through
    // swapCommand.
    if (!_isOver)
        _controller.dispatch(TQSwapGamePlayController::WAITS_FOR_SWAP);
}

void LevelTurns::countMove() {
    _phase = Phase::MOVE_CASCADE;
    // A frozen counter stays as it is, and the count does not go below 0 here. The new count is
    // set before the event, so that listeners read the right number.
    if (!board().freezeStepOrTimeCounter && board().count() > 0) {
        board().setCount(board().count() - 1);
        if (!announce(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE))
            return;
    }
    // The machinery is brought up to this move before the cascade starts, because the steps at its
    // end, such as those for platforms and witch guns, depend on it.
    _timerBombs.moveCounted();
    board().platformsModel().updateStepMehanics();
    if (board().hasGemModelGenerator()) {
        board().gemModelGenerator().recalculateLabelMechanics();
        board().gemModelGenerator().recalculateSpawnMechanics();
        board().gemModelGenerator().recalculateCocoonMechanics();
    }
    board().gunsController().recalculateWitchGunPeriod();

    if (announce(BaseGameFieldEvent::MATCHED_COMBINATION))
        runStep(StepType::START_CASCADE_STEP);
}

void LevelTurns::startCascade() {
    // Stays locked until completeCascade. A search comes first and not a fall, since the move has
    // only rearranged gems.
    lockTouches(true);
    if (announce(BaseGameFieldEvent::CASCADE_BEGIN))
        runStep(StepType::SEARCH_COMBINATIONS_STEP);
}

// Boosters and heroes' skills play like a move, but count none

bool LevelTurns::runBooster(std::shared_ptr<BaseBoosterCommand> command) {
    // A paused queue would accept the command without starting it.
    if (_commands->isPaused() || _phase != Phase::WAITING || isSwapping())
        return false;
    // Leaving WAITING makes a second booster fail the check above while this one is aimed.
    _phase = Phase::BOOSTER_AIM;
    if (!announce(BaseGameFieldEvent::CASCADE_BEGIN))
        return false;
    // Takes away the command that waits for a swap, so that a swap cannot run beside the booster.
    _commands->clearCurrentQueue();
    // Adapted before listening, so that the cancel listener sits on the command that will really
    // run.
    const std::shared_ptr<BaseGameCommand> booster = adapted(std::move(command));
    _boosterCancel = booster->on(BoosterEvent::CANCEL, [this] { runStep(StepType::CANCEL_BOOSTER_STEP); });
    _commands->addCommandToQueue(booster, [this](bool) { applyBoosterComplete(); });
    return true;
}

void LevelTurns::applyBoosterComplete() {
    if (!announce(BaseGameFieldEvent::GAME_BOOSTER_USE_COMPLETE))
        return;
    _phase = Phase::BOOSTER_CASCADE;
    lockTouches(true);
    _boosterStepController.reset();
    // What it hit goes off where it stands, before anything falls.
    const bool found = findCombinations();
    if (_isOver)
        return;
    if (found)
        playCombinations();
    else
        runStep(StepType::START_FALLING_STEP);
}

// Returns to startTurn without playing a cascade or counting a move. The end of the booster is
// announced here too, and if that ends the level, the second event is not sent.
void LevelTurns::cancelBooster() {
    _boosterStepController.reset();
    lockTouches(false);
    _phase = Phase::BETWEEN_TURNS;
    if (announce(BaseGameFieldEvent::GAME_BOOSTER_USE_COMPLETE) &&
        announce(BaseGameFieldEvent::ENABLE_TOUCHES))
        runStep(StepType::START_TURN_STEP);
}
