// What friends and another phone of the same account do while the game is open.
#include "features/prompts/InactiveController.h"
#include "plays/friends/FriendlyRobot.h"
#include "services/MobileController.h"
#include "social/FriendsController.h"

namespace {

// Changes the server's record while a game is running and checks when the game notices and what it
// then shows. The extra methods let the game sleep, win a level, or let another player or phone
// win one. A test alters the record first and then gives the game a reason to ask, such as waking,
// a refused purchase or a request for the profile, because until then it goes on with its old
// values. Several tests also count the logins and questions, so that catching up does not turn
// into constant asking.
struct Witness : FriendlyRobot {
    explicit Witness(const TemporaryFolder& folder, RobotSetup setup = {.isLoggedIn = true, .level = 7})
        : FriendlyRobot(folder.path, std::move(setup)) {
        system().getController<InactiveController>()->setInactiveTime(3600); // it offers something else
    }

    bool isMailAnnounced() { return find(*stage, "BtnMailInPanel") != nullptr; }
    // The time is skipped while the stage is inactive, so the game meets the whole gap at once
    // when it wakes and not second by second.
    void sleep(int64_t seconds) {
        stage->setActive(false);
        skipTime(seconds);
        stage->setActive(true);
    }
    void win(int level, int points) {
        dialogs().show(EnterLevel{level});
        until("the level is offered", [this] { return sees<EnterLevel>(); });
        stage.wait(1);
        press("BtnNext");
        // The level must have been built and come to rest before it can be declared won.
        until("the level begins", [this] { return this->level() && isResting(); });
        system().getController<GameController>()->gameWin(points, 1);
        await<Victory>("the victory is told");
        dialogs().currentDialog()->hide();
        // Further dialogs, about a beaten record or an overtaken friend, can follow the victory,
        // so they get time to appear before the caller looks.
        stage.wait(3);
    }
    // Another phone of the same player or a friend's has played.
    void play(const std::string& id, int level, int score) {
        backstage().players().change(id, [&](Json& record) {
            Json& save = record["save"];
            // Playing an old level again must not move anyone back: at level 9 a win in level 7
            // leaves 9, while a win in level 11 leads to 12.
            save["profile"]["level"] = std::max(save["profile"]["level"].get<int>(), level + 1);
            // The earlier result of this level goes first, so that one entry per level remains.
            // The new score replaces it even when it is lower.
            std::erase_if(save["user_levels"].get_ref<Json::array_t&>(),
                          [&](const Json& win) { return win["level"] == level; });
            save["user_levels"].push_back({{"level", level}, {"score", score}, {"stars", 3}});
        });
    }
};

TEST(Meanwhile, ALifeFromAFriendIsAnnouncedToWhoeverWaitsForOne) {
    for (const bool sleeps : {false, true}) {
        SCOPED_TRACE(sleeps);
        TemporaryFolder folder;
        Witness robot(folder);
        robot.setLives(0);
        robot.system().getController<FriendsController>()->send(RequestType::LIFE_ASK, {"gretel"});
        robot.stage.wait(2);
        EXPECT_FALSE(robot.isMailAnnounced());
        if (sleeps)
            robot.sleep(15);
        // Waking makes the game ask at once, so 2 is enough there. A game that stays awake finds
        // the letter in its own time.
        robot.until("the letter is announced", [&] { return robot.isMailAnnounced(); }, sleeps ? 2 : 70);
        robot.look("meanwhile_letter");

        const int asked = robot.backstage().traffic().questions();
        robot.stage.wait(60);
        EXPECT_LT(robot.backstage().traffic().questions() - asked, 10);
        EXPECT_EQ(robot.errors(), "");
    }
}

TEST(Meanwhile, TheNextLifeComesAlsoFromAServerThatHasNotSaidWhen) {
    TemporaryFolder folder;
    Witness robot(folder);
    // The deed is really carried out and only its answer is altered: no time for the next life,
    // and none left. Answers without a profile pass unchanged.
    robot.backstage().traffic().setManner([](const auto&, const Json&, const auto& carryOut) {
        Json answer = carryOut();
        if (Json& data = answer["data"]; data.contains("profile")) {
            data.erase("time_life_recover");
            data["profile"].update({{"life", 0}, {"life_time", 0}});
        }
        return backstage::Reply{answer};
    });
    robot.system().getController<PlayerController>()->getUserProfile();
    robot.stage.wait(20);
    EXPECT_EQ(robot.me().lifeCount(), 0);
    robot.backstage().traffic().setManner(nullptr);
    // The server's own record has 5 lives all along, so one unaltered answer is enough to show
    // them.
    robot.until("the game has asked again", [&] { return robot.me().lifeCount() == 5; }, 40);
}

TEST(Meanwhile, WhatAnotherPhoneHasSpentIsSeenWhenTheServerRefusesADeed) {
    TemporaryFolder folder;
    Witness robot(folder, {.isLoggedIn = true, .level = 12, .coins = 1000});
    robot.changeOnServer([](Json& record) { record["save"]["profile"]["coins"] = 3; });
    robot.play(backstage::PLAYER, 18, 5000);
    const size_t logins = robot.calls("auth").size();
    robot.open(BuyVip{});
    // The game still believes in its 1000 coins and sends the purchase. The refusal makes it log
    // in anew, and only then does it see the 3 coins.
    robot.pressAndWait("BtnBuyVip");
    EXPECT_EQ(robot.me().coins(), 3);
    EXPECT_EQ(robot.me().level(), 19);
    robot.look("meanwhile_spent");
    robot.press("BtnBuyVip");
    robot.until("coins are offered", [&] { return robot.sees<CashShop>(); });
    // The second press is decided by the 3 coins now known, so it needs no further login.
    EXPECT_EQ(robot.calls("auth").size(), logins + 1);
}

TEST(Meanwhile, WhoeverLooksInForAMomentNowAndThenSeesWhatIsTrue) {
    TemporaryFolder folder;
    Witness robot(folder, {.isLoggedIn = true, .level = 12, .coins = 1000});
    // Five rounds, since a refresh that worked only after the first sleep would pass a single
    // check.
    for (const int coins : {900, 800, 700, 600, 500}) {
        robot.changeOnServer([coins](Json& record) { record["save"]["profile"]["coins"] = coins; });
        robot.sleep(3600);
        robot.stage.wait(5);
        EXPECT_EQ(robot.me().coins(), coins);
    }
}

TEST(Meanwhile, ALevelGoesOnWhileItsPlayerLearnsWhatIsLeft) {
    TemporaryFolder folder;
    Witness robot(folder, {.isLoggedIn = true, .level = 12, .coins = 1000});
    robot.system().getController<GameController>()->startGame(12);
    robot.until("the level begins", [&] { return robot.level() && robot.isResting() && robot.canMove(); });
    robot.changeOnServer([](Json& record) { record["save"]["profile"]["coins"] = 3; });
    robot.play(backstage::PLAYER, 18, 5000);
    robot.open(OutOfMoves{12, "plus5"});
    robot.pressAndWait("BtnBuy3");
    EXPECT_EQ(robot.me().coins(), 3);
    // The refused purchase must leave both the dialog and the level behind it standing, although
    // the player's data has been replaced.
    EXPECT_TRUE(robot.sees<OutOfMoves>());
    robot.press("BtnBuy3");
    robot.until("coins are offered", [&] { return robot.sees<CashShop>(); });
    robot.look("meanwhile_moves");
    EXPECT_TRUE(robot.level());
}

TEST(Meanwhile, ARefreshThatIsRefusedOrNotAnsweredChangesNothing) {
    for (const auto fault : {Fault::CANCELLED, Fault::FAILING, Fault::NONSENSE}) {
        SCOPED_TRACE(fault);
        TemporaryFolder folder;
        Witness robot(folder);
        const size_t logins = robot.calls("auth").size();
        robot.spoil("auth", {fault, 1});
        robot.sleep(3600);
        robot.stage.wait(3);
        // The failed login is tried once and not repeated in these seconds, and the next request
        // must work without another.
        EXPECT_EQ(robot.calls("auth").size(), logins + 1);
        robot.system().getController<PlayerController>()->getUserProfile();
        robot.stage.wait(3);
        EXPECT_TRUE(robot.isLoggedIn() && robot.screens().shows<Lobby>());
        EXPECT_EQ(robot.calls("auth").size(), logins + 1) << "the session is still open";
    }
}

TEST(Meanwhile, AFriendsRecordAndPlaceAreThoseOfTheLastFiveMinutes) {
    TemporaryFolder folder;
    Witness robot(folder, {.isLoggedIn = true, .level = 9});
    robot.play("rapunzel", 7, 1000);
    // Opening the level makes the game fetch the friends' results while Rapunzel's is still 1000.
    // Without this there would be nothing outdated to replace.
    robot.open(EnterLevel{7});
    robot.stage.wait(1);
    robot.closeDialogs();

    robot.play("rapunzel", 7, 900'000);
    robot.play("rapunzel", 11, 5000);
    // More than five minutes, 400 seconds against 300, so the 1000 may no longer be used. With it,
    // 800000 points would wrongly count as beating her 900000.
    robot.skipTime(400);
    robot.win(7, 800'000);
    EXPECT_FALSE(robot.sees<BeatFriendRecord>());
    robot.closeDialogs();
    robot.win(7, 900'000); // as many as hers
    ASSERT_TRUE(robot.sees<BeatFriendRecord>());
    const auto& beaten = robot.dialogs().currentDialog()->request().arguments<BeatFriendRecord>();
    EXPECT_EQ(beaten.levelTop->at(0)["user_id"], backstage::PLAYER);
    robot.closeDialogs();
    robot.look("meanwhile_map");
    EXPECT_EQ(robot.system().getController<PlayerController>()->getUserByID("rapunzel")->level(), 12);
}

TEST(Meanwhile, WhoeverHasWonTheLevelJustNowIsNotLeftBehind) {
    for (const bool hasWon : {false, true}) {
        TemporaryFolder folder;
        Witness robot(folder, {.isLoggedIn = true, .level = 9}); // where Rapunzel stands
        // Her win takes her from 9 to 10, where the player arrives as well, so nobody is
        // overtaken. Without it she stays at 9 and is passed.
        if (hasWon)
            robot.play("rapunzel", 9, 5000);
        robot.win(9, 4000);
        EXPECT_EQ(robot.sees<OvertakeFriend>(), !hasWon);
    }
}

}
