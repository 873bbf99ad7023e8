// Whatever happens between the store's sheet and the save, who has paid gets the goods, and gets them once.
#include "app/Robot.h"

#include "framework/dialogs/SpinnerManager.h"
#include "framework/layouts/ResizeManager.h"
#include "shop/ShopController.h"

namespace {

// Takes one purchase from the shop to the store's sheet and past it. The waits are of fixed length
// and expect no outcome, so the same helper serves purchases that succeed, fail or hang.
void payFor135(Robot& robot) {
    robot.system().getController<ShopController>()->buyCoinsForCash("coins_pack_135");
    robot.stage.wait(1);
    // The button is pressed only if it is found, because some purchases here bring up no sheet.
    if (Robot::find(*robot.stage, "BtnRehearsalBuy"))
        robot.press("BtnRehearsalBuy");
    robot.stage.wait(1);
}

// Reads the count of payments from the offline save, where a missing "paid" counts as 0.
int paymentsOf(Robot& robot) {
    return robot.server().getOfflineSave()["profile"].value("paid", 0);
}

}

// Three runs share one folder: the first dies with the payment unanswered, the second gets the
// coins but cannot close the order, and the third must add nothing.
TEST(Payment, OutlivesAKillBeforeTheServerHasConfirmedIt) {
    for (const bool isLoggedIn : {false, true}) {
        SCOPED_TRACE(isLoggedIn ? "logged in" : "a guest");
        TemporaryFolder folder;
        {
            Robot robot(folder.path, {.isLoggedIn = isLoggedIn, .coins = 10});
            robot.spoil("payment/pay", {Fault::SILENT});
            payFor135(robot);
            EXPECT_EQ(robot.me().coins(), 10);
        }
        int coins = 0;
        {
            // The goods come, and then the store doesn't hear of it.
            Robot robot(folder.path, {.prepare = [](backstage::Backstage& backstage) {
                            // Spoilt during preparation, since the open order is taken up soon
                            // after the start and a fault set later could miss it.
                            backstage.traffic().spoil("store/close", {Fault::SILENT});
                        }});
            robot.stage.wait(1);
            // The sum is noted here because the third run has to show exactly the same one, not
            // just enough.
            coins = robot.me().coins();
            EXPECT_GE(coins, 10 + 135);
        }
        Robot robot(folder.path, RobotSetup{});
        robot.stage.wait(1);
        EXPECT_EQ(robot.me().coins(), coins);
        EXPECT_EQ(paymentsOf(robot), 1);
        // The order is closed again, since the store did not hear the second run, yet the coins
        // stay as they were.
        EXPECT_EQ(robot.calls("store/close").size(), 1u);
        if (isLoggedIn)
            EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], coins);
    }
}

TEST(Payment, ThatIsNotConfirmedGivesNothingYetAndIsNotChargedAgain) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true, .coins = 10});
    int payments = 0;
    // One robot goes through all three faults, so payments is a running total: nothing may be
    // added while the fault lasts, and exactly one after it.
    for (const Fault::Kind fault : {Fault::NONSENSE, Fault::FAILING, Fault::SILENT}) {
        SCOPED_TRACE(fault);
        robot.spoil("payment/pay", {fault});
        payFor135(robot);
        robot.until("the player is told", [&] { return robot.sees<ConnectionError>(); });
        robot.look("online_payment_unconfirmed");
        robot.closeDialogs();
        EXPECT_EQ(paymentsOf(robot), payments);
        // An empty list of holders means that the failed payment has left no spinner over the
        // game.
        EXPECT_EQ(robot.system().spinnerManager()->holders(), "");

        robot.mend();
        robot.stage.wait(4); // a connection that was lost comes back, and the goods with it
        // The order may have come through by itself during the wait. If not, the player presses
        // buy again, which has to take up the open order.
        if (paymentsOf(robot) == payments)
            payFor135(robot);
        EXPECT_EQ(paymentsOf(robot), ++payments);
        // As many purchases at the store as payments: after the second round both are 2, although
        // the player may have pressed buy four times by then.
        EXPECT_EQ(std::ssize(robot.calls("store/buy")), payments);
    }
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], robot.me().coins());
}

TEST(Payment, NeedsTheServersDigestOfThisVeryQuestion) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.coins = 10});
    // The config is handed out as const, hence the cast. With another salt on the game's side the
    // digest in the answer does not match, so the payment is asked for once and its answer gives
    // no coins.
    const_cast<MobileConfigVO&>(robot.server().config()).purchaseSalt = "not the server's";
    payFor135(robot);
    EXPECT_EQ(robot.calls("payment/pay").size(), 1u);
    EXPECT_EQ(robot.me().coins(), 10);
}

TEST(Payment, KeepsThePhoneFromTurningOnlyUntilItEnds) {
    TemporaryFolder folder;
    Robot robot(folder.path, RobotSetup{});
    // Held by reference, so that both checks below see the lock as it is at that moment. A holder
    // left behind after the failure would keep the screen from turning.
    const Lock& turning = robot.system().resizeManager()->rotationLock();
    robot.spoil("store/buy", {Fault::SILENT});
    payFor135(robot);
    EXPECT_EQ(turning.holders(), "store");
    robot.until("the player is told", [&] { return robot.sees<ConnectionError>(); });
    robot.closeDialogs();
    EXPECT_EQ(turning.holders(), "");
}

TEST(Payment, InCoinsCoversTheGameUntilTheServerHasAnswered) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true, .coins = 100});
    ShopController& shop = *robot.system().getController<ShopController>();
    // The one second of delay leaves time to see the spinner right after the call; the wait of two
    // seconds then outlasts it.
    robot.spoil("shop/buy", {.kind = Fault::SLOW, .seconds = 1});
    shop.buyStuff({.item = shop.stuffShopModel().getBoosterStuffItemVOByID(1)});
    EXPECT_TRUE(robot.system().spinnerManager()->isShowing());
    robot.stage.wait(2);
    EXPECT_FALSE(robot.system().spinnerManager()->isShowing() || robot.dialogs().currentDialog());
    EXPECT_LT(robot.me().coins(), 100);
}
