// Search, removal and fall together, on boards that hold a bit of everything.
#include "Play.h"

#include "match3/board/gems/GemModelGenerator.h"
#include "match3/mechanics/moves/FullDownGemsCommand.h"

#include <set>

namespace {

// Builds a board of 8 rows by 9 columns from the seed, which also sets how crowded it is: about
// seed % 60 percent of the cells get a special word. Seed 30 gives some 30 percent, seeds 60 and
// 120 give none.
std::unique_ptr<GameFieldModel> randomBoard(int seed) {
    constexpr const char* WORDS[] = {"#",  "S2", "S1", "P2", "R~", "O=", "Y==", "Y-", "G|", "B+", "Rx", "Oo",
                                     "V@", "G*", "R%", "G!", "51", "52", "L",   "C2", "42", "17", "O&", "Y$"};
    Random random(seed);
    std::string rows;
    for (int cell = 0; cell < 72; ++cell) {
        rows += random.below(100) < seed % 60 ? WORDS[random.below(std::size(WORDS))] : "?";
        rows += cell % 9 == 8 ? "\n" : " ";
    }
    FieldEditorVO level = levelFromText(rows);
    // Adds up to five doors. The braces fix the order of the draws as row, column, direction, so a
    // seed keeps its board. Directions are even numbers from 0 to 6.
    for (int door = random.below(6); door > 0; --door)
        level.doors.push_back(
            {.position = {random.below(8), random.below(9)}, .direction = 2 * random.below(4)});
    auto board = boardFromLevel(level, seed);
    board->addCellEntityModelGenerator();
    return board;
}

// Rules that hold after each fall: a gem lies in a cell that can contain it, in one cell alone,
// knows its own place and is not destroyed. An activated gem may remain only behind closed doors
// or as a gun.
void checkSound(const GameFieldModel& board, const std::string& where) {
    std::set<const BaseGemModel*> gems;
    for (const CellModel* cell : board.cells()) {
        const BaseGemModel* gem = cell->gem();
        if (!gem)
            continue;
        EXPECT_TRUE(cell->ableToContain()) << where;
        EXPECT_TRUE(gems.insert(gem).second) << where << " one gem in two cells";
        EXPECT_TRUE(gem->row() == cell->row() && gem->column() == cell->column()) << where;
        EXPECT_FALSE(gem->isDestroyed()) << where;
        const bool mayBeActivated = cell->isInClosedByDoorsArea() || gem->type() == GemTypes::GUN;
        EXPECT_TRUE(!gem->activated || mayBeActivated) << where << gem->toString();
    }
}

}

TEST(Cascade, EndsWithABoardAtRest) {
    for (int seed = 1; seed <= 150; ++seed) {
        const auto board = randomBoard(seed);
        CombinationsModel combinations(*board);
        int rounds = 0;
        play<FullDownGemsCommand>(*board);
        // The condition does the search of each round, and the loop ends when nothing is found. A
        // board that keeps matching stops at round 300 and fails the check below.
        while (!searchOnce(*board, combinations).empty() && ++rounds < 300) {
            play<FullDownGemsCommand>(*board);
            checkSound(*board, "seed " + std::to_string(seed) + " round " + std::to_string(rounds) + "\n");
            // Stops at the first unsound board, so that its seed and round are not buried under
            // later failures.
            if (testing::Test::HasFailure())
                return;
            combinations.checkForPhaseActivated();
        }
        EXPECT_LT(rounds, 300) << seed << "\n" << toText(*board);
        const std::string rest = toText(*board);
        // One more fall on a resting board must change nothing.
        play<FullDownGemsCommand>(*board);
        EXPECT_EQ(toText(*board), rest) << "seed " << seed;
    }
}
