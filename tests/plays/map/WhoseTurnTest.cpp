// What was begun in one moment comes in another, when somebody else plays or the player is elsewhere.
#include "plays/map/Traveller.h"

#include "features/home/NotEnoughResourcesDialog.h"
#include "heroes/HeroesController.h"
#include "hud/dialogs/SystemDialogs.h"
#include "server/offline/SaveEditor.h"
#include "services/MobileController.h"

namespace {

struct Wanderer : Traveller {
    using Traveller::Traveller;

    GameController& game() { return *system().getController<GameController>(); }
    HeroesController& heroes() { return *system().getController<HeroesController>(); }
    Mobile& phone() { return system().getController<MobileController>()->mobile(); }

    // A merge patch joins objects key by key but replaces arrays whole. A new profile level
    // therefore keeps the other profile fields, while a list of levels must be passed complete.
    void change(const Json& sections) {
        Json save = server().getOfflineSave();
        save.merge_patch(sections);
        changeSave(save);
    }
    // The account that waits on the server for whoever logs in.
    void expectAccountAt(int level) {
        // Must come before the login that is to find this account. Level 13, for example, gives
        // twelve won levels, 1 to 12, with one star each.
        changeOnServer([&](Json& record) {
            record["save"]["profile"].update({{"level", level}, {"life", 5}, {"max_life", 5}});
            // The list is emptied first, so that levels already in the record don't appear twice.
            record["save"]["user_levels"] = Json::array();
            for (int won = 1; won < level; ++won)
                record["save"]["user_levels"].push_back({{"level", won}, {"score", 5000}, {"stars", 1}});
        });
    }
    // Adds levels 10001 to 10005 to a copy of the levels already won, since change would otherwise
    // replace those. The chest test calls it before the map opens, so that the map is built with
    // the path won. A second call would add the five again.
    void winFirstSecretPath() {
        Json won = server().getOfflineSave()["user_levels"];
        for (int level = 10001; level <= 10005; ++level)
            won.push_back({{"level", level}, {"score", 5000}, {"stars", 2}});
        change({{"user_levels", won}});
    }
    // Starts the level through the controller, past the map's point and the entry dialog, and
    // returns once moves are allowed.
    void begin(int level) {
        game().startGame(level);
        until("the level begins", [this] { return this->level() && isResting() && canMove(); });
    }
    void runOutOfMoves() {
        level()->board()->model().setCount(1);
        play(1);
        await<OutOfMoves>("more moves are offered");
    }
};

}

TEST(WhoseTurn, TheCatsLessonIsForWhoeverOpenedTheChestAndOnlyOnTheMap) {
    {
        // The inner block ends this robot before the second one starts. Here the guest opens the
        // chest and the account takes over during the lesson, which must not go on for the
        // account.
        Wanderer robot({.level = 7});
        robot.expectAccountAt(7);
        robot.winFirstSecretPath();
        robot.openMap();
        robot.press("ChestLocation1");
        robot.stage.wait(0.3);
        EXPECT_TRUE(robot.lessons().hasAnyTutorial());
        robot.stage.tap(robot.placeOf("BtnFb"));
        robot.until("the account plays", [&] { return robot.isLoggedIn(); });
        robot.stage.wait(5);
        EXPECT_FALSE(robot.lessons().hasAnyTutorial());
    }
    Wanderer robot({.isLoggedIn = true, .level = 7});
    robot.winFirstSecretPath();
    robot.openMap();
    // The chest's answer takes three seconds, and by then the player should be inside level 2. The
    // four seconds waited there let it arrive where no lesson may begin.
    robot.spoil("resource/openchest", {.kind = Fault::SLOW, .seconds = 3});
    robot.press("ChestLocation1");
    robot.press("Point_2");
    robot.await<EnterLevel>("the level is offered");
    robot.press("BtnNext");
    robot.until("the level begins", [&] { return robot.level() && robot.isResting() && robot.canMove(); });
    robot.stage.wait(4);
    EXPECT_FALSE(robot.lessons().hasAnyTutorial());
    // A lesson that had started unseen could hold the keys back, so the back key is tried as well.
    robot.pressBack();
    robot.await<LeaveLevel>("the back key works");
}

TEST(WhoseTurn, ALostLevelIsLostOnceAndIsPlayedAgainWithAHeroWhomThePlayerHas) {
    Wanderer robot({.level = 20});
    // The guest is at level 20 and can choose the girl, while the account is only at 13. That is
    // far enough to replay level 12 but, as the cat below shows, not to keep her.
    robot.expectAccountAt(13);
    robot.openMap();
    robot.heroes().setActivatedHero("girl");
    robot.begin(12);
    robot.runOutOfMoves();
    robot.press("BtnClose");
    robot.await<Defeat>("the level is lost");
    // The login happens on top of the defeat dialog, so the replay that follows belongs to another
    // player than the one who lost.
    robot.logIn("BtnSocialFb");
    robot.press("BtnReplay");
    robot.until("it begins anew", [&] { return robot.level() && robot.isResting() && robot.canMove(); });
    EXPECT_EQ(robot.heroes().getActivatedHero(), "cat");

    // The rest of the game is offered instead of a login, and the lost level waits for the player's answer.
    robot.phone().socialLogOut();
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    robot.runOutOfMoves();
    robot.press("BtnClose");
    robot.await<Defeat>("the level is lost");
    // Switched on only now, so that both games before it run with the full content and just the
    // login button meets the change.
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(true);
    robot.press("BtnSocialFb");
    robot.await<LoadOriginContent>("the rest is offered");
    robot.look("content_offered_over_a_lost_level");
    // The first close takes away only the offer and uncovers the defeat, and the second one
    // answers the defeat and leads to the map.
    robot.press("BtnClose");
    robot.await<Defeat>("the level can still be played again");
    robot.press("BtnClose");
    robot.arrive<Lobby>("the map is there");
    // The flag is set by a static call and not through this robot, so it is put back before the
    // test ends.
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(false);
}

TEST(WhoseTurn, ALostLevelCannotBeLeftWhileAFriendIsAsked) {
    Wanderer robot({.isLoggedIn = true, .level = 12});
    robot.change({{"prefail_request", 1}});
    robot.begin(12);
    robot.runOutOfMoves();
    // This player has no early registration, so the button turns to a friend and not to a video,
    // and it is the friend's request that is slowed.
    robot.spoil("facebook/", {.kind = Fault::SLOW, .seconds = 6});
    robot.press("BtnAsk");
    // Both presses of the back key, at once and two seconds later, fall within the six seconds of
    // the request. Together they must lose the level once and not open the question about leaving
    // it.
    robot.pressBack();
    robot.stage.wait(2);
    robot.pressBack();
    robot.await<Defeat>("the level is lost");
    EXPECT_FALSE(robot.dialogs().checkShowing<LeaveLevel>());
}

TEST(WhoseTurn, NobodyIsOfferedTheSkillsOfHeroesWhomTheyLack) {
    Wanderer robot({.level = 20});
    robot.expectAccountAt(2);
    robot.openMap();
    // The guest at level 20 is shown the girl's dialog, and then an account at level 2 logs in
    // over it. The dialog must go with the guest.
    robot.open(HeroLevelUp{HeroTypes::GIRL_ID, 1, true});
    robot.logIn("ButtonEnerSocial");
    robot.stage.wait(3);
    EXPECT_FALSE(robot.dialogs().currentDialog());
    // Asking for the girl's skills directly must be refused too, so the rule does not depend on
    // how the dialog is reached.
    robot.dialogs().show(HeroSkills{HeroTypes::GIRL_ID});
    EXPECT_FALSE(robot.dialogs().checkShowing<HeroSkills>());
}

TEST(WhoseTurn, WhatOnePlayerHasBoughtTeachesNoHeroOfTheNext) {
    Wanderer robot({.isLoggedIn = true, .level = 20, .coins = 10'000});
    robot.openMap();
    robot.open(HeroSkills{HeroTypes::GIRL_ID});
    robot.press("BtnSkillUp");
    robot.await<NotEnoughResources>("resources are missing");
    // The purchase is held for five seconds, so that the buyer is gone before it is answered and a
    // guest is playing when the skill would be learned.
    robot.spoil("shop/buymultiple", {.kind = Fault::SLOW, .seconds = 5});
    robot.press("BtnSkillUpMoney");
    robot.phone().socialLogOut();
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    // The guest gets the level and the resources that learning the skill could use. Without them a
    // wrongly taught skill might fail for lack of means, and the test would pass for the wrong
    // reason.
    robot.change({{"profile", {{"level", 20}}}});
    robot.server().change([](SaveEditor& save) {
        for (int resource : {1, 2, 3, 6})
            save.addResource(resource, 1000);
    });
    // Taken before the purchase is answered and compared after eight seconds, which outlast its
    // delay of five. Any resource spent on the guest's behalf would show.
    const Json resources = robot.server().getOfflineSave()["resources"];
    robot.stage.wait(8);
    EXPECT_EQ(robot.server().getOfflineSave()["resources"], resources);
}

TEST(WhoseTurn, PowerThatWasBoughtWaitsForItsVillainAndItsBuyer) {
    Wanderer robot({.isLoggedIn = true, .level = 15, .coins = 500});
    robot.openMap();
    robot.press("Point_15");
    robot.await<EnterBossLevel>("the villain waits");
    robot.spoil("shop/buy", {.kind = Fault::SLOW, .seconds = 3});
    robot.press("BtnStartBoss_2");
    // The dialog is left while the purchase is still under way. It is paid for all the same, which
    // the lower number of coins confirms after the wait.
    robot.pressBack();
    robot.stage.wait(5);
    robot.mend();
    const int coins = robot.me().coins();
    EXPECT_LT(coins, 500);

    // Begins a level, reads the added points while it runs, and returns to a map without dialogs,
    // so that calls can follow one another.
    const auto powerIn = [&](int level) {
        robot.begin(level);
        const int power = robot.heroes().getCountAddingScorePoints();
        robot.game().exitGame();
        robot.arrive<Lobby>("the map is back");
        robot.closeDialogs();
        return power;
    };
    EXPECT_EQ(powerIn(14), 0) << "no other level uses it up";
    robot.phone().socialLogOut();
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    // The guest is raised to level 15 to meet the same villain, so that only the player differs
    // from the buyer's case.
    robot.change({{"profile", {{"level", 15}}}});
    EXPECT_EQ(powerIn(15), 0) << "nor does another player";

    robot.phone().socialLogIn("fb");
    robot.until("the buyer is back", [&] { return robot.isLoggedIn(); });
    robot.stage.wait(2);
    robot.closeDialogs();
    robot.press("Point_15");
    robot.await<EnterBossLevel>("the villain waits");
    // The same button that took the coins before now uses the power already paid for: 20 points
    // are added and the coins stay as they were.
    robot.press("BtnStartBoss_2");
    robot.until("the level begins", [&] { return robot.level() && robot.isResting(); });
    EXPECT_EQ(robot.heroes().getCountAddingScorePoints(), 20);
    EXPECT_EQ(robot.me().coins(), coins);
    robot.game().exitGame();
    robot.arrive<Lobby>("the map is back");
    robot.closeDialogs();
    // Meeting the villain uses the power up even though the level was left unfinished, so the next
    // entry has none.
    EXPECT_EQ(powerIn(15), 0) << "they have met";
}

TEST(WhoseTurn, AnOpenEntryWhoseEndlessLivesHaveEndedOffersLivesAndANoticeHoldsNothingBack) {
    Wanderer robot({.level = 12});
    robot.openMap();
    robot.dialogs().show(Disconnected{});
    robot.until("the notice is there", [&] { return robot.isTold<Disconnected>(); });
    robot.stage.tap(robot.placeOf("Point_12"));
    // The tap goes through while the notice is up, and the short limit of 1.5 keeps the test from
    // passing merely because the notice has gone by itself.
    robot.until("the level is offered", [&] { return robot.sees<EnterLevel>(); }, 1.5);
    robot.press("BtnClose");

    // With no ordinary lives left, only the endless ones open the entry, and they end in five
    // seconds. Six seconds later the entry is still open, so lives have to be checked again when
    // the level is started.
    robot.change({{"profile", {{"life", 0}, {"infinite_life_expires", DateUtil::unixTime() + 5}}}});
    robot.press("Point_12");
    robot.await<EnterLevel>("the level is offered");
    robot.stage.wait(6);
    robot.press("BtnNext");
    robot.await<BuyLife>("lives are offered");
    EXPECT_FALSE(robot.level());
}
