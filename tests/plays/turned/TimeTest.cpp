// What arrives late, and what goes on while the phone sleeps or its time of day is wrong.
#include "plays/map/Traveller.h"

#include "features/event/EventLocationModel.h"
#include "map/chests/TreasureChestModel.h"
#include "server/offline/SaveEditor.h"
#include "shop/FirstPaidModel.h"

TEST(Sleep, DoesNotStopWhatEndsAtATime) {
    constexpr int DAY = 86400, SLEEP = 4000; // an offer ends with the server's day, and a new one begins
    Traveller robot({.isLoggedIn = true, .level = 12, .programme = backstage::Programme::whole()});
    robot.changeOnServer([](Json& record) { record["chests"]["1"] = backstage::serverTime() + 10'000; });
    // The chest was changed in the server's record only. Another authorization brings it to the
    // game, which is waited for below.
    robot.server().authorizeAgain({}, nullptr);
    robot.openMap();
    const auto& chests = *robot.system().getModel<TreasureChestModel>();
    const auto& event = *robot.system().getModel<EventLocationModel>();
    const auto& offer = *robot.system().getModel<FirstPaidModel>();
    robot.until("the chest is known", [&] { return chests.getOpenData(1) != nullptr; });
    // With 50000 seconds left, 46000 remain after the sleep. With 3000 left, the offer ends during
    // it and the new one has 85400. The day is added because the remainder of a negative number
    // would be negative.
    const int chestLeft = chests.getOpenData(1)->timeout(),
              offerLeft = (offer.firstPaidTime() - SLEEP + DAY) % DAY;
    const int left = event.expires();
    // An event that ended during the sleep would leave nothing to compare.
    ASSERT_GT(left, SLEEP);

    robot.stage->dispatch(Stage::DEACTIVATED);
    // The time passes between falling asleep and waking, so no frame of the game could count it.
    robot.skipTime(SLEEP);
    robot.stage->dispatch(Stage::ACTIVATED);
    robot.stage.wait(2);
    // Used after the sleep and after each change of the clock. The 20 seconds leave room for the
    // waiting in between.
    const auto expectAllAsBefore = [&] {
        EXPECT_NEAR(chests.getOpenData(1)->timeout(), chestLeft - SLEEP, 20);
        EXPECT_NEAR(offer.firstPaidTime(), offerLeft, 20);
        EXPECT_NEAR(event.expires(), left - SLEEP, 20);
    };
    expectAllAsBefore();

    // The phone's clock goes a month ahead, a month back and then right again. None of it may
    // change how long anything still lasts.
    for (const int days : {30, -30, 0}) {
        robot.setClockAhead(days * 86400);
        robot.stage.wait(2);
        expectAllAsBefore();
    }
}

// The server hears that a level begins, and never how it ends: it is lost in a tunnel like the four that
// follow, or the game is closed within it.
TEST(Lives, ComeBackThoughTheServerHearsOfTheLossLateOrNever) {
    constexpr int MINUTE = 60, NIGHT = 600 * MINUTE;
    const struct {
        // The last column is how many lives the next run must find. A night fills all five again,
        // while 40 minutes after losing every one bring back just one.
        bool isTunnel;
        int seconds, left;
    } CASES[] = {{true, NIGHT, 5}, {false, NIGHT, 5}, {true, 40 * MINUTE, 1}};
    for (const auto& [isTunnel, seconds, left] : CASES) {
        // The folder outlives both runs, and is all that the second one gets from the first.
        const TemporaryFolder phone;
        {
            Traveller robot(phone, {.isLoggedIn = true, .level = 9});
            GameController& game = *robot.system().getController<GameController>();
            game.startGame(8);
            // The server must have heard of the beginning before the network goes, or there would
            // be no level whose end it misses.
            robot.until("the server has taken a life", [&] { return robot.me().lifeCount() == 4; });
            robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
            if (isTunnel) {
                robot.setNetwork(false);
                game.exitGame(true);
                robot.server().change([](SaveEditor& save) {
                    // Takes lives until there is none left to take, however many there were.
                    while (save.takeLife()) {
                    }
                });
            }
            robot.skipTime(seconds);
        }
        // An empty setup: login, level and lives all have to come from the folder.
        Traveller robot(phone, RobotSetup{});
        EXPECT_EQ(robot.me().lifeCount(), left) << isTunnel << " " << seconds;
    }
}

// Has the form that prepare asks for, so it can cut a run off from its very beginning as well as
// in the middle.
static void cutOff(backstage::Backstage& backstage) {
    backstage.traffic().spoil("server", {Fault::GONE});
}

static void untilHeard(Traveller& robot) {
    // Deeds done without the server are kept as entries in the offline save. When there are none
    // left, they have been handed over.
    robot.until("the server has heard of it",
                [&] { return !robot.server().getOfflineSave().contains("entries"); });
}

// The level was begun with a network, and the next one is lost an hour later.
TEST(Lives, AreLostAsEverAfterAWinInATunnel) {
    Traveller robot({.isLoggedIn = true, .level = 9});
    GameController& game = *robot.system().getController<GameController>();
    const auto enter = [&] {
        game.startGame(8);
        robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
    };
    enter();
    robot.setNetwork(false);
    // The win ends the level that began with a network, so it must cost no life, even though
    // nobody could be told.
    game.gameWin(5000, 1);
    robot.await<Victory>();
    robot.closeDialogs();
    robot.skipTime(3600);
    enter();
    game.exitGame(true);
    robot.stage.wait(2);
    // Five lives less the one for the level just left. The same number is expected again once the
    // server has worked through both levels.
    EXPECT_EQ(robot.me().lifeCount(), 4);
    robot.setNetwork(true);
    untilHeard(robot);
    EXPECT_EQ(robot.me().lifeCount(), 4);
}

// One level is lost before a train ride and two in it. A life comes back, and another one goes.
TEST(Lives, AreAsManyAfterATrainRideAsInIt) {
    Traveller robot({.isLoggedIn = true, .level = 9});
    // Sends a request as it is, with no screen involved. The values cover all the methods used
    // here. It must not return before the answer, because the answer writes to a variable of this
    // call.
    const auto ask = [&](const char* method) {
        bool isAnswered = false;
        robot.system().getController<ServerConnection>()->apiRequest(
            method, {{"id", 8}, {"score", 1}, {"stars", 0}, {"complete", 0}, {"skill_id", ""}, {"count", ""}},
            [&](const ServerAnswer&) { isAnswered = true; });
        robot.until("it is answered", [&] { return isAnswered; });
    };
    const auto lose = [&] {
        ask("level/start");
        ask("level/end");
    };
    // Five lives become four here and two after the next pair of losses. One comes back in the
    // time that is skipped, and the last loss leaves two again.
    lose();
    robot.skipTime(120);
    cutOff(robot.backstage());
    lose();
    lose();
    robot.skipTime(1400);
    ask("auth/getprofile"); // as the panel of the lives does
    robot.skipTime(900);
    lose();
    EXPECT_EQ(robot.me().lifeCount(), 2);
    // From here on the server hears of the ride, and has to come to the number that the phone had.
    robot.mend();
    untilHeard(robot);
    EXPECT_EQ(robot.me().lifeCount(), 2);
}

TEST(WrongDate, TakesNothingThatWasBoughtWithoutANetwork) {
    constexpr int DAY = 86400, MONTH = 30 * DAY;
    for (const bool isLoggedIn : {true, false})
        for (const auto& [atFirst, later] : {std::pair{0, 2 * MONTH}, {-2 * MONTH, 0}}) {
            const TemporaryFolder phone;
            {
                Traveller robot(phone, {.isLoggedIn = isLoggedIn, .level = 9, .clockAhead = atFirst});
                robot.setNetwork(false);
                robot.server().change([](SaveEditor& save) { save.addVip(30, MONTH); });
            }
            { // The next run has a deed of its own before anybody tells it the time.
                Traveller robot(phone, {.clockAhead = later, .prepare = cutOff});
                robot.server().change([](SaveEditor& save) { save.addCoins(1); });
            }
            // The first run that reaches the server with the right to be heard. Only after its
            // entries are taken is the time left compared.
            Traveller robot(phone, {.clockAhead = later});
            untilHeard(robot);
            EXPECT_NEAR(Timestamp::secondsUntil(robot.me().vipExpiresTime()), MONTH, 300)
                << isLoggedIn << " " << atFirst;
        }
}

// A level is begun with a network. That one and three more are lost in a tunnel, and hours later another run
// has a deed of its own before there is a network.
TEST(WrongDate, TakesNoLivesThatHaveComeBack) {
    constexpr int HOUR = 3600, MONTH = 30 * 24 * HOUR;
    // Four rounds, with and without VIP and with the clock right or two months ahead.
    for (const bool isVipBought : {false, true})
        for (const int ahead : {0, 2 * MONTH}) {
            SCOPED_TRACE(testing::Message() << isVipBought << " " << ahead);
            const TemporaryFolder phone;
            {
                Traveller robot(phone, {.isLoggedIn = true, .level = 9});
                robot.system().getController<ServerConnection>()->apiRequest("level/start", {{"id", 5}});
                robot.until("the server has taken a life", [&] { return robot.me().lifeCount() == 4; });
                robot.setNetwork(false);
                robot.server().change([&](SaveEditor& save) {
                    // The beginning of the level has left four lives, and these three leave one.
                    for (int lost = 0; lost < 3; ++lost)
                        save.takeLife();
                    save.startRefill();
                    if (isVipBought)
                        save.addVip(30, MONTH);
                });
                // The hours pass in the first run, so the next one finds them in its past and must
                // give back all four lives.
                robot.skipTime(8 * HOUR);
            }
            Traveller robot(phone, {.clockAhead = ahead, .prepare = cutOff});
            robot.server().change([](SaveEditor& save) { save.addCoins(1); });
            // Has to hold without a server to tell the time, and again below when it has heard of
            // everything.
            EXPECT_EQ(robot.me().lifeCount(), 5);
            robot.mend();
            untilHeard(robot);
            EXPECT_EQ(robot.me().lifeCount(), 5);
            // The VIP lasts eight hours less than a month, for the hours that really passed. The
            // two months of a wrong clock must not be taken off as well.
            if (isVipBought)
                EXPECT_NEAR(Timestamp::secondsUntil(robot.me().vipExpiresTime()), MONTH - 8 * HOUR, 300);
        }
}

// As short as docs/server.md allows: it keeps the save that it is sent, and never tells the time.
static std::function<void(backstage::Backstage&)> shortestServer(Json& kept) {
    // The save is held by reference, so it must outlive every robot that is given this server.
    // Robots that share one save meet the same server, run after run.
    return [&kept](backstage::Backstage& backstage) {
        backstage.traffic().setManner([&kept](const std::string& method, const Json& values, const auto&) {
            // The save comes as text within the values and replaces the one before it whole.
            if (method == "mobile-sync/online")
                kept = Json::parse(values.at("save").get<std::string>());
            else if (method != "auth")
                return backstage::Reply{{{"error", "unknown"}}, 500};
            // A login gets the kept save back, and a sync gets an empty object. Neither answer
            // says what time it is.
            return backstage::Reply{{{"data", method == "auth" ? kept : Json::object()}}};
        });
    };
}

TEST(WrongDate, OfOneEveningKeepsNoLifeAwayForADay) {
    constexpr int HOUR = 3600, DAY = 24 * HOUR;
    Json kept = Json::object();
    const TemporaryFolder phone;
    {
        Traveller robot(phone,
                        {.isLoggedIn = true, .level = 9, .clockAhead = DAY, .prepare = shortestServer(kept)});
        // All lives are lost while the clock is a day ahead, so the refill begins at a moment that
        // is still to come once the date is right.
        robot.server().change([](SaveEditor& save) {
            while (save.takeLife()) {
            }
            save.startRefill();
        });
        // Leaves time for the save to reach the server before the run ends.
        robot.stage.wait(20);
    }
    { // Somebody has put the date right, and somebody else plays for a moment.
        Traveller robot(phone, {.prepare = shortestServer(kept)});
        robot.stage.wait(20);
        robot.server().authorize({.network = "fb", .socialID = "another"}, [](const Json&) {});
        // Three hours are enough for all five lives, but not if they were counted from a beginning
        // that lies a day ahead.
        robot.skipTime(3 * HOUR);
    }
    Traveller robot(phone, {.prepare = shortestServer(kept)});
    EXPECT_EQ(robot.me().lifeCount(), 5);
}

TEST(WrongDate, CostsNoVipWhereTheServerNeverTellsTheTime) {
    constexpr int DAY = 86400, MONTH = 30 * DAY;
    // By the phone's clock alone, VIP bought a month too early would end at once when the date is
    // put right, and VIP bought a month too late would last two months. Both must leave one.
    for (const int wrongBy : {-MONTH, MONTH}) {
        Json kept = Json::object();
        const TemporaryFolder phone;
        // A run of one line with the right clock: the robot is a temporary and is gone when the
        // statement ends.
        Traveller(phone, {.isLoggedIn = true, .level = 9, .prepare = shortestServer(kept)}).stage.wait(5);
        {
            Traveller robot(phone, {.clockAhead = wrongBy, .prepare = shortestServer(kept)});
            robot.stage.wait(20);
            robot.server().change([](SaveEditor& save) { save.addVip(30, MONTH); });
            robot.stage.wait(20);
        }
        Traveller robot(phone, {.prepare = shortestServer(kept)});
        robot.stage.wait(20);
        EXPECT_NEAR(Timestamp::secondsUntil(robot.me().vipExpiresTime()), MONTH, 300) << wrongBy;
    }
}

// Such as that of a phone whose battery was empty, and which somebody has set an hour too early then.
TEST(WrongDate, ThatIsPutAlmostRightCostsADayOfVipAtMost) {
    constexpr int HOUR = 3600, DAY = 24 * HOUR, MONTH = 30 * DAY, YEAR = 365 * DAY;
    Json kept = Json::object();
    const TemporaryFolder phone;
    // The three runs share one folder and one save. From the second to the third, the clock leaps
    // almost ten years forward, which must not be taken for time that has passed.
    for (const int ahead : {0, -10 * YEAR, -HOUR}) {
        Traveller robot(phone, {.isLoggedIn = true, .clockAhead = ahead, .prepare = shortestServer(kept)});
        // Bought once, in the first run, while the clock is right. The later runs only look at
        // what is left.
        if (ahead == 0)
            robot.server().change([](SaveEditor& save) { save.addVip(30, MONTH); });
        robot.stage.wait(20);
        // The same bounds hold in each run: at most a day and five minutes too few, and no more
        // than that too many.
        EXPECT_NEAR(Timestamp::secondsUntil(robot.me().vipExpiresTime()), MONTH, DAY + 300) << ahead;
    }
}

TEST(Invitation, FromAVictoryComesBackToItBeforeAnythingElseFollows) {
    Traveller robot({.isLoggedIn = true, .level = 12});
    robot.openMap();
    robot.dialogs().show(Victory{11, 5000, 2});
    // Asked for while the victory is there or on its way, so it has to wait its turn.
    robot.dialogs().show(FinishLocation{1});
    robot.await<Victory>("the victory is told");
    robot.stage.wait(1);
    robot.press("BtAdd");
    robot.await<InviteFriends>("friends can be invited");
    robot.press("BtnClose");
    // Closing the invitation is the moment when the waiting dialog could push in. Only when the
    // victory is closed too may the land follow.
    robot.await<Victory>("the victory comes back");
    robot.press("BtnClose");
    robot.await<FinishLocation>("the land is finished");
}
