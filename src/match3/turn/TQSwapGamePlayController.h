// Plays levels, one at a time, for the game around them: it keeps the session, the kinds of boosters and
// skills, and turns what is played into score and damage. How the turns of a level go is in LevelTurns.
#pragma once

#include "match3/actions/FieldActionsModel.h"
#include "match3/turn/GameScoreController.h"
#include "match3/turn/LevelTurns.h"
#include "platform/display/Touch.h"

#include <map>
#include <string>

class TQSwapGamePlayController : public EventDispatcher {
public:
    static constexpr const char* LOG = "basegameplaycontroller";

    // Sent by the board as soon as its goals are reached. The moves that are left may still be celebrated.
    static constexpr Event<> GOALS_REACHED{"goalsReached"};
    // Sent by this controller: lessons begin with the first, and heroes' skills are charged by the second.
    static constexpr Event<> WAITS_FOR_SWAP{"waitsForSwap"};
    static constexpr Event<const GemCombinationModel*> COMBINATION_PLAYED{"combinationPlayed"};

    explicit TQSwapGamePlayController(
        Clock& clock, std::shared_ptr<FieldActionFactory> actions = std::make_shared<FieldActionFactory>())
        : _clock(clock),
          _fieldActions(std::move(actions)) {}
    ~TQSwapGamePlayController() override;

    // The first one stays.
    void setScoreController(GameScoreController& score);
    FieldActionsModel& fieldActions() { return _fieldActions; }

    // A game session is one play of a level. What happens in it is sent by the board and by all that stands
    // on it, and whoever hears it may end the session there and then. Outside a session the calls below do
    // nothing.
    void runGameSession(std::shared_ptr<GameFieldModel> board, IGameFieldView* view = nullptr);
    void clearGameSession();
    bool isGameRuning() const { return _level != nullptr; }
    // After `inject` it goes on from the board as it stands.
    void startGame();
    void restartGame();
    // Ends the running command and drops those that wait.
    void clear();
    // Another picture, or none. What the old one was showing is cleared.
    void inject(IGameFieldView* view);

    void pauseGame();
    // Does nothing once the level has ended, nor while it waits for a move and none is left.
    void resumeGame();

    // A finger, with the cell of the board under it, or none. True when nobody else is to hear of it.
    bool touch(const Touch& touch, CellModel* cell);
    bool isWaiting() const { return _level && _level->isWaiting(); } // from WAITS_FOR_SWAP on
    // Waits for the player's move; none while anything else goes on.
    TQSwapWaitMatchCommand* swapCommand() const { return _level ? _level->swapCommand() : nullptr; }
    // A move was accepted, and is shown before the board plays it.
    bool isSwapping() const { return _level && _level->isSwapping(); }
    // Lets the player draw a chain; none while anything else goes on.
    ChainInteractiveEntityCommand* chainCommand() const { return _level ? _level->chainCommand() : nullptr; }
    GameCommandsMap* getGameCommandsMap() const { return _level ? &_level->commands() : nullptr; }
    // From now on in this session, another command takes the place of each of this type.
    void adaptCommand(std::type_index command, LevelTurns::MakeCommand replacement);

    // The first maker of an id stays; an empty one is refused with an exception.
    using MakeBooster = std::function<std::shared_ptr<BaseBoosterCommand>()>;
    void addBoosterType(const std::string& id, MakeBooster make);
    // A booster or a hero's skill plays without counting as a move. None is started while the board is busy
    // or paused, nor for an unknown id.
    std::shared_ptr<BaseBoosterCommand> runBoosterOrSkillCommand(const std::string& id);
    bool runBoosterOrSkillCommand(std::shared_ptr<BaseBoosterCommand> command);
    bool lockBoosters() const { return _level && _level->lockBoosters(); }
    // A won level turns the moves left into special gems.
    bool isBonusGame() const { return _level && _level->isBonusGame(); }

    // Goes on after a loss: with so many moves where none are left, and so much more time for timer bombs.
    void addGameCount(int count, bool resume = true);
    void modifyTimerBombsCount(int delta);
    // The last blast of a level that a timer bomb ended. Calls back once, also when the view is built anew
    // meanwhile.
    void explodeAvailableBomb(std::function<void()> complete);

private:
    friend class LevelTurns; // reports each combination as it is played

    void countCombination(const LevelTurns& level, const GemCombinationModel& combination);
    void hitBoss(const GemCombinationModel& combination);
    void completeBlast();

    Clock& _clock;
    FieldActionsModel _fieldActions;
    GameScoreController* _score = nullptr;
    Listener _scoreListener;
    std::map<std::string, MakeBooster> _boosterTypes;
    std::shared_ptr<LevelTurns> _level;     // none outside a session
    decltype(BoardContext::log) _log;       // that of the last board
    GemPtr _exploded;                       // the timer bomb whose blast has ended the level
    std::function<void()> _onBlastComplete; // while that is shown
};
