#include "framework/texts/LanguageManager.h"
#include "services/OnlinePhone.h"
#include "services/SettingsDump.h"

namespace {

using PhoneServicesTest = OnlinePhone;

TEST_F(PhoneServicesTest, NoticesWaitWhileThePlayerIsAwayInThePhonesLanguage) {
    // Notices are strung together in one text, so an extra one would show up in the comparison.
    // cancelAll empties it.
    struct Board : LocalNotifications {
        void schedule(int, const std::string&, const std::string& text, double seconds) override {
            waiting += text + " in " + std::to_string(static_cast<int>(seconds));
        }
        void cancelAll() override { waiting.clear(); }
        std::string waiting;
    };
    // The phone's services own the board, and the raw pointer is kept to read what it has
    // gathered.
    auto* board = new Board;
    machine.phone.services.notifications.reset(board);
    configuration["lang_list"] = "en,pt";
    machine.phone.facts.language = "pt";
    start();
    Pack texts = addPack("Translate", "{}");
    texts->addObject("en", {{"game_name", "Theatre"}, {"chest", "Chest"}});
    texts->addObject("pt", {{"game_name", "Teatro"}, {"chest", "Baú"}});
    systemManager.languageManager()->loadLanguages(&*texts, nullptr);
    mobile().notifications().add("chest", [] { return 90; });
    // A notice due in 0 seconds must not be scheduled. Just the one with 90 may appear on the
    // board.
    mobile().notifications().add("chest", [] { return 0; });

    stage->setActive(false);
    EXPECT_EQ(board->waiting, "Baú in 90");
    stage->setActive(true);
    // Coming back cancels what was scheduled, so no notice reaches a player who is already in the
    // game.
    EXPECT_EQ(board->waiting, "");
    mobile().setIsLocalPushEnabled(false);
    stage->setActive(false);
    EXPECT_EQ(board->waiting, "");
}

TEST_F(PhoneServicesTest, WhoHasRatedTheGameIsNotSentToTheStoreAgain) {
    struct Prompt : RatingPrompt {
        bool supported() const override { return true; }
    };
    machine.phone.services.rating = std::make_unique<Prompt>();
    std::string opened;
    // The browser notes the address and returns true for any that isn't empty, so the game takes
    // the page as opened.
    machine.phone.setBrowser([&](const std::string& address) { return !(opened += address).empty(); });
    // The id stands second in the query on purpose: it has to be found by its name and not by its
    // place.
    configuration["mobile_store_links"] = {
        {"android_int", "https://store.example/app?hl=en&id=paper.theatre"}};
    start();
    RateService& rating = mobile().rateService();
    auto ask = [&](int wins) {
        for (rating.resetRateBoxConditions(); wins > 0; --wins)
            rating.incrementActionCounter();
        rating.showRatingDialog(10);
        // Handing the address out also empties `opened`, so each call reports just what it has
        // opened itself.
        return std::exchange(opened, "");
    };
    EXPECT_EQ(ask(9), "");
    // The wins add up across the calls in spite of the reset: 9 are too few for the 10 asked for,
    // and one more opens the store.
    EXPECT_EQ(ask(1), "market://details?id=paper.theatre");
    machine.phone.services.rating->dispatch(RatingPrompt::RATED);
    EXPECT_EQ(ask(10), "");
    // A rating stops the store from opening, yet isCanRate stays true. NEVER is what turns it off.
    EXPECT_TRUE(rating.isCanRate());
    machine.phone.services.rating->dispatch(RatingPrompt::NEVER);
    EXPECT_FALSE(rating.isCanRate());
}

TEST_F(PhoneServicesTest, ASignInThatNeverEndsIsGivenUpAfterItsTime) {
    struct Silent : GamesNetwork {
        // The callback is dropped without a call, so the sign-in never ends by itself.
        void signIn(std::function<void(bool)>) override {}
    };
    machine.phone.services.games = std::make_unique<Silent>();
    const MobileConfigVO config{.gameServiceInitializingTimeout = 2};
    GameService games(config);
    bool isReady = false;
    games.initialize([&] { isReady = true; });
    wait(1);
    EXPECT_FALSE(isReady);
    // Together the waits make 2.5 seconds, which is past the limit of 2. The service must then
    // report ready without any answer.
    wait(1.5);
    EXPECT_TRUE(isReady);
}

TEST_F(PhoneServicesTest, ThePlayerIsToldOnceOfASaveThatCannotBeWritten) {
    int alerts = 0;
    // This counts the alert and returns 0 whatever the count is.
    machine.phone.setAlerts([&](const Alert&) { return alerts++ * 0; });
    configuration["lang_list"] = "en";
    // A plain file in the folder's place makes saving fail from the start.
    machine.storage.write("offline", "a file where the folder should be");
    start();
    Pack texts = addPack("Translate", "{}");
    texts->addObject("en", {{"no_room_text", "The disk is full."}});
    systemManager.languageManager()->loadLanguages(&*texts, nullptr);
    systemManager.languageManager()->setCurrentLanguageCode("en");
    EXPECT_EQ(alerts, 0) << "it may pass";
    // Thirty seconds leave room for many attempts to write, and all of them together may cause a
    // single alert.
    wait(30);
    EXPECT_EQ(alerts, 1);
}

TEST_F(PhoneServicesTest, TheDumpOfTheSavesIsShortAndNamesNobody) {
    start();
    logIn();
    mobile().gameServerManager().saveOfflineSave({{"steps", {1, 2, 3, 4, 5}}, {"podium", {1, 2}}});
    const std::string dump = getSODump(mobile().gameServerManager().offlineGameModel());
    // A list of five keeps its first two items and its last, with a marker between them that gives
    // its name and length. Objects and long strings are cut in a similar way, and the social id is
    // masked.
    for (const char* part : {"=== offline/fb ===", R"x([1,2,"...(STEPSx5)...",5])x", ".../5 chars/...",
                             R"x("_etc_":"...(COLOR_SKILLSx6)...")x", R"("social_id":"***")"})
        EXPECT_NE(dump.find(part), dump.npos) << part << " in " << dump;
    EXPECT_EQ(dump.find("secret-token"), dump.npos);
}

}
