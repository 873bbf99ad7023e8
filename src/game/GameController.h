// Runs a level from the moment the player chooses it until the map is back: shows it, tells the server, and
// says to the rest of the game how it went.
#pragma once

#include "core/Lock.h"
#include "game/Attempt.h"
#include "game/Celebration.h"
#include "game/GameModel.h"
#include "platform/basics/Event.h"

class GameFieldModel;
class GameServerManager;
class HeroesController;
class LevelsModel;
class MePlayerModel;
class SkillsController;
class TQSwapGamePlayController;

class GameController : public EventDispatcher {
public:
    static constexpr const char* LOG = "GameController";
    static constexpr Event<> GAME_STARTED{"GameController.GameStarted"};
    static constexpr Event<> RESTART_GAME{"[GameControllerEvent]::restartGame"};
    static constexpr Event<> EXIT_GAME{"[GameControllerEvent]::exitGame"};
    // A win is celebrated: {"user_level": [{"level", "score", "stars"}]}.
    static constexpr Event<Json> UPDATE_MAP{"[GameControllerEvent]::updateMap"};
    // These are sent along with the statistics. A level is lost once the player has declined to go on.
    static constexpr Event<Json> TRACK_START_GAME{"[GameControllerEvent]::trackStartGame"},
        TRACK_WIN_GAME{"[GameControllerEvent]::trackWinGame"},
        TRACK_LOSE_GAME{"[GameControllerEvent]::trackLoseGame"},
        TRACK_ABORT_GAME{"[GameControllerEvent]::trackAbortGame"};
    static constexpr Event<> BEAT_FRIEND_RECORD_REQUESTED{"[GameControllerEvent]::beatFriendRecordRequested"},
        BEAT_FRIEND_RECORD_RECEIVED{"[GameControllerEvent]::beatFriendRecordReceived"};

    explicit GameController(SystemManager& systemManager);

    // `levelTop` holds the scores of friends, where they are known. False for a level that doesn't exist.
    bool startGame(int level, std::shared_ptr<const Json> levelTop = nullptr);
    void restartGame();
    // Back to the map without a win. A level that is not lost counts as abandoned.
    void exitGame(bool isLost = false);

    // Called by the game screen.
    void keepWin(); // the goals are reached: from now on the win is the player's, whatever comes
    void gameWin(int points, int stars);
    void gameLose();  // the moves are used up, or a bomb's time
    void gameStuck(); // no move is possible

    // Goes on after the moves, or the seconds, have run out.
    void addGameCount(int count);
    bool isAskedFriend = false; // the one free help of this attempt was given
    bool isGameWasLostByTimerOfBomb() const;
    void giveUp();                // the player doesn't want to go on: the level is lost
    void explodeAvailableBombs(); // the blast that ends a level lost to a bomb

    const LevelPlayedInfoVO& lastLevelPlayedInfoVO();
    int lastLevelPlayed() { return lastLevelPlayedInfoVO().level; }
    bool isLastLevelWon() { return lastLevelPlayedInfoVO().isWon; }
    int currentLevel() const; // the one that is played, or the player's
    bool canPay() const;      // whoever plays has a life, or endless ones
    bool canLeave() const;    // a level runs that is neither won nor lost
    int loseCount() const { return _gameModel.loseCount(); }

    // For a screen that shows level 1 by itself. Nothing in the game uses it yet.
    void firstStartGame(const Json& levelTop);

private:
    void gameShown();
    void trackStart();
    int loadingSeconds() const; // since the player wanted to start, repeat or leave a level
    void endGame(LevelEnd end);
    void playerCame();
    void chooseHero();
    void takePower();
    void turnBack();
    void trackMissionFailed();
    void showDefeat(bool isOverCombination = false);
    TypeKey mapScreen() const; // the player comes from it, and goes back to it
    void whenShown(TypeKey screen, std::function<void()> function);
    LevelsModel& levels() const;
    GameServerManager& server() const;
    MePlayerModel& player() const;
    HeroesController* heroes() const;     // none where there are no heroes
    SkillsController* skills() const;     // none either
    GameFieldModel* sessionBoard() const; // none while no level is played

    SystemManager& _systemManager;
    TQSwapGamePlayController& _play;
    GameModel _gameModel;
    std::optional<PlayerID> _player;              // who plays; none before the first has come
    Attempt _attempt;                             // the present one, or the last
    std::shared_ptr<const Json> _currentLevelTop; // the friends' scores there; never null
    Celebration _celebration;
    Listener _screenListener, _failureListener, _skillListener, _playerListener;
    Hold _touchHold, _backHold; // from a bomb's loss until the defeat is told
    Alive _alive, _whileInLevel;
};
