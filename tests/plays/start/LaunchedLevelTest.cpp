// ./play 7
#include "app/Robot.h"

#include "hud/panels/MapInterfaces.h"

TEST(LaunchedLevel, BeginsWithoutErrorsOnAFreshInstallation) {
    const TemporaryFolder folder;
    Robot robot(folder.path, {.hasBackstage = false, .launchParameters = {{"level", "7"}}});
    robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
    EXPECT_EQ(robot.level()->board()->model().level().id, 7);
    EXPECT_EQ(robot.errors(), "");
}

TEST(LaunchedLevel, ShowsItsOwnLandThoughNoMapHasBeenThere) {
    for (const auto& [level, land] : {std::pair{"20", 1}, {"40", 2}, {"20005", 1}}) {
        const TemporaryFolder folder;
        Robot robot(folder.path, {.hasBackstage = false, .launchParameters = {{"level", level}}});
        robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
        EXPECT_EQ(robot.system().getController<IMapController>()->currentLocationId(), land) << level;
    }
}
