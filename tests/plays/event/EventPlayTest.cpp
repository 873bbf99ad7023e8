// A timed event in the real program.
#include "plays/map/Traveller.h"

#include "features/event/EventLocationController.h"
#include "framework/texts/LanguageManager.h"
#include "map/avatars/AvatarsMouseOverController.h"
#include "resource/ResourceManager.h"
#include "services/MobileController.h"

namespace {

// The event's levels are numbered from here, so its fifth level is 1000010005. The tests speak of
// them by their small numbers, which keeps them apart from the levels of the lands.
constexpr int BEFORE_FIRST = 1000010000;

// A logged-in player at level 4 of the lands with the event running. The helpers carry the steps
// that many tests share: reaching the event's map, starting further on and winning a row of
// levels.
struct EventPlayer : Traveller {
    EventPlayer() : Traveller({.isLoggedIn = true, .level = 4, .programme = {.event = true}}) {}

    EventLocationController& event() { return *system().getController<EventLocationController>(); }
    EventLocationModel& model() { return *system().getModel<EventLocationModel>(); }

    // Shows the invitation directly instead of waiting until the player has been idle. The levels
    // have to be there first, since the event's map is built from them. Whatever opens over the
    // map is closed at the end, so a test can press its points at once.
    void acceptInvitation() {
        openMap();
        until("the event's levels are there", [this] { return event().finalLevel() > 0; });
        dialogs().show(EventInvitation{});
        await<EventInvitation>("the invitation is there");
        look("event_invitation");
        press("BtnBegin");
        arrive<EventLocation>("the event's map is there");
        closeDialogs();
    }

    // As if the player had won all levels before this one on another phone.
    void startAt(int number) {
        changeOnServer([&](Json& record) {
            // startAt(5) writes wins for levels 1 to 4 and leaves 5 as the next one. startAt(1)
            // would write none.
            for (int won = 1; won < number; ++won)
                record["save"]["user_levels"].push_back(
                    {{"level", BEFORE_FIRST + won}, {"score", 5000}, {"stars", 3}});
        });
        // The record was changed behind the program's back, so it has to be made to ask for it.
        hearOfIt();
    }

    void hearOfIt() {
        bool isTold = false;
        // Logging in again brings the whole record anew. The callback refers to a local flag,
        // which stays valid because the function does not return before the flag is set.
        server().authorizeAgain({}, [&] { isTold = true; });
        until("the server has told of them", [&] { return isTold; });
    }

    // Each win leads to the next level's entry by itself.
    void winLevels(int first, int last) {
        // Only the first level is opened from the map. After the last win a reward has to be due,
        // or the final wait fails: that is so after levels 5 and 10, and after any level while an
        // earlier reward is still untaken.
        press(pointName(BEFORE_FIRST + first));
        for (int number = first; number <= last; ++number) {
            win();
            press("BtnNext");
        }
        await<EventAward>("the reward is there");
    }
};

}

TEST(EventPlay, InvitesWhoeverRestsAtHome) {
    EventPlayer robot;
    robot.openMap();
    robot.press("BtnHome");
    robot.arrive<Home>("the home is there");
    robot.until(
        "the invitation comes",
        [&] {
            // The condition also acts: it hides other dialogs, which would keep the invitation
            // from coming up. It does so only when the screen rests, so that no dialog is hidden
            // in the middle of its animation.
            if (robot.dialogs().currentDialog() && robot.isResting() && !robot.sees<EventInvitation>())
                robot.dialogs().currentDialog()->hide();
            return robot.sees<EventInvitation>();
        },
        300);
    robot.press("BtnBegin");
    robot.arrive<EventLocation>("the event's map is there");
}

TEST(EventPlay, LeadsThroughBothPhasesToTheLastRewardAndBack) {
    EventPlayer robot;
    // Four wins are already recorded, so one more level ends the first phase.
    robot.startAt(5);
    robot.acceptInvitation();
    robot.look("event_map");
    robot.press("BtnInfo");
    robot.await<EventInformation>("the rules are there");
    robot.look("event_rules");
    robot.press("BtnClose");

    robot.winLevels(5, 5);
    robot.stage.wait(2);
    robot.look("event_reward");
    // Tapped directly, so that the back key follows at once. Leaving early must not lose the
    // reward or the second phase.
    robot.stage.tap(robot.placeOf("BtnTake"));
    robot.pressBack(); // before the server has answered
    robot.await<EventInvitation>("the second phase invites");
    robot.look("event_invitation_2");
    robot.press("BtnBegin");
    // The event's map is already on the screen, so the wait is for a point that exists only in the
    // second phase.
    robot.until("its map is there",
                [&] { return robot.part(Traveller::pointName(BEFORE_FIRST + 6)) != nullptr; });
    robot.closeDialogs();
    robot.look("event_map_2");

    robot.winLevels(6, 10);
    robot.press("BtnTake");
    // The stars are awaited on the map after the reward, because they fall there once the dialog
    // is gone.
    robot.until("the last stars have fallen", [&] { return robot.starsOf(BEFORE_FIRST + 10) == 3; });
    // Level 5 and levels 6 to 10 make six. The four wins from startAt were written straight into
    // the server's record and were never sent by the program.
    EXPECT_EQ(robot.calls("event/endlevel").size(), 6u);
    EXPECT_EQ(robot.calls("event/acceptreward").size(), 2u);
    EXPECT_FALSE(robot.event().canShowEventDialog());

    robot.press("BtnClose_NY");
    robot.arrive<Lobby>("the lands are back");
    robot.closeDialogs();
    // The player returns to level 4 of the lands, untouched by the ten levels won in the event.
    EXPECT_TRUE(robot.isInWindow("Point_4") && robot.standsAt(4));
    EXPECT_FALSE(robot.model().isInEventLocation());
}

TEST(EventPlay, BeginsAgainAfterAWeek) {
    EventPlayer robot;
    robot.openMap();
    // Six wins reach into the second phase, so the new start has to undo more than the first.
    robot.startAt(7);
    LevelsModel& levels = *robot.system().getModel<LevelsModel>();
    ASSERT_TRUE(levels.isLevelCompleted(BEFORE_FIRST + 6));
    robot.changeOnServer([](Json& record) {
        // Moves the beginning back by eight days, 691200 seconds, which is one day more than the
        // week.
        record["event_since"] = record["event_since"].get<int64_t>() - 8 * 24 * 3600;
        record["event"] = {{std::to_string(BEFORE_FIRST + 5), 1}}; // its reward was taken
    });
    robot.hearOfIt();
    EXPECT_TRUE(robot.model().isAvailable());
    // The server's record still holds the old reward and the old wins, but the new round must
    // count neither.
    EXPECT_FALSE(robot.model().isAlreadyGotRewards(BEFORE_FIRST + 5));
    EXPECT_FALSE(levels.isLevelCompleted(BEFORE_FIRST + 1));
    EXPECT_TRUE(levels.isLevelCompleted(3)) << "the lands stay as they are";
}

TEST(EventPlay, InvitesWhoeverRestsOnTheMapAndTakesBackWhoeverLoses) {
    EventPlayer robot;
    robot.openMap();
    robot.until(
        "the invitation comes by itself",
        [&] {
            if (robot.dialogs().currentDialog() && robot.isResting() && !robot.sees<EventInvitation>())
                robot.dialogs().currentDialog()->hide();
            return robot.sees<EventInvitation>();
        },
        600);
    robot.press("BtnBegin");
    robot.arrive<EventLocation>("the event's map is there");
    robot.press(Traveller::pointName(BEFORE_FIRST + 1));
    robot.await<EnterLevel>("the level is offered");
    robot.press("BtnNext");
    robot.until("the level begins", [&] { return robot.level() && robot.isResting() && robot.canMove(); });
    // One move is left, so a single turn that does not reach the goals loses the level.
    robot.level()->board()->model().setCount(1);
    robot.play(1);
    robot.await<OutOfMoves>("more moves are offered");
    robot.press("BtnClose");
    robot.arrive<EventLocation>("a defeat leads straight back to the event's map");
    EXPECT_FALSE(robot.dialogs().currentDialog());
    // A defeat is reported to the server like a win.
    EXPECT_EQ(robot.calls("event/endlevel").size(), 1u);

    // Back in the lands, every third level that is given up brings the invitation again.
    robot.press("BtnClose_NY");
    robot.arrive<Lobby>("the lands are back");
    auto& game = *robot.system().getController<GameController>();
    // Starts level 4, leaves it and waits for the map. The number of the attempt also chooses the
    // window: 768 by 1024 for odd ones, 1024 by 768 for even ones, so the shape changes each time.
    const auto giveUp = [&](int lost, bool hasJustWon) {
        robot.closeDialogs();
        game.startGame(4);
        robot.until("the level begins", [&] { return robot.level() && robot.isResting(); });
        // Set while the level still runs, so that the way back already finds it: 4 stands for a
        // level just won, 0 for none.
        robot.levels().unlockLevel = hasJustWon ? 4 : 0;
        game.exitGame();
        // Waits until the map has its view but not until it rests, so that the window changes
        // while the map is still arriving. The invitation has to survive that.
        robot.until("the map is built", [&] {
            const Dialog* screen = robot.screens().currentScreen();
            return robot.screens().shows<Lobby>() && screen->isShowing() && screen->viewObject();
        });
        robot.stage->resizeWindow(lost % 2 ? 768 : 1024, lost % 2 ? 1024 : 768);
        robot.arrive<Lobby>("the level is given up");
    };
    for (int lost = 1; lost <= 3; ++lost) {
        giveUp(lost, false);
        // The first two attempts bring nothing, the third brings the invitation.
        EXPECT_EQ(robot.dialogs().checkShowing<EventInvitation>(), lost == 3) << lost;
    }
    robot.await<EventInvitation>("it comes back");
    robot.press("BtnClose");
    robot.stage.wait(1);
    // Turning the window lays the map out again, which must not count as another return from a
    // level.
    robot.turn(1024, 768);
    robot.until("it has turned", [&] { return robot.isResting(); });
    robot.stage.wait(1);
    EXPECT_FALSE(robot.dialogs().checkShowing<EventInvitation>()) << "once is enough";

    // The sixth attempt would be the next third one, but it comes with a level just won, and that
    // keeps the invitation away.
    for (int lost = 4; lost <= 6; ++lost)
        giveUp(lost, lost == 6);
    EXPECT_FALSE(robot.dialogs().checkShowing<EventInvitation>()) << "another level was won meanwhile";
}

TEST(EventPlay, FriendsWouldStandInAPileAtItsNextLevel) {
    EventPlayer robot;
    robot.acceptInvitation();
    const auto layer = std::dynamic_pointer_cast<Container>(robot.part("Points"));
    // A point of its own with a known place, so that the positions below do not depend on the
    // layout of the map.
    const auto point = makeComponent<MapPoint>(BEFORE_FIRST + 1, Rect{300, 200, 150, 150});
    const auto avatars = makeComponent<AvatarsMouseOverController>(
        robot.system().resourceManager()->getAssetManagerByPackName("CommonElements"),
        [&](int) { return point; });
    avatars->setViewObject(layer);
    const PlayerModel& user =
        *robot.system().getController<PlayerController>()->getFriendModelBySocialID("hansel");
    // The test needs a friend behind the player. If the setup changes that, it stops here instead
    // of failing on positions.
    ASSERT_LT(user.level(), robot.me().level());
    // The same friend is added twice, which is enough for a pile of two at one point.
    avatars->addFriend(user);
    avatars->addFriend(user);
    EXPECT_EQ(layer->children().back()->position(), Point(319, 175));
    // A tap on the uppermost avatar spreads the pile: its y goes from 175 to 135, while x stays
    // 319.
    robot.stage.tap(*layer->children().back());
    EXPECT_EQ(layer->children().back()->position(), Point(319, 135));
}

TEST(EventPlay, HasItsPanelsInABrowserToo) {
    EventPlayer robot;
    robot.acceptInvitation();
    robot.becomeBrowser({"ScreenMap_NY"}, {"Locations", "CommonElements", "CommonElementsBox"});
    robot.turn(768, 1024);
    // The panels may come later than the map itself, so the wait asks for the part by name before
    // its buttons are checked.
    robot.until("its panels are there", [&] { return robot.part("ScreenMap_NY") && robot.isResting(); });
    EXPECT_TRUE(robot.isInWindow("BtnClose_NY") && robot.isInWindow("BtnInfo"));
    EXPECT_EQ(robot.errors(), "");
}

TEST(EventPlay, ShowsThePlayersLevelUntilItsTimeIsOver) {
    EventPlayer robot;
    robot.acceptInvitation();
    const Point first = robot.placeOf(Traveller::pointName(BEFORE_FIRST + 1));
    robot.lift(robot.push(first, 2, 8)); // to the right, where the map can't go
    robot.stage.wait(1);
    EXPECT_FALSE(robot.dialogs().currentDialog()) << "a long touch that moves opens no level";
    // Same place as before, with 2 instead of 8 as the last number: so small a movement still
    // counts as a tap on the point.
    robot.lift(robot.push(first, 2, 2));
    robot.await<EnterLevel>("the level is offered");
    robot.press("BtnClose");

    // From four times as high as wide to four times as wide as high, then back to the usual shape.
    // The next level has to stay within the window in all four.
    for (const auto& [width, height] : {std::pair{500, 2000}, {720, 1600}, {2000, 500}, {1024, 768}}) {
        robot.turn(width, height);
        robot.closeDialogs();
        EXPECT_TRUE(robot.isInWindow(Traveller::pointName(BEFORE_FIRST + 1))) << width;
        if (width == 720)
            robot.look("event_map_portrait");
    }

    robot.press("BtnInfo");
    robot.await<EventInformation>("the rules are there");
    // Stops two seconds before the end, so the five seconds of waiting cross it while the rules
    // are still open. The map may leave only after they are closed.
    robot.skipTime(robot.model().expires() - 2);
    robot.stage.wait(5);
    EXPECT_TRUE(robot.screens().shows<EventLocation>()) << "the player still reads";
    robot.press("BtnClose");
    robot.arrive<Lobby>("the lands are back");
}

TEST(EventPlay, LeadsBackWhoeverLogsOutThere) {
    EventPlayer robot;
    robot.acceptInvitation();
    robot.press("BtnInfo");
    robot.await<EventInformation>("the rules are there");
    // The event belongs to the player who logs out, so its map has no owner while the rules are
    // still open above it. The way back waits until they are closed.
    robot.system().getController<MobileController>()->mobile().socialLogOut();
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    robot.stage.wait(2);
    robot.press("BtnClose");
    robot.arrive<Lobby>("the lands are back");
    EXPECT_EQ(robot.errors(), "");
}

TEST(EventPlay, OpensInPeaceWhenItsPlayerHasLoggedOutMeanwhile) {
    EventPlayer robot;
    robot.openMap();
    robot.until("the event's levels are there", [&] { return robot.event().finalLevel() > 0; });
    // The shop stays open on top, so the reward, the invitation and the event's map are all asked
    // for while the player is logged in but get their turn only after the logout.
    robot.open(CashShop{});
    robot.dialogs().show(EventAward{BEFORE_FIRST + 5});
    robot.dialogs().show(EventInvitation{});
    robot.screens().show(EventLocation{});
    robot.system().getController<MobileController>()->mobile().socialLogOut();
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    robot.press("BtnClose");
    // The reward was asked for first, but it is passed over and the invitation comes at once.
    // Closing that leads to the lands, not to the event's map.
    robot.await<EventInvitation>("there is no reward for a guest");
    robot.press("BtnClose");
    robot.arrive<Lobby>("the lands are back");
    EXPECT_EQ(robot.errors(), "");
}

TEST(EventPlay, ItsMapMovesOnWhenTheServerIsHeardOnlyAfterTheRewardWasClosed) {
    EventPlayer robot;
    robot.startAt(5);
    robot.acceptInvitation();
    robot.winLevels(5, 5);
    // Closed without being taken, so the reward is still due.
    robot.press("BtnClose");
    robot.winLevels(3, 3); // it is offered again after any other level
    // Both the request and the question about its result are lost, so the program cannot tell
    // whether the server has given the reward.
    for (const char* call : {"event/acceptreward", "event/getstatus"})
        robot.spoil(call, {Fault::LOST});
    robot.press("BtnTake");
    robot.await<ConnectionError>("nobody knows whether it was taken");
    // The network is mended before the error is closed, so that whatever the program asks next
    // gets its answer.
    robot.mend();
    robot.press("BtnOk");
    robot.press("BtnClose");
    // The reward dialog is already gone, so the map has to change by itself when the server is
    // heard again.
    robot.until("the second phase is there",
                [&] { return robot.part(Traveller::pointName(BEFORE_FIRST + 6)) != nullptr; });
}

// The server hears of the win only when the next level is about to begin.
TEST(EventPlay, ItsRewardWaitsForTheMapAndComesBackUntilItIsTaken) {
    EventPlayer robot;
    robot.startAt(5);
    robot.acceptInvitation();
    // The win of level 5 happens without a network, so the server cannot know of it and no reward
    // is due yet.
    robot.setNetwork(false);
    robot.press(Traveller::pointName(BEFORE_FIRST + 5));
    robot.win();
    robot.press("BtnNext");
    robot.stage.wait(3);
    robot.press(Traveller::pointName(BEFORE_FIRST + 3));
    robot.await<EnterLevel>("another level is offered");
    // The connection returns while the entry of another level is open. The reward is then due but
    // has to queue behind that dialog.
    robot.setNetwork(true);
    robot.until("the reward waits", [&] { return robot.dialogs().checkInQueue(TypeKey::of<EventAward>()); });
    robot.press("BtnNext");
    robot.until("that level begins", [&] { return robot.level() && robot.isResting(); });
    robot.stage.wait(5);
    // The reward is still waiting in the queue. Five seconds without a dialog show that it is held
    // back and not merely late.
    EXPECT_FALSE(robot.dialogs().currentDialog()) << "nothing leads out of a running level";
    robot.system().getController<GameController>()->exitGame();
    robot.await<EventAward>("the map offers the reward");
    // Closing is not taking, so the reward has to come back after the next win.
    robot.press("BtnClose");

    robot.press(Traveller::pointName(BEFORE_FIRST + 3));
    robot.win();
    robot.press("BtnNext");
    robot.await<EventAward>("it is offered again after another level");
}

TEST(EventPlay, InvitesNobodyToAnEventThatBelongsToSomebodyElse) {
    EventPlayer robot;
    robot.openMap();
    // Opened while its player is still logged in, so the invitation itself is valid at first and
    // loses its event under way.
    robot.open(EventInvitation{});
    robot.system().getController<MobileController>()->mobile().socialLogOut();
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    // A new language makes the open invitation show its texts again, now without the player it was
    // meant for.
    robot.system().languageManager()->setCurrentLanguageCode("de");
    robot.press("BtnBegin");
    // Gives a wrong change to the event's map the time to happen before the screen is checked.
    robot.stage.wait(3);
    EXPECT_TRUE(robot.screens().shows<Lobby>());
    EXPECT_EQ(robot.errors(), "");
}

// A network that wants a login answers everything with a page of its own.
TEST(EventPlay, WaitsForLevelsThatCouldNotBeRead) {
    Traveller robot({.isLoggedIn = true,
                     .level = 4,
                     .programme = {.event = true},
                     .prepare = [](backstage::Backstage& backstage) {
                         // The file is spoiled once, before the program can ask for it, so the
                         // first reading fails and a later one succeeds.
                         backstage.traffic().spoil("/content/events/mother-holle.json", {Fault::NONSENSE, 1});
                     }});
    const auto& event = *robot.system().getController<EventLocationController>();
    EXPECT_FALSE(event.canShowEventDialog());
    // Nothing is pressed here: the program has to ask for the levels again by itself.
    robot.until("the levels have come", [&] { return event.canShowEventDialog(); });
}

TEST(EventPlay, IsOnlyForWhoeverItWasAnnouncedTo) {
    EventPlayer robot;
    EXPECT_TRUE(robot.event().canShowEventDialog());
    // The button logs out when somebody is logged in, which turns the player into a guest.
    robot.press("BtnSocialFb");
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    EXPECT_FALSE(robot.event().canShowEventDialog());
    robot.logIn();
    // Checked right after the login without a wait, so the event has to be there as soon as its
    // player is back.
    EXPECT_TRUE(robot.event().canShowEventDialog());
}

TEST(EventPlay, KeepsLevelsThatCameWhenItsPlayerHadGone) {
    Traveller robot({.isLoggedIn = true,
                     .level = 4,
                     .programme = {.event = true},
                     .prepare = [](backstage::Backstage& backstage) {
                         // The answer takes ten seconds, long enough for the player to log out
                         // before it arrives.
                         backstage.traffic().spoil("/content/events/mother-holle.json",
                                                   {.kind = Fault::SLOW, .times = 1, .seconds = 10});
                     }});
    const auto& event = *robot.system().getController<EventLocationController>();
    EXPECT_FALSE(event.canShowEventDialog());
    robot.press("BtnSocialFb");
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    // Lets the late answer come in while a guest plays. It must be kept for the player who
    // returns, although it is of no use to the guest.
    robot.stage.wait(10);
    robot.logIn();
    robot.until("the levels are there", [&] { return event.canShowEventDialog(); });
}
