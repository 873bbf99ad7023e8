/*
 * Carries one attempt at a level through its stages, COMING, PLAYED, then LOST or OVER, with its
 * level and payer in _attempt. startGame() asks for the level's screen and gameShown() begins the
 * play once that is there; from then on the game screen reports a win, a loss or a stuck board. A
 * win that counts, a repeat and an exit all pass through endGame(), which closes the attempt for
 * the skills and the model. The player may change at any moment: playerCame() then decides whether
 * the attempt still counts, and isStrange marks one that doesn't.
 */
#include "game/GameController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/AfterVictory.h"
#include "game/LevelStatistics.h"
#include "game/LevelsModel.h"
#include "game/tutorial/TutorialController.h"
#include "heroes/SkillsController.h"
#include "match3/board/machinery/TimerBombModel.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "player/PlayerController.h"
#include "server/CacheService.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "services/BackKey.h"

#include <nlohmann/json.hpp>

#include <cmath>
#include <ranges>

// An empty list in place of null, so that _currentLevelTop can be dereferenced where no scores are
// known.
static std::shared_ptr<const Json> noScores() {
    return std::make_shared<Json>(Json::array());
}

GameController::GameController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _play(*systemManager.getController<TQSwapGamePlayController>()),
      _gameModel(systemManager),
      _currentLevelTop(noScores()),
      _celebration(systemManager, *this) {
    _play.setScoreController(*systemManager.getController<GameScoreController>());
    // When a screen can't be shown, the wait for it is called off as well, or a later showing
    // would still begin the level.
    _failureListener = systemManager.screenManager()->on(ScreenManager::SHOW_FAILED, [this] {
        _screenListener.stop();
        _attempt.stage = Attempt::OVER;
    });
    _playerListener = systemManager.getController<PlayerController>()->on(PlayerController::AUTH_COMPLETE,
                                                                          [this] { playerCame(); });
    if (skills())
        _skillListener = skills()->on(HeroSkillEvent::ACTIVATION_START, [this](const HeroSkillUse& use) {
            LevelStatistics::trackHeroSkill(_systemManager, use);
        });
}

LevelsModel& GameController::levels() const {
    return *_systemManager.getModel<LevelsModel>();
}

HeroesController* GameController::heroes() const {
    return _systemManager.getController<HeroesController>();
}

SkillsController* GameController::skills() const {
    return _systemManager.getController<SkillsController>();
}

GameFieldModel* GameController::sessionBoard() const {
    return levels().gameSessionFieldModel().get();
}

GameServerManager& GameController::server() const {
    return _systemManager.getController<ServerConnection>()->gameServerManager();
}

MePlayerModel& GameController::player() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel();
}

int GameController::currentLevel() const {
    return sessionBoard() ? sessionBoard()->id() : player().level();
}

// Before anything was played in this run, it is the level that the player has come to.
const LevelPlayedInfoVO& GameController::lastLevelPlayedInfoVO() {
    if (_attempt.level == 0)
        _attempt.level = player().level();
    return _attempt;
}

bool GameController::canPay() const {
    return player().hasLife() || player().isInfiniteLife();
}

bool GameController::canLeave() const {
    // countAfterWin() stays below zero until the level is won, so a won level that plays out its
    // end can't be left.
    return _attempt.stage == Attempt::PLAYED && sessionBoard() && sessionBoard()->countAfterWin() < 0;
}

// The present screen may be built anew before the next one is there.
void GameController::whenShown(TypeKey screen, std::function<void()> function) {
    // There is one listener for all waits: a new call replaces the one before, and only the screen
    // asked for last is waited for.
    _screenListener = _systemManager.screenManager()->on(
        DialogConstants::SHOW_COMPLETE, [this, screen, function = std::move(function)](const Dialog* shown) {
            if (shown->request().type() != screen)
                return;
            // The wait ends before the function runs, so that a new wait which the function may
            // begin isn't stopped with it.
            _screenListener.stop();
            function();
        });
}

TypeKey GameController::mapScreen() const {
    return _gameModel.isInEventLocation() ? TypeKey::of<EventLocation>() : TypeKey::of<Lobby>();
}

// What one player has won, chosen or begun is nothing to the next. A level that runs goes on, as theirs where
// they could have begun it.
void GameController::playerCame() {
    // `last` is empty when the first player of this run comes. The test further down relies on
    // that: a first arrival is never turned back.
    const std::optional<PlayerID> last = std::exchange(_player, server().player());
    if (_player == last)
        return;
    _gameModel.forgetLosses();
    _celebration.playerCame();
    if (heroes() && !heroes()->getActivatedHero().empty())
        chooseHero();
    _currentLevelTop = noScores();
    const GameFieldModel* board = sessionBoard();
    // No level runs and none is on its way, so the attempt kept here is a finished one of somebody
    // else's and is forgotten.
    if (!board && _attempt.stage != Attempt::COMING) {
        _attempt = {};
        return;
    }
    // The level must be open to the newcomer, and they must have paid for this attempt themselves
    // or be able to pay now.
    const bool isOpen = _systemManager.dialogManager()->isRight({.level = _attempt.level}) &&
                        (_attempt.payer == _player || canPay());
    // Past the return above, a missing board means COMING, so `board` can't be null in this
    // branch. A level on the screen runs on and is only marked, also when it is won already, since
    // that win was the former player's. One that is still loading is turned back or gets the
    // newcomer's own power.
    if (_attempt.stage != Attempt::COMING)
        _attempt.isStrange = !isOpen || board->countAfterWin() >= 0;
    else if (last && !isOpen)
        return turnBack();
    else
        takePower();
    // Answers to what was asked for the former player must not reach the skills of this one.
    _whileInLevel.reset();
    if (skills())
        skills()->playerCame();
}

// Whoever has chosen nobody, or a hero whom they lack, takes the newest one along, and the cat before there
// is any.
void GameController::chooseHero() {
    if (!heroes() || heroes()->getAvailabilityHero(heroes()->getActivatedHero()))
        return;
    const HeroTypes::Hero* newest = HeroTypes::find(heroes()->modelHeroes().latestHeroID());
    heroes()->setActivatedHero(newest ? newest->name : HeroTypes::CAT_NAME);
}

// What was bought against the level's villain waits in the player's save.
void GameController::takePower() {
    // The powers are kept under the level's number as text: for level 40 it is the entry "40".
    // endGame() sets the damage back to 0.
    const Json& powers = ObjectUtil::valueOf(server().getOfflineSave(), saveSections::BOSS_POWER);
    if (heroes())
        heroes()->setExtraBossDamage(ObjectUtil::integer(powers, std::to_string(_attempt.level)));
}

// The start

bool GameController::startGame(int level, std::shared_ptr<const Json> levelTop) {
    // Stands before any change, so a refused start leaves the present attempt as it was.
    if (!levels().getLevelById(level)) {
        Log::error(LOG, this, "(startGame) there is no level", level);
        return false;
    }
    if (auto* lessons = _systemManager.getController<TutorialController>())
        lessons->destroyTutorial();
    isAskedFriend = false;
    // Compares with the attempt before, so it must precede the new one. Without given scores, a
    // repeat of level 12 keeps the list, while going from 12 to 13 empties it.
    if (levelTop || level != _attempt.level)
        _currentLevelTop = levelTop ? std::move(levelTop) : noScores();
    // The last attempt's result counts until this one ends.
    _attempt = {{.level = level, .isWon = _attempt.isWon}, Attempt::COMING};
    _attempt.loadingSince = _systemManager.clock().now();
    levels().unlockLevel = 0;
    chooseHero();
    takePower();
    // The wait is set up before the screen is asked for, so that its showing can't be missed.
    whenShown(TypeKey::of<PlayLevel>(), [this] { gameShown(); });
    _systemManager.screenManager()->show(PlayLevel{level, _currentLevelTop});
    return true;
}

// Before the level can be seen somebody else has come, who may not play it.
void GameController::turnBack() {
    // Otherwise the wait for the level's screen would go on, and a late showing would start the
    // level after all.
    _screenListener.stop();
    _attempt = {};
    _systemManager.screenManager()->show(ShowRequest(mapScreen()));
}

void GameController::gameShown() {
    // The answer may come when another level is played.
    _whileInLevel.reset();
    _attempt.stage = Attempt::PLAYED;
    // playerCame() and keepWin() compare this with the present player to see who bore the cost of
    // the attempt.
    _attempt.payer = _player;
    if (skills())
        skills()->beginLevel();
    _gameModel.startGame(_attempt.level, *_currentLevelTop,
                         _whileInLevel.guard([this](const ServerAnswer& answer) {
                             if (skills())
                                 skills()->parseCurrentHeroActiveSkillsValues(answer.data);
                         }));
    if (const GameFieldModel* board = sessionBoard()) {
        const auto* lessons = _systemManager.getController<TutorialController>();
        _attempt.levelType = board->levelType();
        _attempt.hasTutorial = lessons && lessons->hasFieldTutorial(*board);
        trackStart();
    }
    dispatch(GAME_STARTED);
}

int GameController::loadingSeconds() const {
    // Fractions are cut off: after 3.9 seconds it is 3, which trackStart() sends as 3000.
    return static_cast<int>(_systemManager.clock().now() - _attempt.loadingSince);
}

void GameController::trackStart() {
    LevelStatistics::trackMissionStarted(_systemManager, loadingSeconds());
    dispatch(TRACK_START_GAME,
             Json{{"lastLevelPlayed", lastLevelPlayed()}, {"loadingTime", 1000 * loadingSeconds()}});
}

// The end

void GameController::keepWin() {
    // The goals may be reached while the player is being asked about leaving, and a won level is
    // not to be left.
    _systemManager.dialogManager()->hide<LeaveLevel>();
    if (_attempt.isStrange)
        return;
    const int score = _systemManager.getController<GameScoreController>()->currentScore();
    // Noted with the score so far; gameWin() notes the win again with the points and stars of the
    // end.
    const NewWin& win =
        _celebration.noteWin(score, levels().getStars(currentLevel(), score), _currentLevelTop);
    // A win brings back the life that the level has cost, so whoever took it over pays first.
    if (std::exchange(_attempt.payer, _player) != _player)
        _gameModel.startGame(win.level, *_currentLevelTop);
    server().keepWin({{"id", win.level}, {"score", win.points}, {"stars", win.stars}});
}

// 3, 5 and 8 become "3;5;8"; no numbers at all give an empty text.
static std::string joined(const auto& numbers) {
    std::string text;
    for (int number : numbers)
        text += (text.empty() ? "" : ";") + std::to_string(number);
    return text;
}

// The server keeps what the hero's skills are charged with until the next level.
void GameController::endGame(LevelEnd end) {
    _celebration.attemptEnded();
    // Where there are skills there must be heroes too, as heroes() is used here without a test.
    if (skills()) {
        skills()->deactivateSkill();
        heroes()->setExtraBossDamage(0);
        const std::map<int, int> charges = skills()->getCurrentHeroActiveSkillsValues();
        // Both texts walk the same map in the same order, so they match by position: {2: 10, 5: 0}
        // gives "2;5" and "10;0".
        end.skillIDs = joined(std::views::keys(charges));
        end.skillCharges = joined(std::views::values(charges));
    }
    // A strange attempt is closed for the skills, but the model never hears of its result.
    if (!_attempt.isStrange)
        _gameModel.endGame(end);
}

void GameController::gameWin(int points, int stars) {
    _attempt.stage = Attempt::OVER;
    // The map comes back all the same, but the win is neither noted nor tracked for whoever plays
    // now.
    if (_attempt.isStrange)
        return _systemManager.screenManager()->show(ShowRequest(mapScreen()));
    const NewWin win = _celebration.noteWin(points, stars, _currentLevelTop);
    _attempt.isWon = true;
    LevelStatistics::trackMissionWin(_systemManager);
    dispatch(TRACK_WIN_GAME, Json{{"lastLevelPlayed", lastLevelPlayed()},
                                  {"countAfterWin", sessionBoard()->countAfterWin()}});
    levels().setPassedLevelVOVec(Json::array({win.progress()}));
    // A win starts the count of repeats afresh; restartGame() and exitGame() raise it.
    levels().resetLevelReplayAmount(win.level);
    if (auto* cache = _systemManager.getController<CacheService>())
        cache->updateTopScore(win.level, false, win.points, player().socialID());
    AfterVictory::unlockBossAchievement(_systemManager, win.level);
    // From here no late answer may change the charges that endGame() is about to read.
    _whileInLevel.reset();
    endGame({win.level, win.points, win.stars, true});
    _systemManager.screenManager()->show(ShowRequest(mapScreen()));
}

void GameController::gameLose() {
    // To be called only while a session runs. The kind of level is asked first, so a level on time
    // offers seconds even if a bomb has run out too.
    const GameFieldModel& board = *sessionBoard();
    const char* offer = board.levelType() == LevelType::TIME ? "plus_time15"
                        : isGameWasLostByTimerOfBomb()       ? "plus5_oil_bomb"
                                                             : "plus5";
    _systemManager.dialogManager()->show(OutOfMoves{board.id(), offer});
}

void GameController::giveUp() {
    constexpr double SECONDS_BEFORE_BLAST = 1;
    // canLeave() is false from here on, though the blast and the news of the defeat are still to
    // come.
    _attempt.stage = Attempt::LOST;
    trackMissionFailed();
    if (isGameWasLostByTimerOfBomb()) {
        // Both holds are members because they must outlast this call: they cover the second before
        // the blast, the blast itself and the second after it, until explodeAvailableBombs() lets
        // go.
        _touchHold = _systemManager.touchLock().hold("a bomb's blast");
        if (auto* backKey = _systemManager.getController<BackKey>())
            _backHold = backKey->hold("a bomb's blast");
        _systemManager.clock().call(SECONDS_BEFORE_BLAST, _alive.guard([this] { explodeAvailableBombs(); }));
    } else if (_gameModel.isInEventLocation())
        exitGame(true);
    else
        showDefeat();
}

void GameController::gameStuck() {
    // An event location shows no defeat, here as in giveUp(): the player goes straight back to its
    // map.
    if (_gameModel.isInEventLocation())
        return exitGame(true);
    _attempt.stage = Attempt::LOST;
    Log::error(LOG, this, "!!!!!!!!!!!!!!!!!!!!!!!!gameFieldModel_GAME_NO_COMBINATIONS");
    showDefeat(true);
}

void GameController::showDefeat(bool isOverCombination) {
    if (const GameFieldModel* board = sessionBoard())
        _systemManager.dialogManager()->show(
            Defeat{board->id(), board->checkIsBossLevel(), isOverCombination});
}

bool GameController::isGameWasLostByTimerOfBomb() const {
    return sessionBoard() && sessionBoard()->timerBombModel().checkTimerBombsFinish();
}

void GameController::addGameCount(int count) {
    _play.addGameCount(count);
}

void GameController::explodeAvailableBombs() {
    constexpr double AFTERMATH_SECONDS = 1;
    _play.explodeAvailableBomb(_alive.guard([this] {
        _systemManager.clock().call(AFTERMATH_SECONDS, _alive.guard([this] {
            // Let go before the next dialog or screen comes, which needs the player's touches
            // again.
            _touchHold = _backHold = nullptr;
            if (_gameModel.isInEventLocation())
                exitGame(true);
            else
                showDefeat();
        }));
    }));
}

void GameController::trackMissionFailed() {
    const GameFieldModel* board = sessionBoard();
    if (!board)
        return;
    LevelStatistics::trackMissionFailed(_systemManager);
    dispatch(TRACK_LOSE_GAME, Json{{"lastLevelPlayed", lastLevelPlayed()},
                                   {"completeTasksPercent", board->completeTasksPercent()},
                                   {"moves", board->startCount()}});
}

void GameController::restartGame() {
    GameFieldModel* board = sessionBoard();
    if (!board)
        return;
    isAskedFriend = false;
    _attempt.loadingSince = _systemManager.clock().now();
    levels().increaseLevelReplayAmountByOne(_attempt.level);
    _play.restartGame();
    // Turning NaN into an int is undefined, so it counts as no stars; 2.7 would become 2.
    const int stars = std::isnan(board->stars()) ? 0 : static_cast<int>(board->stars());
    endGame({board->id(), board->points, stars, false});
    chooseHero();
    _attempt.stage = Attempt::PLAYED;
    // This can only clear the mark. An attempt that counted goes on counting, and a strange one
    // counts from now on if the level is open to the present player.
    _attempt.isStrange &= !_systemManager.dialogManager()->isRight({.level = _attempt.level});
    if (!_attempt.isStrange) {
        _attempt.payer = _player;
        // The start is tracked when the answer arrives, so the loading time includes the wait for
        // the server.
        _gameModel.startGame(board->id(), *_currentLevelTop,
                             _whileInLevel.guard([this](const ServerAnswer&) { trackStart(); }));
    }
    dispatch(RESTART_GAME);
}

void GameController::exitGame(bool isLost) {
    GameFieldModel* board = sessionBoard();
    if (!board || board->countAfterWin() >= 0) // a level that is won ends by itself
        return;
    _attempt.stage = Attempt::OVER;
    _attempt.isWon = false;
    _attempt.loadingSince = _systemManager.clock().now();
    // The moves are copied now, because the session may be cleared before the map is there and the
    // event goes out.
    whenShown(mapScreen(), [this, isLost, moves = board->count()] {
        if (!isLost)
            dispatch(TRACK_ABORT_GAME, Json{{"lastLevelPlayed", lastLevelPlayed()},
                                            {"moves", moves},
                                            {"loadingTime", 1000 * loadingSeconds()}});
    });
    _systemManager.screenManager()->show(ShowRequest(mapScreen()));
    const int score = _systemManager.getController<GameScoreController>()->currentScore();
    _whileInLevel.reset();
    endGame({board->id(), score, 0, false});
    if (!isLost)
        LevelStatistics::trackMissionAbandoned(_systemManager);
    levels().increaseLevelReplayAmountByOne(_attempt.level);
    dispatch(EXIT_GAME);
    // The session goes last, since `board` points into it and is still read for endGame() above.
    _play.clear();
    _play.clearGameSession();
}

void GameController::firstStartGame(const Json& levelTop) {
    _gameModel.startGame(1, levelTop);
    _attempt.loadingSince = _systemManager.clock().now();
    // Has to precede trackStart(), which reports the level out of _attempt. As the clock was set
    // just before, the loading time comes out at about 0.
    _attempt.level = 1;
    trackStart();
}
