// Rules in which four gems in a square match as well.
#include "match3/board/level/TextBoard.h"
#include "match3/mechanics/moves/GemShuffle.h"

#include <gtest/gtest.h>

// Plays under rules in which a square of four gems is a match too, and checks that the search for
// moves knows about them. Boards filled at random from many seeds start without a match, and the
// moves found must be as many as the swaps that work when tried.
static constexpr struct : GemOptions {
    bool hasSquareCombinations() const override { return true; }
} RULES_WITH_SQUARES;

static GameFieldModel boardWithSquares(std::string_view rows, uint64_t seed) {
    BoardContext context(seed);
    // Only the address is handed over, so the rules are a static object that outlives the boards.
    context.gemOptions = &RULES_WITH_SQUARES;
    return GameFieldModel(std::make_shared<FieldEditorVO>(levelFromText(rows)), std::move(context));
}

TEST(Squares, TheSearchForMovesFindsWhatTryingEverySwapFinds) {
    for (uint64_t seed = 1; seed <= 200; ++seed) {
        GameFieldModel board =
            boardWithSquares("? ? ? ? ?\n? ? ? ? ?\n? ? ? ? ?\n? ? ? ? ?\n? ? ? ? ?", seed);
        board.addCellEntityModelGenerator();
        CombinationsModel combinations(board);
        ASSERT_FALSE(combinations.hasMatch()) << toText(board);
        size_t tried = 0;
        for (CellModel* cell : board.cells())
            for (CellModel* other : {cell->rightCell(), cell->bottomCell()})
                tried += other && combinations.hasMatchAfterSwap(*cell, *other);
        ASSERT_EQ(MoveSearch(board).all().size(), tried) << toText(board);
    }
}

TEST(Squares, CanBeAskedForUnderAnyRulesAndReportAnotherType) {
    const auto board = boardFromText("R R G\nR R B\nY O V");
    CombinationsModel combinations(*board);
    EXPECT_FALSE(combinations.hasMatch());
    // The R gems form a square that the usual rules ignore. Registering squares makes it count,
    // under the type given here.
    combinations.registerPatterns(true, GemCombinationType::MATCH_3LINE);
    ASSERT_TRUE(combinations.searchCombinations());
    const GemCombinationModel& square = *combinations.currentCombinations().front();
    EXPECT_EQ(square.type(), GemCombinationType::MATCH_3LINE);
    EXPECT_EQ(square.gems().size(), 4u);
}
