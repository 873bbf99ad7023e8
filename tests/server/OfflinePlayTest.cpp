/*
 * Plays as a guest whose requests are answered on the device, and checks both the answers and the
 * save they leave behind. Requests go in through ask, save() shows the result, and win and lose
 * play out whole levels. Tests let time pass by adding to `time`, and some call restart so that
 * what they find has come through the stored save. Many checks rest on two numbers: a guest has at
 * most five lives, and a lost one takes 1500 seconds to return.
 */
#include "server/GameServerForTests.h"
#include "server/Timestamp.h"

namespace {

struct OfflinePlayTest : ServerTest {
    OfflinePlayTest() {
        open();
        authorize("no");
    }
    // This reads the save as it stands. Tests that have moved the time send a request such as
    // auth/getprofile first, so that the lives due by then are counted.
    int lives() { return ObjectUtil::integer(save()["profile"], "life"); }
    int untilNextLife() { return ObjectUtil::integer(save(), "time_life_recover"); }
    // A lost level costs one life, taken at its start. The two lists belong together by position:
    // 30 goes to skill 5 and 999 to skill 6.
    void lose(int level) {
        ask("level/start", {{"id", level}});
        ask("level/end", {{"id", level}, {"complete", 0}, {"skill_id", "5;6"}, {"count", "30;999"}});
    }
};

TEST_F(OfflinePlayTest, AGuestWinsAndFindsItAgain) {
    EXPECT_EQ(ask("level/start", {{"id", 1}})["profile"]["life"], 4);
    Json answer = win(1, 1200);
    EXPECT_EQ(answer["profile"]["life"], 5);
    EXPECT_EQ(answer["profile"]["level"], 2);
    EXPECT_TRUE(answer["_emulated_"]);
    win(1, 800);
    win(20001);
    restart();
    // The score of 800 doesn't replace the better 1200. Level 20001 is recorded too, but the
    // player's own level stays at 2.
    EXPECT_EQ(levelsOf(save()), "1:1200 20001:1000");
    EXPECT_EQ(save()["profile"]["level"], 2);
}

TEST_F(OfflinePlayTest, LivesGoAndComeBackWithTime) {
    lose(1);
    EXPECT_EQ(save()["color_skills"]["5"], 30);
    // The 999 is cut down to 270, while the 30 for the other skill is kept as it is.
    EXPECT_EQ(save()["color_skills"]["6"], 270);
    for (int level = 2; level <= 5; ++level)
        lose(level);
    EXPECT_EQ(ask("level/start", {{"id", 1}}), "no life");
    EXPECT_EQ(untilNextLife(), 1500);

    struct {
        int seconds, lives, next;
    } const cases[] = {{1499, 0, 1}, {1, 1, 1500}, {3100, 3, 1400}, {-900'000, 3, 1500}, {900'000, 5, 0}};
    // The steps add up. After 1499 seconds one is missing, and the next brings the first life.
    // 3100 more bring two lives and leave 100 towards another, so 1400 remain. A clock set back
    // takes no life away and starts the wait at 1500 again, and a long time fills up to five, with
    // nothing left to wait for.
    for (auto& expected : cases) {
        time += expected.seconds;
        restart(); // the time counts whether the game runs or not
        ask("auth/getprofile");
        EXPECT_EQ(lives(), expected.lives) << "after " << expected.seconds;
        EXPECT_EQ(untilNextLife(), expected.next) << "after " << expected.seconds;
    }
}

// No server ever confirms what a guest has done, and the win is taken back and told anew when its level ends.
TEST_F(OfflinePlayTest, AWinBringsOneLifeHoweverLongAGuestHasPlayed) {
    for (int round = 0; round < 4; ++round) {
        for (int level = 1; level <= 5; ++level)
            lose(level);
        // 7500 seconds bring back all five lives, so each round begins full and the guest's
        // history grows by five losses.
        time += 5 * 1500;
    }
    for (int level = 1; level <= 4; ++level)
        lose(level);
    ASSERT_EQ(lives(), 1);
    // The win is kept first and then reported by win(1). Together they may add one life to the one
    // that is left, so it is 2 after both steps.
    manager->keepWin({{"id", 1}, {"score", 1000}, {"stars", 1}});
    EXPECT_EQ(lives(), 2);
    win(1);
    EXPECT_EQ(lives(), 2);
    EXPECT_EQ(untilNextLife(), 1500);
}

TEST_F(OfflinePlayTest, AWinCostsNoLivesWhenTheClockHasFallenBehind) {
    for (int level = 1; level <= 4; ++level)
        lose(level);
    time += 86400;
    ask("auth/getprofile");
    // The clock now stands a day before the losses. Their lives had already come back by then, and
    // retelling the win must not take them away again.
    time -= 2 * 86400;
    restart();
    ask("level/start", {{"id", 1}});
    manager->keepWin({{"id", 1}, {"score", 1000}, {"stars", 1}});
    win(1);
    EXPECT_EQ(lives(), 5);
}

// Else the server would take them twice, since the next letter brings the rest.
TEST_F(OfflinePlayTest, ALetterWithTheOldestDeedsCountsNoLaterOnes) {
    const Json shop = Json::array();
    SaveBook book(manager->offlineGameModel(), {}, shop);
    for (int lost = 0; lost < 510; ++lost) {
        // The first 508 losses are 1600 seconds apart, so each life is back before the next one
        // goes. The last two come at the same moment as the one before them, which leaves 5 - 3 =
        // 2 lives.
        time += lost < 508 ? 1600 : 0;
        book.enter([](SaveEditor& save) {
            save.takeLife();
            save.startRefill();
        });
    }
    ASSERT_EQ(lives(), 2);
    const SaveBook::Letter letter = book.letter();
    EXPECT_EQ(letter.numbers.size(), 500u);
    // The letter carries the 500 oldest of 510 losses. Their lives have all returned, so it says 5
    // although the save itself says 2.
    EXPECT_EQ(letter.save["profile"]["life"], 5);
}

TEST_F(OfflinePlayTest, AGuestsSaveDoesNotGrowWithEveryRun) {
    for (int run = 0; run < 20; ++run) {
        restart();
        authorize("no");
        ask("level/start", {{"id", 1}});
        manager->keepWin({{"id", 1}, {"score", 1000}, {"stars", 1}});
        win(1);
    }
    // Twenty runs with one win each must not leave twenty entries.
    EXPECT_LT(save()["entries"].size(), 3);
}

TEST_F(OfflinePlayTest, InfiniteLivesAreNotSpent) {
    manager->saveOfflineSave(
        {{"profile", {{"life", 0}, {"max_life", 5}, {"infinite_life_expires", time + 60}}}});
    // The start succeeds with no life at all and takes none. At exactly the second of expiry, 60
    // later, the endless lives are already over.
    EXPECT_EQ(ask("level/start", {{"id", 1}})["profile"]["life"], 0);
    time += 60;
    EXPECT_EQ(ask("level/start", {{"id", 1}}), "no life");
}

TEST_F(OfflinePlayTest, TheOpenChestsAreThoseOfTheSave) {
    const Json chests = Json::parse(R"([{"location": 2, "timeout": 0}])");
    manager->saveOfflineSave({{"open_chests", chests}});
    EXPECT_EQ(ask("resource/getchests")["open_chests"], chests);
}

TEST_F(OfflinePlayTest, TheTimeIsThatOfNowAndNotOfTheSave) {
    // The price is 0 so that a guest without coins can buy.
    manager->setShopItems({{{"type", "booster"}, {"id", 1}, {"name", "bow"}, {"price", 0}}});
    manager->saveOfflineSave({{"time", time - 7 * 86400}});
    EXPECT_EQ(ask("shop/buy", {{"type", "booster"}, {"id", 1}})["time"], time);
}

TEST_F(OfflinePlayTest, WhatNobodyAnswersEndsWithAnError) {
    EXPECT_EQ(ask("event/getstatus"), "Server Response Empty");
}

TEST_F(OfflinePlayTest, SectionsReachTheirListenersBeforeTheCallback) {
    static constexpr Event<Json> PROFILE{"test_profile"}, CHARGES{"test_charges"};
    std::string story;
    server->registerServiceEvent("profile", PROFILE);
    server->registerServiceEvent("color_skills", CHARGES);
    Listener first = server->on(PROFILE, [&] { story += "profile "; });
    // The key doesn't exist, so at() throws before anything is added to the story. The error must
    // end up in the log and not keep the callback from being called.
    Listener wrong = server->on(CHARGES, [&](const Json& charges) { story += charges.at("not there"); });
    server->apiRequest("level/start", {{"id", 1}}, [&](const ServerAnswer&) { story += "callback"; });
    EXPECT_EQ(story, "profile callback");
    EXPECT_TRUE(logged.has("dispatchEventContainingData Error"));
}

}
