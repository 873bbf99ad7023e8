// Presents that come with the days, and what greets the player on the map.
#include "features/TestDialogs.h"

#include "features/presents/DailyRewardDialog.h"
#include "features/presents/DailyRewardModel.h"
#include "features/prompts/MapGreetings.h"
#include "features/prompts/StartPopupController.h"
#include "player/Offerings.h"
#include "social/MailModel.h"

namespace {

// Checks the daily present and the queue of windows that greets the player on the map. Sections
// sent through tell() fill the models, showing the lobby makes the greetings ask which offers are
// due, and seen() closes whatever comes up and returns the names in order. The daily reward is
// offered on each map but depends on its model, so without a ladder it stays away.
struct PresentsTest : testing::Test, TestDialogs {
    PresentsTest() {
        systemManager.registerModel(std::make_shared<DailyRewardModel>(systemManager));
        // The condition is a function because it is asked when a map comes up, long after this
        // line has run.
        systemManager.getModel<Offerings>()->offer(Occasion::EVERY_MAP, DailyReward{}, [this] {
            return systemManager.getModel<DailyRewardModel>()->isPossible();
        });
        systemManager.registerController(std::make_shared<StartPopupController>(systemManager));
        systemManager.registerController(std::make_shared<MapGreetings>(systemManager));
        dialogs().bind<DailyRewardDialog>();
        // Empty windows are enough here: the tests ask which ones come and in what order, not what
        // is drawn in them.
        dialogs().bind<EmptyDialog<StarterPack>>();
        dialogs().bind<EmptyDialog<FirstPurchase>>();
        dialogs().bind<EmptyDialog<BannerPromo>>();
        dialogs().bind<EmptyDialog<ShopSale>>();
        dialogs().bind<EmptyDialog<News>>();
        dialogs().bind<EmptyDialog<Mail>>();
        dialogs().bind<EmptyDialog<EventMail>>();
        screens().bind<EmptyScreen<Lobby>>();
        screens().bind<EmptyScreen<EventLocation>>();
    }

    // Builds five days as the server sends them. The id is day / 2, so the boosters of days 2 and
    // 4 get ids 1 and 2. A locked time of 0 means that the active day can be taken now.
    static Json ladder(int active, int locked) {
        Json list = Json::array();
        const std::pair<const char*, int> PRESENTS[] = {
            {"coins", 10}, {"booster", 1}, {"coins", 20}, {"booster", 1}, {"coins", 100}};
        for (int day = 1; day <= 5; ++day)
            list.push_back({{"type", PRESENTS[day - 1].first},
                            {"id", day / 2},
                            {"day", day},
                            {"count", PRESENTS[day - 1].second}});
        return {{"daily_bonus", {{"list", list}, {"active", active}, {"time_unlock_bonus", locked}}}};
    }
    void tell(const Json& sections) {
        systemManager.getController<ServerConnection>()->dispatchSections(sections);
    }

    DailyRewardModel& rewards() { return *systemManager.getModel<DailyRewardModel>(); }
    StartPopupController& popups() { return *systemManager.getController<StartPopupController>(); }
    // The dialogs that come up one after the other.
    std::vector<std::string> seen() {
        std::vector<std::string> names;
        // Waiting comes before each look, so that the next window in the queue has time to appear.
        // The name is taken before hiding, while the dialog still exists.
        for (wait(1); Dialog* dialog = dialogs().currentDialog(); wait(1)) {
            names.emplace_back(dialog->request().type().name());
            dialog->hide(true);
        }
        return names;
    }
};

using Names = std::vector<std::string>;

}

TEST_F(PresentsTest, TheLadderKnowsTodaysPresent) {
    EXPECT_FALSE(rewards().canShow());
    const struct {
        int active, locked, today;
        // While the lock runs, the active day is the coming one, so today is the day before it:
        // active 3 gives 2, and active 1 wraps round to 5. Without a lock the active day is today
        // and can be shown.
        bool canShow;
    } CASES[] = {{3, 0, 3, true}, {3, 3600, 2, false}, {1, 3600, 5, false}, {1, 0, 1, true}};
    for (const auto& [active, locked, today, canShow] : CASES) {
        tell(ladder(active, locked));
        ASSERT_TRUE(rewards().activeReward());
        EXPECT_EQ(rewards().activeReward()->day, today);
        EXPECT_EQ(rewards().canShow(), canShow);
    }
    // Neither a list that is a word nor the smallest int as the day may replace the good ladder,
    // so day 1 of the last case remains.
    tell({{"daily_bonus", {{"list", "many"}, {"active", 4}}}});
    tell(ladder(std::numeric_limits<int>::min(), 0));
    EXPECT_EQ(rewards().activeReward()->day, 1) << "a broken ladder changes nothing";
    // A section without a list takes the present away, but its pack id is still read, from text to
    // number.
    tell({{"daily_bonus", {{"active", 1}, {"real_pack_id", "4"}}}});
    EXPECT_FALSE(rewards().activeReward());
    EXPECT_EQ(rewards().realPackId(), 4);
}

TEST_F(PresentsTest, TodaysPresentReachesThePurseOnce) {
    connect({}, 0);
    tell(ladder(3, 0));
    // What the server says after the taking: the ladder has moved on to day 4, which is locked for
    // 86400 seconds, and the purse is at 120.
    Json taken = ladder(4, 86400);
    taken["profile"] = {{"level", 20}, {"coins", 120}, {"life", 5}, {"max_life", 5}};
    answer("main/acceptdailybonus", taken);
    screens().show(Lobby{});
    wait(3);
    ASSERT_TRUE(dialogs().currentDialog());
    EXPECT_TRUE(part("ItemBonus3.CheckBox").visible());
    EXPECT_FALSE(part("ItemBonus4.CheckBox").visible());
    // The window is still open and BtnTake has not been pressed, yet the coins are there: the
    // present is fetched when the window comes up, not by the button.
    EXPECT_EQ(players().mePlayerModel().coins(), 120);
    StageForTests::save(stage->picture(), "daily_reward");
    press("CheckTell.CheckBox");
    press("BtnTake");
    EXPECT_FALSE(dialogs().currentDialog());

    // Day 4 is now due and the map is entered anew, so the only thing that keeps the window away
    // is that it has already come in this run.
    tell(ladder(4, 0));
    screens().show(PlayLevel{7});
    wait(1);
    screens().show(Lobby{});
    EXPECT_EQ(seen(), Names{}) << "it comes by itself once in a run";
}

TEST_F(PresentsTest, AnotherPlayerSeesNothingOfThePresentThatWaited) {
    tell(ladder(3, 0));
    dialogs().show(News{});
    // This one waits behind the news while the player changes. When its turn comes it belongs to
    // somebody else, so it must neither appear nor send a request.
    dialogs().show(DailyReward{.isDue = true});
    connect({}, 0);
    tell(ladder(4, 3600));
    EXPECT_EQ(seen(), Names{"News"});
    for (const TestRequest& request : http.requests())
        EXPECT_FALSE(request.path.ends_with("acceptdailybonus")) << "they have taken theirs today";
    EXPECT_FALSE(rewards().isShowed) << "their own present may still come";
}

TEST_F(PresentsTest, TheDaysFitInEveryLanguageHoweverThePhoneIsHeld) {
    // On day 5 the last item is marked as today's and the fourth as taken, so both marks have to
    // find room next to the words of each language.
    tell(ladder(5, 0));
    for (const auto& [size, language] : {std::pair(Point{768, 1024}, "ru"), {Point{1280, 720}, "de"}}) {
        stage->resizeWindow(int(size.x), int(size.y));
        systemManager.languageManager()->setCurrentLanguageCode(language);
        open(DailyReward{});
        StageForTests::save(stage->picture(), std::string("daily_reward_") + language);
        EXPECT_TRUE(part("ItemBonus4.CheckBox").visible() && part("ItemBonus5.Today").visible());
        dialogs().currentDialog()->hide(true);
    }
}

TEST_F(PresentsTest, TheMapOffersTheTwoMostImportantThings) {
    // Time stands still, so that no new day begins meanwhile.
    const auto realTime = std::exchange(DateUtil::now, [] { return int64_t{1'700'000'000'000}; });
    popups().addStartPopup(StarterPack{});
    popups().addStartPopup(News{});
    popups().addStartPopup(BannerPromo{});
    popups().showStartPopups();
    // Two windows come at a time, ranked by importance and not by the order of adding. The news
    // stays in the queue for the next round.
    EXPECT_EQ(seen(), (Names{"StarterPack", "BannerPromo"}));
    popups().addStartPopup(StarterPack{});
    popups().addStartPopup(BannerPromo{});
    popups().addStartPopup(Mail{});
    popups().showStartPopups();
    // The pack may come once a day and is dropped, while the banner may come again. The news left
    // from before takes the second place, and the mail now waits.
    EXPECT_EQ(seen(), (Names{"BannerPromo", "News"})) << "the pack was seen today";
    // Forgets what was seen today, so the pack comes once more, followed by the mail that was left
    // over.
    popups().clearShared();
    popups().addStartPopup(StarterPack{});
    popups().showStartPopups();
    EXPECT_EQ(seen(), (Names{"StarterPack", "Mail"}));
    popups().addStartPopup(News{});
    popups().addStartPopup(BannerPromo{});
    popups().addStartPopup(ShopSale{});
    popups().showStartPopups();
    EXPECT_EQ(seen(), (Names{"ShopSale", "BannerPromo"}));

    // A new controller has an empty queue but finds the record of today's windows, as it would
    // after a restart.
    StartPopupController nextStart(systemManager);
    nextStart.addStartPopup(StarterPack{});
    nextStart.addStartPopup(ShopSale{});
    nextStart.showStartPopups();
    EXPECT_EQ(seen(), Names{}) << "both were seen today, before the game was started again";
    // The clock is shared by the whole program, so later tests would stand still with it if it
    // were not put back.
    DateUtil::now = realTime;
}

TEST_F(PresentsTest, OffersAreAskedForWhenTheMapComesUp) {
    bool isDue = true;
    systemManager.getModel<Offerings>()->offer(Occasion::FIRST_MAP, News{}, [&] { return isDue; });
    // An offer whose condition says no is left out, although it was made for the same occasion as
    // the news.
    systemManager.getModel<Offerings>()->offer(Occasion::FIRST_MAP, FirstPurchase{}, [] { return false; });
    screens().show(Lobby{});
    EXPECT_EQ(seen(), Names{"News"});
}

TEST_F(PresentsTest, LettersGreetThePlayerOnceOnEachMap) {
    systemManager.registerModel(std::make_shared<MailModel>(systemManager));
    tell({{"mail", {{"count", 2}}}});
    screens().show(Lobby{});
    EXPECT_EQ(seen(), Names{}) << "guests have no friends who write";
    connect({"Anna"}, 1);
    tell({{"mail", {{"count", 2}}}}); // The guest's letters have gone with the guest.
    // The first map after connecting brings the mail and the second does not. A level is shown in
    // between so that the lobby really comes up anew.
    for (const Names& names : {Names{"Mail"}, Names{}}) {
        screens().show(PlayLevel{7});
        wait(1);
        screens().show(Lobby{});
        EXPECT_EQ(seen(), names);
    }
    // An event's map keeps its own count: the mail was already announced on the main map, and its
    // event form still comes here.
    screens().show(EventLocation{});
    EXPECT_EQ(seen(), Names{"EventMail"});
}
