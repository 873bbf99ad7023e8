// What no map of the game shows, beside the map that it has.
#include "plays/map/Traveller.h"

#include "attic/map/ChestFacts.h"
#include "attic/map/Clouds.h"
#include "attic/map/FullMapPoint.h"
#include "attic/map/LockedLocations.h"
#include "attic/map/Positioning.h"
#include "map/DragAndMove.h"
#include "map/SubLocationMap.h"

static LockedLocations threeLands() {
    LockedLocations model;
    // Three lands that join without gaps: levels 1 to 15, 16 to 30 and 31 to 40. The locId and the
    // id of a land differ, and the checks below use both.
    model.initList(Json::parse(R"({"data": {"max_level": 30, "max_safe_level": 15}, "homeLocation": {"id": 9},
        "locations": [{"locId": 1, "from": 1, "to": 15, "id": 2},
                      {"locId": 2, "from": 16, "to": 30, "id": 5, "lock": 1},
                      {"locId": 3, "from": 31, "to": 40, "id": 6, "lock": 1}]})"));
    return model;
}

TEST(LockedLocations, EndWhereItIsSafe) {
    LockedLocations model = threeLands();
    model.playerLevel = 3;
    EXPECT_EQ(model.checkLocationLevel(31), 3);
    model.checkForMaxSafeLevel(17);
    EXPECT_EQ(model.finalLevel(), 30);
    // A level of 17 left the end at max_level 30; 16, the one right after max_safe_level 15, pulls
    // it back to 15.
    model.checkForMaxSafeLevel(16);
    EXPECT_EQ(model.finalLevel(), 15);
    // The 2 is a locId, whose land ends at 30, whereas the 6 is an id: that of the third land,
    // with 40 - 31 + 1 = 10 levels.
    EXPECT_EQ(model.lastLevelOfLocationByLocation(2) + model.numLevelOfLocation(6), 30 + 10);
    EXPECT_EQ(model.firstLevelOfLocationBylevel(16), model.lastLevelOfLocationByLevel(30));
    EXPECT_EQ(model.homelocation()["id"], 9);
}

TEST(LockedLocations, KnowWhoUnlockedOne) {
    LockedLocations model = threeLands();
    EXPECT_EQ(model.getUnlockers(), std::vector{30});
    EXPECT_EQ(model.getNumberLocationUnlockers(2), 6);
    EXPECT_EQ(model.getNumberLocationUnlockers(3), 3);
    model.setUnLocksConfig({{"0", 3}, {"2", 1}});
    // Packs two answers into one number: location 2 has an entry of its own, 1, and location 3
    // falls back on the entry "0", 3, which makes 1 * 10 + 3 = 13.
    EXPECT_EQ(model.getUnLocksCount(2) * 10 + model.getUnLocksCount(3), 13);
    model.playerLevel = 16;
    // User ids may come as numbers or as text, and both are compared as text afterwards.
    model.initFriendsUnlock(Json::parse(R"([{"level_id": 16, "who_unlock_user_id": 7},
                                            {"level_id": 31, "who_unlock_user_id": "8"}])"));
    EXPECT_EQ(model.getCurrentLvlUnLockersIds(), std::vector<std::string>{"7"});
    // Looks through the helpers of all levels: 8 helped at level 31, not at the player's 16, and
    // is found nevertheless.
    EXPECT_TRUE(model.alreadyHelpedToUnLock("8") && !model.alreadyHelpedToUnLock("9"));

    // Point_12 comes first and also begins with Point_1, so comparing the beginnings alone would
    // pick the wrong entry. The number has to end at the underscore.
    const Json layout = Json::parse(R"({"c": [{"name": "Point_12"}, {"name": "Point_1_2", "x": 5}]})");
    EXPECT_EQ(LockedLocations::getPointConfig(1, layout)["x"], 5);
    EXPECT_TRUE(LockedLocations::getStarConfig(1, layout).is_null());
}

TEST(SleepingMap, ShowsMoreOfALevelAndCloudsOverAll) {
    Traveller robot({.level = 4});
    robot.openMap();
    const auto place = std::dynamic_pointer_cast<Container>(robot.part("Point_3"));
    ResourceManager& resources = *robot.system().resourceManager();
    const auto point = makeComponent<FullMapPoint>(3, place->bounds(place->parent()));
    point->initialize(resources.getAssetManagerByPackName("Location1"), place);
    // Counted after initialize(), so whatever that adds is already included and the differences
    // below belong to the later calls.
    const int parts = place->count(), points = place->parent()->count();
    for (int friends = 0; friends < 3; ++friends)
        point->addFriend(robot.me());
    // Three calls with the same player add two children, so the children can't be used to count
    // the calls.
    EXPECT_EQ(place->count(), parts + 2);
    point->showPreview();
    point->createShineForOpenLevel();
    robot.stage.wait(0.45);
    // The preview and the shine are looked for beside the point, in its parent, and not among its
    // own children.
    EXPECT_GE(place->parent()->count(), points + 3);

    const Pack sky = resources.getAssetManagerByPackName("Clouds");
    sky->load();
    // load() may return before the pictures are there, so the clouds aren't built until isLoaded()
    // agrees.
    robot.until("the clouds are there", [&] { return sky->isLoaded(); });
    const auto clouds = makeComponent<HiddenLayer>();
    clouds->initialize(sky,
                       std::static_pointer_cast<Container>(robot.screens().currentScreen()->viewObject()));
    EXPECT_TRUE(robot.isInWindow("CloudBank"));
    robot.look("map_unused");
}

TEST(SleepingMap, APlainLocationScrollsToItsTarget) {
    // A location without any wiring of its own: the empty assignView() lets the bare containers
    // below serve as its view.
    struct PlainLocation : SubLocationMap {
        PlainLocation() : SubLocationMap("Plain") {}
        void assignView() override {}
    };
    Traveller robot({.level = 3});
    robot.openMap();

    // The land is as high as the window, so a target in its first 512 pixels needs no scrolling.
    const auto land = std::make_shared<Container>(), points = std::make_shared<Container>();
    const auto point = std::make_shared<Quad>(40, 40, 0), chest = std::make_shared<Quad>(100, 40, 0);
    points->setName("Points");
    point->setName("Point_3");
    chest->setName("ChestLocation1");
    points->add(point);
    land->add(std::make_shared<Quad>(3000, 768, 0));
    land->add(points);
    land->add(chest);
    chest->setX(2000);
    const auto location = makeComponent<PlainLocation>();
    location->setViewObject(land);
    const auto drag = makeComponent<DragAndMove>(DragAndMove::Kind::EVENT);
    drag->setViewObject(std::make_shared<Container>());
    // Returns how far the map is scrolled to the right. The view moves left for that, hence the
    // minus. The flag chooses the target: the point of the level or the chest.
    const auto offset = [&](bool isForChest) {
        positioningScreen(*location, *drag, false, isForChest);
        drag->reset();
        return -drag->viewObject()->x();
    };
    // The middle of the target goes to 512: at 1000 the point, 40 wide, gives 1000 + 20 - 512 =
    // 508. A target at 100 lies within the first 512 pixels and gives 0, and one at 2800 lies
    // within the last 512 and gives 3000 - 512 = 2488.
    for (const auto& [x, expected] : {std::pair(100.0f, 0.0f), {1000, 508}, {2800, 2488}}) {
        point->setX(x);
        EXPECT_EQ(offset(false), expected) << x;
    }
    // The chest is 100 wide at 2000: 2050 - 512 = 1538. The point, still at 2800, has no say in
    // it.
    EXPECT_EQ(offset(true), 1538);
}

TEST(ChestFacts, AChestThatIsMadeFromItsLocationIsReady) {
    const TestMachine machine;
    const ChestVO chest = chestFacts::createFromString("3").value();
    EXPECT_EQ(std::tuple(chest.location, chest.timeout(), chest.hasNextOpening), std::tuple(3, 0, true));
    // A text without a location gives no chest at all, so the result has to be tested before it is
    // used.
    EXPECT_FALSE(chestFacts::createFromString(""));
}
