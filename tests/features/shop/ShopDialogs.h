// The shop's dialogs as they are registered, and a store that sells.
#pragma once

#include "app/Features.h"
#include "features/TestDialogs.h"
#include "game/VideoAdsController.h"
#include "hud/dialogs/SystemDialogs.h"
#include "server/Timestamp.h"
#include "shop/FirstPaidModel.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/TestStore.h"
#include "shop/VIPController.h"

// A guest on level 12 with 50 coins and no lives, in front of the real shop dialogs. Prices come
// from the game's own shop table, purchases go to a TestStore, and tests replace the profile with
// save() while dialogs are open.
struct ShopDialogsTest : testing::Test, TestDialogs {
    ShopDialogsTest() {
        // The phone owns the store and the fixture keeps a plain pointer to steer it. The store
        // has to be in place before loadProducts(), since the billing asks for its products there.
        auto newStore = std::make_unique<TestStore>();
        store = newStore.get();
        machine.phone.services.purchases = std::move(newStore);
        shop().billing().loadProducts();
        // The path is relative, so the tests have to run from the folder that holds content.
        std::ifstream table("content/configs/mobile_shop.json");
        shop().stuffShopModel().update(Json::parse(table)["shop_items"]);
        systemManager.registerController(std::make_shared<VideoAdsController>(systemManager));
        systemManager.registerController(std::make_shared<VIPController>(systemManager));
        systemManager.registerModel(std::make_shared<FirstPaidModel>(systemManager));
        systemManager.registerController(std::make_shared<OnePurchaseSaleController>(systemManager));
        registerShop(systemManager);
        dialogs().bind<ConnectionErrorDialog>();
        dialogs().bind<EmptyDialog<EnterLevel>>();
        screens().bind<EmptyScreen<Lobby>>();
        systemManager.getController<MobileController>()->initialize();
        wait(0.2);
        save({{"profile", {{"level", 12}, {"coins", 50}, {"life", 0}, {"max_life", 5}}}});
        // Handed over as if the server had sent it. Pack 12 with 275 coins belongs to the first
        // purchase, pack 13 with 135 is marked as a promotion; the tests add up their balances
        // from these numbers.
        systemManager.getController<ServerConnection>()->dispatchSections(Json::parse(R"({
            "real_packs": [{"id": 12, "count": 275}, {"id": 13, "count": 135, "extended_info": ["promotion"]}],
            "first_pay": {"enabled": "1", "time": 3725, "real_pack_id": 12}})"));
    }

    ShopController& shop() { return *systemManager.getController<ShopController>(); }
    MePlayerModel& player() { return players().mePlayerModel(); }
    void save(const Json& sections) {
        systemManager.getController<MobileServerManager>()->saveOfflineSave(sections);
    }

    // For half the price, until tomorrow.
    void putOnSale(const std::vector<std::string>& names, int quantity = -1) {
        // Starts from the file each time, so the table that is passed on has a sale just on the
        // named items. 80000 seconds are a little over 22 hours.
        std::ifstream file("content/configs/mobile_shop.json");
        Json table = Json::parse(file)["shop_items"];
        for (Json& item : table)
            if (std::ranges::count(names, item["name"].get<std::string>()) > 0)
                item["sale"] = {
                    {"price", 10}, {"to_ts", Timestamp::time() + 80000}, {"available_quantity", quantity}};
        shop().stuffShopModel().update(table);
    }

    // Until the dialog stands, or none is left.
    void settleDialogs() {
        // Runs for at most 60 steps of 0.1 seconds. The first six are never cut short, so that a
        // dialog about to open or close isn't taken for a settled state. After the last step it
        // returns without an error, and the caller's own checks have to notice.
        for (int frame = 0; frame < 60; ++frame) {
            settle();
            stage->step(0.1);
            const Dialog* dialog = dialogs().currentDialog();
            if (frame > 5 && (!dialog || dialog->isShown()))
                return;
        }
    }

    // Not owned; it is valid as long as the phone keeps this store.
    TestStore* store;
};
