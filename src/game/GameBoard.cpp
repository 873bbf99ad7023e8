#include "game/GameBoard.h"

#include "match3/board/level/BossLevelModel.h"

// What hurts the boss is shown as the level's goals, where it has no others.
static void addBossObjectives(GameFieldModel& board) {
    if (!board.checkIsBossLevel() || !board.objectives().empty())
        return;
    std::vector<ObjectivePtr> objectives;
    for (int type : board.bossLevelModel()->hits()) {
        objectives.push_back(std::make_shared<LevelObjectiveVO>());
        objectives.back()->setType(type);
    }
    board.setObjectives(std::move(objectives));
}

GameBoard::GameBoard(std::shared_ptr<GameFieldModel> model, TQSwapGamePlayController& play,
                     GameScoreController& score)
    : _model(std::move(model)),
      _play(play),
      _score(score) {
    addBossObjectives(*_model);
    _model->addCellEntityModelGenerator();
    _score.initialize(*_model);
    _play.runGameSession(_model);
}

GameBoard::~GameBoard() {
    _play.clearGameSession();
    _score.dispose();
}

void GameBoard::show(std::shared_ptr<Container> place, std::shared_ptr<const BoardArt> art, Clock& clock) {
    _view = std::make_unique<TQGameFieldView>(std::move(place), _model, std::move(art), clock);
    _actions = std::make_unique<FieldActionsPlayer>(_play.fieldActions(), *_view);
    _view->onTouch = [this](TouchPhase phase, CellModel* cell, Point global) {
        if (!_play.lockBoosters())
            _play.touch(phase, cell, global);
    };
}

void GameBoard::touchedAnywhere(const Touch& touch) {
    if (_play.lockBoosters() && _view)
        _play.touch(touch.phase, _view->getCellAt(touch.global), touch.global);
}

void GameBoard::play() {
    _isPlaying = true;
    _play.inject(_view.get());
    _play.startGame();
}

void GameBoard::hide() {
    _play.clear();
    _play.inject(nullptr);
    _actions.reset();
    _view.reset();
}
