// The shop's dialogs with a store that sells, and what becomes of the player who came there for a reason.
#include "features/TestDialogs.h"

#include "features/shop/BuyGoodsDialog.h"
#include "features/shop/BuyLifeDialog.h"
#include "features/shop/CashShopDialog.h"
#include "features/shop/FirstPaidDialog.h"
#include "features/shop/PayPromoDialog.h"
#include "features/shop/PayPromoDialogController.h"
#include "features/shop/ShopSaleDialog.h"
#include "features/shop/StarterPackSaleDialog.h"
#include "features/shop/UpdatedCashShopDialog.h"
#include "features/shop/VIPDialog.h"
#include "game/VideoAdsController.h"
#include "hud/SystemDialogs.h"
#include "server/Timestamp.h"
#include "shop/FirstPaidModel.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/ShopSaleController.h"
#include "shop/TestStore.h"
#include "shop/VIPController.h"

namespace {

struct PlainEntry : DialogFor<EnterLevel> {
    PlainEntry() { setViewClassName("Plain"); }
};

struct PlainMap : ScreenFor<Lobby> {
    PlainMap() { setViewClassName("Plain"); }
};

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
        systemManager.registerController(std::make_shared<ShopSaleController>(systemManager));
        systemManager.registerController(std::make_shared<PayPromoDialogController>(systemManager));
        dialogs().bind<PayPromoDialog>();
        dialogs().bind<ShopSaleDialog>();
        dialogs().bind<BuyGoodsDialog>();
        dialogs().bind<BuyLifeDialog>();
        dialogs().bind<CashShopDialog>();
        dialogs().bind<UpdatedCashShopDialog>();
        dialogs().bind<VIPDialog>();
        dialogs().bind<FirstPaidDialog>();
        dialogs().bind<StarterPackSaleDialog>();
        dialogs().bind<ConnectionErrorDialog>();
        dialogs().bind<PlainEntry>();
        screens().bind<PlainMap>();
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

    template <class Shown> bool sees() const {
        const Dialog* dialog = systemManager.dialogManager()->currentDialog();
        return dialog && dialog->request().type() == TypeKey::of<Shown>();
    }

    std::shared_ptr<DisplayObject> part(std::initializer_list<const char*> path) {
        if (!dialogs().currentDialog())
            return nullptr;
        std::shared_ptr<DisplayObject> found = dialogs().currentDialog()->viewObject();
        for (const char* name : path)
            found = std::dynamic_pointer_cast<Container>(found)->find(name);
        return found;
    }
    void press(std::initializer_list<const char*> path) {
        const auto button = part(path);
        ASSERT_TRUE(button);
        stage.tap(button->toGlobal(button->ownBounds().center()));
        settleDialogs();
    }

    TestStore* store;
};

}

TEST_F(ShopDialogsTest, StandWellInEveryLanguageHoweverThePhoneIsHeld) {
    save({{"profile", {{"level", 12}, {"coins", 50}, {"life", 0}, {"max_life", 5}, {"paid", 1}}}});
    putOnSale({"bow", "lamp", "vip_3"});
    const StuffItem mirror = shop().stuffShopModel().getBoosterStuffItemVOByID(2);
    const std::pair<ShowRequest, const char*> SHOWN[] = {{PagedCashShop{}, "shop_paged"},
                                                         {ShopSale{}, "shop_sale"},
                                                         {PromotionPack{}, "shop_promotion"},
                                                         {BuyGoods{mirror}, "shop_goods"},
                                                         {CashShop{}, "shop_coins"},
                                                         {BuyLife{}, "shop_life"},
                                                         {BuyVip{}, "shop_vip"},
                                                         {FirstPurchase{}, "shop_first"},
                                                         {StarterPack{}, "shop_starter"}};
    for (const auto& [size, language] : {std::pair(Point{1024, 768}, "en"), {Point{768, 1024}, "ru"}}) {
        stage->resizeWindow(int(size.x), int(size.y));
        systemManager.languageManager()->setCurrentLanguageCode(language);
        wait(0.5);
        for (const auto& [request, name] : SHOWN) {
            ASSERT_TRUE(dialogs().show(request)) << name;
            settleDialogs();
            ASSERT_TRUE(dialogs().currentDialog() && dialogs().currentDialog()->isShown()) << name;
            StageForTests::save(stage->picture(), std::string(name) + "_" + language);
            dialogs().currentDialog()->hide(true);
            wait(0.2);
        }
    }
}

TEST_F(ShopDialogsTest, WhoLacksCoinsForLivesBuysSomeAndPlaysOn) {
    save({{"profile", {{"level", 12}, {"coins", 5}, {"life", 0}, {"max_life", 5}}}});
    dialogs().show(BuyLife{7, 0});
    settleDialogs();
    press({"BtnBuy2"});
    ASSERT_TRUE(sees<CashShop>());
    EXPECT_FALSE(part({"ItemCoinsPack6"})->visible()) << "not for the first purchase";
    press({"ItemCoinsPack2", "BtnBuy"});
    wait(1);
    EXPECT_EQ(player().coins(), 5 + 135 - 29);
    EXPECT_EQ(player().lifeCount(), 5);
    EXPECT_TRUE(sees<EnterLevel>()) << "the level that was chosen";
}

TEST_F(ShopDialogsTest, WithoutAStoreThePlayerIsToldSoAndGoesOn) {
    machine.phone.services.purchases = std::make_unique<Purchases>();
    save({{"profile", {{"level", 12}, {"coins", 5}, {"life", 0}, {"max_life", 5}}}});
    dialogs().show(BuyLife{7, 0});
    settleDialogs();
    press({"BtnBuy3"});
    ASSERT_TRUE(sees<ConnectionError>());
    StageForTests::save(stage->picture(), "shop_no_store");
    press({"BtnOk"});
    ASSERT_TRUE(sees<BuyLife>());
    press({"BtnClose"});
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
}

TEST_F(ShopDialogsTest, AnOfferClosesWhenItIsBoughtAndStaysWhenItIsNot) {
    const auto isBought = [&](const ShowRequest& offer) {
        dialogs().show(offer);
        settleDialogs();
        press({"BtnBuy"});
        if (sees<ConnectionError>())
            press({"BtnOk"});
        return dialogs().currentDialog() == nullptr;
    };
    auto& starter = *systemManager.getController<OnePurchaseSaleController>();
    auto& first = *systemManager.getModel<FirstPaidModel>();
    EXPECT_TRUE(starter.isAvailable() && first.isFirstPaidOfferAvailable());
    store->next = StoreOutcome::FAILED;
    EXPECT_FALSE(isBought(StarterPack{}));
    dialogs().hide<StarterPack>(true);
    store->next = StoreOutcome::BOUGHT;
    EXPECT_TRUE(isBought(StarterPack{}));
    EXPECT_TRUE(isBought(FirstPurchase{}));
    EXPECT_TRUE(isBought(PromotionPack{}));
    EXPECT_EQ(player().coins(), 50 + 135 + 275 + 135);
    EXPECT_FALSE(starter.isAvailable() || first.isFirstPaidOfferAvailable());
}

TEST_F(ShopDialogsTest, AVipHasMoreForAsLongAsItLasts) {
    auto& vip = *systemManager.getController<VIPController>();
    EXPECT_EQ(vip.getCurrentVIP()->vipType, 3) << "a new player may try it";
    EXPECT_EQ(vip.bonusMoves(), 0);
    dialogs().show(BuyVip{});
    settleDialogs();
    press({"BtnBuyVip"});
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
    EXPECT_TRUE(player().isVIP());
    EXPECT_EQ(vip.bonusMoves(), 2);
    EXPECT_EQ(vip.bonusTime(), 10);
    EXPECT_EQ(vip.getCurrentVIP()->vipType, 30);

    Timestamp::setServerTime(Timestamp::time() + vip.getRemainSeconds() + 1);
    wait(1.1);
    EXPECT_FALSE(player().isVIP());
    Timestamp::reset();
}

TEST_F(ShopDialogsTest, ASaleGoesRoundUntilNothingIsLeft) {
    auto& sale = *systemManager.getController<ShopSaleController>();
    putOnSale({"bow", "lamp", "plus5"}, 1);
    sale.refreshItems();
    const auto row = [&] {
        return sale.itemAt(-1)->name + " " + sale.itemAt(0)->name + " " + sale.itemAt(1)->name;
    };
    EXPECT_EQ(row(), "plus5 bow lamp");
    sale.previousItem();
    EXPECT_EQ(row(), "lamp plus5 bow");

    dialogs().show(ShopSale{});
    settleDialogs();
    for (int left = 3; left > 0; --left) {
        EXPECT_EQ(player().coins(), 20 + 10 * left);
        ASSERT_TRUE(sees<ShopSale>());
        press({"BtnBuyActionCoins"});
    }
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
    EXPECT_EQ(player().coins(), 20);
}

TEST_F(ShopDialogsTest, ThePagedShopSellsWhatIsOnThePage) {
    dialogs().show(PagedCashShop{});
    settleDialogs();
    press({"BtnRight"});
    EXPECT_FALSE(part({"ItemCoinsPack1"})->visible());
    press({"ItemCoinsPack4", "BtnBuy"});
    EXPECT_EQ(player().coins(), 50 + 575);
}
