// A player's way to coins, lives and a shared win, by touches alone.
#include "plays/shop/Customer.h"

#include "framework/dialogs/SpinnerManager.h"

namespace {

// Looks for the button inside the panel, because coins and lives both have one of that name. A
// panel that isn't found ends only this helper, not the test that called it.
void touchPlusBeside(Customer& robot, const std::string& panel) {
    robot.until("everything rests", [&] { return robot.isResting(); });
    const auto around = std::dynamic_pointer_cast<Container>(Robot::find(*robot.stage, panel));
    ASSERT_TRUE(around) << panel;
    robot.stage.tap(*Robot::find(*around, "BtnAdd"));
}

// Three days after the first login, when videos are offered.
void comeBackWithoutLives(Customer& robot) {
    robot.skipTime(3 * 86400);
    // The lives go down in two steps, and each is fetched, because a change on the server alone is
    // not yet known to the running game.
    for (const int lives : {1, 0}) {
        robot.changeOnServer([lives](Json& record) { record["save"]["profile"]["life"] = lives; });
        robot.system().getController<PlayerController>()->getUserProfile();
        robot.stage.wait(1);
    }
    // Puts away whatever opened on the way, so the touches that follow reach the panels.
    robot.closeDialogs();
}

}

TEST(Touches, BuyCoinsInSpiteOfATroubledStoreAndSpendThemOnLives) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    comeBackWithoutLives(robot);
    // The whole way to the pack is gone anew for each try, as the dialogs are closed after every
    // failure.
    auto chooseCoins = [&] {
        touchPlusBeside(robot, "PanelCoins");
        robot.await<CashShop>();
        robot.tap("ItemCoinsPack2.BtnBuy");
    };
    for (const Fault::Kind fault : {Fault::FAILING, Fault::NONSENSE, Fault::SILENT}) {
        SCOPED_TRACE(fault);
        // Troubles the next purchase only, so a fault can't leak into the round after it.
        robot.spoil("store/buy", {fault, 1});
        chooseCoins();
        robot.await<ConnectionError>();
        robot.closeDialogs();
        // No one may still hold the spinner after a failure, or the player would be left waiting
        // before a blocked screen.
        EXPECT_EQ(robot.system().spinnerManager()->holders(), "");
        EXPECT_EQ(robot.me().coins(), 0);
    }
    chooseCoins();
    robot.pay();
    robot.closeDialogs();
    // The player began with 0 and the failed tries gave nothing, so all these coins come from the
    // one paid purchase.
    const int bought = robot.me().coins();
    EXPECT_GT(bought, 0);

    touchPlusBeside(robot, "PanelLifes");
    robot.await<BuyLife>();
    robot.press("BtnBuy2");
    robot.waitUntilFree();
    EXPECT_LT(robot.me().coins(), bought);
    // Coins and lives are compared with the server's record, so a purchase that only the screen
    // believes in fails.
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], robot.me().coins());
    EXPECT_EQ(robot.onServer()["save"]["profile"]["life"], robot.me().maxLifeCount());
}

TEST(Touches, EarnALifeOnlyWithAVideoThatWasWatchedToItsEnd) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12});
    comeBackWithoutLives(robot);
    // The good video comes last. With the lives at 0 until then, a life given for any of the three
    // bad ones shows up at once.
    for (const Fault::Kind fault : {Fault::CANCELLED, Fault::FAILING, Fault::SILENT, Fault::NONE}) {
        SCOPED_TRACE(fault);
        robot.spoil("video", {fault, 1});
        touchPlusBeside(robot, "PanelLifes");
        robot.await<BuyLife>();
        robot.press("IconVideo");
        // A silent video never answers, so it needs longer until the game gives up waiting.
        robot.stage.wait(fault == Fault::SILENT ? 8 : 4);
        robot.look("life_after_video_" + std::to_string(fault));
        robot.closeDialogs();
        EXPECT_EQ(robot.system().spinnerManager()->holders(), "");
        EXPECT_EQ(robot.me().lifeCount(), fault == Fault::NONE ? 1 : 0);
    }
    EXPECT_EQ(robot.onServer()["save"]["profile"]["life"], 1);
}

TEST(Touches, SendAFriendOfTheTopListALifeAndShareTheWin) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true});
    robot.press("BtnPlay");
    robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
    robot.play();
    robot.until("the level is won", [&] { return robot.sees<Victory>(); });
    robot.stage.wait(3);
    robot.look("online_victory_with_friends");
    robot.press("IconGiftHeart");
    robot.stage.wait(1);
    // The life must be sent from the list of friends at the top, and at(0) throws if no letter
    // went out.
    EXPECT_EQ(robot.calls("mail/send").at(0).at("from"), "top_panel");
    robot.press("ButtonTellSocial");
    // The log tells that the story was posted, and the last argument shortens the wait for it.
    robot.until("the story is told", [&] { return robot.logged.has("level_complete was posted"); }, 5);
    EXPECT_EQ(robot.errors(), "");
}
