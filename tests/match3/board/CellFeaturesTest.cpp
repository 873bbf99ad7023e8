// Reeds, grids, traceries and doors, and who opens them.
#include "match3/board/gems/DoorButton.h"
#include "match3/board/gems/MatchDataVO.h"
#include "match3/board/level/TextBoard.h"
#include "match3/board/machinery/DoorsController.h"
#include "match3/board/machinery/ReedController.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

// Setting a count and announcing it are separate steps: setCount only notes the change, and
// updateCountChange sends the event. A change that nobody heard stays pending, so a listener that
// comes late still gets it once.
TEST(CellFeature, TellsItsCountOnceItIsAskedTo) {
    const FeaturePtr grid = CellFeatureModel::create(CellFeatureTypes::GRID_FEATURE_ELEMENT, 2);
    grid->setCount(1);
    grid->updateCountChange();
    EXPECT_TRUE(grid->countChanged()) << "nobody listened yet";
    int calls = 0;
    const Listener listener = grid->on(CellFeatureEvent::COUNT_CHANGED, [&] { ++calls; });
    grid->updateCountChange();
    grid->updateCountChange();
    EXPECT_EQ(calls, 1);
    // A count below zero is stored as 0. The number of calls stays at 1, because no
    // updateCountChange follows.
    grid->setCount(-1);
    EXPECT_EQ(grid->count(), 0);
    EXPECT_EQ(calls, 1);
}

TEST(CellFeature, ReedsGiveWayToGemsButNotToGuns) {
    const FeaturePtr reed = CellFeatureModel::create(CellFeatureTypes::REED_FEATURE_ELEMENT);
    // One reed serves both calls, so matchMeBy has to write the flag afresh: true after gem 2,
    // false again after the gun. The gem lives on the stack, so the pointer in the match data is
    // good only during the call.
    const auto matched = [&](int type) {
        BaseGemModel gem;
        gem.setType(type);
        MatchDataVO data;
        data.entity = &gem;
        reed->matchMeBy(data);
        return reed->isReadyForDestroy;
    };
    EXPECT_TRUE(matched(2));
    EXPECT_FALSE(matched(GemTypes::GUN));
}

TEST(CellFeature, CountsTowardGoals) {
    // The context is declared before the feature and so outlives it.
    const auto counts = [](int type, int count, const ObjectiveRecord& goal) {
        BoardContext context;
        const FeaturePtr feature =
            CellFeatureModel::create(FeatureRecord{.type = type, .count = count}, context);
        return feature->isRequiredBy(LevelObjectiveVO(goal));
    };
    using namespace CellFeatureTypes;
    const auto goal = [](int type) {
        return ObjectiveRecord{.type = type, .objectiveType = LevelObjectiveTypes::CELL_FEATURE_TYPE};
    };
    EXPECT_TRUE(counts(REED_FEATURE_ELEMENT, 1, goal(REED_FEATURE_ELEMENT)));
    // A grid counts for its goal only when no layer is left: 1 fails and 0 passes, while a reed
    // already counts at 1.
    EXPECT_FALSE(counts(GRID_FEATURE_ELEMENT, 1, goal(GRID_FEATURE_ELEMENT)));
    EXPECT_TRUE(counts(GRID_FEATURE_ELEMENT, 0, goal(GRID_FEATURE_ELEMENT)));
    // The same number without the cell feature objective type names a different goal, so it does
    // not match.
    EXPECT_FALSE(counts(GRID_FEATURE_ELEMENT, 0, {.type = GRID_FEATURE_ELEMENT}));
    // Traceries are asked for through a gem type instead, and count even with 2 layers left.
    EXPECT_TRUE(counts(TRACERY, 2, {.type = GemTypes::TRACERY_FOR_BOSS}));
    ObjectiveRecord later = goal(REED_FEATURE_ELEMENT);
    // A goal that is not actual is met by nothing, even by a reed that counted above.
    later.isActual = false;
    EXPECT_FALSE(counts(REED_FEATURE_ELEMENT, 1, later));
}

TEST(Tracery, GoesAsAWhole) {
    BoardContext context;
    // Nine parts form three groups of three: indices 0 to 2, 3 to 5 and 6 to 8. The third group
    // has the same number as the first but lies on another screen, so it must not be changed along
    // with it. All are made with one context.
    std::vector<FeaturePtr> parts;
    for (const auto& [screen, group] : {std::pair{0, 1}, {0, 2}, {1, 1}})
        for (int part = 0; part < 3; ++part)
            parts.push_back(CellFeatureModel::create(FeatureRecord{.type = CellFeatureTypes::TRACERY,
                                                                   .screen = screen,
                                                                   .count = 2,
                                                                   .group = group,
                                                                   .part = part,
                                                                   .total = 3},
                                                     context));
    const auto counts = [&] {
        std::vector<int> result;
        for (const FeaturePtr& part : parts)
            result.push_back(part->count());
        return result;
    };
    // Hits on part 0 go 2, 1 and then stay at 1, since a part may not reach 0 while another of its
    // group still has more than 1. The hit that brings part 2 down to 1 completes the group, and
    // all three drop to 0 together.
    const auto hit = [&](int part) { parts[part]->setCount(parts[part]->count() - 1); };
    hit(0);
    hit(0);
    hit(1);
    EXPECT_THAT(counts(), ElementsAre(1, 1, 2, 2, 2, 2, 2, 2, 2));
    hit(2);
    EXPECT_THAT(counts(), ElementsAre(0, 0, 0, 2, 2, 2, 2, 2, 2));
}

namespace {

// The middle cell behind doors of colour 2 on every side, and a button beside it.
std::unique_ptr<GameFieldModel> lockedRoom(int buttonType, const std::vector<ColorCount>& colors) {
    FieldEditorVO level = levelFromText("R O Y\n"
                                        "G R G\n"
                                        "R O Y");
    for (int side : DirectionType::SIDES)
        level.doors.push_back({.position = {1, 1}, .direction = side, .color = 2});
    auto details = std::make_shared<GemDetails>();
    // Each entry pairs a colour with a count, and a multi button works through the colours in this
    // order.
    details->doorButtonConfig = colors;
    // Gem 0 is the top left corner, where press() expects the button.
    level.screens[0].gems[0] = GemRecord{.type = buttonType, .details = details};
    return boardFromLevel(level);
}

// Needs a board from lockedRoom: the cast is unchecked and takes for granted that cell 0 holds a
// door button. A press only records the change, and the doors follow at the next updateDoors().
void press(GameFieldModel& board) {
    static_cast<DoorButton&>(*board.cells()[0]->gem()).damage();
    board.doorsController().setDoorButtonsActivated();
}

}

TEST(Doors, OpenForTheirColorAndLinkTheCellsAgain) {
    const auto board = lockedRoom(GemTypes::DOOR_BUTTON_TYPE, {{2, 1}});
    CellModel& room = *board->fieldUtils().getCellAt(1, 1);
    EXPECT_TRUE(room.isInClosedByDoorsArea());
    // The neighbour exists, but a closed door cuts the link to it, so the pointer is null until
    // the doors open.
    EXPECT_EQ(room.leftCell(), nullptr);
    // The result tells whether a door changed. It is false before a press and false again on a
    // second call after the doors have opened.
    EXPECT_FALSE(board->doorsController().updateDoors());

    press(*board);
    int left = 0;
    const Listener listener = room.on(CellEvent::CELL_LEAVES_CLOSED_AREA, [&] { ++left; });
    EXPECT_TRUE(board->doorsController().updateDoors());
    EXPECT_FALSE(room.isInClosedByDoorsArea());
    EXPECT_NE(room.leftCell(), nullptr);
    EXPECT_EQ(left, 1);
    EXPECT_FALSE(board->doorsController().updateDoors());
}

TEST(Doors, CloseAgainForAnotherColorOfTheSameButton) {
    const auto board = lockedRoom(GemTypes::DOOR_MULTI_BUTTON_TYPE, {{2, 1}, {3, 1}});
    const CellModel& room = *board->fieldUtils().getCellAt(1, 1);
    // The doors have colour 2. The first press picks 2 and opens them, the second moves on to 3
    // and closes them, and the third wraps round to 2.
    for (bool closed : {false, true, false}) {
        press(*board);
        board->doorsController().updateDoors();
        EXPECT_EQ(room.isInClosedByDoorsArea(), closed);
    }
}

// Losing a reed blocks growth until the next update(), which starts a new round. Each removal
// blocks it again, the last reed included.
TEST(ReedController, ForbidsGrowthOnceAReedWent) {
    const auto board = boardFromText("R~ O~ Y\n"
                                     "G  Y  R");
    ReedController& reeds = board->reedController();
    reeds.update();
    EXPECT_TRUE(reeds.canGrowNow() && reeds.hasAnyReed());
    EXPECT_FALSE(reeds.hasGenerators());
    // The cell must still have its reed, because the feature found is dereferenced at once.
    const auto removeReed = [&](int cell) {
        board->cells()[cell]->removeFeature(
            *board->cells()[cell]->getFeatureByType(CellFeatureTypes::REED_FEATURE_ELEMENT));
    };
    removeReed(0);
    EXPECT_FALSE(reeds.canGrowNow());
    reeds.update();
    EXPECT_TRUE(reeds.canGrowNow());
    removeReed(1);
    EXPECT_FALSE(reeds.canGrowNow());
    reeds.update();
    EXPECT_FALSE(reeds.hasAnyReed());
}
