// ./play 7
#include "app/Robot.h"

TEST(LaunchedLevel, BeginsWithoutErrorsOnAFreshInstallation) {
    const TemporaryFolder folder;
    Robot robot(folder.path, {.hasBackstage = false, .launchParameters = {{"level", "7"}}});
    robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
    EXPECT_EQ(robot.level()->board()->model().level().id, 7);
    EXPECT_EQ(robot.errors(), "");
}
