// What moves besides gems: balls on their ways, platforms, and the window that follows ingredients.
#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/level/TextBoard.h"
#include "match3/board/machinery/BallsSettings.h"
#include "match3/board/machinery/LongField.h"
#include "match3/board/machinery/PlatformsModel.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {

// Each ball has a name of column_row but a position of row, column: "0_1" starts at {1, 0}. The
// path lists the cells it visits after its start.
FieldEditorVO levelWithBalls(std::string_view rows, std::vector<BallRecord> balls) {
    FieldEditorVO level = levelFromText(rows);
    level.hasBallConfig = true;
    level.balls = std::move(balls);
    return level;
}

// One step for each ball. The balls are looked up once, before the first of them moves, so a ball
// that has moved on is not met again in the same round.
void roll(GameFieldModel& board) {
    BallsSettings& balls = *board.ballsSettings();
    for (CellModel* cell : balls.findBallsInField())
        FallingStep::moveBallByPath(*cell, balls);
}

// The cells marked with a number belong to the platform; the first of them leads it.
FieldEditorVO levelWithPlatform(std::string_view rows, const std::vector<int>& cells,
                                PlatformRecord platform) {
    // Cells are numbered row by row from 0, and sharing the platform's type number is what ties
    // them to it.
    FieldEditorVO level = levelFromText(rows);
    for (int cell : cells) {
        level.screens[0].cells[cell].type = platform.type;
        level.screens[0].cells[cell].isMovableMainInGroup = cell == cells.front();
    }
    level.platforms = {std::move(platform)};
    return level;
}

// One flight of one hop, where the platform can make it.
bool fly(GameFieldModel& board) {
    // The turn is counted before the question whether anything can fly, so a call that returns
    // false still brings a platform with a period closer to its flight. Moving the leading cell
    // carries its whole group. Afterwards the active cells are cleared for the next turn, and
    // links and screen cells are renewed, because cells have changed places and their old
    // neighbours no longer hold.
    PlatformsModel& platforms = board.platformsModel();
    platforms.updateStepMehanics();
    if (!platforms.hasAnyPlatformToMoveThisTurn())
        return false;
    platforms.activeMovableCells().front()->moveCellsModelToNextPoint();
    platforms.clearActiveMovableCells();
    board.refreshLinks();
    board.longField().updateScreenCells();
    return true;
}

// Needs at least one screen. The position given with the first one is not used; those of the later
// ones are the board row and column of their upper left corner.
FieldEditorVO ingredientLevel(std::initializer_list<std::pair<CellPosition, const char*>> screens) {
    FieldEditorVO level = levelFromText(screens.begin()->second);
    level.levelType = LevelType::FULL_DOWN_ELEMENTS;
    for (auto screen = screens.begin() + 1; screen != screens.end(); ++screen) {
        level.screens.push_back(levelFromText(screen->second).screens[0]);
        level.screens.back().position = screen->first;
    }
    return level;
}

}

TEST(Balls, RollAlongTheirWaysTheHindmostFirst) {
    const auto board = boardFromLevel(levelWithBalls(
        "10 .  .  R\n"
        "10 #  .  .$",
        {{"0_0", {0, 0}, {{0, 1}, {0, 2}, {1, 2}, {1, 3}}}, {"0_1", {1, 0}, {{0, 0}, {0, 1}, {0, 2}}}}));
    // Balls take their turns in the order of the cells. First the upper ball leaves the corner and
    // the lower one moves in. In the second round the ball in the corner comes first, finds the
    // next cell still taken and waits while the other rolls on. From the third round both roll,
    // and at the end of their ways they stay.
    const char* const steps[] = {"10 10 . R\n.  #  . .", "10 . 10 R\n.  # .  .", ". 10 .  R\n. #  10 .",
                                 ". . 10 R\n. # .  10", ". . 10 R\n. # .  10"};
    for (const char* step : steps) {
        roll(*board);
        EXPECT_EQ(toText(*board), step);
    }
}

TEST(Balls, WaitForGemsDoorsAndWhatIsNoNeighbour) {
    // Three reasons to wait: a gem lies in column 1, a door closes the right side of column 2, and
    // the last way asks for a jump from column 4 to column 6.
    FieldEditorVO level =
        levelWithBalls("10 R 10 . 10 # .",
                       {{"0_0", {0, 0}, {{0, 1}}}, {"2_0", {0, 2}, {{0, 3}}}, {"4_0", {0, 4}, {{0, 6}}}});
    level.doors.push_back({.position = {0, 2}, .direction = DirectionType::RIGHT});
    const auto board = boardFromLevel(level);
    const std::string before = toText(*board);
    roll(*board);
    EXPECT_EQ(toText(*board), before);
    board->cells()[1]->clearGem();
    roll(*board);
    EXPECT_EQ(toText(*board), ". 10 10 . 10 # .") << "it did not count the way it could not go";
}

TEST(Balls, TellWhichWayAPieceOfPathLeads) {
    FieldEditorVO level = levelWithBalls("R R R$\nR R R", {{"0_0", {0, 0}, {{0, 1}, {0, 2}}}});
    level.platformPath = {{{0, 0}, CellModelType::PATH_HORIZONTAL},
                          {{0, 1}, CellModelType::PATH_CROSSWAY},
                          {{1, 1}, CellModelType::PATH_VERTICAL}};
    const auto board = boardFromLevel(level);
    const BallsSettings& balls = *board->ballsSettings();
    const auto cells = board->cells();
    // Each answer points to the side where no further piece of path follows: the first cell goes
    // on to the right, so it gives LEFT. A crossway belongs to two lines, and the flag asks for
    // the vertical one.
    EXPECT_EQ(balls.getPathDirection(*cells[0]), DirectionType::LEFT);
    EXPECT_EQ(balls.getPathDirection(*cells[1]), DirectionType::RIGHT);
    EXPECT_EQ(balls.getPathDirection(*cells[1], true), DirectionType::UP);
    EXPECT_EQ(balls.getPathDirection(*cells[4], true), DirectionType::DOWN);
    EXPECT_EQ(balls.getPathDirection(*cells[5]), DirectionType::NO);
    EXPECT_EQ(balls.getSpawnPathDirection(*cells[2]), DirectionType::RIGHT);
    EXPECT_EQ(balls.getSpawnPathDirection(*cells[1]), DirectionType::NO);
}

TEST(Platforms, FlyRoundThereAndBackOrOnce) {
    struct Case {
        const char* name;
        PlatformRecord platform;
        std::vector<int> columns; // after each flight
    };
    // Without a flag the platform returns to its start after the last point; "cyclic" makes it
    // retrace its points instead. With a period of 3 it flies on the third and sixth turn. The
    // board has columns 0 to 4, so a way to column 5 is never begun.
    const Case cases[] = {
        {"round", {.type = 91, .path = {{0, 1}, {0, 3}}}, {1, 3, 0, 1, 3, 0}},
        {"there and back",
         {.type = 91, .cyclic = true, .path = {{0, 1}, {0, 3}, {0, 4}}},
         {1, 3, 4, 3, 1, 0, 1}},
        {"once", {.type = 91, .oneShot = true, .path = {{0, 2}, {0, 4}}}, {2, 4, 4, 4}},
        {"every third move", {.type = 91, .period = 3, .path = {{0, 2}}}, {0, 0, 2, 2, 2, 0}},
        {"off the board", {.type = 91, .path = {{0, 5}}}, {0, 0}},
    };
    for (const Case& one : cases) {
        const auto board = boardFromLevel(levelWithPlatform("R # # # #", {0}, one.platform));
        // The cell object itself travels, so this reference follows the platform, while cells()[0]
        // would soon be another cell.
        const CellModel& platform = *board->cells()[0];
        std::vector<int> columns;
        for (size_t flight = 0; flight < one.columns.size(); ++flight) {
            fly(*board);
            columns.push_back(platform.column());
        }
        EXPECT_EQ(columns, one.columns) << one.name;
        EXPECT_EQ(platform.gem()->column(), platform.column());
    }
}

TEST(Platforms, TradePlacesWithWhatTheyFlyOver) {
    const auto board = boardFromLevel(levelWithPlatform("R G~ # B\n"
                                                        "O Y  V #",
                                                        {0, 1, 4}, {.type = 91, .path = {{0, 1}}}));
    // The leader goes one column to the right, so the whole group does: its cell in column 1 will
    // land in column 2, which makes that a waypoint though the path does not name it.
    PlatformsModel& platforms = board->platformsModel();
    EXPECT_TRUE(platforms.isCellIsWaypoint(0, 2));
    EXPECT_FALSE(platforms.isCellIsWaypoint(0, 3));
    EXPECT_TRUE(fly(*board));
    // The hole from column 2 comes out at column 0 behind the two cells, and below, O and Y simply
    // change places.
    EXPECT_EQ(toText(*board), "# R G~ B\nY O V  #");
    EXPECT_EQ(board->cells()[1]->rightCell(), board->cells()[2]);
    EXPECT_TRUE(fly(*board));
    EXPECT_EQ(toText(*board), "R G~ # B\nO Y  V #");
}

TEST(Platforms, OnlyHighNumbersKeepOthersOut) {
    for (const int other : {99, 100}) {
        FieldEditorVO level = levelWithPlatform("R # G", {0}, {.type = 91, .path = {{0, 2}}});
        level.screens[0].cells[2].type = other;
        EXPECT_EQ(fly(*boardFromLevel(level)), other == 99);
    }
}

TEST(Platforms, LoseCellsButNotTheMainOne) {
    const auto board = boardFromLevel(levelWithPlatform("R G #", {0, 1}, {.type = 91, .path = {{0, 1}}}));
    PlatformsModel& platforms = board->platformsModel();
    EXPECT_TRUE(platforms.isCellIsMaster(*board->cells()[0]));
    // Removing the leader has no effect: the platform still flies afterwards. The other cell does
    // leave the group, so it can be destroyed and remain behind as a hole.
    platforms.removeCell(*board->cells()[0]);
    platforms.removeCell(*board->cells()[1]);
    board->cells()[1]->destroy();
    EXPECT_TRUE(fly(*board));
    EXPECT_EQ(toText(*board), "# R #");
}

TEST(LongField, FollowsTheIngredientThatIsAheadAndShowsWhatTheLevelHidThere) {
    const auto board =
        boardFromLevel(ingredientLevel({{{0, 0}, "L R\nG B\nR G\nB L"}, {{4, 0}, "Y O\nO Y\nY O\nO Y"}}));
    board->addCellEntityModelGenerator();
    // The ingredients lie in the first and the last of the four visible rows, and one row on would
    // push the upper one out of view.
    LongField& field = board->longField();
    EXPECT_FALSE(field.moveNext()) << "one would stay behind";
    board->cells()[0]->clearGem();
    EXPECT_TRUE(field.moveNext());
    EXPECT_EQ(field.currentPosition(), (CellPosition{1, 0}));
    // The last line comes from the second screen, which begins at board row 4.
    EXPECT_EQ(toText(*board), "G B\nR G\nB L\nY O");
    EXPECT_FALSE(field.moveNext()) << "too few rows would be ahead of it";
}

TEST(LongField, GoesBackWhereAllIngredientsGoBackAndThenOnWithoutSkippingAScreen) {
    FieldEditorVO level = ingredientLevel(
        {{{0, 0}, "R G\nG R\nR G\nG R"}, {{2, 0}, "Y O\nO Y\nY L\nO Y"}, {{6, 0}, "G R\nR G\nG R\nR G"}});
    for (ScreenRecord& screen : level.screens)
        for (CellRecord& cell : screen.cells)
            cell.gravity = DirectionType::UP;
    // Cell 6 is row 3, column 0 of the second screen, the only cell there that lets gems fall
    // down; the direction under the ingredient decides which way the window goes.
    level.screens[1].cells[6].gravity = DirectionType::DOWN;
    const auto board = boardFromLevel(level);
    board->addCellEntityModelGenerator();
    LongField& field = board->longField();
    EXPECT_TRUE(field.moveNext());
    EXPECT_EQ(field.currentPosition(), (CellPosition{2, 0})) << "a row on, until an ingredient showed";
    EXPECT_EQ(field.currentStep(), 1);
    EXPECT_FALSE(field.moveNext()) << "it is on its way back, but not there yet";

    // Swaps the ingredient to a place in the window, so there is still just one. The cells are
    // fetched anew, because the window has moved between calls. It needs an ingredient in view and
    // a gem in each cell searched before it.
    const auto putIngredient = [&](int row, int column) {
        const auto cells = board->cells();
        const auto found = std::ranges::find_if(
            cells, [](const CellModel* cell) { return cell->gem()->type() == GemTypes::FIRST_TO_COLLECT; });
        CellModel::swapGems(**found, *board->fieldUtils().getCellAt(row, column));
    };
    putIngredient(3, 0);
    EXPECT_TRUE(field.moveNext()) << "here it falls down";
    EXPECT_EQ(field.currentPosition(), (CellPosition{3, 0}));
    EXPECT_EQ(field.currentStep(), 1);

    putIngredient(0, 1);
    EXPECT_TRUE(field.moveNext());
    EXPECT_EQ(field.currentPosition(), (CellPosition{2, 0}));
    // From row 2 the window goes back to row 1. That is above the second screen, which begins at
    // row 2, so the step falls back to 0.
    putIngredient(0, 1);
    EXPECT_TRUE(field.moveNext());
    EXPECT_EQ(field.currentPosition(), (CellPosition{1, 0}));
    EXPECT_EQ(field.currentStep(), 0);
}

TEST(LongField, IsLeafedThroughAndBegunAgain) {
    const auto board = boardFromLevel(ingredientLevel({{{0, 0}, "R G\nG R"}, {{2, 0}, "Y #\nO Y"}}));
    board->addCellEntityModelGenerator();
    LongField& field = board->longField();
    EXPECT_FALSE(field.moveLogicPrevious());
    EXPECT_TRUE(field.moveLogicNext());
    EXPECT_FALSE(field.moveLogicNext());
    EXPECT_EQ(toText(*board), "Y #\nO Y");
    // The reference is kept to look at the old cell after the reset: it still exists but has lost
    // its gem.
    const CellModel& later = *board->cells()[0];
    field.resetCells();
    EXPECT_FALSE(later.gem());
    EXPECT_EQ(toText(*board), "R G\nG R");
}

TEST(LongField, ReturnsToTheFirstScreenWhenTheIngredientsAreGone) {
    const auto board = boardFromLevel(ingredientLevel({{{0, 0}, "R G\nG R"}, {{1, 2}, "Y O\nO Y"}}));
    board->addCellEntityModelGenerator();
    // The window ends where it began and still counts as moved, because there is a second screen;
    // the board with one screen below does not.
    board->moveField();
    EXPECT_TRUE(board->hasMoved);
    EXPECT_EQ(board->longField().currentPosition(), CellPosition());
    EXPECT_EQ(board->longField().currentStep(), 0);
    EXPECT_EQ(toText(*board), "R G\nG R");

    const auto single = boardFromLevel(ingredientLevel({{{0, 0}, "R G\nG R"}}));
    single->moveField();
    EXPECT_FALSE(single->hasMoved);
}

TEST(LongField, GoesBackAfterABallOnlyWhereItsWayBackIsStraight) {
    for (const bool isStraight : {true, false}) {
        FieldEditorVO level =
            ingredientLevel({{{0, 0}, "R G\nG R\nR G\nG R\nR G"}, {{5, 0}, "Y O\n10 Y\nY O\nO Y\nY O"}});
        level.hasBallConfig = true;
        // The ball starts in row 1 of the second screen, which is board row 5 + 1 = 6. The
        // straight way leads on to row 4, in the first screen, and the window must follow; the
        // other turns aside in row 5 and the window stays.
        level.balls = {{"1_0_1", {6, 0}, {{5, 0}, isStraight ? CellPosition{4, 0} : CellPosition{5, 1}}}};
        const auto board = boardFromLevel(level);
        board->addCellEntityModelGenerator();
        LongField& field = board->longField();
        // The ball is on the second screen, so that has to be in view before it can be found.
        field.moveLogicNext();
        ASSERT_EQ(board->ballsSettings()->findBallsInField().size(), 1u);
        EXPECT_EQ(field.moveNext(), isStraight);
        EXPECT_EQ(field.currentPosition().row < 5, isStraight);
    }
}
