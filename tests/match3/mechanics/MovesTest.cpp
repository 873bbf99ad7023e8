// Which moves there are, what the idle player is shown, and what becomes of a board without any.
#include "Play.h"

#include "match3/board/Logged.h"
#include "match3/board/gems/GemModelGenerator.h"
#include "match3/mechanics/moves/CheckMatchCommand.h"
#include "match3/mechanics/moves/FixMatchCombinationsCommand.h"
#include "match3/mechanics/moves/SwapRules.h"

#include <algorithm>
#include <gmock/gmock.h>

namespace {

// Runs the commands that look for moves, shuffle and recolor on small boards written as text, and
// checks their effect on the board. play<Command>() gives each command a session of its own, so
// what a test can inspect afterwards is the returned bool and the state left on the board. hint()
// turns the gems of the suggested move into text, row before column, to compare with an expected
// string. Random boards from fixed seeds set MoveSearch against a slow trial of neighbour swaps,
// and give the shuffle many dead boards to rescue.
std::string hint(const GameFieldModel& board) {
    std::string text;
    for (const GemPtr& gem : board.availableCombination)
        text += std::to_string(gem->row()) + std::to_string(gem->column()) + " ";
    return text;
}

// A board of many kinds of cells, different for each seed.
std::unique_ptr<GameFieldModel> randomBoard(int seed, int colors, int obstacles) {
    constexpr const char* OBSTACLES[] = {"#", "S", "R~", "O=", "Y-", "G|", "B!", "51", "L", ".", "42", "P1"};
    constexpr const char* GEMS[] = {"R", "O", "Y", "G", "B", "V"};
    Random random(seed);
    std::string rows;
    // 63 cells make 7 rows of 9, the ranges from which the door positions below are drawn.
    for (int cell = 0; cell < 63; ++cell) {
        // obstacles is a percentage. The draw for the condition comes before the draw for the
        // text, so a seed gives the same board each time.
        rows += random.below(100) < obstacles ? OBSTACLES[random.below(std::size(OBSTACLES))]
                                              : GEMS[random.below(colors)];
        rows += cell % 9 == 8 ? "\n" : " ";
    }
    FieldEditorVO level = levelFromText(rows);
    // Integer arithmetic from left to right: a draw of 2 with 39 obstacles gives 78 / 10 = 7
    // doors, while 4 obstacles or fewer give none. Directions come out as 0, 2, 4 or 6.
    for (int door = random.below(3) * obstacles / 10; door > 0; --door)
        level.doors.push_back(
            {.position = {random.below(7), random.below(9)}, .direction = 2 * random.below(4)});
    return boardFromLevel(level, seed);
}

}

TEST(CheckMatchCommand, ShowsTheFirstMove) {
    struct Case {
        const char* board;
        const char* hint;
    };
    // A hint names gems where they stand now, not where they will match. In "R R O R" the last two
    // cells swap, so the third gem of the line is still listed as 03. Where a bomb is the move, it
    // is listed alone.
    const Case cases[] = {
        {"R R O R", "00 01 03 "},                             // the gems of the line that the swap makes
        {"O R G\nR G R", "10 01 12 "}, {"R R O=\nS S R", ""}, // nothing can leave or enter a grid
        {"R G*\nO S", "01 "},          {"51 G*\nO R", "01 "},
    };
    for (const Case& one : cases) {
        const auto board = boardFromText(one.board);
        // The expected result is read off the expected hint: some text means a move, no text means
        // none.
        EXPECT_EQ(play<CheckMatchCommand>(*board), *one.hint != 0) << one.board;
        EXPECT_EQ(hint(*board), one.hint) << one.board;
        EXPECT_FALSE(board->shuffling);
        // A second board from the same text serves as the reference, because the search must leave
        // gems where they were.
        EXPECT_EQ(toText(*board), toText(*boardFromText(one.board)));
    }
}

TEST(CheckMatchCommand, AChainGemIsAMoveWhereItHasAPartner) {
    const auto board = boardFromText("S S G\nS S 17");
    board->cells()[2]->gem()->setSubType(GemSubType::CHAIN_AROUND_BOMB);
    EXPECT_FALSE(play<CheckMatchCommand>(*board));
    // Cell 4 is row 1, column 1, diagonally next to the chain gem in cell 2. The R differs from
    // the G there, so a partner need not share its colour.
    board->cells()[4]->putGem(boardFromText("R")->cells()[0]->gemPtr());
    EXPECT_TRUE(play<CheckMatchCommand>(*board));
    EXPECT_EQ(hint(*board), "02 ");
}

TEST(CheckMatchCommand, APainterBombSavesABoardThatNoShuffleSaves) {
    const auto board = boardFromText("R O% G");
    EXPECT_TRUE(play<CheckMatchCommand>(*board));
    EXPECT_EQ(hint(*board), "01 ");
    EXPECT_EQ(toText(*board), "R O% G");
}

TEST(MoveSearch, AgreesWithTryingEverySwap) {
    for (int seed = 1; seed <= 60; ++seed) {
        // Four to six colours, and 0 to 39 percent obstacles.
        const auto board = randomBoard(seed, 4 + seed % 3, seed % 40);
        // The board's own matches are played first.
        CombinationsModel combinations(*board);
        // Matched gems are cleared in place and nothing falls, so the loop ends with a board that
        // has holes but no match. The swaps tried below can then only find matches of their own
        // making.
        while (combinations.searchCombinations()) {
            for (const auto& one : combinations.currentCombinations())
                for (const GemPtr& gem : one->gems())
                    board->fieldUtils().getCellByEntity(*gem)->clearGem();
            combinations.clearCurrentCombinations();
        }
        std::vector<std::pair<CellModel*, CellModel*>> expected;
        // Looking only right and down meets each pair of neighbours once. The lists are compared
        // as they are, so MoveSearch must also report moves in board order, right before down.
        for (CellModel* cell : board->cells())
            for (CellModel* other : {cell->rightCell(), cell->bottomCell()})
                if (other && cell->hasMovableEntity() && other->hasMovableEntity() && cell->canMatch() &&
                    other->canMatch() && combinations.hasMatchAfterSwap(*cell, *other))
                    expected.emplace_back(cell, other);
        std::vector<std::pair<CellModel*, CellModel*>> found;
        for (const Move& move : MoveSearch(*board).all())
            found.emplace_back(move.from, move.to);
        EXPECT_EQ(found, expected) << toText(*board);
    }
}

TEST(CheckMatchCommand, ShufflesUntilThereIsAMove) {
    int shuffled = 0;
    for (int seed = 1; seed <= 100; ++seed) {
        const auto board = randomBoard(seed, 4 + seed % 3, 50 + seed % 35);
        CombinationsModel combinations(*board);
        // Only dead boards are of interest here; the count at the end makes sure that enough of
        // them were rescued for the test to mean something.
        if (combinations.hasMatch() || MoveSearch(*board).first())
            continue;
        const std::string before = toText(*board);
        std::vector<BaseGemModel*> fixed;
        // Keeps the gem pointer of each cell that a shuffle may not touch and a null for the
        // others, so equal lists mean that the very same gems stayed put.
        const auto findFixed = [&] {
            std::vector<BaseGemModel*> gems;
            for (const CellModel* cell : board->cells())
                gems.push_back(
                    cell->isCellEnabledToShuffle() && !cell->isInClosedByDoorsArea() ? nullptr : cell->gem());
            return gems;
        };
        fixed = findFixed();
        const bool moves = play<CheckMatchCommand>(*board);
        // There was no move before, so a move afterwards can only come from a shuffle, and the
        // flag must agree with the result.
        EXPECT_EQ(moves, board->shuffling) << before;
        EXPECT_EQ(findFixed(), fixed);
        EXPECT_FALSE(combinations.hasMatch()) << toText(*board);
        EXPECT_EQ(MoveSearch(*board).first().has_value(), moves);
        EXPECT_EQ(hint(*board).empty(), !moves);
        shuffled += moves;
    }
    EXPECT_GT(shuffled, 10);
}

TEST(CheckMatchCommand, BuildsAMoveFromTheOnlyThreeGemsOfAColourOrSaysThatThereIsNone) {
    for (int seed = 1; seed <= 30; ++seed) {
        // R stands here three times and the other colours at most twice, so a move has to use all
        // three of the R gems, whatever the seed.
        const auto board = boardFromText("R O Y G B\n"
                                         "V S L S R\n"
                                         "R O Y G B",
                                         seed);
        const BaseGemModel* ingredient = board->cells()[7]->gem();
        const Logged log(*board);
        ASSERT_TRUE(play<CheckMatchCommand>(*board)) << seed;
        ASSERT_EQ(board->cells()[7]->gem(), ingredient) << "a shuffle leaves ingredients where they are";
        EXPECT_FALSE(board->fieldUtils().hasLine()) << toText(*board);
        EXPECT_THAT(board->availableCombination,
                    testing::AllOf(testing::SizeIs(3), testing::Each(testing::Pointee(
                                                           testing::Property(&BaseGemModel::type, 0)))));
        EXPECT_THAT(log.lines, testing::Contains("SHUFFLE COMPLETE AND FIND COMBINATION : RESUME GAME|"));
    }
    // Two gems of each colour can never make three in a line. The command gives up, and the board
    // must read as it did before.
    const auto board = boardFromText("R O R O");
    const Logged log(*board);
    EXPECT_FALSE(play<CheckMatchCommand>(*board));
    EXPECT_EQ(toText(*board), "R O R O");
    EXPECT_THAT(log.lines, testing::Contains(testing::HasSubstr("10 TIMES AND COMBBINATION NOT FOUND")));
}

TEST(FixMatchCombinationsCommand, RecolorsWhatNobodyMade) {
    const auto board = boardFromText("? ? ? ? ? ?\n"
                                     "G G G O O O=");
    board->addCellEntityModelGenerator();
    // Columns 0 to 2 get type 0 and columns 3 to 5 type 1, which puts two lines into the generated
    // row.
    for (int column = 0; column < 6; ++column)
        board->cells()[column]->gem()->setType(column / 3);
    EXPECT_FALSE(play<FixMatchCombinationsCommand>(*board)) << "the level itself asks for the greens";
    // Only the second row is compared, since the generated gems above it may change colour.
    EXPECT_EQ(toText(*board).substr(toText(*board).find('\n')), "\nG G G O O O=");
    board->cells()[7]->clearGem();
    EXPECT_FALSE(play<FixMatchCombinationsCommand>(*board)) << "and for the others";
    // Cell 10 is the middle of the second line that the level itself sets. With both of those
    // broken, recoloring the generated gems is enough to leave no match.
    board->cells()[10]->clearGem();
    EXPECT_TRUE(play<FixMatchCombinationsCommand>(*board));
    EXPECT_FALSE(CombinationsModel(*board).hasMatch());
}
