// Every kind of goods reaches the player once, whatever comes between the money and the goods.
#include "plays/shop/Customer.h"

#include "attic/shop/ShopQuestions.h"
#include "attic/shop/SleepingShop.h"
#include "features/home/NotEnoughResourcesDialog.h"
#include "framework/dialogs/SpinnerManager.h"
#include "server/Timestamp.h"
#include "server/offline/SaveEditor.h"
#include "shop/FirstPaidModel.h"
#include "shop/OnePurchaseSaleController.h"
#include "statistics/TrackedEvents.h"
#include "tools/FakePage.h"

namespace {

// One kind of player for the tests below. The name becomes part of the test's name, so it must be
// unique and made of letters and digits.
struct Buyer {
    const char* name;
    bool isLoggedIn, isOnline;
};

struct Shopping : testing::TestWithParam<Buyer> {};

}

TEST_P(Shopping, CoinsBuyEveryKindOfGoods) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = GetParam().isLoggedIn, .level = 12, .coins = 2000});
    const auto tracked = TrackedEvents::begin();
    // The connection goes after the start, so the offline buyers too have begun their game with
    // one.
    if (!GetParam().isOnline)
        robot.setNetwork(false);
    robot.stage.wait(1);
    robot.closeDialogs();

    const StuffShopModel& items = robot.shop().stuffShopModel();
    const int mirrors = robot.boosters(2);
    // The amount expected next. It goes down with each purchase, so one that is charged twice or
    // not at all shows at its own item.
    int coins = robot.me().coins();
    StuffShopModel::Items goods;
    // Joins four lists into one and leaves out the VIP offers, which are bought through their own
    // dialog at the end.
    for (const auto* list : {&items.boosterStuffItemVOArray(), &items.serviceStuffItemVOArray(),
                             &items.resourceStuffItemVOArray(), &items.skillStuffItemVOArray()})
        std::ranges::remove_copy_if(*list, std::back_inserter(goods),
                                    [](const StuffItem& item) { return checkIsVip(*item); });
    for (const StuffItem& item : goods) {
        // Empty means that no answer has come yet, false that the purchase was refused. The wait
        // below ends on either, and the check after it tells them apart.
        std::optional<bool> isBought;
        // The callback writes into a variable of this turn of the loop, so the answer has to be
        // awaited before the loop goes on.
        robot.shop().buyStuff(
            {.item = item, .done = [&](const ServerAnswer& answer) { isBought = answer.ok(); }});
        robot.until("it is answered", [&] { return isBought.has_value(); });
        EXPECT_EQ(isBought, true) << item->name;
        // The price is taken off inside the check, which evaluates it once: 2000 coins and a price
        // of 30 make 1970 the amount for this item and the start for the next.
        EXPECT_EQ(robot.me().coins(), coins -= item->price) << item->name;
    }
    // The goods contain one item for this booster, so exactly one more must be there, even though
    // many purchases followed it.
    EXPECT_EQ(robot.boosters(2), mirrors + 1);
    EXPECT_TRUE(robot.me().isInfiniteLife());
    // Skill items are not required to leave a transaction, so their number is taken off. ssize is
    // signed, which keeps the subtraction from wrapping around.
    EXPECT_GE(std::ssize(tracked->events["EVENT_TRANSACTION"]),
              std::ssize(goods) - std::ssize(items.skillStuffItemVOArray()));

    const StuffItem resource = items.getViralResourceStuffItemVO();
    // Remembered before the purchase, because the list is already long and only its growth tells
    // that the new one was tracked.
    const size_t transactions = tracked->events["EVENT_TRANSACTION"].size();
    robot.shop().buyStuffMultiple({.items = {{resource, 3}}});
    // The three pieces are paid for together. The report may come later than the coins go, so it
    // has a wait of its own.
    robot.until("three are paid for", [&] { return robot.me().coins() == coins - 3 * resource->price; });
    robot.until("it is told", [&] { return tracked->events["EVENT_TRANSACTION"].size() > transactions; });

    robot.stage.wait(1);
    robot.press("BtnVip");
    robot.await<BuyVip>();
    robot.press("BtnBuyVip");
    robot.until("the player is a VIP", [&] { return robot.me().isVIP(); });
}

TEST_P(Shopping, MoneyBuysCoinsAndTheStarterPackOnlyWithAConnection) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = GetParam().isLoggedIn, .level = 12, .coins = 10});
    const int lamps = robot.boosters(3);
    robot.press("BtnSaleStartPack");
    robot.await<StarterPack>();
    // Switched off only when the offer is already open, so what fails is the purchase and not the
    // showing.
    if (!GetParam().isOnline)
        robot.setNetwork(false);
    robot.press("BtnBuyNow");
    if (!GetParam().isOnline) {
        robot.await<ConnectionError>();
        // Without a connection the store must not even be asked, since money could otherwise be
        // taken for goods that can't be delivered.
        EXPECT_TRUE(robot.calls("store/buy").empty());
        return;
    }
    robot.pay();
    robot.waitUntilFree();
    // 10 coins from the start and 135 from the pack.
    EXPECT_EQ(robot.me().coins(), 145);
    EXPECT_EQ(robot.boosters(3), lamps + 2);
    // The pack is sold once, so its button has to leave the map after the purchase.
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnSaleStartPack"));

    robot.open(CashShop{});
    EXPECT_EQ(robot.shop().purchaseplaceName(), "LobbyScreen.CashShopDialog");
    EXPECT_TRUE(robot.part("IconActionBestValue").visible());
    robot.look("shop_coins_of_a_payer");
    robot.tap("ItemCoinsPack1.BtnBuy");
    robot.pay();
    // The small pack adds 25 to the 145 coins.
    EXPECT_EQ(robot.me().coins(), 170);
    // A guest has no save on the server to compare. For the others it is awaited, because it
    // arrives there after the game has shown the coins.
    if (GetParam().isLoggedIn)
        robot.until("the server knows", [&] { return robot.onServer()["save"]["profile"]["coins"] == 170; });
    EXPECT_EQ(robot.errors(), "");
}

// Crosses guest and player with online and offline, so each test above runs four times.
INSTANTIATE_TEST_SUITE_P(Of, Shopping,
                         testing::Values(Buyer{"AGuest", false, true}, Buyer{"AGuestOffline", false, false},
                                         Buyer{"APlayer", true, true}, Buyer{"APlayerOffline", true, false}),
                         [](const auto& buyer) { return buyer.param.name; });

// A new price list comes, and then a sale ends, while the player looks at the button.
TEST(Shop, EveryButtonTakesTheCoinsThatItShows) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12, .coins = 5000});
    std::ifstream file("content/configs/mobile_shop.json");
    // The list is the one that the game ships, so the test goes on working when its prices change.
    const Json usual = Json::parse(file)["shop_items"];
    // Makes a price list that is dearer by a factor and has a sale at 5 coins. With saleSeconds of
    // -1 the sale is already over, with 2 it ends while the dialog is open.
    const auto changed = [&](int factor, int saleSeconds) {
        // Starts from the usual list each time, so the factors don't add up: 3 gives three times
        // the first price, not six times.
        Json list = usual;
        for (Json& item : list) {
            item["price"] = factor * ObjectUtil::integer(item, "price");
            item["sale"] = {{"price", 5}, {"to_ts", Timestamp::time() + saleSeconds}};
        }
        return Json{{"shop_items", list}};
    };
    const StuffItem mirror = robot.shop().stuffShopModel().getBoosterStuffItemVOByID(2);
    // The request that opens a dialog, the button that pays in it, and the text in which that
    // button shows its price.
    const std::tuple<ShowRequest, const char*, const char*> offers[] = {
        {BuyLife{}, "BtnBuy2", "BtnBuy2.tfCount"},
        {BuyBooster{}, "BtnChargingMoney", "BtnChargingMoney.txt"},
        {BuyGoods{mirror}, "BtnBuy", "BtnBuy.txt"},
        {NotEnoughResources{HeroTypes::CAT_ID}, "BtnSkillUpMoney", "BtnSkillUpMoney.tfCoin"},
        {BuyVip{}, "BtnBuyVip", "BtnBuyVip.tfCoin"}};
    for (const auto& [offer, button, price] : offers) {
        robot.server().change([](SaveEditor& save) { save.takeLife(); });
        // Back to the usual prices, since the turn before ended with the tripled list.
        robot.hear({{"shop_items", usual}});
        robot.dialogs().show(offer);
        // Being the current dialog is not enough. It must have finished appearing, or the finger
        // would be set on a button that still moves.
        robot.until("it is offered", [&] {
            return robot.dialogs().currentDialog() && robot.dialogs().currentDialog()->isShown();
        });
        const int atFirst = std::stoi(robot.words(price)), coinsAtFirst = robot.me().coins();
        const Point finger = StageForTests::middle(robot.part(button));
        // The finger goes down on the old price and comes up on the new one. Such a tap must buy
        // nothing, because the player agreed to another amount.
        robot.stage->touch(0, TouchPhase::BEGAN, finger);
        robot.hear(changed(2, -1));
        robot.stage->touch(0, TouchPhase::ENDED, finger);
        robot.stage.wait(1);
        // Stops the test on failure: after an unwanted purchase the checks below would say
        // nothing.
        ASSERT_EQ(robot.me().coins(), coinsAtFirst) << button << " was pressed for the old price";
        EXPECT_EQ(std::stoi(robot.words(price)), 2 * atFirst) << button;
        robot.hear(changed(3, 2));
        // While the sale lasts the button may show the lower price, but in no case more than the
        // tripled one.
        EXPECT_LE(std::stoi(robot.words(price)), 3 * atFirst) << button;
        // Four seconds outlast the sale of two, so the button has to return to the full price by
        // itself, with no new message.
        robot.stage.wait(4);
        const int shown = std::stoi(robot.words(price)), coins = robot.me().coins();
        EXPECT_EQ(shown, 3 * atFirst) << button;
        robot.tap(button);
        robot.until("it is paid for", [&] { return robot.me().coins() != coins; });
        // Compared with the number that stood on the button, not with one worked out here: that is
        // the promise being tested.
        EXPECT_EQ(robot.me().coins(), coins - shown) << button;
        robot.stage.wait(1);
        robot.closeDialogs();
    }
    EXPECT_EQ(robot.errors(), "");
}

TEST(Shop, AGuestWhoBuysCoinsForAHerosLevelIsCongratulatedAtOnce) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12, .coins = 0});
    robot.open(HeroSkills{HeroTypes::CAT_ID});
    robot.press("BtnSkillUp");
    robot.await<NotEnoughResources>();
    robot.press("BtnSkillUpMoney");
    robot.await<CashShop>();
    std::vector<TypeKey> shown;
    // Listens from here on, so the dialogs that led to the coin shop are not in the list.
    const Listener listener = robot.dialogs().on(
        DialogConstants::SHOW_START, [&](Dialog* dialog) { shown.push_back(dialog->request().type()); });
    robot.tap("ItemCoinsPack2.BtnBuy");
    robot.pay();
    robot.await<HeroLevelUp>();
    robot.press("BtnClose");
    robot.await<HeroSkills>();
    robot.stage.wait(2);
    // Exactly these two in this order. If the shortage or the coin shop came back in between, the
    // list would be longer.
    EXPECT_EQ(shown, (std::vector{TypeKey::of<HeroLevelUp>(), TypeKey::of<HeroSkills>()}));
    EXPECT_EQ(robot.errors(), "");
}

TEST(Shop, APayersPromotionIsPaidOnTheNetworksPage) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    FakePage page;
    // The page answers the order at once, so the coins can be there a second later without
    // pressing a button of the rehearsed store.
    page.answers["showOrderEligiblePromo"] = {{"orderID", "7"}};
    sleepingShop().shop.buyPayerPromotion("coins_pack_135");
    robot.stage.wait(1);
    EXPECT_EQ(robot.me().coins(), 135);
    // Once the coins are booked, no purchase may be left to process.
    EXPECT_FALSE(robot.shop().processPurchase());
}

TEST(Shop, AFirstPurchaseThatIsMadeAfterTheTimeOutEndsItsOfferAllTheSame) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 5, .coins = 0, .programme = {.sale = true}});
    const FirstPaidModel& offer = *robot.system().getModel<FirstPaidModel>();
    // Taken from the offer itself, so the test doesn't depend on the size of the pack.
    const int coins = offer.paidItem()->buingCount;
    const auto heightOf = [&](const char* button) {
        return StageForTests::middle(*Robot::find(*robot.stage, button)).y;
    };
    robot.turn(768, 1024);
    // Compares the middles of the two buttons in the upright window. A place kept free for an
    // offer of a higher level would push them 100 or more apart.
    EXPECT_LT(heightOf("BtnSale") - heightOf("BtnVip"), 100) << "offers of higher levels leave no gap";
    robot.press("BtnSale");
    robot.await<FirstPurchase>();
    robot.stage.wait(1);
    robot.look("shop_first_purchase_with_friends");
    EXPECT_EQ(offer.getFriends().size(), 3u);
    // The answer takes 25 seconds, longer than the game waits. The player thus sees the error
    // first and the store's question afterwards.
    robot.spoil("store/buy", {.kind = Fault::SLOW, .seconds = 25});
    robot.press("BtnBuy");
    robot.await<ConnectionError>();
    // The wait has ended in an error, so nothing may block the screen although the answer is still
    // on its way.
    EXPECT_FALSE(robot.system().spinnerManager()->isShowing());
    robot.until("the store asks at last",
                [&] { return Robot::find(*robot.stage, "BtnRehearsalBuy") != nullptr; });
    robot.pay();
    robot.until("the coins are there", [&] { return robot.me().coins() >= coins; });
    robot.press("BtnOk");
    robot.waitUntilFree();
    // The purchase was completed after its error, and it has to end the offer like one in good
    // time.
    EXPECT_FALSE(offer.isFirstPaidOfferAvailable());
}

TEST(Shop, AStarterPackThatTheLastRunLeftOpenBringsItsBoostersOnce) {
    TemporaryFolder folder;
    int bows = 0;
    {
        Customer robot(folder, {.level = 12, .coins = 10});
        bows = robot.boosters(1);
        // The payment gets no answer, so the run ends with the money given and the goods not
        // booked. The 10 coins checked below prove that state.
        robot.spoil("payment/pay", {Fault::SILENT});
        robot.open(StarterPack{});
        robot.press("BtnBuyNow");
        robot.pay();
        ASSERT_EQ(robot.me().coins(), 10);
    }
    // The first run has to bring the goods that are still owed, the second must not bring them
    // again. Both therefore expect the same numbers: 10 + 135 coins and two more boosters.
    for (int run = 0; run < 2; ++run) {
        // An empty setup, so that the game goes on from what the folder holds.
        Robot robot(folder.path, RobotSetup{});
        robot.stage.wait(2);
        EXPECT_EQ(robot.me().coins(), 145);
        EXPECT_EQ(ObjectUtil::integer(robot.server().getOfflineSave()["user_boosters"][0], "amount"),
                  bows + 2);
        EXPECT_FALSE(robot.system().getController<OnePurchaseSaleController>()->isAvailable());
    }
}

TEST(Shop, APackThatTheLastRunLeftOpenBringsItsBonus) {
    TemporaryFolder folder;
    {
        Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 10});
        // Leaves the purchase open at the same point as in the test before, this time for a pack
        // of coins and a player who is logged in.
        robot.spoil("payment/pay", {Fault::SILENT});
        robot.open(CashShop{});
        robot.tap("ItemCoinsPack4.BtnBuy");
        robot.pay();
    }
    Robot robot(folder.path, RobotSetup{});
    robot.stage.wait(2);
    // 10 coins from before, 575 of the pack and its bonus of 50 make 635. Without the bonus it
    // would be 585.
    EXPECT_EQ(robot.me().coins(), 10 + 575 + 50);
    // The server must have the same sum, or its older save could take the coins back later.
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], 10 + 575 + 50);
}

TEST(Shop, LivesAreBoughtOnceThroughTheCoinShopWhileThePhoneIsTurned) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12, .coins = 0});
    robot.server().change([](SaveEditor& save) {
        // takeLife tells whether there was one to take, so the loop needs no body and ends with no
        // life left.
        while (save.takeLife()) {
        }
    });
    robot.open(BuyLife{12, 0});
    // The place is remembered, because the second tap goes to the same spot even if the first has
    // already changed the dialog.
    const Point button = StageForTests::middle(robot.part("BtnBuy2"));
    robot.stage.tap(button);
    robot.stage.tap(button);
    robot.await<CashShop>();
    robot.turn(768, 1024);
    robot.tap("ItemCoinsPack2.BtnBuy");
    robot.pay();
    // No further tap on the life offer is needed: the coins complete the purchase that was begun,
    // and the player gets to the level that the offer was opened for.
    robot.await<EnterLevel>();
    EXPECT_EQ(robot.me().lifeCount(), robot.me().maxLifeCount());
    EXPECT_EQ(robot.me().timeLifeRecoverSec(), 0) << "an older section came after the purchase";
    // The price goes off once in spite of the two taps: 135 coins of the pack less one refill.
    EXPECT_EQ(robot.me().coins(), 135 - robot.shop().stuffShopModel().getLifeStuffItemVO()->price);
}

TEST(Shop, AGuestWhoConnectsForLivesFindsThoseOfTheAccount) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12});
    robot.server().change([](SaveEditor& save) {
        while (save.takeLife()) {
        }
    });
    // The account gets a level of its own, 20 against the guest's 12, so the two can be told
    // apart.
    robot.changeOnServer([](Json& record) { record["save"]["profile"]["level"] = 20; });
    robot.open(BuyLife{12, 0});
    robot.press("ButtonEnerSocial");
    robot.until("the offer has gone", [&] { return !robot.dialogs().checkShowing<BuyLife>(); });
    // The guest had no life left, so full lives can only be those of the account.
    EXPECT_EQ(robot.me().lifeCount(), robot.me().maxLifeCount());
    // The offer belonged to the guest's level 12 and must not lead there once the account has
    // taken over.
    EXPECT_FALSE(robot.dialogs().checkShowing<EnterLevel>());
}

TEST(Shop, WhoComesBackFromTheStoreWaitsForItsAnswerOnlyWhileTheCoinShopIsOpen) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12});
    SpinnerManager& spinners = *robot.system().spinnerManager();
    robot.open(CashShop{});
    robot.spoil("store/buy", {Fault::SILENT});
    robot.tap("ItemCoinsPack1.BtnBuy");
    // Takes away the spinner of the purchase itself, so that the one seen below must come from the
    // return to the game.
    spinners.hide();
    // Leaving for the store's own window and coming back, as the phone reports it.
    robot.stage->setActive(false);
    robot.stage->setActive(true);
    EXPECT_EQ(spinners.holders(), "coin shop");
    robot.dialogs().hide<CashShop>(true);
    // Closing the shop ends the wait, although the store has still not answered. Otherwise the
    // spinner would block the map for good.
    EXPECT_EQ(spinners.holders(), "");
}

TEST(Shop, APlayerWithoutLivesAsksFriendsWatchesAVideoAndTapsTwiceForOnePurchase) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 100});
    robot.skipTime(3 * 86400);
    // Empties the lives on the server and then asks for the profile, so the game learns of it the
    // way it learns of other changes. The wait is needed because the answer comes later.
    const auto loseAllLives = [&] {
        robot.changeOnServer([](Json& record) { record["save"]["profile"]["life"] = 0; });
        robot.system().getController<PlayerController>()->getUserProfile();
        robot.until("no life is left", [&] { return !robot.me().hasLife(); });
    };
    robot.system().getController<PlayerController>()->getUserProfile();
    robot.stage.wait(1);
    loseAllLives();
    robot.open(BuyLife{});
    robot.press("BtnAsk");
    robot.await<AskLives>();
    robot.press("BtnClose");
    robot.await<BuyLife>();
    robot.look("shop_lives_with_video");
    robot.press("IconVideo");
    // The phone is turned while the video plays, and the reward must still arrive, exactly one
    // life.
    robot.turn(768, 1024);
    robot.waitUntilFree();
    EXPECT_EQ(robot.me().lifeCount(), 1);

    robot.open(BuyLife{});
    // A second of delay keeps the first purchase under way when the second tap comes 0.1 seconds
    // later.
    robot.spoil("shop/buy", {.kind = Fault::SLOW, .seconds = 1});
    const Point button = StageForTests::middle(robot.part("BtnBuy2"));
    robot.stage.tap(button);
    robot.stage.wait(0.1);
    robot.stage.tap(button);
    robot.waitUntilFree();
    // Counts the questions to the server and not the coins, so a second request shows even if the
    // server had refused it.
    EXPECT_EQ(robot.calls("shop/buy").size(), 1u);
}
