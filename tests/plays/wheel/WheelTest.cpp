// The wheel of fortune against backstage's server, whose prizes are 30 coins, a mirror, 60 coins and so on.
#include "plays/shop/Customer.h"

#include "features/wheel/ExtraSpins.h"
#include "features/wheel/WheelOfFortuneDialog.h"
#include "framework/dialogs/SpinnerManager.h"
#include "shop/WheelModel.h"
#include "shop/WheelOfFortuneController.h"

#include <numbers>

// Turns the wheel for money, for a video, for a friend and for owed spins, and compares the
// player's coins and boosters with the calls and the save on the server. A usual turn goes through
// turnForMoney() and waitForPrize(), and its prize is taken by BtnCheck or by the start of the
// next turn. Faults on single calls, a closed dialog, a lost network or the end of the game come
// between these steps, and each prize must still be given once. The folder outlives the Customer,
// so a second Customer on it carries on the same game.
static void openWheel(Customer& robot) {
    robot.press("BtnWheel");
    robot.await<WheelOfFortune>();
}

// Opens the wheel itself, so it starts from the map, and returns after the payment without waiting
// for the draw. Tests rely on that to disturb the turn while it is still going on.
static void turnForMoney(Customer& robot) {
    openWheel(robot);
    robot.press("BtnSpinMoney");
    robot.pay();
}

static void waitForPrize(Customer& robot) {
    robot.until("the wheel stands still", [&] { return robot.part("BtnCheck").visible(); });
}

TEST(Wheel, TurnsForwardsFiveTimesInOneShowingAndStopsAtEachPrize) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    const WheelModel& wheel = *robot.system().getModel<WheelModel>();
    openWheel(robot);
    const auto degrees = [&] {
        return robot.part("WheelFortune.TurningDisc").rotation() * 180 / std::numbers::pi;
    };
    for (int spin = 0; spin < 5; ++spin) {
        const bool isForVideo = robot.part("BtnSpinVideo").visible();
        robot.press(isForVideo ? "BtnSpinVideo" : "BtnSpinMoney");
        if (!isForVideo) {
            robot.stage.wait(0.7);
            robot.press("BtnRehearsalBuy");
        }
        robot.until("a prize is drawn", [&] { return wheel.isRolledNow() && wheel.prize(); });
        // Measured once the prize is known and before the wheel stands, so that the way to this
        // prize is compared with its own start; more than 500 degrees is over one whole round
        // forwards.
        const double start = degrees();
        EXPECT_FALSE(robot.part("BtnClose").touchable());
        waitForPrize(robot);
        EXPECT_GT(degrees() - start, 500) << spin;
        // Eight fields of 45 degrees, shifted by 15. For the index 2 the sum is degrees + 105, so
        // the disc may stand at 255 or at 975, which give 360 and 1080. remainder() yields -180 to
        // 180, so that 359.95 counts as 0.05 off and not as nearly a whole round.
        EXPECT_NEAR(std::remainder(degrees() + 15 + 45 * wheel.getItemIndexByType(wheel.prize()->key()), 360),
                    0, 0.1);
    }
    robot.stage.wait(0.5);
    robot.look("wheel_fifth_prize");
    const DisplayObject& disc = robot.part("WheelFortune");
    // Both centres are measured in the space of the same parent, otherwise their difference would
    // mean nothing.
    const Point off = robot.part("WheelBgGlasses.PrizeDisc").bounds(&disc).center() -
                      robot.part("WheelFortune.TurningDisc.WheelDisc").bounds(&disc).center();
    EXPECT_LT(off.length(), 10) << "the prize hangs beside the middle of the wheel";
    robot.press("BtnCheck");
    robot.waitUntilFree();
    // BtnCheck is pressed once, after the fifth turn; the four prizes before it are taken as the
    // next turn begins.
    EXPECT_EQ(robot.calls("wheel-fortune/takeprize").size(), 5u);
    // The first and the third prize alone bring 30 + 60 coins to a player who had none.
    EXPECT_GE(robot.me().coins(), 90);
    EXPECT_EQ(robot.errors(), "");
}

TEST(Wheel, HidesNoCoinsWhenThePhoneIsTurnedMeanwhile) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 77});
    turnForMoney(robot);
    robot.turn(768, 1024);
    // Makes sure that the phone was turned while a roll was open; without one the count of 77
    // would prove nothing.
    ASSERT_TRUE(robot.system().getModel<WheelModel>()->isRolledNow());
    const auto& map = dynamic_cast<GUIView&>(*robot.screens().currentScreen()->viewObject());
    const auto coins = map.getChildByPath("TopPanelButtons.PanelCoins.tfCount");
    EXPECT_EQ(dynamic_cast<Text&>(*coins).text(), "77");
}

TEST(Wheel, AsksAGuestToConnectAndTheServerNothing) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12});
    openWheel(robot);
    robot.stage.wait(2);
    EXPECT_TRUE(robot.part("ButtonEnerSocial").visible());
    EXPECT_TRUE(robot.calls("wheel-fortune/getwheelstatus").empty());
    EXPECT_EQ(robot.errors(), "");
}

TEST(Wheel, APaidPrizeOutlivesAClosedDialogAndTheGame) {
    TemporaryFolder folder;
    int mirrors = 0;
    {
        Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
        mirrors = robot.boosters(2);
        openWheel(robot);
        // The answer takes 4 s and the dialog is hidden before it comes, so the 30 coins have to
        // arrive without a wheel to show them.
        robot.spoil("wheel-fortune/rollwheel", {.kind = Fault::SLOW, .times = 1, .seconds = 4});
        robot.press("BtnSpinMoney");
        robot.pay();
        robot.dialogs().hide<WheelOfFortune>();
        robot.until("the prize is the player's", [&] { return robot.me().coins() == 30; });
        robot.stage.wait(3);

        turnForMoney(robot);
        robot.spoil("server", {Fault::SILENT}); // The game ends while the wheel turns.
    }
    // Starts from what the first game left in the folder, with no level or coins given, so the
    // mirror can come only from the turn that was cut off.
    Customer robot(folder, {});
    robot.until("the mirror is there", [&] { return robot.boosters(2) == mirrors + 1; });
}

TEST(Wheel, ATurnThatTheStoreTellsOfInEveryRunIsGivenOnce) {
    TemporaryFolder folder;
    {
        Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
        // The payment gets no answer before the first game ends, so the purchase is left open for
        // the next run.
        robot.spoil("payment/pay", {Fault::SILENT});
        turnForMoney(robot);
    }
    // Handed over as prepare, because the game calls store/close while the Customer is being made,
    // as the check after it shows; a later spoil() would miss that call.
    const auto deafenStore = [](backstage::Backstage& backstage) {
        backstage.traffic().spoil("store/close", {Fault::SILENT});
    };
    // The first run rolls once for the open purchase, the second not at all. Both must show 30
    // coins: a second gift would make 60, a forgotten one 0.
    for (const size_t turns : {1, 0}) {
        Customer robot(folder, {.prepare = deafenStore});
        ASSERT_FALSE(robot.calls("store/close").empty());
        openWheel(robot);
        robot.stage.wait(1);
        EXPECT_EQ(robot.calls("wheel-fortune/rollwheel").size(), turns);
        robot.dialogs().hide<WheelOfFortune>(true);
        robot.until("the prize is the player's", [&] { return robot.me().coins() == 30; });
    }
}

TEST(Wheel, AWatchedVideoBringsItsPrizeEvenWhenTheWheelHasGone) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    const int mirrors = robot.boosters(2);
    turnForMoney(robot);
    waitForPrize(robot);
    robot.press("BtnSpinVideo");
    // The wheel goes right after the press, so both the prize of the first turn and that of the
    // video must be given without it.
    robot.dialogs().hide<WheelOfFortune>(true);
    robot.until("the second prize is there", [&] { return robot.boosters(2) == mirrors + 1; });
    EXPECT_EQ(robot.me().coins(), 30);
}

TEST(Wheel, AVideoThatIsNotWatchedLeavesTheCoinsInSight) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    turnForMoney(robot);
    waitForPrize(robot);
    // The press takes the first prize although no second turn follows, so the 30 coins must be in
    // the save and also in the panel of the map.
    robot.spoil("video", {Fault::CANCELLED});
    robot.press("BtnSpinVideo");
    robot.until("the prize is the player's", [&] { return robot.me().coins() == 30; });
    robot.stage.wait(1);
    const auto& map = dynamic_cast<GUIView&>(*robot.screens().currentScreen()->viewObject());
    EXPECT_EQ(dynamic_cast<Text&>(*map.getChildByPath("TopPanelButtons.PanelCoins.tfCount")).text(), "30");
}

TEST(Wheel, APrizeThatIsTakenOfflineIsNotGivenAgainByTheServer) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    turnForMoney(robot);
    waitForPrize(robot);
    robot.setNetwork(false);
    robot.press("BtnCheck");
    robot.until("the prize is the player's", [&] { return robot.me().coins() == 30; });
    robot.setNetwork(true);
    // This call is how the server hears of a prize taken offline; the 2 s after it leave time for
    // a second gift, which would make 60 coins.
    robot.until("the server is told", [&] { return !robot.calls("wheel-fortune/resetWheel").empty(); });
    robot.stage.wait(2);
    EXPECT_EQ(robot.me().coins(), 30);
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], 30);
    EXPECT_EQ(robot.onServer()["save"]["wheel_prize"], false);
}

TEST(Wheel, GivesWhatItShowsWhateverTheServerHasDrawnMeanwhile) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    const int bows = robot.boosters(1);
    // The answers to both rolls are lost, so the wheel shows a bow of the game's own while the
    // server has drawn its own prize. The bow counts, and the coins must stay at 0 here and on the
    // server.
    robot.spoil("wheel-fortune/rollwheel", {.kind = Fault::LOST, .times = 2});
    turnForMoney(robot);
    waitForPrize(robot);
    robot.stage.wait(20); // the game is online again, and hears of the server's prize
    robot.press("BtnCheck");
    robot.stage.wait(10);
    EXPECT_EQ(robot.boosters(1), bows + 1);
    EXPECT_EQ(robot.me().coins(), 0);
    const Json save = robot.onServer()["save"];
    EXPECT_EQ(save["wheel_prize"], false);
    EXPECT_EQ(save["profile"]["coins"], 0);
}

TEST(Wheel, APrizeThatIsDrawnWhenTheConnectionReturnsIsNotLost) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    // Owed spins turn the wheel as soon as it is opened, which is why no button is pressed before
    // the first wait.
    robot.server().change([](SaveEditor& save) { save.addOwedSpins(2); });
    robot.stage.wait(2);
    const int bows = robot.boosters(1);
    openWheel(robot);
    waitForPrize(robot);
    // Offline before the second turn is asked for, so that its roll has to wait for the connection
    // or do without it.
    robot.setNetwork(false);
    robot.system().getController<WheelOfFortuneController>()->dispatch(
        WheelOfFortuneController::PURCHASE_COMPLETE); // the second turn begins, and the first prize is taken
    robot.stage.wait(1);
    EXPECT_EQ(robot.me().coins(), 30);
    robot.setNetwork(true);
    waitForPrize(robot);
    robot.press("BtnCheck");
    robot.until("the second prize is taken", [&] { return robot.boosters(1) == bows + 1; });
    // The bow is there already; the 3 s are for a second one that the server might add.
    robot.stage.wait(3);
    EXPECT_EQ(robot.boosters(1), bows + 1);
    EXPECT_EQ(robot.me().coins(), 30);
}

TEST(Wheel, APrizeThatTheServerHasRefusedOnceIsTakenBeforeTheNextTurn) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    const int mirrors = robot.boosters(2);
    turnForMoney(robot);
    waitForPrize(robot);
    robot.spoil("wheel-fortune/takeprize", {Fault::CANCELLED, 1});
    robot.press("BtnSpinVideo");
    robot.until("it turns again", [&] { return robot.calls("wheel-fortune/rollwheel").size() == 2; });
    waitForPrize(robot);
    robot.press("BtnCheck");
    robot.until("the mirror is there", [&] { return robot.boosters(2) == mirrors + 1; });
    EXPECT_EQ(robot.me().coins(), 30);
    // The refused call, its repetition before the second turn, and the call for the mirror.
    EXPECT_EQ(robot.calls("wheel-fortune/takeprize").size(), 3u);
}

TEST(Wheel, APrizeThatTheServerHasRefusedIsAskedForWhenTheWheelIsOpened) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    turnForMoney(robot);
    waitForPrize(robot);
    // Refused once, so closing the wheel leaves the player at 0 coins, and opening it must ask
    // again without a press.
    robot.spoil("wheel-fortune/takeprize", {Fault::CANCELLED, 1});
    robot.press("BtnCheck");
    robot.waitUntilFree();
    EXPECT_EQ(robot.me().coins(), 0);
    openWheel(robot);
    robot.until("the coins are there", [&] { return robot.me().coins() == 30; }, 5);
}

TEST(Wheel, AsLongAsAPrizeIsRefusedTheNextTurnIsOwedToo) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    const int mirrors = robot.boosters(2);
    turnForMoney(robot);
    waitForPrize(robot);
    // Three refusals outlast the press of BtnCheck, so the second turn, though paid for, meets
    // them too and ends in a ConnectionError.
    robot.spoil("wheel-fortune/takeprize", {Fault::CANCELLED, 3});
    robot.press("BtnCheck");
    robot.waitUntilFree();
    turnForMoney(robot);
    robot.await<ConnectionError>();
    robot.press("BtnClose");
    robot.await<WheelOfFortune>();
    EXPECT_EQ(robot.me().coins(), 0);
    // No pay() follows: this turn was paid for before the error. The two calls of payment/pay
    // counted below confirm that the player is not charged a third time.
    robot.press("BtnSpinMoney");
    waitForPrize(robot);
    EXPECT_EQ(robot.me().coins(), 30);
    robot.press("BtnCheck");
    robot.until("the mirror is there", [&] { return robot.boosters(2) == mirrors + 1; });
    EXPECT_EQ(robot.me().coins(), 30);
    EXPECT_EQ(robot.calls("payment/pay").size(), 2u);

    turnForMoney(robot);
    waitForPrize(robot);
    // Changed in the record of the server behind the game's back, so the game still shows a prize
    // that the server no longer holds.
    robot.backstage().players().change(robot.backstage().user(),
                                       [](Json& record) { record["save"]["wheel_prize"] = false; });
    robot.press("BtnCheck");
    robot.waitUntilFree();
    turnForMoney(robot);
    waitForPrize(robot); // what another phone has taken keeps nobody from the next turn
}

TEST(Wheel, AFriendCanEarnAnotherTurn) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12});
    const WheelModel& wheel = *robot.system().getModel<WheelModel>();
    turnForMoney(robot);
    waitForPrize(robot);
    ASSERT_TRUE(wheel.prizeIsCached() && wheel.prizeIsCachedByFriend());
    // Puts the dialog into the state for friends directly; the check before it makes sure that the
    // prize allows this.
    dynamic_cast<WheelOfFortuneDialog&>(*robot.dialogs().currentDialog()).setSpinForFriendStateIfPossible();
    robot.stage.wait(0.5);
    robot.look("wheel_friend");
    robot.press("BtnSpinFriend");
    robot.until("it turns again", [&] { return robot.calls("wheel-fortune/rollwheel").size() == 2; });
    robot.stage.wait(8);
    // Sent without the wheel's button, after 8 s in which the second turn can end; the invitation
    // by itself must bring the third roll.
    robot.system().getController<ExtraSpins>()->sendInvite("gretel");
    robot.until("it turns for an invitation",
                [&] { return robot.calls("wheel-fortune/rollwheel").size() == 3; });
}

TEST(Wheel, WaitsForTheStoreWhenThePlayerComesBackUntilThePurchaseIsCancelled) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12});
    SpinnerManager& spinners = *robot.system().spinnerManager();
    openWheel(robot);
    robot.spoil("store/buy", {.kind = Fault::SLOW, .seconds = 2});
    robot.press("BtnSpinMoney");
    // Drops the spinner of the press, so that a holder found after the return comes from the
    // waking and not from the button.
    spinners.hide();
    robot.stage->setActive(false);
    robot.stage->setActive(true);
    EXPECT_NE(spinners.holders(), "");
    robot.stage.wait(3);
    // Searched on the whole stage and tapped directly, after 3 s in which the store's delay of two
    // has passed.
    robot.stage.tap(*Robot::find(*robot.stage, "BtnRehearsalCancel"));
    robot.stage.wait(1);
    EXPECT_EQ(spinners.holders(), "");
    EXPECT_TRUE(robot.sees<WheelOfFortune>() && robot.part("BtnClose").touchable());
}
