/*
 * Checks how a player's own data, friends and countdowns take shape from the sections of a server
 * answer. The tests pass sections as Json to the connection's dispatch, which stands in for a real
 * answer, and then read the player model or note the events it sends. The fixture moves the clock
 * by hand, so countdowns run without real waiting. Sections told one after another build on the
 * same player until changePlayer brings in another one.
 */
#include "player/PlayerController.h"

#include "core/SystemManager.h"
#include "server/GameServerForTests.h"

namespace {

struct PlayerControllerTest : ServerTest {
    PlayerControllerTest() {
        open();
        systemManager.initialize();
        systemManager.registerController(std::make_shared<ServerConnection>(manager));
        // players() and tell() find both controllers in the manager by type and dereference the
        // result, so both have to be registered before a test body runs.
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
    }
    // As if an answer had brought them.
    void tell(const Json& sections) {
        systemManager.getController<ServerConnection>()->dispatchSections(sections);
    }
    // Goes second by second because the countdown test expects a tick for each one, which a single
    // jump of the clock would not show. time moves along with clock, since the tests build the
    // server's timestamps from it.
    void pass(int seconds) {
        for (; seconds > 0; --seconds) {
            ++time;
            clock.advance(1);
        }
    }

    SystemManager systemManager{clock};
    PlayerController& players() { return *systemManager.getController<PlayerController>(); }
    MePlayerModel& me() { return players().mePlayerModel(); }
};

TEST_F(PlayerControllerTest, AProfileThatCantBeReadAndAPlayerWithoutAnIdAreReported) {
    // The level is text that holds no number, so reading the profile fails and is logged instead
    // of thrown at the caller.
    tell({{"profile", {{"level", "once upon a time"}}}});
    EXPECT_TRUE(logged.has("[ERROR] playerController"));
    // An empty object has no id to tell the player by.
    players().changePlayer(Json::object(), {});
    EXPECT_TRUE(logged.has("[ERROR] userIdIsNull"));
}

TEST_F(PlayerControllerTest, AGameThatWasStartedTwiceAsksNothingMore) {
    ServerConnection& connection = *systemManager.getController<ServerConnection>();
    connection.duplicateGameStarted();
    players().getUserProfile();
    EXPECT_TRUE(logged.has("the profile is not asked for"));
    // Nothing moves the clock or brings an answer before isRefused is read, so the refusal has to
    // reach the callback before apiRequest returns.
    bool isRefused = false;
    connection.apiRequest("level/start", {{"id", 1}},
                          [&](const ServerAnswer& answer) { isRefused = !answer.ok(); });
    EXPECT_TRUE(isRefused);
}

TEST_F(PlayerControllerTest, ThePlayerIsWhatTheServerSays) {
    int updates = 0, coins = 0;
    Listener updated = players().on(PlayerController::ME_UPDATED, [&] { ++updates; });
    Listener paid = me().on(MePlayerModel::COINS_UPDATED, [&](int now) { coins = now; });
    // The level comes as text and is still read as the number 7. Registration lies 50 seconds
    // before the told time, which gives the 50 below. jammed_help stands beside the profile, yet
    // ends up in the same model.
    tell({{"profile",
           {{"level", "7"},
            {"coins", 120},
            {"life", 3},
            {"max_life", 5},
            {"paid", 1},
            {"vip_type", 3},
            {"register", time - 50}}},
          {"time", time},
          {"jammed_help", 1}});
    EXPECT_EQ(me().level(), 7);
    EXPECT_EQ(coins, 120);
    EXPECT_TRUE(me().isCanBuy(120) && !me().isCanBuy(121));
    EXPECT_TRUE(me().isVIP() && me().hasRealCashPayment() && me().hasLife());
    EXPECT_EQ(me().timeSinceRegistrationSec(), 50);
    EXPECT_EQ(me().jammedHelp, 1);
    // Seven profile fields and two more sections came in one answer, and still one update is sent.
    EXPECT_EQ(updates, 1);

    // Level 8 is fine by itself, but the coins are not a number. The profile is taken whole or not
    // at all, so the level stays 7.
    tell({{"profile", {{"level", 8}, {"coins", "plenty"}}}});
    EXPECT_EQ(me().level(), 7) << "half of a wrong profile was taken";
    // Fields left out of a later profile differ: level, lives and the payment keep their values,
    // while a missing vip_type ends the VIP state.
    tell({{"profile", {{"coins", 90}}}});
    EXPECT_EQ(me().level(), 7);
    EXPECT_EQ(me().lifeCount(), 3);
    EXPECT_FALSE(me().isVIP());
    EXPECT_TRUE(me().hasRealCashPayment());

    // The next profile says nothing about payment, so the flag can only have been cleared by the
    // change of player.
    players().changePlayer({{"id", "boris"}}, {});
    tell({{"profile", {{"level", 2}, {"coins", 0}}}});
    EXPECT_FALSE(me().hasRealCashPayment()) << "somebody else has paid";
}

TEST_F(PlayerControllerTest, CountdownsTickOnceASecondAndEndOnce) {
    std::string story;
    Listener life = me().on(MePlayerModel::TIME_LIFE_RECOVER,
                            [&](int left) { story += " life " + std::to_string(left); });
    Listener infinite = me().on(MePlayerModel::INFINITY_TIME_TICK,
                                [&](int left) { story += " infinite " + std::to_string(left); });
    // Second 1 brings life 1 and infinite 2, second 2 life 0 and infinite 1, second 3 infinite 0.
    // Seconds 4 and 5 add nothing, which shows that a finished countdown stays silent.
    tell({{"profile", {{"infinite_life_expires", time + 3}}}, {"time_life_recover", 2}});
    EXPECT_TRUE(me().isInfiniteLife());
    pass(5);
    EXPECT_EQ(story, " life 1 infinite 2 life 0 infinite 1 infinite 0");
    EXPECT_FALSE(me().isInfiniteLife());
    tell({{"infinite_life_expires", time + 60}}); // the server may also tell it without a profile
    EXPECT_TRUE(me().isInfiniteLife());
}

// A server that rounds down may say 0 while it still has to give the life.
TEST_F(PlayerControllerTest, WhoWaitsForALifeNeverWaitsForNoSeconds) {
    // With 0 lives a told 0 becomes 1, while a told 7 stays 7. With 3 of 5 lives a 0 may stay,
    // because the player can already play.
    const struct {
        int lives, told, expected;
    } CASES[] = {{0, 0, 1}, {0, 7, 7}, {3, 0, 0}};
    for (const auto& [lives, told, expected] : CASES) {
        tell({{"profile", {{"life", lives}, {"max_life", 5}}}, {"time_life_recover", told}});
        EXPECT_EQ(me().timeLifeRecoverSec(), expected) << lives << " lives, " << told << " seconds";
    }
}

TEST_F(PlayerControllerTest, FriendsAreFoundByEachOfTheirIds) {
    // Ids come as numbers and as text and have to match across both: the number 2 in
    // app_friend_ids marks the friend whose id is "2". That friend is also found by the
    // token_origin "22".
    players().updateMeFromMobile(
        {{"me", {{"id", 1}, {"first_name", "Anna"}}},
         {"friends", {{{"id", "2"}, {"token_origin", "22"}, {"photo_big", "big.png"}}, {{"id", "3"}}}},
         {"app_friend_ids", {2}}});
    EXPECT_EQ(players().getUserByID("1"), &me());
    ASSERT_TRUE(players().getUserByID("22"));
    EXPECT_EQ(players().getUserByID("22")->photoURL(), "big.png");
    EXPECT_TRUE(players().getUserByID("2")->isInGame);
    EXPECT_FALSE(players().getUserByID("3")->isInGame);
    EXPECT_EQ(players().getUserByID("4"), nullptr);
    // The number, the text, the list and the null are no friends and must be passed over without
    // losing the entry after them. The social_id 3 finds the friend known as "3", and 9 belongs to
    // nobody known.
    tell({{"friends", {7, "?", {1}, nullptr, {{"social_id", 3}, {"level", 12}}, {{"social_id", 9}}}}});
    EXPECT_EQ(players().getUserByID("3")->level(), 12);
}

}
