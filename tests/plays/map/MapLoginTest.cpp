// A player with friends, and a guest who becomes one, on the map and at home.
#include "plays/map/Traveller.h"

#include "attic/map/FriendPages.h"
#include "hud/dialogs/SystemDialogs.h"
#include "map/chests/TreasureChestModel.h"
#include "services/MobileController.h"

// Lets players come and go between the device and the server's record, and checks what the map,
// its dialogs and its buttons make of it. Most plays set up a guest or a player, change the record
// of the account on the server, open the map and then log in. What counts afterwards is the
// account's progress, not the guest's. Faults put on single requests, a lost network and a held
// back download show what happens when an answer is late or missing.
TEST(MapLogin, TheMapBecomesThatOfWhoeverLogsIn) {
    for (const int level : {9, 20}) { // in the guest's land, and in another
        Traveller robot({.level = 3});
        // The guest on the device stands at 3, the account on the server at 9 or 20. The map has
        // to take the account's number.
        robot.changeOnServer([&](Json& record) { record["save"]["profile"]["level"] = level; });
        robot.openMap();
        if (level == 20) // an invitation leads there as well
            robot.dialogs().show(AskPermission{});
        robot.stage.wait(1);
        robot.logIn(level == 20 ? "BtnAccept" : "BtnFb");
        robot.closeDialogs();
        // Both are asked, since the map could have moved to the level while the avatar still
        // stands at the old one.
        robot.until("the player's level is seen",
                    [&] { return robot.isInWindow(Traveller::pointName(level)) && robot.standsAt(level); });
        EXPECT_FALSE(Robot::find(*robot.stage, "BtnFb"));
        EXPECT_TRUE(Robot::find(*robot.stage, "BtnAddFriend"));
        robot.stage.wait(1);
        robot.press(Traveller::pointName(level));
        robot.await<EnterLevel>("the level is offered");
    }
}

TEST(MapLogin, TheAvatarFollowsWhatAnotherDeviceHasWon) {
    Traveller robot({.isLoggedIn = true, .level = 3});
    robot.openMap();
    for (const int level : {9, 20}) { // in the same land, and in another
        robot.changeOnServer([&](Json& record) {
            record["save"]["profile"]["level"] = level;
            // The wins belong to the new level, so that the record fits together: whoever stands
            // at 20 has won what lies before it.
            record["save"]["user_levels"] = robot.backstage().players().winsBefore(level);
        });
        // Nothing on the map asks for the change here, so the profile is fetched anew, as the game
        // would.
        robot.system().getController<PlayerController>()->getUserProfile();
        robot.until(
            "the player's level is seen",
            [&] { return robot.isInWindow(Traveller::pointName(level)) && robot.standsAt(level); }, 5);
    }
    EXPECT_FALSE(robot.dialogs().currentDialog());
}

TEST(MapLogin, ALandThatTheGuestHadPickedEndsWithTheGuest) {
    Traveller robot({.level = 50});
    robot.changeOnServer([](Json& record) {
        record["save"]["profile"]["level"] = 9;
        record["save"]["user_levels"] = {{{"level", 8}, {"score", 1000}, {"stars", 1}}};
    });
    robot.openMap();
    // The guest leaves the land of level 50 for the one to its left. That choice must not hold the
    // map there when an account at level 9 comes.
    robot.press("BtnLeft");
    robot.stage.wait(2);
    robot.logIn("BtnFb");
    robot.closeDialogs();
    // The point exists only while its land is shown, so its being there proves that the map has
    // changed lands.
    robot.until("the player's level is seen", [&] { return robot.part("Point_9") && robot.standsAt(9); });
}

TEST(MapLogin, AChestThatOnePlayerHasOpenedIsClosedForTheNext) {
    Traveller robot({.level = 22});
    robot.changeOnServer(
        [](Json& record) { record["save"]["open_chests"] = {{{"location", 2}, {"timeout", 5000}}}; });
    robot.logIn();
    // The same model serves both players, so the state of the first must be taken out of it when
    // the guest returns.
    const auto& chests = *robot.system().getModel<TreasureChestModel>();
    EXPECT_TRUE(chests.isChestOpen(2));
    // While somebody is logged in, this button logs out.
    robot.press("BtnSocialFb");
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    robot.openMap();
    EXPECT_FALSE(chests.isChestOpen(2));
}

TEST(MapLogin, FriendsAndLettersComeBackWithTheConnection) {
    Traveller robot({.isLoggedIn = true, .level = 12, .programme = backstage::Programme::whole()});
    robot.openMap();
    // The part must exist even where it is expected to be hidden, as the result is dereferenced
    // before it is asked whether it is seen.
    const auto sees = [&](const char* name) { return Traveller::isSeen(*robot.part(name)); };
    // The last round begins with the entry still open that the offline round has opened. That
    // entry, and not a new one, has to fill up once the network is back.
    for (const bool isOnline : {true, false, true}) {
        robot.setNetwork(isOnline);
        // It may take a while until the game notices that the network has gone or returned, hence
        // the long limit.
        robot.until("friends can be invited online", [&] { return sees("BtnAddFriend") == isOnline; }, 20);
        robot.until("letters can be read online", [&] { return sees("BtnMailInPanel") == isOnline; }, 20);
        if (!isOnline) { // the next map begins without letters
            robot.press("BtnHome");
            robot.arrive<Home>("the home is there");
            robot.press("BtnBackHomelocation");
            robot.arrive<Lobby>("the map is back");
            robot.press("Point_12");
            robot.await<EnterLevel>("a level is offered");
            EXPECT_FALSE(sees("ContainerAvatarsTopList"));
        }
    }
    // The list being seen is not enough, the scores must also have been asked for.
    robot.until("friends are compared in the open entry",
                [&] { return sees("ContainerAvatarsTopList") && !robot.calls("level/gettop").empty(); });
}

TEST(MapLogin, ATouchBringsTwoMoreOfTheFriendsAtALevel) {
    // gather refers to this variable and does not copy it. It runs first while the backstage is
    // prepared, with 4, and again further down, with 7.
    int level = 4;
    const auto gather = [&level](backstage::Backstage& backstage) {
        for (const char* id : {"hansel", "gretel", "pinocchio", "rapunzel", "aladdin"})
            backstage.players().change(id, [&](Json& record) { record["save"]["profile"]["level"] = level; });
    };
    Traveller robot({.isLoggedIn = true, .level = 3, .prepare = gather});
    robot.openMap();
    robot.until("a friend is there", [&] { return robot.part("AvatarFriendMapTip") != nullptr; });
    // The tip lies in a face and the face in the layer, so two steps up are all the faces
    // together, and their number can be compared.
    const Container& layer = *robot.part("AvatarFriendMapTip")->parent()->parent();
    const size_t atFirst = layer.children().size();

    const Point face = robot.placeOf("AvatarFriendMapFrame");
    for (int touches = 0; touches < 2; ++touches) {
        robot.stage.tap(face);
        // The count is the same after both touches: the second must not add two more to those that
        // the first has brought.
        EXPECT_EQ(layer.children().size(), atFirst + 2);
    }
    robot.look("map_friends");
    // A touch beside the faces folds them up again.
    robot.stage.tap({face.x + 200, 200});
    EXPECT_EQ(layer.children().size(), atFirst);

    // All of them win three levels.
    level = 7;
    gather(robot.backstage());
    // The record has changed behind the game's back, so it has to ask the server again before the
    // face can move.
    robot.server().refresh(0);
    robot.until(
        "their face has gone to the next level with them",
        [&] { return std::abs(robot.placeOf("AvatarFriendMapTip").x - robot.placeOf("Point_7").x) < 10; }, 5);

    // The list behind these faces could also send presents.
    FriendPages list(robot.system(), *robot.system().getController<FriendListPanelController>());
    // The wait gives the request time to arrive. Use it only after something was sent, as the last
    // call is taken without asking whether there is one.
    const auto lastMessage = [&] {
        robot.stage.wait(3);
        return robot.calls("facebook/apprequests").back().value("message", "");
    };
    list.sendResource({"hansel", "gretel"});
    EXPECT_EQ(lastMessage(), "Here’s a present for your heroes!");
    list.sendHeart({"hansel"});
    EXPECT_EQ(lastMessage(), "Here’s a life for you!");
    list.sendInvite({"kai"});
    EXPECT_NE(lastMessage(), "");
    // Someone who does not play yet is addressed by an invitation's id, here "invite-" before the
    // id that was passed.
    EXPECT_EQ(robot.calls("facebook/apprequests").back()["to"], "invite-kai");
}

TEST(MapLogin, AGuestLogsInAtHomeAndFindsFriendsOnTheMap) {
    Traveller robot({.level = 9});
    robot.changeOnServer([](Json& record) { record["save"]["profile"]["level"] = 9; });
    robot.openMap();
    robot.press("BtnHome");
    robot.arrive<Home>("the home is there");
    robot.logIn("BtnFb");
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnFb"));
    robot.press("BtnBackHomelocation");
    robot.arrive<Lobby>("the map is back");
    robot.closeDialogs();
    // The home has no chests to show, but the login made there must still have led to this
    // question by the time the map is back.
    EXPECT_FALSE(robot.calls("resource/getchests").empty());
    EXPECT_TRUE(robot.part("VipAvatar")) << "a friend stands somewhere";
    robot.press("Point_9");
    robot.await<EnterLevel>("the level is offered");
}

TEST(MapLogin, AGuestLogsInBesideALevelsDialogAndMayTryAgain) {
    Traveller robot({.level = 9});
    robot.changeOnServer([](Json& record) { record["save"]["profile"]["level"] = 9; });
    robot.openMap();
    robot.press("Point_9");
    robot.await<EnterLevel>("the level is offered");
    // Only the first login is cancelled. The second one, after the dialog has returned, goes
    // through.
    robot.spoil("facebook/login", {Fault::CANCELLED, 1});
    robot.press("BtnSocialFb");
    robot.await<ConnectionError>("the failure is told");
    robot.press("BtnOk");
    // The error stood in front of the entry and did not replace it, so the guest can try again
    // from there.
    robot.await<EnterLevel>("the level is still offered");

    robot.logIn();
    robot.stage.wait(2);
    EXPECT_FALSE(robot.dialogs().currentDialog()) << "that account may not have reached the level";
    robot.press("Point_9");
    robot.await<EnterLevel>("the level is offered anew");
    // The entry was built anew for the player, so it no longer offers a login and has asked for
    // the scores of friends.
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnSocialFb"));
    EXPECT_FALSE(robot.calls("level/gettop").empty());
}

TEST(MapLogin, NobodyWaitsForTheChestsOrForTheScoresOfALevel) {
    Traveller robot({.isLoggedIn = true, .level = 9});
    // Both requests stay without an answer for the whole play. The map and the entry must open all
    // the same, and the sign of waiting must not appear, neither at once nor three seconds later.
    robot.spoil("resource/getchests", {Fault::SILENT});
    robot.spoil("level/gettop", {Fault::SILENT});
    robot.openMap();
    robot.stage.wait(3);
    EXPECT_FALSE(Robot::find(*robot.stage, "ConectionPower_1")) << "the map is there";
    robot.press("Point_9");
    robot.await<EnterLevel>("the level is offered");
    robot.stage.wait(3);
    EXPECT_FALSE(Robot::find(*robot.stage, "ConectionPower_1")) << "nobody waits for the network";
}

TEST(MapLogin, ALoginThatWaitedForTheDownloadIsOfferedAgainAfterTheNextWin) {
    Traveller robot({.level = 5});
    robot.openMap();
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(true);
    robot.press("BtnFb");
    // The condition runs again and again, so it can also act: if the offer to log in comes first,
    // it is accepted, and the download's dialog follows from that.
    robot.until("the rest is offered", [&] {
        if (robot.sees<FbConnect>())
            robot.press("ButtonEnerSocial");
        return robot.sees<LoadOriginContent>();
    });
    robot.closeDialogs();
    robot.press("Point_4");
    robot.await<EnterLevel>("the level is offered");
    robot.press("BtnNext");
    robot.until("the level begins", [&] { return robot.level() && robot.isResting(); });
    // The win is reported directly, with a score and three stars, so no board has to be played.
    robot.system().getController<GameController>()->gameWin(1'000'000, 3);
    // The login that was put off comes before the victory. Closing it must bring the victory and
    // not lose it.
    robot.await<FbConnect>("the login is offered again");
    robot.press("BtnClose");
    robot.await<Victory>("the victory is not forgotten");
}

TEST(MapLogin, AVictoryIsToldBeforeTheNextLevelAlsoWhereTheRestOfTheGameIsOffered) {
    for (const bool isLoggedIn : {false, true}) {
        Traveller robot({.isLoggedIn = isLoggedIn, .level = 15});
        robot.openMap();
        MobileBackloadAssetsUpdater::setIsBaseContentUsed(true);
        robot.press("Point_15");
        robot.win();
        // A player shares the win, a guest logs in. Both meet the offer of the download instead.
        robot.press(isLoggedIn ? "ButtonTellSocial" : "ButtonEnerSocial");
        robot.await<LoadOriginContent>("the rest is offered");
        // Collects which dialogs come up one after another, so that their order can be compared as
        // one string.
        std::string told;
        while (!robot.sees<EnterLevel>()) {
            robot.press("BtnClose");
            // A dialog must be there and at rest before the next press, or the button of the one
            // that is going would be hit.
            robot.until("the next dialog stands",
                        [&] { return robot.dialogs().currentDialog() && robot.isResting(); });
            told += robot.sees<Victory>() ? "victory " : robot.sees<FinishLocation>() ? "land " : "";
        }
        // A guest has not been able to log in and sees the victory again: "victory land ". A
        // player has shared it, so only "land " remains.
        EXPECT_EQ(told, isLoggedIn ? "land " : "victory land ") << "whoever has shared it is done with it";
        EXPECT_FALSE(robot.dialogs().checkShowing<Victory>());
    }
}

// It waits behind "YOU WIN!" while the guest logs in there.
TEST(MapLogin, WhatAWinOpensIsToldToAnAccountThatGoesOnWhereTheGuestStands) {
    // The guest wins a level and logs in from the victory. A new account takes over the guest's
    // place, so the land's end is told. Accounts at 3, 30 and 40 stand elsewhere, and nothing that
    // the guest's win has opened may be told to them.
    const struct {
        int guest, account; // 0 is a new one
    } TABLE[] = {{15, 0}, {15, 3}, {15, 30}, {2, 40}};
    for (const auto& [guest, account] : TABLE) {
        SCOPED_TRACE(std::to_string(guest) + ", " + std::to_string(account));
        Traveller robot({.level = guest});
        if (account > 0)
            robot.changeOnServer([&](Json& record) { record["save"]["profile"]["level"] = account; });
        robot.openMap();
        robot.press("Point_" + std::to_string(guest));
        robot.win();
        robot.logIn("ButtonEnerSocial");
        // The login may already have taken the victory away, so it is closed only if it is still
        // there.
        if (robot.sees<Victory>())
            robot.press("BtnNext");
        robot.stage.wait(3);
        EXPECT_EQ(robot.sees<FinishLocation>(), account == 0);
        EXPECT_FALSE(robot.dialogs().checkShowing<HeroLevelUp>());
        EXPECT_FALSE(robot.dialogs().checkShowing<BoosterDiscovered>());
        if (account == 0) {
            robot.press("BtnNextStep");
            robot.await<EnterLevel>("the next level is offered");
        }
    }
}

// Leaves the robot in front of the dialog that sells lives. The player must stand at level 12, as
// that point is tapped, and the missing life is what brings this dialog in place of the level's
// entry.
static void playWithoutALife(Traveller& robot) {
    Json save = robot.server().getOfflineSave();
    save["profile"]["life"] = 0;
    robot.changeSave(save);
    robot.openMap();
    robot.press("Point_12");
    robot.await<BuyLife>("lives are offered");
}

// A guest is offered a level, and then an account plays that stands at level 3.
TEST(MapLogin, WhatTheGuestWasOfferedIsNotForAnAccountThatStandsLower) {
    // The account stands at 3, has won only level 2 and has two lives, so it needs none of those
    // that the guest was offered.
    const auto lagBehind = [](Robot& robot) {
        robot.changeOnServer([](Json& record) {
            record["save"]["profile"].update({{"level", 3}, {"life", 2}});
            record["save"]["user_levels"] = {{{"level", 2}, {"score", 1000}, {"stars", 1}}};
        });
    };
    {
        // The inner block ends this robot before the next one starts.
        Traveller robot({.level = 12});
        lagBehind(robot);
        playWithoutALife(robot);
        robot.logIn("ButtonEnerSocial");
        robot.stage.wait(3);
        EXPECT_FALSE(robot.dialogs().currentDialog());
        EXPECT_EQ(robot.me().level(), 3);
    }
    Traveller robot({.level = 15});
    lagBehind(robot);
    robot.openMap();
    robot.press("Point_15");
    robot.win();
    robot.press("BtnNext");
    robot.await<FinishLocation>("the land is finished");
    robot.stage.wait(2); // the avatar has arrived at the next level, whose entry waits
    robot.logIn("ButtonTellSocial");
    // For the guest this button would open the entry of the next level. For an account at 3 it
    // must lead to nothing.
    robot.press("BtnNextStep");
    robot.stage.wait(3);
    EXPECT_FALSE(robot.sees<EnterLevel>());
    EXPECT_EQ(robot.me().level(), 3);
}

TEST(MapLogin, ThePlayerComesThoughATurnedPhoneStillBuildsTheDialogOfLives) {
    Traveller robot({.level = 12});
    playWithoutALife(robot);
    const Dialog& dialog = *robot.dialogs().currentDialog();
    // Begins as true, so the last check can only succeed if the login was announced and the dialog
    // had no view in that instant.
    bool hasView = true;
    const Listener login = robot.system().getController<MobileController>()->on(
        Mobile::MOBILE_AUTHORIZED, [&] { hasView = dialog.viewObject() != nullptr; });
    robot.spoil("auth", {Fault::SLOW, 1, 1});
    robot.press("ButtonEnerSocial");
    robot.until("the server is asked", [&] { return robot.calls("auth").size() == 1; });
    // A turned window settles for a quarter of a second. Then the dialog has no view for a tenth of one.
    robot.stage.wait(0.7);
    // The window settles at 0.7 + 0.25 = 0.95 seconds after the question, and the view is missing
    // until about 1.05. The slow answer has to fall into that gap, so these times belong together.
    robot.stage->resizeWindow(768, 1024);
    robot.until("nobody who has all lives is offered any", [&] { return !robot.dialogs().currentDialog(); });
    EXPECT_FALSE(hasView);
}

// The session of the last player may end in the instant in which a level is tapped.
TEST(MapLogin, ALevelThatOpensForNobodyAnyMoreIsClosedBeforeItIsSeen) {
    Traveller robot({.isLoggedIn = true, .level = 12});
    robot.openMap();
    // No frame runs between showing the entry and logging out, so the dialog is asked for by a
    // player who is already leaving.
    robot.dialogs().show(EnterLevel{12});
    robot.system().getController<MobileController>()->mobile().socialLogOut();
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    robot.stage.wait(1);
    EXPECT_FALSE(robot.dialogs().currentDialog());
}
