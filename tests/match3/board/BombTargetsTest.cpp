// Which cells bombs reach.
#include "match3/board/level/TextBoard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace {

// The answer comes from the same call the game uses to resolve a bomb, and that call may recolour
// gems on the board, so asking twice need not be harmless. The cell must hold a gem, because its
// pointer is dereferenced without a test.
std::vector<CellModel*> targets(GameFieldModel& board, int row, int column) {
    std::vector<CellModel*> cells;
    board.combinationsOptions().getResultCells(*board.fieldUtils().getCellAt(row, column)->gem(), cells);
    return cells;
}

// Order and duplicates survive the conversion, so an ElementsAre on the pairs checks the sequence
// of the hits as well as their set.
std::vector<std::pair<int, int>> places(const std::vector<CellModel*>& cells) {
    std::vector<std::pair<int, int>> result;
    for (const CellModel* cell : cells)
        result.emplace_back(cell->row(), cell->column());
    return result;
}

// A drawing of the reached cells: how often each is listed.
std::string reached(std::string_view rows, int row, int column) {
    const auto board = boardFromText(rows);
    const std::vector<CellModel*> cells = targets(*board, row, column);
    std::string text;
    for (CellModel* cell : board->cells()) {
        // A count above zero draws one X, so a cell listed twice looks the same as a cell listed
        // once.
        text += std::ranges::count(cells, cell) ? 'X' : '.';
        // The line break after the last column relies on cells() running row by row. The last row
        // gets one too, which is why the expected drawings end with a newline.
        if (cell->column() + 1 == board->columnCount())
            text += '\n';
    }
    return text;
}

}

TEST(BombTargets, ReachAsFarAsTheirShape) {
    struct Case {
        char bomb;
        const char* reached;
    };
    // The bomb stands at row 1, column 1, and its own cell stays a dot in each drawing. Shapes are
    // cut off at the border: '@' covers rows and columns -1 to 3, of which 0 to 3 exist, so four
    // full columns are marked.
    const Case cases[] = {
        {'-', ".....\n"
              "X.XXX\n"
              ".....\n"
              ".....\n"},
        {'|', ".X...\n"
              ".....\n"
              ".X...\n"
              ".X...\n"},
        {'+', ".X...\n"
              "X.XXX\n"
              ".X...\n"
              ".X...\n"},
        {'x', "X.X..\n"
              ".....\n"
              "X.X..\n"
              "...X.\n"},
        {'o', "XXX..\n"
              "X.X..\n"
              "XXX..\n"
              ".....\n"},
        {'@', "XXXX.\n"
              "XXXX.\n"
              "XXXX.\n"
              "XXXX.\n"},
    };
    for (const Case& one : cases) {
        // The bomb's sign follows the G directly, so both make one cell and the row keeps five
        // columns. Neighbouring gems differ in colour, so no ready line is mixed into the result.
        const std::string rows = "R O R O R\n"
                                 "Y G" +
                                 std::string(1, one.bomb) +
                                 " Y G Y\n"
                                 "R O R O R\n"
                                 "Y G Y G Y\n";
        EXPECT_EQ(reached(rows, 1, 1), one.reached) << one.bomb;
    }
}

TEST(BombTargets, PassOverWhatTheySpareAndStopAtClosedDoors) {
    // Columns 0 to 5 stay dots: the bomb, a hole, an empty cell and the gems 17, 51 and 50. The
    // second 51, in column 6, is hit because it lies under a reed.
    EXPECT_EQ(reached("R- # . 17 51 50 51~ S P", 0, 0), "......XXX\n");

    FieldEditorVO level = levelFromText("R O G- Y B");
    // The door closes the right side of column 3, so the blast still takes that cell but not
    // column 4. The left arm is listed first, from the bomb outwards: 1, 0, then 3.
    level.doors.push_back({.position = {0, 3}, .direction = DirectionType::RIGHT});
    const auto board = boardFromLevel(level);
    EXPECT_THAT(places(targets(*board, 0, 2)),
                ElementsAre(std::pair(0, 1), std::pair(0, 0), std::pair(0, 3)));
}

TEST(BombTargets, AColorBombTakesTheColorItWasSwappedWith) {
    const auto board = boardFromText("G  R* G~\n"
                                     "B  L  G\n"
                                     "R  G- B");
    // Both neighbours are marked as swapped, but only the G at (0, 0) has a colour to hand over.
    // The G under the reed at (0, 2) is left out.
    CellModel& bomb = *board->fieldUtils().getCellAt(0, 1);
    // An ingredient has no colour to give.
    board->fieldUtils().getCellAt(1, 1)->gem()->isSwapedWithNeighbour = true;
    board->fieldUtils().getCellAt(0, 0)->gem()->isSwapedWithNeighbour = true;
    EXPECT_THAT(places(targets(*board, 0, 1)),
                ElementsAre(std::pair(0, 0), std::pair(0, 1), std::pair(1, 2), std::pair(2, 1)));
    // Asking for the targets turns the bomb itself into colour 3, that of G, and its own cell is
    // in the list.
    EXPECT_EQ(bomb.gem()->type(), 3);
}

TEST(BombTargets, AColorBombSetOffByAnotherTakesAnyColor) {
    // Y is the only gem here that offers a colour, so the choice is certain although no swapped
    // neighbour gives one.
    const auto board = boardFromText("R* S 51 Y");
    board->fieldUtils().getCellAt(0, 0)->gem()->combinationReserved = true;
    EXPECT_THAT(places(targets(*board, 0, 0)), ElementsAre(std::pair(0, 0), std::pair(0, 3)));

    const auto nothing = boardFromText("R* S 51");
    nothing->fieldUtils().getCellAt(0, 0)->gem()->combinationReserved = true;
    // With no colour to be found, not even the bomb's own cell is listed, and its type stays at 0,
    // the number of R.
    EXPECT_TRUE(targets(*nothing, 0, 0).empty());
    EXPECT_EQ(nothing->cells()[0]->gem()->type(), 0);
}

TEST(BombTargets, APainterPaintsFifteenGemsOfOtherColors) {
    // Besides the painter there are 27 free gems in R or O, more than the limit of 15. The stone,
    // the ingredient and the R under the reed must not be among those chosen.
    const auto board = boardFromText("R% G O R O R O R\n"
                                     "O  R O R O R O R\n"
                                     "O  R O R S R L R~\n"
                                     "O  R O R O R O R\n");
    board->fieldUtils().getCellAt(0, 0)->gem()->combinationReserved = true;
    board->fieldUtils().getCellAt(0, 1)->gem()->isSwapedWithNeighbour = true;
    const std::vector<CellModel*> painted = targets(*board, 0, 0);
    EXPECT_EQ(painted.size(), 15u);
    for (const CellModel* cell : painted) {
        EXPECT_EQ(cell->gem()->type(), 3);
        EXPECT_EQ(cell->gem()->reservedColor(), 3);
        EXPECT_TRUE(cell->gem()->isColored() && !cell->hasFeatures());
    }
    // The mark of the swapped neighbour is used up once its colour has been read.
    EXPECT_FALSE(board->fieldUtils().getCellAt(0, 1)->gem()->isSwapedWithNeighbour);
}

TEST(BombTargets, PaintersThatGoOffTogetherShareAColor) {
    const auto board = boardFromText("R R O R O R O\n"
                                     "O Y O Y O Y O\n"
                                     "O Y O Y O Y O\n"
                                     "O Y R Y O Y R");
    // The fresh gem goes into its cell first and is turned into a painter there by the record.
    const auto addPainter = [&](int column) {
        GemRecord painter{.type = GemTypes::HAS_NO_COLOR, .subType = GemSubType::PAINTER_BOMB};
        board->cells()[column]->putGem(std::make_shared<BaseGemModel>());
        board->cells()[column]->gem()->modify(painter);
    };
    // Painting happens while the targets are collected, so the first listed gem already shows the
    // chosen colour. The list must not be empty.
    const auto paint = [&](int column) { return targets(*board, 0, column).front()->gem()->type(); };
    addPainter(0);
    addPainter(3);
    const int first = paint(0);
    // The loop needs a gem in every cell, which this drawing provides. Even after it the second
    // painter has to arrive at the colour of the first, though no swapped neighbour dictates one.
    for (const CellModel* cell : board->cells())
        cell->gem()->reserveColorToChange();
    EXPECT_EQ(paint(3), first);
}
