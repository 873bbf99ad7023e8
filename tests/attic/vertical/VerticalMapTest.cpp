// No screen shows the vertical map or a level's preview, so these tests put them over the running game.
#include "plays/map/Traveller.h"

#include "attic/map/FullMapPoint.h"
#include "attic/map/LevelPreview.h"
#include "attic/vertical/Map.h"
#include "framework/dialogs/SpinnerManager.h"

namespace {

// What a screen with this map would bring: it hears of chosen levels, and opens a new land when it is shown.
struct Host : vertical::MapControllerBase {
    using MapControllerBase::MapControllerBase;

    // The tests wait for the first entry here to learn that a walk has ended, and compare the
    // whole list to see that nothing else was chosen.
    void mapPointSelected(int level) override { selected.push_back(level); }
    // The points are locked before the lands are renewed and the event goes out, and they stay so
    // until the controller frees them about three seconds later. The index counts from 0 and
    // Map::location() from 1, hence index + 1. If the player's level opens nothing new, only the
    // base's part is done.
    void showLocation(int index) override {
        MapControllerBase::showLocation(index);
        if (!modelLocations().checkOpenLocation(playerLevel()))
            return;
        isPointsLocked = true;
        map->updateLocations(true);
        dispatch(vertical::MapControllerEvent::LOCATION_LOADED, map->location(index + 1));
    }

    // Not owned. Climber sets it once its own map exists, and showLocation() must not open a new
    // land before that.
    vertical::Map* map = nullptr;
    std::vector<int> selected;
};

struct Climber : Traveller {
    // The map's own pack may bring lands with it.
    explicit Climber(int level, int lands = 3, std::vector<std::string> packs = {"CommonElements"})
        : Traveller({.level = level}),
          pack(system().resourceManager()->getAssetManagerByPackName("VerticalMap", packs)) {
        Json locations;
        // Each land holds 15 levels and is 2350 high: land 2 has the levels 16 to 30 and begins at
        // 2350.
        for (int id = 1; id <= lands; ++id)
            locations.push_back(
                {{"locId", id}, {"from", 15 * id - 14}, {"to", 15 * id}, {"y", 2350 * (id - 1)}});
        controller.modelLocations().initList(
            {{"data", {{"max_level", 15 * lands}}}, {"locations", locations}});
        controller.map = map.get();
        pack->load();
        // The pack may be loaded while packs that came with it are not, so both are asked.
        until("the pack is there", [&] { return pack->isLoaded() && pack->isAllChildrenLoaded(); });
        system().screensLayer()->add(view);
    }

    // Giving the map its view starts the building. The avatar comes later, so the stage runs on
    // until it is there, and only then can avatarX() find it.
    void showMap() {
        map->setViewObject(view);
        until("the avatar is there", [&] { return find(*view, "ContainerAvatarCat") != nullptr; });
    }
    // Rounds up to the land, counted from 1: level 15 gives 29 / 15 = 1, level 16 gives 30 / 15 =
    // 2.
    vertical::MapPoint& point(int level) { return *map->location((level + 14) / 15)->point(level); }
    Point placeOfLevel(int level) { return point(level).getBounds(*stage).center(); }
    float avatarX() { return StageForTests::middle(*find(*view, "ContainerAvatarCat")).x; }
    // Drags along the left edge, evenly around the height 384. A positive distance pulls the map
    // down and so leads to higher lands. The second of waiting lets the movement end before a test
    // looks.
    void scroll(float distance) {
        stage.drag({20, 384 - distance / 2}, {20, 384 + distance / 2});
        stage.wait(1);
    }

    // The order of these members matters: the map is built from the controller and the pack, so it
    // comes after them and is destroyed before them.
    Host controller{system()};
    Pack pack;
    std::shared_ptr<Container> view = std::make_shared<Container>();
    std::shared_ptr<vertical::Map> map = makeComponent<vertical::Map>(
        vertical::MapSetup{controller, pack, system().getModel<ILevelModel>(), vertical::describeDigits});
};

}

TEST(VerticalMap, TheAvatarWalksToItsLevelAndTheMouseChoosesAnother) {
    Climber robot(9);
    robot.showMap();
    // The avatar starts one level below the player's and walks up to it. Meanwhile the whole
    // display takes no touch.
    EXPECT_NEAR(robot.avatarX(), robot.placeOfLevel(8).x, 3);
    EXPECT_FALSE(robot.system().displayRoot()->touchable());
    robot.until("the level is chosen", [&] { return !robot.controller.selected.empty(); });
    EXPECT_NEAR(robot.avatarX(), robot.placeOfLevel(9).x, 3);
    EXPECT_NEAR(robot.placeOfLevel(9).y, 384, 40);

    for (const int level : {10, 7}) { // the first is still locked
        robot.stage->touch(0, TouchPhase::HOVER, robot.placeOfLevel(level));
        robot.stage.tap(robot.placeOfLevel(level));
    }
    // The tap on level 10 left no trace: 9 comes from the walk and 7 from the second tap.
    EXPECT_EQ(robot.controller.selected, (std::vector{9, 7}));

    for (int friends = 0; friends < 3; ++friends)
        robot.point(6).addFriend(robot.me());
    const DisplayObject& crowded = *robot.point(6).viewObject();
    const float folded = crowded.height();
    // Several avatars at one point are folded together, and a tap spreads them out, which makes
    // the point's view more than 100 higher.
    robot.stage.tap(*Robot::find(*robot.point(6).displayContainer(), "ContainerAvatar"));
    EXPECT_GT(crowded.height(), folded + 100);
    robot.look("vertical_walk");
    EXPECT_EQ(robot.errors(), "");
}

TEST(VerticalMap, OnlyTheLandsNearTheWindowAreBuilt) {
    Climber robot(1);
    robot.showMap();
    robot.stage.wait(1);
    EXPECT_TRUE(robot.map->location(3)->isFake());
    EXPECT_EQ(robot.map->location(1)->y(), 3184);

    for (int drags = 0; drags < 8; ++drags)
        robot.scroll(700);
    EXPECT_EQ(robot.view->find("mapLocationLayer")->y(), 0);
    EXPECT_TRUE(robot.map->location(1)->isFake());
    ASSERT_FALSE(robot.map->location(3)->isFake());
    robot.look("vertical_top");

    // Five drags of 500 lead back 2500, a little more than one land, so the first land is near the
    // window again and is built anew.
    for (int drags = 0; drags < 5; ++drags)
        robot.scroll(-500);
    EXPECT_FALSE(robot.map->location(1)->isFake());
    robot.look("vertical_middle");
    // From level 1 there is no walk, and dragging must not count as choosing a point.
    EXPECT_TRUE(robot.controller.selected.empty());
    EXPECT_EQ(robot.errors(), "");
}

TEST(VerticalMap, ANewLandIsGreetedAndTheSkyMakesWay) {
    Climber robot(16);
    robot.showMap();
    // Only the first level of a land opens it: 16 begins the second land, 17 lies within it.
    EXPECT_FALSE(robot.controller.modelLocations().checkOpenLocation(17));
    robot.controller.showLatestLocation();
    EXPECT_EQ(robot.controller.currentLocationId(), 1);
    EXPECT_TRUE(robot.controller.modelLocations().scrollerMap->isScrollEnabled);
    // The two waits enclose the three seconds of the lock: still closed after 2.9, open after 3.1.
    // The level is chosen by then too.
    robot.stage.wait(2.9);
    EXPECT_TRUE(robot.controller.isPointsLocked);
    robot.stage.wait(0.2);
    EXPECT_FALSE(robot.controller.isPointsLocked);
    EXPECT_EQ(robot.controller.selected, std::vector{16});

    robot.controller.setLastSelectedLocation(0);
    robot.controller.showLatestLocation();
    EXPECT_EQ(robot.controller.currentLocationId(), 0) << "the land that the player chose comes first";
}

TEST(VerticalMap, ALandIsBuiltAtOnceOrLoadedOrGivenUpAfterThreeTries) {
    Climber robot(40, 4, {"CommonElements", "VerticalLocation2"}); // nobody has drawn a fourth land
    // Not showMap(), which would let time pass: the next lines look at what is there at once.
    // Level 40 lies in the third land, so its neighbours 2 and 4 are wanted as well. The second
    // came with the map's pack, while the third has no texture yet and must be loaded.
    robot.map->setViewObject(robot.view);
    EXPECT_FALSE(robot.map->location(2)->isFake());
    EXPECT_TRUE(robot.logged.has("VerticalLocation3 no location texture"));
    robot.until("the fourth is given up",
                [&] { return robot.logged.has("VerticalLocation4 can't be loaded"); });
    EXPECT_TRUE(robot.map->location(4)->isFake());
    EXPECT_GE(std::ranges::count_if(robot.logged.lines,
                                    [](const std::string& line) {
                                        return line.find("requesting the pack VerticalLocation4") !=
                                               std::string::npos;
                                    }),
              3);
    robot.until("the level is chosen", [&] { return !robot.controller.selected.empty(); });
    // Loading shows a spinner, and a land that was given up must not leave it turning.
    EXPECT_FALSE(robot.system().spinnerManager()->isShowing());
}

TEST(VerticalMap, TheWalkWaitsForDialogsAndChoosesNothingBeyondTheLastLevel) {
    // One land ends at level 15, so level 16 has no point. The avatar still walks, but no level is
    // chosen at the end.
    Climber robot(16, 1);
    // Opened before the map, so that the walk finds a dialog in its way. That touch still works
    // after three seconds shows that the walk hasn't begun.
    robot.dialogs().show(CashShop{});
    robot.showMap();
    robot.stage.wait(3);
    EXPECT_TRUE(robot.system().displayRoot()->touchable());
    robot.dialogs().hide<CashShop>();
    robot.until("the walk begins", [&] { return !robot.system().displayRoot()->touchable(); });
    robot.stage.wait(4);
    EXPECT_TRUE(robot.system().displayRoot()->touchable());
    EXPECT_TRUE(robot.controller.selected.empty());
}

TEST(VerticalMap, AWalkWaitsForWhatIsToBeRevealedFirst) {
    Climber robot(9);
    robot.showMap();
    // The map's own walk has to end first, or its choice of 9 could be taken for one of the second
    // walker's.
    robot.until("the level is chosen", [&] { return !robot.controller.selected.empty(); });
    const auto walker =
        makeComponent<vertical::MapAvatarController>(vertical::MapSetup{robot.controller, robot.pack});
    walker->setViewObject(robot.view);
    walker->startOnMapPoint(robot.point(6), true);
    std::function<void()> walk;
    // Instead of walking, the walker hands over a function that begins the walk. Until it is
    // called nothing moves, and level 9 stays the last one chosen.
    walker->moveToMapPoint(robot.point(7), false, [&](auto next) { walk = next; });
    robot.stage.wait(4);
    EXPECT_EQ(robot.controller.selected.back(), 9);
    walk();
    robot.stage.wait(4);
    EXPECT_EQ(robot.controller.selected.back(), 7);
}

TEST(VerticalMap, IsNotBuiltWithoutItsSettings) {
    Climber robot(1);
    // The setup lacks the level model and the digits. The robot's own map never got the view here,
    // so anything found in it would come from this one.
    const auto map = makeComponent<vertical::Map>(vertical::MapSetup{robot.controller, robot.pack});
    map->setViewObject(robot.view);
    map->onUpdate();
    EXPECT_EQ(robot.view->count(), 0);
    EXPECT_NE(robot.errors(), "");
}

TEST(LevelPreview, PopsUpOverAPointAndFoldsAway) {
    Climber robot(3);
    const auto place = std::make_shared<Container>();
    place->setPosition({100, 200});
    robot.view->add(place);
    const auto point = makeComponent<FullMapPoint>(2, Rect{});
    point->initialize(robot.pack, place);

    point->showPreview();
    // Long enough for the card to unfold fully, as its width is compared with the final one.
    robot.stage.wait(0.4);
    const auto card = robot.view->find("LevelPreview");
    ASSERT_TRUE(card);
    EXPECT_NEAR(card->width(), LevelPreview::SIDE, 0.1);
    robot.look("vertical_preview");
    point->hidePreview();
    robot.stage.wait(0.4);
    // A folded card must be gone from the view, not only be too small to see.
    EXPECT_FALSE(robot.view->find("LevelPreview"));
}
