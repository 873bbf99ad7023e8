// The shop's dialogs with a store that sells, and what becomes of the player who came there for a reason.
#include "features/TestDialogs.h"

#include "app/Features.h"
#include "features/shop/coins/ShopSaleController.h"
#include "features/shop/offers/OnePurchaseSaleDialogs.h"
#include "game/VideoAdsController.h"
#include "hud/dialogs/SystemDialogs.h"
#include "platform/text/Text.h"
#include "player/Offerings.h"
#include "server/Timestamp.h"
#include "shop/FirstPaidModel.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/TestStore.h"
#include "shop/VIPController.h"

namespace {

struct ShopDialogsTest : testing::Test, TestDialogs {
    ShopDialogsTest() {
        auto newStore = std::make_unique<TestStore>();
        store = newStore.get();
        machine.phone.services.purchases = std::move(newStore);
        shop().billing().loadProducts();
        std::ifstream table("content/configs/mobile_shop.json");
        shop().stuffShopModel().update(Json::parse(table)["shop_items"]);
        systemManager.registerController(std::make_shared<VideoAdsController>(systemManager));
        systemManager.registerController(std::make_shared<VIPController>(systemManager));
        systemManager.registerModel(std::make_shared<FirstPaidModel>(systemManager));
        systemManager.registerController(std::make_shared<OnePurchaseSaleController>(systemManager));
        systemManager.registerController(
            std::make_shared<MobilePricepointController>(systemManager, 1, false));
        registerShop(systemManager);
        dialogs().bind<ConnectionErrorDialog>();
        dialogs().bind<EmptyDialog<EnterLevel>>();
        screens().bind<EmptyScreen<Lobby>>();
        systemManager.getController<MobileController>()->initialize();
        wait(0.2);
        save({{"profile", {{"level", 12}, {"coins", 50}, {"life", 0}, {"max_life", 5}}}});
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
        for (int frame = 0; frame < 60; ++frame) {
            settle();
            stage->step(0.1);
            const Dialog* dialog = dialogs().currentDialog();
            if (frame > 5 && (!dialog || dialog->isShown()))
                return;
        }
    }

    TestStore* store;
};

}

TEST_F(ShopDialogsTest, WhoLacksCoinsForLivesBuysSomeAndPlaysOn) {
    save({{"profile", {{"level", 12}, {"coins", 5}, {"life", 0}, {"max_life", 5}}}});
    dialogs().show(BuyLife{7, 0});
    settleDialogs();
    press("BtnBuy2");
    ASSERT_TRUE(sees<CashShop>());
    EXPECT_FALSE(part("ItemCoinsPack6").visible()) << "not for the first purchase";
    press("ItemCoinsPack2.BtnBuy");
    wait(1);
    EXPECT_EQ(player().coins(), 5 + 135 - 29);
    EXPECT_EQ(player().lifeCount(), 5);
    EXPECT_TRUE(sees<EnterLevel>()) << "the level that was chosen";
}

TEST_F(ShopDialogsTest, WithoutAStoreThePlayerIsToldSoAndGoesOn) {
    store->isDown = true;
    shop().billing().loadProducts();
    save({{"profile", {{"level", 12}, {"coins", 5}, {"life", 0}, {"max_life", 5}}}});
    dialogs().show(BuyLife{7, 0});
    settleDialogs();
    press("BtnBuy3");
    ASSERT_TRUE(sees<ConnectionError>());
    StageForTests::save(stage->picture(), "shop_no_store");
    press("BtnOk");
    ASSERT_TRUE(sees<BuyLife>());
    press("BtnClose");
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
}

TEST_F(ShopDialogsTest, AnOfferClosesWhenItIsBoughtAndStaysWhenItIsNot) {
    const auto isBought = [&](const ShowRequest& offer, const char* button) {
        dialogs().show(offer);
        settleDialogs();
        press(button);
        if (sees<ConnectionError>())
            press("BtnOk");
        return dialogs().currentDialog() == nullptr;
    };
    auto& starter = *systemManager.getController<OnePurchaseSaleController>();
    auto& first = *systemManager.getModel<FirstPaidModel>();
    EXPECT_TRUE(starter.isAvailable() && first.isFirstPaidOfferAvailable());
    store->next = StoreOutcome::FAILED;
    EXPECT_FALSE(isBought(StarterPack{}, "BtnBuyNow"));
    EXPECT_EQ(words("ImageDiscount.txt"), "-6%") << "15.99 instead of 16.99";
    dialogs().hide<StarterPack>(true);
    store->next = StoreOutcome::BOUGHT;
    EXPECT_TRUE(isBought(StarterPack{}, "BtnBuyNow"));
    EXPECT_TRUE(isBought(FirstPurchase{}, "BtnBuy"));
    EXPECT_TRUE(isBought(PromotionPack{}, "BtnTake"));
    EXPECT_EQ(player().coins(), 50 + 135 + 275 + 135);
    EXPECT_FALSE(starter.isAvailable() || first.isFirstPaidOfferAvailable());
}

TEST_F(ShopDialogsTest, AVipHasMoreForAsLongAsItLasts) {
    auto& vip = *systemManager.getController<VIPController>();
    EXPECT_EQ(vip.getCurrentVIP()->vipType, 3) << "a new player may try it";
    EXPECT_EQ(vip.bonusMoves(), 0);
    dialogs().show(BuyVip{});
    settleDialogs();
    press("BtnBuyVip");
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
    EXPECT_TRUE(player().isVIP());
    EXPECT_EQ(vip.bonusMoves(), 2);
    EXPECT_EQ(vip.bonusTime(), 10);
    EXPECT_EQ(vip.getCurrentVIP()->vipType, 30);
    EXPECT_EQ(std::to_string(vip.getCurrentVIP()->id), VIPController::VIP_30_DAYS_ID);

    open(BuyVip{});
    StageForTests::save(stage->picture(), "shop_vip_time_left");
    EXPECT_EQ(words("tfLeftCount"), "3 days");
    EXPECT_FALSE(part("BtnBuyVip").visible());

    Timestamp::setServerTime(Timestamp::time() + vip.getRemainSeconds() + 1);
    wait(1.1);
    EXPECT_FALSE(player().isVIP());
    settleDialogs();
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
}

TEST_F(ShopDialogsTest, AnOpenVipOfferSuitsWhoeverHasLoggedIn) {
    systemManager.getController<VIPController>()->showVIPDialog();
    settleDialogs();
    const std::string firstTry = words("BtnBuyVip.tfCoin");
    save({{"profile", {{"level", 12}, {"coins", 50}, {"vip_type", 30}}}});
    EXPECT_NE(words("BtnBuyVip.tfCoin"), firstTry);
}

TEST_F(ShopDialogsTest, FriendsStandBesideTheFirstOfferEvenIfNoneOfThemPlays) {
    connect({"Ann", "Bob"}, 0);
    ASSERT_TRUE(players().sortedFriendsPlayerModelVec().empty());
    EXPECT_EQ(systemManager.getModel<FirstPaidModel>()->getFriends().size(), 2u);

    open(FirstPurchase{});
    stage->resizeWindow(1280, 600);
    wait(1);
    const auto& views = dialogs().currentDialog()->viewObject()->parent()->children();
    const auto friends = std::ranges::find_if(views, [](const auto& view) {
        const auto* parts = dynamic_cast<Container*>(view.get());
        return parts && parts->find("TopListAvatarFriendPanelH");
    });
    ASSERT_NE(friends, views.end());
    const Rect place = (*friends)->bounds(&*stage);
    EXPECT_NEAR(place.center().y, stage->stageHeight() / 2, 2) << "they stay in the middle of their edge";
}

TEST_F(ShopDialogsTest, ASaleThatListensToTheStoreCountsOnlyItsNextAnswer) {
    auto& sale = *systemManager.getController<ShopSaleController>();
    putOnSale({"bow"}, 2);
    sale.refreshItems();
    sale.addShopListeners();
    shop().buyCoinsForCash("coins_pack_25");
    shop().buyCoinsForCash("coins_pack_25");
    EXPECT_EQ(player().coins(), 100);
    EXPECT_EQ(sale.model().currentItem()->sale().quantity, 1);

    sale.addShopListeners();
    store->next = StoreOutcome::CANCELLED;
    shop().buyCoinsForCash("coins_pack_25");
    EXPECT_EQ(sale.model().currentItem()->sale().quantity, 1);

    sale.buyForCoins(shop().stuffShopModel().getBoosterStuffItemVOByID(2));
    EXPECT_EQ(player().coins(), 100 - 59) << "what is not on sale costs its usual price";
}

TEST_F(ShopDialogsTest, ASaleGoesRoundUntilNothingIsLeft) {
    auto& sale = *systemManager.getController<ShopSaleController>();
    putOnSale({"bow", "lamp", "plus5"}, 1);
    sale.refreshItems();
    const auto row = [&] {
        std::string names;
        for (const ShopSaleItemData& offer : sale.model().itemsDataProvider())
            names += offer.stuffItemVO->name + " ";
        return names;
    };
    EXPECT_EQ(row(), "bow lamp plus5 ");
    sale.model().previousItem();
    EXPECT_EQ(row(), "plus5 bow lamp ");

    dialogs().show(ShopSale{});
    settleDialogs();
    const std::string atFirst = row();
    press("BtnRight");
    EXPECT_NE(row(), atFirst);
    press("BtnLeft");
    EXPECT_EQ(row(), atFirst);
    for (int left = 3; left > 0; --left) {
        EXPECT_EQ(player().coins(), 20 + 10 * left);
        ASSERT_TRUE(sees<ShopSale>());
        press("BtnBuyActionCoins");
    }
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
    EXPECT_EQ(player().coins(), 20);
}

TEST_F(ShopDialogsTest, WhoeverLeavesTheCoinShopCanAskForTheSameThingAgain) {
    putOnSale({"bow"});
    save({{"profile", {{"level", 12}, {"coins", 0}, {"life", 5}, {"max_life", 5}}}});
    const std::pair<ShowRequest, const char*> offers[] = {{ShopSale{}, "BtnBuyActionCoins"},
                                                          {BuyVip{}, "BtnBuyVip"}};
    for (const auto& [offer, button] : offers) {
        dialogs().show(offer);
        settleDialogs();
        for (int times = 0; times < 2; ++times) {
            press(button);
            ASSERT_TRUE(sees<CashShop>()) << button;
            press("BtnClose");
        }
        press("BtnClose");
        EXPECT_EQ(dialogs().currentDialog(), nullptr);
    }
    EXPECT_FALSE(player().isVIP());
}

TEST_F(ShopDialogsTest, ThePagedShopSellsAfterACancelledPurchase) {
    open(PagedCashShop{});
    const DisplayObject& card = *dynamic_cast<Container&>(part("ContainerItems")).children().back();
    const Point button = StageForTests::middle(*dynamic_cast<const Container&>(card).find("BtnBuy"));
    for (const StoreOutcome outcome : {StoreOutcome::CANCELLED, StoreOutcome::BOUGHT}) {
        store->next = outcome;
        stage.tap(button);
        settleDialogs();
        EXPECT_EQ(player().coins() > 50, outcome == StoreOutcome::BOUGHT);
    }
}

TEST_F(ShopDialogsTest, GoodsAreSoldInADialogOfTheirOwn) {
    open(BuyGoods{shop().stuffShopModel().getBoosterStuffItemVOByID(1)});
    const int price = std::stoi(words("BtnBuy.txt"));
    press("BtnBuy");
    EXPECT_EQ(player().coins(), 50 - price);
}

TEST_F(ShopDialogsTest, ATimedActionSellsNothing) {
    open(TimedAction{});
    press("BtnBuy");
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
    EXPECT_EQ(store->account->sold, 0);
}
