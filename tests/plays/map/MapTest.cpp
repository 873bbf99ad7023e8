// The map between the levels, in the real program.
#include "plays/map/Traveller.h"

#include "attic/map/ChestFacts.h"
#include "features/lobby/LobbyScreen.h"
#include "framework/layouts/ResizeManager.h"
#include "map/MapController.h"
#include "map/chests/TreasureChestModel.h"
#include "platform/text/Text.h"

namespace {

// Moves about the map with fingers, arrows, buttons and turned windows, and checks where points,
// avatar, chests and dialogs end up. Positions are measured in the window after waiting, since the
// map glides, walks and loads by itself. Wins are either played or written into the save, and for
// a player who is logged in the server's record has to agree with them. Drags begin at an empty
// spot in the sky, so that they meet no point.
constexpr Point SKY{700, 120};

// Secret levels are numbered by their branch: branch 2 with a count of 5 adds 20001 to 20005. The
// wins so far are copied first, because the list is saved as a whole.
void winSecretLevels(Traveller& robot, int branch, int count) {
    Json won = robot.server().getOfflineSave()["user_levels"];
    for (int number = 1; number <= count; ++number)
        won.push_back({{"level", branch * 10000 + number}, {"score", 5000}, {"stars", 2}});
    robot.changeSave({{"user_levels", won}});
}

}

TEST(Map, ShowsThePlayersLevelAndItsButtonsInEveryWindow) {
    Traveller robot({.level = 12});
    robot.openMap();
    for (const Point size : {Point{1024, 768}, Point{1280, 720}, Point{720, 1280}}) {
        robot.turn(int(size.x), int(size.y));
        robot.closeDialogs();
        // Turning builds the map anew and it may still move, so the positions are read only after
        // a long wait.
        robot.stage.wait(8);
        robot.look("map_" + std::to_string(int(size.x)));
        EXPECT_TRUE(robot.isInWindow("Point_12") && robot.standsAt(12));
        EXPECT_LT(robot.placeOf("PanelCoins").y, 70);
        // The window's size is also its lower right corner, so the button must be less than 100
        // away from there.
        EXPECT_LT((size - robot.placeOf("BtnHome")).length(), 100);
        robot.press("Point_12");
        robot.await<EnterLevel>("the level is offered");
        robot.stage.wait(3);
        robot.look("map_enter_" + std::to_string(int(size.x)));
        robot.press("BtnClose");
    }
}

// What loads, among others, holds the turn back, so the next screen is built in a window of another shape.
TEST(Map, StandsRightAfterAPhoneWasTurnedAndTurnedBackBehindTheCurtain) {
    Traveller robot({.level = 12});
    robot.openMap();
    // The first button leads from the map to the home and the second back, so the play ends on a
    // map that was itself built in the wrong shape.
    for (const char* wayOut : {"BtnHome", "BtnBackHomelocation"}) {
        Hold slowness = robot.system().resizeManager()->rotationLock().hold("a slow phone");
        robot.turn(768, 1024);
        robot.press(wayOut);
        robot.until("the next screen is there", [&] { return robot.isResting(); });
        robot.look(std::string("map_held_") + wayOut);
        robot.turn(1024, 768);
        // Let go only after the window has its old shape again, so the next screen has to correct
        // itself when the hold ends.
        slowness.reset();
        robot.closeDialogs();
    }
    ASSERT_TRUE(robot.screens().shows<Lobby>());
    EXPECT_LT(robot.placeOf("PanelCoins").y, 70);
    EXPECT_LT((Point{1024, 768} - robot.placeOf("BtnHome")).length(), 100);
    EXPECT_TRUE(robot.isInWindow("Point_12"));
}

TEST(Map, GlidesOnOnlyWhenItIsThrown) {
    Traveller robot({.level = 2});
    robot.openMap();
    const auto x = [&] { return robot.placeOf("Point_1").x; };

    const float start = x();
    // The finger stays down after the push. By the time it is lifted the map has come to rest, and
    // lifting must not move it any further.
    const Point finger = robot.push(SKY, -20, 5);
    robot.stage.wait(2);
    const float resting = x();
    // Five steps of 20 make 100 for the finger. The land moves 13.5 for each step, which makes
    // 67.5.
    EXPECT_NEAR(resting - start, -67.5, 1) << "the land follows two thirds of the finger's way";
    robot.lift(finger);
    robot.stage.wait(2);
    EXPECT_EQ(x(), resting);

    robot.lift(robot.push(SKY, -20, 5));
    robot.stage.wait(3);
    // The same push, but lifted at once: 13.5 * 24 = 324, where the finger alone would have moved
    // the land by 67.5. The rest is the glide.
    EXPECT_NEAR(x() - resting, -13.5 * (4 + 20), 10);

    for (int throws = 0; throws < 3; ++throws) {
        robot.lift(robot.push(SKY, -100, 5));
        robot.stage.wait(1);
    }
    // After three strong throws the land has reached its end. It stops with its right edge 5
    // beyond a window of 1024, so no gap opens.
    EXPECT_NEAR(robot.part("Location1Bg")->bounds(&*robot.stage).right(), 1024 + 5, 1);
    // A touch that does not move ends any glide that is left. The airship comes at its own pace,
    // hence the 30 seconds.
    robot.lift(robot.push(SKY, 0, 1));
    robot.until("the airship has followed", [&] { return robot.isInWindow("Airship"); }, 30);
}

TEST(Map, ADragOpensNoLevelAndAShakyTapDoes) {
    Traveller robot({.level = 2});
    robot.openMap();
    // Six steps of 10 lead 60 away and count as a drag. The four steps of 2 below lead only 8 away
    // and still count as a tap.
    robot.lift(robot.push(robot.placeOf("Point_2"), -10, 6));
    robot.stage.wait(3);
    EXPECT_FALSE(robot.dialogs().currentDialog());
    robot.lift(robot.push(robot.placeOf("Point_2"), -2, 4));
    robot.await<EnterLevel>("the level is offered");
    robot.closeDialogs();
    robot.stage.tap(robot.placeOf("AvatarMapTip"));
    robot.await<EnterLevel>("the player's face offers the level on which it stands");
}

// On a phone that draws ten pictures a second, the finger has come and gone between two of them.
TEST(Map, AFlickBetweenTwoFramesThrowsTheMapAndOpensNoLevel) {
    Traveller robot({.level = 2});
    robot.openMap();
    const Point level = robot.placeOf("Point_2"), end = level - Point{150, 0};
    // All three touches arrive before the one step of a tenth of a second, so the map can't learn
    // the finger's speed from frames in between.
    robot.stage->touch(0, TouchPhase::BEGAN, level);
    robot.stage->touch(0, TouchPhase::MOVED, end);
    robot.stage->touch(0, TouchPhase::ENDED, end);
    robot.step(0.1);
    robot.stage.wait(3);
    EXPECT_FALSE(robot.dialogs().currentDialog());
    // The finger went 150 to the left. The map must follow by more than 100, so the throw was not
    // lost.
    EXPECT_LT(robot.placeOf("Point_2").x, level.x - 100);
}

TEST(Map, ArrowsPageThroughTheLands) {
    Traveller robot({.level = 27});
    robot.openMap();
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnRight")) << "there is nothing to see beyond the player's land";
    // Each arrow is pressed once and must then be gone, as the land it leads to is the last one on
    // that side.
    for (const auto& [arrow, point] : {std::pair("BtnLeft", "Point_1"), {"BtnRight", "Point_27"}}) {
        robot.press(arrow);
        robot.until("the other land is there", [&] { return robot.part(point) != nullptr; });
        robot.closeDialogs();
        robot.stage.wait(10);
        EXPECT_TRUE(robot.isInWindow(point)) << point;
        EXPECT_FALSE(Robot::find(*robot.stage, arrow));
        robot.look(std::string("map_") + arrow);
    }
}

TEST(Map, TheSecretPathComesToLightPointByPoint) {
    Traveller robot({.level = 5});
    robot.openMap();
    robot.press("Point_5");
    robot.win();
    robot.turn(768, 1024); // the walk is not forgotten with the panels
    robot.stage.wait(3);
    // The win has already counted, but the map holds the stars back as long as dialogs cover it.
    EXPECT_EQ(robot.starsOf(5), 0);
    while (robot.dialogs().currentDialog()) {
        robot.press("BtnClose");
        robot.until("the next dialog stands",
                    [&] { return !robot.dialogs().currentDialog() || robot.isResting(); });
    }

    std::string seen;
    // The condition looks at the map again and again and notes "points/stars" only when it differs
    // from the last note. A state that lasts for many frames is therefore written once, and one
    // that is skipped or comes back would show.
    robot.until("the secret level is offered", [&] {
        int points = 0;
        for (int level = 10001; level <= 10005; ++level)
            points += robot.isPointSeen(level);
        const std::string now = std::to_string(points) + "/" + std::to_string(robot.starsOf(5)) + " ";
        seen += seen.ends_with(now) ? "" : now;
        // The back key is pressed in the middle of the walk, where it must neither leave the map
        // nor stop the points from appearing.
        if (points == 3)
            robot.pressBack();
        return robot.sees<EnterLevel>();
    });
    // First the five points come one by one, then the three stars of level 5. Only then is the
    // secret level offered.
    EXPECT_EQ(seen, "0/0 1/0 2/0 3/0 4/0 5/0 5/1 5/2 5/3 ");
    EXPECT_TRUE(robot.screens().shows<Lobby>()) << "the back key does nothing in mid-walk";
    EXPECT_EQ(robot.dialogs().currentDialog()->request().arguments<EnterLevel>().level, 10001);
    EXPECT_TRUE(robot.standsAt(10001));
}

TEST(Map, TheVillainsLevelEndsALand) {
    Traveller robot({.level = 15});
    robot.openMap();
    robot.look("map_villain");
    robot.press("Point_15");
    // The last level of a land has an entry of its own kind, so waiting for the usual one would
    // never end.
    robot.await<EnterBossLevel>("the villain's level is offered");
    robot.stage.wait(2);
    robot.look("map_enter_villain");
    robot.win();
    robot.stage.wait(3);
    robot.look("map_victory");
    robot.press("BtnNext");
    robot.await<FinishLocation>("the land's end is told");
    robot.look("map_land_finished");
    // Closing the land's end is enough to go on. The avatar walks over to level 16 and its entry
    // opens.
    robot.press("BtnClose");
    robot.await<EnterLevel>("the next land's first level is offered");
    EXPECT_TRUE(robot.standsAt(16));
}

TEST(Map, EachVillainIsNamedBeforeHisLevel) {
    Traveller robot({.level = 45});
    robot.openMap();
    // The four levels before 30005 are won first, so that the villain at the end of this branch
    // can be offered.
    for (int won = 30001; won < 30005; ++won)
        robot.levels().setPassedLevelVOVec({{{"level", won}, {"score", 5000}}});
    for (const auto& [level, name] :
         {std::pair(45, "The Snow Queen"), {30005, "The Troll"}, {30, "The Dragon"}}) {
        robot.dialogs().show(robot.levels().entryDialogOf(level));
        robot.await<EnterBossLevel>("the villain's level is offered");
        robot.stage.wait(1);
        EXPECT_EQ(dynamic_cast<Text&>(*robot.part("tfBossName")).text(), name);
        robot.look("map_enter_" + std::to_string(level));
        robot.closeDialogs();
    }
}

TEST(Map, FollowsAWinWithinASecondOfTheLastDialog) {
    Traveller robot({.level = 22});
    robot.openMap();
    ASSERT_EQ(robot.starsOf(16), 1);
    // The win is put together by hand: the result is stored, the victory is shown, and the map is
    // told to update. The map must still show one star until the dialog has gone.
    robot.levels().setPassedLevelVOVec({{{"level", 16}, {"score", 1'000'000}, {"stars", 3}}});
    robot.dialogs().show(Victory{16, 1'000'000, 3});
    robot.system().getController<GameController>()->dispatch(GameController::UPDATE_MAP, Json::object());
    robot.await<Victory>("the victory is told");
    robot.stage.wait(5);
    EXPECT_EQ(robot.starsOf(16), 1);
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnLeft")) << "nobody leaves before";

    robot.press("BtnNext");
    robot.until("the dialog has gone", [&] { return !robot.dialogs().currentDialog(); });
    // The limits are the point of this play: one second for the stars, and 1.2 more until the
    // player may leave.
    robot.until("the stars are seen", [&] { return robot.starsOf(16) == 3; }, 1);
    robot.until("the arrows work", [&] { return Robot::find(*robot.stage, "BtnLeft") != nullptr; }, 1.2);
}

TEST(Map, AChestOpensOnceAndTheMapMovesAgainAfterwards) {
    Traveller robot({.level = 22});
    winSecretLevels(robot, 2, 5);
    robot.changeSave({{"open_chests", Json::array({{{"location", 2}, {"timeout", 0}}})}});
    robot.openMap();
    robot.press("BtnLeft");
    robot.until("the first land is there", [&] { return robot.part("Point_1") != nullptr; });
    robot.closeDialogs();
    // This button stands for a chest that is ready in another land and brings the map there.
    robot.press("BtnChest");
    robot.until("the chest is found", [&] { return robot.isInWindow("ChestLocation2"); });
    robot.stage.wait(1);
    robot.look("map_chest_ready");

    // Eight steps of 12 begin on the chest itself and lead 96 away, so they must move the map and
    // not open it.
    robot.lift(robot.push(robot.placeOf("ChestLocation2"), -12, 8));
    robot.stage.wait(2);
    EXPECT_TRUE(Robot::find(*robot.stage, "ChestClose")) << "a drag opens no chest";
    robot.press("ChestLocation2");
    robot.stage.wait(0.6);
    robot.look("map_chest_flight");
    const float before = robot.placeOf("ChestLocation2").x;
    robot.lift(robot.push(SKY, -20, 5));
    // Exactly the same position is expected, since not even a small part of the drag may come
    // through.
    EXPECT_EQ(robot.placeOf("ChestLocation2").x, before) << "the map stands still while rewards fly";
    robot.stage->resizeWindow(1200, 768); // a wider window does not wait for them, as a turned one does
    robot.stage.wait(0.3);
    robot.turn(768, 1024);
    robot.stage.wait(3);
    robot.look("map_chest_empty");
    const float turned = robot.placeOf("ChestLocation2").x;
    robot.lift(robot.push({400, 200}, -20, 5));
    // The same push as above must move the map again, so whatever held it still during the flight
    // has been released.
    EXPECT_LT(robot.placeOf("ChestLocation2").x, turned - 20);

    const Json resources = robot.server().getOfflineSave()["resources"];
    // The chest is opened past its button. The callback must not run, and the resources must stay
    // as they were saved before.
    robot.system().getModel<TreasureChestModel>()->open(
        2, [](const Json&) { ADD_FAILURE() << "it opened again"; });
    robot.stage.wait(2);
    EXPECT_EQ(robot.server().getOfflineSave()["resources"], resources);
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnChest"));
}

TEST(Map, TheServersChestCountsDownUntilItCanBeOpenedAgain) {
    Traveller robot({.isLoggedIn = true, .level = 22});
    winSecretLevels(robot, 2, 5);
    robot.changeOnServer([&](Json& record) {
        // Whether a chest may be opened is for the server to decide, so its record needs the same
        // wins as the device.
        record["save"]["user_levels"] = robot.server().getOfflineSave()["user_levels"];
    });
    robot.openMap();
    // Two lands are asked for without a frame between them. The second call must win, as the chest
    // is looked for in its land. Lands count from 0 here, while the chest of land 1 bears the
    // number 2.
    robot.system().getController<MapController>()->showLocationSafely(0, false);
    robot.system().getController<MapController>()->showLocationSafely(1, true);
    robot.stage.wait(2);
    const auto sees = [&](const char* name) { return Traveller::isSeen(*robot.part(name)); };
    EXPECT_TRUE(sees("ChestExclamationMark"));
    const auto& chests = *robot.system().getModel<TreasureChestModel>();
    const Json& second = chests.data().at("2");
    // The lookup goes by the level that unlocks a chest and must find the same entry as its key. A
    // level without a chest gives null.
    EXPECT_EQ(chestFacts::getChestDataForLevel(chests, ObjectUtil::integer(second, "levelToUnlock")), second);
    EXPECT_TRUE(chestFacts::getChestDataForLevel(chests, 1).is_null());

    robot.press("ChestLocation2");
    robot.until("it counts down", [&] { return sees("ChestTimer"); });
    const auto& time =
        dynamic_cast<Text&>(*dynamic_cast<Container&>(*robot.part("ChestTimer")).find("tfCount"));
    // The countdown begins at three hours, so 02:59:58 is two seconds in.
    robot.until("two seconds have passed", [&] { return time.text() == "02:59:58"; }, 3);
    robot.look("map_chest_filling");

    // After those two seconds 10798 are left. Skipping 10794 leaves about four, which fit into the
    // limit of eight.
    robot.skipTime(3 * 3600 - 6);
    robot.server().saveOfflineSave(Json::object()); // the save is told again, and the countdown goes on
    robot.until("it is ready again", [&] { return sees("ChestExclamationMark"); }, 8);
    EXPECT_TRUE(sees("ChestClose") && !sees("ChestTimer") && sees("BtnChest"));

    robot.stage.wait(1);
    robot.press("BtnChest");
    robot.until("it counts down again", [&] { return sees("ChestTimer"); });
    robot.setNetwork(false);
    robot.until("the time is hidden without a connection", [&] { return !sees("ChestTimer"); }, 10);
    robot.setNetwork(true);
    robot.until("the time is seen again", [&] { return sees("ChestTimer"); }, 10);
    // One call for each opening: neither the save told again nor the lost network may have asked a
    // second time.
    EXPECT_EQ(robot.calls("resource/openchest").size(), 2u);
}

TEST(Map, TheFirstSecretPathEndsAtAChestThatBeginsALesson) {
    // Both robots use this folder, so the second one finds the save of the first. It stands
    // outside the block to outlast them.
    const TemporaryFolder phone;
    {
        Traveller robot(phone, {.level = 7});
        // Four of the five secret levels are won beforehand. The fifth is then played, and its win
        // opens the chest.
        winSecretLevels(robot, 1, 4);
        robot.openMap();
        robot.dialogs().show(robot.levels().entryDialogOf(10005));
        robot.win();
        robot.press("BtnNext");
        robot.until("the lesson begins", [&] { return robot.lessons().isActivated(); });
        EXPECT_TRUE(robot.isInWindow("ChestLocation1") && robot.isInWindow("Point_S_10005"));
        EXPECT_TRUE(robot.system().getModel<TreasureChestModel>()->isChestOpen(1));
        robot.look("map_chest_lesson");
    }
    Traveller robot(phone, {});
    robot.press("BtnPlay");
    robot.until("the lesson that the game was ended in begins anew",
                [&] { return robot.lessons().isActivated(); });
    robot.press("BtnHome");
}

TEST(Map, AChestThatStaysClosedBeginsNoLesson) {
    Traveller robot({.isLoggedIn = true, .level = 7});
    winSecretLevels(robot, 1, 5);
    // The device knows five secret wins and shows the chest, the server knows none. It is asked
    // once and does not open it, so the lesson must not begin either.
    robot.changeOnServer([](Json& record) { record["save"]["user_levels"] = Json::array(); });
    robot.openMap();
    robot.press("ChestLocation1");
    robot.stage.wait(3);
    EXPECT_EQ(robot.calls("resource/openchest").size(), 1u);
    EXPECT_FALSE(robot.lessons().hasAnyTutorial());
}

TEST(Map, HasAPlaceForAButtonThatLeadsToAnEvent) {
    Traveller robot({.level = 3});
    robot.openMap();
    auto& lobby = dynamic_cast<LobbyScreen&>(*robot.screens().currentScreen());
    const auto button = std::make_shared<Quad>(100, 100, 0);
    lobby.setEventButton(button);
    robot.turn(1400, 900);
    // The panel is measured in the space of the lobby's parent, where the button's own position
    // counts as well.
    const Rect panel = robot.part("TopPanelButtons")->bounds(lobby.viewObject()->parent());
    EXPECT_FLOAT_EQ(button->x(), panel.x);
    // The button hangs below the panel at a distance of 10, which grows and shrinks with the scale
    // of the lobby.
    EXPECT_FLOAT_EQ(button->y(), panel.y + panel.height + 10 * lobby.viewObject()->scaleX());
    lobby.showEventButton(false);
    EXPECT_FALSE(button->visible());
}
