#include "game/GameScreen.h"

#include "core/Log.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/ResizeManager.h"
#include "game/Companions.h"
#include "game/GameController.h"
#include "game/GameFieldProgressBar.h"
#include "game/LevelsModel.h"
#include "game/UICounterPanel.h"
#include "game/boosters/BoostersController.h"
#include "game/tutorial/GameFieldTutorial.h"
#include "game/tutorial/Tutorial.h"
#include "heroes/HeroesController.h"
#include "hud/Curtain.h"
#include "platform/display/Filter.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/motion/SkeletonData.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/BackKey.h"
#include "shop/VIPController.h"

#include <nlohmann/json.hpp>

// Besides those of the board.
static const std::vector<std::string> PACKS{"CommonElements",    "CommonElementsBox", "ScreenGameBg",
                                            "CoolZuntAnimation", "VictoryAnimation",  "Tutorial"};

GameScreen::GameScreen() : _companions(makeComponent<Companions>()) {
    setViewClassNames("ScreenGameV", "ScreenGameH");
    _settings.onExit = [this] { exit(); };
}

GameScreen::~GameScreen() = default;

std::vector<std::string> GameScreen::additionalPackNames() {
    std::vector<std::string> names =
        Companions::packNames(getModel<LevelsModel>()->getLevelById(arguments().level).get());
    names.insert(names.begin(), PACKS.begin(), PACKS.end());
    for (const BoardArt::Source& source : BoardArt::SOURCES)
        names.push_back(source.pack);
    return names;
}

// The level

void GameScreen::assignView() {
    _boardPlace = std::make_shared<Container>();
    displayContainer()->add(_boardPlace);
    _progressBar = makeComponent<GameFieldProgressBar>(*getController<GameScoreController>());
    _progressBar->setViewObject(getViewChildByPath("Elements.ProgressBar"));
    _companions->setViewObject(viewObject());
    if (!isRebuildingView() || !_board)
        createGameField();
    if (_board)
        showGameField();

    displayContainer()->add(getViewChildByPath("SettingsButtonsGame")); // above the board
    _settings.setViewObject(getViewChildByPath("SettingsButtonsGame.PanelSettings"));
    _settings.opensWith(attach<ZButton>("SettingsButtonsGame.BtnSettings"));
    auto* lessons = getController<Tutorial>();
    keep(lessons->on(Tutorial::SHOW_TUTORIAL, [this] { _settings.exitButton()->setEnabled(false); }));
    keep(lessons->on(Tutorial::HIDE_TUTORIAL, [this] { _settings.exitButton()->setEnabled(true); }));
    hideForLater();
    // A level is not left with a booster in hand.
    auto* boosters = getController<BoostersController>();
    keep(boosters->on(BoostersController::ASK_BOOSTER_CONFIRM,
                      [this] { part("SettingsButtonsGame").setVisible(false); }));
    keep(boosters->on(BoostersController::BOOSTER_DESTROYED,
                      [this] { part("SettingsButtonsGame").setVisible(true); }));

    auto* play = getController<TQSwapGamePlayController>();
    keep(getController<GameController>()->on(GameController::RESTART_GAME, [this] { restartGame(); }));
    keep(dialogManager()->on(DialogConstants::SHOW_START, [play](Dialog* dialog) {
        if (dialog->isModal())
            play->pauseGame();
    }));
    keep(dialogManager()->on(DialogConstants::DIALOGS_QUEUE_COMPLETE, [play] { play->resumeGame(); }));
    keep(systemManager()->stage()->on(DisplayObject::TOUCH, [this](const Touch& touch) { touched(touch); }));
    if (auto* backKey = getController<BackKey>())
        keep(backKey->on(BackKey::PRESSED, [this, backKey, boosters] {
            if (!dialogManager()->currentDialog()) {
                backKey->stopEvent();
                boosters->currentBooster() ? boosters->cancelUsingBooster() : exit();
            }
        }));
}

// A VIP has more of each level, and friends help a player who can't get past one.
static void addHelp(GameFieldModel& board) {
    constexpr int ADD_MOVES = 3, ADD_TIME = 15;
    SystemManager& system = *SystemManager::getInstance();
    const bool isTimed = board.levelType() == LevelType::TIME;
    if (const auto* vip = system.getController<VIPController>())
        board.setCount(board.count() + (isTimed ? vip->bonusTime() : vip->bonusMoves()));
    const MePlayerModel& player = system.getController<PlayerController>()->mePlayerModel();
    if (player.jammedHelp == 1 && player.level() == board.id())
        board.setCount(board.count() + (isTimed ? ADD_TIME : ADD_MOVES));
}

void GameScreen::createGameField() {
    auto model = getModel<LevelsModel>()->generateGameSessionModel(arguments().level);
    if (!model)
        return;
    Log::info(LOG, "Current play level :", model->id());
    addHelp(*model);
    _board = std::make_unique<GameBoard>(*systemManager(), model);
    if (auto* heroes = getController<HeroesController>())
        heroes->helpLevel(*model, *getController<GameScoreController>());
    _boardListeners.clear();
    _boardListeners.push_back(model->on(TQSwapGamePlayController::GOALS_REACHED,
                                        [] { getController<GameController>()->keepWin(); }));
    _boardListeners.push_back(model->on(BaseGameFieldEvent::GAME_IS_WON, [this] { gameWon(); }));
    _boardListeners.push_back(
        model->on(BaseGameFieldEvent::GAME_IS_LOST, [] { getController<GameController>()->gameLose(); }));
    _boardListeners.push_back(model->on(BaseGameFieldEvent::GAME_NO_COMBINATIONS,
                                        [] { getController<GameController>()->gameStuck(); }));
}

void GameScreen::showGameField() {
    auto art = BoardArt::load(*assetManager());
    auto model = getModel<LevelsModel>()->gameSessionFieldModel();
    _counterPanel = makeComponent<UICounterPanel>(model, assetManager());
    _counterPanel->setViewObject(viewObject());
    _progressBar->showBoard(model);
    _board->show(_boardPlace, std::move(art), _counterPanel->panelTimeMoves());
    _companions->join(*_board, assetManager());
    if (_board->isPlaying()) // the phone was turned
        _board->play();
}

void GameScreen::showTutorial() {
    auto* lessons = getController<Tutorial>();
    if (_board && lessons->hasFieldTutorial(_board->model()))
        lessons->createTutorial(std::make_shared<GameFieldTutorial>(*lessons, *this));
}

void GameScreen::restartGame() {
    getController<Tutorial>()->destroyTutorial();
    _counterPanel->dispose();
    _companions->leave();
    _board->hide();
    _board.reset();
    createGameField();
    showGameField();
    centerDialog();
    showTutorial();
    _board->play();
}

void GameScreen::gameWon() {
    const int score = getController<GameScoreController>()->currentScore();
    getController<GameController>()->gameWin(score,
                                             getModel<LevelsModel>()->getStars(_board->model().id(), score));
}

// The picture goes with the view. The level goes, too, unless the view is only built anew.
void GameScreen::unassignView() {
    auto* lessons = getController<Tutorial>();
    if (!isRebuildingView())
        lessons->destroyTutorial();
    else if (lessons->hasAnyTutorial())
        lessons->getCurrentTutorial()->leaveView();
    _settings.setViewObject(nullptr);
    _companions->setViewObject(nullptr);
    _progressBar.reset();
    if (_board) {
        _counterPanel.reset();
        _board->hide();
    }
    if (!isRebuildingView()) {
        _boardListeners.clear();
        _board.reset();
        getModel<LevelsModel>()->clearGameSessionModel();
    }
    if (_background && !isRebuildingView())
        std::exchange(_background, nullptr)->removeFromParent(true);
}

void GameScreen::onShowComplete() {
    audioManager()->stopAll();
    audioManager()->playMusic(AudioName::GAME_MUSIC, true);
    // The gems unfold while the curtain opens.
    if (_board && !_board->isPlaying()) {
        showTutorial();
        clock().call(dialogManager()->currentDialog() ? BetweenScreensMediator::HIDE_DELAY : 0,
                     forView([this] { _board->play(); }));
    }
}

// The buttons

// What nobody serves yet, and what is shown only at its time.
void GameScreen::hideForLater() {
    for (const char* name : {"BtnVideo", "PanelCoins"})
        part(name).setVisible(false);
}

// A touch anywhere else closes the settings.
void GameScreen::touched(const Touch& touch) {
    const bool isInside =
        part("SettingsButtonsGame").bounds().contains(part("SettingsButtonsGame").toLocal(touch.global));
    if (touch.phase == TouchPhase::BEGAN && !isInside)
        _settings.close();
    // A lesson says what may be aimed at.
    const auto* lessons = getController<Tutorial>();
    if (_board && (!lessons->hasAnyTutorial() || lessons->tutorialHitTest(touch.global)))
        _board->touchedAnywhere(touch);
}

// Who has won only waits for the victory, and a lesson is not left.
void GameScreen::exit() {
    const bool isWon = _board && _board->model().countAfterWin() >= 0;
    if (!dialogManager()->currentDialog() && !isWon && !getController<Tutorial>()->hasAnyTutorial())
        dialogManager()->show(LeaveLevel{});
}

// The layout

void GameScreen::centerDialog() {
    const ResizeManager& screen = *resizeManager();
    const Point size{static_cast<float>(screen.stageWidth()), static_cast<float>(screen.stageHeight())};
    showBackground(size);
    viewObject()->setPosition({std::trunc((size.x - guiView()->size().x) / 2), 0});
    // The rows below the board stay at the lower edge.
    constexpr float MARGIN = 28;
    const float bottom = size.y / screen.appScale() - MARGIN;
    for (const char* row : {"Boosters", "SpellPers", "BtnVideo"})
        part(row).setY(bottom - part(row).height());
    if (!_board || !_board->view())
        return;
    fitBoard();
    _counterPanel->arrange();
    if (auto* lesson = getController<Tutorial>()->getCurrentTutorial())
        lesson->onResize();
}

// Where the screen lies, the board stands between the panels, where it stands, below the hero.
void GameScreen::fitBoard() {
    const DisplayObject& row = part("SpellPers");
    const float middle = guiView()->size().x / viewObject()->scaleX() / 2;
    float left = 0, top = 70;
    if (resizeManager()->isPortraitOrientation()) {
        const Rect hero = part("PersPosition.ContainerPers").bounds(viewObject().get());
        top = hero.bottom() * 1.1f;
    } else {
        const Rect goals = part("Elements.PanelIngrid").bounds(viewObject().get());
        left = goals.right();
    }
    _board->view()->resize({left, top, 2 * (middle - left), row.y() - row.height() / 4 - top});
}

void GameScreen::showBackground(Point size) {
    if (!_background)
        _background = assetManager()->getImage("ImageScreenGameBg");
    if (!_background)
        return;
    viewContainer()->insert(_background, 0);
    _background->setScale(1);
    _background->setScale(std::max(size.x / _background->width(), size.y / _background->height()));
}
