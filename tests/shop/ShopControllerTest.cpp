/*
 * Runs the shop against an offline server and a store that the test controls, from buying with
 * coins to cash purchases that are refused, time out or are answered late. The fixture registers
 * the controllers, fills the price table and saves a player with 100 coins. The tests then change
 * the save, the table or the switches of the store and read back the balance, the save and the
 * dialogs. Buying with coins and paying with money gather their callbacks in one shared string, so
 * an answer that comes after the call has returned still shows. Dialogs and timeouts take effect
 * while stage.wait() lets time pass.
 */
#include "shop/Offer.h"

#include "framework/TestFramework.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"
#include "server/offline/MobileServerManager.h"
#include "services/MobileController.h"
#include "shop/TestStore.h"

#include <gtest/gtest.h>

namespace {

// The view name has to match the bare pack that the fixture adds. That is enough here, since the
// tests ask whether the dialog shows and not what it contains.
struct PlainCashShop : DialogFor<CashShop> {
    PlainCashShop() { setViewClassName("Shop"); }
};

struct PlainError : DialogFor<ConnectionError> {
    PlainError() { setViewClassName("Shop"); }
    int displayLevel() const override { return 8; }
};

struct ShopTest : testing::Test, TestFramework {
    ShopTest() {
        // The raw pointer is taken before the move, because newStore is null afterwards and the
        // phone's services own the store.
        auto newStore = std::make_unique<TestStore>();
        store = newStore.get();
        machine.phone.services.purchases = std::move(newStore);
        addPack("Shop", R"({"name": "Shop", "c": []})");
        dialogs().bind<PlainCashShop>();
        dialogs().bind<PlainError>();
        // The connection is built from the manager, so the manager comes first. The table and the
        // save below are reached through ShopController and MobileServerManager, which must both
        // be registered by then.
        auto manager = std::make_shared<MobileServerManager>(MobileConfigVO{});
        systemManager.registerController(manager);
        systemManager.registerController(std::make_shared<ServerConnection>(manager));
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
        systemManager.registerController(std::make_shared<MobileController>(systemManager));
        systemManager.registerController(std::make_shared<ShopController>(systemManager));
        // Mixes the forms a table may come in: ids and prices as text or numbers, "visible" as 1
        // or true. Ids repeat across types, as with 1 for "bow" and "plus5", so an id means
        // something only together with its type. "hidden" lacks "visible" and is not found by
        // name, while "cat_1" lacks it too and can still be bought from the skill list.
        stuff().update(Json::parse(R"([
            {"id": "1", "type": "booster", "name": "bow", "price": "29", "visible": 1, "min_level": "2"},
            {"id": 1, "type": "service", "name": "plus5", "price": 29, "visible": 1, "count": 5},
            {"id": 2, "type": "service", "name": "add_life", "price": 40, "visible": true},
            {"id": 5, "type": "service", "name": "hidden", "price": 1, "old_price": 2},
            {"id": 4, "type": "service", "name": "vip_3", "price": 49, "visible": 1, "duration": 100,
             "vip_type": 3, "sale": {"price": 19.5, "to_ts": 99999999999}},
            {"id": 8, "type": "service", "name": "late", "price": 7, "visible": 1,
             "sale": {"price": 1, "to_ts": 1}},
            {"id": 6, "type": "resource", "name": "herb", "price": 3, "visible": 1},
            {"id": 5, "type": "skills", "name": "cat_1", "price": 29}])"));
        // 60 coins are left after one life for 40. The third hero's active skill 5 holds the
        // count, as text, that buying "cat_1" later puts into the save as the number 270.
        save({{"profile", {{"level", 7}, {"coins", 100}, {"life", 1}, {"max_life", 5}}},
              {"heroes", Json::parse(R"([{}, {}, {"skills": {"active": {"5": {"count": "270"}}}}])")}});
    }

    // Dereferences the controller unchecked, as the helpers below do, so it works only once the
    // constructor has registered it.
    ShopController& shop() { return *systemManager.getController<ShopController>(); }
    StuffShopModel& stuff() { return shop().stuffShopModel(); }
    MePlayerModel& player() { return systemManager.getController<PlayerController>()->mePlayerModel(); }
    Json save() { return manager().getOfflineSave(); }
    // Takes just the sections that a test changes; the coins, for example, survive a save of
    // "user_boosters" alone.
    void save(const Json& sections) { manager().saveOfflineSave(sections); }
    MobileServerManager& manager() { return *systemManager.getController<MobileServerManager>(); }

    // "ok", an error, "cancelled", or nothing yet.
    std::string buy(const StuffItem& item, int count = 1) {
        // Callbacks append instead of assigning, so a second answer to the same purchase would
        // show as "okok" and fail the test. An empty result means that the purchase is still
        // waiting.
        outcome.clear();
        shop().buyStuff(
            {.item = item,
             .count = count,
             .done = [this](const ServerAnswer& answer) { outcome += answer.ok() ? "ok" : answer.error; },
             .cancelled = [this] { outcome += "cancelled"; }});
        return outcome;
    }
    std::string outcome;

    // "bought", "failed" or nothing yet, and what the player was told.
    std::string pay(const std::string& product) {
        outcome.clear();
        // The callback may run long after this returns, for instance at a timeout, which is why it
        // writes to the member and not to a local string.
        shop().buyCoinsForCash(product, [this](bool isBought) { outcome += isBought ? "bought" : "failed"; });
        return outcome + told();
    }
    std::string told() {
        // Looks at the current dialog alone; with another one there, or none, the player counts as
        // told nothing.
        const Dialog* dialog = dialogs().currentDialog();
        if (!dialog || dialog->request().type() != TypeKey::of<ConnectionError>())
            return "";
        // Read before the dialog is hidden, since the arguments belong to its request. Every error
        // other than PURCHASE counts as one of the server.
        const bool isOfStore =
            dialog->request().arguments<ConnectionError>().error == ConnectionError::PURCHASE;
        // Closing the dialog and letting a moment pass keeps this message from being counted again
        // by the next call.
        dialogs().hide<ConnectionError>(true);
        stage.wait(0.1);
        return isOfStore ? ", the store" : ", the server";
    }
    // Not owned. It dangles as soon as a test puts another object into the phone's services.
    TestStore* store;
};

// The balance runs 100 - 40 = 60 for the life, then 41 after the VIP days and 34 after "late".
// Each check depends on the purchases before it, so their order matters.
TEST_F(ShopTest, CoinsBuyWhatTheTableSays) {
    EXPECT_EQ(stuff().getStuffItemVOByNameFromServiceArray("hidden"), nullptr);
    EXPECT_TRUE(stuff().isSaleEnabled());
    EXPECT_EQ(stuff().getStuffItemVOByIDFromArrayByType(1, "booster")->name, "bow");
    EXPECT_EQ(stuff().getStuffItemVOByIDFromArrayByType(1, "service")->name, "plus5");

    EXPECT_EQ(buy(stuff().getLifeStuffItemVO()), "ok");
    EXPECT_EQ(player().coins(), 60);
    EXPECT_EQ(player().lifeCount(), 5);
    EXPECT_FALSE(stuff().getVIP3DayStuffItemVO()->saleItemVO->isQuantityBased());
    // The sale price of 19.5 takes 19 whole coins, 60 - 19 = 41; the full price of 49 would have
    // left 11.
    EXPECT_EQ(buy(stuff().getVIP3DayStuffItemVO()), "ok") << "for the price of the sale";
    EXPECT_EQ(player().coins(), 41);
    EXPECT_TRUE(player().isVIP());
    // The sale ended at timestamp 1, so the full price of 7 is due and not 1.
    EXPECT_EQ(buy(stuff().getStuffItemVOByNameFromServiceArray("late")), "ok") << "its sale is over";
    EXPECT_EQ(player().coins(), 34);
    // 41 coins are exactly enough for what follows: four herbs at 3 make 12, and "cat_1" costs the
    // remaining 29.
    save({{"profile", {{"level", 7}, {"coins", 41}, {"life", 1}, {"max_life", 5}}}});
    EXPECT_EQ(buy(stuff().getViralResourceStuffItemVO(), 4), "ok");
    EXPECT_EQ(save()["resources"]["6"], 4);
    EXPECT_EQ(buy(stuff().getStuffByNameFromSkillList("cat_1")), "ok");
    EXPECT_EQ(save()["color_skills"]["5"], 270);
    EXPECT_EQ(player().coins(), 0);
}

TEST_F(ShopTest, ATableOfTheServerReplacesOnlyWhatItBringsAndNothingWhereAPriceIsWrong) {
    // The tables arrive one after the other. In the first, the stray 7 is skipped and "arrow" is
    // taken over. In the second, the price "nine" spoils the whole table, so "arrow" stays and
    // "plus5" keeps its count of 5 although its own entry, with 99, is well formed.
    for (const char* table :
         {R"([{"id": 1, "type": "booster", "name": "arrow", "price": 9, "visible": 1}, 7])",
          R"([{"id": 1, "type": "booster", "name": "gift", "price": "nine", "visible": 1},
              {"id": 1, "type": "service", "name": "plus5", "price": 1, "count": 99, "visible": 1}])"}) {
        systemManager.getController<ServerConnection>()->dispatchSections(
            {{"shop_items", Json::parse(table)}});
        EXPECT_EQ(stuff().getBoosterStuffItemVOByID(1)->name, "arrow");
        EXPECT_EQ(stuff().getAdditionalMovesStuffItemVO()->buingCount, 5);
    }
}

TEST_F(ShopTest, WhoLacksCoinsIsLedToTheCoinShopAndBuysOnceTheyAreThere) {
    // With 10 coins the life for 40 is out of reach, so the purchase neither succeeds nor fails
    // but waits behind the coin shop. Hiding that shop is what cancels it.
    save({{"profile", {{"level", 7}, {"coins", 10}, {"life", 1}, {"max_life", 5}}}});
    EXPECT_EQ(buy(stuff().getLifeStuffItemVO()), "");
    stage.wait(1);
    ASSERT_TRUE(dialogs().checkShowing<CashShop>());
    shop().cashShopDialogHelper().hide();
    stage.wait(1);
    EXPECT_EQ(outcome, "cancelled");

    buy(stuff().getLifeStuffItemVO());
    stage.wait(1);
    // Each save with a new balance makes the waiting purchase look again: 30 is still short of 40,
    // while 90 closes the shop, pays and leaves 50.
    save({{"profile", {{"level", 7}, {"coins", 30}, {"life", 1}, {"max_life", 5}}}});
    EXPECT_EQ(outcome, "") << "not enough yet";
    save({{"profile", {{"level", 7}, {"coins", 90}, {"life", 1}, {"max_life", 5}}}});
    stage.wait(1);
    EXPECT_FALSE(dialogs().checkShowing<CashShop>());
    EXPECT_EQ(outcome, "ok");
    EXPECT_EQ(player().coins(), 50);
}

TEST_F(ShopTest, NobodyPaysAPriceThatHasChangedWhileTheyBoughtCoins) {
    save({{"profile", {{"level", 7}, {"coins", 10}, {"life", 1}, {"max_life", 5}}}});
    buy(stuff().getLifeStuffItemVO());
    stage.wait(1);
    // The life doubles its price from 40 to 80 during the wait. The 90 coins that follow would
    // cover it, but the player agreed to 40, so the purchase is cancelled and the balance stays
    // untouched.
    stuff().update(
        Json::parse(R"([{"id": 2, "type": "service", "name": "add_life", "price": 80, "visible": 1}])"));
    save({{"profile", {{"level", 7}, {"coins", 90}, {"life", 1}, {"max_life", 5}}}});
    stage.wait(1);
    EXPECT_EQ(outcome, "cancelled");
    EXPECT_EQ(player().coins(), 90);
    EXPECT_FALSE(dialogs().checkShowing<CashShop>());
}

// Nobody listens here, so the offer hears of the new price only when it is pressed.
TEST_F(ShopTest, AnOfferSellsOnlyForThePriceThatItHasShown) {
    Offer offer(systemManager);
    // The offer gets a function and not an item, so it can look the item up again when pressed and
    // notice that the price has moved.
    offer.sell([this] { return stuff().getLifeStuffItemVO(); });
    EXPECT_EQ(offer.price(), 40);
    stuff().update(
        Json::parse(R"([{"id": 2, "type": "service", "name": "add_life", "price": 80, "visible": 1}])"));
    std::string told;
    const auto press = [&] {
        offer.buy([&](const ServerAnswer& answer) { told += answer.ok() ? "bought " : "failed "; },
                  [&] { told += "cancelled "; });
    };
    // The first press finds 80 where 40 was shown: it cancels, takes no coins and shows the new
    // price. The second press agrees to 80, and 100 - 80 leaves 20.
    press();
    EXPECT_EQ(player().coins(), 100);
    EXPECT_EQ(offer.price(), 80);
    press();
    EXPECT_EQ(told, "cancelled bought ");
    EXPECT_EQ(player().coins(), 20);
}

TEST_F(ShopTest, MoneyBuysWhatAProductHolds) {
    // The bonus reaches the shop by way of the server manager, before the purchase. It makes 100 +
    // 135 + 15 = 250 coins, and its service 7 is the infinite life listed in the table below.
    manager().dispatch(GameServerManager::REAL_PACK_BONUS, Json::parse(R"({
        "coins_pack_135": [{"type": "coins", "count": 15, "id": ""}, {"type": "service", "id": "7"}]})"));
    stuff().update(Json::parse(R"([
        {"id": 7, "type": "service", "name": "infinite_life_30", "price": 39, "visible": 1, "duration": 1800},
        {"id": 1, "type": "booster", "name": "bow", "price": 29, "visible": 1},
        {"id": 2, "type": "booster", "name": "mirror", "price": 59, "visible": 1}])"));

    EXPECT_EQ(pay("coins_pack_135"), "bought");
    EXPECT_EQ(player().coins(), 250) << "with its bonus";
    EXPECT_TRUE(player().isInfiniteLife());
    EXPECT_TRUE(player().hasRealCashPayment());

    // The starter pack brings 135 coins, 250 + 135 = 385, and two of each booster. The mirrors in
    // the save grow from 3 to 5, and a second entry with 2 is added for the booster that the
    // player did not have.
    save({{"user_boosters", {{{"booster_id", "2"}, {"amount", 3}, {"name", "mirror"}}}}});
    EXPECT_EQ(pay("starter_pack"), "bought");
    EXPECT_EQ(player().coins(), 385);
    EXPECT_EQ(save()["starter_pack"], 1);
    EXPECT_EQ(save()["user_boosters"][0]["amount"], 5);
    EXPECT_EQ(save()["user_boosters"][1]["amount"], 2);
    // A purchase has to be closed with the store once its goods are handed out, or it would be
    // offered again at the next start.
    EXPECT_TRUE(store->account->open.empty());

    // The test store prices products by their place in the request: 0.99 for the first and 1 more
    // for each one after it. "wheel" at 14.99 is thus the fifteenth, and a product put in front of
    // it changes this number.
    for (const auto& [product, price] : {std::pair("coins_pack_25", "0.99USD"), {"wheel", "14.99USD"}})
        EXPECT_EQ(shop().billing().getProductPrice(product)->text(), price);
}

TEST_F(ShopTest, WhoeverCannotBuyIsToldWhyAndNothingHangs) {
    store->next = StoreOutcome::CANCELLED;
    EXPECT_EQ(pay("coins_pack_25"), "failed") << "they know that they cancelled";
    store->next = StoreOutcome::FAILED;
    EXPECT_EQ(pay("coins_pack_25"), "failed, the server");

    // The first purchase stays without an answer, so the second is refused at once, before it
    // reaches the store.
    store->isSilent = true;
    EXPECT_EQ(pay("coins_pack_25"), "");
    EXPECT_EQ(pay("coins_pack_135"), "failed, the store") << "one at a time";
    outcome.clear();
    // Still the answer to coins_pack_25, as the refused purchase left it alone; hence 100 + 25 =
    // 125 coins further down.
    const auto late = store->answer;
    // Longer than the shop waits for the store. The purchase then counts as failed and no longer
    // blocks the next one.
    stage.wait(21);
    EXPECT_EQ(outcome + told(), "failed, the server");
    EXPECT_FALSE(shop().processPurchase());
    late(StoreOutcome::BOUGHT);
    EXPECT_EQ(player().coins(), 125) << "paid is paid, however late";
    EXPECT_EQ(outcome, "failed") << "nobody is told twice";

    InternetChecker::goOfflineUntilGameLoaded();
    EXPECT_EQ(pay("coins_pack_25"), "failed, the server");
    // Destroys the test store, so the store pointer must not be used from here on.
    machine.phone.services.purchases = std::make_unique<Purchases>();
    EXPECT_EQ(pay("coins_pack_25"), "failed, the store");
    EXPECT_EQ(player().coins(), 125);
}

TEST_F(ShopTest, TheStoreAsksNobodyForMoneyWhoWasToldThatThePurchaseHasFailed) {
    // The shop asks for open purchases before it asks the store to sell. Holding that answer back
    // stops the purchase before any money is involved.
    store->isSlow = true;
    EXPECT_EQ(pay("coins_pack_25"), "");
    const auto late = store->tellOpen;
    stage.wait(21);
    EXPECT_EQ(outcome + told(), "failed, the server");
    // The answer arrives after the timeout. The store would sell at once if asked, so a count of 0
    // shows that the shop has dropped the purchase.
    late();
    EXPECT_EQ(store->account->sold, 0);
    EXPECT_EQ(outcome, "failed");
}

TEST_F(ShopTest, AnErrorOfThePacksEndsTheWaitForTheStore) {
    store->isSilent = true;
    EXPECT_EQ(pay("coins_pack_25"), "");
    shop().cashShopModel().dispatch(CashShopModel::PURCHASE_ERROR);
    EXPECT_EQ(told(), ", the server");
}

// The game is killed between the store's "bought" and the coins, or between the coins and its thanks.
TEST_F(ShopTest, APurchaseOutlivesTheGameAndCountsOnce) {
    // The store books the sale and keeps it open, but the shop never hears of it.
    store->isKilled = true;
    pay("coins_pack_275");
    stage.wait(21); // Nobody waits for it any more.
    EXPECT_EQ(player().coins(), 100);
    // Copied while the purchase is open, to hand in the same order a second time below.
    const auto paid = store->account->open;

    // Initializing again plays the next start of the game. The open purchase is found, its coins
    // are added, 100 + 275 = 375, and it is closed.
    systemManager.getController<MobileController>()->initialize();
    settle();
    stage.wait(0.1);
    EXPECT_EQ(player().coins(), 375);
    EXPECT_TRUE(store->account->open.empty());

    // As if the game had ended after the coins but before the purchase was closed. The order is
    // known by now, so it adds no coins and "paid" stays 1.
    store->account->open = paid;
    systemManager.getController<MobileController>()->mobile().socialManager().restore();
    EXPECT_EQ(player().coins(), 375);
    EXPECT_EQ(save()["profile"]["paid"], 1);
}

TEST_F(ShopTest, TheServersPacksAreFoundByWhatTheyAreFor) {
    CashShopModel& packs = shop().cashShopModel();
    auto send = [&](const char* list) {
        systemManager.getController<ServerConnection>()->dispatchSections(
            {{"real_packs", Json::parse(list)}});
    };
    // Two lists in a row show what outlasts a new one. For type 3 the first pack found is kept, id
    // 1, though the second list lacks it; for type 4 the latest wins, id 6 over id 2. Pack 3 falls
    // from 2 to 0.5 and so sorts before pack 4 at 0.99.
    send(
        R"([{"id": 1, "type": 3, "price": 5}, {"id": 2, "type": 4}, {"id": 3, "type": 3, "visible": 1, "price": 2},
             {"id": 4, "visible": 1, "price": 0.99, "currency": "USD", "extended_info": ["promotion"],
              "bonus": [{"type": "coins", "count": 10}, {"type": "service", "id": 7}, {"type": "coins", "count": 5}]}])");
    send(
        R"([{"id": 5, "type": 3}, {"id": 6, "type": 4}, {"id": 4, "visible": 1, "price": 0.99, "currency": "USD",
              "extended_info": ["promotion"], "extended_price": {"RUB": {"price": 75}},
              "bonus": [{"type": "coins", "count": 10}, {"type": "service", "id": 7}, {"type": "coins", "count": 5}]},
             {"id": 3, "type": 3, "visible": 1, "price": 0.5, "bonus": false}])");
    EXPECT_EQ(packs.addStepCashItemVO()->id, 1) << "the first one stays";
    EXPECT_EQ(packs.addTimeCashItemVO()->id, 6);
    EXPECT_EQ(packs.shortedVisibleCashItemVOVec().front()->id, 3);
    EXPECT_EQ(packs.getCashItemVOById(1), nullptr);
    // Pack 4 alone counts, because the "bonus" of pack 3 is false and not a list.
    EXPECT_EQ(packs.bonusCashItemVOVec().size(), 1u);

    const auto pack = packs.getCashItemVOByParamName("promotion");
    ASSERT_EQ(pack, packs.getCashItemVOById(4));
    // Coin bonuses are added up, 10 + 5 = 15, and kept apart from the others, so asking for a
    // bonus of type "coins" finds none. The service is found without an id or by "7", although the
    // list has the number 7.
    EXPECT_EQ(pack->coinsBonusCashItemVO->bonusCount, 15);
    EXPECT_TRUE(pack->getBonusByTypeAndId("service") && pack->getBonusByTypeAndId("service", "7"));
    EXPECT_FALSE(pack->getBonusByTypeAndId("coins") || pack->getBonusByTypeAndId("service", "8"));
    EXPECT_FALSE(pack->isHasLabelPromo());
    // The second argument is a rate. "usd" is the pack's own currency in any case of letters and
    // stays 0.99, EUR has no price of its own and becomes 0.99 * 2 = 1.98, and RUB takes its
    // listed 75 without the rate.
    for (const auto& [currency, price] : {std::pair("usd", 0.99), {"EUR", 1.98}, {"RUB", 75.0}}) {
        pack->setCurrency(currency, 2);
        EXPECT_EQ(pack->price(), price) << currency;
    }

    // From here on type 8 marks the time pack. Pack 9 comes later in the list but has the old type
    // 4, so pack 8 is chosen.
    packs.setStepAndTimeType(7, 8);
    send(R"([{"id": 8, "type": 8}, {"id": 9, "type": 4}])");
    EXPECT_EQ(packs.addTimeCashItemVO()->id, 8);
}

}
