/*
 * Checks the models behind the map: which land a level belongs to, where there is room clear of
 * locked rectangles, and how the contents of a chest fly to their places. The lands need nothing
 * but parsed JSON, while the other tests have a stage. Flights are followed through the events
 * they dispatch and by letting the stage's time pass.
 */
#include "map/LocationModel.h"
#include "map/airship/AirShipModel.h"
#include "map/chests/FlyingResourceAnimator.h"
#include "map/chests/TreasureChestModel.h"

#include "framework/TestFramework.h"
#include "tools/TestMachine.h"

#include <gtest/gtest.h>

namespace {

struct ChestRewardTest : testing::Test, TestFramework {};
struct AirShipModelTest : testing::Test, TestFramework {}; // which has the large art

}

TEST(LocationModel, LevelsBeyondTheFinalOneBelongToItsLand) {
    LocationModel model;
    // The third land starts beyond max_level 30 and so counts for nothing: 31 and 500 stay in land
    // 2, and 31 begins no land. Level 0 still falls into land 1, but -3 into none, which is 0.
    model.initList(Json::parse(R"({"data": {"max_level": 30},
        "locations": [{"locId": 1, "from": 1, "to": 15}, {"locId": 2, "from": 16, "to": 30},
                      {"locId": 3, "from": 31, "to": 40}]})"));
    for (const auto& [level, land] : {std::pair(0, 1), {15, 1}, {16, 2}, {31, 2}, {500, 2}, {-3, 0}})
        EXPECT_EQ(model.levelOfLocation(level), land) << level;
    EXPECT_TRUE(model.beginsLocation(16) && !model.beginsLocation(17) && !model.beginsLocation(31));
}

TEST_F(AirShipModelTest, KeepsClearOfLevelsOrTakesAReservedPlace) {
    constexpr Rect LEVEL{500, 500, 100, 100}, AREA{0, 0, 1000, 1000};
    AirShipModel model;
    model.addLockRectangles({LEVEL, {0, 0, 1000, 455}});
    // The point is the middle of the free place: 100 by 100 around {450, 500} covers x from 400 to
    // 500 and y from 450 to 550. It touches the level's left side and reaches 5 into the strip
    // that ends at 455.
    EXPECT_EQ(model.getFreePositionNearMapPoint(LEVEL, {100, 100}, AREA), (Point{450, 500}))
        << "5 may overlap";
    // Locked rectangles add up, and this one covers the whole area, so that no free place is left
    // and the result is empty.
    model.addLockRectangles({AREA});
    EXPECT_FALSE(model.getFreePositionNearMapPoint(LEVEL, {100, 100}, AREA));
    // Now that nothing is free, a reserved point is the answer. The far {900, 0} is passed over,
    // and of the two that lie 0.3 apart the one listed first is returned.
    model.addReservedList({{900, 0}, {510.7f, 500}, {510.4f, 500}});
    EXPECT_EQ(model.getFreePositionNearMapPoint(LEVEL, {100, 100}, AREA), (Point{510.7f, 500}));
}

TEST_F(ChestRewardTest, ItsThingsFlyOneAfterTheOther) {
    // What is zero or empty doesn't fly, such as resource 6 or coins given as "".
    // LAST_RESOURCE_FLY is told just before the last icon starts, so "last" stands ahead of its
    // picture, and an empty drop goes straight to "complete".
    const std::pair<const char*, const char*> cases[] = {
        {R"({"coins": 30, "resources": {"1": 2, "6": 0}, "boosters": {"2": 1}})",
         "IconCoin ImageResource_3 last ImageResourceMirror complete"},
        {R"({"coins": "", "3": "5", "boosters": []})", "last ImageResource_2 complete"},
        {"{}", "complete"}};
    for (const auto& [drop, expected] : cases) {
        FlyingResourceAnimator flight(addPack("Icons", "{}"));
        std::string told;
        const Listener listeners[] = {
            flight.on(FlyingResourceAnimator::START_RESOURCE_FLY,
                      [&](const TreasureResourceIcon& icon) { told += icon.picture + " "; }),
            flight.on(FlyingResourceAnimator::LAST_RESOURCE_FLY, [&] { told += "last "; }),
            flight.on(FlyingResourceAnimator::COMPLETE, [&] { told += "complete"; })};
        flight.createFlyingResources({0, 0}, {100, 100}, {100, 0}, Json::parse(drop));
        // Even the three flights of the first case must be over by then, or "complete" would be
        // missing.
        stage.wait(1.9);
        EXPECT_EQ(told, expected);
    }
}

TEST_F(ChestRewardTest, ItFindsItsHomeInAWindowOfAnotherSize) {
    Container& layer = *systemManager.screensLayer();
    FlyingResourceAnimator flight(addPack("Icons", "{}"));
    flight.createFlyingResources({0, 0}, {100, 100}, {100, 0}, {{"3", 5}});
    const auto icon = layer.children().back();
    stage.wait(0.5);
    // The window changes while the icon is under way, so the flight has to turn towards the new
    // home. The layer is scaled, so the icon's own position must be converted before it is
    // compared with a point of the stage.
    layer.setScale(2);
    flight.onAppResize({50, 50}, {300, 200});
    stage.wait(1);
    EXPECT_LT((layer.toGlobal(icon->position()) - Point{300, 200}).length(), 1);
}

TEST_F(ChestRewardTest, ADeveloperSeesAnAreaOfTheStageOutlined) {
    Container& layer = *systemManager.screensLayer();
    layer.setPosition({30, 40});
    AirShipModel::draw(layer, {100, 200, 50, 60});
    // The area is given in the stage's coordinates: its middle is 100 + 25 and 200 + 30, and the
    // layer's own shift by {30, 40} must not be added.
    EXPECT_EQ(layer.children().back()->bounds(&*stage).center(), (Point{125, 230}));
}
