// What the real program tells the phone's small services.
#include "app/Robot.h"

#include "game/VideoAdsController.h"
#include "hud/dialogs/SystemDialogs.h"
#include "services/MobileController.h"
#include "statistics/Statistics.h"

#include <fstream>

// Reads what a service has left on the disk for the player. A missing file gives a null Json,
// which is how a test tells that nothing is kept.
static Json keptByBackstage(const TemporaryFolder& folder, const char* service) {
    std::ifstream file(folder.path / "backstage" / service / (std::string(backstage::PLAYER) + ".json"));
    return file ? Json::parse(file) : Json();
}

TEST(PhoneServices, HearOfTheNextChestAndOfTheEndOfVipWhenThePlayerLeaves) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true, .level = 9});
    robot.openMap();
    EXPECT_EQ(Statistics::getArea(), "GLOBAL_MAP");
    robot.server().change([](SaveEditor& save) { save.setVip(3, 5000); });
    robot.stage.wait(1);
    // Of the four chests just the soonest is announced: 300 comes before 900 and 1200, and -1 is
    // no time to wait for. Together with the end of VIP that makes two notices.
    robot.system().getController<ServerConnection>()->dispatchSections(
        {{"open_chests",
          Json::parse(
              R"([{"location": 1, "timeout": 900}, {"location": 2, "timeout": 300}, {"location": 3, "timeout": -1}, {"location": 4, "timeout": 1200}])")}});

    // Leaving the game is what plans the notices, so VIP and chests have to be known before this.
    robot.stage->setActive(false);
    std::vector<double> seconds;
    for (const Json& notice : robot.calls("notification"))
        seconds.push_back(notice.at("seconds"));
    // Sorted because the order in which the notices are sent does not matter here. The count is
    // asserted before the list is indexed.
    std::ranges::sort(seconds);
    ASSERT_EQ(seconds.size(), 2u);
    // A few seconds of play pass between setting the times and leaving, hence the tolerance of 5.
    EXPECT_NEAR(seconds[0], 300, 5);
    EXPECT_NEAR(seconds[1], 5000, 5);
    EXPECT_EQ(keptByBackstage(folder, "notifications").size(), 2u);
    robot.stage->setActive(true);
    EXPECT_TRUE(keptByBackstage(folder, "notifications").is_null()) << "the player is back";
    // The game ends here while it is active, so the notices have to be planned on this way out as
    // well.
    robot.stage->quit();
    EXPECT_EQ(keptByBackstage(folder, "notifications").size(), 2u) << "also when the game ends";
}

TEST(PhoneServices, ForgetAVideoThatOpensLateOrNever) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.level = 9});
    VideoAdsController& videos = *robot.system().getController<VideoAdsController>();
    int rewards = 0;
    // The first video never opens, and the second opens after 12 seconds, when the player may
    // already have been told that there is none.
    for (const Fault& fault : {Fault{.kind = Fault::SILENT}, Fault{.kind = Fault::SLOW, .seconds = 12}}) {
        robot.spoil("video", fault);
        videos.showVideo([&] { ++rewards; });
        robot.until("the player is told", [&] { return robot.isTold<Disconnected>(); });
        // The notice has to go before the next round, or that round would take the old one for its
        // own.
        robot.until("the notice has gone", [&] { return !robot.isTold<Disconnected>(); });
        EXPECT_EQ(rewards, 0);
    }
    // Leaves the late video time to turn up after its notice has gone; its reward must still not
    // be given.
    robot.stage.wait(9);
    EXPECT_EQ(rewards, 0) << "nobody is shown a video after they were told that there is none";
    robot.mend();
    videos.showVideo([&] { ++rewards; });
    // The count must be exactly 1, so the two callbacks given up earlier may not join in with this
    // one.
    robot.until("the next one was watched", [&] { return rewards == 1; });
}

TEST(PhoneServices, KnowTheGameByTheIdsOfItsSettings) {
    TemporaryFolder folder;
    Robot robot(folder.path, RobotSetup{});
    Mobile& mobile = robot.system().getController<MobileController>()->mobile();
    EXPECT_NE(mobile.notifications().pushToken(), "");
    // The game uses its own short names, and the settings turn them into the store's ids:
    // BOSS_1_15 is kept as paper.theatre.boss_1_15. A name without an entry is refused with false.
    EXPECT_TRUE(mobile.gameService().unlockAchievement("BOSS_1_15") && mobile.gameService().submitScore(7));
    EXPECT_FALSE(mobile.gameService().unlockAchievement("BOSS_99_5"));
    // A lower score is accepted, but the kept one stays at 7.
    EXPECT_TRUE(mobile.gameService().submitScore(3));
    Json kept = keptByBackstage(folder, "games");
    EXPECT_EQ(kept["achievements"]["paper.theatre.boss_1_15"], 100);
    EXPECT_EQ(kept["scores"]["paper.theatre.best"], 7);
}

TEST(PhoneServices, ThatNeverAnswerDoNotKeepThePlayerOut) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.prepare = [](backstage::Backstage& backstage) {
                    // The sign-in happens while the robot starts, so the fault has to be in place
                    // before that. The start must then go on with a guest once the sign-in has
                    // timed out.
                    backstage.traffic().spoil("games/signin", {Fault::SILENT});
                }});
    EXPECT_EQ(robot.server().socialNetworkCodeAuthorized(), "no");
    EXPECT_TRUE(robot.logged.has("the sign-in has failed: timeout"));
}
