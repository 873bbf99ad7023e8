// Logging in and out in the real program, and playing on when the connection goes.
#include "app/Robot.h"

#include "core/utils/StringUtil.h"
#include "framework/dialogs/SpinnerManager.h"
#include "map/chests/TreasureChestModel.h"
#include "services/MobileController.h"
#include "social/SocialPostings.h"

#include <fstream>

namespace {

// Plays whole runs of the program against a server and social networks whose calls can be made to
// fail, and checks who is logged in, what was saved and what the player is told. Several tests let
// a short-lived robot leave a save in the folder and then start another on it, as a later run
// would. Faults given in prepare are there from the start, those from spoil come during play, and
// mend takes them away. Time passes through robot.stage.wait and robot.until, so a check that
// something doesn't happen needs a wait before it.
Mobile& mobileOf(Robot& robot) {
    return robot.system().getController<MobileController>()->mobile();
}

size_t friendsOf(Robot& robot) {
    return robot.system().getController<PlayerController>()->friendPlayerModelVec().size();
}

// Names the request that holds the spinner, such as "auth/getprofile". An empty string means that
// nothing holds it.
std::string spinnerOf(Robot& robot) {
    return robot.system().spinnerManager()->holders();
}

}

TEST(Login, FromTheMapBringsFriendsAndCoinsAndTheLogoutTakesThemAway) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.level = 9, .coins = 7});
    // The server's record is made to differ from the guest's level 9, so the checks can tell whose
    // values are shown after the login.
    robot.changeOnServer([](Json& record) {
        record["save"]["profile"]["level"] = 12;
        record["chests"]["1"] = DateUtil::unixTime() + 3600;
    });
    robot.openMap();
    robot.logIn("BtnFb");
    robot.closeDialogs();
    robot.look("online_map_after_login");
    EXPECT_EQ(spinnerOf(robot), "");
    EXPECT_EQ(robot.me().level(), 12);
    EXPECT_TRUE(Robot::find(*robot.stage, "AvatarFriendMapFrame")) << "friends stand on the map";
    EXPECT_NE(robot.me().firstName(), "");
    EXPECT_EQ(friendsOf(robot), 12u);
    const auto& chests = *robot.system().getModel<TreasureChestModel>();
    EXPECT_TRUE(chests.isChestOpen(1));
    EXPECT_GE(robot.me().coins(), MobileController::FIRST_LOGIN_COINS);
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], robot.me().coins());
    EXPECT_TRUE(robot.server().getOfflineSave().contains("heroes"));

    // Both are read from the recorded calls before the logout. The token is then searched for in
    // the log and the stored files, the session key in the log.
    const std::string token = robot.calls("auth").at(0)["access_token"],
                      session = robot.calls("mobile-sync/online").at(0)["session_key"];
    // value() demands that the file exists, so a missing file can't pass for one without the
    // token.
    EXPECT_EQ(robot.machine.storage.readText("login/account.json").value().find(token), std::string::npos);
    robot.stage->key({.back = true});
    robot.until("the start screen is back",
                [&] { return robot.isResting() && Robot::find(*robot.stage, "BtnSocialFb"); });
    robot.stage.wait(1);
    robot.press("BtnSocialFb");
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    EXPECT_EQ(robot.me().coins(), 7);
    EXPECT_EQ(robot.me().firstName(), "");
    EXPECT_EQ(friendsOf(robot), 0u);
    EXPECT_FALSE(chests.isChestOpen(1));
    EXPECT_FALSE(robot.logged.has(token) || robot.logged.has(session));
    // Writes what is still waiting, or the loop would read older files and miss a token on its way
    // to them.
    robot.machine.store.flush();
    for (const std::string& file : robot.machine.storage.listAll())
        EXPECT_EQ(robot.machine.storage.readText(file).value_or("").find(token), std::string::npos) << file;
}

TEST(Login, HoldsInAStartWithoutAConnectionAndMeetsTheServerLater) {
    TemporaryFolder folder;
    constexpr int WRONG_CLOCK = 3600;
    // This robot lives for one statement only and leaves a saved login with 100 coins. Its phone
    // is an hour ahead like the next one's, so the error of the clock is the same in both runs.
    Robot(folder.path, {.isLoggedIn = true, .level = 9, .coins = 100, .clockAhead = WRONG_CLOCK});
    Robot robot(folder.path, {.clockAhead = WRONG_CLOCK, .prepare = [](backstage::Backstage& backstage) {
                                  backstage.traffic().spoil("server", {Fault::GONE});
                              }});
    // The time is right to within 5 seconds, though the phone is 3600 ahead and the server can't
    // be reached at this start.
    EXPECT_NEAR(Timestamp::time(), backstage::serverTime(), 5);
    EXPECT_TRUE(robot.isLoggedIn());
    EXPECT_TRUE(mobileOf(robot).socialManager().isSocOffline());
    EXPECT_EQ(robot.me().coins(), 100);
    EXPECT_NE(robot.me().firstName(), "");
    robot.openMap();
    EXPECT_EQ(spinnerOf(robot), "");

    // The server's sum is changed while the player is offline and has earned nothing. After the
    // connection returns, 300 replaces the 100 kept here.
    robot.changeOnServer([](Json& record) { record["save"]["profile"]["coins"] = 300; });
    robot.mend();
    robot.until("the friends have come", [&] { return friendsOf(robot) > 0; });
    EXPECT_FALSE(mobileOf(robot).socialManager().isSocOffline());
    EXPECT_EQ(robot.me().coins(), 300);
}

TEST(Login, IsKeptUnlessTheNetworkOrTheServerRefusesIt) {
    TemporaryFolder folder;
    Robot(folder.path, {.isLoggedIn = true, .level = 9});
    // Six starts in the same folder, each with one broken call. Silence and failure leave the
    // login as it was, and only CANCELLED ends it.
    for (const char* call : {"facebook/me", "auth"})
        for (const auto fault : {Fault::SILENT, Fault::FAILING, Fault::CANCELLED}) {
            SCOPED_TRACE(std::string(call) + " " + std::to_string(fault));
            Robot robot(folder.path, {.prepare = [&](backstage::Backstage& backstage) {
                            backstage.traffic().spoil(call, {fault});
                        }});
            robot.until("somebody plays", [&] { return mobileOf(robot).isPlayerThere(); });
            EXPECT_EQ(robot.isLoggedIn(), fault != Fault::CANCELLED);
            // The fault goes first, or it would hit the new login too. That login is needed for
            // the next pass, which starts from what this one leaves in the folder.
            robot.mend();
            if (!robot.isLoggedIn()) {
                robot.closeDialogs();
                robot.logIn();
            }
            EXPECT_EQ(robot.me().level(), 9);
            EXPECT_FALSE(robot.logged.has(robot.machine.phone.facts.deviceId));
        }
}

// After weeks, with a new password there, or on a new computer, which can't read the old one's login. The
// player finds level 1, and reads why, once. On a slow storage that is known before the first screen.
TEST(Login, ThatHoldsNoMoreIsToldOnce) {
    // Each case says whether the stored login can be read and how slow the storage is. A readable
    // login is refused by the network instead, and an unreadable one is cut down to a lone brace.
    const struct {
        bool isReadable;
        double storageSeconds;
    } CASES[] = {{true, 0}, {true, 1}, {false, 0}};
    for (const auto& [isReadable, storageSeconds] : CASES) {
        SCOPED_TRACE(testing::Message() << isReadable << " " << storageSeconds);
        TemporaryFolder folder;
        Robot(folder.path, {.isLoggedIn = true, .level = 9});
        // Set after the first robot has saved its login, so only the starts that are tested are
        // slowed down.
        Robot::setStorageSeconds([seconds = storageSeconds] { return seconds; });
        {
            Robot robot(folder.path, {.prepare = [readable = isReadable](backstage::Backstage& backstage) {
                            if (readable)
                                backstage.traffic().spoil("facebook/me", {Fault::CANCELLED});
                            else
                                Machine::current().storage.write("login/account.json", "{");
                        }});
            robot.await<ConnectionError>("the player is told");
            robot.look("online_login_ended");
            robot.press("BtnOk");
            for (const bool isThere : {false, true}) {
                robot.setNetwork(isThere);
                robot.stage.wait(5);
                EXPECT_FALSE(robot.sees<ConnectionError>());
            }
            robot.press("BtnPlay");
            robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
            robot.stage.wait(1);
            EXPECT_FALSE(robot.sees<ConnectionError>());
        }
        // A new run in the same folder. The block above ends the earlier robot first, so that two
        // never work on the folder at once.
        Robot robot(folder.path, RobotSetup{});
        robot.stage.wait(5);
        EXPECT_FALSE(robot.sees<ConnectionError>());
    }
}

TEST(Login, ThatTheServerRefusesAfterAStartWithoutAConnectionEndsWithTheLevel) {
    TemporaryFolder folder;
    Robot(folder.path, {.isLoggedIn = true, .level = 9});
    Robot robot(folder.path, {.prepare = [](backstage::Backstage& backstage) {
                    backstage.traffic().spoil("server", {Fault::GONE});
                }});
    ASSERT_TRUE(robot.isLoggedIn());
    robot.system().getController<GameController>()->startGame(9);
    robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
    robot.mend();
    // Comes after mend, which would take this fault away as well. The start went without the
    // server, so the refusal arrives only now, in the middle of the level.
    robot.spoil("auth", {Fault::CANCELLED});
    robot.until("the server has refused", [&] { return !robot.calls("auth").empty(); });
    robot.stage.wait(1);
    EXPECT_TRUE(robot.isLoggedIn());

    robot.system().getController<GameController>()->keepWin();
    robot.system().getController<GameController>()->gameWin(5000, 2);
    robot.until("the player is told", [&] { return robot.sees<ConnectionError>(); });
    EXPECT_FALSE(robot.isLoggedIn());
    robot.mend();
    robot.closeDialogs();
    robot.logIn();
    // The win of level 9 came after the refusal but before the player lost the login, and the new
    // login still brings it to the server as level 10.
    EXPECT_EQ(robot.me().level(), 10);
    EXPECT_EQ(robot.onServer()["save"]["profile"]["level"], 10);
}

// The player did not ask for this change, so nothing of theirs stays open for the guest.
TEST(Login, ThatIsRefusedLateLeavesNothingToTheGuest) {
    TemporaryFolder folder;
    Robot(folder.path, {.isLoggedIn = true, .level = 9});
    // Both passes share the folder, and the login at the end of the first gives the second its
    // player.
    for (const bool isPlayPressed : {false, true}) {
        SCOPED_TRACE(isPlayPressed);
        Robot robot(folder.path, {.prepare = [](backstage::Backstage& backstage) {
                        backstage.traffic().spoil("server", {Fault::GONE});
                    }});
        robot.openMap();
        robot.press("Point_9");
        robot.until("the level is offered", [&] { return robot.sees<EnterLevel>(); });
        robot.dialogs().enqueueAsLast(EnterLevel{8});
        robot.mend();
        robot.spoil("auth", {Fault::CANCELLED});
        if (isPlayPressed) { // the refusal comes before the level's first picture
            robot.press("BtnNext");
            // The refusal is sent by hand, because waiting for the real one might miss the moment
            // between the button and the level.
            robot.server().dispatch(GameServerManager::SESSION_REFUSED, std::string("no such player"));
            robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
            EXPECT_TRUE(robot.isLoggedIn()) << "a level ends first";
            robot.system().getController<GameController>()->exitGame();
        }
        robot.until("the player is told", [&] { return robot.sees<ConnectionError>(); });
        EXPECT_FALSE(robot.isLoggedIn());
        EXPECT_TRUE(robot.screens().shows<Start>());
        EXPECT_FALSE(robot.dialogs().checkShowing<EnterLevel>());
        robot.mend();
        robot.closeDialogs();
        robot.logIn();
    }
}

TEST(Login, OfAPlayerWhomOnlyASilentServerKnowsWaitsForTheNextRun) {
    TemporaryFolder folder;
    Robot(folder.path, {.isLoggedIn = true, .level = 9});
    {
        Robot robot(folder.path, {.prepare = [](backstage::Backstage& backstage) {
                        // Without the offline save the phone has the login but not the player's
                        // progress, and with auth failing the server can't tell it either. So a
                        // guest plays at level 1.
                        Machine::current().storage.remove("offline");
                        backstage.traffic().spoil("auth", {Fault::FAILING});
                    }});
        robot.until("a guest plays", [&] { return mobileOf(robot).isPlayerThere(); });
        EXPECT_FALSE(robot.isLoggedIn());
        EXPECT_EQ(robot.me().level(), 1);
    }
    // The stored login has outlasted the failure: this start has no fault and finds level 9
    // without a new login.
    Robot robot(folder.path, RobotSetup{});
    robot.until("the player is back", [&] { return robot.isLoggedIn(); });
    EXPECT_EQ(robot.me().level(), 9);
}

TEST(Login, KeepsPlayOffUntilThePlayerIsThere) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true, .level = 9});
    robot.changeOnServer([](Json& record) { record["save"]["profile"]["level"] = 12; });
    robot.spoil("auth", {.kind = Fault::SLOW, .seconds = 4});
    mobileOf(robot).socialManager().restore(); // as at the start of a run
    robot.stage.wait(1);
    robot.stage.tap(*Robot::find(*robot.stage, "BtnPlay"));
    robot.stage.wait(1);
    // Two of the answer's 4 seconds have passed, so this is still the waiting time, in which the
    // tap on BtnPlay must lead nowhere.
    EXPECT_FALSE(mobileOf(robot).isPlayerThere());
    EXPECT_TRUE(robot.screens().shows<Start>());
    robot.until("the player is there", [&] { return mobileOf(robot).isPlayerThere(); });
    EXPECT_EQ(robot.me().level(), 12);
    robot.until("the spinner has gone", [&] { return !robot.system().spinnerManager()->isShowing(); }, 2);
    robot.openMap();
}

TEST(Friends, ThatANetworkDidNotTellAreAskedForAgain) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.level = 9, .prepare = [](backstage::Backstage& backstage) {
                                  // Nothing in the test takes this fault away. It is set for 3
                                  // calls, and the friends come once the program has asked again
                                  // often enough.
                                  backstage.traffic().spoil("facebook/me/friends", {Fault::FAILING, 3});
                              }});
    robot.logIn();
    EXPECT_EQ(friendsOf(robot), 0u);
    robot.until("the friends have come", [&] { return friendsOf(robot) == 12; });
    EXPECT_EQ(robot.system().getController<PlayerController>()->getUserByID("gretel")->level(), 4);

    // Another network out of reach puts nobody offline whom the game server answers.
    mobileOf(robot).socialLogIn("vk");
    robot.until("it has logged in", [&] { return robot.server().socialNetworkCodeAuthorized() == "vk"; });
    robot.stage.wait(1);
    robot.spoil("vk/", {Fault::GONE});
    robot.system().getController<PlayerController>()->updateFriendsInRuntime([] {});
    robot.stage.wait(1);
    EXPECT_FALSE(mobileOf(robot).socialManager().isSocOffline());
}

TEST(Login, ThatGoesWrongOnTheStartScreenIsToldAndCanBeTriedAgain) {
    TemporaryFolder folder;
    Robot robot(folder.path, RobotSetup{});
    // Each case breaks the login at another step or in another way: it is cancelled or gets no
    // answer, the network's reply can't be used, or the game server fails.
    const std::pair<const char*, Fault::Kind> cases[] = {{"facebook/login", Fault::CANCELLED},
                                                         {"facebook/login", Fault::SILENT},
                                                         {"facebook/me", Fault::NONSENSE},
                                                         {"auth", Fault::FAILING}};
    for (const auto& [call, fault] : cases) {
        SCOPED_TRACE(call);
        robot.spoil(call, {fault, 1});
        robot.press("BtnSocialFb");
        robot.stage.wait(1);
        if (robot.sees<FbConnect>())
            robot.press("ButtonEnerSocial");
        robot.until("the player is told", [&] { return robot.sees<ConnectionError>(); });
        robot.look("online_login_failed");
        robot.closeDialogs();
        EXPECT_FALSE(mobileOf(robot).isInSocialNetwork());
        EXPECT_EQ(spinnerOf(robot), "");
    }

    robot.spoil("/vk/login", {Fault::SILENT, 1});
    const SocialManager& social = mobileOf(robot).socialManager();
    mobileOf(robot).socialLogIn("vk");
    robot.stage.wait(1);
    ASSERT_TRUE(social.isPageShown());
    // The network stays silent, so the Back key has to end the login.
    robot.stage->key({.back = true});
    EXPECT_FALSE(social.isPageShown() || social.isSocOfflineAndNoInitializing()) << "the login has ended";
    robot.closeDialogs();
    EXPECT_EQ(spinnerOf(robot), "");
    robot.logIn();
}

TEST(Connection, ThatBreaksInALevelCostsNoWin) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true});
    robot.press("BtnPlay");
    robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
    // Part of the level is played with the connection and the rest without, so the break falls
    // inside the level and the win is at first known only here.
    robot.play(1);
    robot.spoil("server", {Fault::GONE});
    robot.play();
    robot.until("the level is won", [&] { return robot.sees<Victory>(); });
    EXPECT_EQ(robot.me().level(), 2);
    EXPECT_EQ(robot.onServer()["save"]["profile"]["level"], 1);

    robot.mend();
    robot.until("the server knows", [&] { return robot.onServer()["save"]["profile"]["level"] == 2; }, 10);
    EXPECT_EQ(robot.onServer()["save"]["user_levels"].size(), 1u);
    EXPECT_EQ(robot.onServer()["save"]["profile"]["life"], 5);
}

TEST(Connection, ThatIsSlowShowsASpinnerOnTheMapUntilTheAnswer) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true, .level = 9});
    robot.openMap();
    robot.spoil("auth/getprofile", {.kind = Fault::SLOW, .seconds = 4});
    robot.system().getController<PlayerController>()->getUserProfile();
    // The answer takes 4 seconds: after 2 the request holds the spinner, and after 5 it has let
    // go.
    robot.stage.wait(2);
    EXPECT_EQ(spinnerOf(robot), "auth/getprofile");
    robot.stage.wait(3);
    EXPECT_EQ(spinnerOf(robot), "");
}

TEST(Connection, ThatIsSlowKeepsItsSpinnerAMomentLongerForTheLoginAndTheWheel) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true, .level = 12});
    // The order is the point: the spinner has to appear, the answer has to come, the spinner must
    // still be there, and 1.1 seconds later it must be gone. The text given is the request that
    // should hold it.
    auto expectKeptSpinner = [&](const std::string& method) {
        robot.until("the wait is long", [&] { return spinnerOf(robot) == method; });
        robot.until("the server has answered", [&] { return !robot.server().queue().isBusy(); });
        EXPECT_EQ(spinnerOf(robot), method);
        robot.stage.wait(1.1);
        EXPECT_EQ(spinnerOf(robot), "");
    };
    robot.spoil("auth", {.kind = Fault::SLOW, .seconds = 2.5});
    robot.system().getController<PlayerController>()->updateFriendsInRuntime([] {});
    expectKeptSpinner("auth");

    robot.openMap();
    robot.press("BtnWheel");
    robot.spoil("wheel-fortune/rollwheel", {.kind = Fault::SLOW, .seconds = 2.5});
    robot.until("the wheel is there", [&] { return robot.sees<WheelOfFortune>(); });
    // The wheel can offer a turn for a video or for money. Either way the same slow request
    // follows, but the way through money has one more button.
    if (Robot::find(*robot.stage, "BtnSpinVideo")) {
        robot.press("BtnSpinVideo");
    } else {
        robot.press("BtnSpinMoney");
        robot.stage.wait(0.7);
        robot.press("BtnRehearsalBuy");
    }
    expectKeptSpinner("wheel-fortune/rollwheel");
}

TEST(Postings, EachHaveAPictureOnTheServer) {
    const std::filesystem::path served = "build/content/server/online";
    const Json configuration = Json::parse(std::ifstream(served / "postings.json"));
    for (const Json& posting : configuration.at("postings")) {
        // A name with the placeholder image_id can only be looked up once it is filled, and
        // picture 1 stands for the others.
        const std::string image =
            StringUtil::substituteCustom(posting.at("image").get<std::string>(), {{"image_id", "1"}});
        EXPECT_TRUE(std::filesystem::exists(served / image)) << image;
    }
}

TEST(Postings, ReachEveryNetworkAndAFailureIsNoSuccess) {
    TemporaryFolder folder;
    Robot robot(folder.path, RobotSetup{});
    auto post = [&](const char* key, const Json& values) {
        // A Json without a value is null, and that is how the wait below knows that no answer has
        // come. An answer that was null itself would go unnoticed.
        Json result;
        robot.system().getController<SocialPostings>()->doCustomPosting(
            key, values, [&](const Json& told) { result = told; });
        robot.until("the network has answered", [&] { return !result.is_null(); });
        return result;
    };
    const std::pair<std::string, const char*> networks[] = {
        {"fb", "facebook/feed"}, {"vk", "/vk/"}, {"ok", "ok/share.addLink"}, {"mm", "/mm/"}};
    for (const auto& [network, call] : networks) {
        SCOPED_TRACE(network);
        mobileOf(robot).socialLogIn(network);
        robot.until("it has logged in",
                    [&] { return robot.server().socialNetworkCodeAuthorized() == network; });
        robot.stage.wait(1);
        EXPECT_TRUE(post("level_complete", {{"id", 7}, {"stars", "two"}}).contains("postingID"));
        EXPECT_EQ(post("ask_moves", {{"recipient", "gretel"}})["sent"], Json::array({"gretel"}));
        robot.spoil(call, {Fault::CANCELLED});
        EXPECT_TRUE(post("ask_life", Json::object()).contains("error"));
        robot.mend();
        EXPECT_EQ(spinnerOf(robot), "");
    }
}

TEST(Guest, WhatIsBoughtLastsAsLongAsItShouldWhateverThePhonesClockSays) {
    constexpr int DAY = 86400, LASTS = 1800;
    // Three days ahead and 40 days behind. If the phone's clock set the end and the server's time
    // measured it, the lives would last three days too long or be over at once.
    for (const int wrongBy : {3 * DAY, -40 * DAY}) {
        TemporaryFolder folder;
        Robot robot(folder.path, {.coins = 100, .clockAhead = wrongBy});
        robot.server().change([](SaveEditor& save) { save.addEndlessLives(LASTS); });
        robot.stage.wait(20);
        EXPECT_FALSE(robot.server().getOfflineSave().contains("entries"));
        const int64_t end = robot.server().getOfflineSave()["profile"]["infinite_life_expires"];
        // After 20 of the 1800 seconds, 1780 should be left, with 10 either way.
        EXPECT_NEAR(Timestamp::secondsUntil(end), LASTS - 20, 10) << wrongBy;
    }
}

// A letter to the server holds no more of them than a server remembers.
TEST(Login, AYearOfDeedsWithoutANetworkCountsOnce) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true, .level = 9, .coins = 100});
    robot.setNetwork(false);
    // Each present has its own name and is worth one coin, so a deed that is lost or counted twice
    // shows in the sum: 100 + 1200 = 1300.
    for (int present = 0; present < 1200; ++present)
        robot.server().give("present " + std::to_string(present), [](SaveEditor& save) { save.addCoins(1); });
    // With this fault set for 3 calls the program has to send again, which is where a deed could
    // be counted twice.
    robot.spoil("mobile-sync/online", {Fault::LOST, 3});
    robot.setNetwork(true);
    robot.stage.wait(90);
    EXPECT_FALSE(robot.server().getOfflineSave().contains("entries"));
    EXPECT_EQ(robot.me().coins(), 1300);
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], 1300);
    EXPECT_GE(robot.calls("mobile-sync/online").size(), 3u);
}
