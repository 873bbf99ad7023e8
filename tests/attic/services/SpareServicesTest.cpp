// Services that need no more than a phone and its game server.
#include "attic/services/FriendQuestions.h"
#include "attic/services/SpareInspectors.h"
#include "attic/services/VariableModel.h"
#include "services/OnlinePhone.h"

#include <fstream>

using SpareServices = OnlinePhone;

TEST_F(SpareServices, RememberWhatTheServerKeepsOfThePlayer) {
    answer("auth", {{"variables", {{"colour", "red"}}}});
    start();
    // Created before the login, because the variables come with its answer.
    VariableModel variables(systemManager);
    logIn();
    EXPECT_EQ(variables.get("colour"), "red");
    players().dispatch(PlayerController::PLAYER_CHANGED);
    // The variables belong to one player and are forgotten when the player changes. An unknown
    // name gives an empty text.
    EXPECT_EQ(variables.get("colour"), "");
}

TEST_F(SpareServices, TellTheNews) {
    // The path is relative, so the test has to run from the folder that holds content. Parsing the
    // file first makes malformed JSON fail here and not somewhere in the game.
    http.answer("/postings", {.body = Json::parse(std::ifstream("content/online/postings.json")).dump()});
    // The address is known once the server runs, and the setting must be there before start().
    configuration["postings_config_url"] = http.address("/postings");
    start();
    SocialPostings postings(systemManager);
    logIn();
    postNews(postings, "Extra", "Read all about it", "3", "", nullptr);
    // The "3" handed to postNews() comes back in the name of the picture.
    EXPECT_EQ(facebook->windows.back().values["picture"], "news_3.jpg");
}

TEST_F(SpareServices, TheWaitsForPricesAndForTimeEnd) {
    start();
    InternetConnectionManager& inspectors = *systemManager.internetConnectionManager();
    // The inspectors are put in place before the waits that depend on them begin.
    inspectors.setInspector(WaitAction::PRICELIST,
                            std::make_shared<LoadPricesOperationInspector>(systemManager, mobile()));
    inspectors.setInspector(WaitAction::TIMEOUT,
                            std::make_shared<WaitTimeOperationInspector>(systemManager, mobile()));
    std::vector<WaitStatus> ends;
    // Keeps what wait() returns until the test ends, so both waits can still report.
    std::vector<Listener> waits;
    for (const WaitAction action : {WaitAction::TIMEOUT, WaitAction::PRICELIST})
        waits.push_back(inspectors.wait(action, [&](WaitStatus status) { ends.push_back(status); }));
    // A shop that claims to work but adds nothing else, so no prices are delivered.
    struct Store : Purchases {
        bool supported() const override { return true; }
    };
    machine.phone.services.purchases = std::make_unique<Store>();
    BillingService& billing = mobile().billingService();
    billing.loadProducts();
    wait(21);
    // The wait for time is done when its time is up, whereas the wait for prices runs into its
    // limit.
    EXPECT_EQ(ends, (std::vector{WaitStatus::DONE, WaitStatus::TIMEOUT}));
    // Loading counts as finished even though it failed. A known product then still has a price,
    // while an unknown one has none.
    EXPECT_TRUE(billing.areProductsLoaded() && billing.isProductsError());
    EXPECT_EQ(billing.getProductPrice("coins_pack_135")->text(), "4.99USD");
    EXPECT_FALSE(billing.getProductPrice("moon"));
}
