#include "Settle.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

struct Fall {
    const char* name;
    const char* before;
    const char* after;
};

class Falling : public testing::TestWithParam<Fall> {};

TEST_P(Falling, EndsWhereItShould) {
    const auto board = boardFromText(GetParam().before);
    settle(*board);
    EXPECT_EQ(toText(*board), GetParam().after);
}

INSTANTIATE_TEST_SUITE_P(
    Cases, Falling,
    testing::Values(
        Fall{"straight", "R\nG\n.\n.", ".\n.\nR\nG"}, Fall{"throughHoles", "R\n#\n#\n.", ".\n#\n#\nR"},
        Fall{"sidewaysBelowWhatCannotFall", "R G=\n# .", ". G=\n# R"},
        Fall{"leftBeforeRight", "G= R G=\n.  #  .", "G= . G=\nR  # ."},
        // The cell beside is filled from above sooner or later.
        Fall{"neverWhereAnotherGemWillFall", "R G\n# .", "R .\n# G"},
        Fall{"neverBelowAnEmptyHead", "R .\n# .", "R .\n# ."}, Fall{"notOutOfACushion", "R_\n.", "R\n."},
        Fall{"intoACushionAndNoFurther", "R\n._\n.", ".\nR\n."}, Fall{"notUnderAGrid", "R=\n.", "R=\n."},
        Fall{"notUnderAReed", "R~\n.", "R~\n."},
        // A patch with layers lies flat: gems pass over it and never rest on it.
        Fall{"overAPatch", "R\nP2\n.", ".\nP2\nR"}, Fall{"notIntoAReedOnAPatch", "R\nP2~\n.", "R\nP2~\n."},
        Fall{"stopsAboveAPatchAtTheBottom", "R\n.\nP2", ".\nR\nP2"}),
    [](const auto& info) { return info.param.name; });

// Gravity of each cell is written into the level.
std::unique_ptr<GameFieldModel> boardWithGravity(std::string_view rows, std::vector<int> gravity) {
    FieldEditorVO level = levelFromText(rows);
    for (size_t i = 0; i < gravity.size(); ++i)
        level.screens.front().cells[i].gravity = gravity[i];
    return boardFromLevel(level);
}

TEST(Gravity, CarriesGemsSidewaysAndUp) {
    const auto board = boardWithGravity(". .\n"
                                        "R .",
                                        {6, 0, 4, 8});
    settle(*board);
    EXPECT_EQ(toText(*board), ". .\n"
                              ". R");
}

// Where two ways meet, gems of the one pass a cell that is kept for a gem of the other.
TEST(Gravity, BringsGemsThroughHolesPastOthers) {
    const auto board = boardWithGravity("R O Y G # B V\n"
                                        "V B G Y . . .",
                                        {6, 6, 6, 6, 7, 6, 8, 6, 6, 6, 6, 6, 6, 8});
    settle(*board);
    EXPECT_EQ(toText(*board), ". R O Y # B V\n"
                              ". . V B G G Y");
}

TEST(Gravity, ReadsWaysOutFromTheLastDigit) {
    const auto board = boardWithGravity(". .\n. .", {60, 0, 0, 0});
    const CellModel& cell = *board->cells()[0];
    EXPECT_THAT(std::vector<int>(cell.gravityOut().begin(), cell.gravityOut().end()),
                testing::ElementsAre(DirectionType::DOWN, DirectionType::RIGHT));
    EXPECT_EQ(board->getGravityInCell(0, 0), 60);
    EXPECT_EQ(board->getGravityInCell(2, 0), DirectionType::NO);
}

// Two by two cells that feed each other in a circle, with one way out of it.
TEST(Gravity, ARingNeitherHangsNorCarriesGemsInCircles) {
    const auto board = boardWithGravity("R . .\n"
                                        ". . .\n"
                                        "# # .",
                                        {0, 2, 0, 6, 4, 0, 0, 0, 0});
    settle(*board);
    EXPECT_EQ(board->fieldUtils().getCurrentGemsList().size(), 1u);
}

// Two ways out of every cell would double a careless list with each row.
TEST(Gravity, ManyWaysDownStayCheap) {
    std::string rows;
    for (int row = 0; row < 32; ++row)
        rows += "R . R . R . R . R . R . R . R .\n";
    const auto board = boardWithGravity(rows, std::vector<int>(32 * 16, 10));
    EXPECT_LT(board->cellsListByPriority().size(), 32u * 16 * 2);
    settle(*board);
    EXPECT_EQ(board->fieldUtils().getCurrentGemsList().size(), 32u * 8);
}

TEST(Gravity, AClosedDoorStopsAGemAndAnOpenOneLetsItPass) {
    FieldEditorVO level = levelFromText("R\n.");
    level.doors.push_back({.position = {1, 0}, .direction = DirectionType::UP, .color = 2});
    const auto board = boardFromLevel(level);
    settle(*board);
    EXPECT_EQ(toText(*board), "R\n.");

    board->cells()[1]->getFeatureByType(CellFeatureTypes::DOOR)->setActive(false);
    board->refreshLinks();
    settle(*board);
    EXPECT_EQ(toText(*board), ".\nR");
}

// A gem that hangs over a patch and goes leaves the patch behind.
TEST(Gravity, APatchSurvivesWhatLiesOverIt) {
    const auto board = boardFromText("R\nP2\n.");
    CellModel& patch = *board->cells()[1];
    ASSERT_TRUE(board->fallingStep().fallGemFrom(*board->cells()[0]));
    ASSERT_EQ(patch.gem()->type(), 0);
    patch.clearGem();
    EXPECT_EQ(toText(*board), ".\nP2\n.");
}

}

TEST(Gravity, NoGemSlidesIntoAColumnThatIsStillBeingFilledFromAbove) {
    const auto board = boardFromText("G G\n"
                                     "G .\n"
                                     "R .\n"
                                     "O .");
    EXPECT_FALSE(board->fallingStep().fallGemFrom(*board->fieldUtils().getCellAt(2, 0)));
    board->cells()[1]->gem()->movable = false;
    EXPECT_TRUE(board->fallingStep().fallGemFrom(*board->fieldUtils().getCellAt(2, 0)));
}
