// What the shop makes of the server's records of packs and items, in ways that the game doesn't use yet.
#include "plays/shop/Customer.h"

#include "attic/Dialogs.h"
#include "attic/shop/ShopQuestions.h"
#include "attic/shop/SleepingShop.h"
#include "shop/FirstPaidModel.h"

#include <gmock/gmock.h>

namespace {

// Feeds hand-written records to the shop's models and dialogs and checks what the player then sees
// or can buy. The records go through packOf or straight into a model, a robot opens the dialog,
// and the checks read its named parts or collect its words with wordsIn. Each test makes a
// temporary folder of its own before the robot that plays in it. bindSleepingDialogs comes before
// a dialog from the attic is opened, and sleepingShop gives access to the models behind such
// dialogs.
CashShopModel::Pack packOf(const char* record) {
    return std::make_shared<CashItemVO>(Json::parse(record));
}

// Three cards of the paged shop, all on sale for ever: with bonus coins, with endless lives, and with both.
UpdatedCashShopDialogModel::Items cardsWithBonuses() {
    const Json coins = {{"type", "coins"}, {"count", 10}}, lives = {{"type", "service"}, {"id", 13}};
    UpdatedCashShopDialogModel::Items cards;
    // The order matters: card(0), card(1) and card(2) below look for coins, lives and both.
    // Json::array keeps a single bonus in a list.
    for (const Json& bonus : {Json::array({coins}), Json::array({lives}), Json::array({coins, lives})}) {
        const Json record = {
            {"count", 135},      {"price", 4.99},
            {"currency", "USD"}, {"title", "A purse"},
            {"bonus", bonus},    {"sale", {{"to_ts", Timestamp::time() + 86400}, {"available_quantity", 1}}}};
        cards.push_back(
            {"coins_pack_135", 135, PriceInfoVO{4.99, "USD"}, 2, std::make_shared<CashItemVO>(record)});
    }
    return cards;
}

// The words that can be seen, from the back to the front.
std::string wordsIn(const DisplayObject& part) {
    // The bar marks where a text ends, so "135|" can't match the start of "1350|". An empty text
    // adds no bar.
    if (const auto* text = dynamic_cast<const Text*>(&part))
        return text->text().empty() ? "" : text->text() + "|";
    std::string words;
    // A hidden child is left out with all that it holds, but the part passed in isn't asked
    // whether it is visible itself.
    if (const auto* parts = dynamic_cast<const Container*>(&part))
        for (int index = 0; index < parts->count(); ++index)
            if (parts->at(index)->visible())
                words += wordsIn(*parts->at(index));
    return words;
}

}

TEST(PackRecords, MoveTheCoinShopsLabelsAndSortPayersFromOthers) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12});
    bindSleepingDialogs(robot.dialogs());
    robot.open(FullCashShop{});
    // The label's distance from pack 3 is taken before any record changes. Finding the same
    // distance from pack 1 later shows that the label has moved there.
    const float onThirdPack = robot.part("IconActionPopular").y() - robot.part("ItemCoinsPack3").y();
    EXPECT_FALSE(robot.part("IconActionBestValue").visible());
    auto& shop = dynamic_cast<FullCashShopDialog&>(*robot.dialogs().currentDialog());
    shop.setPackRecord(1, packOf(R"({"label_promo": 2})"));
    shop.setPackRecord(4, packOf(R"({"label_promo": 1})"));
    EXPECT_NEAR(robot.part("IconActionPopular").y() - robot.part("ItemCoinsPack1").y(), onThirdPack, 0.1);
    EXPECT_TRUE(robot.part("IconActionBestValue").visible());
    // A pivot that onResize must undo: without a wrong value first, the check for 0 would prove
    // nothing.
    robot.part("ItemCoinsPack2.BtnBuy").setPivot({5, 5});
    shop.cell(2).onResize();
    EXPECT_EQ(robot.part("ItemCoinsPack2.BtnBuy").pivotX(), 0);
    shop.cell(1).deactivateButton();
    robot.tap("ItemCoinsPack1.BtnBuy");
    EXPECT_FALSE(robot.shop().processPurchase());

    CashShopModel::Packs packs = {packOf(R"({"id": 1})"),
                                  packOf(R"({"id": 2, "extended_info": ["alt_price"]})")};
    FullCashShopDialog::removeUnusedCashItems(packs);
    // Stops the test here if the list is empty, since the next line reads its first pack.
    ASSERT_EQ(packs.size(), 1u);
    EXPECT_EQ(packs[0]->id, 1);

    robot.press("BtnClose");
    robot.waitUntilFree();
    sleepingShop().shop.setIsSaleAvailable(true);
    robot.open(FullCashShop{});
    EXPECT_FALSE(robot.part("tfTitle").visible() || robot.part("ItemCoinsPack1.BtnBuy").visible());
}

TEST(PackRecords, PutTheirBonusesOnTheCardsOfThePagedShopAndTheSale) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 12, .coins = 0});
    bindSleepingDialogs(robot.dialogs());
    UpdatedCashShopDialogModel& pages = sleepingShop().pages.model();
    ShopSaleController& sale = sleepingShop().sale;

    robot.open(ShopSale{});
    pages.setInitialItems(cardsWithBonuses());
    sale.gather();
    sale.model().nextItem();
    robot.look("shop_sale_of_packs");
    EXPECT_TRUE(sale.isSaleAvailable(false));
    // Ten bonus coins on 135 are 7.4 percent, shown as 7.
    EXPECT_EQ(robot.words("tfTitle"), "PROMO +7%!");
    EXPECT_EQ(robot.words("BtnBuyAction.txt"), "USD 4.99");
    robot.press("BtnBuyAction");
    EXPECT_FALSE(robot.shop().processPurchase()) << "they are only shown here";
    robot.press("BtnClose");
    robot.waitUntilFree();

    robot.open(PagedCashShop{});
    const auto cards = cardsWithBonuses();
    pages.setInitialItems(cards);
    robot.look("shop_pages_with_bonuses");
    const auto& row = dynamic_cast<Container&>(robot.part("ContainerItems"));
    // Counts from the end of the row, so whatever stands before the three cards doesn't matter:
    // with five children, card(0) is child 2.
    const auto card = [&](int index) { return wordsIn(*row.at(row.count() - 3 + index)); };
    using testing::HasSubstr, testing::Not;
    EXPECT_THAT(card(0), AllOf(HasSubstr("135|"), HasSubstr("|10|"), HasSubstr("+7%"), HasSubstr("4.99USD")));
    // Lives add no coins, so this card has the same 135 but a bonus of 0 percent.
    EXPECT_THAT(card(1), AllOf(HasSubstr("135|"), Not(HasSubstr("10|")), HasSubstr("+0%")));
    EXPECT_THAT(card(2), HasSubstr("+10|"));

    // Leaves one card, so that BtnBuy can only mean the pack with lives. Its 135 coins are all
    // that the player has afterwards, as the robot began with none.
    pages.setInitialItems({cards[1]});
    robot.press("BtnBuy");
    robot.pay();
    EXPECT_EQ(robot.me().coins(), 135);
    EXPECT_THAT(wordsIn(row), Not(HasSubstr("%"))) << "the last one of the sale is sold";
}

TEST(PackRecords, NameTheStarterPackTheFirstPurchaseAndThePromotion) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12});
    const StarterPackRecord starter(robot.shop().cashShopModel());
    EXPECT_EQ(priceText(starter.getPackPrice(), starter.getPackCurrency()), "2.99USD");
    EXPECT_EQ(starter.getPackOldPrice(), 14.99);

    auto& first = *robot.system().getModel<FirstPaidModel>();
    Json answer = {{"first_pay", {{"enabled", true}, {"time", 2.9}, {"real_pack_id", starter.cashItemID()}}}};
    updatePaidData(robot.system(), answer);
    EXPECT_FALSE(first.isFirstPaidOfferAvailable()) << "an answer without packs is passed over";
    // An empty list is enough: the key alone makes the answer count.
    answer["real_packs"] = Json::array();
    updatePaidData(robot.system(), answer);
    // 2.9 loses its fraction and isn't rounded to 3.
    EXPECT_EQ(first.firstPaidTime(), 2);
    robot.stage.wait(4);
    EXPECT_EQ(first.firstPaidTime(), 0);
    EXPECT_TRUE(first.isFirstPaidOfferAvailable()) << "the server ends it, and not the countdown";

    bindSleepingDialogs(robot.dialogs());
    PayPromoDialogController& promotion = sleepingShop().promotion;
    robot.hear({{"real_packs", Json::array({{{"id", 9}, {"count", 50}, {"extended_info", {"promotion"}}}})}});
    EXPECT_EQ(promotion.model().payPromoPackID(), 9);
    promotion.showAfterBuyLifeDialog();
    promotion.model().increaseDefeatOrder();
    promotion.showAfterDefeatDialog();
    EXPECT_FALSE(robot.dialogs().checkShowing<PromotionPack>())
        << "all lives are there, and one level was lost";
    // The defeats are only counted here; showAfterDefeatDialog decides. After one it showed
    // nothing, and after two it opens the pack.
    promotion.model().increaseDefeatOrder();
    promotion.showAfterDefeatDialog();
    robot.await<PromotionPack>();
    robot.part("CheckTell").setVisible(true);
    robot.press("BtnTake");
    robot.pay();
    robot.until("the friends are told", [&] { return robot.calls("facebook/feed").size() == 1; });
}

TEST(ShopTable, CanComeFromAPackOfItsOwn) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    StuffShopModel& items = robot.system().getController<ShopController>()->stuffShopModel();
    items.update(Json::parse(R"([{"id": 1, "type": "booster", "name": "arrow", "price": 1, "visible": 1},
                                 {"id": 1, "type": "service", "name": "nothing", "price": 1, "visible": 1}])"));
    loadSharedItems(robot.system(), items);
    // The pack may be read after the call has returned, so the names are checked only once an item
    // from it can be found. Item 1 is then the pack's "bow" instead of the "arrow" given above.
    robot.until("the pack is read", [&] { return getInfiniteLife120hStuffItemVO(items) != nullptr; });
    EXPECT_EQ(items.getBoosterStuffItemVOByID(1)->name, "bow");
    EXPECT_EQ(items.getAdditionalBombMovesStuffItemVO()->buingCount, 5);
    EXPECT_EQ(robot.errors(), "");
}
