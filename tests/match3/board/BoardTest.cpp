/*
 * Checks the board's model alone, without picture or clock. Levels are written as text, changed
 * where a test needs it and made into boards. Gems are there once addCellEntityModelGenerator has
 * filled the cells, so tests of filling call it before they read the board back as text or cell by
 * cell. The other tests cover moves, goals, stars and the step from one screen to the next.
 */
#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/level/TextBoard.h"
#include "match3/board/machinery/LongField.h"

#include <cmath>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace {

// Each row ends with a space and a line break, so two by two gives "? ? \n? ? \n".
std::string randomRows(int rows, int columns) {
    std::string text;
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column)
            text += "? ";
        text += '\n';
    }
    return text;
}

}

TEST(Fill, LeavesAMoveAndNoMatchWhateverTheSeedAndTheColours) {
    for (int colors = 2; colors <= 6; ++colors) {
        FieldEditorVO level = levelFromText(randomRows(9, 9));
        // The first few colours get equal chances and the others none. With five numbers of
        // colours and 20 seeds, 100 boards are filled, and each must have all its 81 cells taken.
        // A failing board is printed as text.
        level.screens[0].generator.chances.assign(colors, 1);
        for (uint64_t seed = 1; seed <= 20; ++seed) {
            const auto board = boardFromLevel(level, seed);
            board->addCellEntityModelGenerator();
            EXPECT_EQ(board->fieldUtils().getCurrentGemsList().size(), 81u);
            EXPECT_FALSE(board->fieldUtils().hasLine()) << toText(*board);
            // Two colours stand like a chessboard.
            EXPECT_TRUE(board->fieldUtils().hasSwap()) << toText(*board);
        }
    }
}

TEST(Fill, OfACloneBeginsWithTheLevelAndLeavesTheFirstBoardAlone) {
    const auto board = boardFromLevel(levelFromText("R G B"));
    board->addCellEntityModelGenerator();
    // The first board is changed after its filling, so the clone shows where its gems come from:
    // it reads R G B as the level does, while the first board keeps G R B.
    CellModel::swapGems(*board->cells()[0], *board->cells()[1]);
    const auto clone = board->clone(BoardContext());
    clone->addCellEntityModelGenerator();
    EXPECT_EQ(toText(*clone) + ", " + toText(*board), "R G B, G R B");
}

// One colour cannot be kept apart; a board full of matches is still better than a game that hangs.
TEST(Fill, EndsWithOneColourAndWithoutRoom) {
    FieldEditorVO level = levelFromText(randomRows(3, 3));
    // Only the third colour has a chance, so each cell must become Y although lines can't be
    // avoided.
    level.screens[0].generator.chances = {0, 0, 1};
    auto board = boardFromLevel(level);
    board->addCellEntityModelGenerator();
    EXPECT_EQ(toText(*board), "Y Y Y\nY Y Y\nY Y Y");

    // The open cell would finish a line with each colour on offer: red with the pair at its left,
    // green with the pair at its right, blue with the two below. It must be filled all the same.
    level = levelFromText("R R ? G G\n"
                          "# # B # #\n"
                          "# # B # #");
    level.screens[0].generator.chances = {1, 0, 0, 1, 1};
    board = boardFromLevel(level);
    board->addCellEntityModelGenerator();
    EXPECT_TRUE(board->cells()[2]->gem());
}

TEST(Fill, KeepsWhatTheLevelPlacedAndLabelsWhatItLeftToChance) {
    FieldEditorVO level = levelFromText("R ? . 15\n"
                                        "? ? ? ?");
    level.screens[0].cells[0].spawn = SpawnCellType::LABEL_AT_START;
    level.screens[0].cells[1].spawn = SpawnCellType::LABEL_AT_START;
    level.screens[0].cells[4].spawn = SpawnCellType::SPAWN_EMPTY;
    // The level asks for kind 15 in the fourth cell but no longer allows it, so a plain colour
    // must take its place.
    std::erase(level.entityTypes, 15);
    const auto board = std::make_unique<GameFieldModel>(std::make_shared<FieldEditorVO>(level));
    board->addCellEntityModelGenerator();
    const auto cells = board->cells();
    EXPECT_EQ(cells[0]->gem()->type(), 0);
    // The label goes only to a gem left to chance. The placed R gets none although its cell asks
    // for one, and the cell that gave a label has no spawn afterwards.
    EXPECT_FALSE(cells[0]->gem()->hasLabel());
    EXPECT_TRUE(cells[1]->gem()->hasLabel());
    EXPECT_EQ(cells[1]->spawnType(), SpawnCellType::HAS_NO_SPAWN);
    EXPECT_FALSE(cells[2]->gem());
    EXPECT_TRUE(GemTypes::isTrueColorType(cells[3]->gem()->type()));
    // SPAWN_EMPTY wins over the question mark, so this cell stays without a gem.
    EXPECT_FALSE(cells[4]->gem());
    EXPECT_TRUE(board->checkIsPredefinedGem(*cells[0]->gem()));
    EXPECT_FALSE(board->checkIsPredefinedGem(*cells[1]->gem()));
}

TEST(Fill, StartBonusesTakeOnlyPlainColours) {
    const auto board = boardFromText("S1 R- G= 6\n"
                                     "P2 C  Y  B");
    std::vector<StartGemBonusVO> bonuses{{GemSubType::H_BOMB, 1}, {GemSubType::V_BOMB, 5}};
    // Only Y and B, cells 6 and 7, can take a bonus. The first bonus uses one and the second the
    // other, so its count goes from 5 to 4. The list is changed in place, and what is left in it
    // has found no room.
    board->fillStartBonusGems(bonuses);
    EXPECT_EQ(bonuses[0].count, 0);
    EXPECT_EQ(bonuses[1].count, 4);
    EXPECT_EQ(board->cells()[0]->gem()->subType(), GemSubType::SIMPLE);
    EXPECT_NE(board->cells()[6]->gem()->subType(), GemSubType::SIMPLE);
    EXPECT_NE(board->cells()[7]->gem()->subType(), GemSubType::SIMPLE);
}

TEST(Board, CountsMovesAndRemembersTheWin) {
    const auto board = boardFromText("R");
    board->setCount(23);
    board->addCount(5);
    // The start count stays at the level's 20, whatever is set later, while added moves are also
    // kept apart from the rest.
    EXPECT_EQ(board->startCount(), 20);
    EXPECT_EQ(board->count(), 28);
    EXPECT_EQ(board->additionalCount(), 5);
    board->setCount(7);
    board->saveCount();
    board->setCount(3);
    // The first save holds: the 3 set since then must not replace the 7.
    board->saveCount();
    EXPECT_EQ(board->countAfterWin(), 7);
}

TEST(Board, RepeatedGoalsComeOneAfterTheOther) {
    FieldEditorVO level = levelFromText("R");
    // Two goals with two iterations each make four entries in the order 1, 2, 1, 2. A plus marks
    // those that count now.
    level.screens[0].objectives = {{.type = 1, .objectiveCount = 10, .iteration = 2},
                                   {.type = 2, .objectiveCount = 10, .iteration = 2}};
    const auto board = boardFromLevel(level);
    const auto actual = [&] {
        std::string signs;
        for (const ObjectivePtr& goal : board->objectives())
            signs += std::to_string(goal->type()) + (goal->isActual ? '+' : '-');
        return signs;
    };
    int changes = 0;
    const Listener listener = board->on(BaseGameFieldEvent::GAME_TOTALOBJECTIVE_CHANGE, [&] { ++changes; });
    // Without score targets there is nothing to measure stars against, so the answer is not a
    // number and must be tested with isnan.
    EXPECT_TRUE(std::isnan(board->stars()));
    EXPECT_EQ(actual(), "1+2-1-2-");
    board->bonusPoints = 7;
    board->objectives()[0]->setCurrentCount(5);
    EXPECT_EQ(actual(), "1+2-1-2-");
    // 5 of 40 in all is 12.5 percent, cut to 12. The points are 12 * 100 and the bonus of 7, which
    // gives 1207.
    EXPECT_EQ(board->completeTasksPercent(), 12);
    EXPECT_EQ(board->points, 1207);
    // Finishing the first goal of kind 1 opens its own repeat, without waiting for kind 2. Each of
    // the two counts set has sent one change event.
    board->objectives()[0]->setCurrentCount(10);
    EXPECT_EQ(actual(), "1+2+1-2-");
    EXPECT_EQ(changes, 2);
}

TEST(Board, StarsGrowFromTargetToTarget) {
    const auto board = boardFromText("R");
    board->setScoreTargets({100, 200, 300});
    EXPECT_DOUBLE_EQ(board->getStarsFromPercents(50), 0.5);
    // 150 lies half way between the first target and the second, hence 1.5. Beyond the last target
    // the last step of 100 goes on: 450 is 1.5 steps past 300, hence 4.5.
    EXPECT_DOUBLE_EQ(board->getStarsFromPercents(150), 1.5);
    EXPECT_DOUBLE_EQ(board->getStarsFromPercents(450), 4.5);
    // A target of 0 is reached at once. Two equal targets leave a step without width, and going
    // past both must give 3 stars and no division by zero.
    board->setScoreTargets({0, 100, 100});
    EXPECT_DOUBLE_EQ(board->getStarsFromPercents(0), 1);
    EXPECT_DOUBLE_EQ(board->getStarsFromPercents(101), 3);
}

TEST(LongField, ShowsTheNextScreenOnceTheLastIsDone) {
    FieldEditorVO level = levelFromText("R G\n. #");
    level.screens.push_back(levelFromText("B ?\nV V").screens[0]);
    level.screens[1].position = {1, 0};
    level.screens[1].cells[3].gravity = DirectionType::LEFT;
    level.screens[0].objectives = {{.type = 1, .objectiveCount = 1}};
    level.screens[1].objectives = {{.type = 2, .objectiveCount = 3}};
    const auto board = std::make_unique<GameFieldModel>(std::make_shared<FieldEditorVO>(level));
    board->addCellEntityModelGenerator();
    LongField& field = board->longField();
    // A reference to a cell of the first screen, used again after the move to show that the cell
    // lives on.
    CellModel& left = *board->cells()[0];

    EXPECT_FALSE(field.moveNext());
    // The first moveNext refuses and the second succeeds, with only this call in between. It
    // answers false because another screen follows, and so opens the way to it.
    EXPECT_FALSE(field.checkLastScreen());
    ASSERT_TRUE(field.moveNext());
    EXPECT_EQ(field.currentStep(), 1);
    EXPECT_EQ(board->objectives()[0]->type(), 2);
    // Off the current screen a cell has the position (-1, -1), but its place in the whole field is
    // still known.
    EXPECT_EQ(left.position(), (CellPosition{-1, -1}));
    EXPECT_FALSE(field.isCellAtCurrentScreen(left));
    EXPECT_EQ(field.getCellGlobalPos(left), (CellPosition{0, 0}));
    EXPECT_EQ(board->getGravityInCell(1, 1), DirectionType::LEFT);
    // The board's cells are now those of the second screen, beginning with B. The first of them
    // has no neighbour above, so the old screen is no longer linked to it.
    EXPECT_EQ(board->cells()[0]->gem()->type(), 4);
    EXPECT_EQ(board->cells()[0]->getNeighborAt(DirectionType::UP), nullptr);
    EXPECT_TRUE(field.checkLastScreen());
    EXPECT_FALSE(field.moveNext());
}
