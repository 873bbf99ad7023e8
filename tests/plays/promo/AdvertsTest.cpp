// The dialogs that advertise other games, in the real program and against backstage.
#include "plays/shop/Customer.h"

#include "features/promo/InGameBanner.h"
#include "features/promo/PromoDialogs.h"
#include "features/promo/offers/Offers.h"
#include "features/promo/offers/OffersHelper.h"
#include "features/promo/offers/OffersReward.h"
#include "features/promo/sister/XPromoDialogController.h"
#include "services/MobileDeviceModel.h"
#include "statistics/Statistics.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

// Keeps the pages that the game opens and what it tells the statistics of its dialogs.
struct Visitor : Customer {
    // Keeps only the records that have a UIType, each as type, space and location, such as "show
    // Offer_offers_window_popup". Everything else sent to the statistics is dropped, so a test can
    // compare the whole list.
    struct Interactions : StatisticsService {
        void track(const std::string&, const Json& fields) override {
            if (fields.contains("UIType"))
                lines.push_back(fields.value("UIType", "") + " " + fields.value("UILocation", ""));
        }
        std::vector<std::string> lines;
    };

    Visitor(const TemporaryFolder& folder, RobotSetup setup) : Customer(folder, std::move(setup)) {
        Statistics::addService(interactions);
        // Takes the place of the phone's browser: the address is noted and true reported, as if
        // the page had opened. The function holds this, so the Visitor must stay where it is while
        // the phone may call it.
        machine.phone.setBrowser([this](const std::string& address) {
            opened.push_back(address);
            return true;
        });
    }

    XPromoDialogController& sister() { return *system().getController<XPromoDialogController>(); }

    std::shared_ptr<Interactions> interactions = std::make_shared<Interactions>();
    std::vector<std::string> opened;
};

struct PagedAdvert {};

// Has four dots for two pages, and no place for a picture.
struct PagedAdvertDialog : DialogFor<PagedAdvert, BasePopupCrossPromo> {
    // The view is rebuilt before the base class assigns it: the picture is taken out and the dots
    // are put in, so the base meets a view without ContainerImage. The paging is set up after
    // that.
    void assignView() override {
        part("ContainerImage").removeFromParent();
        const auto add = [](Container& parent, const std::string& name, auto child) {
            child->setName(name);
            parent.add(child);
            return child;
        };
        const auto dots = add(dynamic_cast<Container&>(*viewObject()), "Dots", std::make_shared<Container>());
        for (int number = 1; number <= 4; ++number) {
            const auto dot = add(*dots, "IconPage" + std::to_string(number), std::make_shared<Container>());
            // The four dots stand at 0, 10, 20 and 30. The test of the middle relies on these
            // places.
            dot->setX(static_cast<float>(10 * (number - 1)));
            // Every dot gets both of its states as children; which one is visible tells whether
            // the dot is selected.
            for (const char* state : {"IconPageBeigeActive", "IconPageBeigeInactive"})
                add(*dot, state, std::make_shared<Quad>(10, 10));
        }
        BasePopupCrossPromo::assignView();
        // The count is set before the dots are initialised, so that two of the four are used and
        // the others hidden.
        pagingDotsCount = 2;
        initPagingDots("Dots");
        // 7 is far beyond two pages on purpose. The second dot is expected to light up.
        pagingDotsSelect(7);
    }
};

}

TEST(Adverts, AGuestAcceptsAnOfferUnderThePhonesOwnId) {
    TemporaryFolder folder;
    Visitor robot(folder, {.level = 9, .programme = {.otherGames = true}});
    robot.open(OffersPromo{});
    EXPECT_EQ(robot.words("BoosterReward2.txt"), "30");
    robot.press("ButtonGoNext");
    robot.waitUntilFree();
    EXPECT_EQ(robot.opened.size(), 1u);
    const auto accepts = robot.calls("/games/accept/" + AppConfig::offerAppID());
    ASSERT_EQ(accepts.size(), 1u);
    // A guest has no account to name, so the server must be told the phone's own id. The log,
    // checked next, shows asterisks in its place.
    EXPECT_EQ(accepts[0]["user_id"], MobileDeviceModel::tovuUniqueID());
    EXPECT_TRUE(robot.logged.has("user_id = ***, offer_id = 1);"));
    EXPECT_TRUE(robot.logged.has("(CrossPromo_Offers info (redirect player)"));

    robot.open(BannerPromo{});
    robot.press("BtnClose");
    // The list is exact and in order. Following the offer leaves a show and a go_to_url but no
    // close, while the banner that is dismissed leaves a show and a close.
    EXPECT_THAT(robot.interactions->lines,
                ElementsAre("show Offer_offers_window_popup", "go_to_url Offer_offers_window_popup",
                            "show ingamebanner_window_popup", "close ingamebanner_window_popup"));
    EXPECT_EQ(robot.errors(), "");
}

TEST(Adverts, GreetingsComeOneAfterTheOtherAndOutliveATurnedPhone) {
    TemporaryFolder folder;
    Visitor robot(folder, {.level = 9});
    // Of the two, the one given last is shown first. Its language tag is in small letters and must
    // be understood like the capital one; only the other greeting has an address.
    robot.system().getController<OffersHelper>()->giveGreeting(
        {{.complete_text_json = "<EN>First</EN>", .url = "https://first.example/"},
         {.complete_text_json = "<en>Second</en><DE>Zweitens</DE>"}});
    robot.await<OffersGreeting>();
    // The turn comes while a greeting is open. The same one must be there afterwards, with its
    // text, and the other must still be waiting behind it.
    robot.turn(768, 1024);
    robot.await<OffersGreeting>();
    EXPECT_EQ(robot.words("txt"), "Second");
    robot.press("BtnClose");
    robot.stage.wait(1.5);
    EXPECT_EQ(robot.words("txt"), "First");
    robot.press("ButtonGoNext");
    robot.waitUntilFree();
    EXPECT_THAT(robot.opened, ElementsAre("https://first.example/"));
}

TEST(Adverts, TheSisterGameFollowsTheLastLevelAndWaitsForAConnection) {
    TemporaryFolder folder;
    Visitor robot(folder, {.level = 45});
    robot.system().getController<GameController>()->startGame(45);
    robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
    robot.closeDialogs();
    robot.system().getController<GameController>()->gameWin(1000, 1);
    // Winning brings other dialogs first. Each is hidden once the game rests, until LocationPromo
    // is the one that is seen.
    robot.until("the sister game is shown", [&] {
        if (robot.isResting() && robot.dialogs().currentDialog() && !robot.sees<LocationPromo>())
            robot.dialogs().currentDialog()->hide();
        return robot.sees<LocationPromo>();
    });
    // The connection goes before the press, so no page may be opened, and the promotion must stay
    // up for another try.
    robot.setNetwork(false);
    robot.press("BtnZaffrin");
    robot.stage.wait(2);
    EXPECT_TRUE(robot.opened.empty());
    EXPECT_TRUE(robot.dialogs().checkShowing<LocationPromo>());

    robot.setNetwork(true);
    // The message about the connection is taken away first, as the tap is meant for the promotion
    // beneath it.
    robot.dialogs().hide<ConnectionError>(true);
    robot.stage.wait(2);
    robot.tap("Stage");
    EXPECT_EQ(robot.opened.size(), 1u) << "the picture leads there too";
}

TEST(Adverts, AnEventShowsTheSisterGameToWhoeverHasDoneTheMap) {
    TemporaryFolder folder;
    Visitor robot(folder, {.isLoggedIn = true, .level = 46, .programme = {.event = true}});
    // Without this the promotion might count as seen already and would not be due.
    robot.sister().model().isLocationPromoSeen = false;
    robot.screens().show(EventLocation{});
    robot.until("it is on its way", [&] { return robot.dialogs().checkShowing<LocationPromo>(); }, 10);
}

TEST(Adverts, TheServerTurnsThePromotionForPhonesOnUntilItWasSeen) {
    TemporaryFolder folder;
    Visitor robot(folder, {.isLoggedIn = true, .level = 9});
    XPromoDialogController& sister = robot.sister();
    EXPECT_FALSE(sister.isMobilePromoAvailable());
    robot.hear(Json::parse(R"({"cross_promo": {"new_level": {"0": {"img_mob": "a.png"}, "enabled": 1}}})"));
    EXPECT_EQ(sister.model().mobileImageUrl, "a.png");
    // An empty list follows the message with the picture. It must be logged but must not take away
    // the promotion that the first message turned on.
    robot.hear(Json::parse(R"({"cross_promo": {"new_level": []}})"));
    EXPECT_TRUE(robot.logged.has("service_changeHandler data.new_level []"));
    EXPECT_TRUE(sister.isMobilePromoAvailable());

    // Marking the promotion as seen works at once on the phone; the server's record is looked at
    // half a second later, when the message has had time to arrive.
    sister.setCrossPromo();
    EXPECT_FALSE(sister.isMobilePromoAvailable());
    robot.stage.wait(0.5);
    EXPECT_EQ(robot.onServer()["has_seen_promotion"], true);
}

TEST(Adverts, TheStripComesOnlyWhereItIsConfiguredAndLeavesWithTheMap) {
    TemporaryFolder folder;
    Visitor robot(folder, {.level = 9});
    // Asks for the strip with the delay of the lobby, gives it two seconds and says whether it is
    // showing. It is called once before the setting exists and three times after it.
    const auto comes = [&] {
        robot.sister().showStripAfter(XPromoDialogController::LOBBY_STRIP_DELAY);
        robot.stage.wait(2);
        return robot.dialogs().checkShowing<SisterGameStrip>();
    };
    EXPECT_FALSE(comes());
    AppConfig::set("useFakeADVBanner", {{"used", 1}});
    ASSERT_TRUE(comes());
    robot.press("BtnExitFake");
    robot.stage.wait(2);
    EXPECT_FALSE(robot.dialogs().checkShowing<SisterGameStrip>());
    ASSERT_TRUE(comes());
    robot.press("ImageFakeBanner");
    robot.waitUntilFree();
    // The expected address is read from the same configuration, so the test holds whatever address
    // is configured.
    EXPECT_THAT(robot.opened, ElementsAre(AppConfig::text({"fakeADVGameLink", "zf"})));

    // The strip is brought up a third time and left open, so that only the change of screen can
    // remove it.
    ASSERT_TRUE(comes());
    robot.screens().show(Home{});
    robot.until("the home is there", [&] { return robot.screens().shows<Home>() && robot.isResting(); });
    EXPECT_FALSE(robot.dialogs().checkShowing<SisterGameStrip>());
}

TEST(Adverts, TheDotsInUseStandInTheMiddle) {
    TemporaryFolder folder;
    Visitor robot(folder, {.level = 9});
    robot.dialogs().bind<PagedAdvertDialog>();
    robot.open(PagedAdvert{});
    // Four dots from 0 to 30 have their middle at 15. The two in use must move to 10 and 20 to
    // keep that middle, so the first is expected at 10.
    EXPECT_EQ(robot.part("Dots.IconPage1").x(), 10);
    EXPECT_FALSE(robot.part("Dots.IconPage1.IconPageBeigeActive").visible());
    EXPECT_TRUE(robot.part("Dots.IconPage2.IconPageBeigeActive").visible());
    EXPECT_FALSE(robot.part("Dots.IconPage3").visible());
    robot.press("ButtonGoNext");
    robot.waitUntilFree();
}

TEST(Adverts, StandWholeInAnyWindow) {
    for (const auto& [width, height, language] : {std::tuple(1280, 720, "en"), {720, 1280, "ru"}}) {
        TemporaryFolder folder;
        Visitor robot(folder, {.level = 9,
                               .programme = {.otherGames = true},
                               .width = width,
                               .height = height,
                               .launchParameters = {{"language", language}}});
        // The step is a copy, so the new prize of five boosters does not change the offer in the
        // model.
        StepsVO step = robot.system().getModel<Offers>()->getOfferSteps().at(0);
        step.prize = {{"booster_2", 5}};
        for (const ShowRequest& request :
             std::initializer_list<ShowRequest>{BannerPromo{}, OffersPromo{}, OffersGreeting{{step}},
                                                OffersPresent{{step}}, LocationPromo{}, SisterGameStrip{}}) {
            const std::string name = std::string(request.type().name()) + "_" + language;
            // The dialog that show returns is examined itself, whichever one is in front. It is
            // checked for null before its view is read, and not used after it has been hidden.
            const Dialog* dialog = robot.dialogs().show(request);
            robot.stage.wait(1.5);
            robot.look("adverts_" + name);
            ASSERT_TRUE(dialog) << name;
            EXPECT_EQ(flawsOf(*dialog->viewObject()), "") << name;
            robot.dialogs().hide(request.type(), true);
        }
        EXPECT_EQ(robot.errors(), "");
    }
}
