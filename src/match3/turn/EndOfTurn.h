// What happens once nothing matches any more: the boss, guns, platforms, bugs and reeds have their turn, one
// after the other, and each may start new cascades. The table in the other file is their order.
#pragma once

#include "match3/mechanics/queue/StepController.h"

#include <memory>

class BaseGameCommand;
class GameFieldModel;
class LevelTurns;

class EndOfTurn {
public:
    EndOfTurn(LevelTurns& turns, GameFieldModel& board) : _turns(turns), _board(board) {}

    // The steps that follow a move, and the few that follow a booster or a hero's skill.
    static void addMoveSteps(StepController& steps);
    static void addBoosterSteps(StepController& steps);

    // Each step goes on by itself, now or after its commands.
    void run(TurnStep step, bool isAfterBooster);

private:
    struct Entry;
    static const Entry STEPS[];

    void useBossSkill();
    void completeBossSkill();
    void activateGuns();
    void rotateGuns();
    void rotateShotGuns();
    void resetGuns();
    void rotatePizzas();
    void movePlatforms();
    void activateWitchGuns();
    void moveBugs();
    void spawnBugs();
    void growReeds();
    void moveField();
    void countTimerBombs();
    void checkLoose();

    // Runs the command, and then the next step.
    void useCommand(std::shared_ptr<BaseGameCommand> command, TurnStep nextStep);

    LevelTurns& _turns;
    GameFieldModel& _board;
};
