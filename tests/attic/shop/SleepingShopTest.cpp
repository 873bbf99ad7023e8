/*
 * Puts the sleeping dialogs onto the fixture of the shop dialogs and plays them with presses of
 * their buttons, or calls their controllers directly. A test mostly shows a dialog, lets it
 * settle, presses, and then compares the player's coins, the dialog in front or the row of offers.
 * The tests lean on the fixture's player, store and goods, and change them through save(),
 * putOnSale() and store->next before the step that depends on them.
 */
#include "attic/shop/SleepingShop.h"
#include "attic/Dialogs.h"
#include "attic/shop/ShopQuestions.h"
#include "features/shop/ShopDialogs.h"

namespace {

struct SleepingShopTest : ShopDialogsTest {
    // The base is built first, so its dialogs exist here, and they are bound before a test body
    // shows one.
    SleepingShopTest() { bindSleepingDialogs(dialogs()); }
};

TEST_F(SleepingShopTest, APromotionClosesWhenItIsBought) {
    dialogs().show(PromotionPack{});
    settleDialogs();
    press("BtnTake");
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
    // The fixture's player starts with 50 coins, and the pack brings 135.
    EXPECT_EQ(player().coins(), 50 + 135);
}

TEST_F(SleepingShopTest, APromotionIsOfferedWithoutLivesOrAfterEverySecondDefeat) {
    PayPromoDialogController& promotion = sleepingShop().promotion;
    screens().show(Lobby{});
    settleDialogs();
    // Closes every dialog after looking, or a promotion left open would count as offered in the
    // next round.
    const auto isOffered = [&] {
        promotion.showAfterDefeatDialog();
        settleDialogs();
        const bool isShown = sees<PromotionPack>();
        dialogs().closeAll();
        return isShown;
    };
    EXPECT_TRUE(isOffered()) << "no life is left";
    // With three of five lives left, a lack of lives is no reason any more, and only the number of
    // defeats decides.
    save({{"profile", {{"level", 12}, {"coins", 50}, {"life", 3}, {"max_life", 5}}}});
    std::string offers;
    for (int defeat = 0; defeat < 5; ++defeat) {
        systemManager.getController<GameController>()->dispatch(GameController::TRACK_LOSE_GAME,
                                                                Json::object());
        offers += isOffered() ? "+" : "-";
    }
    // One sign for each defeat: the second and the fourth bring the offer.
    EXPECT_EQ(offers, "-+-+-");
}

TEST_F(SleepingShopTest, ASaleThatListensToTheStoreCountsOnlyItsNextAnswer) {
    auto& sale = sleepingShop().sale;
    putOnSale({"bow"}, 2);
    sale.refreshItems();
    sale.addShopListeners();
    // Both purchases bring 25 coins, 50 + 2 * 25 = 100, but the listener counts only the first, so
    // the two on sale become one.
    shop().buyCoinsForCash("coins_pack_25");
    shop().buyCoinsForCash("coins_pack_25");
    EXPECT_EQ(player().coins(), 100);
    EXPECT_EQ(sale.model().currentItem()->sale().quantity, 1);

    // Listening begins anew here, and a cancelled purchase takes nothing from the quantity.
    sale.addShopListeners();
    store->next = StoreOutcome::CANCELLED;
    shop().buyCoinsForCash("coins_pack_25");
    EXPECT_EQ(sale.model().currentItem()->sale().quantity, 1);

    // Only the bow was put on sale, so this booster costs its full 59.
    sale.buyForCoins(shop().stuffShopModel().getBoosterStuffItemVOByID(2));
    EXPECT_EQ(player().coins(), 100 - 59) << "what is not on sale costs its usual price";
}

TEST_F(SleepingShopTest, ASaleGoesRoundUntilNothingIsLeft) {
    auto& sale = sleepingShop().sale;
    putOnSale({"bow", "lamp", "plus5"}, 1);
    sale.refreshItems();
    const auto row = [&] {
        std::string names;
        for (const ShopSaleItemData& offer : sale.model().itemsDataProvider())
            names += offer.stuffItemVO->name + " ";
        return names;
    };
    EXPECT_EQ(row(), "bow lamp plus5 ");
    // The row is a ring: one step back brings the last offer to the front, and the others keep
    // their order.
    sale.model().previousItem();
    EXPECT_EQ(row(), "plus5 bow lamp ");

    dialogs().show(ShopSale{});
    settleDialogs();
    const std::string atFirst = row();
    press("BtnRight");
    EXPECT_NE(row(), atFirst);
    press("BtnLeft");
    EXPECT_EQ(row(), atFirst);
    // Each offer costs 10 and is there once, so the coins go 50, 40, 30, and the dialog closes by
    // itself after the third purchase.
    for (int left = 3; left > 0; --left) {
        EXPECT_EQ(player().coins(), 20 + 10 * left);
        ASSERT_TRUE(sees<ShopSale>());
        press("BtnBuyActionCoins");
    }
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
    EXPECT_EQ(player().coins(), 20);
}

TEST_F(SleepingShopTest, ThePagedShopSellsAfterACancelledPurchase) {
    open(PagedCashShop{});
    const DisplayObject& card = *dynamic_cast<Container&>(part("ContainerItems")).children().back();
    // Worked out once, before the loop: the second tap hits the same place, so the shop must still
    // stand there after the cancelled purchase.
    const Point button = StageForTests::middle(*dynamic_cast<const Container&>(card).find("BtnBuy"));
    for (const StoreOutcome outcome : {StoreOutcome::CANCELLED, StoreOutcome::BOUGHT}) {
        store->next = outcome;
        stage.tap(button);
        settleDialogs();
        EXPECT_EQ(player().coins() > 50, outcome == StoreOutcome::BOUGHT);
    }
}

TEST_F(SleepingShopTest, WhoeverLeavesTheCoinShopCanAskForAnOfferAgain) {
    putOnSale({"bow"});
    // Without a coin, buying from the sale leads to the coin shop.
    save({{"profile", {{"level", 12}, {"coins", 0}, {"life", 5}, {"max_life", 5}}}});
    dialogs().show(ShopSale{});
    settleDialogs();
    // The second round works only if closing the coin shop leaves a sale whose button can be
    // pressed again.
    for (int times = 0; times < 2; ++times) {
        press("BtnBuyActionCoins");
        ASSERT_TRUE(sees<CashShop>());
        press("BtnClose");
    }
}

TEST_F(SleepingShopTest, APlainPurchaseNeedsACoinShopOfItsOwn) {
    save({{"profile", {{"level", 12}, {"coins", 100}, {"life", 5}, {"max_life", 5}}}});
    BaseShopController& plain = sleepingShop().shop;
    const StuffShopModel& stuff = shop().stuffShopModel();
    int begun = 0;
    const Listener listener = plain.on(BaseShopController::PURCHASE_FOR_INAPP_CASH_BEGIN, [&] { ++begun; });
    const StuffItem bow = getStuffItemVOByNameFromBoosterArray(stuff, "bow");
    // Nothing is paid for these four, as the single price taken off below shows, and as no coin
    // shop is set yet, no dialog opens either.
    plain.buyStuff({.item = bow, .count = 4});
    EXPECT_FALSE(dialogs().currentDialog());
    plain.buyStuff({.item = bow});
    EXPECT_EQ(player().coins(), 100 - bow->price);
    EXPECT_EQ(begun, 1);
    EXPECT_TRUE(getRandomBoosterItemVO(stuff)->isBooster());
    const StuffItem resource = stuff.resourceStuffItemVOArray().front();
    EXPECT_EQ(getStuffByNameFromResourceList(stuff, resource->name), resource);

    plain.setClassDialogCash(TypeKey::of<PagedCashShop>());
    // The same four bows now open the shop that was set, and the order waits there until the coins
    // have come. Together with the single bow from before, five prices are gone at the end.
    plain.buyStuffMultiple({{{bow, 4}}});
    settleDialogs();
    ASSERT_TRUE(sees<PagedCashShop>());
    shop().buyCoinsForCash("coins_pack_135");
    settleDialogs();
    EXPECT_EQ(player().coins(), 100 + 135 - 5 * bow->price);
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(SleepingShopTest, TheCoinShopsSaleComesOnlyOnce) {
    BaseShopController& plain = sleepingShop().shop;
    plain.setIsSaleAvailable(true);
    EXPECT_TRUE(plain.isSaleAvailable());
    // Setting it to true a second time doesn't renew the sale but ends it.
    plain.setIsSaleAvailable(true);
    EXPECT_FALSE(plain.isSaleAvailable());
}

}
