// What the player has saved is there and can't be read, as on a phone that is short of memory.
#include "app/Robot.h"
#include "framework/texts/LanguageManager.h"
#include "shop/ShopController.h"

#include <list>

TEST(UnreadableSave, IsToldOnceAndThereAgainAtTheNextStart) {
    constexpr const char *SAVE = "storage/offline/no.json", *SETTINGS = "storage/store/uinfo.json";
    TemporaryFolder folder;
    // This robot is a temporary that is gone at the end of the statement. It leaves a save with 55
    // coins in the folder for the robots after it.
    Robot(folder.path, {.hasBackstage = false, .level = 7, .coins = 55});
    for (const std::vector<const char*>& names : {std::vector{SAVE}, {SETTINGS}, {SAVE, SETTINGS}}) {
        // A list builds its elements in place and never moves them. Declared before the robot, the
        // files outlive it, and each round starts with none of the last round's.
        std::list<UnreadableFile> files;
        for (const char* name : names)
            files.emplace_back(folder.path / name);
        std::vector<std::string> told;
        Robot robot(folder.path, {.hasBackstage = false, .alerts = &told});
        robot.press("BtnPlay");
        robot.stage.wait(20);
        // Compared with a list of exactly one text, so a second alert fails, even in the round
        // where both files can't be read.
        EXPECT_EQ(told, std::vector{robot.system().languageManager()->get("save_unreadable_text")});
    }
    EXPECT_EQ(Robot(folder.path).me().coins(), 55);
}

TEST(UnreadableSave, ALoginHoldsAtTheNextStart) {
    TemporaryFolder folder;
    Robot(folder.path, {.isLoggedIn = true, .level = 7, .coins = 55});
    {
        // Lives until the block ends, after the robot that was declared later has gone.
        UnreadableFile login(folder.path / "storage/login/account.json");
        std::vector<std::string> told;
        Robot robot(folder.path, {.alerts = &told});
        EXPECT_FALSE(robot.isLoggedIn());
        EXPECT_EQ(told.size(), 1u);
    }
    // The failed start must not have wiped the login, so the next one finds it again.
    EXPECT_TRUE(Robot(folder.path, RobotSetup{}).isLoggedIn());
}

TEST(UnreadableSave, LosesNothingThatIsPaidForMeanwhile) {
    TemporaryFolder folder;
    Robot(folder.path, RobotSetup{.level = 7, .coins = 55});
    {
        UnreadableFile save(folder.path / "storage/offline/no.json");
        Robot robot(folder.path, RobotSetup{});
        robot.closeDialogs();
        auto& shop = *robot.system().getController<ShopController>();
        shop.buyCoinsForCash("coins_pack_135", [](bool) {});
        robot.stage.wait(1);
        robot.press("BtnRehearsalBuy");
        robot.stage.wait(5);
    }
    Robot robot(folder.path, RobotSetup{});
    // 55 saved and 135 bought make 190, so neither the old coins nor the purchase may be lost.
    robot.until("the coins are there", [&] { return robot.me().coins() == 55 + 135; });
    // Time for a second delivery to show itself: coins given twice would make more than 190.
    robot.stage.wait(20);
    EXPECT_EQ(robot.me().coins(), 55 + 135);
}
