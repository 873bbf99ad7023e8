// The turns of one level: waits for a swap, plays what it matches until nothing falls any more, lets guns,
// platforms, bugs, reeds and bosses have their turn, and says when the level is won or lost.
//
// Everything on a board speaks while it is being worked on, and whoever hears it may leave the level. Then
// `end` stops what waits, and what runs comes to its end on a board that nobody plays any more.
#pragma once

#include "match3/actions/FieldActionsModel.h"
#include "match3/mechanics/queue/GameCommandsMap.h"
#include "match3/mechanics/queue/StepController.h"
#include "match3/turn/GameScoreController.h"
#include "platform/display/Touch.h"

#include <functional>
#include <map>
#include <memory>
#include <typeindex>
#include <vector>

class BaseBoosterCommand;
class ChainInteractiveEntityCommand;
class TQSwapWaitMatchCommand;

// What the game around a level does for its turns. All but the actions may be none.
struct TurnHelpers {
    std::function<void(bool)> setTouchable; // false from a move until its turn is over
    std::function<void()> activateTutorial; // each time the board waits for a swap
    std::function<void(const GemCombinationModel&)> chargeCurrentHeroSkill;
    GameScoreController* score = nullptr;
    FieldActionsModel fieldActions;
};

class LevelTurns {
public:
    LevelTurns(std::shared_ptr<GameFieldModel> board, IGameFieldView* view, Clock& clock,
               TurnHelpers& helpers);

    // Begins, or goes on from the board as it stands.
    void start();
    // For good. Keep it until the call that brought this about is over.
    void end();
    // As if nothing had been played; the board stays as it is.
    void reset();
    // Ends the running command and drops those that wait.
    void clear();
    void setView(IGameFieldView* view) { _game.view = view; }
    void pause();
    void resume();

    GameCommandsMap& commands() { return *_commands; }
    TQSwapWaitMatchCommand* swapCommand() const;
    ChainInteractiveEntityCommand* chainCommand() const;
    // From now on another command takes the place of each of this type.
    using MakeCommand = std::function<std::shared_ptr<BaseGameCommand>()>;
    void adaptCommand(std::type_index command, MakeCommand replacement);

    // False while the board is busy.
    bool runBooster(std::shared_ptr<BaseBoosterCommand> command);
    bool lockBoosters() const { return _now.lockBoosters; }
    bool isBonusGame() const { return _now.isBonusGame; }

    void hitBoss(const GemCombinationModel& combination);
    void addGameCount(int count, bool goOn);
    void modifyTimerBombsCount(int delta);
    void explodeAvailableBomb(std::function<void()> complete);

private:
    // A level of one colour would match for ever.
    static constexpr int MAX_CASCADES = 300;

    // How far the game has come.
    struct Progress {
        bool isFirstRun = true;  // until the first turn: ready-made matches are recoloured, not played
        bool isWaiting = false;  // for the player's move, and for nothing else
        bool isTurnDone = false; // the swap was made and counted
        bool isBugMove = true;   // bugs have moved in this turn
        bool isStopped = false;  // nothing goes on before `resume`
        bool isGameFinish = false;
        bool isWinGame = false;
        bool isBonusGame = false;
        bool isAllSupersDestroyed = false;
        bool lockBoosters = false;
        bool isBoosterApply = false; // the running cascade is that of a booster or skill
        int cascades = 0;            // since the last move
    };

    GameFieldModel& board() const { return *_board; }
    // A swap was accepted and is being shown.
    bool isSwapping() const;
    // Says it to the board's listeners. False when one of them ended the level.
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

    TurnHelpers& _helpers;
    std::shared_ptr<GameFieldModel> _board;
    CombinationsModel _combinations;
    GameSession _game;
    std::unique_ptr<GameCommandsMap> _commands; // none once it is over
    std::map<std::type_index, MakeCommand> _adapted;
    StepController _stepController;
    StepController _boosterStepController;
    Listener _boosterCancel;
    Progress _now;
    bool _isPaused = false;
    bool _isOver = false;
    std::vector<GemPtr> _bombsInTurn; // timer bombs that were there when the board began to wait
    int _timerBombsMax = 0;           // as the level says
    int _prevTimerBombs = 0;          // when the move was counted
};
