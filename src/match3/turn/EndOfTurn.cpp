/*
 * Runs the steps at the end of a turn from one table, whose rows pair a step with its method after
 * a move and, for a few, after a booster. The add methods register the rows with a StepController,
 * and LevelTurns calls `run` when a step comes up. A method changes the board or queues a command
 * and then hands control back, through nextStep or through a fall or search that returns to the
 * table when its cascade has ended. A path that did neither would leave the turn standing still.
 */
#include "match3/turn/EndOfTurn.h"

#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/gems/PizzaGemModel.h"
#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/board/machinery/LongField.h"
#include "match3/board/machinery/PlatformsModel.h"
#include "match3/board/machinery/ReedController.h"
#include "match3/board/machinery/TimerBombModel.h"
#include "match3/mechanics/boss/AddBlockElementsCommand.h"
#include "match3/mechanics/boss/ColorizeCellsCommand.h"
#include "match3/mechanics/boss/DestroyCellsCommand.h"
#include "match3/mechanics/obstacles/BugMoveCommand.h"
#include "match3/mechanics/obstacles/BugSpawnCommand.h"
#include "match3/mechanics/obstacles/FlyingCellsCommand.h"
#include "match3/mechanics/obstacles/GunsActivateCommand.h"
#include "match3/mechanics/obstacles/ReedGeneratorCommand.h"
#include "match3/mechanics/obstacles/WitchGunsActivateCommand.h"
#include "match3/turn/LevelTurns.h"
#include "match3/turn/ShowCommand.h"

#include <algorithm>

// A row without afterMove is registered as skipped, and one without afterBooster is not registered
// for boosters at all, because `run` calls the pointer without checking it.
struct EndOfTurn::Entry {
    TurnStep step;
    void (EndOfTurn::*afterMove)();
    void (EndOfTurn::*afterBooster)() = nullptr; // a booster or a hero's skill has only a few of them
};

// The order matters in places: guns shoot before they turn and lose their charge, and timer bombs
// count down before checkLoose looks at them.
const EndOfTurn::Entry EndOfTurn::STEPS[] = {
    {StepType::SHOW_PRAISE_WORDS_STEP, nullptr}, // skipped, because there are no such words yet
    {StepType::CHECK_BOSS_SKILLS_STEP, &EndOfTurn::useBossSkill},
    {StepType::CHECK_GUN_ACTIVATE_STEP, &EndOfTurn::activateGuns, &EndOfTurn::activateGuns},
    {StepType::CHECK_GUN_ROTATE_STEP, &EndOfTurn::rotateGuns, &EndOfTurn::rotateShotGuns},
    {StepType::CHECK_GUN_RESET_STEP, &EndOfTurn::resetGuns, &EndOfTurn::resetGuns},
    {StepType::ROTATE_PIZZA_STEP, &EndOfTurn::rotatePizzas},
    {StepType::CHECK_MOVE_PLATFORM_STEP, &EndOfTurn::movePlatforms},
    {StepType::CHECK_WITCH_GUN_ACTIVATE_STEP, &EndOfTurn::activateWitchGuns},
    {StepType::CHECK_MOVE_BUG_STEP, &EndOfTurn::moveBugs},
    {StepType::CHECK_SPAWN_BUG_STEP, &EndOfTurn::spawnBugs},
    {StepType::CHECK_REED_ELEMENT_STEP, &EndOfTurn::growReeds},
    {StepType::CHECK_MOVE_FIELD_STEP, &EndOfTurn::moveField, &EndOfTurn::moveField},
    {StepType::CHECK_TIMER_BOMBS_STEP, &EndOfTurn::countTimerBombs},
    {StepType::CHECK_LOOSE_STEP, &EndOfTurn::checkLoose},
};

// A step's place in the table is its priority.
void EndOfTurn::addMoveSteps(StepController& steps) {
    // The distance from the start of the table is the index, so the praise words get 0, the boss 1
    // and the last row 13.
    for (const Entry& entry : STEPS)
        steps.addNewStep(entry.step, static_cast<int>(&entry - STEPS), !entry.afterMove);
    // One past the last row, so that the turn closes after the other steps have passed.
    steps.addNewStep(StepType::COMPLETE_CASCADE_STEP, std::size(STEPS));
}

void EndOfTurn::addBoosterSteps(StepController& steps) {
    // The priorities stay those of the whole table: 2, 3 and 4 for the guns and 11 for the field.
    for (const Entry& entry : STEPS)
        if (entry.afterBooster)
            steps.addNewStep(entry.step, static_cast<int>(&entry - STEPS));
}

void EndOfTurn::run(TurnStep step, bool isAfterBooster) {
    // The step must be in the table, since the row found is used unchecked. LevelTurns takes out
    // its own steps before it calls this.
    const Entry& entry = *std::ranges::find(STEPS, step, &Entry::step);
    (this->*(isAfterBooster ? entry.afterBooster : entry.afterMove))();
}

void EndOfTurn::useCommand(std::shared_ptr<BaseGameCommand> command, TurnStep nextStep) {
    _turns.useCommand(std::move(command), [this, nextStep](bool) { _turns.runStep(nextStep); });
}

// The boss

static std::shared_ptr<BaseGameCommand> commandFor(BossSkillInfoVO& skill) {
    if (skill.skillId == BossConstants::DESTROY_SKILL)
        return std::make_shared<DestroyCellsCommand>(skill);
    if (skill.skillId == BossConstants::COLORIZE_SKILL)
        return std::make_shared<ColorizeCellsCommand>(skill);
    // The bomb blocker ends up here too. Regeneration does not, because useBossSkill handles it
    // without a command.
    return std::make_shared<AddBlockElementsCommand>(skill);
}

// A booster does not shorten the cooldown, because this row has no method for boosters.
void EndOfTurn::useBossSkill() {
    BossLevelModel* boss = _board.bossLevelModel();
    if (boss)
        boss->changeBossCooldown(-1);
    if (!boss || boss->cooldownCounter() > 0)
        return _turns.nextStep();
    if (boss->skillId() != BossConstants::REGENERATION_SKILL)
        return _turns.useCommand(commandFor(boss->skill), [this](bool) { completeBossSkill(); });
    boss->hitBoss(-boss->skill.count);
    completeBossSkill();
}

// Adds the whole cooldown before the turn goes on, so a counter at 0 with a cooldown of 3 stands
// at 3 again.
void EndOfTurn::completeBossSkill() {
    BossLevelModel& boss = *_board.bossLevelModel();
    boss.changeBossCooldown(boss.cooldown());
    if (boss.skillId() == BossConstants::REGENERATION_SKILL ||
        boss.skillId() == BossConstants::BOMB_BLOCKER_SKILL)
        _turns.nextStep();
    else
        _turns.runStep(StepType::START_FALLING_STEP);
}

// Guns

void EndOfTurn::activateGuns() {
    if (!_board.gunsController().hasGuns())
        return _turns.runStep(StepType::END_CASCADE_STEP);
    _turns.countCascade();
    // Starts another volley as long as the last one shot something and activated guns are left;
    // only then do gems fall.
    _turns.useCommand(std::make_shared<GunsActivateCommand>(), [this](bool anyShot) {
        // Guns may have charged others.
        if (anyShot && _board.gunsController().hasActivatedGuns())
            activateGuns();
        else
            _turns.runStep(StepType::START_FALLING_STEP);
    });
}

void EndOfTurn::rotateGuns() {
    for (const auto& gun : _board.gunsController().guns())
        _board.gunsController().rotateGun(*gun);
    _turns.nextStep();
}

void EndOfTurn::rotateShotGuns() {
    for (const auto& gun : _board.gunsController().guns())
        _board.gunsController().rotateShootedGuns(*gun);
    _turns.nextStep();
}

// Goes on through endCascade and not nextStep, so a win is checked before the rest of the table
// runs.
void EndOfTurn::resetGuns() {
    for (const auto& gun : _board.gunsController().guns())
        gun->resetCharge();
    _turns.runStep(StepType::END_CASCADE_STEP);
}

// The search sees the board as the guns left it. The fall is left to moveBugs, the next row.
void EndOfTurn::activateWitchGuns() {
    if (_board.gunsController().hasWitchGuns())
        useCommand(std::make_shared<WitchGunsActivateCommand>(), StepType::SEARCH_COMBINATIONS_STEP);
    else
        _turns.runStep(StepType::SEARCH_COMBINATIONS_STEP);
}

// What moves and grows

void EndOfTurn::rotatePizzas() {
    // The check of the type is what makes the cast valid. Pizzas behind closed doors do not turn.
    for (const CellModel* cell : _board.cells())
        if (cell->gem() && cell->gem()->type() == GemTypes::PIZZA && !cell->isInClosedByDoorsArea())
            static_cast<PizzaGemModel*>(cell->gem())->rotate();
    _turns.nextStep();
}

void EndOfTurn::movePlatforms() {
    if (!_board.platformsModel().hasAnyPlatformToMoveThisTurn())
        return _turns.nextStep();
    // Asked for before the platforms fly, so that the guns step is due again once the cascade they
    // start has ended.
    _turns.repeatGunsStep();
    useCommand(std::make_shared<FlyingCellsCommand>(), StepType::START_FALLING_STEP);
}

// Gems fall after this step even on a board without bugs, because witch guns may have made room.
void EndOfTurn::moveBugs() {
    const bool hasBugs = std::ranges::any_of(_board.cells(), [](const CellModel* cell) {
        return cell->gem() && cell->gem()->subType() == GemSubType::BUG;
    });
    if (hasBugs)
        useCommand(std::make_shared<BugMoveCommand>(), StepType::START_FALLING_STEP);
    else
        _turns.runStep(StepType::START_FALLING_STEP);
}

void EndOfTurn::spawnBugs() {
    // Spawning changes to the next row directly, without a fall in between.
    if (_board.hasGemModelGenerator() && _board.gemModelGenerator().bugSpawnSettings())
        _turns.useCommand(std::make_shared<BugSpawnCommand>(), [this](bool) { _turns.nextStep(); });
    else
        _turns.nextStep();
}

void EndOfTurn::growReeds() {
    const ReedController& reeds = _board.reedController();
    if (reeds.hasAnyReed() && reeds.canGrowNow())
        useCommand(std::make_shared<ReedGeneratorCommand>(), StepType::START_FALLING_STEP);
    else
        _turns.nextStep();
}

void EndOfTurn::moveField() {
    static constexpr double SECONDS_BEFORE_SLIDE = 0.5;
    if (_board.longField().checkForMove())
        _board.moveField();
    // The flag is read and cleared in one go, so one slide is shown once. When the cascade after
    // it comes back to this step, the flag is false unless the field has moved again.
    if (!std::exchange(_board.hasMoved, false))
        return _turns.runStep(StepType::END_CASCADE_STEP);
    auto slide = std::make_shared<ShowCommand>(&IGameFieldView::showWindowMove, SECONDS_BEFORE_SLIDE);
    // If a listener ends the level during the announcement, no further step may start.
    _turns.useCommand(std::move(slide), [this](bool) {
        if (_turns.announce(BaseGameFieldEvent::GAME_ALL_OBJECTIVES_CHANGE_BY_LONG_FIELD))
            _turns.runStep(StepType::START_FALLING_STEP);
    });
}

void EndOfTurn::countTimerBombs() {
    // Happens before checkLoose, so a bomb that runs out with this move loses the level in the
    // same turn.
    _turns.timerBombs().modifyTimerBombsCount(-1);
    _turns.nextStep();
}

void EndOfTurn::checkLoose() {
    // endCascade has asked for a win before this row is reached, so goals met with the last move
    // are noticed before a count of 0 loses the level.
    if (_board.count() <= 0 || _board.timerBombModel().checkTimerBombsFinish())
        _turns.stopGame(BaseGameFieldEvent::GAME_IS_LOST);
    else
        _turns.nextStep();
}
