// Adverts for other games in the real program, with an offers server that says what a test wants.
#include "plays/shop/Customer.h"

#include "attic/presents/OfferQuestions.h"
#include "features/promo/PopupCrossPromoController.h"
#include "features/promo/PromoDialogs.h"
#include "features/promo/offers/Offers.h"
#include "features/promo/offers/OffersHelper.h"
#include "features/promo/offers/OffersReward.h"
#include "framework/dialogs/SpinnerManager.h"
#include "services/MobileController.h"
#include "tools/FakePage.h"
#include "tools/TestServer.h"

namespace {

// The folder belongs to the test and not to a robot, so a second robot in the same test starts
// from what the first one saved. The offers server likewise lives through all runs of a test.
struct OtherGames : testing::Test {
    // A step asks for a level and is worth 5 boosters and 333 coins. In these tests a user_status
    // of 1 stands for a step whose prize is due, and 0 for one still open.
    static Json step(int id, int status, int level) {
        return {{"step_id", id},
                {"user_status", status},
                {"quest", "level"},
                {"quest_count", level},
                {"prize", {{{"type", "booster_2"}, {"count", 5}}, {{"type", "coins"}, {"count", 333}}}}};
    }
    // Prepares the offers server and points the game to it. The app id 7 must match the 7 in both
    // paths, or the answers would not be found. Launch parameters already in the setup are
    // replaced.
    RobotSetup serving(const Json& answer, RobotSetup setup) {
        offers.answer("/get/7", {.body = answer.dump()});
        offers.answer("/mob/complete/7", {.body = "{}"});
        setup.launchParameters = {{"offer_url", offers.address("/")}, {"offer_app_id", "7"}};
        return setup;
    }

    TemporaryFolder folder;
    TestServer offers;
};

// Returns only when a move is possible, as a level that is still loading or moving could not be
// left, won or lost in the way the tests mean.
void enterLevel(Customer& robot, int level) {
    robot.system().getController<GameController>()->startGame(level);
    robot.until("the level can be played",
                [&] { return robot.level() && robot.isResting() && robot.canMove(); });
}

}

TEST_F(OtherGames, APrizeThatIsDueAtTheStartArrivesWholeAndOnce) {
    const Json answer = {
        {"offers", Json::array({{{"offer_id", 3}, {"steps", Json::array({step(1, 1, 5)})}}})}};
    for (const bool isFirstRun : {true, false}) {
        // The connection breaks at the wrong moment.
        Robot robot(folder.path, serving(answer, {.prepare = [](backstage::Backstage& backstage) {
                                             // Two requests for the prize are lost in each run.
                                             // The present must survive that in the first run and
                                             // must not be shown again in the second.
                                             backstage.traffic().spoil("core/auth/getpaidtype",
                                                                       {Fault::GONE, 2});
                                         }}));
        robot.stage.wait(8);
        ASSERT_EQ(robot.sees<OffersPresent>(), isFirstRun);
        if (isFirstRun)
            robot.press("BtnTake");
        const Json save = robot.server().getOfflineSave();
        EXPECT_EQ(ObjectUtil::integer(save["user_boosters"].at(0), "amount"), 5);
        EXPECT_GE(robot.me().coins(), 333);
        // The upper bound catches a double payment: coins paid twice would make at least 2 * 333 =
        // 666.
        EXPECT_LT(robot.me().coins(), 666);
        EXPECT_EQ(robot.calls("core/auth/getpaidtype").size(), 4u); // two of them in vain
    }
}

TEST_F(OtherGames, AnotherPlayerHasOtherOffersAndTheirOwnPresents) {
    // Each offer has an open step 1 and a due step 2, so it brings exactly one present.
    const auto offerOf = [](int id) {
        return Json{{"offers", Json::array({{{"offer_id", id}, {"steps", {step(1, 0, 5), step(2, 1, 5)}}}})}};
    };
    Robot robot(folder.path, serving(offerOf(3), {.level = 12}));
    // A reference to the model, so it also shows the offers that come after the login.
    const Offers& known = *robot.system().getModel<Offers>();
    robot.until("there are offers", [&] { return known.initialised(); });
    EXPECT_EQ(known.getOfferSteps().front().offer_id, 3);

    Json theirs = offerOf(4);
    // Offer 3 is added behind offer 4, with the same steps that the guest had. The guest's present
    // must not count for this player, hence two presents, 2 * 333 = 666 coins.
    theirs["offers"].push_back(offerOf(3)["offers"][0]);
    // The new answer is in place before the login, which makes the game ask for offers again.
    offers.answer("/get/7", {.body = theirs.dump()});
    robot.system().getController<MobileController>()->mobile().socialLogIn("fb");
    // initialised() is asked first, so that front() is not called on a list that has not arrived.
    robot.until("the player's own offers are there",
                [&] { return known.initialised() && known.getOfferSteps().front().offer_id == 4; });
    robot.until("both presents are there", [&] { return robot.me().coins() >= 2 * 333; });
}

TEST_F(OtherGames, TheGreetingForAWonLevelFollowsItsVictory) {
    // The step asks for level 13 and the player is at 12, so winning level 12 is what fulfils it.
    const Json answer = {
        {"accepted", Json::array({{{"offer_id", 3}, {"steps", Json::array({step(1, 0, 13)})}}})}};
    Customer robot(folder, serving(answer, {.level = 12}));
    enterLevel(robot, 12);
    robot.system().getController<GameController>()->gameWin(1000, 1);
    // The wait ends with whichever dialog comes first, so the checks below prove the order:
    // Victory in front, the greeting in the queue.
    robot.until("a dialog is there", [&] { return robot.sees<Victory>() || robot.sees<OffersGreeting>(); });
    EXPECT_TRUE(robot.sees<Victory>());
    EXPECT_TRUE(robot.dialogs().checkInQueue<OffersGreeting>());
    EXPECT_EQ(offers.requests().back().values.at("step_id"), "1");
}

TEST_F(OtherGames, SwipesTurnThePagesOfAnOfferInACircle) {
    Json steps = Json::array();
    for (int page = 1; page <= 3; ++page) {
        steps.push_back(step(page, 0, 5));
        // Each text ends in the number of its page, and the loop below collects these last
        // characters.
        steps.back()["text_json"] = "<EN>Page " + std::to_string(page) + "</EN>";
    }
    const Json answer = {
        {"offers", Json::array({{{"offer_id", 3}, {"steps", steps}}})},
        {"accepted", Json::array({{{"offer_id", 4}, {"steps", Json::array({step(7, 0, 99)})}}})}};
    Customer robot(folder, serving(answer, {.level = 9}));
    robot.open(OffersPromo{});
    const Point middle = StageForTests::middle(robot.part("Stage"));
    std::string pages;
    // From page 1 a swipe to the right goes back round the end to 3, and two to the left go on to
    // 1 and 2, which makes "312".
    for (const float way : {200, -200, -200}) {
        robot.stage.drag(middle, middle + Point{way, 0});
        robot.stage.wait(0.1);
        pages += robot.words("txt").back();
    }
    EXPECT_EQ(pages, "312");

    OffersModel& model = robot.system().getModel<Offers>()->model();
    // The accepted step is open and asks for level 99, which this player is far from. As an
    // INSTALL quest it must be completed all the same.
    model.accepted->front().steps.front().quest = StepsVO::INSTALL;
    checkCompletedOfferSteps(robot.system());
    EXPECT_TRUE(robot.logged.has("callStepCompleted 7"));
    EXPECT_FALSE(canShowRewards(model)) << "it has them all";
    EXPECT_EQ(indexOfferVO(model), 0);
    clearAccList(model);
    // With the accepted offers cleared there is none left to point at, so the index goes from 0 to
    // -1.
    EXPECT_EQ(indexOfferVO(model), -1);
    EXPECT_FALSE(isOfferAvailable({.platformTo = OfferType::SOC})) << "a guest has no network";
}

TEST_F(OtherGames, ALevelThatWasLeftOrLostBringsAnOfferButAVillainDoesNot) {
    const Json offer = {
        {"offer_id", 3}, {"show_exit", 1}, {"show_prefail", -1}, {"steps", Json::array({step(1, 0, 5)})}};
    Customer robot(folder, serving({{"offers", Json::array({offer})}}, {.level = 14}));
    // Plays one round: enters level 12, ends it with the given dialog and button, and looks for
    // the offer a second after the map is back. It closes what is open, so that the next round
    // starts afresh.
    const auto isOfferedAfter = [&](const ShowRequest& end, const char* button) {
        enterLevel(robot, 12);
        robot.dialogs().show(end);
        robot.press(button);
        robot.until("the map is back", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
        robot.stage.wait(1);
        const bool isOffered = robot.dialogs().checkShowing<OffersPromo>();
        robot.closeDialogs();
        return isOffered;
    };
    EXPECT_TRUE(isOfferedAfter(LeaveLevel{}, "BtnCheck"));
    // The villain's round stands between two that do bring the offer, so its absence cannot come
    // from the offer being used up.
    EXPECT_FALSE(isOfferedAfter(Defeat{.level = 12, .isBoss = true}, "BtnClose"));
    EXPECT_TRUE(isOfferedAfter(Defeat{.level = 12}, "BtnClose"));
    EXPECT_TRUE(robot.logged.has("showPayPromoDialog"));
}

TEST_F(OtherGames, AWebPageIsAskedForEveryThirdAdvertAndAPlayerOfFacebookIsKnownByTheSharedId) {
    Customer robot(folder, {.isLoggedIn = true, .level = 12});
    const auto& helper = *robot.system().getController<OffersHelper>();
    EXPECT_NE(helper.getUserId(), robot.me().socialID());
    EXPECT_NE(helper.getUserId(), helper.getUserId(true));

    FakePage page;
    // Of four calls the first and the fourth reach the page, which makes two.
    for (int call = 0; call < 4; ++call)
        robot.system().getController<PopupCrossPromoController>()->showPlaytem();
    EXPECT_EQ(page.callsOf("playtemAds").size(), 2u);
    page.callGame("playtemOpenAdsCallback");
    // The spinner is held under the name "advert" from the opening of the advert until the page
    // reports back; then no holder may be left.
    EXPECT_EQ(robot.system().spinnerManager()->holders(), "advert");
    page.callGame("playtemAdsCallback");
    EXPECT_EQ(robot.system().spinnerManager()->holders(), "");
}

TEST_F(OtherGames, AWebPageHearsOfEveryThirdVictoryOfAPlayerWhoHasNeverPaid) {
    Customer robot(folder, {.level = 27});
    FakePage page;
    std::string asked;
    for (int victory = 0; victory < 3; ++victory) {
        robot.open(Victory{.level = 12, .points = 100, .stars = 1});
        robot.closeDialogs();
        // The count so far is added after each victory, so "001" means that the first two were
        // silent and the third made the only call.
        asked += std::to_string(page.callsOf("playtemAds").size());
    }
    EXPECT_EQ(asked, "001");
}
