// The game and its server, over a real connection.
#include "platform/basics/Codec.h"
#include "server/CacheService.h"
#include "server/GameServerForTests.h"
#include "server/Timestamp.h"

namespace {

// Puts remote behind the connection. The connection is opened in the constructor body, because
// remote has no address before that. A test that changes configuration afterwards has to call open
// or restart for it to count.
struct GameServerTest : ServerTest {
    GameServerTest() {
        configuration = remote.configuration();
        open();
    }

    // What the server is asked while this stands is lost on its way.
    void unplug() { remote.breaksOff = 1000; }
    // While unplugged, remote still carries out the requests that reach it, and only its answers
    // get lost. What the game tells now may therefore be known already, and the numbers of the
    // requests keep it from counting twice.
    void plugIn() {
        remote.breaksOff = 0;
        wait(20); // until the game notices
    }

    GameServerForTests remote;
};

TEST_F(GameServerTest, APlayerLogsInAndWinsALevel) {
    // This server sends its whole profile with each answer, so the key has to be kept out of the
    // save after every request and not just after the login.
    remote.player["profile"]["session_key"] = "secret";
    remote.player["profile"]["register"] = time;
    authorize("fb", "anna");
    EXPECT_EQ(manager->socialNetworkCodeAuthorized(), "fb");
    EXPECT_EQ(save()["profile"]["coins"], 70);

    EXPECT_EQ(ask("level/start", {{"id", 5}, {"level_top", Json::array()}})["profile"]["life"], 4);
    // The start took a life, 5 - 1 = 4, and the win gives it back. Winning level 5 makes the
    // player's level max(5, 6) = 6.
    EXPECT_EQ(win(5, 1500)["profile"]["level"], 6);
    EXPECT_EQ(levelsOf(save()), "4:900 5:1500");
    EXPECT_EQ(levelsOf(remote.player), "4:900 5:1500");

    std::map<std::string, std::string> sent = remote.requests().back().values;
    EXPECT_EQ(sent["social_id"], "anna");
    EXPECT_EQ(sent["session_key"], "secret");
    EXPECT_EQ(sent["act"], "level/end");
    EXPECT_EQ(save().dump().find("secret"), std::string::npos) << "the key lies on the disk";
    EXPECT_FALSE(logged.has("secret"));
}

TEST_F(GameServerTest, APaymentLeavesWithTheKeyOfTheLoginBeforeIt) {
    configuration["mobile_verify_purchase_url"] = configuration["mobile_api_url"];
    open();
    remote.player["profile"]["session_key"] = "secret";
    // Called on the manager itself, because the helper authorize would settle. The payment has to
    // be queued while the login is still unanswered and no key is known.
    manager->authorize("fb", "anna", [](const Json&) {});
    manager->verifyPurchase(Json::object(), nullptr);
    wait(1);
    // Nothing in remote answers payment/pay, and the test needs no answer. It reads what was sent.
    std::map<std::string, std::string> sent = remote.requests().back().values;
    EXPECT_EQ(sent["act"], "payment/pay");
    EXPECT_EQ(sent["session_key"], "secret");
}

TEST_F(GameServerTest, APaymentsLateAnswerTakesNothingBack) {
    TestServer store;
    store.answer("/pay",
                 {.body = R"({"data": {"status": "success", "profile": {"coins": 70}}})", .delay = 0.3});
    configuration["mobile_verify_purchase_url"] = store.address("/pay");
    open();
    authorize("fb", "anna");
    std::string status;
    manager->verifyPurchase(Json::object(), [&](const Json& answer) { status = answer["data"]["status"]; });
    // This happens while the store still holds back its answer, which takes 0.3 seconds and names
    // the 70 coins from before.
    manager->change([](SaveEditor& save) { save.addCoins(100); });
    wait(1);
    EXPECT_EQ(status, "success");
    // 70 + 100. Taking over the profile in the payment's answer would have lost the 100.
    EXPECT_EQ(save()["profile"]["coins"], 170);
}

TEST_F(GameServerTest, APaymentPassesWhatNobodyWaitsFor) {
    configuration["mobile_verify_purchase_url"] = configuration["mobile_api_url"];
    open();
    authorize("fb", "anna");
    for (int adverts = 0; adverts < 3; ++adverts)
        server->mobileApiRequest("core/auth/getpaidtype", {}, nullptr);
    manager->verifyPurchase(Json::object(), nullptr);
    settle();
    std::vector<std::string> asked;
    for (const TestRequest& request : remote.requests())
        asked.push_back(request.values.at("act"));
    // The first question about the paid type was on its way already and cannot be overtaken. The
    // payment goes ahead of the other two, which nobody waits for.
    EXPECT_EQ(asked,
              (std::vector<std::string>{"auth", "core/auth/getpaidtype", "core/auth/run", "payment/pay",
                                        "core/auth/getpaidtype", "core/auth/getpaidtype"}));
}

TEST_F(GameServerTest, ALostAnswerIsAskedForAgainAndNothingHappensTwice) {
    authorize("fb", "anna");
    remote.breaksOff = 1;
    // The server takes the life with the first request, whose answer is lost. The repetition bears
    // the same number and gets the stored answer, so the life is 4 on both sides and not 3.
    EXPECT_EQ(ask("level/start", {{"id", 5}})["profile"]["life"], 4);
    EXPECT_EQ(remote.player["profile"]["life"], 4);
}

TEST_F(GameServerTest, WhatWasPlayedWithoutAConnectionReachesTheServerLater) {
    authorize("fb", "anna");
    unplug();
    EXPECT_TRUE(ask("level/start", {{"id", 5}})["_emulated_"]);
    EXPECT_EQ(win(5)["profile"]["level"], 6);
    // What was played has to survive on the disk, since the new manager knows nothing else of the
    // win of level 5.
    restart();
    authorize("fb", "anna");
    EXPECT_EQ(win(6)["profile"]["level"], 7);

    remote.player["user_levels"].push_back({{"level", 30001}, {"score", 5}}); // won on another device
    plugIn();
    // The server adds the two wins from the phone to a list that has changed meanwhile, and the
    // phone takes over 30001 from it. Neither list may replace the other.
    EXPECT_EQ(levelsOf(remote.player), "4:900 5:1000 6:1000 30001:5");
    EXPECT_EQ(levelsOf(save()), "4:900 5:1000 6:1000 30001:5");
    EXPECT_EQ(remote.player["profile"]["level"], 7);
}

TEST_F(GameServerTest, CoinsThatWerePaidForOutliveAnOlderAnswer) {
    authorize("fb", "anna");
    // This was asked for before the coins were given, so its answer knows nothing of them, and the
    // callback cuts the connection right after it. The save must still show 70 + 135 = 205.
    server->apiRequest("level/start", {{"id", 5}}, [this](const ServerAnswer&) { unplug(); });
    EXPECT_TRUE(manager->give("order", [](SaveEditor& save) { save.addCoins(135); }));
    wait(2);
    EXPECT_EQ(save()["profile"]["coins"], 205);
    plugIn();
    EXPECT_EQ(remote.player["profile"]["coins"], 205);
    EXPECT_EQ(ask("level/start", {{"id", 5}})["profile"]["coins"], 205);
}

TEST_F(GameServerTest, CoinsOfTwoSavesOnTheirWayCountOnce) {
    authorize("fb", "anna");
    std::vector<int> seen;
    for (const int coins : {135, 25, 50}) {
        manager->change([=](SaveEditor& save) { save.addCoins(coins); });
        server->apiRequest("level/gettop", {{"id", 1}}, [&](const ServerAnswer& answer) {
            seen.push_back(answer.data["profile"]["coins"]);
        });
    }
    wait(2);
    // All three changes are in the save before the first answer is read, so even that one has to
    // show 280. The server hears of them in steps, and what it has already confirmed must not be
    // added to its answer again.
    EXPECT_EQ(seen, std::vector(3, 70 + 135 + 25 + 50));
    EXPECT_EQ(remote.player["profile"]["coins"], 280);
    EXPECT_FALSE(save().contains("entries"));
}

TEST_F(GameServerTest, TwoDevicesAddUp) {
    authorize("fb", "anna");
    unplug();
    ask("level/start", {{"id", 5}});
    win(5);
    manager->change([](SaveEditor& save) {
        saveSections::list(save.sections(), "open_chests").push_back({{"location", 1}, {"timeout", -1}});
    });
    remote.player["open_chests"] = {{{"location", 2}, {"timeout", -1}}};
    remote.player["profile"]["coins"] = 205; // bought on the other device, which also lost a level
    // Lowered from what the server has now, because it may have carried out the start whose answer
    // was lost. Start and win cancel each other out, so the level lost on the other device leaves
    // 5 - 1 = 4.
    Json& lives = remote.player["profile"]["life"];
    lives = lives.get<int>() - 1;
    plugIn();
    EXPECT_EQ(save()["profile"]["coins"], 205);
    EXPECT_EQ(save()["profile"]["life"], 4);
    EXPECT_EQ(save()["profile"]["level"], 6);
    EXPECT_EQ(remote.player["open_chests"].size(), 2) << "a chest could be opened again";
    for (const char* key : {"coins", "life", "level"})
        EXPECT_EQ(remote.player["profile"][key], save()["profile"][key]) << key;
}

TEST_F(GameServerTest, WhatTwoDevicesDoAtOnceHappensOnce) {
    // The next level costs 5 of resource 7, which turns the 9 below into 4.
    const Json heroes = Json::parse(R"([{"id": 1, "level": 1, "resources": {"2": {"7": 5}}}])");
    authorize("fb", "anna");
    manager->saveOfflineSave({{"heroes", heroes}, {"resources", {{"7", 9}}}});
    unplug();
    EXPECT_EQ(ask("heroes/levelup", {{"heroes_id", 1}})["resources"]["7"], 4);
    // The server now has the hero at level 2 and the price paid. Charging for this phone's entry
    // once more would take 5 from the remaining 4.
    remote.player.update({{"heroes", save()["heroes"]}, {"resources", {{"7", 4}}}}); // by the other device
    plugIn();
    EXPECT_EQ(save()["resources"]["7"], 4);
    EXPECT_EQ(remote.player["resources"]["7"], 4);
    EXPECT_EQ(save()["heroes"][0]["level"], 2);
}

TEST_F(GameServerTest, OfTwoDevicesTheLongerTicketCounts) {
    authorize("fb", "anna");
    unplug();
    // This question meets the lost connection first, so the changes that follow are made offline.
    ask("level/gettop", {{"id", 1}});
    manager->change([](SaveEditor& save) {
        save.setVip(3, 300);
        save.addEndlessLives(900);
    });
    // Both tickets here outlast those of the phone: 9000 seconds against 300, and 8000 against
    // 900. The VIP type has to come along with the longer time, 30 and not 3.
    const Json bought = {
        {"vip_type", 30}, {"vip_expires", time + 9000}, {"infinite_life_expires", time + 8000}};
    remote.player["profile"].update(bought);
    plugIn();
    for (const auto& [key, value] : bought.items()) {
        EXPECT_EQ(remote.player["profile"][key], value) << key;
        EXPECT_EQ(save()["profile"][key], value) << key;
    }
}

TEST_F(GameServerTest, WhatOneGetsOnceIsThereOnceAndForWhoeverGotIt) {
    const auto buy = [this](const PlayerID& player) {
        return manager->give("order", [](SaveEditor& save) { save.addCoins(135); }, player);
    };
    authorize("fb", "anna");
    const PlayerID anna = manager->player();
    authorize("no");
    // The guest is playing, so the purchase goes into the save of the player it is meant for, and
    // the guest's coins stay at 0.
    EXPECT_TRUE(buy(anna));
    EXPECT_EQ(save()["profile"]["coins"], 0);
    authorize("fb", "anna");
    wait(1);
    // The same order again. It reports success, because the player has the coins, but adds
    // nothing: 70 + 135 = 205.
    EXPECT_TRUE(buy(anna));
    EXPECT_EQ(save()["profile"]["coins"], 205);
    EXPECT_EQ(remote.player["profile"]["coins"], 205);

    Machine::current().storage.pretendFreeSpace(0);
    // What cannot be stored must not be reported as given. The false leaves the order open, so the
    // same name counts when it is given again: 205 + 100 = 305.
    EXPECT_FALSE(manager->give("second", [](SaveEditor& save) { save.addCoins(100); }));
    EXPECT_EQ(save()["profile"]["coins"], 205);
    Machine::current().storage.pretendFreeSpace(std::nullopt);
    EXPECT_TRUE(manager->give("second", [](SaveEditor& save) { save.addCoins(100); }));
    EXPECT_EQ(save()["profile"]["coins"], 305);
}

TEST_F(GameServerTest, ABrokenServerRefusesNothing) {
    authorize("fb", "anna");
    int lives = 5;
    for (const auto& [status, body] :
         {std::pair(500, R"({"error": "no"})"), {403, R"({"message": "Forbidden"})"}}) {
        remote.status = status;
        // With a lie the server does not carry out the start. It learns of it later, from the
        // entries of the save.
        remote.lie = body;
        EXPECT_TRUE(ask("level/start", {{"id", 5}})["_emulated_"]) << body;
        remote.status = 200;
        remote.lie.clear();
        wait(30);
        // The expected number falls by one in each round, 4 and then 3. Time stands still during
        // wait, so no life can come back in between.
        EXPECT_EQ(remote.player["profile"]["life"], --lives) << "it is told without another request";
    }
}

// Else the list would grow with every look at the map.
TEST_F(GameServerTest, WhatWasNeverSentAndChangesNothingIsNotTold) {
    authorize("fb", "anna");
    unplug();
    ask("level/gettop", {{"id", 1}});
    EXPECT_FALSE(save().contains("entries")) << "it only reads";
    plugIn();
    unplug();
    ask("event/acceptreward"); // the server may have heard of this one
    // The game knows by now that it is offline and does not send these three. There is no event,
    // so they change nothing either, and the entry of the first one stays alone.
    for (int time = 0; time < 3; ++time)
        ask("event/acceptreward");
    EXPECT_EQ(save()["entries"].size(), 1);
}

TEST_F(GameServerTest, AnOldListOfLevelsTakesNoWinAway) {
    authorize("fb", "anna");
    // The game ends before the server has heard of the win.
    server->apiRequest("level/end", {{"id", 5}, {"score", 1000}, {"stars", 1}, {"complete", 1}});
    restart();
    remote.methods.clear();
    authorize("fb", "anna");
    // The login brings a list from before the win. The entry on the disk has to add level 5 to it
    // again, here and on the server.
    EXPECT_EQ(levelsOf(save()), "4:900 5:1000");
    EXPECT_EQ(save()["profile"]["level"], 6);
    EXPECT_EQ(levelsOf(remote.player), "4:900 5:1000");

    // What it has known for a while is its own to decide, and another player has a save of their own.
    time += 100;
    remote.player["user_levels"] = Json::array();
    // The list is empty now, and the win was confirmed 100 seconds ago. That is long enough for
    // the server's list to count as its decision.
    ask("level/gettop", {{"id", 1}});
    EXPECT_EQ(levelsOf(save()), "");
    unplug();
    // This win stays in the save of its own player. It must not show up under the next login, and
    // it must be there when the first player returns.
    win(8);
    authorize("fb", "boris");
    EXPECT_EQ(levelsOf(save()), "");
    authorize("fb", "anna");
    EXPECT_EQ(levelsOf(save()), "8:1000");
}

TEST_F(GameServerTest, AGuestsSaveReachesAServerThatWasBrokenForAWhile) {
    authorize("no");
    // The status alone does not stop remote from storing the save. The phone cannot know that, so
    // it keeps its entries and tells them again until a good answer comes.
    remote.status = 500;
    win(1);
    wait(5);
    remote.status = 200;
    wait(15);
    EXPECT_EQ(levelsOf(remote.guest), "1:1000");
    EXPECT_FALSE(save().contains("entries"));
}

TEST_F(GameServerTest, AGuestsServerHasWhatThePhoneHasLost) {
    authorize("no");
    win(1);
    const auto buy = [this](int coins) {
        // The name contains the amount, which makes each purchase an order of its own. Under a
        // single name the second one would count as already given.
        manager->give("order " + std::to_string(coins), [=](SaveEditor& save) { save.addCoins(coins); });
        wait(5);
    };
    buy(35);
    // A copy, because the save behind the reference changes with the next purchase.
    const Json backup = save();
    buy(135);
    // The phone is back at 35 coins while the server knows both purchases, 35 + 135 = 170.
    // Synchronizing has to raise the phone and not lower the server.
    manager->offlineGameModel().store("no", backup, true);
    restart();
    authorize("no");
    EXPECT_EQ(save()["profile"]["coins"], 35);
    manager->synchronize();
    wait(1);
    EXPECT_EQ(save()["profile"]["coins"], 170) << "the phone was put back from a backup";

    // Now the phone has no save at all and starts a new one offline. Joining the two gives 170 +
    // 25 = 195. The win of level 1, which is in both, appears once.
    manager->offlineGameModel().clearSave("no");
    restart();
    unplug();
    authorize("no");
    win(1);
    win(2);
    buy(25);
    plugIn();
    EXPECT_EQ(save()["profile"]["coins"], 195) << "the game was installed anew, and begun without a network";
    EXPECT_EQ(remote.guest["profile"]["coins"], 195);
    EXPECT_EQ(levelsOf(remote.guest), "1:1000 2:1000");
}

TEST_F(GameServerTest, AGuestsDeedsReachTheServerWhoeverPlays) {
    authorize("no");
    unplug();
    manager->give("order", [](SaveEditor& save) { save.addCoins(135); });
    win(1);
    plugIn();
    remote.breaksOff = 2; // the first letter gets lost, and anna plays already
    // These 5 coins are the guest's, although the answer that confirms them can only come after
    // the other login. The server has to end up with 135 + 5 = 140.
    manager->change([](SaveEditor& save) { save.addCoins(5); });
    authorize("fb", "anna");
    wait(30);
    EXPECT_TRUE(manager->isKept("order", {}));
    EXPECT_EQ(remote.guest["profile"]["coins"], 140);
    authorize("no");
    EXPECT_FALSE(save().contains("entries"));
}

// Lives come back between the deeds of a night. Those that are lost count from their own time, and all else
// joins their entries.
TEST_F(GameServerTest, ANightHasAnEntryForEachLostLifeAndItsLivesAreRight) {
    for (const char* network : {"no", "fb"}) {
        authorize(network, "anna");
        manager->synchronize();
        wait(5);
        unplug();
        for (int level = 0; level < 8; ++level) {
            ask("level/start", {{"id", 5}});
            ask("level/end", {{"id", 5}, {"complete", 0}});
            manager->change([](SaveEditor& save) { save.addCoins(5); });
            // Long enough for the lost life to be back before the next round begins.
            time += 1600;
        }
        ask("level/start", {{"id", 5}});
        // Eight rounds of three deeds and one more start are 25 deeds. Fewer than 11 entries show
        // that losing the level and the coins joined the entry of the life.
        EXPECT_LT(save()["entries"].size(), 11u) << network;
        // All eight lives are back, and the start above has just taken one: 5 - 1 = 4.
        EXPECT_EQ(save()["profile"]["life"], 4) << network;
        plugIn();
        EXPECT_EQ(save()["profile"]["life"], 4) << network;
    }
}

TEST_F(GameServerTest, TheNextLifeComesWhenItWasToCome) {
    authorize("no");
    manager->synchronize();
    wait(5);
    unplug();
    for (const int seconds : {0, 800, 1000}) { // the first life is back before the third goes
        time += seconds;
        ask("level/start", {{"id", 5}});
        ask("level/end", {{"id", 5}, {"complete", 0}});
    }
    // This is a moment and not a number of seconds left. It must therefore come out the same when
    // the server works it out from the entries, and must not move when 300 seconds have passed.
    const Json next = save()["profile"]["life_time"];
    plugIn();
    // With entries left, the server would not have heard everything, and comparing the times would
    // say nothing. So the test ends here if there are some.
    ASSERT_FALSE(save().contains("entries"));
    EXPECT_EQ(save()["profile"]["life_time"], next);
    EXPECT_EQ(remote.guest["profile"]["life_time"], next);

    time += 300; // with the next deed the server tells the same life again
    manager->change([](SaveEditor& save) { save.addCoins(5); });
    wait(5);
    ASSERT_FALSE(save().contains("entries"));
    EXPECT_EQ(save()["profile"]["life_time"], next);
}

// The level was begun with a network, which took the life, and lost without one. Later deeds join that entry.
TEST_F(GameServerTest, ALifeThatHasComeBackStays) {
    authorize("fb", "anna");
    // The coins come 1000 seconds after the loss, with the life still out, or 1600 seconds after
    // it, with the life back. Both rounds end at 1600: 1000 + 600 and 1600 + 0.
    for (const int secondsOfDeed : {1000, 1600}) {
        ask("level/start", {{"id", 5}});
        EXPECT_EQ(save()["profile"]["life"], 4);
        InternetChecker::goOfflineUntilGameLoaded();
        ask("level/end", {{"id", 5}, {"complete", 0}});
        time += secondsOfDeed;
        manager->change([](SaveEditor& save) { save.addCoins(1); });
        // The coins join the entry of the lost level. They must not move its time to their own, or
        // the life would seem to have been lost later and still be missing at the end.
        EXPECT_EQ(save()["entries"].size(), 1);
        time += 1600 - secondsOfDeed;
        EXPECT_EQ(ask("auth/getprofile")["profile"]["life"], 5);
        InternetChecker::goOfflineUntilGameLoaded(false);
        wait(20);
        ASSERT_FALSE(save().contains("entries"));
        EXPECT_EQ(save()["profile"]["life"], 5) << secondsOfDeed;
    }
}

// The server has heard that a level began, its answer was lost, and the game was closed in the level.
TEST_F(GameServerTest, ALevelThatNeverEndedCostsOneLife) {
    authorize("fb", "anna");
    unplug();
    // The server takes the life here, and the phone takes it too because it gets no answer. Both
    // are the same loss, so 4 lives must be left in the end and not 3.
    ask("level/start", {{"id", 5}});
    InternetChecker::goOfflineUntilGameLoaded();
    restart();
    time += 8 * 3600;
    authorize("fb", "anna");
    // Two deeds after the long pause make the phone add to its entries before the server hears of
    // them. Neither may take or return a life.
    for (int deeds = 0; deeds < 2; ++deeds)
        manager->change([](SaveEditor& save) { save.addCoins(1); });
    InternetChecker::goOfflineUntilGameLoaded(false);
    plugIn();
    ASSERT_FALSE(save().contains("entries"));
    EXPECT_EQ(save()["profile"]["life"], 4);
    EXPECT_EQ(remote.player["profile"]["life"], 4);
}

TEST_F(GameServerTest, TwoSavesOfAGuestBecomeOne) {
    // This server only swaps saves, so the phone has to join the two and send the result back.
    remote.keepsLastSave = true;
    remote.guest = {{"profile", {{"level", 9}, {"coins", 300}, {"life", 5}, {"max_life", 5}}},
                    {"user_levels", {{{"level", 1}, {"score", 100}}, {{"level", 8}, {"score", 800}}}}};
    authorize("no");
    win(1, 500);
    Json told;
    Listener listener =
        manager->on(GameServerManager::SAVE_UPDATED, [&](const Json& save) { told = save["profile"]; });
    wait(4);
    EXPECT_EQ(told["coins"], 300);
    // Level 1 keeps the better score, 500 against 100, and level 8 comes from the server.
    EXPECT_EQ(levelsOf(save()), "1:500 8:800");
    EXPECT_EQ(levelsOf(remote.guest), "1:500 8:800");
    EXPECT_EQ(remote.guest["profile"]["level"], 9);
}

TEST_F(GameServerTest, AGuestWhoHasWonNothingSinceTheBackupGetsBackWhatWasPaidFor) {
    remote.keepsLastSave = true;
    remote.guest = {{"profile", {{"coins", 135}}}, {"store_orders", Json::array({"order"})}};
    authorize("no");
    wait(5);
    EXPECT_EQ(save()["profile"]["coins"], 135);
    // After the first exchange the server holds what the phone sent, which had no coins. The 135
    // show that the joined save has gone back to it.
    EXPECT_EQ(remote.guest["profile"]["coins"], 135);
}

TEST_F(GameServerTest, ASaveThatComesBackFromTheServerCountsOnce) {
    authorize("no");
    manager->change([](SaveEditor& save) { save.addCoins(135); });
    win(1);
    // The server returns the very save that the phone has, with the entries still in it. Applying
    // them again would turn 135 coins into 270.
    remote.lie = Json{{"data", {{"save", manager->getGameSaveData()}}}}.dump();
    wait(5);
    EXPECT_EQ(save()["profile"]["coins"], 135);
    EXPECT_FALSE(save().contains("entries"));
}

TEST_F(GameServerTest, AWrongSaveOfTheServerReplacesNothingGoodAndNoPurchase) {
    remote.keepsLastSave = true;
    authorize("no");
    manager->change([](SaveEditor& save) {
        save.sections().update({{"heroes", {{{"id", 1}, {"level", 2}}}},
                                {"user_boosters", {{{"booster_id", 1}, {"amount", 3}}}},
                                {"chests", {{"1", {{"levelToUnlock", "10005"}}}}},
                                {"branches", {{"1", "6"}}},
                                {"prefail_request", 1},
                                {"starter_pack", 1}});
    });
    // Given as an order, and not merely as coins, so the phone can tell whether a save of the
    // server already includes it.
    manager->give("first", [](SaveEditor& save) { save.addCoins(135); });
    const Json before = save();
    int level = 8;
    for (
        const char* wrong :
        {R"({"heroes": [1, "a"]})", R"({"heroes": []})", R"({"heroes": [{"id": 1, "level": "x"}]})",
         R"({"user_boosters": [1, "a"]})", R"({"profile": {"level": 99, "max_life": 0, "life": -1}})",
         R"({"chests": {"1": 5}, "branches": [6], "prefail_request": {}, "starter_pack": "yes"})",
         R"({"chests": {"1": {"levelToUnlock": 5, "drop": 3}}, "branches": {"1": "x"}, "starter_pack": null})",
         R"({"shop_items": [], "daily_bonus": {}, "event_status": {}})"}) {
        // Braces are evaluated from left to right, so level is 9 when the first round picks its
        // coins. That round gives 300 and the phone adds its order, 300 + 135 = 435. Later rounds
        // offer the 435 themselves, and nothing may be added. The rising level puts the server's
        // save ahead each time.
        remote.guest = {{"profile", {{"level", ++level}, {"coins", level == 9 ? 300 : 435}}},
                        {"user_levels", {{{"level", level - 1}, {"score", 100}}}}};
        // update replaces whole sections. The text with a profile therefore removes the level and
        // the coins set above, and the phone still has to keep 435.
        remote.guest.update(Json::parse(wrong));
        manager->synchronize();
        wait(1);
        for (const char* section : {"heroes", "user_boosters", "store_orders", "chests", "branches",
                                    "prefail_request", "starter_pack"})
            EXPECT_EQ(save()[section], before[section]) << wrong;
        EXPECT_EQ(save()["profile"]["life"], 5) << wrong;
        EXPECT_EQ(save()["profile"]["coins"], 435) << wrong;
        EXPECT_FALSE(save().contains("shop_items"));
    }
}

TEST_F(GameServerTest, AForgottenSessionIsOpenedAgainWithTheProofOfTheLogin) {
    manager->authorize({"fb", "anna", "proof", {"7", "8"}}, [](const Json&) {});
    settle();
    remote.lie = R"({"error": "no session"})";
    EXPECT_TRUE(ask("level/start", {{"id", 5}})["_emulated_"])
        << "it is asked twice, and then the game plays on";
    // The lie kept the server from carrying out the start. From here on it answers truthfully
    // again.
    remote.lie.clear();
    remote.methods.clear();
    wait(11);
    ask("level/gettop", {{"id", 5}});
    // The order matters: first a new session, then the save that tells of the start, and then the
    // question. The last expectation sees the life that the save brought along, 5 - 1 = 4.
    EXPECT_EQ(remote.methods, (std::vector<std::string>{"auth", "mobile-sync/online", "level/gettop"}));
    // The front is the very first login, which must have sent the proof and the friends joined by
    // a semicolon.
    EXPECT_EQ(remote.requests().front().values.at("access_token"), "proof");
    EXPECT_EQ(remote.requests().front().values.at("friends_list"), "7;8");
    EXPECT_EQ(remote.player["profile"]["life"], 4);
}

TEST_F(GameServerTest, TheLifeTimerRunsOnWhenTheSaveIsTold) {
    authorize("no");
    ask("level/start");
    const int first = ask("level/end", {{"complete", 0}})["time_life_recover"];
    time += 600;
    Json told;
    const Listener listener =
        manager->on(GameServerManager::SAVE_UPDATED, [&](const Json& save) { told = save; });
    manager->saveOfflineSave({{"starter_pack", 1}});
    // The value is the number of seconds left, so it has to be worked out whenever the save is
    // told. A stored copy would still be the first one, 600 seconds too long.
    EXPECT_EQ(told["time_life_recover"], first - 600);
}

// Another phone has used up the lives, and no answer may leave this one waiting for ever. 0 means that the
// server is asked again.
TEST_F(GameServerTest, WithoutALifeTheNextOneIsAwaitedHoweverItIsTold) {
    authorize("fb", "anna");
    // Lets the server answer with no life left and returns the wait that the game makes of it. The
    // -1 stands for an answer without time_life_recover, which is not the same as 0.
    const auto told = [&](Json profile, Json sections = Json::object()) {
        profile["life"] = 0;
        sections["profile"] = std::move(profile);
        remote.lie = toText({{"data", sections}});
        return ask("auth/getprofile").value("time_life_recover", -1);
    };
    const double now = static_cast<double>(time);
    EXPECT_EQ(told(Json::object()), 0);
    EXPECT_EQ(told(Json::object()), 0) << "also when nothing has changed";
    EXPECT_EQ(told({{"life_time", 0}}), 0);
    // Parts of a second are dropped: 90.5 becomes 90, 70.25 below becomes 70, and the end of the
    // VIP at 100.5 becomes 100.
    EXPECT_EQ(told({{"life_time", now + 90.5}}), 90);
    EXPECT_EQ(told(Json::object(), {{"time_life_recover", 70.25}}), 70);
    EXPECT_EQ(told({{"vip_expires", now + 100.5}, {"vip_type", 3}}), -1) << "it is known";
    EXPECT_EQ(save()["profile"]["vip_expires"], time + 100);
}

TEST_F(GameServerTest, AServerThatLiesChangesNothing) {
    authorize("fb", "anna");
    // A copy to compare with, since the save itself could change under the reference.
    const Json before = save();
    for (const char* lie : {
             "",
             "<html>Log in to the hotel's network</html>",
             R"({"data": {"profile")",
             "[]",
             "null",
             "{}",
             R"({"data": 7})",
             R"({"error": {"code": 3}})",
             R"({"data": {"profile": []}})",
             R"({"data": {"profile": {"level": "many", "coins": null, "max_life": ""}}})",
             R"({"data": {"profile": {"coins": -5}}})",
             R"({"data": {"profile": {"coins": 1e300}}})",
             R"({"data": {"user_levels": {"level": 3}}})",
             R"({"data": {"user_levels": [{"level": 4, "score": 1}, 5]}})",
             R"({"data": {"time": "noon"}})",
             R"({"data": {"time": 9000000000000000000}})",
             R"({"data": {"time": 1e300, "infinite_life_expires": 1e300}})",
             R"({"data": {"color_skills": [1], "heroes": "all", "time_life_recover": null}})",
         }) {
        remote.lie = lie;
        // Besides the comparisons below, ask checks that even such a body leads to one answer and
        // not to none or two. The bodies range from text that is no JSON, through JSON of the
        // wrong shape, to numbers too large for a time.
        ask("level/gettop", {{"id", 1}});
        EXPECT_EQ(save()["profile"], before["profile"]) << lie;
        EXPECT_EQ(save()["user_levels"], before["user_levels"]) << lie;
        EXPECT_EQ(save().contains("heroes"), before.contains("heroes")) << lie;
        // A time that cannot be right must not set the clock, because countdowns are reckoned from
        // it.
        EXPECT_EQ(Timestamp::time(), time) << lie;
    }
}

// The game goes on after an error that nobody handles, and so does the queue.
TEST_F(GameServerTest, AnErrorElsewhereStopsNoRequest) {
    authorize("fb", "anna");
    const auto fail = [] { throw std::runtime_error("somebody's fault"); };
    // A listener that throws whenever the connection seems to come or go. It interrupts the queue
    // from outside, while the request below does so from within.
    const Listener offline = InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, fail);
    int ended = 0;
    GameServerQueue& queue = manager->queue();
    // The values cannot even be made, so nothing is sent. The callback still has to be called,
    // with null.
    queue.send(
        "odd", remote.configuration()["mobile_check_internet_url"],
        [&]() -> std::optional<HttpValues> {
            fail();
            return {};
        },
        [&](const Json* answer) { ended += answer == nullptr; });
    // Both of these lost answers go to the next request, whose repetition fails as well.
    remote.breaksOff = 2;
    queue.send(
        "broken", remote.configuration()["mobile_api_url"], [] { return HttpValues{{"a", "b"}}; },
        [&](const Json* answer) { ended += answer == nullptr; });
    // The try stands inside the loop because an error leaves wait at once. The next step shows
    // whether the queue goes on from there.
    for (int step = 0; step < 30; ++step)
        try {
            wait(0.1);
        } catch (const std::runtime_error&) {
        }
    EXPECT_EQ(ended, 2);
    EXPECT_FALSE(queue.isBusy());
}

TEST_F(GameServerTest, AnswersComeInOrderAndNotToTheDead) {
    authorize("fb", "anna");
    std::string story;
    server->apiRequest("level/start", {{"id", 5}}, [&](const ServerAnswer&) {
        story += "start ";
        server->apiRequest("level/gettop", {{"id", 5}}, [&](const ServerAnswer&) { story += "top "; });
    });
    server->apiRequest("level/end", {{"id", 5}, {"complete", 0}},
                       [&](const ServerAnswer&) { story += "end "; });
    settle();
    // The question from within the callback is asked when the end is already in the queue, and so
    // it comes after it.
    EXPECT_EQ(story, "start end top ");
    server->apiRequest("level/start", {{"id", 5}}, [&](const ServerAnswer&) { story += "dead"; });
    // Destroying the connection must silence its callbacks, even for a request that has been made
    // already. After this there is no server to ask.
    server.reset();
    settle();
    EXPECT_EQ(story, "start end top ");
}

TEST_F(GameServerTest, ALoginDoesNotWaitForQuestionsOfWhoeverPlayedBefore) {
    authorize("fb", "anna");
    remote.methods.clear();
    std::vector<std::string> errors;
    for (const char* method : {"level/start", "event/getstatus", "auth/getprofile"})
        server->apiRequest(method, {{"id", 5}},
                           [&](const ServerAnswer& answer) { errors.push_back(answer.error); });
    authorize("fb", "berta");
    wait(1);
    // The start, which was first in the queue, reaches the server. The two questions behind it are
    // dropped and do not hold up the login.
    EXPECT_EQ(remote.methods, (std::vector<std::string>{"level/start", "auth"}));
    // All three callbacks hear of it, also the one whose request was carried out, because its
    // answer would belong to another player's screens.
    EXPECT_EQ(errors, std::vector<std::string>(3, "another player has come"));
}

TEST_F(GameServerTest, ALoginDoesNotWaitForTheServerThatAllPhonesShare) {
    TestServer silent;
    for (const char* method : {"sync", "core/auth/run", "core/auth/getpaidtype"})
        silent.answer(std::string("/phone/") + method, {.body = std::string(5000, ' '), .length = 500});
    // Only the address for all phones is replaced. The login of the social network still goes to
    // remote, which answers.
    configuration["mobile_api_url"] = silent.address("/phone/{method}");
    open();
    authorize("no");
    server->mobileApiRequest("core/auth/getpaidtype", {});
    manager->synchronize();
    clock.advance(0); // they are on their way
    Json told;
    manager->authorize("fb", "anna", [&](const Json& answer) { told = answer; });
    // Five seconds of the game's clock are all that the login gets, while the other requests are
    // still open.
    for (int step = 0; step < 50; ++step) {
        machine.http.wait(0.01);
        clock.advance(0.1);
    }
    EXPECT_EQ(told["data"]["profile"]["coins"], 70);
}

// Else the shop would not show what its packs bring besides, until the next run.
TEST_F(GameServerTest, TheDeviceIsIntroducedUntilItsServerAnswers) {
    authorize("fb", "anna");
    unplug();
    manager->synchronize();
    wait(2);
    // Forgets the attempts whose answers were lost. The count below then shows one introduction
    // after the connection is back, and not one for each retry.
    remote.methods.clear();
    plugIn();
    EXPECT_EQ(std::ranges::count(remote.methods, "core/auth/run"), 1);
}

TEST_F(GameServerTest, TheServersTimeRunsOnWhateverThePhonesClockSays) {
    int64_t running = 0;
    // The time since the phone was started, which nobody can set. Here it moves apart from time,
    // so the two clocks can disagree.
    DateUtil::uptime = [&] { return running * 1000; };
    const int64_t start = Timestamp::time();
    authorize("fb", "anna");
    remote.lie = toText({{"data", {{"time", start + 500}}}});
    ask("level/gettop", {{"id", 1}});
    running += 10;
    time += 86400; // somebody has set it
    // The 500 seconds that the server is ahead and the 10 that have run. The day by which the
    // phone's clock was moved does not count.
    EXPECT_EQ(Timestamp::time(), start + 510);
    remote.lie = toText({{"data", {{"time", start + 510}}}});
    ask("level/gettop", {{"id", 1}});

    authorize("no");
    // The ten seconds have passed for the guest as well, but the server's 500 belong to the other
    // player.
    EXPECT_EQ(Timestamp::time(), start + 10) << "a guest's VIP must not end because somebody else logged in";
    manager->authorize("fb", "anna", [](const Json&) {});
    EXPECT_EQ(Timestamp::time(), start + 10)
        << "while a login is on its way, the guest's countdowns are seen";
    {
        // The listener lives in this block alone. It has to be gone before settle, which brings
        // the login's answer and may tell the new save.
        const Listener told = manager->on(GameServerManager::SAVE_UPDATED,
                                          [](const Json&) { ADD_FAILURE() << "and nothing of who comes"; });
        manager->change([](SaveEditor& save) { save.addCoins(1); });
    }
    settle();
    EXPECT_EQ(Timestamp::time(), start + 510);
    authorize("no");
    unplug();
    authorize("fb", "anna");
    wait(1);
    EXPECT_EQ(Timestamp::time(), start + 510) << "without a connection the last difference counts";
}

TEST_F(GameServerTest, ASlowAnswerDoesNotPutTheTimeBack) {
    int64_t running = 0;
    DateUtil::uptime = [&] { return running * 1000; };
    authorize("fb", "anna");
    const int64_t start = Timestamp::time();
    // The answer takes 4 seconds, so the server's time is now between told and told + 4. A clock
    // within that span stays, and one outside goes to the nearer end. The clock stands at 4 and
    // stays; then 8 is above 3 to 7 and becomes 7; 11 is above 5 to 9 and becomes 9; 13 is below
    // 50 to 54 and becomes 50.
    for (const auto& [told, known] : std::map<int, int>{{0, 4}, {3, 7}, {5, 9}, {50, 50}}) {
        remote.lie = toText({{"data", {{"time", start + told}}}});
        server->apiRequest("level/gettop", {{"id", 1}}, nullptr);
        running += 4;
        settle();
        EXPECT_EQ(Timestamp::time(), start + known) << told;
    }
}

TEST_F(GameServerTest, WhatBeganByAWrongClockLastsAsLongAsItShould) {
    authorize("fb", "anna");
    unplug();
    manager->change([](SaveEditor& save) { save.setVip(3, 5000); });
    remote.breaksOff = 0;
    // The server's clock is an hour behind the one by which the VIP was bought.
    remote.lie = toText({{"data", {{"time", Timestamp::time() - 3600}}}});
    ask("level/gettop", {{"id", 1}});
    // The end has to move back with the clock. Left where it was, it would be 5000 + 3600 = 8600
    // seconds away.
    EXPECT_NEAR(Timestamp::secondsUntil(save()["profile"]["vip_expires"]), 5000, 30);
}

// Without a network the phone's clock counts, and anybody may set it.
TEST_F(GameServerTest, NoClockMakesWhatIsBoughtLastForYearsOrEndAtOnce) {
    constexpr int64_t HOUR = 3600, DAY = 24 * HOUR;
    // Buys offline while the clock is wrong by so many days, sets it right, and lets a new run
    // tell the server. The restarts make each run begin with the clock as it is then.
    const auto buyWithClockAhead = [&](int64_t days) {
        time += days * DAY;
        restart();
        unplug();
        authorize("fb", "anna");
        manager->change([](SaveEditor& save) {
            save.addEndlessLives(HOUR / 2);
            save.addVip(3, 3 * DAY);
        });
        time -= days * DAY;
        restart();
        plugIn();
        authorize("fb", "anna");
        wait(10);
    };
    authorize("fb", "anna");
    buyWithClockAhead(-30);
    // By a clock 30 days behind, three days of VIP end 27 days ago. More than two of them must
    // still be left by the right time.
    EXPECT_GT(remote.player["profile"]["vip_expires"], time + 2 * DAY);
    buyWithClockAhead(3650);
    // Two purchases of three days each, the second made with the clock ten years ahead. The end
    // has to stay within weeks and not follow that clock, and the endless lives within hours.
    EXPECT_LE(remote.player["profile"]["vip_expires"], time + 34 * DAY);
    EXPECT_LE(remote.player["profile"]["infinite_life_expires"], time + 3 * HOUR);
    EXPECT_EQ(save()["profile"]["vip_expires"], remote.player["profile"]["vip_expires"]);
}

TEST_F(GameServerTest, AnAnswerThatWaitedInASleepingPhoneSaysNothingAboutNow) {
    authorize("fb", "anna");
    remote.lie = toText({{"data", {{"time", time}, {"time_life_recover", 5}}}});
    Json told;
    server->apiRequest("auth/getprofile", {}, [&](const ServerAnswer& answer) { told = answer.isEmulated; });
    clock.advance(0); // it is on its way
    const int64_t evening = time;
    // Eight hours pass between the sending of the request and the reading of its answer, which
    // still tells the time of the evening.
    time += 8 * 3600;
    settle();
    // The game has answered by itself and has not used what arrived. If there had been no answer
    // at all, told would be null and this would fail too.
    EXPECT_EQ(told, true);
    // The stale time has not put the clock back to the evening.
    EXPECT_EQ(Timestamp::time(), evening + 8 * 3600);
    EXPECT_TRUE(InternetChecker::isInternetAvailable());
}

// The server has sold it in the evening, though nobody has read its answer.
TEST_F(GameServerTest, WhatWasBoughtBeforeANightsSleepLastsFromTheEvening) {
    constexpr int64_t MONTH = 30 * 86400, NIGHT = 8 * 3600;
    manager->setShopItems({{{"id", 5},
                            {"type", "service"},
                            {"name", "vip_30"},
                            {"price", 0},
                            {"vip_type", 30},
                            {"duration", MONTH}}});
    authorize("fb", "anna");
    server->apiRequest("shop/buy", {{"type", "service"}, {"id", 5}, {"count", 1}});
    clock.advance(0); // it is on its way
    time += NIGHT;
    settle();
    // 30 days less 8 hours, 2563200 seconds. The month counts from when it was asked for, not from
    // when the phone woke up.
    EXPECT_EQ(Timestamp::secondsUntil(save()["profile"]["vip_expires"]), MONTH - NIGHT);
}

TEST_F(GameServerTest, WhatIsAskedAgainWasAskedWhenThePlayerDidSo) {
    authorize("fb", "anna");
    // The start uses up this one answer. The new login and the repeated start are then answered by
    // remote itself.
    remote.first = {{.body = R"({"error": "no session"})"}};
    const std::string start = std::to_string(Timestamp::time());
    remote.player["time"] = Timestamp::time() + 3; // the login puts the clock right
    server->apiRequest("level/start", {{"id", 5}});
    clock.advance(0); // it is on its way
    time += 5;        // and so a sale may end
    settle();
    std::vector<std::string> asked;
    for (const TestRequest& request : remote.requests())
        if (request.values.at("act") == "level/start")
            asked.push_back(request.values.at("time"));
    // Between the two tries the clock has moved by 5 seconds and the login has corrected it. The
    // repetition must still bear the time at which the player acted.
    EXPECT_EQ(asked, (std::vector{start, start}));
}

TEST_F(GameServerTest, AQuestionCountsNoDeedTwiceWhoseAnswerWasLost) {
    int64_t running = 0;
    DateUtil::uptime = [&] { return running * 1000; };
    authorize("fb", "anna");
    remote.methods.clear();
    std::vector<int> lives;
    for (const char* method : {"level/start", "auth/getprofile"})
        server->apiRequest(method, {{"id", 5}},
                           [&](const ServerAnswer&) { lives.push_back(save()["profile"]["life"]); });
    clock.advance(0);
    running += 3600; // the phone sleeps
    settle();
    // The server has taken the life, but the answer that says so is too old to be used, and the
    // game keeps the start as its own deed. The next answer already includes it with 4 lives.
    // Subtracting the deed there again would give 3.
    EXPECT_EQ(lives, (std::vector{4, 4}));
    // The save still goes out at the end, so that the server can confirm the deed. It knows its
    // number and does not take another life.
    EXPECT_EQ(remote.methods,
              (std::vector<std::string>{"level/start", "auth/getprofile", "mobile-sync/online"}));
}

TEST_F(GameServerTest, ADeedIsToldOnlyToAServerThatKnowsTheLastOne) {
    authorize("fb", "anna");
    for (const TestAnswer& trouble :
         {TestAnswer{.body = R"({"error": "no session"})"}, TestAnswer{.body = "later", .status = 429}}) {
        remote.methods.clear();
        // The save with the coins is sent first and meets this trouble. It has to be repeated
        // before the start may go out, or the server would judge the start by an old state.
        remote.first = {trouble};
        manager->change([](SaveEditor& save) { save.addCoins(100); });
        ask("level/start", {{"id", 5}});
        // Just the first kind of trouble needs a new login, so logins are left out of the
        // comparison.
        std::erase(remote.methods, "auth");
        EXPECT_EQ(remote.methods, (std::vector<std::string>{"mobile-sync/online", "level/start"}))
            << trouble.body;
    }
    remote.methods.clear();
    // Now the repetition fails too. The game answers the start itself, and the server hears of it
    // through the save and not as a request of its own.
    remote.first.assign(2, {.body = "later", .status = 429});
    manager->change([](SaveEditor& save) { save.addCoins(100); });
    EXPECT_TRUE(ask("level/start", {{"id", 5}}).contains("profile")) << "else the game answers itself";
    wait(60);
    EXPECT_EQ(remote.methods, std::vector<std::string>{"mobile-sync/online"});
}

TEST_F(GameServerTest, AnAnswerThatDripsForEverHoldsNobodyUp) {
    authorize("fb", "anna");
    TestServer slow;
    slow.answer("/drip", {.body = std::string(5000, ' '), .length = 500});
    bool hasEnded = false;
    manager->queue().send(
        "drip", slow.address("/drip"), [] { return HttpValues{}; },
        [&](const Json* answer) { hasEnded = !answer; });
    // Forty seconds of the game's clock, in which bytes may keep coming. The limit has to count
    // the whole answer and not only the silence between its parts.
    for (int second = 0; second < 40; ++second) {
        machine.http.wait(0.01);
        clock.advance(1);
    }
    EXPECT_TRUE(hasEnded);
}

// Whatever it answers, a game that nobody touches asks less and less.
TEST_F(GameServerTest, NoAnswerLetsTheGameAskWithoutEnd) {
    authorize("fb", "anna");
    // A screen that asks for something after each synchronisation and login.
    const auto ask = [this] { server->apiRequest("resource/getchests", Json::object()); };
    // This closes a circle: a login or synchronisation leads to a question, and a bad answer to it
    // could lead to the next login.
    const Listener synchronized = manager->on(GameServerManager::SYNCHRONIZED, ask),
                   opened = manager->on(GameServerManager::SESSION_OPENED, ask);
    for (const char* lie : {R"({"error": "no session"})", R"({"error": "out of order"})", "<html>", ""}) {
        remote.lie = lie;
        win(5);
        wait(60);
        // The first minute is for quick retries and is not counted. In the second one fewer than
        // 10 requests may come, which only works if the pauses grow.
        const size_t before = remote.requests().size();
        wait(60);
        EXPECT_LT(remote.requests().size() - before, 10u) << lie;
        remote.lie.clear();
        // Five minutes of true answers, so that the next lie does not begin with the pauses of the
        // last one.
        wait(300);
    }

    // The network may be there, and this server out of reach.
    const Listener online =
        InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [&] { ask(); });
    // Leaves out /online. Looking for the network may go on while the questions to the server must
    // become rare.
    const auto questions = [this] {
        const auto all = remote.requests();
        return std::ranges::count_if(all,
                                     [](const TestRequest& request) { return request.path != "/online"; });
    };
    unplug();
    win(6);
    wait(60);
    const auto before = questions();
    wait(60);
    EXPECT_LT(questions() - before, 10);
}

TEST_F(GameServerTest, AListOfHeroesMayComeAsAnObject) {
    authorize("fb", "anna");
    remote.lie = R"({"data": {"heroes": {"1": {"id": 1, "level": 1}, "2": {"id": 2, "level": 3}}}})";
    ask("level/gettop");
    // The values become the list, in the order of their keys, and the keys themselves are dropped.
    EXPECT_EQ(save()["heroes"], Json::parse(R"([{"id": 1, "level": 1}, {"id": 2, "level": 3}])"));
}

// An answer tells what it names, and nothing about the rest.
TEST_F(GameServerTest, WhatAnAnswerDoesNotNameStaysOrFollowsFromTheRequest) {
    manager->setShopItems(Json::parse(R"([{"type": "booster", "id": 2, "name": "mirror", "price": 59}])"));
    remote.player["profile"].update({{"vip_type", 30}, {"vip_expires", time + 9000}});
    remote.player.update(Json::parse(R"({"user_boosters": [{"booster_id": "2", "amount": 4}],
                                         "color_skills": {"3": 10}, "resources": {"6": 1}, "owed_spins": 1})"));
    authorize("fb", "anna");
    Json seen = manager->getGameSaveData(); // as the screens know it, who hear only of answers
    // Lets the server answer with data and compares two views with what is expected: the save, and
    // what a screen has put together from answers alone. The steps build on each other, so their
    // order must stay.
    const auto check = [&](const char* method, const Json& values, const char* data, Json expected) {
        remote.lie = std::string(R"({"data": )") + data + "}";
        seen.update(ask(method, values));
        Json before = save();
        // merge_patch changes objects key by key but replaces a list as a whole. That is why the
        // boosters are written out in full and the profile is not.
        before.merge_patch(expected);
        for (const char* section : {"profile", "user_boosters", "color_skills", "resources", "owed_spins"}) {
            EXPECT_EQ(save()[section], before[section]) << method << data;
            EXPECT_EQ(seen[section], save()[section]) << method << data;
        }
    };
    check("auth/getprofile", {}, R"({"profile": {"coins": 33}})",
          {{"profile", {{"coins", 33}, {"vip_type", 30}, {"vip_expires", time + 9000}}}});
    check("auth/getprofile", {}, "null", {{"profile", {{"coins", 33}}}});
    check("auth/getprofile", {}, R"({"user_boosters": [{"booster_id": 2.0, "amount": 3.0}]})",
          {{"user_boosters", {{{"booster_id", 2}, {"amount", 3}}}}});
    // The answer is empty, so the change follows from the request: 3 - 1 = 2.
    check("main/removebooster", {{"booster_id", 2}}, "{}",
          {{"user_boosters", {{{"booster_id", 2}, {"amount", 2}}}}});
    // The two lists belong together by position: skill 3 gets 90 and skill 4 gets 270.
    check("level/end", {{"id", 5}, {"complete", 0}, {"skill_id", "3;4"}, {"count", "90;270"}}, "{}",
          {{"color_skills", {{"3", 90}, {"4", 270}}}});
    // What drops is added to what is there: 33 + 7 = 40 coins, 1 + 2 = 3 of resource 6 and 2 + 1 =
    // 3 boosters.
    check("resource/openchest", {{"location", 1}},
          R"({"chest_drop": {"coins": 7, "resources": {"6": 2}, "boosters": {"2": 1}}})",
          {{"profile", {{"coins", 40}}},
           {"resources", {{"6", 3}}},
           {"user_boosters", {{{"booster_id", 2}, {"amount", 3}}}}});
    // A reward alone is added, 40 + 50 = 90. In the next step the profile names the total, 140,
    // and the reward of 50 must not be added to it again.
    check("quest/setreward", {}, R"({"viral_quest": {"reward": 50}})", {{"profile", {{"coins", 90}}}});
    check("quest/setreward", {}, R"({"viral_quest": {"reward": 50}, "profile": {"coins": 140}})",
          {{"profile", {{"coins", 140}}}});
    // Day 2 is the active one, so what has just been accepted is the 10 coins of day 1: 140 + 10 =
    // 150.
    check("main/acceptdailybonus", {}, R"({"daily_bonus": {"active": 2, "time_unlock_bonus": 9, "list": [
              {"day": 1, "type": "coins", "count": 10}, {"day": 2, "type": "booster", "id": 2, "count": 1}]}})",
          {{"profile", {{"coins", 150}}}});
    // The roll uses up the owed spin and leaves the coins alone. They come when the prize is
    // taken, 150 + 30 = 180.
    check("wheel-fortune/rollwheel", {{"roll_type", 0}},
          R"({"wheel_fortune_roll": {"prize": {"type": "coins", "id": 0, "count": 30}}})",
          {{"owed_spins", 0}});
    check("wheel-fortune/takeprize", {}, "{}", {{"profile", {{"coins", 180}}}});

    const Json known = save()["profile"];
    // The profile does not belong in an answer from this address. It has to be cut out of what the
    // caller sees, and must not reach the save.
    remote.lie = R"({"data": {"profile": {"level": 1}, "paid_type": 1}})";
    Json told;
    manager->sendRequestToMobileServer("core/auth/getpaidtype", {},
                                       [&](const Json& answer) { told = answer["data"]; });
    settle();
    EXPECT_EQ(told, Json({{"paid_type", 1}})) << "others may have overtaken the answer of another address";
    EXPECT_EQ(save()["profile"], known);
}

// It is busy, or has never told its time; what it refuses it says.
TEST_F(GameServerTest, AServerThatIsAwayAtTheStartLogsNobodyOut) {
    authorize("fb", "anna");
    for (const auto& [status, body] :
         {std::pair{503, ""}, {429, R"({"error": "too many requests"})"}, {408, "{}"}}) {
        // A new run has no session in memory, so each round tests a real start of the game and not
        // a second login.
        restart();
        remote.status = status;
        remote.lie = body;
        Json response;
        manager->authorize("fb", "anna", [&](const Json& answer) { response = answer; });
        wait(2);
        EXPECT_EQ(response["data"]["profile"]["coins"], 70) << status;
        EXPECT_EQ(manager->socialNetworkCodeAuthorized(), "fb");
    }
}

TEST_F(GameServerTest, AListOfEntriesWithoutTheirNumbersTellsNothing) {
    // Neither entry has a number that could be read: one is plain text and the other an empty
    // object. They must not count as confirmation of any deed.
    remote.lie = R"({"data": {"profile": {"coins": 70}, "entries": ["1/2", {}]}})";
    authorize("fb", "anna");
    unplug();
    authorize("fb", "anna");
    wait(2);
    EXPECT_TRUE(ask("level/start", {{"id", 1}})["_emulated_"]);
    // The start is played offline and has to take its one life, 5 - 1 = 4, in spite of that list.
    EXPECT_EQ(save()["profile"]["life"], 4);
}

TEST_F(GameServerTest, AConfirmedWinOutlivesAnOlderCopyOfTheServersList) {
    authorize("fb", "anna");
    // Written down before the win, so this body stays at level 5 and 4:900 whatever remote learns
    // later.
    const std::string late = Json{{"data", remote.player}}.dump();
    win(5);
    const auto levelsAfter = [&](int seconds, const std::string& answer) {
        time += seconds;
        remote.lie = answer;
        ask("auth/getprofile");
        return save()["profile"]["level"].dump() + " after " + levelsOf(save());
    };
    // Five seconds after the win the list may simply be late, and the win is kept. At 105 seconds
    // the same body counts as the server's decision and takes it away.
    EXPECT_EQ(levelsAfter(5, late), "6 after 4:900 5:1000");
    EXPECT_EQ(levelsAfter(100, late), "5 after 4:900") << "now it is the server's own to decide";
}

// ---- Whoever connects takes everything along

namespace {

// An account without a win, which is what lets the guest's things move into it. The heroes' levels
// are text, so the number 2 of the guest has to be compared with it.
const Json NEWCOMER = Json::parse(R"({"profile": {"level": 1, "coins": 5, "life": 5, "max_life": 5},
    "user_levels": [], "user_boosters": [{"booster_id": 2, "amount": 1}], "resources": {"6": 0},
    "heroes": [{"id": 1, "level": "1"}, {"id": 2, "level": "1"}]})");

}

TEST_F(GameServerTest, ANewAccountGoesOnWithAllThatTheGuestHasOnce) {
    authorize("no");
    manager->saveOfflineSave(Json::parse(R"({"heroes": [{"id": 1, "level": 2}, {"id": 2, "level": 1}],
        "user_boosters": [{"booster_id": 2, "amount": 3}], "resources": {"6": 4}})"));
    const auto addCoins = [](SaveEditor& save) { save.addCoins(100); };
    manager->give("a present", addCoins);
    manager->change([](SaveEditor& save) { save.addCoins(35); });
    win(1);
    win(2);

    manager->change([](SaveEditor& save) { save.setVip(3, 5000); });
    // This account has a win, so nothing of the guest may move into it. The 135 coins below show
    // that the guest still has everything.
    authorize("fb", "anna"); // who has won something herself
    // A server whose clock is far behind. The guest's VIP must not be measured by it.
    remote.lie = toText({{"data", {{"time", time - 100'000}}}});
    ask("level/gettop", {{"id", 1}});
    remote.lie.clear();
    authorize("no");
    EXPECT_EQ(save()["profile"]["coins"], 135);

    remote.player = NEWCOMER;
    authorize("fb", "newcomer");
    wait(1);
    EXPECT_NEAR(Timestamp::secondsUntil(save()["profile"]["vip_expires"]), 5000, 5)
        << "by the server's clock";
    // The order moved along with the coins, so giving it again adds nothing.
    manager->give("a present", addCoins); // which came along
    wait(1);
    for (const Json& known : {save(), remote.player}) {
        // 5 coins of the account and the guest's 100 + 35. Resources and boosters are added in the
        // same way, 0 + 4 and 1 + 3, while of two levels of a hero the higher one stays.
        EXPECT_EQ(known["profile"]["coins"], 140);
        EXPECT_EQ(known["profile"]["level"], 3);
        EXPECT_EQ(levelsOf(known), "1:1000 2:1000");
        EXPECT_EQ(known["heroes"][0]["level"], 2);
        EXPECT_EQ(known["resources"]["6"], 4);
        EXPECT_EQ(known["user_boosters"][0]["amount"], 4);
    }
    authorize("no");
    EXPECT_EQ(levelsOf(save()), "1:1000 2:1000");
    EXPECT_EQ(save()["heroes"][0]["level"], 2);
    // What can be spent has left the guest and must not exist twice. Wins and heroes' levels stay
    // with both.
    for (const Json& left :
         {save()["profile"]["coins"], save()["resources"]["6"], save()["user_boosters"][0]["amount"]})
        EXPECT_EQ(left, 0);

    manager->change(addCoins);
    for (const int score : {100, 1000}) // the second takes the first back, and all deeds are done again
        manager->keepWin({{"id", 3}, {"score", score}, {"stars", 1}});
    // The VIP has moved as well. Doing the deeds again must not bring it back.
    EXPECT_EQ(save()["profile"]["vip_expires"], 0);
    authorize("fb", "newcomer");
    wait(1);
    // The guest has 100 new coins, but the account has wins by now and takes nothing more: 140 and
    // not 240.
    EXPECT_EQ(save()["profile"]["coins"], 140) << "it does so once";
}

TEST_F(GameServerTest, WhoHasWonNothingYetGoesOnWithTheGuestsNextWinsToo) {
    // Reads the coins of the account while it is logged in and then returns to the guest. The
    // waits let both servers hear of each change before the next step.
    const auto logInAndOut = [this] {
        authorize("fb", "newcomer");
        wait(2);
        const int coins = save()["profile"]["coins"];
        authorize("no");
        wait(5);
        return coins;
    };
    remote.player = NEWCOMER;
    authorize("no");
    manager->change([](SaveEditor& save) {
        save.addCoins(100);
        save.setVip(3, 5000);
    });
    wait(5);
    const Json backup = save();
    // 5 coins of the account and 100 of the guest. The account still has no win, so more may
    // follow.
    EXPECT_EQ(logInAndOut(), 105);
    // The old save brings the guest's 100 coins back to the phone. They have moved once already,
    // so the next login must again find 105 and not 205.
    manager->offlineGameModel().store("no", backup, true); // which has the coins still
    restart();
    unplug();
    authorize("no");
    plugIn();
    EXPECT_EQ(logInAndOut(), 105);

    manager->change([](SaveEditor& save) { save.addCoins(10); });
    win(1);
    // Only the 10 new coins are added, and this time a win goes along with them.
    EXPECT_EQ(logInAndOut(), 115);
    EXPECT_GT(remote.player["profile"]["vip_expires"], time) << "what has left the guest ends nothing";
    EXPECT_EQ(levelsOf(remote.player), "1:1000");
    EXPECT_EQ(save()["profile"]["coins"], 0);
}

TEST_F(GameServerTest, KnownTopsAreKeptAndFailuresAreNot) {
    authorize("fb", "anna");
    CacheService cache(*server);
    auto top = [&](const char* friends = "boris") {
        Json top;
        // The list of friends is part of the question, so a different list is a different entry in
        // the cache.
        cache.apiRequest("level/gettop", {{"id", 5}, {"friends_list", friends}},
                         [&](const ServerAnswer& answer) { top = answer.data; });
        settle();
        return top["level_top"].dump();
    };
    remote.lie = R"({"error": "busy"})";
    top();
    remote.lie = R"({"data": {"level_top": [{"user_id": "anna", "score": 10}]}})";
    top();
    // From now on the server tells no scores, so whatever top returns comes from the cache.
    remote.lie = R"({"data": {}})";
    cache.updateTopScore(5, false, 30, "anna");
    cache.updateTopScore(5, false, 20, "anna");
    cache.updateTopScore(5, false, 7, "boris");
    // The error was not kept, or the list that came after it would not be here. Of the scores 10,
    // 30 and 20 the highest stays, and the new entry of 7 is put behind it.
    EXPECT_EQ(top(), R"([{"score":30,"user_id":"anna"},{"level":5,"score":7,"user_id":"boris"}])");
    EXPECT_EQ(top("boris;clara"), "null") << "the server is asked about a new friend";
}

TEST_F(GameServerTest, AnOldTopHoldsUntilTheServerHasToldTheNewOne) {
    authorize("fb", "anna");
    CacheService cache(*server);
    const auto heard = [&] {
        std::string scores;
        cache.refresh("level/gettop", {{"id", 5}, {"social_id", "anna"}}, 300,
                      [&](const ServerAnswer& answer) {
                          for (const Json& entry : answer.data.value("level_top", Json::array()))
                              scores += entry["user_id"].get<std::string>() + entry["score"].dump() + " ";
                          // The bar closes one call of the callback, so the text also shows how
                          // often it was called.
                          scores += "| ";
                      });
        settle();
        return scores;
    };
    remote.lie =
        R"({"data": {"level_top": [{"user_id": "anna", "score": 10}, {"user_id": "boris", "score": 9}]}})";
    EXPECT_EQ(heard(), "anna10 boris9 | ");
    cache.updateTopScore(5, false, 30, "anna");
    remote.lie =
        R"({"data": {"level_top": [{"user_id": "anna", "score": 10}, {"user_id": "boris", "score": 40}]}})";
    time += 299;
    // One second before the 300 are over, the known list is enough and the server is not asked.
    EXPECT_EQ(heard(), "anna30 boris9 | ");
    time += 1;
    // The old list is told at once and the new one when it comes. The server's 10 must not lower
    // the 30 that were reached here, while 40 replaces 9.
    EXPECT_EQ(heard(), "anna30 boris9 | anna30 boris40 | ");
    time += 300;
    remote.lie = R"({"error": "busy"})";
    EXPECT_EQ(heard(), "anna30 boris40 | ") << "the server has told no other";
}

TEST_F(GameServerTest, ALetterWhoseAnswerIsLostArrivesOnce) {
    authorize("fb", "anna");
    remote.methods.clear();
    unplug();
    int answered = 0;
    // One good answer makes 1, two make 2 and a failure adds 100, so the sum tells these cases
    // apart.
    server->apiRequest("mail/send", {{"user_to", "boris"}, {"type", 2}},
                       [&](const ServerAnswer& answer) { answered += answer.ok() ? 1 : 100; });
    wait(5);
    EXPECT_EQ(answered, 0) << "nobody knows yet";
    plugIn();
    wait(60);
    EXPECT_EQ(answered, 1);
    // The first try was carried out although its answer was lost. A repetition under a new number
    // would be listed here as a second letter.
    EXPECT_EQ(std::ranges::count(remote.methods, "mail/send"), 1);
}

TEST_F(GameServerTest, RequestsCanBeScrambled) {
    // The key has two halves, this one and the one given to setCryptKey. Together they are the
    // nine letters that the loop below runs through.
    configuration["character"] = "ter";
    AppConfig::initialize(configuration, Json::object());
    ServerConnection scrambling(std::make_shared<MobileServerManager>(
        MobileConfigVO{.isGameServerEncodeBase64 = true, .isGameServerSymmetricEncodingEnabled = true}));
    scrambling.setCryptKey("charac");
    scrambling.mobileApiRequest("core/auth/run", Json::object());
    settle();
    // Undone in the reverse order: first Base64, then the key, letter by letter.
    Bytes sent = Base64Fast::decode(remote.requests().back().values.at("data"));
    for (size_t place = 0; place < sent.size(); ++place)
        sent[place] ^= "character"[place % 9];
    EXPECT_EQ(Json::parse(sent)["act"], "core/auth/run");
}

}

// As docs/server.md promises: it keeps the save that it is sent, and fails at everything else.
TEST_F(ServerTest, TwoMethodsAreAWholeServer) {
    TestServer http;
    Json kept;
    http.answer("/fb/auth", [&](const TestRequest&) {
        // Works on a copy, so the session key gets into the answer and not into the stored save.
        Json data = kept.is_null() ? Json::object() : kept;
        data["profile"]["session_key"] = "key";
        return TestAnswer{.body = Json{{"data", data}}.dump()};
    });
    http.answer("/fb/mobile-sync/online", [&](const TestRequest& request) {
        kept = Json::parse(request.values.at("save"));
        // Without the entries, the next login cannot tell which deeds are already in the save.
        kept.erase("entries");
        return TestAnswer{.body = R"({"data": {}})"};
    });
    for (const char* method : {"level/start", "level/end"})
        http.answer(std::string("/fb/") + method, {.status = 500});
    http.answer("/online", {.body = "1"});
    configuration = {{"mobile_social_main_url", {{"fb", http.address("/fb/{method}")}}},
                     {"mobile_check_internet_url", http.address("/online")}};
    open();
    authorize("fb", "anna");
    ask("level/start", {{"id", 1}});
    win(1);
    manager->change([](SaveEditor& save) { save.addCoins(135); });
    ask("level/start", {{"id", 2}});
    ask("level/end", {{"id", 2}, {"complete", 0}});
    wait(20);
    EXPECT_FALSE(save().contains("entries"));
    // The won level gave its life back and the lost one did not: 5 - 1 = 4.
    EXPECT_EQ(save()["profile"]["life"], 4);

    // The phone begins with nothing but what the server has kept, and 1600 seconds later the life
    // is back too.
    manager->offlineGameModel().clearSave("fb"); // on another phone
    time += 1600;
    restart();
    authorize("fb", "anna");
    EXPECT_EQ(levelsOf(save()), "1:1000");
    EXPECT_EQ(save()["profile"]["coins"], 135);
    EXPECT_EQ(save()["profile"]["level"], 2);
    EXPECT_EQ(save()["profile"]["life"], 5);

    // Now it is the other way round: the login brings no save, and the phone's own must neither be
    // emptied nor held back. After the next win the server has both levels again.
    kept = nullptr; // it has lost its data
    restart();
    authorize("fb", "anna");
    EXPECT_EQ(levelsOf(save()), "1:1000");
    win(2);
    wait(20);
    EXPECT_EQ(levelsOf(kept), "1:1000 2:1000");

    ask("level/start", {{"id", 3}}); // which never ends
    wait(20);
    manager->offlineGameModel().clearSave("fb");
    time += 1600;
    restart();
    authorize("fb", "anna");
    // The life was taken when the level began, and it comes back by its time even though no phone
    // ever told of an end.
    EXPECT_EQ(save()["profile"]["life"], 5);
}

namespace {

// All that docs/server.md asks of a server for one phone.
struct ShortestServerTest : ServerTest {
    // Unlike the server of the test before, this one keeps the entries in the save, and the login
    // tells them. That lets a phone see which of its deeds are already counted.
    ShortestServerTest() {
        _http.answer("/fb/auth", [this](const TestRequest&) {
            Json data = kept;
            data["profile"]["session_key"] = "key";
            return TestAnswer{.body = Json{{"data", data}}.dump()};
        });
        _http.answer("/fb/mobile-sync/online", [this](const TestRequest& request) {
            kept = Json::parse(request.values.at("save"));
            return TestAnswer{.body = R"({"data": {}})"};
        });
        _http.answer("/online", {.body = "1"});
        configuration = {{"mobile_social_main_url", {{"fb", _http.address("/fb/{method}")}}},
                         {"mobile_check_internet_url", _http.address("/online")}};
        open();
        authorize("fb", "anna");
    }
    // When the server has the save, and before its answer is read.
    void killAfter(const std::function<void()>& deed) {
        // Emptied so that the loop below can see the save arrive. The deed has to lead to a
        // synchronisation, since nothing else ends the loop.
        kept = Json::object();
        deed();
        while (kept.empty())
            clock.advance(0.01);
        // The run ends with the server knowing the deed and the phone not knowing that it does.
        // The next run has to find this out from the login.
        restart();
        authorize("fb", "anna");
        wait(20);
    }

    Json kept = Json::object();

private:
    TestServer _http;
};

}

TEST_F(ShortestServerTest, CountsNothingTwiceThatItHeardJustBeforeAKill) {
    killAfter([this] { manager->change([](SaveEditor& save) { save.addCoins(100); }); });
    // The entry is still on the disk and its effect already in the server's save. Counting both
    // would give 200.
    EXPECT_EQ(save()["profile"]["coins"], 100);
    EXPECT_EQ(kept["profile"]["coins"], 100);

    for (int level = 1; level < 4; ++level)
        ask("level/start", {{"id", 1}});
    wait(20);
    // A copy of the number before the win, which should bring exactly one life back.
    const int lives = save()["profile"]["life"];
    killAfter([this] {
        manager->keepWin({{"id", 1}, {"score", 50}, {"stars", 1}}); // whose request is sent later
        manager->change([](SaveEditor& save) { save.addCoins(5); });
    });
    EXPECT_EQ(save()["profile"]["life"], lives + 1);
    EXPECT_EQ(save()["profile"]["coins"], 105);
}

TEST_F(ShortestServerTest, TakesNoLifeThatCameBackBeforeTheClockFellBehind) {
    InternetChecker::goOfflineUntilGameLoaded();
    for (int lost = 0; lost < 4; ++lost) {
        ask("level/start", {{"id", 1}});
        ask("level/end", {{"id", 1}, {"complete", 0}});
    }
    time += 86400;
    ASSERT_EQ(ask("auth/getprofile")["profile"]["life"], 5);
    // The clock now stands a day before the lost levels, which therefore seem to lie in the
    // future.
    time -= 2 * 86400;
    restart();
    authorize("fb", "anna");
    InternetChecker::goOfflineUntilGameLoaded(false);
    wait(20);
    EXPECT_FALSE(save().contains("entries"));
    // The four lives were seen to be back by the later clock. Reckoning them again by the earlier
    // one must not take them away.
    EXPECT_EQ(save()["profile"]["life"], 5);
}

TEST_F(GameServerTest, AGuestsServerHearsAgainOfAGuestWhoHasLeftANewAccountForGood) {
    authorize("no");
    win(1);
    remote.player = NEWCOMER;
    // The connection breaks as soon as the login is answered, so the phone gets no confirmation
    // that the guest's things have arrived in the new account.
    manager->authorize("fb", "newcomer", [this](const Json&) { unplug(); });
    wait(2);
    authorize("no");
    plugIn();
    for (const int64_t seconds : {0, 90'000}) {
        time += seconds;
        win(2, 1000 + static_cast<int>(seconds));
        wait(5);
        // Soon after the move the guest's entries are held back. After another 90000 seconds, 25
        // hours, they are told and gone.
        EXPECT_EQ(save().contains("entries"), seconds == 0) << "a lost phone would take along what has moved";
    }
    // The second score for level 2 is 1000 + 90000, which shows that the later win has arrived as
    // well.
    EXPECT_EQ(levelsOf(remote.guest), "1:1000 2:91000");
}
