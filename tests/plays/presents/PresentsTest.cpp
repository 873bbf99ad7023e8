// What greets a player on the map of the real program, or comes when they let the game lie.
#include "plays/shop/Customer.h"

#include "attic/Dialogs.h"
#include "attic/presents/NewsModel.h"
#include "features/presents/DailyRewardModel.h"
#include "features/presents/ViralQuest.h"
#include "features/promo/PromoDialogs.h"
#include "features/promo/offers/OffersReward.h"
#include "features/promo/sister/XPromoDialogController.h"
#include "features/prompts/InactiveController.h"
#include "features/prompts/RateGameController.h"
#include "features/prompts/RateGameDialog.h"
#include "services/MobileController.h"
#include "tools/FakePage.h"

// The two maps differ in how the present is taken: on Lobby by the button that tells others, on
// EventLocation by the check box and then BtnTake. Both ways must end in one acceptance on the
// server, and only the first in a post to the feed.
TEST(Presents, TheDailyOneGreetsThePlayerOnEitherMap) {
    for (const ShowRequest& map : {ShowRequest(Lobby{}), ShowRequest(EventLocation{})}) {
        TemporaryFolder folder;
        Robot robot(folder.path, {.isLoggedIn = true,
                                  .level = 9,
                                  .coins = 40,
                                  .programme = {.dailyPresent = true, .event = true}});
        robot.screens().show(map);
        // The condition also acts: an EventInvitation in view is closed on the way, and the wait
        // goes on until DailyReward is seen.
        robot.until("a present is there", [&] {
            if (robot.sees<EventInvitation>())
                robot.press("BtnClose");
            return robot.sees<DailyReward>();
        });
        // The player starts with 40 coins, so any more are the present's. They are there before a
        // button is pressed; the presses below settle the sharing, not the payment.
        robot.until("it is the player's", [&] { return robot.me().coins() > 40; });
        // The window is turned upright with the dialog open, so the buttons pressed next are those
        // of the new layout.
        robot.turn(768, 1024);
        const bool isShared = map.type() == TypeKey::of<Lobby>();
        if (!isShared)
            robot.press("CheckBox");
        robot.press(isShared ? "ButtonTellSocial" : "BtnTake");
        robot.stage.wait(3);
        EXPECT_EQ(robot.calls("facebook/feed").size(), isShared ? 1u : 0u);
        EXPECT_EQ(robot.calls("main/acceptdailybonus").size(), 1u);
    }
}

TEST(Presents, TheDailyOneIsNotOfferedToWhoeverHasLoggedOut) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.level = 9, .programme = {.dailyPresent = true}});
    robot.logIn();
    robot.press("BtnSocialFb");
    // The map is opened only after the logout has gone through. Any earlier, the present would be
    // judged for a player who is still logged in.
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    robot.openMap();
    EXPECT_FALSE(robot.system().getModel<DailyRewardModel>()->isShowed);
}

TEST(Presents, AnIdlePlayerAtTheEndOfTheMapIsShownFriendsFirstAndThenTheSisterGame) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 46, .programme = {.event = true}});
    // The mark is cleared by hand so that the sister game still counts as unseen and can follow
    // the invitation to friends.
    robot.system().getController<XPromoDialogController>()->model().isLocationPromoSeen = false;
    robot.system().getController<InactiveController>()->setInactiveTime(3);
    robot.await<InviteFriends>();
    robot.press("BtnClose");
    robot.await<LocationPromo>();
    robot.dialogs().hide<LocationPromo>(true);

    robot.stage->setActive(false); // In the background it takes twenty seconds.
    // 19 seconds stay just short of the twenty and must bring nothing; 2 more make 21 and pass the
    // limit. The dialog is looked for once the stage is active again.
    robot.stage.wait(19);
    EXPECT_FALSE(robot.dialogs().currentDialog());
    robot.stage.wait(2);
    robot.stage->setActive(true);
    EXPECT_TRUE(robot.dialogs().currentDialog());
    // The record in the store tells which dialog came, as the line above only proves that there is
    // one. The key is the whole text, brackets included.
    EXPECT_TRUE(robot.machine.store.group("ShowedDialogs").has("[class StarterPackSaleDialog]"));
}

TEST(Presents, StandWholeInTheWindowAndLackNoText) {
    // Only the first entry names std::tuple. The type of the list is deduced from it, and the
    // second pair of braces is converted to it.
    for (const auto& [width, height, language] : {std::tuple(1024, 768, "en"), {720, 1280, "ru"}}) {
        TemporaryFolder folder;
        Customer robot(folder, {.isLoggedIn = true,
                                .level = 9,
                                .programme = {.dailyPresent = true, .news = true, .otherGames = true},
                                .width = width,
                                .height = height,
                                .launchParameters = {{"language", language}}});
        bindSleepingDialogs(robot.dialogs());
        const StepsVO step{.text_json = "<EN>Bravo!</EN>", .prize = {{"lives", 3}}};
        for (const ShowRequest& request : std::initializer_list<ShowRequest>{
                 DailyReward{}, News{}, ReferrerReward{}, ViralQuest{}, LikeUs{}, RateGame{},
                 RateGamePlainly{}, BannerPromo{}, OffersPromo{}, OffersGreeting{{step}},
                 OffersPresent{{step}}, LocationPromo{}}) {
            // Type and language together keep the pictures of the two passes apart and tell in a
            // failure which dialog it was.
            const std::string name = std::string(request.type().name()) + "_" + language;
            robot.dialogs().show(request);
            robot.stage.wait(1.8);
            robot.look("presents_" + name);
            // This has to stop the test: if the dialog never came, the search for flaws below
            // would judge a screen without it.
            ASSERT_TRUE(robot.dialogs().currentDialog()) << name;
            EXPECT_EQ(robot.flawsInAnyLanguage(), "") << name;
            robot.dialogs().hide(request.type(), true);
        }
    }
}

TEST(Presents, AWebPageLaysItsLikeButtonOverTheDialogUntilItWasClosedThreeTimes) {
    TemporaryFolder folder;
    Customer robot(folder, {.level = 9});
    bindSleepingDialogs(robot.dialogs());
    FakePage page;
    for (int time = 0; time < 3; ++time) {
        // Checked at the start of each round, that is after 0, 1 and 2 closings, when the dialog
        // may still come. The check after the loop is the one for the third closing.
        EXPECT_FALSE(LikeUsDialog::isHiddenByUser());
        robot.open(LikeUs{});
        // Only the first argument is compared here, as the call may carry more. The call on
        // closing must be exactly one false.
        EXPECT_EQ(page.callsOf("showFBLike").back()[0], true);
        EXPECT_TRUE(page.callGame("handleLiked"));
        robot.press("BtnClose");
        robot.waitUntilFree();
        EXPECT_EQ(page.callsOf("showFBLike").back(), Json::array({false}));
    }
    EXPECT_TRUE(LikeUsDialog::isHiddenByUser());
}

TEST(Presents, TheNewsAskForALikeOnlyWhenTheyAreToldTo) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 9, .programme = {.news = true}});
    FakePage page;
    Json news = AppConfig::getByKey("news");
    for (const bool isAsked : {false, true}) {
        // The setting is written before the dialog is opened, so that News opens with it. The rest
        // of the configured news stays as it was.
        news["enable_like_btn"] = isAsked;
        AppConfig::set("news", news);
        robot.open(News{});
        // The page counts over both rounds. This works because the first round must leave the
        // count at 0, so the second opening makes it exactly 1.
        EXPECT_EQ(page.callsOf("showFBLike").size(), isAsked ? 1u : 0u);
        // The first round leaves the window 1280 wide, so the second turns to 1024; with the same
        // size twice nothing would change. A further call then shows that the button was laid out
        // again.
        robot.turn(isAsked ? 1024 : 1280, 768);
        EXPECT_EQ(page.callsOf("showFBLike").size() > 1, isAsked) << "the block follows its dialog";
        robot.press("BtnNextStep");
        robot.waitUntilFree();
    }
    EXPECT_EQ(page.callsOf("showFBLike").back(), Json::array({false}));
}

// The coins add up from 0: the gift of the news makes 10, the quest 50 more to 60, and the bought
// pack 25 more to 85. The phone and the server must agree on the last sum.
TEST(Presents, NewsAndTheQuestGiveCoinsThatStay) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
    NewsModel news(robot.system());
    int count = 0;
    news.getNewsList([&](int found) { count = found; });
    robot.until("there is news", [&] { return count == 1; });
    const int id = news.getNewsByIndex(0)->id;
    news.setStatusViewed(id);
    news.acceptGift(id);
    robot.until("its gift is there", [&] { return robot.me().coins() == 10; });
    EXPECT_EQ(news.getNewsByIndex(0)->status, "viewed");

    // The friends are entered straight into the server's record, before the quest is opened, so
    // that it finds them there.
    robot.changeOnServer([](Json& record) { record["invited"] = {"kai", "alice"}; });
    robot.open(ViralQuest{});
    robot.stage.wait(0.5);
    robot.press("BtnTake");
    robot.until("the quest is paid", [&] { return robot.me().coins() == 60; });
    robot.shop().buyCoinsForCash("coins_pack_25"); // It sends the save to the server.
    robot.pay();
    EXPECT_EQ(robot.me().coins(), 85);
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], 85);

    const ReferrerRewardModel referrer(robot.system());
    bindSleepingDialogs(robot.dialogs());
    robot.hear({{"referrer_reward", 7}});
    // An empty value after the 7 must not wipe it: the model still holds 7 when the dialog is
    // opened.
    robot.hear({{"referrer_reward", nullptr}});
    ASSERT_TRUE(referrer.data());
    EXPECT_EQ(*referrer.data(), 7);
    robot.open(ReferrerReward{});
    robot.press("BtnTake");
    robot.waitUntilFree();
}

TEST(Presents, AGoodPrizeOfTheWheelIsAMomentToAskForStars) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12});
    robot.skipTime(2 * 86400);
    RateService& rating = robot.system().getController<MobileController>()->mobile().rateService();
    // The counter is raised to 10 from wherever it stands, so the test does not depend on what was
    // counted before.
    while (rating.getActionCounter() < 10)
        rating.incrementActionCounter();
    robot.press("BtnWheel");
    robot.await<WheelOfFortune>();
    robot.press("BtnSpinMoney");
    robot.pay();
    // BtnCheck becomes visible when the wheel has stopped, so it serves as the sign that the prize
    // is settled.
    robot.until("the wheel stands still", [&] { return robot.part("BtnCheck").visible(); });
    robot.press("BtnCheck");
    robot.await<RateGame>();
    robot.press("BtnRate_5_Stars");
    robot.waitUntilFree();
    EXPECT_EQ(rating.getActionCounter(), 0);

    // Five stars have set the counter to 0. It is raised to 1 first, since at 0 a reset could not
    // be told from a counter left alone.
    rating.incrementActionCounter();
    bindSleepingDialogs(robot.dialogs());
    robot.open(RateGamePlainly{});
    robot.press("BtnRate_4_Stars");
    robot.waitUntilFree();
    EXPECT_EQ(rating.getActionCounter(), 1) << "the plain question leaves it alone";
}

TEST(Presents, AnIdlePlayerInALevelIsShownOneOfferAfterTheOther) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12, .programme = {.sale = true}});
    robot.system().getController<GameController>()->startGame(3);
    robot.until("the board waits for a move",
                [&] { return robot.level() && robot.isResting() && robot.canMove(); });
    // The short idle time is set only when the board is ready, so that the loading of the level
    // does not count as idleness.
    robot.system().getController<InactiveController>()->setInactiveTime(2);
    // Each dialog is closed before the next is awaited, so the order of the three offers is part
    // of what is checked.
    robot.await<FirstPurchase>();
    robot.press("BtnClose");
    robot.await<StarterPack>();
    robot.press("BtnClose");
    robot.await<BuyBooster>();
}
