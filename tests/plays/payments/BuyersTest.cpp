// Who buys gets what was shown, for the price that was shown, whoever else plays on the same phone and
// whatever the store, the server or the disk does meanwhile.
#include "plays/shop/Customer.h"

#include "features/home/NotEnoughResourcesDialog.h"
#include "framework/dialogs/SpinnerManager.h"
#include "services/MobileController.h"
#include "shop/OnePurchaseSaleController.h"

namespace {

// A customer who can also change accounts and who remembers what the shop said about the last
// purchase. The tests below use it wherever the player buys or switches; a plain Robot does for a
// run that just looks at the result.
struct Buyer : Customer {
    using Customer::Customer;

    Mobile& phone() { return system().getController<MobileController>()->mobile(); }
    void logOut() {
        // Returns when the guest is there and the dialogs that came up with the change are closed,
        // so that they cannot cover what a test does next.
        phone().socialLogOut();
        until("a guest plays", [this] { return !isLoggedIn(); });
        stage.wait(1);
        closeDialogs();
    }
    void logInAgain() {
        // Goes straight to the phone's login without pressing a button, so it works whatever is on
        // the screen.
        phone().socialLogIn("fb");
        until("the player is back", [this] { return isLoggedIn(); });
        stage.wait(1);
        closeDialogs();
    }

    // "bought" or "failed", as often as it was told.
    void buy(const std::string& product) {
        // Cleared for each purchase, but the callback appends: an order answered twice would read
        // "boughtbought" and fail the comparison. The answer may come after this method has
        // returned, which is why told is a member and not a local.
        told.clear();
        shop().buyCoinsForCash(product, [this](bool isBought) { told += isBought ? "bought" : "failed"; });
        stage.wait(1);
        // No sheet comes up when an open order is taken up again or the store does not answer.
        if (find(*stage, "BtnRehearsalBuy"))
            press("BtnRehearsalBuy");
        stage.wait(1);
    }
    std::string told;
};

}

TEST(Buyers, KeepTheirOrdersWhoeverPlaysWhenTheyAreConfirmed) {
    TemporaryFolder folder;
    Buyer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 10});
    // The store has sold the pack, but its confirmation is refused, so the order stays open in the
    // account's name.
    robot.spoil("payment/pay", {Fault::CANCELLED});
    robot.buy("coins_pack_135");
    EXPECT_EQ(robot.told, "failed");
    robot.closeDialogs();

    robot.logOut();
    // What a guest starts with is not fixed here, so it is noted and the gain is measured against
    // it.
    const int coins = robot.me().coins();
    robot.mend();
    // Buying takes about two seconds and the answer three, so the account logs in while the
    // guest's order is still on its way.
    robot.spoil("payment/pay", {.kind = Fault::SLOW, .seconds = 3});
    robot.buy("coins_pack_135");
    EXPECT_EQ(robot.calls("store/buy").size(), 2u) << "the order that waits is another player's";
    robot.logInAgain();
    // The account ends at 10 + 135 = 145. At 280 it would have been given the guest's order as
    // well.
    robot.until("both have theirs", [&] { return robot.me().coins() == 10 + 135; });
    robot.stage.wait(3);
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], 10 + 135);
    // The guest's coins can be seen only once the guest plays again; they must have grown by one
    // pack too.
    robot.logOut();
    EXPECT_EQ(robot.me().coins(), coins + 135);
}

// The family's tablet, or the same phone after a new installation.
TEST(Buyers, GetWhatTheirAccountHasPaidForOnAnyPhone) {
    TemporaryFolder folder;
    {
        Buyer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 10});
        robot.spoil("payment/pay", {Fault::SILENT});
        robot.buy("coins_pack_135");
    }
    // Wipes what the game itself has stored, while the store and the server, kept under another
    // folder, still know the order.
    std::filesystem::remove_all(folder.path / "storage");
    Robot robot(folder.path, RobotSetup{});
    // The guest is given plenty of time to take the order wrongly. No payment may even be asked
    // for, since the order is the account's.
    robot.stage.wait(12);
    EXPECT_EQ(robot.me().coins(), 0) << "a guest has got the account's coins";
    EXPECT_TRUE(robot.calls("payment/pay").empty());
    robot.logIn();
    robot.until("the coins are there", [&] { return robot.me().coins() == 10 + 135; });
    EXPECT_EQ(robot.errors(), "");
}

TEST(Buyers, GetWhatTheStoreHasSoldWhileTheGameWasInTheBackground) {
    for (const bool isLoggingIn : {false, true}) {
        SCOPED_TRACE(isLoggingIn);
        TemporaryFolder folder;
        Buyer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 10});
        // The second round goes into the background with a login under way: it takes three seconds
        // and one has passed. The order then has to find the account, whichever comes first.
        if (isLoggingIn) {
            robot.logOut();
            robot.spoil("facebook/login", {.kind = Fault::SLOW, .seconds = 3});
            robot.phone().socialLogIn("fb");
            robot.stage.wait(1);
        }
        robot.stage->setActive(false);
        std::filesystem::create_directories(folder.path / "backstage/store");
        // Writing the store's own file stands for a sale that the game was not told of. It finds
        // out when it becomes active again and asks for the open orders.
        std::ofstream(folder.path / "backstage/store/wanderer.json") << R"({"order-1": "coins_pack_135"})";
        robot.stage->setActive(true);
        robot.until("the coins are there", [&] { return robot.me().coins() == 10 + 135; }, 10);
    }
}

// The store doesn't know whose these are: a code that was redeemed there, and what an earlier version has
// sold, which noted the buyer under the product and, once it was paid for, under the order.
TEST(Buyers, OfWhomTheStoreKnowsNothingGetTheirOrdersAllTheSame) {
    // Without a note the order belongs to whoever plays, here the guest. With a note under the
    // product or the order it must wait for the account that is named.
    for (const char* note : {"", "coins_pack_135", "order-1"}) {
        SCOPED_TRACE(note);
        TemporaryFolder folder;
        {
            Buyer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 10});
            // Read before the logout, because afterwards the server connection speaks for a guest.
            const PlayerID& player = robot.server().player();
            if (*note)
                robot.machine.store.group("buyers").set(
                    note, {{"network", player.network}, {"id", player.socialID}});
            robot.logOut();
        }
        std::filesystem::create_directories(folder.path / "backstage/store");
        std::ofstream(folder.path / "backstage/store/wanderer.json") << R"({"order-1": "coins_pack_135"})";
        Robot robot(folder.path, RobotSetup{});
        robot.stage.wait(2);
        const int coins = robot.me().coins();
        robot.logIn();
        robot.stage.wait(2);
        // Without a note the guest has 135 and the account keeps its 10; with one the guest has 0
        // and the account 10 + 135 = 145.
        EXPECT_EQ(coins, *note ? 0 : 135);
        EXPECT_EQ(robot.me().coins(), *note ? 10 + 135 : 10);
        // Closed once in each case, so the login does not bring the order up again.
        EXPECT_EQ(robot.calls("store/close").size(), 1u);
    }
}

TEST(Buyers, WhoHaveMovedToANewAccountGetThereWhatTheyHavePaidForAsGuests) {
    TemporaryFolder folder;
    Buyer robot(folder, {.level = 12, .coins = 10});
    // The account is made empty, at level 1 without coins, so that the guest's game is what moves
    // into it.
    robot.changeOnServer([](Json& record) {
        record["save"]["profile"].update({{"level", 1}, {"coins", 0}});
        record["save"]["user_levels"] = Json::array();
    });
    // The refusal leaves the guest's order open, to be settled after the move.
    robot.spoil("payment/pay", {Fault::CANCELLED});
    robot.buy("coins_pack_135");
    robot.closeDialogs();
    robot.logIn("BtnFb");
    robot.until("the account has the guest's coins", [&] { return robot.me().coins() >= 10; });
    const int coins = robot.me().coins();
    robot.mend();
    robot.spoil("sync", {Fault::FAILING}); // the guests' server need not hear of it
    // The open purchases are asked for twice. The first time brings the 135 coins, and the second
    // must change nothing, so both rounds expect the same sum.
    for (int told = 0; told < 2; ++told) {
        robot.phone().billingService().takeOpenPurchases();
        robot.stage.wait(3);
        EXPECT_EQ(robot.me().coins(), coins + 135);
    }
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], coins + 135);
    EXPECT_EQ(robot.calls("store/close").size(), 1u);
    robot.logOut();
    // The guest's game was moved and not copied: nothing is left behind to be spent a second time.
    EXPECT_EQ(robot.me().coins(), 0);
}

// A phone that gets no time from a network is often hours off.
TEST(Buyers, GetWhatLastsForATimeAlsoAsGuestsWhoseClockIsWrong) {
    constexpr int ENDLESS_LIVES = 6, VIP = 4, HALF_AN_HOUR = 1800;
    // Ahead, behind and a whole year ahead, each turned into seconds for the clock of the first
    // run.
    for (const int hours : {5, -5, 24 * 365}) {
        SCOPED_TRACE(hours);
        TemporaryFolder folder;
        {
            Buyer robot(folder, {.level = 12, .coins = 1000, .clockAhead = hours * 3600});
            for (const int id : {ENDLESS_LIVES, VIP})
                robot.shop().buyStuff(
                    {.item = robot.shop().stuffShopModel().getStuffItemVOByIDFromArrayByType(id, "service")});
            robot.stage.wait(10);
            EXPECT_FALSE(robot.server().getOfflineSave().contains("entries"));
            // While the clock is still wrong, what was bought has to work at once.
            EXPECT_TRUE(robot.me().isInfiniteLife());
            EXPECT_TRUE(robot.me().isVIP());
        }
        Robot robot(folder.path, RobotSetup{}); // the clock was put right
        robot.stage.wait(5);
        const Json profile = robot.server().getGameSaveData()["profile"];
        // The end must be reckoned in true time. Taken from a clock five hours ahead it would be
        // 18000 seconds off, far beyond the 60 allowed here for the seconds that have passed since
        // the purchase.
        EXPECT_NEAR(profile["infinite_life_expires"].get<int64_t>(), Timestamp::time() + HALF_AN_HOUR, 60);
    }
}

// The server of the accounts takes no saves, and that of the guests does.
TEST(Buyers, WhoHaveMovedToANewAccountKeepAllWhenThePhoneIsLostBeforeItsServerHasHeard) {
    TemporaryFolder folder;
    {
        Buyer robot(folder, {.level = 12, .coins = 10});
        robot.buy("coins_pack_135");
        // Once the order is closed the store will not offer it again, so from here on the coins
        // exist in the saves alone.
        robot.until("the store has closed it", [&] { return !robot.calls("store/close").empty(); });
        robot.changeOnServer([](Json& record) {
            record["save"]["profile"].update({{"level", 1}, {"coins", 0}});
            record["save"]["user_levels"] = Json::array();
        });
        // The account's server refuses each save, so what was moved there is known to this phone
        // and to nobody else.
        robot.spoil("mobile-sync/online", {Fault::FAILING});
        robot.logIn("BtnFb");
        robot.stage.wait(10);
        EXPECT_GE(robot.me().coins(), 10 + 135);
    }
    std::filesystem::remove_all(folder.path / "storage");
    Robot robot(folder.path, RobotSetup{});
    robot.stage.wait(5);
    // The new installation starts as the guest, whose server must still have all 145 coins. Had
    // the guest's save been emptied before the account's server took the game, they would be lost.
    EXPECT_EQ(robot.me().coins(), 10 + 135);
}

TEST(Buyers, NeedNotAskAgainForAnOrderThatWasRefusedOnce) {
    TemporaryFolder folder;
    Buyer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 10});
    // The confirmation is refused twice and then works, which makes three requests for a single
    // purchase at the store.
    robot.spoil("payment/pay", {Fault::CANCELLED, 2});
    robot.buy("coins_pack_135");
    robot.closeDialogs();
    robot.until("the coins are there", [&] { return robot.me().coins() == 10 + 135; });
    // The player was told of the failure once. The later success brings the coins without calling
    // back again.
    EXPECT_EQ(robot.told, "failed");
    EXPECT_EQ(robot.calls("payment/pay").size(), 3u);
    EXPECT_EQ(robot.calls("store/buy").size(), 1u);
}

TEST(Buyers, LogInWhileNobodyConfirmsTheirOrder) {
    TemporaryFolder folder;
    Buyer robot(folder, {.level = 12, .coins = 10});
    robot.spoil("payment/pay", {Fault::SILENT});
    robot.buy("coins_pack_135");
    robot.until("the player is told", [&] { return robot.sees<ConnectionError>(); });
    robot.closeDialogs();
    int lost = 0;
    // Counts each change of the connection from before the login on, so that a short loss is
    // noticed as well.
    const Listener listener =
        InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [&] { ++lost; });
    const double begun = robot.machine.clock.now();
    robot.logInAgain();
    // Measured on the machine's own clock: the login may not wait for a payment that nobody
    // answers.
    EXPECT_LT(robot.machine.clock.now() - begun, 5);
    robot.stage.wait(60);
    EXPECT_EQ(lost, 0) << "the game was offline";
    // Over more than a minute the order may be asked for again, but fewer than six times in all.
    EXPECT_LT(robot.calls("payment/pay").size(), 6u);
}

// The accounts have another server than the guests.
TEST(Buyers, DoNotWaitForTheServerOfTheGuestWhoHasPlayedBefore) {
    TemporaryFolder folder;
    Buyer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 1000});
    robot.logOut();
    // These calls go to the guests' server, which falls silent; the account saves through
    // mobile-sync/online, which still answers.
    for (const char* method : {"sync", "core/auth/run", "core/auth/getpaidtype"})
        robot.spoil(method, {Fault::SILENT});
    // Gives the guest something new just before the change, so that there is a save for the silent
    // server to leave unanswered.
    robot.server().give("present", [](SaveEditor& save) { save.addCoins(5); });
    robot.logInAgain();
    int lost = 0;
    const Listener listener =
        InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [&] { ++lost; });
    robot.stage.wait(60);
    // Proves that the guests' server was really asked; otherwise a connection that was never lost
    // would show nothing.
    EXPECT_GE(robot.calls("sync").size(), 1u);
    EXPECT_EQ(lost, 0) << "the game was offline";
}

TEST(Buyers, HearOnceOfAnOrderWhoseAnswerCrossesANewConnection) {
    TemporaryFolder folder;
    Buyer robot(folder, {.level = 12, .coins = 10});
    robot.spoil("payment/pay", {.kind = Fault::SLOW, .seconds = 4});
    robot.buy("coins_pack_135");
    // Buying has taken about two of the four seconds, so the payment is still open when the game
    // hears of a new connection. That may make it look through its open orders, and it must not
    // send this one a second time.
    InternetChecker::events().dispatch(InternetChecker::INTERNET_AVAILABLE_CHANGE);
    robot.until("the coins are there", [&] { return robot.me().coins() == 10 + 135; });
    EXPECT_EQ(robot.told, "bought");
    EXPECT_EQ(robot.calls("payment/pay").size(), 1u);
    EXPECT_EQ(robot.system().spinnerManager()->holders(), "");
}

TEST(Buyers, GetTheCoinShopFromAStoreThatWasSilentAtFirst) {
    TemporaryFolder folder;
    Buyer robot(folder, {.level = 12, .prepare = [](backstage::Backstage& backstage) {
                             backstage.traffic().spoil("store/products", {Fault::SILENT, 1});
                         }});
    // Just the first request for the products goes unanswered, so the shop can open if the list is
    // asked for again.
    robot.open(CashShop{});
    ASSERT_TRUE(robot.sees<CashShop>());
}

TEST(Buyers, WaitForTheDiskBeforeTheStoreClosesTheirOrder) {
    TemporaryFolder folder;
    Buyer robot(folder, {.level = 12, .coins = 10});
    // The folder of the saves is moved away and a file takes its name, so that writing a save
    // fails.
    const std::filesystem::path saves = robot.machine.storage.root() / "offline", away = folder.path / "away";
    std::filesystem::rename(saves, away);
    robot.machine.storage.write("offline", "a file where the folder should be");
    robot.buy("coins_pack_135");
    // What could not be written is not given either, and the order stays open. Closed now, it
    // would be lost with the next start.
    EXPECT_EQ(robot.told, "failed");
    EXPECT_EQ(robot.me().coins(), 10);
    EXPECT_TRUE(robot.calls("store/close").empty());

    // The file has to go first, since a folder cannot be renamed onto it.
    std::filesystem::remove(saves);
    std::filesystem::rename(away, saves);
    // The coins come without another purchase, and after them the order is closed.
    robot.until("the coins are there", [&] { return robot.me().coins() == 10 + 135; });
    robot.until("it is closed", [&] { return !robot.calls("store/close").empty(); });
}

// The order stays open until then, and nobody is asked or told about it again.
TEST(Buyers, KeepWhatTheyHaveGotWhenThePhoneIsLostBeforeTheServerHasConfirmedIt) {
    // FAILING keeps the save from the server. OVERDUE lets it arrive but loses the answer, so the
    // phone knows no more than in the first case.
    for (const Fault::Kind fault : {Fault::FAILING, Fault::OVERDUE}) {
        const bool hasHeard = fault == Fault::OVERDUE;
        SCOPED_TRACE(hasHeard ? "the server has heard of it" : "the server has not heard of it");
        TemporaryFolder folder;
        const auto spoilServer = [&](backstage::Backstage& backstage) {
            backstage.traffic().spoil("mobile-sync/online", {fault});
        };
        {
            Buyer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 10});
            spoilServer(robot.backstage());
            robot.buy("coins_pack_135");
            EXPECT_EQ(robot.told, "bought");
            // The store is told that the goods were handed over, which is a different step from
            // closing the order.
            EXPECT_EQ(robot.calls("store/acknowledge").size(), 1u);
        }
        {
            // The second run meets the same fault from its very start, so no save can be confirmed
            // before the fault is there.
            Buyer robot(folder, {.prepare = spoilServer});
            int paid = 0;
            const Listener listener = robot.shop().on(ShopController::ORDER_PAID, [&] { ++paid; });
            // Asking for the open orders must neither pay again nor announce the order again, as
            // its coins are already in the phone's save.
            robot.phone().billingService().takeOpenPurchases();
            robot.stage.wait(5);
            EXPECT_EQ(robot.me().coins(), 10 + 135);
            EXPECT_EQ(paid, 0);
            EXPECT_TRUE(robot.calls("payment/pay").empty());
            // If the server has heard of the order, the second run can find that out and close it.
            // If not, it has to stay open, being the only other trace of the purchase.
            EXPECT_EQ(robot.calls("store/close").size(), hasHeard ? 1u : 0u);
        }
        // With the phone's save gone, the coins come from the server's save in one case and from
        // the open order in the other. Both ways must end at 145.
        std::filesystem::remove_all(folder.path / "storage");
        Robot robot(folder.path, RobotSetup{});
        robot.logIn();
        robot.until("the coins are there", [&] { return robot.me().coins() == 10 + 135; });
        robot.stage.wait(2);
        EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], 10 + 135);
    }
}

TEST(Buyers, MayBuyTheSameAgainBeforeTheServerHasConfirmedTheFirst) {
    TemporaryFolder folder;
    Buyer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 10});
    robot.spoil("mobile-sync/online", {Fault::FAILING});
    for (int bought = 1; bought <= 2; ++bought) {
        robot.buy("coins_pack_135");
        EXPECT_EQ(robot.me().coins(), 10 + bought * 135);
        // The first order is open after the first purchase, and buying the same pack again closes
        // it: 0 closed, then 1. The 1u keeps the comparison with size() unsigned.
        EXPECT_EQ(robot.calls("store/close").size(), bought - 1u);
    }
    robot.mend();
    robot.until("the other is closed, too", [&] { return robot.calls("store/close").size() == 2; });
    // Both packs must have reached the server, 10 + 270 = 280, including the one closed before a
    // save was confirmed.
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], 10 + 2 * 135);
}

// The bonus was on the pack's card when the player paid.
TEST(Buyers, GetThePromisedBonusThoughTheNextRunNeverHearsOfIt) {
    TemporaryFolder folder;
    {
        Buyer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 10});
        robot.spoil("payment/pay", {Fault::SILENT});
        robot.buy("coins_pack_575");
    }
    Buyer robot(folder, {.prepare = [](backstage::Backstage& backstage) {
                    // The bonuses come with this call, so the second run has to do without them.
                    backstage.traffic().spoil("core/auth/run", {Fault::FAILING});
                }});
    // 10 + 575 + 50 = 635: the 50 must have been noted with the order in the first run, since the
    // check below shows that the shop knows of no bonus now.
    robot.until("the coins are there", [&] { return robot.me().coins() == 10 + 575 + 50; });
    EXPECT_TRUE(robot.shop().cashShopModel().getRealPackBunusByPack("coins_pack_575").empty());
    robot.mend();
    // Losing the network and getting it back makes the game connect anew, and this time the
    // bonuses arrive.
    robot.setNetwork(false);
    robot.setNetwork(true);
    robot.until("the bonuses are known", [&] {
        return !robot.shop().cashShopModel().getRealPackBunusByPack("coins_pack_575").empty();
    });
}

TEST(Buyers, WhoWaitForCoinsAreServedOneAfterTheOther) {
    for (const bool isLoggedIn : {false, true}) {
        TemporaryFolder folder;
        Buyer robot(folder, {.isLoggedIn = isLoggedIn, .level = 12, .coins = 10});
        const StuffShopModel& items = robot.shop().stuffShopModel();
        std::string bought;
        // Ten coins pay for neither item, so both purchases wait behind the coin shop. An error
        // would be added to bought and spoil the comparisons with "1" and "12".
        for (const int id : {1, 2})
            robot.shop().buyStuff(
                {.item = items.getBoosterStuffItemVOByID(id), .done = [&, id](const ServerAnswer& answer) {
                     bought += answer.ok() ? std::to_string(id) : answer.error;
                 }});
        robot.await<CashShop>();
        // 10 + 25 = 35 pays the first item at 29 and leaves 6, too little for the second at 59, so
        // the shop has to stay open.
        robot.buy("coins_pack_25");
        robot.until("the first is served", [&] { return bought == "1"; });
        robot.stage.wait(1);
        EXPECT_TRUE(robot.sees<CashShop>()) << "the other one still waits";
        robot.buy("coins_pack_135");
        robot.until("the other is served", [&] { return bought == "12"; });
        robot.waitUntilFree();
        // 6 + 135 - 59 = 82, which shows that each item was charged once.
        EXPECT_EQ(robot.me().coins(), 10 + 25 + 135 - 29 - 59);
    }
}

TEST(Buyers, PayThePriceThatIsShown) {
    TemporaryFolder folder;
    Buyer robot(folder, {.level = 12, .coins = 100});
    robot.hear({{"shop_items", {{{"type", "booster"}, {"id", 2}, {"name", "mirror"}, {"price", 1}}}}});
    // Fetched after the server has named its price. The charge is compared with the price of this
    // very item, not with a number written here.
    const StuffItem mirror = robot.shop().stuffShopModel().getBoosterStuffItemVOByID(2);
    robot.shop().buyStuff({.item = mirror});
    robot.stage.wait(1);
    EXPECT_EQ(robot.me().coins(), 100 - mirror->price);
}

// A guest who connects sees what the account's hero lacks, and not what the guest's did.
TEST(Buyers, WhoConnectForAHeroAreShownAndChargedTheAccountsPrice) {
    constexpr int CAT = 3, NOT_OPEN = 2;
    for (const int level : {NOT_OPEN, 20}) {
        TemporaryFolder folder;
        Buyer robot(folder, {.level = 20, .coins = 0});
        robot.changeOnServer([&](Json& record) {
            record["save"]["profile"].update({{"level", level}, {"coins", 5000}});
            record["save"]["user_levels"] = {{{"level", 1}, {"score", 5000}, {"stars", 1}}};
            record["save"]["resources"] = {{"3", 1}, {"6", 1}};
        });
        // The guest has four of resource 3 where the account has one, so the account lacks more
        // and its price must be higher.
        robot.changeSave({{"resources", {{"3", 4}, {"6", 1}}}});
        robot.open(NotEnoughResources{CAT});
        // Read before the login, because the same button shows the account's price afterwards.
        const std::string guestsPrice = robot.words("BtnSkillUpMoney.tfCoin");
        robot.logIn("ButtonEnerSocial");
        if (level == NOT_OPEN) {
            // At level 2 the account has no use for the offer, so the dialog has to be gone after
            // the login.
            EXPECT_FALSE(robot.dialogs().checkShowing<NotEnoughResources>());
            continue;
        }
        ASSERT_TRUE(robot.sees<NotEnoughResources>());
        // Price and coins are both noted before the press, so the charge is held against what the
        // player saw.
        const int price = std::stoi(robot.words("BtnSkillUpMoney.tfCoin")), coins = robot.me().coins();
        EXPECT_GT(price, std::stoi(guestsPrice));
        robot.press("BtnSkillUpMoney");
        robot.until("it is paid", [&] { return robot.me().coins() != coins; });
        EXPECT_EQ(robot.me().coins(), coins - price);
    }
}

TEST(Buyers, AreOfferedWhatOnlyAnotherPlayerHasBought) {
    TemporaryFolder folder;
    Buyer robot(folder, {.level = 12});
    const auto& starterPack = *robot.system().getController<OnePurchaseSaleController>();
    robot.buy("starter_pack");
    // The guest has bought the offer, so it is no longer there for the guest; the account below
    // has not.
    EXPECT_FALSE(starterPack.isAvailable());
    robot.changeOnServer([](Json& record) {
        record["save"]["profile"].update({{"level", 12}, {"vip_type", 30}, {"vip_expires", 4'102'444'800}});
    });
    robot.logInAgain();
    EXPECT_TRUE(starterPack.isAvailable());
    // The expiry of 4102444800 is larger than a signed 32-bit number can hold (2147483647), so
    // this also fails if the time is cut down on its way.
    EXPECT_TRUE(robot.me().isVIP()) << "until the year 2100";
}
