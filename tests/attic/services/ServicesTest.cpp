// Services that the game doesn't use so far, against backstage.
#include "attic/services/AnalyticsServices.h"
#include "attic/services/JammedController.h"
#include "attic/services/LastOrderPoll.h"
#include "attic/services/RequestController.h"
#include "plays/friends/FriendlyRobot.h"
#include "plays/shop/Customer.h"
#include "services/MobileController.h"
#include "tools/TestServer.h"

struct WebStatistics : testing::Test, TestCore {};

TEST_F(WebStatistics, GoToTheServicesThatAreSwitchedOn) {
    TestServer web;
    // The answers have to be in place before the first event is sent.
    for (const char* path : {"/delta/K/", "/amplitude", "/nanigans"})
        web.answer(path, {.body = "1"});
    // The services differ in how they send: deltadna collects 2 events or waits 60 seconds, the
    // others send each event by itself. Its key becomes part of the path, /delta/K/, whereas the
    // key for amplitude is already in the address as a parameter.
    AppConfig::initialize({{"stats",
                            {{"deltadna",
                              {{"enabled", 1},
                               {"bulk_length", 2},
                               {"bulk_interval", 60},
                               {"android", {{"url", web.address("/delta")}, {"key", "K"}}}}},
                             {"amplitude", {{"enabled", 1}, {"url", web.address("/amplitude?api_key=A")}}},
                             {"nanigans", {{"enabled", 1}, {"url", web.address("/nanigans")}}}}}},
                          Json::object());
    // There is no settings entry for "nobody", and asking for it mustn't keep the other three from
    // working.
    for (const char* kind : {"deltaDNA", "amplitude", "nanigans", "nobody"})
        addStatistic(kind, "anna");
    for (const char* key : {"boss_defeat", "daily_bonus"})
        Statistics::trackPostSent({{"postingKey", key}});
    settle();

    std::map<std::string, std::vector<TestRequest>> got;
    for (const TestRequest& request : web.requests())
        got[request.path].push_back(request);
    ASSERT_EQ(got["/delta/K/"].size(), 1u) << "both events travel together";
    // Index 1 is the second event, so the order within the bundle is kept; the key daily_bonus
    // arrives in capitals.
    EXPECT_EQ(Json::parse(got["/delta/K/"][0].body)["eventList"][1]["eventParams"]["eventObject"],
              "DAILY_BONUS");
    ASSERT_EQ(got["/amplitude"].size(), 2u);
    EXPECT_EQ(got["/amplitude"][0].values["api_key"], "A");
    ASSERT_EQ(got["/nanigans"].size(), 2u);
    EXPECT_EQ(got["/nanigans"][0].values["user_id"], "anna");

    // A bundle is full at two, so this event alone has to wait for the interval.
    Statistics::trackPostSent({{"postingKey", "boss_defeat"}});
    settle();
    // Taken after settle(), when the two services that don't collect have sent theirs. The one
    // request added later is therefore the bundle.
    const size_t before = web.requests().size();
    clock.advance(61);
    settle();
    ASSERT_EQ(web.requests().size(), before + 1) << "a single event waits no longer than the interval";
    EXPECT_EQ(Json::parse(web.requests().back().body)["eventList"].size(), 1u);
}

TEST(SleepingServices, ThePollForAPaymentGivesUpAfterElevenQuestions) {
    TemporaryFolder folder;
    Customer robot(folder, {.isLoggedIn = true, .level = 12});
    LastOrderPoll poll(robot.system());
    // Heard before the poll begins, because each question is to carry this time along.
    robot.hear({{"payment_time", 77}});
    // Tells three states apart: still empty while the poll runs, then true or false. The robot
    // waits for the first to end, whatever the answer is.
    std::optional<bool> hasArrived;
    poll.checkComleteLastOrder([&](bool answer) { hasArrived = answer; });
    robot.until("the poll has ended", [&] { return hasArrived.has_value(); });
    EXPECT_EQ(hasArrived, false);
    const std::vector<Json> questions = robot.calls("social-payment/checkexist");
    ASSERT_EQ(questions.size(), 11u);
    EXPECT_EQ(ObjectUtil::integer(questions.back(), "payment_time"), 77);
    // The questions are counted from 0, so the eleventh and last carries 10.
    EXPECT_EQ(ObjectUtil::integer(questions.back(), "counter"), 10);
}

TEST(SleepingServices, SendHelpToFriendsWhoAreStuck) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    PlayerController& players = *robot.system().getController<PlayerController>();
    // Gives the last letter sent as text, or an empty text if there was none. The half second lets
    // the request reach the server first. A field that the letter lacks leaves no trace: "from" is
    // asked for here but doesn't appear in the text expected below.
    auto letter = [&] {
        robot.stage.wait(0.5);
        return robot.last("mail/send", {"user_to", "type", "attach_id", "from"});
    };
    JammedController jammed(robot.system());
    ASSERT_EQ(jammed.jammedFriends(), std::vector{players.getUserByID("gerda")});
    jammed.sendHelp("merlin");
    // This check has to come before the letter to gerda, since later the last letter would no
    // longer be an empty text.
    EXPECT_EQ(letter(), "") << "he isn't stuck";
    jammed.sendHelp("gerda");
    EXPECT_EQ(letter(), "user_to=gerda type=46 attach_id=0");
    // Sending help clears the mark on the friend at once, without waiting for news from the
    // server.
    EXPECT_FALSE(players.getUserByID("gerda")->isJammed);
    for (const auto& news :
         {PlayerController::AUTH_COMPLETE, PlayerController::FRIENDS_DATA_UPDATED_FROM_GAME_SERVER}) {
        // Lowered by hand before each kind of news, so a raised mark can come from nothing but the
        // list being made anew.
        players.getUserByID("gerda")->isJammed = false;
        players.dispatch(news);
        EXPECT_TRUE(players.getUserByID("gerda")->isJammed) << "the list is made anew";
    }
}

TEST(SleepingServices, AskFriendsThroughTheirNetworkAlone) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    RequestController plain(robot.system().getController<MobileController>()->mobile().social());
    // The robot may have caused events before this point; their number is dropped from the front
    // of the list below.
    const size_t before = robot.calls("facebook/event").size();
    // A gift for two friends makes two events, one for each, whereas an invitation or a call for
    // help makes one event that holds a list.
    plain.sendGift({"gretel", "hansel"}, "Here!", {RequestController::GIFT_TYPE_LIFE, "life", 1}, nullptr);
    plain.invite({"kai"}, "Come!", nullptr);
    plain.askHelp({"merlin"}, "Help!", RequestController::HELP_TYPE_MOVES, nullptr);
    robot.stage.wait(0.5);
    std::string told;
    for (const Json& event : robot.calls("facebook/event") | std::views::drop(before)) {
        const Json& what = event["parameters"];
        // The gift travels as JSON within a text, so it has to be parsed a second time. Other
        // events have none, and parsing their empty text would throw.
        const std::string gift = ObjectUtil::text(what, "gift");
        // An event names its friends in one of two fields, and the missing one reads as empty, so
        // joining both gives whichever is there.
        told += ObjectUtil::text(event, "name") + " " + ObjectUtil::text(what, "recipientID") +
                ObjectUtil::text(what, "recipients") + " " + ObjectUtil::text(what, "eventObject") +
                (gift.empty() ? "" : Json::parse(gift)["giftName"].get<std::string>()) + "\n";
    }
    // The invitation has no event object, so its line ends in a space. An editor that trims line
    // ends would break this comparison.
    EXPECT_EQ(told, R"(EVENT_GIFT_SENT gretel Gift life
EVENT_GIFT_SENT hansel Gift life
EVENT_INVITE_SENT [{"recipientID":"kai"}] 
messageSent [{"recipientID":"merlin"}] EXTRA_MOVE
)");
}
