// The real program with backstage behind it.
#include "app/Robot.h"

#include "services/MobileController.h"
#include "social/MailModel.h"

TEST(Rehearsal, AGuestStartsWithTheServersConfigurationAndWithoutAnError) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.level = 9, .coins = 70});
    EXPECT_EQ(robot.me().level(), 9);
    EXPECT_EQ(robot.me().coins(), 70);
    // A guest's start has to reach the server too, not just show the right numbers.
    EXPECT_FALSE(robot.calls("sync").empty());
    EXPECT_EQ(robot.errors(), "");
}

TEST(Rehearsal, APlayerLogsInSeesTheWholeProgrammeAndIsLoggedInAtTheNextStart) {
    TemporaryFolder folder;
    const backstage::Programme whole = backstage::Programme::whole();
    {
        // The inner block ends this program before the next one starts on the same folder, so the
        // second run finds only what the first has left behind.
        Robot robot(folder.path, {.isLoggedIn = true, .level = 12, .coins = 70, .programme = whole});
        EXPECT_EQ(robot.system().getController<PlayerController>()->friendPlayerModelVec().size(), 12u);
        robot.openMap();
        EXPECT_EQ(robot.calls("main/acceptdailybonus").size(), 1u);
        EXPECT_EQ(robot.system().getModel<MailModel>()->mailCount(), 3);
        EXPECT_FALSE(robot.calls("/content/events/").empty());
        EXPECT_FALSE(robot.calls("/games/banner").empty());
        robot.look("rehearsal_map");
        EXPECT_EQ(robot.errors(), "");
        // Compared with the server's record instead of the 70 from the start, so the check holds
        // whatever the daily bonus has added, as long as both sides agree.
        EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], robot.me().coins());
    }
    // The login holds also where the settings are lost, and those before them are back.
    std::filesystem::remove(folder.path / "storage/store/uinfo.json");
    // Neither a login nor a level is given this time, so being logged in at level 12 has to come
    // from what the first run stored.
    Robot robot(folder.path, {.programme = whole});
    EXPECT_TRUE(robot.isLoggedIn());
    EXPECT_EQ(robot.me().level(), 12);
    // The login is taken up again without asking the network for a new one.
    EXPECT_TRUE(robot.calls("facebook/login").empty());
    EXPECT_EQ(robot.errors(), "");
}

TEST(Rehearsal, TheOtherNetworksLogInByTheirPages) {
    TemporaryFolder folder;
    Robot robot(folder.path, RobotSetup{});
    Mobile& mobile = robot.system().getController<MobileController>()->mobile();
    // All three networks log in within one running program, so each login also has to take over
    // from the one before.
    for (const std::string network : {"vk", "ok", "mm"}) {
        mobile.socialLogIn(network);
        robot.until("it has logged in",
                    [&] { return robot.server().socialNetworkCodeAuthorized() == network; });
        // The login is known before the friends are counted, so they get another second to arrive.
        robot.stage.wait(1);
        EXPECT_EQ(robot.system().getController<PlayerController>()->friendPlayerModelVec().size(), 12u);

        // Declared inside the loop so that it starts as null for each network. The wait below
        // takes anything but null for the answer, and a leftover from the last round would end it
        // at once.
        Json answer;
        mobile.social().friendsRequest({"gretel"}, "Hello", [&](const Json& said) { answer = said; });
        robot.until("the network has answered", [&] { return !answer.is_null(); });
        EXPECT_EQ(answer["sent"], Json::array({"gretel"})) << network << answer;
    }
    EXPECT_EQ(robot.errors(), "");
}

TEST(Rehearsal, TheStoreSellsOnlyWhenBuyIsPressedAndRemembersItUntilItIsClosed) {
    TemporaryFolder folder;
    Robot robot(folder.path, RobotSetup{});
    Purchases& store = *robot.machine.phone.services.purchases;
    std::vector<StoreOutcome> outcomes;
    // The outcome comes later, when a button or the back key closes the sheet, so outcomes has to
    // outlive the purchase. The second of waiting brings the sheet up before a test presses
    // anything on it.
    auto openSheet = [&] {
        store.buy("coins_pack_135", "the buyer",
                  [&](StoreOutcome outcome, const StorePurchase&) { outcomes.push_back(outcome); });
        robot.stage.wait(1);
    };
    // Returns a local list that the callback fills by reference, so it relies on the store
    // answering before loadOpenPurchases returns.
    auto openPurchases = [&] {
        std::vector<StorePurchase> open;
        store.loadOpenPurchases([&](std::vector<StorePurchase> found) { open = found; });
        return open;
    };

    openSheet();
    robot.look("rehearsal_store");
    robot.press("BtnRehearsalCancel");
    openSheet();
    // The back key has to cancel the sheet just as its button does, and must be used up there so
    // that the game below opens no dialog of its own.
    robot.stage->key({.back = true});
    EXPECT_TRUE(openPurchases().empty());
    EXPECT_FALSE(robot.dialogs().currentDialog()) << "the back key went on to the game";
    openSheet();
    // The window is turned while the sheet is open, and its buy button has to be there and work
    // afterwards.
    robot.turn(600, 1000);
    robot.press("BtnRehearsalBuy");

    // One outcome for each sheet, in order: the cancel button, the back key, the buy button.
    EXPECT_EQ(outcomes,
              (std::vector{StoreOutcome::CANCELLED, StoreOutcome::CANCELLED, StoreOutcome::BOUGHT}));
    // A bought item stays open until the game closes it, so that it can be found again if the game
    // stops in between. The check must end the test on failure, because the next line takes the
    // first element.
    ASSERT_EQ(openPurchases().size(), 1u);
    store.close(openPurchases()[0]);
    EXPECT_TRUE(openPurchases().empty());
    EXPECT_TRUE(robot.stage->active());
}

TEST(Rehearsal, AVideoCountsOnlyWhenItsPlacardHasStoodForThreeSeconds) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.width = 600, .height = 1000, .launchParameters = {{"language", "ru"}}});
    const auto videos = robot.machine.phone.services.videos("vungle");
    std::vector<VideoOutcome> outcomes;
    // Shows a video and lets the given time pass. The outcome is collected whenever it comes,
    // during this wait or after a later press.
    auto watchFor = [&](double seconds) {
        videos->show([] {}, [&](VideoOutcome outcome) { outcomes.push_back(outcome); });
        robot.stage.wait(seconds);
    };

    // 2.5 seconds fall short of the three, so closing the placard counts as closed early.
    watchFor(2.5);
    robot.look("rehearsal_video");
    robot.press("BtnRehearsalClose");
    // 3.2 seconds are enough, and the outcome is there without a press on the button.
    watchFor(3.2);
    EXPECT_EQ(outcomes, (std::vector{VideoOutcome::CLOSED_EARLY, VideoOutcome::WATCHED}));
}

TEST(Rehearsal, TheGameMayEndUnderAPlacard) {
    TemporaryFolder folder;
    Robot robot(folder.path, RobotSetup{});
    VideoOfferManager& videos =
        robot.system().getController<MobileController>()->mobile().videoOfferManager();
    // Nobody stays for the whole video, so a call of this callback is a failure.
    videos.showVideoOffer([](const std::string&) { ADD_FAILURE() << "nobody has watched it"; });
    robot.stage.wait(1);
    // The placard still stands when the test returns, so the robot is torn down with the video
    // unfinished. That has to go without a crash and without a reward.
    EXPECT_TRUE(Robot::find(*robot.stage, "BtnRehearsalClose"));
}

TEST(Rehearsal, ASlowOrSilentServerWaitsForTheClockOfTheTest) {
    TemporaryFolder folder;
    Robot robot(folder.path, RobotSetup{});
    // Measures on the machine's clock how long a request takes under the given fault. The transfer
    // is kept in a variable until the callback has set failure, which stays empty until then and
    // so tells an unfinished request from one that ended with NONE.
    auto secondsUntil = [&](Fault fault, HttpFailure expected) {
        robot.spoil("/online", fault);
        const double start = robot.machine.clock.now();
        std::optional<HttpFailure> failure;
        const HttpTransfer transfer =
            robot.machine.http.send({.url = robot.backstage().address("/online")},
                                    [&](HttpAnswer answer) { failure = answer.failure; });
        robot.until("the request has ended", [&] { return failure.has_value(); });
        EXPECT_EQ(failure, expected);
        return robot.machine.clock.now() - start;
    };
    // A slow server still answers, so there is no failure, just the 4 seconds of delay.
    EXPECT_NEAR(secondsUntil({.kind = Fault::SLOW, .seconds = 4}, HttpFailure::NONE), 4, 0.1);
    // A silent server never answers, and the client gives up by itself after about 15 seconds.
    EXPECT_NEAR(secondsUntil({Fault::SILENT}, HttpFailure::TIMEOUT), 15, 1);
    // Real time is used here because the server's thread does not follow the clock of the test.
    // The minute keeps the loop from running forever if the held request is not let go.
    const auto start = std::chrono::steady_clock::now();
    while (robot.backstage().heldRequests() > 0) // the server notices on a thread of its own
        ASSERT_LT(std::chrono::steady_clock::now() - start, std::chrono::minutes(1)) << "it still waits";
    // A broken connection is known at once and must not wait for the timeout.
    EXPECT_LT(secondsUntil({Fault::GONE}, HttpFailure::NETWORK), 0.1);
}
