/*
 * Checks the free functions that answer questions about a board, along with the tracery counter,
 * the dimmer and the text form of events. Boards are written as text, one word for a cell and one
 * line for a row, and `cells()` numbers them row by row. Most expectations therefore follow from a
 * cell's place in the text.
 */
#include "attic/board/BoardQuestions.h"
#include "attic/board/EventText.h"
#include "attic/board/SpareEvents.h"
#include "attic/board/TraceryController.h"

#include "match3/ShownBoard.h"
#include "match3/board/level/TextBoard.h"
#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/match/CombinationsModel.h"

#include <gmock/gmock.h>

using namespace BoardQuestions;
using testing::ElementsAre;

TEST(BoardQuestions, TellOfCellsByTheirPlaces) {
    FieldEditorVO level = levelFromText("R  G\n"
                                        "O2 Y");
    // Index 2 is the first cell of the second row. Its gravity now points at cell 3, which also
    // receives from cell 1 above it.
    level.screens[0].cells[2].gravity = DirectionType::RIGHT;
    level.cellViewWidth = 64;
    const auto board = boardFromLevel(level);
    EXPECT_EQ(gravityIn(*board->cells()[3]), (std::vector{DirectionType::RIGHT, DirectionType::DOWN}));

    FieldUtils& utils = board->fieldUtils();
    // Twice the 64 set above.
    EXPECT_EQ(cellViewSize(utils, true), 128);
    EXPECT_EQ(getCellEntityAt(utils, 1, 0)->type(), 1);
    EXPECT_EQ(getCellEntityAt(utils, -1, 0), nullptr);
    removeEntityFromCellAt(utils, 0, 1);
    removeEntityFromCellAt(utils, 0, 2);
    std::vector<CellPosition> free;
    iterateMapProcessor(utils, [&](int row, int column) {
        if (isCellEnabledToActivate(*utils.getCellAt(row, column)))
            free.push_back({row, column});
    });
    EXPECT_THAT(free, ElementsAre(CellPosition{0, 0}, CellPosition{1, 1}));
    EXPECT_TRUE(
        hasCellOpenedNeighborByDirection(board->longField(), *board->cells()[0], DirectionType::DOWN));
    // Cell 0 lies in the top row, so there is nothing above it.
    EXPECT_FALSE(hasCellOpenedNeighborByDirection(board->longField(), *board->cells()[0], DirectionType::UP));
}

TEST(BoardQuestions, KnowWhatACellHolds) {
    using namespace CellFeatureTypes;
    const auto board = boardFromText("S1 R~");
    const CellModel &stone = *board->cells()[0], &reed = *board->cells()[1];
    // One type out of the list is enough; the reed has no door.
    EXPECT_TRUE(hasFeatureTypes(reed, {DOOR, REED_FEATURE_ELEMENT}));
    EXPECT_FALSE(hasFeatureTypes(reed, {DOOR, GRID_FEATURE_ELEMENT}));
    // A match in either list suffices: the stone is found by its gem type, the reed below by its
    // feature.
    EXPECT_TRUE(isHasEntity(stone, {REED_FEATURE_ELEMENT}, {GemTypes::STONE}));
    EXPECT_TRUE(isHasEntity(reed, {REED_FEATURE_ELEMENT}, {GemTypes::STONE}));
    EXPECT_FALSE(isHasEntity(stone, {REED_FEATURE_ELEMENT}));
}

TEST(BoardQuestions, TellWhatTookAHit) {
    const auto board = boardFromText("R R- R2 G");
    CombinationsModel combinations(*board);
    ASSERT_TRUE(combinations.searchCombinations());
    // All three red gems count, though R2 stays on the board with a layer less.
    EXPECT_EQ(entitiesToMatch(*combinations.currentCombinations().front()).size(), 3u)
        << "the gem that had a layer left was hit as well";

    board->gunsController().witchGunBulletTypes = {WitchGunGemModel::STONE_BULLET_TYPE};
    EXPECT_TRUE(isWitchGunShootedBy(*board, GemTypes::STONE));
    EXPECT_FALSE(isWitchGunShootedBy(*board, GemTypes::PATCH));
}

TEST(Tracery, IsTrackedUntilItsPartsGo) {
    FieldEditorVO level = levelFromText("R O");
    // One tracery part in each of the two cells.
    for (int column : {0, 1})
        level.cellFeatures.push_back(
            {.type = CellFeatureTypes::TRACERY, .position = {0, column}, .count = 2});
    const auto board = boardFromLevel(level);
    TraceryController traceries(board->fieldUtils());
    traceries.update();
    EXPECT_EQ(traceries.count(), 2);
    board->cells()[0]->getFeatures()[0]->destroy();
    // No second `update` is called: the count follows the destruction of a part by itself.
    EXPECT_EQ(traceries.count(), 1);
}

TEST(Dimmer, ClearsTheNeighboursThatCouldMatch) {
    ShownBoard shown("G 6 B O\nR Y S1 V");
    DimmerCommand dimmer(*shown.board, *shown.view);
    dimmer.setAllEntityDisabled();
    // Cell 5 is the Y. Its neighbours, diagonals included, are G, 6, B, R and S1; without the key
    // 6 and the stone S1 three are left. Everything was dimmed first, so only the gems brought
    // back are counted.
    enableTargetNeighborsEntity(dimmer, *shown.board->cells()[5]);
    EXPECT_EQ(shown.view->middleCellsEntitiesLayer().count(), 3u) << "neither the key nor the stone";
}

TEST(BoardQuestions, AGemIsMadeFromAText) {
    const auto board = boardFromLevel(levelFromText("R G"));
    using namespace GemSubType;
    // The number before the underscore is the colour, the one behind it the subtype; without an
    // underscore the gem is simple.
    for (const auto& [text, subType, isInteractive] :
         {std::tuple{"2", SIMPLE, false}, {"2_4", X_CROSS_BOMB, false}, {"2_8", COLOR_BOMB, true}}) {
        const GemPtr gem = generateByComplexType(*board, text);
        EXPECT_EQ(gem->subType(), subType) << text;
        EXPECT_EQ(gem->interactive(), isInteractive) << text;
    }
    EXPECT_EQ(generateByComplexType(*board, "3_4")->type(), 3);
}

TEST(BoardQuestions, KnowTheBoardsExtentAndItsCorners) {
    const auto board = boardFromText("# # #  #\n"
                                     "# R S2 #\n"
                                     "# L G2~ #");
    const FieldUtils& utils = board->fieldUtils();
    RealFieldSize size;
    size.setRealFieldSize(utils);
    // Of three rows and four columns only the part without # counts, which is two by two.
    EXPECT_EQ(std::pair(size.realRowCount, size.realColumnCount), std::pair(2, 2));
    const CellModel& cell = *utils.getCellAt(1, 1);
    // The # cells lie outside the real field but are still found as corners.
    EXPECT_THAT(
        (std::array{topLeftCell(cell), topRightCell(cell), bottomLeftCell(cell), bottomRightCell(cell)}),
        ElementsAre(utils.getCellAt(0, 0), utils.getCellAt(0, 2), utils.getCellAt(2, 0),
                    utils.getCellAt(2, 2)));
    // Only the cell G2~ bears a feature, and it is not a grid.
    EXPECT_EQ(calcCellFeatures(utils), 1);
    EXPECT_EQ(calcCellFeatures(utils, CellFeatureTypes::GRID_FEATURE_ELEMENT), 0);
}

TEST(BoardQuestions, TimeIsGivenAlsoToABombThatIsPartOfACombination) {
    const auto board = boardFromText("R!");
    BaseGemModel& bomb = *board->cells()[0]->gem();
    // The reservation must not exclude the bomb from the extra time.
    bomb.combinationReserved = true;
    modifyTimerBombsCount(*board, 3);
    EXPECT_EQ(bomb.timer(), 12);
}

TEST(BoardEvents, ReadAsALine) {
    EXPECT_EQ(eventToString("GemEvent", GemEvent::SHOW),
              R"([GemEvent type="GemEvent.show" bubbles=false cancelable=false eventPhase=2])");
}
