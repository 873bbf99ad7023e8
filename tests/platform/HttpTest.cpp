/*
 * Sends real requests to a small server on this machine and checks what comes back, while time
 * limits run on a clock that the tests move by hand. Http::send() returns a handle, and the answer
 * reaches a callback later, as http.wait() takes in traffic and the clock advances. The handle
 * owns the transfer, so a test has to keep or release it if it wants an answer. Simple exchanges
 * go through fetch(), which does all of this in one call; the tests about time, progress and
 * cancelling drive the steps themselves.
 */
#include "platform/machine/Http.h"
#include "tools/TestMachine.h"
#include "tools/TestServer.h"

#include <gtest/gtest.h>

namespace {

struct HttpTest : testing::Test {
    TestServer server;
    TestMachine test;
    Http& http = test.machine.http;

    HttpAnswer fetch(HttpRequest request) {
        std::optional<HttpAnswer> result;
        // The handle has to stay in a variable until the answer is in. Dropping it would cancel
        // the transfer, and the callback would never run.
        HttpTransfer transfer = http.send(std::move(request), [&](HttpAnswer answer) {
            EXPECT_FALSE(result);
            result = std::move(answer);
        });
        // The answer may not come from within send() itself: callers must have the handle in their
        // hands before their callback runs.
        EXPECT_FALSE(result);
        test.settle();
        // value() throws if nothing has come by now, so a lost answer fails the test instead of
        // being read as an empty one.
        return result.value();
    }
};

TEST_F(HttpTest, SendsValuesBodiesAndHeaders) {
    server.answer("/api", {.body = "[1]", .headers = {{"X-Kind", "level"}}});
    // Without post, the form joins the query that the address already has: a from the address and
    // b from the form arrive as one set of values.
    HttpAnswer answer = fetch({.url = server.address("/api?a=1"), .form = {{"b", "two & слова"}}});
    EXPECT_TRUE(answer.ok());
    EXPECT_EQ(answer.status, 200);
    EXPECT_EQ(answer.text(), "[1]");
    EXPECT_EQ(answer.header("x-kind"), "level");
    EXPECT_EQ(answer.header("content-type"), "application/json");

    fetch({.url = server.address("/api"), .post = true, .form = {{"save", "{\"a\": 1}"}}});
    // The zero byte in the body checks that it is sent by its length and not as a text that ends
    // at the first zero.
    fetch({.url = server.address("/api"),
           .post = true,
           .body = {'r', 0, 'w'},
           .headers = {{"Content-Type", "image/jpeg"}, {"X-Bad", "a\r\nX-Sneaked: b"}}});
    fetch({.url = server.address("/api"), .post = true});
    // Requests are kept in the order of the four fetches above, so the index tells which one is
    // meant.
    auto requests = server.requests();
    EXPECT_EQ(requests[0].values, (std::map<std::string, std::string>{{"a", "1"}, {"b", "two & слова"}}));
    EXPECT_EQ(requests[1].values["save"], "{\"a\": 1}");
    EXPECT_EQ(requests[2].body, std::string("r\0w", 3));
    EXPECT_EQ(requests[2].headers["Content-Type"], "image/jpeg");
    // The value of X-Bad holds a line break. Sent as it stands, the rest of it would arrive as a
    // header of its own.
    EXPECT_FALSE(requests[2].headers.contains("X-Sneaked"));
    EXPECT_TRUE(requests[3].post);
}

TEST_F(HttpTest, TellsFailuresApart) {
    server.answer("/moved", {.status = 302, .headers = {{"Location", "/api"}}});
    server.answer("/api", {.body = "here"});
    server.answer("/sly", {.status = 302, .headers = {{"Location", "file:///etc/passwd"}}});
    server.answer("/broken", {.body = "sorry", .status = 500});
    server.answer("/busy", {.body = "later", .status = 429});
    // rude() sends raw text, so a case can contradict its own headers. Announcing 100 bytes and
    // sending 9 is a NETWORK failure that still keeps status 200 and those 9 bytes; announcing 2
    // and sending 6 succeeds with the first two, "lo".
    const std::string OK = "HTTP/1.1 200 OK\r\n";
    // Status 0 is expected where no status was received. A redirect that was followed shows the
    // status of its target, but one that leads to a file address is refused and keeps its own 302.
    struct {
        std::string url;
        HttpFailure failure;
        int status;
        std::string_view body;
    } cases[] = {
        {server.address("/moved"), HttpFailure::NONE, 200, "here"},
        {server.address("/broken"), HttpFailure::STATUS, 500, "sorry"},
        {server.address("/busy"), HttpFailure::STATUS, 429, "later"},
        {server.address("/missing"), HttpFailure::STATUS, 404, ""},
        {"http://no-such-host.invalid/", HttpFailure::NETWORK, 0, ""},
        {"http://", HttpFailure::NETWORK, 0, ""},
        {"file:///etc/passwd", HttpFailure::SECURITY, 0, ""},
        {server.address("/sly"), HttpFailure::SECURITY, 302, ""},
        {server.rude(""), HttpFailure::NETWORK, 0, ""},
        {server.rude("what?"), HttpFailure::NETWORK, 0, ""},
        {server.rude(OK + "Content-Length: 100\r\n\r\nonly this"), HttpFailure::NETWORK, 200, "only this"},
        {server.rude(OK + "Transfer-Encoding: chunked\r\n\r\n5\r\nhel"), HttpFailure::NETWORK, 200, "hel"},
        {server.rude(OK + "Content-Encoding: gzip\r\n\r\nno gzip"), HttpFailure::NETWORK, 200, ""},
        {server.rude(OK + "Content-Length: 2\r\n\r\nlonger"), HttpFailure::NONE, 200, "lo"},
        // This comes last: a server that opens later may get the port that was just closed.
        {TestServer::closedAddress(), HttpFailure::NETWORK, 0, ""},
    };
    for (auto& [url, failure, status, body] : cases) {
        HttpAnswer answer = fetch({.url = url});
        EXPECT_EQ(answer.failure, failure) << url << ": " << answer.problem;
        EXPECT_EQ(answer.status, status) << url;
        EXPECT_EQ(answer.text(), body) << url;
        // A problem is told exactly when the answer isn't ok, so callers may print it without
        // looking at the kind of failure.
        EXPECT_EQ(answer.problem.empty(), answer.ok());
        EXPECT_EQ(answer.isDecision(), status != 429 && status != 500) << url;
    }
}

TEST_F(HttpTest, AServerThatHasMovedGetsWhatWasMeantForIt) {
    server.answer("/new", {.body = "here"});
    // Only 303 turns the POST into a plain GET without values. The other four repeat it at the new
    // address with the same form, so that "save" isn't lost on the way.
    const std::pair<int, bool> CASES[] = {{301, true}, {302, true}, {303, false}, {307, true}, {308, true}};
    for (const auto& [status, isSentOn] : CASES) {
        server.answer("/old", {.status = status, .headers = {{"Location", "/new"}}});
        EXPECT_TRUE(fetch({.url = server.address("/old"), .post = true, .form = {{"save", "7"}}}).ok());
        // A redirect makes two requests, and the last one recorded is the one that arrived at
        // /new.
        const TestRequest request = server.requests().back();
        EXPECT_EQ(request.path, "/new");
        EXPECT_EQ(request.post, isSentOn) << status;
        EXPECT_EQ(request.values, (isSentOn ? std::map<std::string, std::string>{{"save", "7"}}
                                            : std::map<std::string, std::string>{}))
            << status;
    }
}

TEST_F(HttpTest, GivesUpWhenNothingComesForTooLong) {
    // The first server never says a word, the second stops after 3 of 9 promised bytes. Both leave
    // the connection open, so that only the time limit can end the transfer.
    std::string silent = server.rude("", false),
                stuck = server.rude("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nabc", false);
    for (const std::string& url : {silent, stuck}) {
        std::optional<HttpAnswer> result;
        auto transfer =
            http.send({.url = url, .idleTimeout = 15}, [&](HttpAnswer answer) { result = answer; });
        // Lets the bytes that do come arrive while the clock stands still. Taken in later, they
        // would count as news and start the 15 seconds afresh.
        for (int round = 0; round < 5; ++round) {
            http.wait(0.02);
            test.clock.advance(0);
        }
        // 14.9 seconds are still within the limit of 15; 0.2 more make 15.1 and end it.
        test.clock.advance(14.9);
        EXPECT_FALSE(result);
        test.clock.advance(0.2);
        ASSERT_TRUE(result);
        EXPECT_EQ(result->failure, HttpFailure::TIMEOUT);
        EXPECT_FALSE(transfer.running());
    }
}

TEST_F(HttpTest, AnythingThatStillComesKeepsItAlive) {
    server.answer("/slow", {.body = std::string(10'000, 'x'), .length = 0.3});
    int news = 0;
    uint64_t loaded = 0;
    std::optional<HttpAnswer> result;
    auto transfer = http.send(
        {.url = server.address("/slow"), .idleTimeout = 15}, [&](HttpAnswer answer) { result = answer; },
        [&](const HttpProgress& progress) {
            // Progress is told only when there is more than before, so loaded grows with each
            // call.
            EXPECT_GT(progress.loaded, loaded);
            EXPECT_EQ(progress.total, 10'000u);
            loaded = progress.loaded;
            ++news;
        });
    // Each piece is worth ten seconds here: longer than the limit together, but not one by one.
    while (!result) {
        int before = news;
        http.wait(1);
        // A step of no length hands over what wait() has taken in. Only then does news tell
        // whether something came, and time moves on only if it did: two pieces make 20 seconds,
        // more than 15, but no single gap is longer than 10.
        test.clock.advance(0);
        test.clock.advance(news > before ? 10 : 0);
    }
    EXPECT_TRUE(result->ok());
    EXPECT_EQ(result->body.size(), 10'000u);
    EXPECT_GT(news, 1);
}

TEST_F(HttpTest, AnAnswerThatDripsIsGivenUpLikeASilentOne) {
    // The same loop as in the test before, but with 100 bytes instead of 10'000 and the default
    // limits. Pieces do arrive, yet so few bytes don't keep the transfer alive.
    server.answer("/drip", {.body = std::string(100, 'x'), .length = 0.3});
    std::optional<HttpAnswer> result;
    int news = 0;
    auto transfer = http.send(
        {.url = server.address("/drip")}, [&](HttpAnswer answer) { result = answer; },
        [&](const HttpProgress&) { ++news; });
    while (!result) {
        const int before = news;
        http.wait(1);
        test.clock.advance(0);
        test.clock.advance(news > before ? 10 : 0);
    }
    EXPECT_EQ(result->failure, HttpFailure::TIMEOUT);
}

TEST_F(HttpTest, AnAnswerMayBeTooLongInTimeAndInBytes) {
    server.answer("/slow", {.body = std::string(1000, 'x'), .length = 1});
    std::optional<HttpAnswer> result;
    // With an idleTimeout of 0 silence doesn't end the transfer, which leaves the limit for the
    // whole of it. After two rounds 20 of 25 seconds are gone and nothing may have come; the third
    // makes 30.
    auto transfer = http.send({.url = server.address("/slow"), .idleTimeout = 0, .timeout = 25},
                              [&](HttpAnswer answer) { result = answer; });
    for (int piece = 0; piece < 3; ++piece) {
        EXPECT_FALSE(result);
        http.wait(1);
        test.clock.advance(10);
    }
    ASSERT_TRUE(result);
    EXPECT_EQ(result->failure, HttpFailure::TIMEOUT);
    server.answer("/large", {.body = std::string(1000, 'x')});
    // The limit itself is still allowed: 1000 bytes fail at 999 and pass at 1000.
    EXPECT_FALSE(fetch({.url = server.address("/large"), .largest = 999}).ok());
    EXPECT_TRUE(fetch({.url = server.address("/large"), .largest = 1000}).ok());
}

TEST_F(HttpTest, NoProxyStandsBeforeThisMachine) {
    server.answer("/here", {.body = "1"});
    // Nobody listens at this address, so whatever is sent through the proxy fails. The request to
    // this machine succeeds only if it goes around it.
    setenv("http_proxy", TestServer::closedAddress().c_str(), 1);
    EXPECT_TRUE(fetch({.url = server.address("/here")}).ok());
    EXPECT_FALSE(fetch({.url = "http://theatre.example/"}).ok());
    // The environment belongs to the whole process; left set, it would reach the tests that run
    // later.
    unsetenv("http_proxy");
}

TEST_F(HttpTest, ManyTransfersRunAtOnce) {
    server.answer("/all", {.body = "x", .guests = 6});
    int answers = 0;
    std::vector<HttpTransfer> transfers;
    // The vector keeps the handles alive. One dropped at the end of its round would cancel its
    // transfer.
    for (int count = 0; count < 6; ++count)
        transfers.push_back(
            http.send({.url = server.address("/all")}, [&](HttpAnswer answer) { answers += answer.ok(); }));
    test.settle();
    EXPECT_EQ(answers, 6);
}

TEST_F(HttpTest, NothingIsCalledAfterACancel) {
    server.answer("/api", {.body = std::string(300'000, 'x')});
    int answers = 0;
    auto count = [&](HttpAnswer) { ++answers; };
    HttpRequest request{.url = server.address("/api")};

    // Six transfers start and two may answer. Cancelling a handle, letting it die or assigning
    // another to it ends its transfer, while release() lets the transfer go on without a handle.
    HttpTransfer gone = http.send(request, count);
    { HttpTransfer dies = http.send(request, count); }
    HttpTransfer replaced = http.send(request, count);
    replaced = http.send(request, count); // 1
    http.send(request, count).release();  // 2
    gone.cancel();
    // Declared before it is assigned, because the progress callback refers to it and cancels the
    // transfer from within.
    HttpTransfer stops;
    stops = http.send(request, count, [&](const HttpProgress&) { stops.cancel(); });
    test.settle();
    EXPECT_EQ(answers, 2);
}

TEST_F(HttpTest, CallbacksMaySendCancelAndEndEverything) {
    server.answer("/api", {.body = "x"});
    Clock clock;
    // Held by a pointer so that a callback can destroy it in the middle of its own work. The clock
    // is declared first and outlives it.
    auto own = std::make_unique<Http>(clock);
    int answers = 0;
    HttpTransfer first, second, third;
    first = own->send({.url = server.address("/api")}, [&](HttpAnswer) {
        ++answers;
        // Replaces the handle of the very transfer whose callback is running.
        first = own->send({.url = server.address("/api")}, [&](HttpAnswer) {
            ++answers;
            third = own->send({.url = server.address("/api")}, [&](HttpAnswer) { ++answers; });
            own.reset();
        });
    });
    while (own) {
        own->wait(0.05);
        clock.advance(0);
    }
    // The clock goes on after its Http is gone and must find nothing left to call. The third
    // transfer was sent just before the end, so it neither answers nor runs, and the count stays
    // at 2.
    clock.advance(1);
    EXPECT_EQ(answers, 2);
    EXPECT_FALSE(third.running());
}

TEST(Url, EncodesAndDecodes) {
    // A space becomes %20 and not a plus, ü becomes its two UTF-8 bytes, and an empty value keeps
    // its equals sign. Decoding takes both forms of the space and leaves the unfinished "%4" as it
    // is.
    EXPECT_EQ(encodeForm({{"a b", "ü&="}, {"c", ""}}), "a%20b=%C3%BC%26%3D&c=");
    EXPECT_EQ(decodeUrl("a%20b+c%C3%BC%4"), "a b cü%4");
}

}
