#include "match3/turn/TQSwapGamePlayController.h"

#include "match3/mechanics/queue/InteractiveGameCommand.h"
#include "match3/turn/BaseBoosterCommand.h"

TQSwapGamePlayController::~TQSwapGamePlayController() {
    clearGameSession();
}

void TQSwapGamePlayController::setScoreController(GameScoreController& score) {
    if (_helpers.score)
        return;
    _helpers.score = &score;
    _scoreListener = score.on(ScoreEvent::CHANGE, [this](const GemCombinationModel* combination) {
        if (_level)
            _level->hitBoss(*combination);
    });
}

// The session

void TQSwapGamePlayController::runGameSession(std::shared_ptr<GameFieldModel> board, IGameFieldView* view) {
    if (_level)
        board->context().warn("[BaseGamePlayController]:: runGameSession, game is running...");
    else
        _level = std::make_shared<LevelTurns>(std::move(board), view, _clock, _helpers);
}

void TQSwapGamePlayController::clearGameSession() {
    const std::shared_ptr<LevelTurns> ended = std::exchange(_level, nullptr);
    if (!ended)
        return;
    _helpers.fieldActions.reset();
    ended->end();
    // It may itself be what led here.
    _clock.call(0, [ended] {});
}

void TQSwapGamePlayController::startGame() {
    if (_level)
        _level->start();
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

void TQSwapGamePlayController::touch(TouchPhase phase, CellModel* cell, Point global) {
    BaseGameCommand* running = _level ? _level->commands().currentCommand() : nullptr;
    if (auto* command = dynamic_cast<InteractiveGameCommand*>(running))
        command->touch(phase, cell, global);
}

// Boosters, and what is bought

bool TQSwapGamePlayController::runBoosterOrSkillCommand(std::shared_ptr<BaseBoosterCommand> command) {
    return _level && _level->runBooster(std::move(command));
}

void TQSwapGamePlayController::addBoosterType(const std::string& id,
                                              std::function<std::shared_ptr<BaseBoosterCommand>()> make) {
    _boosterTypes.try_emplace(id, std::move(make));
}

bool TQSwapGamePlayController::runBoosterOrSkillCommand(const std::string& id) {
    const auto found = _boosterTypes.find(id);
    return found != _boosterTypes.end() && runBoosterOrSkillCommand(found->second());
}

void TQSwapGamePlayController::addGameCount(int count, bool resume) {
    if (_level)
        _level->addGameCount(count, resume);
}

void TQSwapGamePlayController::modifyTimerBombsCount(int delta) {
    if (_level)
        _level->modifyTimerBombsCount(delta);
}

void TQSwapGamePlayController::explodeAvailableBomb(std::function<void()> complete) {
    if (_level)
        _level->explodeAvailableBomb(std::move(complete));
    else
        complete();
}
