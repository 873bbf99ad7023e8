// The shop's dialogs with a store that sells, and what becomes of the player who came there for a reason.
#include "features/shop/ShopDialogs.h"

#include "features/shop/offers/OnePurchaseSaleDialogs.h"
#include "platform/text/Text.h"
#include "player/Offerings.h"

TEST_F(ShopDialogsTest, WhoLacksCoinsForLivesBuysSomeAndPlaysOn) {
    // 5 coins are less than the 29 that the lives cost, so the press below leads to the coin shop
    // instead of a purchase.
    save({{"profile", {{"level", 12}, {"coins", 5}, {"life", 0}, {"max_life", 5}}}});
    dialogs().show(BuyLife{7, 0});
    settleDialogs();
    press("BtnBuy2");
    ASSERT_TRUE(sees<CashShop>());
    EXPECT_FALSE(part("ItemCoinsPack6").visible()) << "not for the first purchase";
    press("ItemCoinsPack2.BtnBuy");
    wait(1);
    // The lives are paid for without another press: 5 coins and the pack of 135 make 140, less 29
    // leaves 111.
    EXPECT_EQ(player().coins(), 5 + 135 - 29);
    EXPECT_EQ(player().lifeCount(), 5);
    EXPECT_TRUE(sees<EnterLevel>()) << "the level that was chosen";
}

TEST_F(ShopDialogsTest, NobodyPaysForLivesThatHaveComeBackMeanwhile) {
    open(BuyLife{});
    // The lives fill up behind the open dialog. The button has to look at the current number and
    // not at the one from when the dialog was opened.
    save({{"profile", {{"level", 12}, {"coins", 50}, {"life", 5}, {"max_life", 5}}}});
    press("BtnBuy2");
    EXPECT_EQ(player().coins(), 50);
}

// A parent may approve the coins in the next morning.
TEST_F(ShopDialogsTest, CoinsThatComeLatePayOnlyForLivesThatAreStillMissing) {
    // The same coins arrive in both rounds. With 1 life the waiting purchase is still wanted and
    // 140 becomes 111; with 5 of 5 there is nothing to buy and 140 stays.
    for (const auto& [lives, left] : {std::pair{1, 140 - 29}, {5, 140}}) {
        save({{"profile", {{"level", 12}, {"coins", 5}, {"life", 0}, {"max_life", 5}}}});
        dialogs().show(BuyLife{});
        settleDialogs();
        press("BtnBuy2");
        ASSERT_TRUE(sees<CashShop>());
        // The coins come with the profile and not through a button of the shop, yet the shop has
        // to close and the waiting purchase has to be decided.
        save({{"profile", {{"level", 12}, {"coins", 140}, {"life", lives}, {"max_life", 5}}}});
        wait(1);
        EXPECT_EQ(player().coins(), left) << lives;
        EXPECT_EQ(player().lifeCount(), 5);
        EXPECT_FALSE(sees<CashShop>());
        // The dialog may still stand after a round in which nothing was bought, and the next round
        // shows it anew.
        dialogs().hide<BuyLife>(true);
    }
}

TEST_F(ShopDialogsTest, WithoutAStoreThePlayerIsToldSoAndGoesOn) {
    store->isDown = true;
    // The fixture has already loaded the products, so they are asked for again now that the store
    // is down.
    shop().billing().loadProducts();
    save({{"profile", {{"level", 12}, {"coins", 5}, {"life", 0}, {"max_life", 5}}}});
    dialogs().show(BuyLife{7, 0});
    settleDialogs();
    press("BtnBuy3");
    ASSERT_TRUE(sees<ConnectionError>());
    StageForTests::save(stage->picture(), "shop_no_store");
    // Confirming the message leads back to the dialog the player came from, which can then be
    // closed as usual.
    press("BtnOk");
    ASSERT_TRUE(sees<BuyLife>());
    press("BtnClose");
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
}

TEST_F(ShopDialogsTest, FriendsAreAskedForLivesUnlessNoneOfThemPlays) {
    dialogs().bind<EmptyDialog<AskLives>>();
    answer("auth", {{"profile", {{"level", 12}, {"coins", 5}, {"life", 0}, {"max_life", 5}}}});
    connect({"Ann"}, 0);
    open(BuyLife{});
    // Ann is a friend but doesn't play, so there is nobody to ask and the dialog stays. Once her
    // id is among app_friend_ids the same button leads on.
    press("BtnAsk");
    EXPECT_TRUE(sees<BuyLife>());
    players().updateMeFromMobile(
        {{"app_friend_ids", {"Ann"}}, {"friends", {{{"id", "Ann"}, {"first_name", "Ann"}}}}});
    press("BtnAsk");
    EXPECT_TRUE(sees<AskLives>());
}

TEST_F(ShopDialogsTest, AnOfferThatTheServerSwitchesOffCloses) {
    open(FirstPurchase{});
    // No button is pressed: the open offer has to follow the server's word by itself.
    systemManager.getController<ServerConnection>()->dispatchSections({{"first_pay", {{"enabled", false}}}});
    wait(1);
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(ShopDialogsTest, AnOfferClosesWhenItIsBoughtAndStaysWhenItIsNot) {
    // Tells whether the offer has gone after its button was pressed. The message about a failed
    // purchase is confirmed first, otherwise it would be the current dialog and hide what became
    // of the offer.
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
    // 1.00 off 16.99 is 5.89 percent, which is rounded to 6.
    EXPECT_EQ(words("ImageDiscount.txt"), "-6%") << "15.99 instead of 16.99";
    dialogs().hide<StarterPack>(true);
    store->next = StoreOutcome::BOUGHT;
    EXPECT_TRUE(isBought(StarterPack{}, "BtnBuyNow"));
    EXPECT_TRUE(isBought(FirstPurchase{}, "BtnBuy"));
    // The failed attempt adds nothing: 50 at the start, 135 from the starter pack and 275 from the
    // first purchase make 460.
    EXPECT_EQ(player().coins(), 50 + 135 + 275);
    EXPECT_FALSE(starter.isAvailable() || first.isFirstPaidOfferAvailable());
}

TEST_F(ShopDialogsTest, AnOpenOfferShowsThePriceThatTheStoreTellsLate) {
    for (const auto& [offer, button] : {std::pair<ShowRequest, const char*>{StarterPack{}, "BtnBuyNow.txt"},
                                        {FirstPurchase{}, "BtnBuy.txt"}}) {
        dialogs().show(offer);
        settleDialogs();
        const std::string before = words(button);
        // The price is raised and the products are loaded again while the offer is open. The text
        // has to change at once, without showing the dialog anew.
        store->lowestPrice += 100'000;
        shop().billing().loadProducts();
        EXPECT_NE(words(button), before) << button;
        dialogs().currentDialog()->hide();
        settleDialogs();
    }
}

TEST_F(ShopDialogsTest, AVipHasMoreForAsLongAsItLasts) {
    auto& vip = *systemManager.getController<VIPController>();
    // The offer depends on the player's history: type 3 before the first purchase, type 30 with id
    // 5 once it is made. The bonuses are 0 until then.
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
    EXPECT_EQ(vip.getCurrentVIP()->id, 5);

    open(BuyVip{});
    StageForTests::save(stage->picture(), "shop_vip_time_left");
    EXPECT_EQ(words("tfLeftCount"), "3 days");
    EXPECT_FALSE(part("BtnBuyVip").visible());

    // Moves the clock one second past the end, so that the status runs out without waiting for
    // days. The open dialog has to close on its own after that.
    Timestamp::setServerTime(Timestamp::time() + vip.getRemainSeconds() + 1, SaveBook::GUEST);
    wait(1.1);
    EXPECT_FALSE(player().isVIP());
    settleDialogs();
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
}

TEST_F(ShopDialogsTest, AnOpenVipOfferSuitsWhoeverHasLoggedIn) {
    systemManager.getController<VIPController>()->showVIPDialog();
    settleDialogs();
    const std::string firstTry = words("BtnBuyVip.tfCoin");
    // The new profile already has a VIP type, so the trial no longer fits. The text is compared
    // without reopening the dialog.
    save({{"profile", {{"level", 12}, {"coins", 50}, {"vip_type", 30}}}});
    EXPECT_NE(words("BtnBuyVip.tfCoin"), firstTry);
}

TEST_F(ShopDialogsTest, FriendsStandBesideTheFirstOfferEvenIfNoneOfThemPlays) {
    connect({"Ann", "Bob"}, 0);
    // The list of friends who play is empty, while the offer still gets both names, so it must not
    // take them from that list.
    ASSERT_TRUE(players().sortedFriendsPlayerModelVec().empty());
    EXPECT_EQ(systemManager.getModel<FirstPaidModel>()->getFriends().size(), 2u);

    open(FirstPurchase{});
    stage->resizeWindow(1280, 600);
    wait(1);
    // The friends' panel is not inside the dialog's own view but stands beside it under the same
    // parent, so the search goes through the siblings. The cast gives null for views that are no
    // containers, and these are skipped.
    const auto& views = dialogs().currentDialog()->viewObject()->parent()->children();
    const auto friends = std::ranges::find_if(views, [](const auto& view) {
        const auto* parts = dynamic_cast<Container*>(view.get());
        return parts && parts->find("TopListAvatarFriendPanelH");
    });
    ASSERT_NE(friends, views.end());
    // Measured in the stage's coordinates after the window became wide and low; 2 units are
    // allowed for rounding.
    const Rect place = (*friends)->bounds(&*stage);
    EXPECT_NEAR(place.center().y, stage->stageHeight() / 2, 2) << "they stay in the middle of their edge";
}

TEST_F(ShopDialogsTest, WhoeverLeavesTheCoinShopCanAskForTheSameThingAgain) {
    save({{"profile", {{"level", 12}, {"coins", 0}, {"life", 5}, {"max_life", 5}}}});
    dialogs().show(BuyVip{});
    settleDialogs();
    // The second round matters: a purchase given up in the coin shop must not keep the button from
    // asking again.
    for (int times = 0; times < 2; ++times) {
        press("BtnBuyVip");
        ASSERT_TRUE(sees<CashShop>());
        press("BtnClose");
    }
    press("BtnClose");
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
    EXPECT_FALSE(player().isVIP());
}

TEST_F(ShopDialogsTest, GoodsAreSoldInADialogOfTheirOwn) {
    open(BuyGoods{shop().stuffShopModel().getBoosterStuffItemVOByID(1)});
    // The price is read from the button, so the test holds when the table changes. std::stoi
    // throws if the text doesn't begin with a number.
    const int price = std::stoi(words("BtnBuy.txt"));
    press("BtnBuy");
    EXPECT_EQ(player().coins(), 50 - price);
}

TEST_F(ShopDialogsTest, ATimedActionSellsNothing) {
    open(TimedAction{});
    press("BtnBuy");
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
    // The button merely closes the dialog, and the store's own count confirms that no purchase was
    // made.
    EXPECT_EQ(store->account->sold, 0);
}
