// Plays levels, one at a time, for the game around them. How the turns of a level go is in LevelTurns.
#pragma once

#include "match3/turn/LevelTurns.h"

#include <map>
#include <string>

class TQSwapGamePlayController {
public:
    // Said by the board as soon as its goals are reached. The moves that are left may still be celebrated.
    static constexpr Event<> GOALS_REACHED{"goalsReached"};

    explicit TQSwapGamePlayController(Clock& clock) : _clock(clock) {}
    ~TQSwapGamePlayController();

    // What the game around the board does for a turn.
    TurnHelpers& helpers() { return _helpers; }
    // The first one stays.
    void setScoreController(GameScoreController& score);
    // Its `animate` plays combinations where there is a view.
    FieldActionsModel& fieldActions() { return _helpers.fieldActions; }

    // A game session is one play of a level. What happens in it is said by the board and by all that stands
    // on it, and whoever hears it may end the session there and then.
    void runGameSession(std::shared_ptr<GameFieldModel> board, IGameFieldView* view = nullptr);
    void clearGameSession();
    bool isGameRuning() const { return _level != nullptr; }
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
    TQSwapWaitMatchCommand* swapCommand() const { return _level ? _level->swapCommand() : nullptr; }
    // Lets the player draw a chain; none while anything else goes on.
    ChainInteractiveEntityCommand* chainCommand() const { return _level ? _level->chainCommand() : nullptr; }
    // None outside a session.
    GameCommandsMap* getGameCommandsMap() const { return _level ? &_level->commands() : nullptr; }
    // From now on in this session, another command takes the place of each of this type.
    void adaptCommand(std::type_index command, LevelTurns::MakeCommand replacement);

    // A booster or a hero's skill plays without counting as a move. False while the board is busy.
    bool runBoosterOrSkillCommand(std::shared_ptr<BaseBoosterCommand> command);
    // The same for those who know only its id. The first command of an id stays.
    bool runBoosterOrSkillCommand(const std::string& id);
    void addBoosterType(const std::string& id, std::function<std::shared_ptr<BaseBoosterCommand>()> make);
    bool lockBoosters() const { return _level && _level->lockBoosters(); }
    // A won level turns the moves left into special gems.
    bool isBonusGame() const { return _level && _level->isBonusGame(); }

    // Goes on after a loss: with so many moves where none are left, and so much more time for timer bombs.
    void addGameCount(int count, bool resume = true);
    void modifyTimerBombsCount(int delta);
    // The last blast of a level that a timer bomb ended.
    void explodeAvailableBomb(std::function<void()> complete);

private:
    Clock& _clock;
    TurnHelpers _helpers;
    Listener _scoreListener;
    std::map<std::string, std::function<std::shared_ptr<BaseBoosterCommand>()>> _boosterTypes;
    std::shared_ptr<LevelTurns> _level; // none outside a session
};
