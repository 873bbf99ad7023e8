// The wheel of fortune with a store that sells its turns and a server that draws the prizes.
#include "features/TestDialogs.h"

#include "app/Features.h"
#include "features/wheel/ExtraSpins.h"
#include "features/wheel/WheelOfFortuneDialog.h"
#include "game/VideoAdsController.h"
#include "hud/dialogs/SystemDialogs.h"
#include "services/BackKey.h"
#include "shop/TestStore.h"
#include "shop/WheelModel.h"
#include "shop/WheelOfFortuneController.h"

namespace {

// Puts a test store, the back key and the wheel's model and controller into the system, and gives
// the server answers for the status, the roll and the taking of a prize. These answers are
// defaults: a test that answers the same path later gets its own one instead, which is how a roll
// can fail first and succeed afterwards.
struct WheelTest : testing::Test, TestDialogs {
    WheelTest() {
        auto newStore = std::make_unique<TestStore>();
        // The pointer has to be taken before the move, because the services own the store from
        // then on. It stays usable only as long as they keep that store.
        store = newStore.get();
        machine.phone.services.purchases = std::move(newStore);
        // The products are loaded after the store has been put in, so that billing asks this store
        // for them.
        systemManager.getController<ShopController>()->billing().loadProducts();
        systemManager.registerController(std::make_shared<BackKey>(systemManager));
        systemManager.registerController(std::make_shared<VideoAdsController>(systemManager));
        systemManager.registerModel(std::make_shared<WheelModel>(systemManager));
        systemManager.registerController(std::make_shared<WheelOfFortuneController>(systemManager));
        registerWheel(systemManager);
        dialogs().bind<ConnectionErrorDialog>();
        answer("wheel-fortune/getwheelstatus", Json::object());
        answer("wheel-fortune/takeprize", {{"profile", {{"level", 20}, {"coins", 1100}}}});
        // A test that draws nothing itself wins 1000 coins. With the 100 that a connected player
        // has, this makes the 1100 in the answer to takeprize, so these numbers must be changed
        // together.
        draw("coins", 16, 1000);
    }

    // Sets what the server will answer to the next roll, and rolls nothing itself.
    void draw(const char* type, int id, int count) {
        answer("wheel-fortune/rollwheel",
               {{"wheel_fortune_roll", {{"prize", {{"id", id}, {"type", type}, {"count", count}}}}}});
    }
    WheelModel& wheel() { return *systemManager.getModel<WheelModel>(); }
    // True from a paid turn whose roll has failed until a later roll succeeds.
    bool isOwed() { return systemManager.getController<WheelOfFortuneController>()->givePlayerFreeSpin(); }
    int coins() { return players().mePlayerModel().coins(); }

    TestStore* store;
};

}

TEST_F(WheelTest, APaidTurnBringsItsPrizeIntoThePurse) {
    connect({}, 0);
    open(WheelOfFortune{});
    StageForTests::save(stage->picture(), "wheel");
    press("BtnSpinMoney");
    StageForTests::save(stage->picture(), "wheel_turns");
    EXPECT_TRUE(wheel().isRolledNow());
    // The back key is pressed while the wheel is turning, and the dialog must survive it, since
    // the prize is still to be shown and taken.
    systemManager.getController<BackKey>()->press();
    wait(7);
    StageForTests::save(stage->picture(), "wheel_prize");
    EXPECT_FALSE(wheel().isRolledNow());
    // The prize is known by now but not yet in the purse: the coins go from 100 to 1100 only when
    // BtnCheck is pressed.
    EXPECT_EQ(coins(), 100);
    press("BtnCheck");
    EXPECT_FALSE(dialogs().currentDialog());
    EXPECT_EQ(coins(), 1100);
    EXPECT_FALSE(wheel().prize());
    EXPECT_FALSE(isOwed());
    EXPECT_EQ(systemManager.getController<MobileServerManager>()->getOfflineSave()["wheel_prize"], false)
        << "the next run would take it once more";
}

TEST_F(WheelTest, WhatWasPaidForIsOwedUntilTheWheelHasTurned) {
    connect({}, 0);
    // The purchase succeeds but the roll does not, so the player has paid and got nothing yet.
    http.answer("/wheel-fortune/rollwheel", {.body = R"({"error": "busy"})"});
    open(WheelOfFortune{});
    press("BtnSpinMoney");
    EXPECT_TRUE(isOwed());
    dialogs().hide<ConnectionError>(true);
    dialogs().hide<WheelOfFortune>(true);
    wait(0.5);
    draw("booster", 2, 1);
    // No button is pressed after this: opening the wheel is enough to use up the turn that is
    // owed.
    open(WheelOfFortune{});
    EXPECT_FALSE(isOwed());
    // One sale for two attempts shows that the second roll was not paid for again.
    EXPECT_EQ(store->account->sold, 1);
    wait(7);
    // The wheel is closed without a press on BtnCheck, and the prize must be taken all the same.
    dialogs().hide<WheelOfFortune>(true);
    EXPECT_FALSE(wheel().prize()) << "nothing that was won is left behind";
}

TEST_F(WheelTest, ARefusedPurchaseLeavesTheWheelAsItWas) {
    connect({}, 0);
    store->next = StoreOutcome::CANCELLED;
    open(WheelOfFortune{});
    press("BtnSpinMoney");
    EXPECT_FALSE(wheel().isRolledNow() || isOwed());
    store->next = StoreOutcome::BOUGHT;
    // The same dialog is still open, so a refusal must also leave the button ready for another
    // purchase.
    press("BtnSpinMoney");
    EXPECT_TRUE(wheel().isRolledNow());
}

TEST_F(WheelTest, WithoutAStoreThePlayerIsToldSo) {
    connect({}, 0);
    store->isDown = true;
    // The fixture has already loaded the products from a working store, so they are loaded again
    // for the failure to be noticed.
    systemManager.getController<ShopController>()->billing().loadProducts();
    open(WheelOfFortune{});
    ASSERT_TRUE(dialogs().checkShowing<ConnectionError>());
    press("BtnOk");
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(WheelTest, AGuestIsInvitedToConnect) {
    // There is no call of connect here, which leaves the player outside the social network.
    systemManager.getController<MobileController>()->initialize();
    wait(0.5);
    stage->resizeWindow(768, 1024);
    systemManager.languageManager()->setCurrentLanguageCode("ru");
    open(WheelOfFortune{});
    EXPECT_TRUE(part("ButtonEnerSocial").visible());
    EXPECT_FALSE(part("BtnSpinMoney").visible());
    StageForTests::save(stage->picture(), "wheel_guest");
}

TEST_F(WheelTest, WhoeverConnectsAtTheWheelMayTurnItFromTheTenthLevelOn) {
    auto& phone = *systemManager.getController<MobileController>();
    phone.initialize();
    // Both sides of the limit are tried at the same wheel: at level 9 connecting closes the
    // dialog, at level 10 it stays open and can be used for the checks after the loop.
    for (const int level : {9, 10}) {
        answer("auth", {{"profile", {{"level", level}, {"coins", 100}, {"life", 5}, {"max_life", 5}}}});
        wait(0.5);
        open(WheelOfFortune{});
        press("ButtonEnerSocial");
        ASSERT_TRUE(phone.mobile().isInSocialNetwork());
        ASSERT_EQ(dialogs().currentDialog() != nullptr, level == 10);
        // Without logging out, the second round would begin with a connected player, and there
        // would be nobody to invite.
        if (level == 9)
            phone.mobile().socialLogOut();
    }
    EXPECT_FALSE(part("ButtonEnerSocial").visible());
    press("BtnSpinMoney");
    EXPECT_TRUE(wheel().prize());
}

TEST_F(WheelTest, AFriendWhoWasNotReachedGivesWayToTheNextOne) {
    connect({"Ann", "Bob"}, 0);
    answer("wheel-fortune/rollwheel", Json::parse(R"({"wheel_fortune_roll":
        {"prize": {"id": 16, "type": "coins", "count": 1000}, "cached": 1}})"));
    open(WheelOfFortune{});
    press("BtnSpinMoney");
    wait(7);
    // The state is set directly on the dialog. The cast to a reference throws std::bad_cast if a
    // dialog of another type is on top.
    dynamic_cast<WheelOfFortuneDialog&>(*dialogs().currentDialog()).setSpinForFriendStateIfPossible();
    facebook->outcome = FacebookAnswer::CANCELLED;
    press("BtnSpinFriend");
    const std::string first = told();
    EXPECT_FALSE(wheel().isRolledNow());
    facebook->outcome = FacebookAnswer::DONE;
    press("BtnSpinFriend");
    // Which friend comes first is left open, so the two requests are compared as a set. If the
    // same friend were asked twice, the set would have one element and the check would fail.
    EXPECT_EQ((std::set{first, told()}), (std::set<std::string>{"request to Ann", "request to Bob"}));
    EXPECT_TRUE(wheel().isRolledNow());
}

TEST_F(WheelTest, AFriendWhoseRequestSeemedLostIsTheOneWhoIsLeftInPeaceAfterwards) {
    connect({"Ann", "Bob"}, 0);
    open(WheelOfFortune{});
    // A silent network keeps the callback in unanswered instead of calling it, so the test can
    // deliver the answer later.
    facebook->isSilent = true;
    auto& extras = *systemManager.getController<ExtraSpins>();
    const std::string asked = extras.getFriendPlayerModelForSpin()->socialID();
    ASSERT_TRUE(extras.askNextFriend());
    systemManager.getController<MobileController>()->mobile().social().stopWaiting();
    const std::string next = extras.getFriendPlayerModelForSpin()->socialID();
    ASSERT_NE(next, asked);
    ASSERT_EQ(facebook->unanswered.size(), 1u);
    // The answer arrives when the next friend has already been chosen. If Ann was asked and Bob is
    // next, it names Ann in "to", and the lock must fall on her and not on Bob.
    facebook->unanswered[0]({FacebookAnswer::DONE, Json{{"request", "r5"}, {"to", {asked}}}.dump()});
    const auto& queue = *systemManager.getController<SmartViralQueueController>();
    EXPECT_TRUE(queue.isLocked(asked, RequestType::SPIN_ASK));
    EXPECT_FALSE(queue.isLocked(next, RequestType::SPIN_ASK));
}

TEST_F(WheelTest, WithoutAServerABowIsWonOnce) {
    systemManager.getController<MobileController>()->initialize();
    // The name "bow" comes from this shop item and turns up again in the offline save below.
    systemManager.getController<MobileServerManager>()->setShopItems(
        {{{"type", "booster"}, {"id", 1}, {"name", "bow"}}});
    wait(0.5);
    // Taking a prize before anything was won must do no harm.
    wheel().takePrize();
    wheel().rollWheel(); // and nobody looks
    ASSERT_TRUE(wheel().prizeAtOffline());
    EXPECT_EQ(wheel().prizeAtOffline()->key(), "booster_1_1");
    wheel().takePrize();
    // The prize is gone after the first call, so this one must not raise the amount from 1 to 2.
    wheel().takePrize();
    const Json save = systemManager.getController<MobileServerManager>()->getOfflineSave();
    EXPECT_EQ(save["user_boosters"], Json::parse(R"([{"booster_id": 1, "amount": 1, "name": "bow"}])"));
}

TEST_F(WheelTest, TheBowAlwaysStandsBesideTheBestPrize) {
    // One layout could have the two side by side by chance, so it is rebuilt and checked 50 times.
    for (int times = 0; times < 50; ++times) {
        systemManager.getController<WheelOfFortuneController>()->updateModel();
        // A set drops duplicates, so a size of 8 means eight different prizes.
        std::set<std::string> prizes;
        for (const WheelItemData& item : wheel().wheelItemDataVec())
            prizes.insert(item.itemType);
        ASSERT_EQ(prizes.size(), 8u);
        // The comparison does not go round the wheel: a best prize in the last sector with the bow
        // in the first one would fail.
        ASSERT_EQ(wheel().getItemIndexByType("booster_1_1"), wheel().getItemIndexByType("service_4_1") + 1);
    }
}

TEST_F(WheelTest, SectorsAreLinedUpAndTheOthersKeepTheirOrder) {
    // This is a copy, so it keeps the old order while the model changes its own.
    const auto before = wheel().wheelItemDataVec();
    wheel().makeStrictItemsSequence({before[5], before[0], before[7]});
    // The digit at place i is the new index of the item that was at i. The new order is 1 2 3 4 5
    // 0 7 6: items 5, 0 and 7 stand together in the order asked for, and 1, 2, 3, 4 and 6 still
    // follow one another. Item 0 is now at 5, hence the leading "5".
    std::string places;
    for (const WheelItemData& item : before)
        places += std::to_string(wheel().getItemIndexByType(item.itemType));
    EXPECT_EQ(places, "50123476");
}
