/*
 * Ties one level's model to the shared play and score controllers for as long as the object lives,
 * and to a picture that can come and go meanwhile. The constructor starts the session and the
 * destructor ends it. In between, show() builds the view and the player of its actions, play()
 * hands the view over and starts, and hide() takes the picture away while the model stays. So
 * show() has to come before play().
 */
#include "game/GameBoard.h"

#include "core/FactoryManager.h"
#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"
#include "game/tutorial/TutorialController.h"
#include "heroes/HeroesController.h"
#include "match3/board/level/BossLevelModel.h"

// What hurts the boss is shown as the level's goals, where it has no others.
static void addBossObjectives(GameFieldModel& board) {
    if (!board.checkIsBossLevel() || !board.objectives().empty())
        return;
    std::vector<ObjectivePtr> objectives;
    // One goal for each entry: hits of 3 and 7 give two objectives, of types 3 and 7.
    for (int type : board.bossLevelModel()->hits()) {
        objectives.push_back(std::make_shared<LevelObjectiveVO>());
        objectives.back()->setType(type);
    }
    board.setObjectives(std::move(objectives));
}

GameBoard::GameBoard(SystemManager& systemManager, std::shared_ptr<GameFieldModel> model)
    : _systemManager(systemManager),
      _model(std::move(model)),
      _play(*systemManager.getController<TQSwapGamePlayController>()),
      _score(*systemManager.getController<GameScoreController>()) {
    // Comes first, so that the score controller and the session get a model that has its goals.
    addBossObjectives(*_model);
    _model->addCellEntityModelGenerator();
    _score.initialize(*_model);
    _play.runGameSession(_model);
}

GameBoard::~GameBoard() {
    _play.clearGameSession();
    _score.dispose();
}

void GameBoard::show(std::shared_ptr<Container> place, std::shared_ptr<const BoardArt> art,
                     const DisplayObject& movesCounter) {
    BoardScreen& screen = *this;
    _movesCounter = &movesCounter;
    _view = std::make_unique<TQGameFieldView>(std::move(place), _model, std::move(art),
                                              _systemManager.clock(), screen);
    _actions = std::make_unique<FieldActionsPlayer>(
        _play.fieldActions(), *_view,
        _systemManager.factoryManager()->getFactory<AnimatorFactory>()->shared_from_this());
}

// A swap begins on the gems. A booster or a hero's skill that is aimed hears every finger, but in a lesson
// only on what that highlights.
bool GameBoard::touched(const Touch& touch) {
    if (!_view)
        return false;
    Touch heard = touch;
    if (_play.lockBoosters()) {
        const auto& lessons = *_systemManager.getController<TutorialController>();
        if (lessons.hasAnyTutorial() && !lessons.tutorialHitTest(touch.global)) {
            if (touch.phase != TouchPhase::ENDED)
                return false;
            heard.cancelled = true;
        }
    } else if (touch.phase == TouchPhase::BEGAN && !touch.on(_view->cellsGroundLayer())) {
        // Only the start is tested, so a swipe that begins on a gem may end beyond the board.
        return false;
    }
    return _play.touch(heard, _view->getCellAt(touch.global));
}

void GameBoard::play() {
    _hasBegun = true;
    _play.inject(_view.get());
    _play.startGame();
}

void GameBoard::hide() {
    // The play lets go of the view first. The actions player was built on a reference to it, so
    // the view goes last.
    _play.inject(nullptr);
    _actions.reset();
    _view.reset();
}

// What the picture needs of the screen

Hold GameBoard::holdTouches() {
    return _systemManager.screensTouchLock().hold("turn");
}

Hold GameBoard::holdRotation() {
    return _systemManager.resizeManager()->rotationLock().hold("turn");
}

std::shared_ptr<DisplayObject> GameBoard::screenObject() const {
    return _view->fieldLayer().parent()->shared_from_this();
}

Point GameBoard::movesCounterCenter() const {
    return _movesCounter->toGlobal(_movesCounter->ownBounds().center());
}

std::string GameBoard::heroName() const {
    return _systemManager.getController<HeroesController>()->getActivatedHero();
}

bool GameBoard::hasAnyTutorial() const {
    return _systemManager.getController<TutorialController>()->hasAnyTutorial();
}
