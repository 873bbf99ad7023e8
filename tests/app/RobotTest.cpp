/*
 * Plays the first three levels through a robot, adds up the stars they earned, then starts a
 * second robot on a copy of the first one's storage and expects to read the same stars back.
 */
#include "app/Robot.h"

TEST(Robot, WinsTheFirstLevelsAndFindsItsStarsAfterAKill) {
    TemporaryFolder folder, copy;
    int stars = 0;
    {
        Robot robot(folder.path);
        robot.look("lobby");
        robot.press("BtnPlay");
        for (int level = 1; level <= 3; ++level) {
            robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
            EXPECT_EQ(robot.level()->board()->model().id(), level);
            robot.look("level" + std::to_string(level));
            robot.play();
            robot.until("the victory is told", [&] { return robot.sees<Victory>(); });
            robot.look("victory" + std::to_string(level));
            robot.press(level < 3 ? "BtnNext" : "BtnClose");
        }
        for (const LevelInfoVO& level : robot.levels().passedLevelVOVec())
            stars += level.stars;
        // Three wins with at least one star apiece.
        EXPECT_GE(stars, 3);
        // What a kill would leave.
        std::filesystem::copy(folder.path / "storage", copy.path / "storage",
                              std::filesystem::copy_options::recursive);
    }
    // The copy was taken while the first robot still lived, so nothing written at its end can help
    // here.
    Robot robot(copy.path);
    robot.look("lobby_after_kill");
    for (const LevelInfoVO& level : robot.levels().passedLevelVOVec())
        stars -= level.stars;
    EXPECT_EQ(stars, 0);
}
