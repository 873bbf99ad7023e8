// The turns of one level: waits for a swap or a booster, plays what it matches until nothing falls any more,
// and hands over to the end of the turn or to the bonus round.
//
// The board sends events while it is being worked on, and whoever hears one may leave the level. Then `end`
// stops what waits, and what runs comes to its end on a board that nobody plays any more.
#pragma once

#include "match3/mechanics/queue/GameCommandsMap.h"
#include "match3/turn/BonusRound.h"
#include "match3/turn/EndOfTurn.h"
#include "match3/turn/TimerBombTurn.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <typeindex>

class BaseBoosterCommand;
class ChainInteractiveEntityCommand;
class TQSwapGamePlayController;
class TQSwapWaitMatchCommand;

class LevelTurns {
public:
    LevelTurns(TQSwapGamePlayController& controller, std::shared_ptr<GameFieldModel> board, Clock& clock);

    GameFieldModel& board() const { return *_board; }
    IGameFieldView* view() const { return _game.view; }
    void setView(IGameFieldView* view) { _game.view = view; }
    GameCommandsMap& commands() { return *_commands; }
    TimerBombTurn& timerBombs() { return _timerBombs; }

    // Ends the level for good. Keep this object until the call that led here is over.
    void end();
    bool isOver() const { return _isOver; }
    // As if nothing had been played; the board stays as it is.
    void reset();
    // Ends the running command and drops those that wait. What was found leaves the board at once.
    void clear();
    void pause();
    void resume();
    // The level is won or lost, and nothing goes on unless it is reopened and resumed.
    void stopGame(const Event<>& event);
    void reopen() { _isGameFinish = false; }

    // For the player's next move. The command that does so may begin only with the next frame.
    bool isWaiting() const { return _phase == Phase::WAITING && !chainCommand(); }
    bool isSwapping() const; // a swap or a chain was accepted and is being shown
    // The command that waits for the player, if one of that kind does.
    TQSwapWaitMatchCommand* swapCommand() const;
    ChainInteractiveEntityCommand* chainCommand() const;

    // False while the board is busy or paused.
    bool runBooster(std::shared_ptr<BaseBoosterCommand> command);
    bool lockBoosters() const { return _phase == Phase::BOOSTER_AIM || _phase == Phase::BOOSTER_CASCADE; }
    bool isBonusGame() const { return _bonusRound.isBonusGame(); }

    void runStep(TurnStep step) { _stepController.runStep(step); }
    // Runs the next step of the end of the turn.
    void nextStep();
    // Has the guns shoot once more before the end of the turn goes on.
    void repeatGunsStep();

    void useCommand(std::shared_ptr<BaseGameCommand> command, std::function<void(bool)> then);
    // From now on another command takes the place of each of this type.
    using MakeCommand = std::function<std::shared_ptr<BaseGameCommand>()>;
    void adaptCommand(std::type_index command, MakeCommand make) { _adapted[command] = std::move(make); }
    // Sends the event from the board. False when one of its listeners ended the level.
    bool announce(const Event<>& event);

    // A level of one colour would match for ever, so the cascades of one move are counted and cut off.
    void countCascade() { ++_cascades; }
    void resetCascades() { _cascades = 0; }
    bool hasCascadedTooLong() const { return _cascades > MAX_CASCADES; }

private:
    static constexpr int MAX_CASCADES = 300;

    enum class Phase {
        FIRST_FALL,      // matches that the fill left are recoloured, not played
        BETWEEN_TURNS,   // the board looks for a move, and shuffles if there is none
        WAITING,         // for the player's swap or chain
        MOVE_CASCADE,    // the move was counted, and its turn is being played
        BOOSTER_AIM,     // a booster or a skill is in the player's hand
        BOOSTER_CASCADE, // what it did is being played
        STOPPED,         // the level is won or lost
    };

    bool processStepChange(TurnStep step);
    bool processBoosterStepChance(TurnStep step);
    void lockTouches(bool isLocked);

    void startGame();
    void startFalling();
    void afterFall();
    void removeButterflies();
    void startSearch();
    void searchCombinations();
    bool findCombinations();
    void playCombinations();
    void finishCombinations();
    std::shared_ptr<BaseGameCommand> makePlayback();
    void endCascade();

    void completeCascade();
    void startTurn();
    void afterMoveCheck(bool canMove);
    void waitForSwap();
    void countMove();
    void startCascade();

    std::shared_ptr<BaseGameCommand> adapted(std::shared_ptr<BaseGameCommand> command) const;
    void applyBoosterComplete();
    void cancelBooster();

    TQSwapGamePlayController& _controller;
    std::shared_ptr<GameFieldModel> _board;
    CombinationsModel _combinations;
    GameSession _game;
    std::unique_ptr<GameCommandsMap> _commands; // none once it is over
    std::map<std::type_index, MakeCommand> _adapted;
    StepController _stepController, _boosterStepController;
    EndOfTurn _endOfTurn;
    BonusRound _bonusRound{*this};
    TimerBombTurn _timerBombs;
    Listener _boosterCancel;

    Phase _phase = Phase::FIRST_FALL;
    int _cascades = 0;                      // since the last move
    std::optional<BoardVersion> _nothingIn; // the board in which the last search found nothing
    bool _isTouchLocked = false;
    bool _isGameFinish = false;
    bool _isOver = false;
};
