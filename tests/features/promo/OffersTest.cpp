// Other games that are offered to the player: what the servers say and hear, and what the player sees of it.
#include "features/promo/offers/Offers.h"
#include "app/Features.h"
#include "core/utils/DateUtil.h"
#include "features/TestDialogs.h"
#include "features/presents/DailyRewardModel.h"
#include "features/promo/InGameBanner.h"
#include "features/promo/PromoDialogs.h"
#include "features/promo/offers/OffersHelper.h"
#include "features/promo/offers/OffersReward.h"
#include "features/promo/sister/FakeIOSAdvertisementDialog.h"
#include "features/promo/sister/LocationPromoDialog.h"
#include "features/promo/sister/XPromoDialogController.h"
#include "features/prompts/MapGreetings.h"
#include "features/prompts/StartPopupController.h"
#include "map/MapController.h"
#include "player/Offerings.h"

#include <pugixml.hpp>

namespace {

// A guest at level 20 whose phone is called "phone".
struct OffersTest : testing::Test, TestDialogs {
    // Both addresses lead to the test's own server, where the offers lie below "/offers/" and the
    // banner at "/banner".
    OffersTest() {
        start({{"offer_url", http.address("/offers/")}, {"ingame_url", http.address("/banner")}});
    }

    void start(const Json& addresses) {
        Json android = addresses;
        // The same id is handed over in ask() and stands at the end of paths such as
        // "/offers/get/7", so the three have to change together.
        android["offer_app_id"] = "7";
        AppConfig::initialize({{"mobile_social_main_url", {{"fb", http.address("/{method}")}}},
                               {"tovu_cross_promo", {{"android", android}}},
                               {"lang_list", "en,de,ru"},
                               {"promoDialogLink",
                                {{"zaffrinLinkAndroid", "https://sister.game/"},
                                 {"zaffrinImage", http.address("/picture.png")}}}},
                              Json::object());
        machine.phone.facts.deviceId = "phone";
        // No browser opens. The address is noted for the test, and true tells the game that the
        // page was opened.
        machine.phone.setBrowser([this](const std::string& address) {
            opened.push_back(address);
            return true;
        });
        systemManager.registerModel(std::make_shared<DailyRewardModel>(systemManager));
        systemManager.registerController(std::make_shared<StartPopupController>(systemManager));
        systemManager.registerController(std::make_shared<MapGreetings>(systemManager));
        systemManager.registerController(std::make_shared<MapController>(systemManager));
        registerPromo(systemManager);
        dialogs().bind<EmptyDialog<Defeat>>();
        dialogs().bind<EmptyDialog<BuyLife>>();
        screens().bind<EmptyScreen<Lobby>>();
        std::ifstream shop("content/configs/mobile_shop.json");
        const Json table = Json::parse(shop);
        // The first table of the game's own shop file is used, so that file must not be empty.
        systemManager.getController<ShopController>()->stuffShopModel().update(table.begin().value());
        // Later sums start from here: 100 coins and 2 of 5 lives.
        save({{"profile", {{"level", 20}, {"coins", 100}, {"life", 2}, {"max_life", 5}}}});
        const auto picture = machine.install.read("embedded/Comic1.png");
        http.answer("/picture.png", {.body = std::string(ByteView(*picture).text()), .type = "image/png"});
    }
    // The goal and its sentence follow from the id: step 1 asks for level 10 and step 2 for level
    // 20. Status 1 means that the step is done and its prize is due; with 0 nothing is given.
    Json step(int id, int status, const Json& prizes, const char* quest = "level") const {
        return {{"step_id", id},
                {"user_status", status},
                {"quest", quest},
                {"quest_count", 10 * id},
                {"image_icon", http.address("/picture.png")},
                {"text_json",
                 "<EN>Reach level " + std::to_string(10 * id) + " in the castle</EN><DE>Schloss</DE>"},
                {"prize", prizes}};
    }
    // Once a day on the map, after defeats without a limit, and not on leaving a level, since
    // "show_exit" is absent. Callers wrap a single step in Json::array, because braces round one
    // Json value need not make a list of it.
    Json offer(const Json& steps) const {
        return {{"offer_id", 3},
                {"platform_to", "mob"},
                {"url", "https://store/apps/details?id=sister.game&from=us"},
                {"show_promo", 1},
                {"show_prefail", -1},
                {"steps", steps}};
    }
    void serve(const Json& offers) { http.answer("/offers/get/7", {.body = offers.dump()}); }
    // Sends the questions and returns without waiting. The phone's id stays "phone" whoever plays,
    // so another userId makes the offers ask for both.
    void ask(const std::string& userId = "phone") {
        systemManager.getModel<InGameBanner>()->init(AppConfig::inGameURL(), {.level = 20});
        offers().init({AppConfig::offerURL(), "7", userId, "phone", {.level = 20}});
    }
    // For tests that need the answers: they have arrived, and prizes that are due have been given,
    // when this returns.
    void audienceKnown(const std::string& userId = "phone") {
        ask(userId);
        wait(1);
    }

    Offers& offers() { return *systemManager.getModel<Offers>(); }
    int coins() { return players().mePlayerModel().coins(); }
    void look(const std::string& name) { StageForTests::save(stage->picture(), "promo_" + name); }
    // "accept/7 phone", without the questions of the game itself.
    std::vector<std::string> told() {
        std::vector<std::string> lines;
        for (const TestRequest& request : http.requests())
            if (request.path.starts_with("/offers/")) {
                // Cuts off the 8 characters of "/offers/", so "/offers/get/7" becomes "get/7".
                // Each of these requests has to name a user, or at() throws.
                std::string line = request.path.substr(8) + " " + request.values.at("user_id");
                if (request.values.contains("step_id"))
                    line += " step " + request.values.at("step_id");
                lines.push_back(line);
            }
        return lines;
    }

    std::vector<std::string> opened;
};

using Lines = std::vector<std::string>;
// The outer braces make a list of one prize, as a step expects a list.
const Json COINS = {{{"type", "coins"}, {"count", 30}}};

}

TEST_F(OffersTest, PresentsAreGivenOnce) {
    serve({{"offers",
            {offer({step(1, 1, COINS),
                    step(2, 1, {{{"type", "booster_2"}, {"count", 2}}, {{"type", "lives"}, {"count", 1}}}),
                    step(3, 0, COINS)})}}});
    audienceKnown();
    wait(2);
    // 100 and the 30 of step 1. Step 3 has the same prize but is not done. The purse is already
    // filled while the windows are still waiting to be closed.
    EXPECT_EQ(coins(), 130);
    EXPECT_EQ(players().mePlayerModel().lifeCount(), 3);
    ASSERT_TRUE(sees<OffersPresent>());
    look("reward");
    // The window of the later step comes first, with its 2 boosters; the 30 coins of step 1 follow
    // when it is closed.
    EXPECT_EQ(words("Pack.txt"), "2");
    press("BtnTake");
    wait(1);
    ASSERT_TRUE(sees<OffersPresent>());
    EXPECT_EQ(words("Pack.txt"), "30");
    press("BtnTake");
    EXPECT_FALSE(dialogs().currentDialog());
    // The same answer comes a second time with the same steps marked as done, and must neither pay
    // nor open a window again.
    audienceKnown();
    EXPECT_EQ(coins(), 130) << "the server still says that they are due";
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(OffersTest, APlayerOfANetworkIsAlsoKnownByThePhone) {
    connect({}, 0);
    http.answer("/offers/get/7", [&](const TestRequest& request) {
        // Step 4 is done for the phone alone, and the accepted offer is known for the phone alone.
        // What the player gets below therefore comes from the second question.
        const bool isPhone = request.values.at("user_id") == "phone";
        const Json accepted = {
            {{"offer_id", 8}, {"steps", {step(9, 0, COINS), step(2, 0, COINS), step(1, 0, COINS)}}}};
        return TestAnswer{.body = Json{{"offers", {offer({step(4, isPhone, COINS), step(5, 0, COINS)})}},
                                       {"accepted", isPhone ? accepted : Json::array()}}
                                      .dump()};
    });
    audienceKnown("me");
    EXPECT_EQ(told(), (Lines{"get/7 me", "get/7 phone"}));
    wait(1);
    EXPECT_TRUE(sees<OffersPresent>()) << "it was done as the phone's player";
    // The present has to be in what is sent to the game's server, as the last entry, with a key
    // beginning "offer-" that lets it count once.
    EXPECT_TRUE(std::ranges::any_of(http.requests(), [](const TestRequest& request) {
        return request.path == "/mobile-sync/online" && Json::parse(request.values.at("save"))["entries"]
                                                            .back()["once"]
                                                            .get<std::string>()
                                                            .starts_with("offer-");
    })) << "the network's game server has to hear of the present";
    dialogs().hideCurrDialogAndRemoveQueue();
    wait(1);

    // At level 20, steps 1 and 2 are reached and step 9, which asks for level 90, is not. One
    // result comes for the offer, with the highest step reached, although the list arrives in
    // falling order.
    const auto done = offers().checkDoneOffer(20);
    ASSERT_EQ(done.size(), 1u);
    EXPECT_EQ(done[0].step_id, 2);
    EXPECT_TRUE(offers().checkDoneOffer(20).empty()) << "it is told once";
    offers().gotoUrl();
    wait(1);
    Lines lines = told();
    // The requests for the two ids may arrive in any order, so the lines are sorted before they
    // are compared.
    std::ranges::sort(lines);
    EXPECT_EQ(lines, (Lines{"accept/7 me", "accept/7 phone", "get/7 me", "get/7 phone",
                            "mob/complete/7 me step 1", "mob/complete/7 me step 2",
                            "mob/complete/7 phone step 1", "mob/complete/7 phone step 2"}));
    // The store's web address has become one for the market app, with everything after the
    // question mark kept.
    EXPECT_EQ(opened, Lines{"market://details?id=sister.game&from=us"});
}

TEST_F(OffersTest, StepsThatWaitAreToldForThePlayerWhoDidThem) {
    serve({{"accepted", {{{"offer_id", 8}, {"steps", {step(1, 0, COINS), step(2, 0, COINS)}}}}}});
    audienceKnown();
    offers().checkDoneOffer(20);
    // The player changes right after the steps were found done, before there was time to send
    // both. Step 2 must still go out under "phone", the id it was done with.
    audienceKnown("other");
    EXPECT_EQ(std::ranges::count(told(), "mob/complete/7 phone step 2"), 1);
    EXPECT_EQ(std::ranges::count(told(), "mob/complete/7 other step 2"), 0);
}

TEST_F(OffersTest, ThePhonesOffersDoNotReplaceAnAnswerThatIsWrong) {
    http.answer("/offers/get/7", [&](const TestRequest& request) {
        const Json answer = {{"offers", {offer(Json::array({step(1, 0, COINS)}))}}};
        // The player's own answer is unreadable and the phone's is good. The phone is asked all
        // the same, but its offers alone do not count as a start.
        return TestAnswer{.body = request.values.at("user_id") == "phone" ? answer.dump() : "<html>"};
    });
    audienceKnown("me");
    EXPECT_EQ(told(), (Lines{"get/7 me", "get/7 phone"}));
    EXPECT_FALSE(offers().initialised());
}

TEST_F(OffersTest, TheModelTellsOfPresentsWithoutTakingThem) {
    // An accepted offer without steps does not spoil the answer. value() throws if the whole were
    // refused.
    OffersModel model = OffersModel::read({{"offers", {offer(Json::array({step(1, 1, COINS)}))}},
                                           {"accepted", {{{"offer_id", 8}}}}})
                            .value();
    EXPECT_EQ(model.getRewardSteps().size(), 1u);
    // Asking changes the model: the first call hands the due step out and marks it, so a second
    // call finds nothing.
    EXPECT_TRUE(model.getRewardSteps().empty()) << "they are rewarded";
}

TEST_F(OffersTest, NothingComesOfAnAnswerThatIsWrong) {
    const Json robbery = {{{"type", "coins"}, {"count", -500}}},
               riches = {{{"type", "coins"}, {"count", 2e9}}};
    // From text that is no JSON, through wrong types, to prizes that are negative or huge. In the
    // last one a proper prize stands beside the huge one and is not paid either, because the
    // answer is refused as a whole.
    for (const std::string& answer :
         {std::string("<html>"), std::string("null"), std::string(R"({"offers": 5})"),
          std::string(R"({"offers": [[1]], "accepted": {"a": 1}})"),
          Json{{"offers", {offer(Json::array({step(1, 1, robbery)}))}}}.dump(),
          Json{{"offers", {offer({step(1, 1, COINS), step(1, 1, riches)})}}}.dump()}) {
        http.answer("/offers/get/7", {.body = answer});
        http.answer("/banner", {.body = answer});
        audienceKnown();
        EXPECT_FALSE(offers().model().offerVO()) << answer;
        EXPECT_EQ(coins(), 100) << answer;
    }
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(OffersTest, ASilentServerHoldsNothingUp) {
    serve({{"offers", {offer(Json::array({step(1, 0, COINS)}))}}});
    http.answer("/offers/get/7", {.body = "{}", .delay = 1});
    // Not audienceKnown(), which would wait until the answer is there. At 0.1 the answer, delayed
    // by 1, is still on its way: nothing may be shown, and the map has to come up regardless.
    ask();
    stage.wait(0.1);
    offers().registerEvent(AdvertMoment::LEVEL_LEFT);
    EXPECT_FALSE(offers().canShowPromo());
    screens().show(Lobby{});
    stage.wait(1);
    EXPECT_TRUE(screens().shows<Lobby>());
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(OffersTest, TheMapOffersOtherGamesOnceADay) {
    serve({{"offers", {offer({step(1, 0, COINS), step(2, 0, {{{"type", "booster_1"}, {"count", 3}}})})}}});
    audienceKnown();
    screens().show(Lobby{});
    wait(3);
    ASSERT_TRUE(sees<OffersPromo>());
    EXPECT_EQ(words("txt"), "Reach level 10 in the castle");
    look("offers");
    // With two steps the arrow to the left goes round from the first to the second, which gives 3
    // boosters; the right one leads back to the 30 coins.
    press("BtnLeft");
    EXPECT_EQ(words("BoosterReward2.txt"), "3");
    press("BtnRight");
    EXPECT_EQ(words("BoosterReward2.txt"), "30");
    press("Stage");
    EXPECT_EQ(opened.size(), 1u) << "a tap on the picture leads there";
    EXPECT_FALSE(dialogs().currentDialog());
    // The one showing that "show_promo" grants for the day is used up.
    EXPECT_FALSE(offers().canShowPromo());
    offers().registerEvent(AdvertMoment::LEVEL_LEFT);
    EXPECT_FALSE(dialogs().currentDialog()) << "not when a level was left";
}

TEST_F(OffersTest, AWindowWithoutOffersClosesAgain) {
    // Nothing was served, so the window finds no offer to draw and has to leave by itself instead
    // of blocking the queue.
    open(OffersPromo{});
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(OffersTest, ADefeatIsOverBeforeAnOfferComes) {
    serve({{"offers", {offer(Json::array({step(1, 0, COINS)}))}}});
    audienceKnown();
    open(BuyLife{});
    dialogs().hide<BuyLife>();
    open(Defeat{7});
    dialogs().hide<Defeat>();
    wait(1);
    EXPECT_FALSE(dialogs().currentDialog()) << "the level is still there, and lives are no reason";
    // The offer earned by the defeat has been held back; starting a level again is what lets it
    // come up.
    screens().show(PlayLevel{7});
    wait(4);
    EXPECT_TRUE(sees<OffersPromo>());
}

TEST_F(OffersTest, TheBannerComesAsOftenAsItsServerSays) {
    // The limit of 1.9 works as 1: the first level left brings the banner and the second does not.
    // Its address is no web page, so the button must not pass it to the browser.
    http.answer("/banner", {.body = Json{{"image", http.address("/picture.png")},
                                         {"url", "file:///etc/passwd"},
                                         {"show_exit", 1.9}}
                                        .dump()});
    audienceKnown();
    auto& banner = *systemManager.getModel<InGameBanner>();
    banner.registerEvent(AdvertMoment::LEVEL_LEFT);
    wait(2);
    ASSERT_TRUE(sees<BannerPromo>());
    look("banner");
    press("ButtonGoNext");
    EXPECT_EQ(opened, Lines{}) << "only pages are opened";
    banner.registerEvent(AdvertMoment::LEVEL_LEFT);
    wait(1);
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(OffersTest, ABannerThatGreetsThePlayerOnTheMapIsCountedForTheDay) {
    http.answer("/banner", {.body = Json{{"image", http.address("/picture.png")}, {"show_promo", 1}}.dump()});
    audienceKnown();
    screens().show(Lobby{});
    wait(3);
    EXPECT_TRUE(sees<BannerPromo>());
    // Coming up as a greeting has to count like any other showing; otherwise a limit of 1 would
    // let the banner return on the next map.
    EXPECT_FALSE(systemManager.getModel<InGameBanner>()->canShowPromo());
}

TEST_F(OffersTest, TheEndOfTheMapLeadsToTheSisterGameOnceInARun) {
    auto& sister = *systemManager.getController<XPromoDialogController>();
    // Nothing happens until the first number reaches the second: 39 of 40 is too early, 40 of 40
    // opens the window.
    sister.checkForPromoDialogs(39, 40);
    EXPECT_FALSE(dialogs().currentDialog());
    sister.checkForPromoDialogs(40, 40);
    wait(2);
    ASSERT_TRUE(sees<LocationPromo>());
    constexpr Color STAGE = 0x53396c; // which shows where the picture is transparent
    stage.expectPicture("promo_sister", {{{424, 405}, STAGE}}, 12);
    press("BtnZaffrin");
    EXPECT_EQ(opened, Lines{"https://sister.game/"});
    // The condition holds again, but the window has already come in this run.
    sister.checkForPromoDialogs(40, 40);
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(OffersTest, TheStripGoesByItself) {
    open(SisterGameStrip{});
    look("strip");
    EXPECT_TRUE(dialogs().checkShowing<SisterGameStrip>());
    // Long enough for the strip to run its course; nobody touches it in the meantime.
    wait(25);
    EXPECT_FALSE(dialogs().checkShowing<SisterGameStrip>());
}

TEST(AdvertCounter, KeepsToItsLimits) {
    // Made before the counters, which keep their numbers in the storage of the machine.
    TestMachine machine;
    AdvertCounter counter(BANNER_LOG, "adverts", "shown");
    // A positive number is how often a moment may be used, and -1 sets no limit. So offered lives
    // count once, while leaving a level is due all three times below.
    const AdvertLimits limits{.showPromo = 2, .showBuylifes = 1, .showPrefail = 1, .showExit = -1};
    const auto due = [&](AdvertMoment moment) { return counter.isDue(moment, limits); };
    EXPECT_TRUE(due(AdvertMoment::LIVES_OFFERED));
    EXPECT_FALSE(due(AdvertMoment::LIVES_OFFERED));
    for (int time = 0; time < 3; ++time)
        EXPECT_TRUE(due(AdvertMoment::LEVEL_LEFT));
    std::string shown;
    for (int defeat = 0; defeat < 7; ++defeat) {
        // isDue() does not count defeats itself, so the test raises the number before each
        // question. The third defeat is the one that brings an advert, and with a limit of 1 the
        // later ones bring none.
        ++counter.counterRegEventShowPrefail;
        shown += due(AdvertMoment::DEFEATED) ? "!" : ".";
    }
    EXPECT_EQ(shown, "..!....");

    const auto realTime = std::exchange(DateUtil::now, [] { return int64_t{1'700'000'000'000}; });
    counter.countStart();
    // One of two showings is used, so one is left. After the second the answer turns to no, also
    // for a new counter with the same names, since the numbers are stored and not kept in the
    // object.
    EXPECT_TRUE(counter.canShowAtStart(limits));
    counter.countStart();
    EXPECT_FALSE(AdvertCounter(BANNER_LOG, "adverts", "shown").canShowAtStart(limits))
        << "also in the next run";
    AdvertCounter other(BANNER_LOG, "adverts", "other");
    // Puts the count at the limit of 2, and the clearing then has to bring it back to nothing. Its
    // own name keeps it apart from the counter above.
    other.setCounterRegEventShowPromo(2);
    other.clearChache();
    EXPECT_TRUE(other.canShowAtStart(limits));
    // Seven days of 86,400,000 milliseconds later, the day's count begins afresh without any
    // clearing.
    DateUtil::now = [] { return int64_t{1'700'000'000'000 + 7 * 86'400'000}; };
    EXPECT_TRUE(counter.canShowAtStart(limits)) << "a week later";
    DateUtil::now = realTime;
}

TEST(StepsVO, ReadsMarkupOfAnyDepth) {
    pugi::xml_document document;
    document.load_string(R"(<list id="7"><EN>Play</EN><x:DE kind="long"><a>Spiel</a></x:DE></list>)");
    // Attributes and child elements both become keys, and the prefix "x:" is dropped. An element
    // that holds just text becomes a string, and one with more inside becomes an object.
    EXPECT_EQ(StepsVO::objectFromXML(document.child("list")),
              Json::parse(R"({"id": "7", "EN": "Play", "DE": {"kind": "long", "a": "Spiel"}})"));

    // 100,000 elements lie inside one another. A reader that called itself for each level could
    // run out of stack here. The German part holds no words, so the English text is returned.
    std::string endless = "<EN>Play</EN>";
    for (const char* tag : {"<DE>", "</DE>"})
        for (int depth = 0; depth < 100'000; ++depth)
            endless += tag;
    EXPECT_EQ(StepsVO::getText(endless, "de"), "Play");
    // Text without any element gives an empty string, not the text itself.
    EXPECT_EQ(StepsVO::getText("no markup", "en"), "");
}
