/*
 * Checks how cells link to their neighbours, hold gems and features, pass a match on to the cells
 * beside them, and how the field helpers find lines. Boards are built from a drawing or from a
 * level to which doors were added first. Cells are then picked by their index, counted row by row
 * from the top left. Doors in the level take effect when the board is built; a door switched later
 * needs refreshLinks() before the cells notice.
 */
#include "match3/board/level/TextBoard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace DirectionType;

// A corner can be reached by two ways, and one open way is enough. From cell 1 the way left is
// shut, but down to cell 3 and then left leads to cell 2. The second door shuts the way down as
// well, so the corner becomes null.
TEST(Cell, ReachesACornerAroundOneOpenSide) {
    FieldEditorVO level = levelFromText("R R\nR R");
    level.doors.push_back({.position = {0, 1}, .direction = LEFT, .color = 0});
    const auto half = boardFromLevel(level);
    const CellModel& corner = *half->cells()[1];
    EXPECT_FALSE(corner.leftCell());
    EXPECT_TRUE(corner.getNeighborAt(DOWN_LEFT));

    level.doors.push_back({.position = {1, 1}, .direction = UP, .color = 0});
    const auto closed = boardFromLevel(level);
    EXPECT_FALSE(closed->cells()[1]->getNeighborAt(DOWN_LEFT));
    EXPECT_FALSE(closed->cells()[1]->getNeighborAt(NO));
}

// The middle cell has holes on all four sides, yet counts as closed in only once doors stand
// there.
TEST(Cell, DoorsShutOffWhatHolesDoNot) {
    FieldEditorVO level = levelFromText("R # R\n"
                                        "# R #\n"
                                        "R # R");
    EXPECT_FALSE(boardFromLevel(level)->cells()[4]->isInClosedByDoorsArea());

    for (int side : SIDES)
        level.doors.push_back({.position = {1, 1}, .direction = side, .color = 1});
    const auto board = boardFromLevel(level);
    EXPECT_TRUE(board->cells()[4]->isInClosedByDoorsArea());
    EXPECT_FALSE(board->cells()[0]->isInClosedByDoorsArea());

    int left = 0;
    const Listener listener = board->cells()[4]->on(CellEvent::CELL_LEAVES_CLOSED_AREA, [&] { ++left; });
    board->cells()[4]->getFeatureByType(CellFeatureTypes::DOOR)->setActive(false);
    board->refreshLinks();
    // The second refresh finds the cell already outside, so the event must not come again.
    board->refreshLinks();
    EXPECT_EQ(left, 1);
}

TEST(Cell, KeepsAndLetsGoOfItsGem) {
    const auto board = boardFromText("R . G");
    CellModel& cell = *board->cells()[0];
    // This pointer keeps the gem alive after the cell has let go of it.
    const GemPtr red = cell.gemPtr();
    // Replacing a gem does not destroy it; only clearGem() does.
    cell.putGem(board->cells()[2]->gemPtr());
    EXPECT_FALSE(red->isDestroyed());
    cell.putGem(red);
    cell.clearGem();
    EXPECT_TRUE(red->isDestroyed());
    // Putting a destroyed gem into a cell brings it back to life and gives it the place of that
    // cell.
    board->cells()[1]->putGem(red);
    EXPECT_FALSE(red->isDestroyed());
    EXPECT_EQ(red->column(), 1);
}

TEST(Cell, FeaturesHoldAGemUntilTheirLastLayerGoes) {
    const auto board = boardFromText("R== G~");
    CellModel& cell = *board->cells()[0];
    CellFeatureModel& grid = *cell.getFeatureByType(CellFeatureTypes::GRID_FEATURE_ELEMENT);
    // A grid lets its gem match but not be swapped, while a reed prevents the match too.
    EXPECT_TRUE(cell.canMatch());
    EXPECT_TRUE(cell.hasSwapBlockGemFeature());
    EXPECT_FALSE(board->cells()[1]->canMatch());
    // The grid has two layers. The first removal takes one and returns false, as the feature
    // stays; the second takes the last, returns true and frees the gem.
    EXPECT_FALSE(cell.removeFeature(grid));
    EXPECT_TRUE(cell.gem()->affectedByCellFeature());
    EXPECT_TRUE(cell.removeFeature(grid));
    EXPECT_FALSE(cell.gem()->affectedByCellFeature());
    EXPECT_TRUE(cell.hasMovableEntity());
}

TEST(Cell, AMatchHitsWhatLiesBesideIt) {
    const auto board = boardFromText("S2 R  G~\n"
                                     "C1 R~ S1=");
    board->cells()[1]->sayNeighborsMatch();
    EXPECT_EQ(board->cells()[0]->gem()->count(), 1);
    EXPECT_TRUE(board->cells()[0]->gem()->isElementCounterDecreased);
    EXPECT_TRUE(
        board->cells()[2]->getFeatureByType(CellFeatureTypes::REED_FEATURE_ELEMENT)->isReadyForDestroy);

    // Under a reed a match says nothing to its neighbours.
    board->cells()[4]->sayNeighborsMatch();
    EXPECT_EQ(board->cells()[3]->gem()->count(), 1);
    // Told directly, the same C1 does react, so its silence above was due to the reed over cell 4
    // and not to the gem.
    board->cells()[3]->sayNeighborMatch(board->cells()[0]);
    EXPECT_TRUE(board->cells()[3]->gem()->isElementReadyFroCollectAny);
}

TEST(Cell, ProbesFindLinesButNotTheGapBetweenTwo) {
    const auto board = boardFromText("R R . R R\n"
                                     "G R G . .");
    const FieldUtils& utils = board->fieldUtils();
    // Colour 0 is R, and cell 2 has two of them on either side.
    EXPECT_TRUE(utils.hasComboAroundCell(*board->cells()[2], 0));
    // One G on each side of cell 6 would make three in a row, but the probe does not join the two
    // sides.
    EXPECT_FALSE(utils.hasComboAroundCell(*board->cells()[6], 3));
    // Only the left pair is returned, nearest gem first, though the right pair would do as well.
    EXPECT_THAT(utils.getOtherComboGemsSameColor(*board->cells()[2], 0),
                testing::ElementsAre(board->cells()[1]->gemPtr(), board->cells()[0]->gemPtr()));
    EXPECT_FALSE(utils.hasLine());
}

TEST(Cell, ASwapIsAMoveWhenItMakesALine) {
    const auto board = boardFromText("R G R\n"
                                     "G R G");
    const FieldUtils& utils = board->fieldUtils();
    EXPECT_FALSE(utils.hasLine());
    // Swapping the middle column gives R R R above G G G. Swapping cells 0 and 1 gives G R R,
    // which is no line.
    EXPECT_TRUE(utils.isSwapMatching(*board->cells()[1], *board->cells()[4]));
    EXPECT_FALSE(utils.isSwapMatching(*board->cells()[0], *board->cells()[1]));
    // Trying out a swap has to leave the board as it was.
    EXPECT_EQ(toText(*board), "R G R\nG R G");
}

TEST(Cell, AFeatureOfAnUnknownKindCoversItsGemAsWell) {
    for (const int type : {0, 33, -1}) {
        const auto board = boardFromText("R");
        CellModel& cell = *board->cells()[0];
        // The local pointer keeps the feature valid for the removal below.
        const FeaturePtr feature = CellFeatureModel::create(type, 1);
        cell.addFeature(feature);
        EXPECT_TRUE(cell.gem()->affectedByCellFeature()) << type;
        EXPECT_FALSE(cell.gem()->isHidden()) << type;
        cell.removeFeature(*feature);
        EXPECT_FALSE(cell.gem()->affectedByCellFeature()) << type;
    }
}
