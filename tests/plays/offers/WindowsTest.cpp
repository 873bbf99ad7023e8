// The shop's dialogs as they look, and those that only the developer's panel opens.
#include "plays/shop/Customer.h"

#include "attic/Dialogs.h"
#include "attic/shop/ShopQuestions.h"
#include "attic/shop/SleepingShop.h"
#include "features/prompts/StartPopupController.h"
#include "features/shop/offers/OnePurchaseSaleDialogs.h"
#include "shop/FirstPaidModel.h"
#include "tools/FakePage.h"

// Opens the shop's dialogs as a customer would and checks their texts, purchases and pictures,
// with offers put in by hand. Sale records from saleOf and promotion packs reach the shop through
// robot.hear, and price points through a FakePage that answers for the web page. The tests then
// press buttons and compare the coins with the sums expected. The sales of saleOf end 3630 seconds
// after the call, so they stay open during a test. Dialogs from the attic are opened after
// bindSleepingDialogs, and sleepingShop gives access to the models behind them.
static Json saleOf(const char* name, int id, int price, int salePrice, int quantity) {
    return {{"id", id},
            {"name", name},
            {"type", "booster"},
            {"visible", 1},
            {"count", 1},
            {"price", price},
            {"sale",
             {{"price", salePrice}, {"to_ts", Timestamp::time() + 3630}, {"available_quantity", quantity}}}};
}

TEST(ShopWindows, StandWholeInTheWindowAndLackNoText) {
    for (const auto& [width, height, language] : {std::tuple(1024, 768, "en"), {720, 1280, "ru"}}) {
        TemporaryFolder folder;
        Customer robot(folder, {.isLoggedIn = true,
                                .level = 12,
                                .programme = {.sale = true},
                                .width = width,
                                .height = height,
                                .launchParameters = {{"language", language}}});
        bindSleepingDialogs(robot.dialogs());
        const StuffItem mirror = robot.shop().stuffShopModel().getBoosterStuffItemVOByID(2);
        robot.hear({{"shop_items", {saleOf("bow", 1, 29, 20, -1), saleOf("mirror", 2, 100, 70, 1)}}});
        // The type is spelled out because the requests are of different types, from which a plain
        // list in braces couldn't deduce one.
        for (const ShowRequest& request : std::initializer_list<ShowRequest>{
                 CashShop{}, PagedCashShop{}, ShopSale{}, BuyLife{}, BuyVip{}, BuyGoods{mirror},
                 FirstPurchase{}, StarterPack{}, SeasonalSale{}, PromotionPack{}, TimedAction{},
                 WheelOfFortune{}}) {
            const std::string name = std::string(request.type().name()) + "_" + language;
            robot.dialogs().show(request);
            robot.stage.wait(1.2);
            robot.look("shop_" + name);
            // Ends the whole test and not just this pass, since the steps below need an open
            // dialog.
            ASSERT_TRUE(robot.dialogs().currentDialog()) << name;
            EXPECT_EQ(robot.flawsInAnyLanguage(), "") << name;
            robot.press("BtnClose");
            robot.stage.wait(0.6);
        }
        EXPECT_EQ(robot.errors(), "");
    }
}

TEST(ShopWindows, ACoinPackShowsTheBonusThatItGives) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12, .coins = 0});
    robot.open(CashShop{});
    robot.look("shop_coins_with_bonuses");
    EXPECT_FALSE(robot.part("ItemCoinsPack1.IconBonus").visible());
    EXPECT_FALSE(robot.part("ItemCoinsPack4.InfiniteLife").visible());
    EXPECT_EQ(robot.words("ItemCoinsPack4.IconBonus.tfCountBonus.txt"), "+50");

    // The button component is attached by hand to a part of the open dialog. The view comes first,
    // so that the prices set afterwards have texts to go into.
    const auto sale = makeComponent<BuySaleForRealButton>();
    sale->setViewObject(robot.part("ItemCoinsPack2.BtnSaleBuy").shared_from_this());
    sale->setPrice("3.49");
    sale->setOldPrice("4.99");
    sale->setCurrency("EUR");
    EXPECT_EQ(robot.words("ItemCoinsPack2.BtnSaleBuy.tfOldValue"), "4.99");
    EXPECT_EQ(robot.words("ItemCoinsPack2.BtnSaleBuy.tfValue"), "3.49");
    // The currency goes into tfOldPrice, while the old price itself stands in tfOldValue.
    EXPECT_EQ(robot.words("ItemCoinsPack2.BtnSaleBuy.tfOldPrice"), "EUR");
    EXPECT_FALSE(robot.part("ItemCoinsPack2.BtnSaleBuy").visible());

    robot.tap("ItemCoinsPack4.BtnBuy");
    robot.pay();
    EXPECT_EQ(robot.me().coins(), 575 + 50);
    EXPECT_FALSE(robot.me().isInfiniteLife());

    robot.turn(768, 1024); // Whoever has paid is shown the largest pack too.
    robot.look("shop_coins_with_endless_lives");
    EXPECT_TRUE(robot.part("ItemCoinsPack6.InfiniteLife").visible());
    robot.tap("ItemCoinsPack6.BtnBuy");
    robot.pay();
    EXPECT_EQ(robot.me().coins(), 575 + 50 + 3125 + 500);
    EXPECT_TRUE(robot.me().isInfiniteLife());
}

TEST(ShopWindows, ThePagedShopAndTheSaleSellWhatTheyShow) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12, .coins = 100});
    bindSleepingDialogs(robot.dialogs());
    // The bow goes from 10 to 8 and the mirror from 100 to 70. The mirror's 30 percent are the
    // larger cut, and the sale starts with them.
    robot.hear({{"shop_items", {saleOf("bow", 1, 10, 8, 1), saleOf("mirror", 2, 100, 70, 1)}}});
    robot.open(ShopSale{});
    EXPECT_EQ(robot.words("tfTitle"), "PROMO -30%!");
    // 3630 seconds are one hour and 30 seconds, and a part of an hour counts as a whole one.
    EXPECT_EQ(robot.words("ActionTimer.txt"), "2 h left");

    robot.open(PagedCashShop{});
    const auto& pages = sleepingShop().pages.model();
    EXPECT_EQ(pages.initialItems().at(1).mobileLanguageDescriptionTag(), "mob_pack_135");
    std::vector<int> starts;
    // Notes where each page starts before going on. A page moves by 3, but the last step goes from
    // 12 to 14 only, and 14 isn't noted because the loop has ended by then.
    for (; pages.isCanShiftRight(); robot.tap("BtnRight"))
        starts.push_back(pages.displayItemIndex());
    EXPECT_EQ(starts, (std::vector{0, 3, 6, 9, 12}));
    EXPECT_EQ(pages.displayItemIndex(), 14);
    robot.press("BtnBuy");
    EXPECT_TRUE(robot.calls("store/buy").empty()) << "the wheel and the old prices are no coins";
    while (pages.isCanShiftLeft())
        robot.tap("BtnLeft");
    robot.press("BtnBuy");
    robot.pay();
    // The sum is kept because the check at the end counts from it, whatever the first pack gave.
    const int coins = robot.me().coins();
    EXPECT_GE(coins, 375);
    robot.press("BtnClose");

    robot.await<ShopSale>();
    robot.press("BtnBuyActionCoins");
    EXPECT_EQ(robot.words("tfTitle"), "PROMO -19%!");
    robot.press("BtnBuyActionCoins");
    robot.waitUntilFree();
    // 70 for the mirror and 8 for the bow.
    EXPECT_EQ(robot.me().coins(), coins - 78);
}

TEST(ShopWindows, PricePointsOfEachCountryFillTheCoinShop) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12});
    Json points = Json::array();
    // The seven amounts below 9 go to the US and only 9.0 to DE, which gives the region button two
    // countries to switch between.
    for (const double amount : {0.99, 1.99, 2.99, 3.99, 4.49, 4.79, 4.99, 9.0})
        points.push_back({{"country", amount < 9 ? "US" : "DE"},
                          {"currency", "EUR"},
                          {"pricepoint_id", "p"},
                          {"payer_amount", amount}});
    bindSleepingDialogs(robot.dialogs());
    MobilePricepointController& pricepoints = sleepingShop().pricepoints;
    {
        // The page must have its answer before the controller asks. It is gone at the end of the
        // block, which the later call without a page relies on.
        FakePage page;
        page.answers["fbGetPaymentInfo"] = {
            {"currency", {{"user_currency", "EUR"}, {"usd_exchange_inverse", 1}}},
            {"payment_mobile_pricepoints", {{"pricepoints", points}}}};
        pricepoints.loadUserPricepointData();
    }
    EXPECT_EQ(robot.shop().cashShopModel().allCashItemVOVec().at(0)->currencyType(), "EUR");

    robot.open(FullCashShop{});
    robot.press("BtnMobile");
    robot.look("shop_price_points");
    // The points carry no number of coins, so the shop works it out from the amount. The largest
    // pack stands first here, while the paged shop below starts with the cheapest.
    EXPECT_EQ(robot.words("ItemCoinsPack1.tfCount"), "155");
    EXPECT_EQ(robot.words("ItemCoinsPack4.tfCount"), "62");
    EXPECT_EQ(robot.words("ItemCoinsPack5.tfCount"), "30");
    robot.press("BtnChangeRegion");
    EXPECT_EQ(robot.words("BtnChangeRegion.txt"), "DE");
    EXPECT_FALSE(robot.part("ItemCoinsPack2").visible());
    pricepoints.loadUserPricepointData(); // There is no page to ask any more.
    EXPECT_EQ(pricepoints.currentMobileCountryName(), "DE");
    robot.tap("ItemCoinsPack1.BtnBuy");
    robot.await<ConnectionError>(); // A phone can't pay in this way.
    robot.press("BtnOk");
    robot.await<FullCashShop>();
    robot.press("BtnMobile");
    // Nobody presses BtnClose this time: the dialog is expected to go when the countdown of 2 has
    // run out.
    dynamic_cast<FullCashShopDialog&>(*robot.dialogs().currentDialog()).startSaleCountdown(2);
    robot.waitUntilFree();

    const auto& pages = sleepingShop().pages.model();
    robot.open(PagedCashShop{});
    robot.press("BtnMobile");
    EXPECT_EQ(pages.initialItems().size(), 1u) << "the country is still the second one";
    robot.press("BtnChangeRegion");
    robot.look("shop_pages_of_price_points");
    ASSERT_EQ(pages.initialItems().size(), 6u);
    EXPECT_EQ(pages.initialItems()[0].priceLabel(), "0.99EUR");
}

TEST(ShopWindows, PricePointsThatAreSwitchedOnAreAskedForAtTheLogin) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.level = 12});
    // Made before the login, and the page gets its answer before it too, because the question is
    // asked while logging in.
    const MobilePricepointController switchedOn(robot.system(), 0.0322, true);
    FakePage page;
    page.answers["fbGetPaymentInfo"] = {{"currency", {{"user_currency", "EUR"}}}};
    robot.logIn();
    EXPECT_EQ(page.callsOf("fbGetPaymentInfo").size(), 1u);
    EXPECT_EQ(switchedOn.currencyType(), "EUR");
    // The answer has a currency but no price points.
    EXPECT_FALSE(switchedOn.isAvailableMobilePricepoint());
}

TEST(ShopWindows, APromotionWaitsForTheMapAndAWebPageOpensTheVipDialog) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12, .coins = 0});
    robot.hear({{"real_packs", Json::array({{{"id", 9}, {"count", 50}, {"extended_info", {"promotion"}}}})}});
    bindSleepingDialogs(robot.dialogs());
    PayPromoDialogController& promotion = sleepingShop().promotion;
    robot.screens().show(Home{});
    robot.until("the player is at home", [&] { return robot.screens().shows<Home>() && robot.isResting(); });
    // At home the pack doesn't have to open yet. Once the map is back,
    // checkConditionsForShowingDialog brings up what was asked for here.
    promotion.showAfterStart();
    robot.screens().show(Lobby{});
    robot.until("the map is back", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
    promotion.checkConditionsForShowingDialog();
    robot.await<PromotionPack>();
    robot.press("BtnTake");
    robot.pay();
    robot.waitUntilFree();
    EXPECT_TRUE(promotion.model().isAlreadyPayed);
    EXPECT_EQ(robot.me().coins(), 50);
    promotion.showAfterStart();
    // A dialog would have this second to appear, so the check below can't pass just by being
    // early.
    robot.stage.wait(1);
    EXPECT_FALSE(robot.dialogs().currentDialog());
    robot.system().getController<StartPopupController>()->showStartPopups();
    robot.await<PromotionPack>("it has its turn among the first dialogs");
    robot.closeDialogs();
    // Each part keeps its exclamation mark, and what follows the second one is dropped.
    EXPECT_EQ(PayPromoDialog::titleAndSubtitle("A!B!C!"), (std::pair<std::string, std::string>("A!", "B!")));

    FakePage page;
    page.callGame("showSubscription");
    robot.await<BuyVip>();
    setEnabledVip(false);
    EXPECT_EQ(page.callsOf("TovuHelper.setMenuButtonState").at(0), Json::array({"vip", false}));
}

TEST(ShopWindows, AGuestConnectsBesideAnOfferAndSeesFriendsTakeTurns) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12, .programme = {.sale = true}, .width = 1280, .height = 720});
    const FirstPaidModel& offer = *robot.system().getModel<FirstPaidModel>();
    robot.open(FirstPurchase{});
    robot.logIn();
    robot.until("friends have bought", [&] { return offer.getFriends().size() == 3; });
    const PlayerModel* second = offer.getFriends()[1];
    // The model's address is compared, so the friend counts as the same one when the list has
    // turned and the second has become the first.
    robot.until("they move on", [&] { return offer.getFriends()[0] == second; }, 4);
    robot.look("shop_first_purchase_after_login");
}
