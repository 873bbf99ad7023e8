/*
 * Keeps at most one level running and passes the game's calls on to it; without a level, starting,
 * pausing and touches do nothing. What the level plays comes back through `countCombination`,
 * which hands it to the score, and the score's change event leads to `hitBoss`. Listeners may end
 * the session during such calls, so code that goes on afterwards tests the level again or holds
 * its own pointer to it. The score controller and the booster makers outlast a session, while the
 * blast and its callback are dropped with it.
 */
#include "match3/turn/TQSwapGamePlayController.h"

#include "match3/mechanics/queue/InteractiveGameCommand.h"
#include "match3/turn/BaseBoosterCommand.h"
#include "match3/turn/BossDamage.h"

#include <stdexcept>

TQSwapGamePlayController::~TQSwapGamePlayController() {
    // The check avoids the warning for a session that is not running. Clearing uses the clock, so
    // the clock has to outlive this controller.
    if (_level)
        clearGameSession();
}

// The session

void TQSwapGamePlayController::runGameSession(std::shared_ptr<GameFieldModel> board, IGameFieldView* view) {
    if (_level)
        return board->context().write(LogLevel::Warning, LOG,
                                      "[BaseGamePlayController]:: runGameSession, game is running...");
    // Read before the board is moved away, and kept after the session so that later warnings can
    // still be written.
    _log = board->context().log;
    _level = std::make_shared<LevelTurns>(*this, std::move(board), _clock);
    _level->setView(view);
}

void TQSwapGamePlayController::clearGameSession() {
    // `_level` is emptied first, so whatever `end` sets off already finds no session, and a nested
    // call stops at the check below.
    const std::shared_ptr<LevelTurns> ended = std::exchange(_level, nullptr);
    if (!ended) {
        if (_log)
            _log(LogLevel::Warning, LOG,
                 "[BaseGamePlayController]:: clearGameSession, game is not running...");
        return;
    }
    // Dropped without being called: a blast cut short by the end of the session never reports
    // completion.
    _onBlastComplete = nullptr;
    _exploded = nullptr;
    _fieldActions.reset();
    ended->end();
    // One of its own calls may be what led here, so it lives until the next step of the clock.
    _clock.call(0, [ended] {});
}

void TQSwapGamePlayController::startGame() {
    if (_level)
        _level->runStep(StepType::START_GAME_STEP);
    // A blast that the view before this one was showing is over.
    if (_exploded && _level && _level->view())
        _level->view()->showBlastOver(_exploded);
    completeBlast();
}

void TQSwapGamePlayController::restartGame() {
    if (_level)
        _level->reset();
}

void TQSwapGamePlayController::clear() {
    if (_level)
        _level->clear();
}

void TQSwapGamePlayController::inject(IGameFieldView* view) {
    // Has to come before the view is replaced, while the level still holds the old one.
    clear();
    if (_level)
        _level->setView(view);
}

void TQSwapGamePlayController::adaptCommand(std::type_index command, LevelTurns::MakeCommand replacement) {
    if (_level)
        _level->adaptCommand(command, std::move(replacement));
}

void TQSwapGamePlayController::pauseGame() {
    if (_level)
        _level->pause();
}

void TQSwapGamePlayController::resumeGame() {
    if (_level)
        _level->resume();
}

bool TQSwapGamePlayController::touch(const Touch& touch, CellModel* cell) {
    if (!_level)
        return false;
    GameCommandsMap& commands = _level->commands();
    const auto* command = dynamic_cast<InteractiveGameCommand*>(commands.currentCommand());
    // Asked before the touch is passed on, because handling it may end the command or the whole
    // level.
    const bool isPrevented = command && command->shouldPreventTouchEvent();
    commands.touch(touch, cell);
    return isPrevented;
}

// Score and damage

void TQSwapGamePlayController::setScoreController(GameScoreController& score) {
    if (_score)
        return;
    _score = &score;
    _scoreListener = score.on(ScoreEvent::CHANGE,
                              [this](const GemCombinationModel* combination) { hitBoss(*combination); });
}

// Visits the combination, and after it the blasts that it set off.
template <class Visit> static void withItsBlasts(const GemCombinationModel& combination, const Visit& visit) {
    // Goes depth first: if A set off B and C, and B set off D, the order is A, B, D, C.
    visit(combination);
    for (const auto& blast : combination.subCombinations())
        withItsBlasts(*blast, visit);
}

void TQSwapGamePlayController::countCombination(const LevelTurns& level,
                                                const GemCombinationModel& combination) {
    // The whole tree is scored before any of it is announced, so listeners of COMBINATION_PLAYED
    // find the score complete. `isOver` is asked for each part, since a listener may end the level
    // halfway; the rest is then skipped.
    withItsBlasts(combination, [&](const GemCombinationModel& one) {
        if (!level.isOver() && _score && (!one.gems().empty() || !one.cellFeatures.empty()))
            _score->collectCombination(one);
    });
    withItsBlasts(combination, [&](const GemCombinationModel& one) {
        if (!level.isOver() && !one.gems().empty())
            dispatch(COMBINATION_PLAYED, &one);
    });
}

void TQSwapGamePlayController::hitBoss(const GemCombinationModel& combination) {
    BossLevelModel* boss = _level ? _level->board().bossLevelModel() : nullptr;
    if (!boss)
        return;
    // `_score` is set here, as this runs only from the listener that `setScoreController` adds
    // after storing it.
    const BossDamage damage = BossDamage::of(combination, _score->getCombinationScore(combination), *boss);
    if (damage.amount > 0)
        boss->hitBoss(damage.amount);
    if (damage.showsAtOnce)
        boss->dispatch(BossEvent::DAMAGE_CHANGE);
}

// Boosters and skills

void TQSwapGamePlayController::addBoosterType(const std::string& id, MakeBooster make) {
    // An empty maker is refused only for a new id; for a known one the call changes nothing.
    if (!make && !_boosterTypes.contains(id))
        throw std::invalid_argument(
            "BoosterAndSkillType addType argument error!, commandImpl can not be null");
    _boosterTypes.try_emplace(id, std::move(make));
}

std::shared_ptr<BaseBoosterCommand>
TQSwapGamePlayController::runBoosterOrSkillCommand(const std::string& id) {
    const auto found = _boosterTypes.find(id);
    std::shared_ptr<BaseBoosterCommand> command = found == _boosterTypes.end() ? nullptr : found->second();
    // A command is made even when the level then refuses it; the caller gets null and the new
    // command is let go.
    if (!command || !runBoosterOrSkillCommand(command))
        return nullptr;
    if (_log)
        _log(LogLevel::Info, LOG, "runBoosterSkillCommand type:" + id);
    return command;
}

bool TQSwapGamePlayController::runBoosterOrSkillCommand(std::shared_ptr<BaseBoosterCommand> command) {
    return _level && _level->runBooster(std::move(command));
}

// After a loss

void TQSwapGamePlayController::addGameCount(int count, bool resume) {
    // This copy keeps the level alive while `announce` runs listeners that may clear the session.
    const std::shared_ptr<LevelTurns> level = _level;
    if (!level)
        return;
    // Moves are added only when none are left, but bombs get the time regardless: a count of 5
    // with 3 moves left adds no moves and still passes 5 to the bombs.
    if (GameFieldModel& board = level->board(); board.count() <= 0)
        board.addCount(count);
    modifyTimerBombsCount(count);
    level->reopen();
    if (!level->announce(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE) || !resume)
        return;
    level->resume();
    level->announce(BaseGameFieldEvent::ENABLE_TOUCHES);
}

void TQSwapGamePlayController::modifyTimerBombsCount(int delta) {
    if (_level)
        _level->timerBombs().modifyTimerBombsCount(delta);
}

void TQSwapGamePlayController::explodeAvailableBomb(std::function<void()> complete) {
    const GemPtr bomb = _level ? _level->timerBombs().findExploding() : nullptr;
    if (!bomb || !_level || !_level->view())
        return complete();
    // Stored before the view is asked, so a view that finishes at once still finds the callback.
    _onBlastComplete = std::move(complete);
    _exploded = bomb;
    _level->view()->showBombBlast(bomb, [this] { completeBlast(); });
}

void TQSwapGamePlayController::completeBlast() {
    // Emptied before the call, so a second completion, from the view or from `startGame`, does
    // nothing, and the callback may itself begin another blast.
    if (const auto complete = std::exchange(_onBlastComplete, nullptr))
        complete();
}
