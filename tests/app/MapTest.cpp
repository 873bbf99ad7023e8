// The map between the levels, in the real program.
#include "app/Robot.h"

#include "map/MapPoint.h"
#include "resource/ResourceManager.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"

namespace {

// Stores a save with progress up to `level`, opens the map and returns once it rests. The save is
// written before the Lobby is shown, so that the map opens on this progress.
void come(Robot& robot, int level) {
    Json won = Json::array();
    // Levels below `level` are won, eleven of them for level 12. The stars run 2, 3, 1 and over
    // again: level 1 gets 1 + 1 = 2, level 3 gets 1 + 0 = 1.
    for (int passed = 1; passed < level; ++passed)
        won.push_back({{"level", passed}, {"score", 5000}, {"stars", 1 + passed % 3}});
    robot.system().getController<ServerConnection>()->gameServerManager().saveOfflineSave(
        {{"profile", {{"level", level}, {"coins", 500}, {"life", 5}, {"max_life", 5}}},
         {"user_levels", won}});
    robot.screens().show(Lobby{});
    robot.until("the map is there", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
    robot.stage.wait(3);
}

}

TEST(Map, ShowsTheWayAndOpensTheLevelThatIsTouched) {
    // Two lying windows and a standing one. Each has its own folder, so no run starts from the
    // save of the one before.
    for (const Point size : {Point{1024, 768}, Point{1280, 720}, Point{768, 1024}}) {
        TemporaryFolder folder;
        Robot robot(folder.path, int(size.x), int(size.y));
        const std::string window = "_" + std::to_string(int(size.x));
        come(robot, 12);
        robot.look("map" + window);
        // Only the first window goes on to touch a level; the others just leave a picture.
        if (size.x != 1024)
            continue;
        robot.press("Point_12");
        robot.until("the level is offered", [&] { return robot.sees<EnterLevel>(); });
        robot.stage.wait(1);
        robot.look("map_enter");
    }
}

// The secret path opens on the way, and a villain guards the end of the land.
TEST(Map, LeadsToTheVillainAndToTheSecretPath) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    come(robot, 20);
    robot.look("map_villain");
    robot.press("Point_20");
    robot.until("the villain's level is offered", [&] { return robot.sees<EnterBossLevel>(); });
    robot.stage.wait(1);
    robot.look("map_enter_villain");
    robot.press("BtnStartBoss_Empty");
    // level() is null while the map is still the current screen, so resting alone would not show
    // that the level has opened.
    robot.until("the villain is there", [&] { return robot.level() && robot.isResting(); });
    robot.play(5);
    // play() can return half a second after its last swap, while the board is still busy. The
    // picture waits until a swap is possible again.
    robot.until("the turn is over", [&] { return robot.canMove(); });
    robot.look("villain");
}

TEST(Map, SparksFlyFromALevel) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    come(robot, 12);
    const auto place = std::dynamic_pointer_cast<Container>(Robot::find(*robot.stage, "Point_9"));
    // A second MapPoint works on the container that the map already shows for level 9, so the test
    // can ask for the sparks directly.
    MapPoint point(9);
    point.initialize(robot.system().resourceManager()->getAssetManagerByPackName("Location1"), place);
    // The sparks become siblings of the point, so its parent's children are counted: at least two
    // more after 0.45 seconds, and the old number after 1.15 in all.
    const int before = place->parent()->count();
    point.createShineForOpenLevel();
    robot.stage.wait(0.45);
    EXPECT_GE(place->parent()->count(), before + 2);
    robot.look("map_sparks");
    robot.stage.wait(0.7);
    EXPECT_EQ(place->parent()->count(), before);
}
