// Plays levels turn by turn: waits for a swap, plays what it matches until nothing falls any more, lets guns,
// platforms, bugs, reeds and bosses have their turn, and says when a level is won or lost. One level at a
// time.
#pragma once

#include "match3/actions/FieldActionsModel.h"
#include "match3/mechanics/GameCommandsMap.h"
#include "match3/mechanics/StepController.h"
#include "match3/turn/GameScoreController.h"

#include <functional>
#include <memory>
#include <vector>

class BaseBoosterCommand;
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
    // Its `animate` is what plays combinations where there is a view.
    FieldActionsModel& fieldActions() { return _fieldActions; }

    // A game session is one play of a level. Listen to the board for what happens in it; a listener may end
    // it.
    void runGameSession(std::shared_ptr<GameFieldModel> board, IGameFieldView* view = nullptr);
    void clearGameSession();
    bool isGameRuning() const { return _session != nullptr; }
    // Starts the game. After `clear` and `inject` it goes on from the board as it stands.
    void startGame();
    void restartGame();
    // Ends the running command and drops those that wait.
    void clear();
    void inject(IGameFieldView* view);

    void pauseGame();
    // Does nothing once the level has ended, nor with no moves left to wait for.
    void resumeGame();
    bool isGamePaused() const { return _isGamePaused; }

    // The command that waits for the player's move; none while anything else goes on.
    TQSwapWaitMatchCommand* swapCommand() const;
    // Of a running session, for what is not a command itself. None outside a session.
    GameCommandsMap* getGameCommandsMap() const;

    // A booster or a hero's skill, which plays without counting as a move. False while another one runs, or
    // while a swap is on its way.
    bool runBoosterOrSkillCommand(std::shared_ptr<BaseBoosterCommand> command);
    bool lockBoosters() const { return _lockBoosters; }

    // True while a won level turns the moves left into special gems.
    bool isBonusGame() const { return _isBonusGame; }

    // Goes on after a loss: with so many moves where none are left, and so much more time for timer bombs.
    void addGameCount(int count, bool resume = true);
    void modifyTimerBombsCount(int delta);
    // The last blast of a level that a timer bomb ended.
    void explodeAvailableBomb(std::function<void()> complete);

private:
    struct Session;

    Clock& _clock;
    FieldActionsModel _fieldActions;
    StepController _stepController;
    StepController _boosterStepController;
    GameScoreController* _scoreController = nullptr;
    Listener _scoreListener;
    std::shared_ptr<Session> _session;
    bool _isGamePaused = false;
    bool _isBonusGame = false;
    bool _lockBoosters = false;
};
