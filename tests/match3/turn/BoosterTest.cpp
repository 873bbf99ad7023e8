// Boosters and heroes' skills between two moves.
#include "Game.h"

#include "match3/board/gems/DoorButton.h"
#include "match3/mechanics/patterns/EraseCellContentPattern.h"
#include "match3/mechanics/patterns/ExplosionPattern.h"
#include "match3/turn/BaseBoosterCommand.h"

#include <gmock/gmock.h>

namespace {

// Clears the row that the player touches.
class RowBooster : public BaseBoosterCommand {
public:
    // Hits what was aimed at, then ends the command; without the second call the booster would
    // stay the current command.
    void apply() override {
        behaviorPattern().apply();
        commandComplete();
    }
    bool shouldPreventTouchEvent() const override { return true; }
    std::string states;

protected:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override {
        return std::make_unique<ExplosionPattern>(session(), ExplosionPattern::HORIZONTAL_EXPLOSION);
    }
    void touchEnd(CellModel* cell, Point global) override {
        // The base class goes first, as it deals with the touched cell. Only then can the pattern
        // work out the row, and apply() hit it.
        BaseBoosterCommand::touchEnd(cell, global);
        behaviorPattern().getTargetCells();
        apply();
    }
    // Leaves a trace for each call, so a test can tell whether a second cancel() did anything.
    void cancelAnimation() override { states += "cancel "; }
};

// Destroys what these cells hold, one after another, as soon as it is taken.
class ErasingBooster : public BaseBoosterCommand {
public:
    explicit ErasingBooster(std::vector<int> cells) : _cells(std::move(cells)) {}

private:
    void executeExt() override {
        // The base class has to start the command before its pattern is used. The cells are then
        // hit without waiting for a touch.
        BaseBoosterCommand::executeExt();
        for (const int cell : _cells)
            behaviorPattern().applyToCell(board().cells()[cell]);
        commandComplete();
    }
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override {
        return std::make_unique<EraseCellContentPattern>(session());
    }

    std::vector<int> _cells;
};

// The gems that go in each blast that this use leads to.
std::vector<size_t> blastsOf(Game& game, std::vector<int> cells) {
    std::vector<size_t> blasts;
    // Listens from before the booster starts until the function returns, so blasts of the whole
    // cascade are collected in the order in which they are played.
    const Listener listener = game.controller.on(
        TQSwapGamePlayController::COMBINATION_PLAYED, [&](const GemCombinationModel* combination) {
            if (GemCombinationType::isTypeOfCombinationActivatedByBomb(combination->type()))
                blasts.push_back(combination->gems().size());
        });
    EXPECT_TRUE(game.controller.runBoosterOrSkillCommand(std::make_shared<ErasingBooster>(std::move(cells))));
    game.run();
    return blasts;
}

}

TEST(Booster, PlaysWithoutCountingAMove) {
    Game game(plainLevel(), 1, Game::View::SLOW);
    game.start().told();
    CellModel& aim = *game.board->cells()[13];
    // Keeps the gem alive after it has left the board, so that its state can still be checked.
    const GemPtr gone = aim.gemPtr();
    const auto booster = std::make_shared<RowBooster>();
    game.controller.addBoosterType("row", [&] { return booster; });
    // A name that is taken keeps its first factory: the command that runs below is still the
    // booster from the line above.
    game.controller.addBoosterType("row", [] { return nullptr; });
    EXPECT_THROW(game.controller.addBoosterType("column", nullptr), std::invalid_argument);
    // The failed registration left nothing behind, so the name is unknown and nothing starts.
    EXPECT_FALSE(game.controller.runBoosterOrSkillCommand("column"));
    game.controller.pauseGame();
    EXPECT_FALSE(game.controller.runBoosterOrSkillCommand("row")) << "a paused board would never start it";
    game.controller.resumeGame();
    game.run();
    game.told();
    EXPECT_TRUE(game.controller.runBoosterOrSkillCommand("row"));
    EXPECT_TRUE(game.controller.lockBoosters());
    EXPECT_FALSE(game.controller.runBoosterOrSkillCommand(std::make_shared<RowBooster>())) << "one at a time";
    // Only one "begin" is heard, although a second booster was asked for.
    EXPECT_EQ(game.told(), "begin ") << "one that is refused locks nothing";
    // A dialog that asks whether to use it changes nothing.
    game.controller.pauseGame();
    game.controller.resumeGame();
    EXPECT_EQ(game.controller.getGameCommandsMap()->currentCommand(), booster.get());

    EXPECT_TRUE(game.controller.touch({.phase = TouchPhase::BEGAN}, &aim)) << "it keeps the touch for itself";
    game.controller.touch({.phase = TouchPhase::ENDED}, &aim);
    // The booster has acted, but the board stays locked until the slow view and the cascade are
    // done.
    EXPECT_TRUE(game.isLocked());
    game.run();
    EXPECT_EQ(game.told(), "used complete ");
    EXPECT_FALSE(game.isLocked());
    EXPECT_FALSE(game.controller.lockBoosters());
    EXPECT_TRUE(gone->isDestroyed());
    // The count is still 20, where a swap would have made it 19.
    EXPECT_EQ(game.board->count(), 20);
}

TEST(Booster, CanBeCancelledOnceAndLeavesTheBoardAsItIs) {
    Game game(plainLevel());
    game.start().told();
    const std::string before = toText(*game.board);
    const auto booster = std::make_shared<RowBooster>();
    game.controller.runBoosterOrSkillCommand(booster);
    booster->cancel();
    // The second call must change nothing: "used" is told once and the animation is cancelled
    // once.
    booster->cancel();
    game.run();
    EXPECT_EQ(game.told(), "begin used open ");
    EXPECT_EQ(booster->states, "cancel ");
    EXPECT_EQ(toText(*game.board), before);
    EXPECT_FALSE(game.controller.lockBoosters());
    // An ordinary move has to work again after the cancel, and this one is counted.
    game.swapFirst();
    game.run();
    EXPECT_EQ(game.board->count(), 19);
}

// The one that stands in for a booster is heard in its place.
TEST(Booster, CanBeCancelledWhenItStandsInForAnother) {
    Game game(plainLevel());
    game.start().told();
    const auto other = std::make_shared<RowBooster>();
    // A request for an ErasingBooster now runs the other command. Had the ErasingBooster itself
    // run, it would have hit cell 14 at once and been past cancelling.
    game.controller.adaptCommand(typeid(ErasingBooster), [&] { return other; });
    game.controller.runBoosterOrSkillCommand(std::make_shared<ErasingBooster>(std::vector{14}));
    other->cancel();
    game.run();
    EXPECT_EQ(game.told(), "begin used open ");
}

TEST(Booster, CannotBeCancelledOnceItHasActed) {
    Game game(plainLevel(), 1, Game::View::SLOW);
    game.start().told();
    const auto booster = std::make_shared<ErasingBooster>(std::vector{14});
    game.controller.runBoosterOrSkillCommand(booster);
    // Comes too late, since this booster hits its cell as soon as it starts. It ends with
    // "complete" and not with the "open" of a cancelled one.
    booster->cancel();
    game.run();
    EXPECT_EQ(game.told(), "begin used complete ");
}

TEST(Booster, AButtonLeavesWithItsLastHit) {
    FieldEditorVO level = plainLevel();
    level.screens[0].gems[35]->type = GemTypes::DOOR_BUTTON_TYPE;
    level.screens[0].gems[35]->details =
        std::make_shared<GemDetails>(GemDetails{.doorButtonConfig = {{1, 1}}});
    Game game(level);
    game.start();
    const GemPtr button = game.board->cells()[35]->gemPtr();
    game.controller.runBoosterOrSkillCommand(std::make_shared<RowBooster>());
    // Cell 30 is in the same row as the button in cell 35, so the row's explosion reaches it.
    for (const TouchPhase phase : {TouchPhase::BEGAN, TouchPhase::ENDED})
        game.controller.touch({.phase = phase}, game.board->cells()[30]);
    game.run();
    EXPECT_TRUE(button->isDestroyed());
}

// Otherwise two turns would run at once.
TEST(Booster, WaitsUntilTheCascadeIsOver) {
    Game game(plainLevel(), 3, Game::View::SLOW);
    game.start().swapFirst();
    int refused = 0;
    // Asks again after each step until a booster is accepted. Refusals must go on for more than
    // five steps, or the cascade would not have been waited for.
    for (; !game.controller.runBoosterOrSkillCommand(std::make_shared<RowBooster>()); ++refused)
        game.step();
    EXPECT_GT(refused, 5);
    EXPECT_EQ(game.board->count(), 19);
    EXPECT_FALSE(game.board->fieldUtils().hasLine());
    // Refused boosters must not be left waiting in the queue, where they would start later.
    EXPECT_EQ(game.controller.getGameCommandsMap()->queueCommandsLength(), 0);
}

TEST(Booster, ABombThatGoesOffTwiceDoesSo) {
    FieldEditorVO level = levelFromText("R O Y G  B V R\n"
                                        "Y G B V  R O Y\n"
                                        "B V R O  Y G B\n"
                                        "R O Y G@ B V R\n"
                                        "Y G B V  R O Y\n"
                                        "B V R O  Y G B\n"
                                        "R O Y G  B V R");
    // A goal this high keeps the level from being won while the bomb and its cascade play.
    level.screens[0].objectives = {{.objectiveCount = 1000}};
    Game game(level, 1, Game::View::NONE, false);
    game.start();
    // Cell 24 is the G@ in the middle of the 7 by 7 board. One use must lead to exactly two
    // blasts, the first of more than 15 gems and the second of more than 5.
    EXPECT_THAT(blastsOf(game, {24}), testing::ElementsAre(testing::Gt(15), testing::Gt(5)));
}

TEST(Booster, ADoorOpensInTheTurnInWhichItsButtonIsPressed) {
    for (const int button : {GemTypes::DOOR_BUTTON_TYPE, GemTypes::DOOR_MULTI_BUTTON_TYPE}) {
        FieldEditorVO level = plainLevel();
        level.screens[0].gems[35]->type = button;
        level.screens[0].gems[35]->details =
            std::make_shared<GemDetails>(GemDetails{.doorButtonConfig = {{1, 3}, {2, 3}}});
        // The door has colour 1, which is also the first number of the button's first pair.
        level.doors = {{.position = {0, 0}, .direction = DirectionType::RIGHT, .color = 1}};
        Game game(level);
        game.start();
        const FeaturePtr door = game.board->fieldUtils().getCellFeatures(CellFeatureTypes::DOOR)[0];
        EXPECT_TRUE(door->isActive());
        blastsOf(game, {35});
        // Both kinds of button must have opened the door by the time that this one use has played
        // out.
        EXPECT_FALSE(door->isActive()) << button;
    }
}
