#include "shop/ShopController.h"

#include "framework/TestFramework.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/MobileServerManager.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"

#include <gtest/gtest.h>

namespace {

struct PlainCashShop : DialogFor<CashShop> {
    PlainCashShop() { setViewClassName("Shop"); }
};

struct ShopTest : testing::Test, TestFramework {
    ShopTest() {
        addPack("Shop", R"({"name": "Shop", "c": []})");
        dialogs().bind<PlainCashShop>();
        auto manager = std::make_shared<MobileServerManager>(MobileConfigVO{});
        systemManager.registerController(manager);
        systemManager.registerController(std::make_shared<ServerConnection>(manager));
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
        systemManager.registerController(std::make_shared<ShopController>(systemManager));
        stuff().update(Json::parse(R"([
            {"id": "1", "type": "booster", "name": "bow", "price": "29", "visible": 1, "min_level": "2"},
            {"id": 1, "type": "service", "name": "plus5", "price": 29, "visible": 1, "count": 5},
            {"id": 2, "type": "service", "name": "add_life", "price": 40, "visible": true},
            {"id": 5, "type": "service", "name": "hidden", "price": 1, "old_price": 2},
            {"id": 4, "type": "service", "name": "vip_3", "price": 49, "visible": 1, "duration": 100,
             "vip_type": 3, "sale": {"price": 19.5, "to_ts": 1}},
            {"id": 6, "type": "resource", "name": "herb", "price": 3, "visible": 1},
            {"id": 5, "type": "skills", "name": "cat_1", "price": 29}])"));
        save({{"profile", {{"level", 7}, {"coins", 100}, {"life", 1}, {"max_life", 5}}},
              {"heroes", Json::parse(R"([{}, {}, {"skills": {"active": {"5": {"count": "270"}}}}])")}});
    }

    ShopController& shop() { return *systemManager.getController<ShopController>(); }
    StuffShopModel& stuff() { return shop().stuffShopModel(); }
    MePlayerModel& player() { return systemManager.getController<PlayerController>()->mePlayerModel(); }
    Json save() { return manager().getOfflineSave(); }
    void save(const Json& sections) {
        manager().saveOfflineSave(sections);
        systemManager.getController<ServerConnection>()->dispatchSections(save());
    }
    MobileServerManager& manager() { return *systemManager.getController<MobileServerManager>(); }

    // "ok", an error, "cancelled", or nothing yet.
    std::string buy(const StuffItem& item, int count = 1) {
        outcome.clear();
        shop().buyStuff(
            {.item = item,
             .count = count,
             .done = [this](const ServerAnswer& answer) { outcome += answer.ok() ? "ok" : answer.error; },
             .cancelled = [this] { outcome += "cancelled"; }});
        return outcome;
    }
    std::string outcome;
};

TEST_F(ShopTest, CoinsBuyWhatTheTableSays) {
    EXPECT_EQ(stuff().getStuffItemVOByNameFromServiceArray("hidden"), nullptr);
    EXPECT_TRUE(stuff().isSaleEnabled());
    EXPECT_EQ(stuff().getStuffItemVOByIDFromArrayByType(1, "booster")->name, "bow");
    EXPECT_EQ(stuff().getStuffItemVOByIDFromArrayByType(1, "service")->name, "plus5");

    EXPECT_EQ(buy(stuff().getLifeStuffItemVO()), "ok");
    EXPECT_EQ(player().coins(), 60);
    EXPECT_EQ(player().lifeCount(), 5);
    EXPECT_EQ(buy(stuff().getVIP3DayStuffItemVO()), "ok") << "for the price of the sale";
    EXPECT_EQ(player().coins(), 41);
    EXPECT_TRUE(player().isVIP());
    EXPECT_EQ(buy(stuff().getViralResourceStuffItemVO(), 4), "ok");
    EXPECT_EQ(save()["resources"]["6"], 4);
    EXPECT_EQ(buy(stuff().getStuffByNameFromSkillList("cat_1")), "ok");
    EXPECT_EQ(save()["color_skills"]["5"], 270);
    EXPECT_EQ(player().coins(), 0);
}

TEST_F(ShopTest, ATableOfTheServerReplacesOnlyWhatItBrings) {
    systemManager.getController<ServerConnection>()->dispatchSections(Json::parse(
        R"({"shop_items": [{"id": 1, "type": "booster", "name": "arrow", "price": 9, "visible": 1}, 7]})"));
    EXPECT_EQ(stuff().getBoosterStuffItemVOByID(1)->name, "arrow");
    EXPECT_EQ(stuff().getAdditionalMovesStuffItemVO()->buingCount, 5);
}

TEST_F(ShopTest, WhoLacksCoinsIsLedToTheCoinShopAndBuysOnceTheyAreThere) {
    save({{"profile", {{"level", 7}, {"coins", 10}, {"life", 1}, {"max_life", 5}}}});
    EXPECT_EQ(buy(stuff().getLifeStuffItemVO()), "");
    stage.wait(1);
    ASSERT_TRUE(dialogs().checkShowing<CashShop>());
    dialogs().hide<CashShop>();
    stage.wait(1);
    EXPECT_EQ(outcome, "cancelled");

    buy(stuff().getLifeStuffItemVO());
    stage.wait(1);
    save({{"profile", {{"level", 7}, {"coins", 30}, {"life", 1}, {"max_life", 5}}}});
    EXPECT_EQ(outcome, "") << "not enough yet";
    save({{"profile", {{"level", 7}, {"coins", 90}, {"life", 1}, {"max_life", 5}}}});
    EXPECT_EQ(outcome, "ok");
    stage.wait(1);
    EXPECT_FALSE(dialogs().checkShowing<CashShop>());
    EXPECT_EQ(outcome, "ok");
    EXPECT_EQ(player().coins(), 50);
}

}
