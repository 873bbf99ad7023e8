// What a win brings, whatever happens to the phone, the connection or the player in between.
#include "features/event/EventLocationController.h"
#include "game/boosters/BoostersController.h"
#include "heroes/SkillsController.h"
#include "plays/map/Traveller.h"
#include "services/MobileController.h"
#include "statistics/TrackedEvents.h"

namespace {

// Plays levels to their win and checks what follows: the dialogs on the map, the level, lives,
// boosters and charges, and the save on the server. A win has two steps here: keepWin() puts it
// into the save while the level goes on, and gameWin() ends the level. Tests place a killed game,
// a lost network, a login or a late answer between or after these steps. A block that ends
// destroys the Winner and thereby the game, while the folder stays for the next one. readDialogs()
// then turns the celebration into a text that can be compared.
struct Winner : Traveller {
    using Traveller::Traveller;

    GameController& game() { return *system().getController<GameController>(); }
    SkillsController& skills() { return *system().getController<SkillsController>(); }
    HeroesController& heroes() { return *system().getController<HeroesController>(); }
    int bows() { return system().getController<BoostersController>()->getBoosterByID("1").amount(); }

    // Goes past the map straight to the controller, and returns only when the field rests and a
    // move is possible, so that what follows meets a running level.
    void begin(int id) {
        game().startGame(id);
        until("the level begins", [this] { return level() && isResting() && canMove(); });
    }
    // The names of the dialogs that come by themselves, each closed when it was seen. The last is left open:
    // the entry of the next level.
    std::string readDialogs() {
        // Each name ends with a blank, so the texts join to "victory hero ". A dialog that is not
        // listed here is closed too, but leaves nothing in the result.
        const std::pair<TypeKey, const char*> names[] = {{TypeKey::of<Victory>(), "victory "},
                                                         {TypeKey::of<HeroLevelUp>(), "hero "},
                                                         {TypeKey::of<BoosterDiscovered>(), "booster "},
                                                         {TypeKey::of<OvertakeFriend>(), "friend "},
                                                         {TypeKey::of<FinishLocation>(), "land "}};
        std::string read;
        // The second before each look gives the next dialog time to come; reading ends at the
        // first look that finds none.
        for (stage.wait(1); dialogs().currentDialog(); stage.wait(1)) {
            until("the dialog rests", [this] { return isResting(); });
            // Asked for again, since the dialog of the loop's condition may have gone while
            // until() waited; hence also the checks for null below.
            Dialog* dialog = dialogs().currentDialog();
            if (isLevelOffered())
                break;
            for (const auto& [type, name] : names)
                if (dialog && dialog->request().type() == type)
                    read += name;
            if (dialog)
                dialog->hide();
        }
        return read;
    }
    bool isLevelOffered() { return sees<EnterLevel>() || sees<EnterBossLevel>(); }
    // The guest who has played before, once the map appears anew.
    void logOutAndReturn() {
        // Home comes in between, so that the Lobby is built for the guest and not kept from the
        // player. The map is only asked for here; callers have to wait for it.
        system().getController<MobileController>()->mobile().socialLogOut();
        until("a guest plays", [this] { return !isLoggedIn(); });
        screens().show(Home{});
        arrive<Home>("the home is there");
        screens().show(Lobby{});
    }
    std::string goToMap() {
        until("everything rests", [this] { return isResting(); });
        press("BtnPlay");
        arrive<Lobby>("the map is there");
        return readDialogs();
    }
};

}

TEST(Wins, AreCelebratedAfterTheGameWasKilledWhileTheLastGemsFell) {
    // Level 2 opens a booster and level 15 ends a land, so both kinds of celebration are met, once
    // with an account and once as a guest.
    for (const auto& [isLoggedIn, level, celebration] :
         {std::tuple{true, 2, "victory hero booster "}, {false, 15, "victory land "}}) {
        SCOPED_TRACE(level);
        TemporaryFolder phone;
        int bows = 0;
        {
            Winner robot(phone, {.isLoggedIn = isLoggedIn, .level = level});
            bows = robot.bows();
            robot.begin(level);
            // The win is kept but gameWin() is not reached: the block ends here, and the game with
            // it.
            robot.game().keepWin();
        }
        // The first new game celebrates, the second must be silent, since what has been read is
        // not told again.
        for (const char* expected : {celebration, ""}) {
            Winner robot(phone, {.isLoggedIn = isLoggedIn});
            EXPECT_EQ(robot.goToMap(), expected);
            EXPECT_EQ(robot.me().level(), level + 1);
            // The comparison adds 1 for level 2 and 0 for level 15. It holds in both runs, so the
            // bow is not given again.
            EXPECT_EQ(robot.bows(), bows + (level == 2));
            // Only the first text has a first character; the empty one ends the string at once and
            // skips the wait.
            if (*expected) // and then the game is killed once more
                robot.until("the next level is offered", [&] { return robot.isLevelOffered(); });
        }
    }
}

// The server tells of the new level before the level has ended.
TEST(Wins, AreCelebratedWhenAnotherAnswerTellsOfThemFirst) {
    TemporaryFolder phone;
    Winner robot(phone, {.isLoggedIn = true, .level = 2});
    robot.begin(2);
    robot.setNetwork(false);
    robot.game().keepWin();
    // A change on the server while the phone is offline, so that the connection brings back a
    // newer save along with the win. The level goes to 3 while level 2 is still open.
    robot.server().change([](SaveEditor& save) { save.addCoins(1); });
    robot.setNetwork(true);
    robot.stage.wait(15);
    ASSERT_EQ(robot.me().level(), 3);
    // The player's level does not rise any more at this moment, so the celebration cannot depend
    // on seeing it rise here.
    robot.game().gameWin(1'000'000, 3);
    robot.arrive<Lobby>("the map is there");
    EXPECT_EQ(robot.readDialogs(), "victory hero booster ");
}

TEST(Wins, ShowTheMapAtOnceAndTheWayOfTheLevelThatWasWon) {
    TemporaryFolder phone;
    Winner robot(phone, {.isLoggedIn = true, .level = 19});
    // Each answer to the end of a level takes 9 s, and the map must be there within 4, so the game
    // cannot have waited for the server.
    robot.spoil("level/end", {Fault::SLOW, Fault::ALWAYS, 9});
    // The second level belongs to a separate row of numbers: its way leads to 10002, not to 20,
    // and no friend is overtaken.
    for (const auto& [level, next, news] :
         {std::tuple{19, 20, "victory friend "}, {10001, 10002, "victory "}}) {
        SCOPED_TRACE(level);
        robot.begin(level);
        robot.game().gameWin(1'000'000, 3);
        robot.until("the map is there", [&] { return robot.screens().shows<Lobby>(); }, 4);
        EXPECT_EQ(robot.readDialogs(), news);
        robot.until("the next level is offered", [&] { return robot.isLevelOffered(); });
        EXPECT_EQ(robot.dialogs().currentDialog()->request().arguments<EnterLevel>().level, next);
        // Standing at the right point is not enough; the map must also have moved so that the
        // point can be seen.
        EXPECT_TRUE(robot.standsAt(next) && robot.isInWindow(Traveller::pointName(next)));
        EXPECT_EQ(robot.starsOf(level), 3);
        robot.look("win_" + std::to_string(level));
        robot.closeDialogs();
    }
}

// The save has the win, the life and the next level before the level ends.
TEST(Wins, AreToldTheStatisticsWithTheLevelAndTheLivesOfTheirPlayer) {
    TemporaryFolder phone;
    Winner robot(phone, {.isLoggedIn = true, .level = 19});
    const auto tracked = TrackedEvents::begin();
    // Read once before the wins, since none of the three may change the number that is told.
    const int lives = robot.me().lifeCount();
    // The first win of 19 is told with the level 19 the player had, though the save says 20
    // already. Playing 19 again, or 10001, is told with 20.
    for (const auto& [level, userLevel] : {std::pair(19, 19), {19, 20}, {10001, 20}}) {
        SCOPED_TRACE(level);
        robot.begin(level);
        robot.game().keepWin();
        robot.game().gameWin(1'000'000, 3);
        const Json& told = tracked->events["EVENT_MISSION_COMPLETED"].back();
        EXPECT_EQ(told["userLevel"], userLevel);
        EXPECT_EQ(told["livesBalance"], lives);
        robot.arrive<Lobby>("the map is there");
        robot.readDialogs();
        robot.closeDialogs();
    }
}

// What was matched, fired or bought before the answer came is not taken back by it.
TEST(Wins, ALateAnswerToTheStartTellsTheChargesAtTheStart) {
    constexpr auto SKILL = HeroTypes::DESTROY_SKILL;
    TemporaryFolder phone;
    Winner robot(phone, {.isLoggedIn = true, .level = 20});
    // Only the server knows of these 200; the game still believes in 0 until the answer to the
    // start arrives.
    robot.changeOnServer([](Json& record) { record["save"]["color_skills"]["5"] = 200; });
    robot.heroes().setActivatedHero("cat");
    robot.spoil("level/start", {Fault::SLOW, 1, 5});
    robot.begin(19);
    // The -1 keeps a count that is missing apart from a count of 0.
    const int known = robot.skills().currentHeroActiveSkillsCount(SKILL).value_or(-1);
    EXPECT_EQ(known, 0) << "as it was told last";
    robot.skills().setCurrentHeroActiveSkillsCount(SKILL, 30);
    robot.stage.wait(6);
    // 200 from the answer and the 30 charged while it was on its way. Taking the answer as it
    // stands would give 200, ignoring it 30.
    EXPECT_EQ(robot.skills().currentHeroActiveSkillsCount(SKILL), 230);
    robot.game().exitGame();
    robot.arrive<Lobby>("the map is there");
    EXPECT_EQ(robot.onServer()["save"]["color_skills"]["5"], 230);
}

// It would count as the start of whatever is played by then.
TEST(Wins, ALateAnswerToARestartCountsNothingOnceTheLevelIsLeft) {
    TemporaryFolder phone;
    Winner robot(phone, {.isLoggedIn = true, .level = 20});
    robot.begin(19);
    // Spoiled after the level has begun, so the slow answer is that of the restart; the listener
    // below also comes too late to count the first start.
    robot.spoil("level/start", {Fault::SLOW, 1, 8});
    int starts = 0;
    const Listener listener = robot.game().on(GameController::TRACK_START_GAME, [&] { ++starts; });
    robot.game().restartGame();
    robot.stage.wait(1);
    robot.game().exitGame();
    robot.arrive<Lobby>("the map is there");
    // Together with the second before the exit this is longer than the delay of 8 s, so the answer
    // has come when the starts are counted.
    robot.stage.wait(12);
    EXPECT_EQ(starts, 0);
}

// The level ends before the server has answered, and tells it the charge of before.
TEST(Wins, AChargeThatWasPaidForIsThereInTheNextLevel) {
    TemporaryFolder phone;
    Winner robot(phone, {.isLoggedIn = true, .level = 20, .coins = 100});
    robot.heroes().setActivatedHero("cat");
    robot.begin(19);
    robot.spoil("shop/buy", {Fault::SLOW, 1, 5});
    robot.skills().activateSkillInCredit(HeroTypes::DESTROY_SKILL);
    // Leaves while the answer to the purchase is still 5 s away, so the end of the level and the
    // purchase both write the charge.
    robot.game().exitGame();
    robot.stage.wait(10);
    EXPECT_EQ(robot.onServer()["save"]["color_skills"]["5"], 270);
    // 100 coins less a price of 29, taken once.
    EXPECT_EQ(robot.me().coins(), 71);
    robot.begin(19);
    EXPECT_EQ(robot.skills().currentHeroActiveSkillsCount(HeroTypes::DESTROY_SKILL), 270);
}

TEST(Wins, AndWhatWasChosenStayWithTheirPlayer) {
    TemporaryFolder phone;
    Winner robot(phone, {.level = 4});
    // The account is behind the guest: its level is 3, with two levels won, while the guest is
    // about to win level 4.
    robot.changeOnServer([&](Json& record) {
        record["save"]["profile"]["level"] = 3;
        record["save"]["user_levels"] = {{{"level", 1}, {"score", 5000}, {"stars", 1}},
                                         {{"level", 2}, {"score", 5000}, {"stars", 1}}};
    });
    robot.begin(4);
    robot.game().gameWin(1'000'000, 3);
    robot.await<Victory>("the victory is told");
    robot.logIn("ButtonEnerSocial");
    EXPECT_FALSE(robot.readDialogs().find("booster") != std::string::npos) << "which that account lacks";
    robot.stage.wait(3);
    EXPECT_EQ(robot.me().level(), 3);
    // The guest's win of level 4 must leave no trace in the account, neither as a won level nor as
    // one to unlock, and the last level played goes back to the account's 3.
    EXPECT_FALSE(robot.levels().isLevelCompleted(4));
    EXPECT_EQ(robot.levels().unlockLevel, 0);
    EXPECT_EQ(robot.game().lastLevelPlayed(), 3);
    robot.closeDialogs();

    // The account's own wins lead on.
    robot.begin(3);
    robot.game().gameWin(1'000'000, 3);
    robot.arrive<Lobby>("the map is there");
    EXPECT_EQ(robot.readDialogs(), "victory booster ");
    robot.until("the way leads on", [&] { return robot.standsAt(4); });
    robot.closeDialogs();

    // The guest has seen theirs.
    robot.logOutAndReturn();
    robot.arrive<Lobby>("the map is back");
    // The guest's own save has kept the win of level 4, and its news was read before the login.
    EXPECT_EQ(robot.me().level(), 5);
    EXPECT_EQ(robot.readDialogs(), "");
}

TEST(Wins, ThatAreNotReadYetWaitForWhoeverHasWon) {
    for (const bool isLetIn : {true, false}) {
        SCOPED_TRACE(isLetIn);
        TemporaryFolder phone;
        Winner robot(phone, {.level = 4});
        robot.changeOnServer([&](Json& record) { record["save"]["profile"]["level"] = 3; });
        // The offer to log in comes with the map, before "YOU WIN!".
        Listener offer = robot.screens().on(DialogConstants::SHOW_START, [&](Dialog*) {
            if (robot.screens().shows<Lobby>() && !robot.isLoggedIn())
                robot.dialogs().show(FbConnect{});
        });
        robot.begin(4);
        robot.game().gameWin(1'000'000, 3);
        robot.await<FbConnect>("the login is offered");
        robot.stage.wait(1);
        // The victory has to be waiting still when the login is pressed; otherwise the rest would
        // test nothing.
        ASSERT_TRUE(robot.dialogs().checkInQueue<Victory>());
        if (!isLetIn)
            robot.spoil("auth", {Fault::FAILING});
        robot.press("ButtonEnerSocial");
        if (isLetIn) {
            robot.until("the player is logged in", [&] { return robot.isLoggedIn(); });
            // Whoever has logged in did not win, so nothing may be told to them; the news has to
            // wait until the guest is back.
            EXPECT_EQ(robot.readDialogs().find("victory"), std::string::npos);
            robot.closeDialogs();
            robot.logOutAndReturn();
        } else {
            robot.await<ConnectionError>("the failure is told");
            robot.press("BtnOk");
        }
        // Both ways end here: after logging out again, and after a login that failed and left the
        // guest in place.
        robot.until("the guest reads of their win", [&] { return robot.dialogs().checkShowing<Victory>(); });
    }
}

// The game was killed while the last gems fell, and a guest has played since.
TEST(Wins, AreToldOnTheFirstMapToWhichTheirPlayerComes) {
    for (const std::string when : {"on the map", "beside the guest's own win", "on the way to the start"}) {
        SCOPED_TRACE(when);
        TemporaryFolder phone;
        {
            Winner robot(phone, {.isLoggedIn = true, .level = 2});
            robot.begin(2);
            // The player's win of level 2 is kept without being read, and the folder carries it
            // into the game in which a guest plays.
            robot.game().keepWin();
        }
        Winner robot(phone, {});
        robot.press("BtnSocialFb");
        robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
        robot.server().change([](SaveEditor& save) { save.profile()["level"] = 5; });
        robot.openMap();
        if (when == "on the map") {
            robot.logIn("BtnFb");
        } else if (when == "beside the guest's own win") {
            robot.press("Point_5");
            robot.win();
            robot.logIn("ButtonEnerSocial");
            robot.await<Victory>();
            // Level 2 is the player's own win. The guest has just won 5, and that victory must not
            // be shown in its stead.
            EXPECT_EQ(robot.dialogs().currentDialog()->request().arguments<Victory>().level, 2);
        } else {
            // Going back at once lets the login end on the start screen. Nothing may be read
            // there, and nothing lost: the celebration follows on the first map.
            robot.press("BtnFb");
            robot.pressBack();
            robot.arrive<Start>("the start screen is there");
            robot.until("the player is logged in", [&] { return robot.isLoggedIn(); });
            EXPECT_EQ(robot.readDialogs(), "");
            robot.press("BtnPlay");
            robot.arrive<Lobby>("the map is there");
        }
        EXPECT_EQ(robot.readDialogs(), "victory hero booster ");
    }
}

// A guest connects in the coin shop while a level is played.
TEST(Wins, OfALevelThatSomebodyElseBeganCountWhereItIsOpen) {
    // With 3 the account has not yet opened level 5, so the win brings neither a victory nor a
    // level. With 5 it counts, and the level becomes 6.
    for (const int level : {3, 5}) {
        SCOPED_TRACE(level);
        TemporaryFolder phone;
        Winner robot(phone, {.level = 5});
        robot.changeOnServer([&](Json& record) {
            record["save"]["profile"]["level"] = level;
            record["save"]["profile"]["life"] = 3;
            record["save"]["user_levels"] = {{{"level", 1}, {"score", 5000}, {"stars", 1}}};
        });
        robot.begin(5);
        robot.system().getController<MobileController>()->mobile().socialLogIn("fb");
        robot.until("the player is logged in", [&] { return robot.isLoggedIn(); });
        robot.stage.wait(1);
        // The guest paid for the start of this level, so the account's 3 lives are the same after
        // the login as before, and also after the win.
        EXPECT_EQ(robot.me().lifeCount(), 3);
        robot.game().keepWin();
        robot.game().gameWin(1'000'000, 3);
        robot.arrive<Lobby>("the map is there");
        EXPECT_EQ(robot.readDialogs(), level == 5 ? "victory " : "");
        EXPECT_EQ(robot.me().level(), level == 5 ? 6 : 3);
        EXPECT_EQ(robot.me().lifeCount(), 3) << "no life comes back that the player has not paid";
        EXPECT_EQ(robot.onServer()["save"]["profile"]["life"], 3);
    }
}

TEST(Wins, ANewAccountGetsTheBoostersThatTheGuestHasOpened) {
    TemporaryFolder phone;
    Winner robot(phone, {.level = 2});
    robot.begin(2);
    robot.game().gameWin(1'000'000, 3);
    robot.arrive<Lobby>("the map is there");
    robot.readDialogs();
    const int bows = robot.bows();
    // Without a bow to carry over, the comparison at the end would hold for an account that got
    // nothing.
    ASSERT_GT(bows, 0);
    // Empties the levels and boosters on the server, so that the account looks new and everything
    // found in it later comes from the guest.
    robot.changeOnServer([](Json& record) {
        record["save"]["user_levels"] = Json::array();
        record["save"]["profile"]["level"] = 1;
        record["save"]["user_boosters"] = Json::array();
    });
    robot.stage.wait(10); // the server hears of the guest
    robot.closeDialogs();
    robot.logIn("BtnFb");
    robot.stage.wait(10);
    EXPECT_EQ(robot.me().level(), 3);
    EXPECT_EQ(robot.bows(), bows);
    EXPECT_EQ(robot.onServer()["save"]["user_boosters"][0]["amount"], bows);
}

namespace {

// Levels of the event are counted from here: number 5 is level 1'000'010'005.
constexpr int BEFORE_FIRST = 1'000'010'000;

struct EventWinner : Winner {
    explicit EventWinner(const ::TemporaryFolder& phone)
        : Winner(phone, {.isLoggedIn = true, .level = 4, .programme = {.event = true}}) {}

    EventLocationController& event() { return *system().getController<EventLocationController>(); }

    void goToEvent() {
        // The number of the final level is above 0 once the event's levels are known; before that
        // its map would have nothing to show.
        until("the event's levels are there", [this] { return event().finalLevel() > 0; });
        until("everything rests", [this] { return isResting(); });
        screens().show(EventLocation{});
        arrive<EventLocation>("the event's map is there");
    }
    // Unlike the other wins this one leads back to the event's map, not to the Lobby. The last
    // second lets the dialogs start.
    void winEventLevel(int number) {
        begin(BEFORE_FIRST + number);
        game().gameWin(1'000'000, 3);
        arrive<EventLocation>("the event's map is there");
        stage.wait(1);
    }
};

}

// Also a reward whose answer was lost is there, and leads on.
TEST(Wins, OfAnEventReachTheServerByAnyWay) {
    for (const auto fault : {Fault::GONE, Fault::LOST}) {
        SCOPED_TRACE(fault);
        TemporaryFolder phone;
        EventWinner robot(phone);
        robot.changeOnServer([](Json& record) {
            // Levels 1 to 4 are won beforehand, so that the win of the fifth brings the reward.
            for (int number = 1; number <= 4; ++number)
                record["save"]["user_levels"].push_back(
                    {{"level", BEFORE_FIRST + number}, {"score", 5000}, {"stars", 1}});
        });
        // The record was changed without the game; logging in again makes it read the four wins
        // before its map is opened.
        robot.server().authorizeAgain({}, nullptr);
        robot.stage.wait(1);
        robot.goToEvent();
        const int bows = robot.bows();
        const int lives = robot.me().lifeCount();
        robot.spoil("event/endlevel", {fault});
        robot.winEventLevel(5);
        robot.mend();
        // The condition also acts: other dialogs are closed as soon as they rest, since the reward
        // may stand behind them.
        robot.until("the reward is there", [&] {
            if (robot.isResting() && robot.dialogs().currentDialog() && !robot.sees<EventAward>())
                robot.dialogs().currentDialog()->hide();
            return robot.sees<EventAward>();
        });
        robot.spoil("event/acceptreward", {fault});
        robot.press("BtnTake");
        robot.stage.wait(60);
        robot.mend();
        // Depending on the fault, the player may see an error after the 60 s and must then find
        // the reward still waiting. Taking it a second time may not give it twice.
        if (robot.sees<ConnectionError>()) {
            robot.press("BtnClose");
            robot.await<EventAward>("the reward still waits");
            robot.press("BtnTake");
        }
        robot.stage.wait(15);
        EXPECT_EQ(robot.event().getCurrentPhase(), 2);
        // Two bows are the whole reward: a lost answer followed by a repetition would give four if
        // both counted.
        EXPECT_EQ(robot.bows(), bows + 2);
        EXPECT_EQ(robot.me().lifeCount(), lives);
        EXPECT_EQ(robot.onServer()["save"]["user_levels"].back()["level"], BEFORE_FIRST + 5);
    }
}
