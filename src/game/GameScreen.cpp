#include "game/GameScreen.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/layouts/VisibleBounds.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "game/VideoAdsController.h"
#include "game/boosters/BoostersController.h"
#include "game/figures/LevelFigures.h"
#include "game/ruler/GameFieldProgressBar.h"
#include "game/screen/BoardControls.h"
#include "game/screen/UICounterPanel.h"
#include "game/screen/VideoContinueButton.h"
#include "game/tutorial/GameFieldTutorial.h"
#include "game/tutorial/TutorialController.h"
#include "heroes/SkillsController.h"
#include "hud/dialogs/Curtain.h"
#include "hud/panels/CoinsPanel.h"
#include "hud/panels/MapInterfaces.h"
#include "hud/panels/SettingsPanel.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/motion/SkeletonData.h"
#include "player/PlayerController.h"
#include "player/TopListService.h"
#include "resource/ConstantsAsset.h"
#include "services/BackKey.h"
#include "services/CurrentMobile.h"
#include "shop/VIPController.h"

#include <nlohmann/json.hpp>

// The packs that every level needs besides those of the board.
static const std::vector<std::string> PACKS{ConstantsAsset::COMMON_ELEMENTS,
                                            ConstantsAsset::COMMON_ELEMENTS_BOX,
                                            "ScreenGameBg",
                                            "CoolZuntAnimation",
                                            "VictoryAnimation",
                                            ConstantsAsset::TUTORIAL};

GameScreen::GameScreen()
    : _controls(makeComponent<BoardControls>()),
      _settings(makeComponent<SettingsPanel>([this] { exit(); })) {
    setViewClassNames("ScreenGameV", "ScreenGameH", "ScreenGame");
}

// The land that the map shows, counted from 1.
static int mapLocationIndex() {
    return SystemManager::getInstance()->getController<IMapController>()->currentLocationId() + 1;
}

std::vector<std::string> GameScreen::additionalPackNames() {
    std::vector<std::string> names =
        LevelFigures::packNames(getModel<LevelsModel>()->getLevelById(arguments().level).get());
    names.insert(names.begin(), PACKS.begin(), PACKS.end());
    for (const BoardArt::Source& source : BoardArt::SOURCES)
        names.push_back(source.pack);
    names.insert(names.end(), {"AnimBooster", "HeroSkins", "EnemySkins", "PopupConnectionLost"});
    if (!Device::isMobile()) // the faces and the bars are built from a phone's drawings everywhere
        names.insert(names.end(), {"ScreenGameV", "ScreenGameH"});
    const int land = std::max(1, mapLocationIndex()); // the first level comes before the map
    names.push_back(IMapController::bossPack(land));
    if (land > 1) // the first land's sky is the screen's own background
        names.push_back("LocationSky_" + std::to_string(land));
    return names;
}

// The level

void GameScreen::beginShowing() {
    _levelTop = arguments().levelTop;
    // A dialog may also be closed while a turned phone loads the other view.
    auto* play = getController<TQSwapGamePlayController>();
    keepForShowing(dialogManager()->on(DialogConstants::SHOW_START, [play](Dialog* dialog) {
        if (dialog->isModal())
            play->pauseGame();
    }));
    keepForShowing(
        dialogManager()->on(DialogConstants::DIALOGS_QUEUE_COMPLETE, [play] { play->resumeGame(); }));
    keepForShowing(
        getController<GameController>()->on(GameController::RESTART_GAME, [this] { restartGame(); }));
    keepForShowing(resizeManager()->on(ResizeManager::RESIZE, [this] {
        if (_background && !viewObject())
            showBackground();
    }));
    _isRebuildDue = _isExitDue = false;
}

void GameScreen::assignView() {
    dialogManager()->hide<SisterGameStrip>(true);
    if (!hasComeIn())
        spinnerManager()->hide(); // whatever the map waited for must not cover the level
    Log::log(LOG, this, "assigView::locationIndex", mapLocationIndex());
    _boardPlace = std::make_shared<Container>();
    displayContainer()->add(_boardPlace);
    _progressBar = makeComponent<GameFieldProgressBar>(*getController<GameScoreController>(), assetManager());
    _progressBar->setViewObject(getViewChildByPath("Elements.ProgressBar"));
    _controls->setViewObject(viewObject());
    if (!isRebuildingView() || !_board)
        createGameField();
    if (_board) {
        showGameField();
        showFriendsScores();
    }
    addButtons();
    followTouches();
    keep(_controls->on(BoardControls::BOARD_RESTS, [this] { doWhatIsDue(); }));
}

// A VIP has more of each level, and friends help a player who can't get past one.
static void addHelp(GameFieldModel& board) {
    constexpr int MOST_BONUS = 9999; // whatever the server says, the count must not overflow
    SystemManager& system = *SystemManager::getInstance();
    const bool isTimed = board.levelType() == LevelType::TIME;
    const VIPController& vip = *system.getController<VIPController>();
    board.setCount(board.count() + std::clamp(isTimed ? vip.bonusTime() : vip.bonusMoves(), 0, MOST_BONUS));
    const MePlayerModel& player = system.getController<PlayerController>()->mePlayerModel();
    if (player.jammedHelp == 1 && player.level() == board.id())
        board.setCount(board.count() + (isTimed ? player.ADD_TIME : player.ADD_MOVES));
}

void GameScreen::createGameField() {
    _board.reset(); // First, because the end of a board ends the play, also that of the next one.
    auto model = getModel<LevelsModel>()->generateGameSessionModel(arguments().level);
    if (!model)
        return;
    Log::info(LOG, this, "Current play level :", model->id());
    addHelp(*model);
    _board = std::make_unique<GameBoard>(*systemManager(), model);
    getController<HeroesController>()->helpLevel(*model, *getController<GameScoreController>());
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
    _figures = makeComponent<LevelFigures>(assetManager(), *model);
    _figures->setViewObject(viewObject());
    _controls->join(*_board->view(), assetManager(), _figures->hasHero());
    _videoButton = makeComponent<VideoContinueButton>(
        *model, getController<VideoAdsController>()->canShowInDialog<PlayLevel>());
    _videoButton->setViewObject(getViewChildByPath("BtnVideo"));
    if (_board->hasBegun()) // the phone was turned
        _board->play();
}

// A guest has nobody to be compared with. After a login the scores can be asked for once the friends are
// known.
void GameScreen::showFriendsScores() {
    const SocialManager& network = mobile().socialManager();
    if (!network.isNoSocialNetwork())
        return _progressBar->showPeople(_levelTop ? *_levelTop : Json::array());
    keep(getController<PlayerController>()->on(
        PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE, [this, &network] {
            if (network.isNoSocialNetwork() || !_board)
                return;
            auto show = forView([this](std::shared_ptr<const Json> levelTop) {
                _levelTop = std::move(levelTop);
                _progressBar->showPeople(*_levelTop);
            });
            TopListService::downloadLevelTop(_board->model().id(), std::move(show));
        }));
}

void GameScreen::hideGameField() {
    _videoButton.reset();
    _controls->leave();
    _figures.reset();
    _counterPanel.reset();
    _board->hide();
}

void GameScreen::showTutorial() {
    auto* lessons = getController<TutorialController>();
    if (_board && lessons->hasFieldTutorial(_board->model()))
        lessons->createTutorial(std::make_shared<GameFieldTutorial>(*lessons, *this));
    getController<SkillsController>()->updateHeroActiveSkill();
}

void GameScreen::restartGame() {
    getController<TutorialController>()->destroyTutorial();
    // While a turned phone loads the other view, that one will begin with the new board.
    if (!viewObject())
        return _board.reset();
    hideGameField();
    createGameField();
    showGameField();
    placeParts();
    showTutorial();
    _board->play();
}

void GameScreen::gameWon() {
    const GameFieldModel& board = _board->model();
    const int score = getController<GameScoreController>()->currentScore();
    const int stars = getModel<LevelsModel>()->getStars(board.id(), score);
    Log::log(LOG, this, "Win game params: score", score, "targets", Json(board.scoreTargets()).dump(),
             "stars", stars);
    getController<GameController>()->gameWin(score, stars);
}

// The view is built anew, for a turned phone or other art, only when the board rests and no lesson goes on.
void GameScreen::recreateView() {
    _isRebuildDue = _controls->isBoardBusy() || hasLesson();
    if (!_isRebuildDue)
        Screen::recreateView();
}

// Whoever tells of the board's rest is still in the middle of it.
void GameScreen::doWhatIsDue() {
    if (_isRebuildDue || _isExitDue)
        clock().call(0, forShowing([this] {
                         if (_isRebuildDue)
                             recreateView();
                         if (std::exchange(_isExitDue, false))
                             exit();
                     }));
}

// The map may have made a lesson of its own by the time that this screen is taken down.
bool GameScreen::hasLesson() const {
    const CustomTutorial* lesson = getController<TutorialController>()->getCurrentTutorial();
    return lesson && lesson->tutorialLocation() == CustomTutorial::LOCATION_LEVEL;
}

// The picture goes with the view. The level goes, too, unless the view is only built anew.
void GameScreen::unassignView() {
    if (hasLesson())
        getController<TutorialController>()->destroyTutorial();
    if (_board)
        hideGameField();
    _settings->setViewObject(nullptr);
    _controls->setViewObject(nullptr);
    _progressBar.reset();
    if (!isRebuildingView())
        endLevel();
}

// A screen that is left while the turned phone loads has no view any more that would end the level.
void GameScreen::endShowing() {
    if (!viewObject())
        endLevel();
}

void GameScreen::endLevel() {
    getController<SkillsController>()->endLevel();
    _boardListeners.clear();
    _board.reset();
    getModel<LevelsModel>()->clearGameSessionModel();
    if (_background)
        std::exchange(_background, nullptr)->removeFromParent(true);
}

void GameScreen::showStart() {
    if (_videoButton)
        _videoButton->checkForVideoAds();
}

void GameScreen::onShowComplete() {
    if (!hasComeIn())
        audioManager()->stopAll();
    playMusic(AudioName::GAME_MUSIC);
    // The gems unfold while the curtain opens.
    if (_board && !_board->hasBegun()) {
        showTutorial();
        clock().call(dialogManager()->currentDialog() ? BetweenScreensMediator::HIDE_DELAY : 0,
                     forView([this] { _board->play(); }));
    }
}

// The buttons

void GameScreen::addButtons() {
    displayContainer()->add(getViewChildByPath("SettingsButtonsGame")); // above the board
    _settings->setViewObject(getViewChildByPath("SettingsButtonsGame.PanelSettings"));
    _settingsButton = &attach<ZButton>("SettingsButtonsGame.BtnSettings");
    _settings->opensWith(*_settingsButton);
    _coins = &attach<CoinsPanel>("PanelCoins");
    showCoinsInsteadOfSettings(false);

    auto* lessons = getController<TutorialController>();
    keep(lessons->on(TutorialController::SHOW_TUTORIAL, [this] { enableButtons(false); }));
    keep(lessons->on(TutorialController::HIDE_TUTORIAL, [this] {
        enableButtons(true);
        doWhatIsDue();
    }));
    // The skills show their true charges again once the lesson is gone.
    keep(lessons->on(TutorialController::COMPLETE_TUTORIAL, [this] {
        clock().call(0, forView([] { getController<SkillsController>()->updateHeroActiveSkill(); }));
    }));
    // The settings and their way out are hidden while a booster is aimed.
    auto* boosters = getController<BoostersController>();
    keep(boosters->on(BoostersController::ASK_BOOSTER_CONFIRM,
                      [this] { part("SettingsButtonsGame").setVisible(false); }));
    for (const auto& end : {BoostersController::BOOSTER_CONFIRM, BoostersController::BOOSTER_CANCEL})
        keep(boosters->on(end, [this] { part("SettingsButtonsGame").setVisible(true); }));
    auto* backKey = getController<BackKey>();
    keep(backKey->on(BackKey::PRESSED, [this, backKey, boosters] {
        if (dialogManager()->currentDialog())
            return;
        backKey->stopEvent();
        boosters->currentBooster() ? boosters->cancelUsingBooster() : exit();
    }));
}

void GameScreen::enableButtons(bool isEnabled) {
    for (ZButton* button :
         {_settings->exitButton(), _settingsButton, static_cast<ZButton*>(_videoButton.get())})
        if (button)
            button->setEnabled(isEnabled);
    _coins->setEnabled(isEnabled);
}

void GameScreen::showCoinsInsteadOfSettings(bool areCoinsShown) {
    if (!viewObject())
        return;
    part("PanelCoins").setVisible(areCoinsShown);
    part("SettingsButtonsGame.BtnSettings").setVisible(!areCoinsShown);
}

void GameScreen::followTouches() {
    keep(systemManager()->stage()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        if (_board && _board->touched(touch))
            systemManager()->stage()->stopEvent();
    }));
}

// A level can't be left once it is won or lost, nor during a lesson. Gems that still fall may win it.
void GameScreen::exit() {
    _isExitDue = _controls->isBoardBusy() || getController<TQSwapGamePlayController>()->isSwapping();
    if (!_isExitDue && !dialogManager()->currentDialog() && getController<GameController>()->canLeave() &&
        !hasLesson())
        dialogManager()->show(LeaveLevel{});
}

// The layout

// The height of the row of buttons below the board. They are larger where the phone is held upright.
static float rowHeight() {
    const bool isUpright = SystemManager::getInstance()->resizeManager()->isPortraitOrientation();
    return (isUpright ? 263 : 188) * Device::qualityCoeff();
}

static Point screenSize() {
    const ResizeManager& screen = *SystemManager::getInstance()->resizeManager();
    return {static_cast<float>(screen.stageWidth()), static_cast<float>(screen.stageHeight())};
}

void GameScreen::placeParts() {
    const Point size = screenSize();
    showBackground();
    viewObject()->setPosition({std::trunc((size.x - guiView()->size().x) / 2), 0});
    // The rows below the board stay at the lower edge.
    const float margin = 28 * Device::qualityCoeff();
    const float bottom = size.y / resizeManager()->appScale() - margin;
    for (const char* row : {"Boosters", "SpellPers", "SkillHint", "BtnVideo"})
        part(row).setY(bottom - rowHeight());
    if (!_board || !_board->view())
        return;
    centreButtons();
    fitBoard();
    _counterPanel->arrange();
    if (hasLesson())
        getController<TutorialController>()->getCurrentTutorial()->onResize();
}

// Held upright, the boosters and skills that there are stand in the middle.
void GameScreen::centreButtons() {
    if (!resizeManager()->isPortraitOrientation() || part("BtnVideo").visible())
        return;
    const DisplayObject* view = viewObject().get();
    const Rect buttons = visibleBounds(part("Boosters"), view).united(visibleBounds(part("SpellPers"), view));
    const float way = guiView()->size().x / view->scaleX() / 2 - buttons.center().x;
    for (const char* row : {"Boosters", "SpellPers", "SkillHint"})
        part(row).setX(part(row).x() + way);
}

// In landscape the board stands between the panels, in portrait below the hero.
void GameScreen::fitBoard() {
    const DisplayObject& row = part("SpellPers");
    const float middle = guiView()->size().x / viewObject()->scaleX() / 2;
    float left = 0, top = 70 * Device::qualityCoeff();
    if (guiView()->size().y > guiView()->size().x) {
        const Rect hero = part("PersPosition.ContainerPers").bounds(viewObject().get());
        top = hero.bottom() * 1.1f;
    } else {
        const Rect goals = part("Elements.PanelIngrid").bounds(viewObject().get());
        left = goals.right();
    }
    _board->view()->resize({left, top, 2 * (middle - left), row.y() - rowHeight() / 4 - top});
}

void GameScreen::showBackground() {
    for (const char* name : {"ImageLandBg", "ImageScreenGameBg"})
        if (!_background && assetManager()->getTexture(name)) {
            _background = assetManager()->getImage(name);
            _background->setName(name);
        }
    if (!_background)
        return;
    viewContainer()->insert(_background, 0);
    const Point size = screenSize();
    _background->setScale(1);
    _background->setScale(std::max(size.x / _background->width(), size.y / _background->height()));
}
