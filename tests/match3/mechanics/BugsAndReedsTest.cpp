// What lives on the board by itself: bugs climb and are born, reeds spread.
#include "Play.h"

#include "match3/board/gems/GemModelGenerator.h"
#include "match3/mechanics/obstacles/BugMoveCommand.h"
#include "match3/mechanics/obstacles/BugSpawnCommand.h"
#include "match3/mechanics/obstacles/ReedGeneratorCommand.h"

#include <algorithm>

namespace {

// Counts cells that carry a reed, so growth can be measured as the difference between two calls.
size_t reeds(const GameFieldModel& board) {
    return board.fieldUtils().getCellFeatures(CellFeatureTypes::REED_FEATURE_ELEMENT).size();
}

}

TEST(BugMoveCommand, BugsClimbOneCellWhereTheyCan) {
    struct Case {
        const char* before;
        const char* after;
        bool moved;
    };
    // Each text row is one row of cells and & marks a bug. In the second case the upper bug swaps
    // with O first, which gives R&, O, Y&, and then the lower bug swaps with that same O. A # is
    // jumped over, while a reed above, a grid on the bug's own cell or a P above holds the bug in
    // place.
    const Case cases[] = {
        {"O\nR", "O\nR", false},        {"O\nR&\nY&", "R&\nY&\nO", true}, // the upper one frees the way
        {"O\n#\nR&", "R&\n#\nO", true}, {"O~\nR&", "O~\nR&", false},       {"O\nR&=", "O\nR&=", false},
        {"P\nR&", "P\nR&", false},      {"P\nR&\nY&", "P\nR&\nY&", false},
    };
    for (const Case& one : cases) {
        const auto board = boardFromText(one.before);
        EXPECT_EQ(play<BugMoveCommand>(*board), one.moved) << one.before;
        EXPECT_EQ(toText(*board), one.after);
        EXPECT_EQ(board->count(), 20);
    }
}

TEST(BugMoveCommand, ABugThatFliesOffTakesTheMovesAlong) {
    const auto board = boardFromText("#\nR&\nY&");
    int told = 0;
    const Listener listener = board->on(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE, [&] { ++told; });
    // The upper bug has nothing but # above it, so it leaves with its gem and the move count drops
    // to zero in a single update. The lower bug does not follow in the same run, though the cell
    // above it is now empty.
    EXPECT_TRUE(play<BugMoveCommand>(*board));
    EXPECT_EQ(toText(*board), "#\n.\nY&");
    EXPECT_EQ(board->count(), 0);
    EXPECT_EQ(told, 1);
}

TEST(BugSpawnCommand, KeepsTheSmallestNumberOfBugsAndAddsOneInTime) {
    FieldEditorVO level = levelFromText("R- O Y S R~ G V");
    for (CellRecord& cell : level.screens[0].cells)
        cell.spawn = SpawnCellType::BUG;
    level.screens[0].cells[6].spawn = SpawnCellType::HAS_NO_SPAWN;
    level.screens[0].gems[1]->isHasLabel = true;
    level.screens[0].generator.bugs = SpawnRule{.period = 2, .min = 2};
    const auto board = boardFromLevel(level);
    EXPECT_FALSE(play<BugSpawnCommand>(*board)) << "without a generator";
    board->addCellEntityModelGenerator();

    std::string born;
    std::vector<int> bugs;
    for (int move = 0; move < 8; ++move) {
        born += play<BugSpawnCommand>(*board) ? '+' : '.';
        bugs.push_back(static_cast<int>(std::ranges::count(toText(*board), '&')));
    }
    // The first run fills up to min with two bugs at once. With a period of 2, two quiet runs then
    // lie between births, so runs 3 and 6 add one bug each.
    EXPECT_EQ(born, "+..+..+.");
    EXPECT_EQ(bugs, (std::vector{2, 2, 2, 3, 3, 3, 4, 4}));
    // S, the reed cell and cell 6 without a spawn get no bug. That leaves four places for four
    // bugs, so the final board does not depend on the order in which they were picked.
    EXPECT_EQ(toText(*board), "R& O& Y& S R~ G& V");
    EXPECT_FALSE(board->cells()[1]->gem()->hasLabel());
}

TEST(ReedGeneratorCommand, OneReedAndOneGeneratorGrow) {
    struct Case {
        const char* board;
        int grown;
    };
    // 18 is the generator. In the second case the reed covers O and the generator covers G, which
    // makes two. In the last case three reeds have free neighbours, yet one cell is covered,
    // because one reed grows per run.
    const Case cases[] = {
        {"R O Y", 0},
        {"R~ O Y G 18", 2},
        {"R~ O 18", 1},        // both chose the same cell
        {"R~ O- S R~ L P", 0}, // only what a reed cannot cover
        {"R~ O= 18 42 50 R~", 0},
        {"R~ O& S R~", 1},
        {"R~ O Y R~ G B R~", 1},
    };
    for (const Case& one : cases) {
        const auto board = boardFromText(one.board);
        const int before = reeds(*board);
        EXPECT_EQ(play<ReedGeneratorCommand>(*board), one.grown > 0) << one.board;
        EXPECT_EQ(reeds(*board) - before, one.grown) << one.board;
    }
}

TEST(ReedGeneratorCommand, ReedsDoNotPassClosedDoors) {
    FieldEditorVO level = levelFromText("R~ O");
    // The door stands on the left side of cell 1, between the reed and its one neighbour.
    level.doors.push_back({.position = {0, 1}, .direction = DirectionType::LEFT});
    const auto board = boardFromLevel(level);
    EXPECT_FALSE(play<ReedGeneratorCommand>(*board));
}
