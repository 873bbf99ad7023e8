// What bosses and platforms do to the board between two moves.
#include "Play.h"
#include "QuietView.h"
#include "match3/board/machinery/LongField.h"
#include "match3/board/machinery/PlatformsModel.h"
#include "match3/mechanics/boss/AddBlockElementsCommand.h"
#include "match3/mechanics/boss/ColorizeCellsCommand.h"
#include "match3/mechanics/boss/DestroyCellsCommand.h"
#include "match3/mechanics/obstacles/FlyingCellsCommand.h"

using namespace BossConstants;

namespace {

// A skill with the board before and after it. As in the search tests, the letters stand for gems
// and the signs after them for what they carry or what covers them.
struct BossCase {
    BossRecord boss;
    const char* before;
    const char* after;
};

// Runs one command on a new board and hands the board back, so that a test can look at more than
// its text. The skill and the Play end with this call.
template <class Command> std::unique_ptr<GameFieldModel> useSkill(const BossCase& one, uint64_t seed = 1) {
    auto board = boardFromText(one.before, seed);
    BossSkillInfoVO skill(one.boss);
    Play(*board).run(std::make_shared<Command>(skill));
    return board;
}

// Counts a character in the printed board, so a gem that carries something counts as well: R- is
// one R.
int count(const GameFieldModel& board, char sign) {
    return static_cast<int>(std::ranges::count(toText(board), sign));
}

}

TEST(BossSkill, PutsBlockersOnlyWhereTheyCanBe) {
    const char* const board = "R O- S2 P 18 42 44 C 51 R~ R= R! 26 L";
    // A value of 99 is far above the 14 cells, so each cell that allows the blocker gets it and
    // chance has no say. A cell that keeps its text is one that refuses that blocker.
    const BossCase cases[] = {
        {{.skillId = BOMB_BLOCKER_SKILL, .value = 99, .timer = 5},
         board,
         "R! O! S2 P 18 42 44 C 51 R~ R= R! 26 L"},
        {{.skillId = THORN_BLOCKER_SKILL, .value = 99},
         board,
         "R== O- S2== P 18 42 44 C 51 R~ R= R! 26== L=="},
        {{.skillId = REED_BLOCKER_SKILL, .value = 99}, board, "R~ O- S2~ P 18 42 44 C 51~ R~ R= R! 26~ L"},
        {{.skillId = STONE_BLOCKER_SKILL, .value = 99, .gradation = 3},
         board,
         "S3 S3 S3 P 18 S3 44 C S3 R~ R= R! S3 S3"},
    };
    for (const BossCase& one : cases)
        EXPECT_EQ(toText(*useSkill<AddBlockElementsCommand>(one)), one.after);
    // The timer of the skill is handed on to the gem that becomes a bomb.
    EXPECT_EQ(useSkill<AddBlockElementsCommand>(cases[0])->cells()[0]->gem()->timer(), 5);
}

TEST(BossSkill, ChoosesTheNamedCellsItCanUse) {
    // Cells that cannot take the blocker are passed over, such as the O! in the first case. For
    // stones a plain gem goes first: with S1, O and S3 named, just the O changes although two are
    // allowed. With no plain gem among them, the weaker S1 is raised to S3, and the S3 stays.
    const BossCase cases[] = {
        {{.skillId = BOMB_BLOCKER_SKILL, .cells = {{0, 0}, {0, 1}}}, "R O! Y", "R! O! Y"},
        {{.skillId = STONE_BLOCKER_SKILL, .value = 2, .cells = {{0, 0}, {0, 1}, {0, 2}}, .gradation = 3},
         "S1 O S3 G",
         "S1 S3 S3 G"},
        {{.skillId = STONE_BLOCKER_SKILL, .value = 2, .cells = {{0, 0}, {0, 2}}, .gradation = 3},
         "S1 O S3 G",
         "S3 O S3 G"},
        // A shape that stays, where it fits and where it does not.
        {{.skillId = REED_BLOCKER_SKILL, .cells = {{0, 0}, {0, 1}}, .fixed = true}, "R O Y", "R~ O~ Y"},
        {{.skillId = REED_BLOCKER_SKILL, .cells = {{0, 0}, {0, 1}}, .fixed = true}, "R # Y", "R # Y"},
        // One that moves has room only once.
        {{.skillId = REED_BLOCKER_SKILL, .cells = {{0, 0}, {0, 1}}},
         "R # Y G\n# O # B",
         "R # Y~ G~\n# O #  B"},
    };
    for (const BossCase& one : cases)
        EXPECT_EQ(toText(*useSkill<AddBlockElementsCommand>(one)), one.after);
}

TEST(BossSkill, FindsEveryPlaceOfAShapeOnceAndLooksAgainAtTheBoard) {
    const auto board = boardFromText("R O Y\nG B V\nR O Y");
    BossSkillInfoVO skill({.skillId = REED_BLOCKER_SKILL, .cells = {{1, 1}, {1, 2}}});
    Play play(*board);
    play.run(std::make_shared<AddBlockElementsCommand>(skill));
    // A pair lying side by side has two places in each of three rows, which makes 6. Just one of
    // them is used, so two reeds appear.
    EXPECT_EQ(skill.positions.size(), 6u);
    EXPECT_EQ(count(*board, '~'), 2);
    // The places were found on a full board. With the cells destroyed, the second run has to check
    // them again and put nothing down.
    for (CellModel* cell : board->cells())
        cell->destroy();
    play.run(std::make_shared<AddBlockElementsCommand>(skill));
    EXPECT_EQ(count(*board, '#'), 9);
}

TEST(BossSkill, DestroysCellsSoThatGemsFallThrough) {
    // Each cell here holds something that keeps it from being destroyed, so a value of 9 makes no
    // hole.
    const char* const spared = "S 44 C 50 17 26 51 R% P";
    EXPECT_EQ(count(*useSkill<DestroyCellsCommand>({{.skillId = DESTROY_SKILL, .value = 9}, spared}), '#'),
              0);
    const char* const open = "R O Y\nG B V";
    // For this skill the named cells are the ones to keep. Of six cells, one is kept, so a value
    // of 9 stops at five holes and cell 5 still holds its V.
    for (const auto& [value, holes] : {std::pair{0, 0}, {2, 2}, {9, 5}}) {
        const auto board = useSkill<DestroyCellsCommand>(
            {{.skillId = DESTROY_SKILL, .value = value, .cells = {{1, 2}}}, open});
        EXPECT_EQ(count(*board, '#'), holes);
        EXPECT_EQ(board->cells()[5]->gem()->type(), 5);
        for (const CellModel* cell : board->cells())
            EXPECT_TRUE(cell->row() == 1 || !cell->isBottom()) << "a hole lets gems through";
    }
}

TEST(BossSkill, ColorizesWhatThePlayerNeedsAndMakesNoMatch) {
    // Nineteen seeds give different choices, and the rules below have to hold for each of them.
    for (uint64_t seed = 1; seed < 20; ++seed) {
        FieldEditorVO level = levelFromText("R- O O R\n"
                                            "Y  R Y O\n"
                                            "51 R O G");
        level.screens[0].objectives = {{.type = 0, .subType = 0, .objectiveCount = 9}};
        // The last two colors have a chance of zero, so neither B nor V may appear as a new color.
        level.screens[0].generator.chances = {1, 1, 1, 1, 0, 0};
        const auto board = boardFromLevel(level, seed);
        // The hint holds the red bomb in cell 0 and the O beside it. The goal wants reds, so the
        // bomb is the one to lose its color.
        board->availableCombination = {board->cells()[0]->gemPtr(), board->cells()[1]->gemPtr()};
        BossSkillInfoVO skill({.skillId = COLORIZE_SKILL, .value = 3});
        Play(*board).run(std::make_shared<ColorizeCellsCommand>(skill));
        // Four reds less the skill's value of 3 leave one. The bomb in cell 0 is among those
        // changed in each run, and it keeps its kind while its color changes.
        EXPECT_EQ(count(*board, 'R'), 1);
        EXPECT_EQ(count(*board, 'B') + count(*board, 'V'), 0);
        EXPECT_NE(board->cells()[0]->gem()->type(), 0) << "the hint comes first";
        EXPECT_EQ(board->cells()[0]->gem()->subType(), GemSubType::H_BOMB);
        EXPECT_FALSE(board->fieldUtils().hasLine()) << toText(*board);
    }
}

TEST(FlyingCells, MakeTheirHopsAndRoomForEachOther) {
    FieldEditorVO level = levelFromText("R . G . # #\n"
                                        "O O O O O O");
    const auto mark = [&](int cell, int type) {
        level.screens[0].cells[cell].type = type;
        level.screens[0].cells[cell].isMovableMainInGroup = true;
    };
    mark(0, 101);
    mark(2, 102);
    // The first platform makes two hops and the second makes one. The first one's way leads
    // through column 2, where the second stands, so both have to move in the same hop.
    level.platforms = {{.type = 101, .speed = 2, .path = {{0, 2}, {0, 3}}},
                       {.type = 102, .speed = 1, .path = {{0, 4}}}};
    const auto board = boardFromLevel(level);
    std::string events;
    const Listener begin = board->on(BaseGameFieldEvent::PLATFORM_FLY_BEGIN, [&] { events += "begin "; });
    const Listener end = board->on(BaseGameFieldEvent::PLATFORM_FLY_COMPLETE, [&] { events += "end"; });
    // Plans the hops of this turn; the command below then carries them out.
    board->platformsModel().updateStepMehanics();
    struct : QuietView {
        // Notes how many cells a hop moves and reports it complete at once, so that no animation
        // holds up the flight.
        void showPlatformHop(const std::vector<CellModel*>& cells, std::function<void()> complete) override {
            hops.push_back(static_cast<int>(cells.size()));
            complete();
        }
        std::vector<int> hops;
    } view;
    EXPECT_TRUE(Play(*board, &view).run(std::make_shared<FlyingCellsCommand>()));
    EXPECT_EQ(view.hops, (std::vector{4, 2})) << "each platform, and the cell that made way for it";
    EXPECT_EQ(toText(*board), "# . . R G #\nO O O O O O");
    EXPECT_EQ(events, "begin end");
    // The field's own lookup and the links between neighbours have to follow the cells to their
    // new places, not just the printed board.
    EXPECT_EQ(&board->longField().getCellAt(0, 3), board->cells()[3]);
    EXPECT_EQ(board->cells()[3]->rightCell(), board->cells()[4]);
    // Both paths are used up, so there is nothing left to fly, and another run of the command
    // returns false.
    EXPECT_FALSE(board->platformsModel().hasAnyPlatformToMoveThisTurn());
    EXPECT_FALSE(play<FlyingCellsCommand>(*board));
}

TEST(FlyingCells, MakeUpForBlockedHopsInTheNextFlightUnlessOnlyOneWasLeft) {
    // The column that the platform reaches in its second flight, after its second hop was blocked.
    for (const auto& [speed, column] : {std::pair{2, 3}, {3, 3}, {4, 4}}) {
        FieldEditorVO level = levelFromText("R . G . . . .");
        level.screens[0].cells[0] = {.type = 101, .isMovableMainInGroup = true};
        // The cell in column 2 has a platform type, so it does not make way: the first flight ends
        // at column 1 whatever the speed.
        level.screens[0].cells[2].type = 102;
        level.platforms = {{.type = 101, .speed = speed, .path = {{0, 1}, {0, 2}, {0, 3}, {0, 4}, {0, 5}}}};
        const auto board = boardFromLevel(level);
        // The reference stays with the cell as it moves, so its column shows how far the platform
        // has come.
        const CellModel& platform = *board->cells()[0];
        // The second flight makes the hops that were left. Speed 4 has three left and goes from
        // column 1 to 4; speed 3 has two and gets to 3. Speed 2 has a single one left, which is
        // not made up for: the flight makes its usual two hops and also ends at 3.
        for (const int reached : {1, column}) {
            board->platformsModel().updateStepMehanics();
            EXPECT_TRUE(board->platformsModel().hasMovableCells());
            play<FlyingCellsCommand>(*board);
            EXPECT_EQ(platform.column(), reached) << speed;
            if (reached == 1)
                board->cells()[2]->setType(CellModelType::NORMAL);
        }
    }
}

TEST(BossSkill, PassesOverPlacesBesideTheBoard) {
    // With a value, the cells are separate choices, so {0, 5} is skipped and {0, 1} still gets its
    // reed. Without one they form a shape, and a shape with a cell off the board is not put down
    // in part.
    const BossCase cases[] = {
        {{.skillId = REED_BLOCKER_SKILL, .value = 2, .cells = {{0, 1}, {0, 5}}}, "R G", "R G~"},
        {{.skillId = REED_BLOCKER_SKILL, .cells = {{0, -1}, {0, 0}}}, "R G", "R G"},
        {{.skillId = REED_BLOCKER_SKILL, .cells = {{0, 1}, {0, 2}}, .fixed = true}, "R G", "R G"},
    };
    for (const BossCase& one : cases)
        EXPECT_EQ(toText(*useSkill<AddBlockElementsCommand>(one)), one.after);
}

TEST(BossSkill, ADestroyedCellLosesItsGridAndLeavesItsTraceryWinnable) {
    FieldEditorVO level = levelFromText("R== G G G");
    // The picture has one piece on the cell that will go and one on a cell that stays, with two
    // layers each.
    for (const int column : {0, 1})
        level.cellFeatures.push_back(
            {.type = CellFeatureTypes::TRACERY, .position = {0, column}, .count = 2, .total = 2});
    const auto board = boardFromLevel(level);
    // The grid is held here because its cell is about to go and could not be asked for it
    // afterwards.
    const FeaturePtr grid = board->cells()[0]->getFeatures()[0];
    // Three of the four cells are named and therefore kept, so column 0 is the one that goes.
    BossSkillInfoVO skill({.skillId = DESTROY_SKILL, .value = 1, .cells = {{0, 1}, {0, 2}, {0, 3}}});
    Play play(*board);
    play.run(std::make_shared<DestroyCellsCommand>(skill));
    EXPECT_EQ(toText(*board), "# G G G");
    EXPECT_TRUE(grid->isDestroyed());
    // The three G match once. That has to be enough to finish the picture, although the piece left
    // in column 1 still had two layers; otherwise the lost piece would leave it unfinished.
    searchOnce(*board, play.combinations);
    EXPECT_TRUE(std::ranges::none_of(board->cells(), &CellModel::hasFeatures));
}

TEST(BossSkill, LeavesAGemItsColorWhereEveryOtherWouldMatch) {
    FieldEditorVO level = levelFromText("O O R G G");
    level.screens[0].objectives = {{.type = 0, .objectiveCount = 9}};
    // R, O and G alone have a chance. O would complete a line on the left and G one on the right,
    // so the gem has no color to change to and stays R, although the goal makes it a target.
    level.screens[0].generator.chances = {1, 1, 0, 1, 0, 0};
    const auto board = boardFromLevel(level);
    board->addCellEntityModelGenerator();
    BossSkillInfoVO skill({.skillId = COLORIZE_SKILL, .value = 1});
    Play(*board).run(std::make_shared<ColorizeCellsCommand>(skill));
    EXPECT_EQ(toText(*board), "O O R G G");
}
