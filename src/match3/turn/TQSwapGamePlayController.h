// Plays levels turn by turn: waits for a swap, plays what it matches until nothing falls any more, lets guns,
// platforms, bugs, reeds and bosses have their turn, and says when a level is won or lost. One level at a
// time.
#pragma once

#include "match3/actions/FieldActionsModel.h"
#include "match3/mechanics/GameCommandsMap.h"
#include "match3/mechanics/StepController.h"
#include "match3/turn/GameScoreController.h"
#include "platform/Touch.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

class BaseBoosterCommand;
class ChainInteractiveEntityCommand;
class TQSwapWaitMatchCommand;

class TQSwapGamePlayController {
public:
    explicit TQSwapGamePlayController(Clock& clock);
    ~TQSwapGamePlayController();

    // What the game around the board does for a turn. Each may be none.
    std::function<void(bool)> setTouchable; // false from a move until its turn is over
    std::function<void()> activateTutorial; // each time the board waits for a swap
    std::function<void(const GemCombinationModel&)> chargeCurrentHeroSkill;

    // The first one stays.
    void setScoreController(GameScoreController& score);
    // Its `animate` plays combinations where there is a view.
    FieldActionsModel& fieldActions() { return _fieldActions; }

    // A game session is one play of a level. What happens in it is said by the board, and a listener may end
    // the session there and then.
    void runGameSession(std::shared_ptr<GameFieldModel> board, IGameFieldView* view = nullptr);
    void clearGameSession();
    bool isGameRuning() const { return _session != nullptr; }
    // After `clear` and `inject` it goes on from the board as it stands.
    void startGame();
    void restartGame();
    // Ends the running command and drops those that wait.
    void clear();
    void inject(IGameFieldView* view);

    void pauseGame();
    // Does nothing once the level has ended, nor while it waits for a move and none is left.
    void resumeGame();

    // A finger on the board, with the cell under it, or none.
    void touch(TouchPhase phase, CellModel* cell, Point global);
    // Waits for the player's move; none while anything else goes on.
    TQSwapWaitMatchCommand* swapCommand() const;
    // Lets the player draw a chain; none while anything else goes on.
    ChainInteractiveEntityCommand* chainCommand() const;
    // None outside a session.
    GameCommandsMap* getGameCommandsMap() const;
    // From now on in this session, another command takes the place of each of this type.
    using MakeCommand = std::function<std::shared_ptr<BaseGameCommand>()>;
    void adaptCommand(std::type_index command, MakeCommand replacement);

    // A booster or a hero's skill plays without counting as a move. False while the board is busy.
    bool runBoosterOrSkillCommand(std::shared_ptr<BaseBoosterCommand> command);
    // The same for those who know only its id. The first command of an id stays.
    bool runBoosterOrSkillCommand(const std::string& id);
    void addBoosterType(const std::string& id, std::function<std::shared_ptr<BaseBoosterCommand>()> make);
    bool lockBoosters() const { return _now.lockBoosters; }
    // A won level turns the moves left into special gems.
    bool isBonusGame() const { return _now.isBonusGame; }

    // Goes on after a loss: with so many moves where none are left, and so much more time for timer bombs.
    void addGameCount(int count, bool resume = true);
    void modifyTimerBombsCount(int delta);
    // The last blast of a level that a timer bomb ended.
    void explodeAvailableBomb(std::function<void()> complete);

private:
    // A level of one colour would match for ever.
    static constexpr int MAX_CASCADES = 300;

    struct Session {
        Session(std::shared_ptr<GameFieldModel> model, Clock& clock, IGameFieldView* view)
            : board(std::move(model)),
              combinations(*board),
              game{*board, combinations, clock, view, {}, {}},
              commands(std::make_unique<GameCommandsMap>(game)) {}

        std::shared_ptr<GameFieldModel> board;
        CombinationsModel combinations;
        GameSession game;
        std::unique_ptr<GameCommandsMap> commands;
        std::map<std::type_index, MakeCommand> adapted;
    };

    // How far the game has come.
    struct Progress {
        bool isFirstRun = true;  // until the first turn: ready-made matches are recoloured, not played
        bool isWaiting = false;  // for the player's move, and for nothing else
        bool isTurnDone = false; // the swap was made and counted
        bool isBugMove = true;   // bugs have moved in this turn
        bool isStopped = false;  // nothing goes on before `resumeGame`
        bool isGameFinish = false;
        bool isWinGame = false;
        bool isBonusGame = false;
        bool isAllSupersDestroyed = false;
        bool lockBoosters = false;
        bool isBoosterApply = false; // the running cascade is that of a booster or skill
        int cascades = 0;            // since the last move
    };

    GameFieldModel& board() const { return *_session->board; }
    CombinationsModel& combinations() const { return _session->combinations; }
    // A swap was accepted and is being shown.
    bool isSwapping() const;
    // Says it to the board's listeners. False when one of them ended the session.
    bool tell(const Event<>& event);
    void lockTouches(bool lock);
    void useCommand(std::shared_ptr<BaseGameCommand> command, std::function<void(bool)> then);
    // Both controllers: each step goes on by itself, now or after its commands.
    bool processStepChange(int step);
    bool processBoosterStepChance(int step);
    void logStep(const char* prefix, int step) const;
    void next() { _stepController.runNextStaticStep(); }
    void nextBoosterStep();

    // The cascade
    void startFalling();
    void afterFall();
    void removeButterflies();
    void startSearch();
    void searchCombinations();
    bool findCombinations();
    std::shared_ptr<BaseGameCommand> makePlayback();
    void collectCombination(const GemCombinationModel& combination);
    void endCascade();

    // The turn
    void completeCascade();
    void startTurn();
    void afterMoveCheck(bool canMove);
    void waitForSwap();
    void countMove();
    void stopGame(const Event<>& event);

    // The end of a turn
    void activateGuns();
    void resetGuns();
    void rotatePizzas();
    void movePlatforms();
    void activateWitchGuns();
    void moveBugs();
    void spawnBugs();
    void growReeds();
    void moveField();
    void checkLoose();
    void collectTimerBombs();
    void limitTimerBombs();

    // A won level
    bool checkWin();
    bool isVictory();
    void celebrate();
    void createBombs();
    void activateAllSupers();

    void applyBoosterComplete();
    void cancelBooster();

    void checkBossSkills();
    void completeBossSkill();
    void hitBoss(const GemCombinationModel& combination);

    Clock& _clock;
    FieldActionsModel _fieldActions;
    StepController _stepController;
    StepController _boosterStepController;
    GameScoreController* _scoreController = nullptr;
    Listener _scoreListener;
    Listener _boosterCancel;
    std::map<std::string, std::function<std::shared_ptr<BaseBoosterCommand>()>> _boosterTypes;
    std::shared_ptr<Session> _session;
    Progress _now;
    bool _isGamePaused = false;
    std::vector<GemPtr> _bombsInTurn; // timer bombs that were there when the board began to wait
    int _timerBombsMax = 0;           // as the level says
    int _prevTimerBombs = 0;          // when the move was counted
};
