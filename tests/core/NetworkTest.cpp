// Requests, and whether the game is online.
#include "core/TestCore.h"
#include "core/config/ConfigEnterPointLoader.h"
#include "core/net/Attempts.h"
#include "core/net/InternetConnectionManager.h"
#include "core/net/NoInternetAlert.h"
#include "tools/TestServer.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using testing::ElementsAre;

namespace {

// A pretended machine with a local server that answers the internet check. Changes of the online
// state and the results of requests go into the same story, so a test can check their order
// against each other.
struct NetworkTest : testing::Test, TestCore {
    NetworkTest() {
        server.answer("/check", {.body = "1"});
        AppConfig::initialize({{"mobile_check_internet_url", server.address("/check")}}, {});
        changes = InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [this] {
            story.push_back(InternetChecker::isInternetAvailable() ? "online" : "offline");
        });
    }

    // Builds a request that adds the body to the story, or "failed". With retry it waits for the
    // network instead of failing at once.
    URLRequester::Request request(const std::string& url, bool retry = false) {
        return {.http = {.url = url},
                .done =
                    [this](const HttpAnswer& answer) {
                        story.push_back(answer.ok() ? std::string(answer.text()) : "failed");
                    },
                .retryOnInternetProblems = retry};
    }

    // Advancing makes timers due, and settling lets the requests they started finish.
    void pass(double seconds) {
        clock.advance(seconds);
        settle();
    }

    TestServer server;
    std::vector<std::string> story;
    // Declared after story, so it ends first and can't write into a destroyed list.
    Listener changes;
};

}

TEST_F(NetworkTest, AFailedRequestPutsTheGameOfflineUntilTheServerAnswersOne) {
    // The body contains a 1 but isn't just 1, as when a login page answers in place of the server.
    server.answer("/check", {.body = "<html>1</html>"});
    URLRequester requester;
    requester.load(request(TestServer::closedAddress()));
    settle();
    // The state changes before the request's own callback runs, so that callback already sees the
    // game offline.
    EXPECT_THAT(story, ElementsAre("offline", "failed"));
    EXPECT_FALSE(InternetChecker::isInternetAvailable()) << "although the device has a network";

    pass(3);
    EXPECT_EQ(story.size(), 2u) << "a login page is not the answer";
    // Space around the 1 doesn't matter.
    server.answer("/check", {.body = "1\n"});
    pass(3);
    EXPECT_THAT(story, ElementsAre("offline", "failed", "online"));
    pass(30);
    // One request for each of the two checks. The failed request went to another address, and the
    // last 30 seconds added none.
    EXPECT_EQ(server.requests().size(), 2u) << "then nobody asks any more";
}

TEST_F(NetworkTest, ARequestWaitsForTheNetworkAndTellsThePlayerOnce) {
    int alerts = 0;
    // Returns the new count as the alert's number, so each alert gets a different one.
    machine.phone.setAlerts([&](const Alert&) { return ++alerts; });
    std::string address = TestServer::closedAddress();
    URLRequester requester, cleared;
    requester.load(request(address, true));
    cleared.load(request(address, true));
    settle();
    pass(2);
    // Two requests are waiting, but the player is told only once.
    EXPECT_EQ(alerts, 1);
    // A cleared requester is not sent again and leaves nothing in the story.
    cleared.clear();

    // Used in place of an answer when the request finally fails. It may be set while the request
    // is already waiting.
    requester.localContent = "kept";
    // Completes the three seconds after which the server is asked again. Its 1 brings the game
    // online, the waiting request is sent, fails and puts the game offline again.
    pass(1);
    settle();
    EXPECT_THAT(story, ElementsAre("offline", "online", "offline", "kept"))
        << "sent again, and it failed again";
}

TEST_F(NetworkTest, NobodyIsToldOnceWhoeverWaitedIsGone) {
    int alerts = 0;
    machine.phone.setAlerts([&](const Alert&) { return ++alerts; });
    // Held in an optional so that it can be destroyed before its delay is over.
    std::optional<NoInternetAlert> alert(std::in_place);
    alert->showSoon();
    alert.reset();
    pass(3);
    EXPECT_EQ(alerts, 0);
}

TEST_F(NetworkTest, ServerErrorsAreNoNetworkErrors) {
    URLRequester requester;
    requester.load(request(server.address("/missing"), true));
    settle();
    // An error answer proves that the server was reached, so there is no retry despite the flag
    // and no "offline" in the story.
    EXPECT_THAT(story, ElementsAre("failed"));
}

TEST_F(NetworkTest, AnAnswerThatIsNoJsonIsPassedOnUnparsed) {
    server.answer("/json", {.body = R"({"id": 7})"});
    server.answer("/page", {.body = "<html>"});
    URLRequesterQueue queue;
    queue.isParseJSON = true;
    // Stands in for the failed /missing and is parsed like a real answer.
    queue.localContent = "[1]";
    const auto tell = [this](const URLRequester::Answer& answer) {
        story.push_back(answer.json ? answer.json->dump() : "text " + std::string(answer.text()));
    };
    for (const char* path : {"/json", "/page", "/missing"})
        queue.load({.http = {.url = server.address(path)}, .done = tell});
    settle();
    EXPECT_THAT(story, ElementsAre(R"({"id":7})", "text <html>", "[1]"));
    // Only /page is logged: /json parses, and /missing got the local content.
    EXPECT_EQ(logged.count("Cannot parse URLRequester result from url:"), 1);
}

TEST_F(NetworkTest, AQueueSendsInOrderAndStorageFilesAnswerAtOnce) {
    // The delay would let b overtake a if the queue sent both at once.
    server.answer("/a", {.body = "a", .delay = 0.05});
    server.answer("/b", {.body = "b"});
    FileUtil::writeNow("data/c.json", "c");
    URLRequesterQueue queue;
    URLRequester single;
    EXPECT_TRUE(single.load(request("data/c.json")));
    // There was no settle() yet: the callback for a storage file runs inside load().
    EXPECT_THAT(story, ElementsAre("c"));

    queue.load(request(server.address("/a")));
    queue.load(request("data/c.json"));
    // An empty address fails in its turn, without holding up the queue or putting the game
    // offline.
    queue.load(request(""));
    queue.load(request(server.address("/b")));
    EXPECT_TRUE(single.load(request(server.address("/a"))));
    // A single requester takes one request at a time and refuses another while busy. The clear()
    // below drops the first, so its "a" never shows up in the story.
    EXPECT_FALSE(single.load(request(server.address("/b"))));
    single.clear();
    settle();
    EXPECT_THAT(story, ElementsAre("c", "a", "c", "failed", "b"));
}

TEST_F(NetworkTest, AQueueThatDropsItsRequestGoesOnWithTheNext) {
    server.answer("/a", {.body = "a"});
    server.answer("/b", {.body = "b"});
    URLRequesterQueue queue;
    queue.load(request(server.address("/a")));
    queue.load(request(server.address("/b")));
    // Drops only the request under way, here /a. The ones behind it stay in the queue.
    queue.clear();
    settle();
    EXPECT_THAT(story, ElementsAre("b"));
}

TEST_F(NetworkTest, ACallbackThatThrowsStopsNobodyBehindIt) {
    server.answer("/any", {.body = "1"});
    URLRequesterQueue queue;
    bool isAnswered = false;
    queue.load({.http = {.url = server.address("/any")},
                .done = [](const auto&) { throw std::runtime_error("a mistake"); }});
    queue.load({.http = {.url = server.address("/any")}, .done = [&](const auto&) { isAnswered = true; }});
    // The exception leaves settle(), but the queue has to be fit to go on, so a second settle()
    // delivers the next answer.
    EXPECT_THROW(settle(), std::runtime_error);
    settle();
    EXPECT_TRUE(isAnswered);
}

TEST_F(NetworkTest, ARequesterMayEndInsideItsOwnCallback) {
    auto requester = std::make_unique<URLRequesterQueue>();
    // The callback destroys the queue that is calling it, so nothing of the queue may be touched
    // afterwards. The second request goes with it and adds nothing to the story.
    requester->load(
        {.http = {.url = server.address("/check")}, .done = [&](const HttpAnswer&) { requester.reset(); }});
    requester->load(request(server.address("/check")));
    settle();
    EXPECT_EQ(requester, nullptr);
    EXPECT_TRUE(story.empty());

    requester = std::make_unique<URLRequesterQueue>();
    requester->load(request(TestServer::closedAddress()));
    // Replaces the fixture's listener, so "offline" isn't written either. The change is reported
    // before the request's callback, and the queue is gone by the time that callback would be due.
    changes =
        InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [&] { requester.reset(); });
    settle();
    EXPECT_TRUE(story.empty()) << "whoever is gone is not called";
}

TEST_F(NetworkTest, HeldOfflineUntilTheGameIsLoaded) {
    InternetChecker::goOfflineUntilGameLoaded();
    EXPECT_FALSE(InternetChecker::isInternetAvailable());
    InternetChecker::goOfflineUntilGameLoaded(false);
    EXPECT_TRUE(InternetChecker::isInternetAvailable());
    machine.network.pretend(NetworkType::NONE);
    machine.network.pretend(NetworkType::MOBILE);
    EXPECT_THAT(story, ElementsAre("offline", "online", "offline", "online"));

    story.clear();
    InternetChecker::goOfflineUntilGameLoaded();
    // The game is already held offline, so losing the network reports nothing. Letting go then
    // finds no network and stays offline, which leaves a single entry.
    machine.network.pretend(NetworkType::NONE);
    InternetChecker::goOfflineUntilGameLoaded(false);
    EXPECT_THAT(story, ElementsAre("offline")) << "the network that was there meanwhile has gone again";
}

TEST_F(NetworkTest, TheFirstAnswerEndsAWaitForTheServer) {
    int online = 0, offline = 0;
    InternetChecker::waitForInternetStatus([&] { ++online; }, [&] { ++offline; });
    settle();
    // The check's 1 has already ended the wait inside settle(), so this error must not call the
    // second callback as well.
    InternetChecker::goOfflineOnNetworkError();
    EXPECT_EQ(online, 1);
    EXPECT_EQ(offline, 0);
}

TEST_F(NetworkTest, TheFirstEnterPointThatNamesAHostWins) {
    // An answer with an empty host doesn't count, so the search goes on. /slow names a host too,
    // but far too late for the 5 seconds that pass here.
    server.answer("/empty", {.body = R"({"server_url": ""})"});
    server.answer("/slow", {.body = R"({"server_url": "late"})", .delay = 30});
    server.answer("/good", {.body = R"({"server_url": "host"})"});
    int called = 0;
    ConfigEnterPointLoader loader({TestServer::closedAddress(), server.address("/empty"),
                                   server.address("/slow"), server.address("/good")});
    loader.load([&] { ++called; });
    // Waits in real time for the server to see two requests. Advancing by 0 runs what is due
    // without using up any of the loader's time.
    while (server.requests().size() < 2) {
        machine.http.wait(0.01);
        clock.advance(0);
    }
    pass(5);
    EXPECT_EQ(loader.configURL(), "host");

    ConfigEnterPointLoader nobody({});
    // With no address to try, the callback still runs and the address stays empty.
    nobody.load([&] { ++called; });
    EXPECT_EQ(called, 2);
    EXPECT_EQ(nobody.configURL(), "");
    EXPECT_THAT(story, ElementsAre("offline"));
}

TEST_F(NetworkTest, AServerThatLetsEveryoneWaitIsAskedMoreAndMoreSeldom) {
    constexpr double SILENCE = 20, HOUR = 3600;
    Attempts attempts(3);
    int asked = 0;
    // Each try hears nothing for 20 seconds and then leaves the time of the next to attempts. The
    // function refers to itself, so it has to outlive the calls the clock still holds.
    std::function<void()> ask = [&] {
        ++asked;
        clock.call(SILENCE, [&] { attempts.again(ask); });
    };
    attempts.make(ask);
    while (clock.now() < HOUR)
        clock.advance(1);
    // Asking again right after each silence would make about 180 tries in the hour. Fewer than 25
    // shows that the pauses grow, and more than 10 that they don't grow without limit.
    EXPECT_GT(asked, 10);
    EXPECT_LT(asked, 25);
}

TEST_F(NetworkTest, WaitsForSlowOperationsThroughTheirInspectors) {
    struct Purchase : OperationInspector {
        // Only counts and never calls back, so each status in this test comes from a dispatch().
        void inspect(std::function<void()>) override { ++inspections; }
        int inspections = 0;
    };
    auto purchase = std::make_shared<Purchase>();
    InternetConnectionManager manager;
    manager.setInspector(WaitAction::HARD_PURCHSE, purchase);
    std::vector<WaitStatus> statuses;
    auto add = [&](WaitStatus status) { statuses.push_back(status); };
    auto waiting = manager.wait(WaitAction::HARD_PURCHSE, add);
    // No inspector is set for this action, so there is nothing to listen to.
    EXPECT_FALSE(manager.wait(WaitAction::REQUEST, add).listening());
    purchase->dispatch(OperationInspector::RESULT, WaitStatus::CANCELED);
    waiting.stop();
    // Comes after stop() and must not reach the list.
    purchase->dispatch(OperationInspector::RESULT, WaitStatus::DONE);
    EXPECT_THAT(statuses, ElementsAre(WaitStatus::CANCELED));
    EXPECT_EQ(purchase->inspections, 1);
}
