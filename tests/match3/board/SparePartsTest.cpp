// What the board can do although no level asks for it today.
#include "match3/board/Logged.h"
#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/level/TextBoard.h"
#include "match3/board/machinery/BallsSettings.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

// Sets up board parts by hand and drives them directly: a ball with a configured path, and
// callbacks looked up by name.
TEST(SpareParts, BallsTellHowFarEachHasCome) {
    FieldEditorVO level = levelFromText("R G B");
    level.screens[0].gems[0] = {.type = GemTypes::BALL};
    level.entityTypes.push_back(GemTypes::BALL);
    level.hasBallConfig = true;
    level.balls = {{"one", {0, 0}, {{0, 1}, {0, 2}}}};
    const auto board = boardFromLevel(level);
    Logged logged(*board);
    board->addCellEntityModelGenerator();
    EXPECT_THAT(logged.lines, testing::Contains("[BallsSettings] syncWithCells|"));

    BallsSettings& balls = *board->ballsSettings();
    ASSERT_EQ(balls.findBallsInField().size(), 1u);
    // The path's first cell is emptied before the step is asked for. The step records index 1 for
    // the ball but does not move it: the key is still the gem in cell 0.
    board->cells()[1]->clearGem();
    ASSERT_TRUE(balls.getNextPathStep(*board->cells()[0]));
    EXPECT_THAT(balls.getPassedIndexes(), testing::ElementsAre(testing::Pair(board->cells()[0]->gem(), 1)));
}

TEST(SpareParts, ANamedCallbackGetsItsArguments) {
    AnimatorCallbackManager callbacks;
    int heard = 0;
    callbacks.add("count", [&](const AnimatorCallbackManager::Arguments& arguments) {
        // any_cast throws if the stored type differs, so the second argument must be an int, here
        // 3.
        heard = std::any_cast<int>(arguments.at(1));
    });
    callbacks.call("count", {"stars", 3});
    EXPECT_EQ(heard, 3);
}
