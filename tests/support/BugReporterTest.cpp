/*
 * Checks which failures become a bug report, what it holds and when it is held back. Failures come
 * in three ways: through Log::errorReport, as an exception handed to uncaughtErrorHandler(), or as
 * a fatal signal whose note reportLastCrash() picks up in the next run. Each report is a form sent
 * to the test server, where the tests read its fields. Repeats and bursts are judged by time,
 * which the tests move by hand.
 */
#include "support/BugReporter.h"

#include "core/TestCore.h"
#include "core/types/NumberedError.h"
#include "platform/basics/Codec.h"
#include "support/CrashNote.h"
#include "support/MobileLogWriter.h"
#include "tools/FakePage.h"
#include "tools/TestServer.h"

#include <csignal>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>
#include <stdexcept>

#pragma clang optimize off // else some of these calls are none

// Outside of the unnamed namespace, whose functions have no name in the program.
struct BadWolf {
    // The vector is empty, so at() throws for every index. The index still changes the message,
    // which lets a test raise two different messages from one place.
    static void blow(size_t house) { static_cast<void>(std::vector<int>().at(house)); }
    // Each of these functions only calls the one before, so that the stack holds more names than a
    // report gives.
    static void knock(size_t house) { blow(house); }
    static void visit(size_t house) { knock(house); }
    static void stroll(size_t house) { visit(house); }
    static void bite() { throw NumberedError(1009, "ouch"); }
    // An int carries neither message nor number and is no std::exception, the least a handler can
    // be given.
    static void vanish() { throw 7; }
    static void fallDown() { std::raise(SIGSEGV); }
};

#pragma clang optimize on

namespace {

struct BugReporterTest : testing::Test, TestCore {
    BugReporterTest() {
        Log::bugReporter = reporter;
        // The configured address has {snname} where this one has "android": the reporter fills it
        // in before sending.
        server.answer("/android/bugs", {.body = "thanks"});
        AppConfig::initialize({{"bug_report_url", server.address("/{snname}/bugs")}}, Json::object());
    }
    size_t reports() {
        settle();
        return server.requests().size();
    }

    // What arrives when nobody else catches what `function` throws.
    std::map<std::string, std::string> reportOf(const std::function<void()>& function) {
        try {
            function();
        } catch (...) {
            // The handler takes no argument and has to find the exception by itself, which works
            // only while the catch block is still handling it.
            BugReporter::uncaughtErrorHandler();
        }
        return lastReport();
    }
    std::map<std::string, std::string> lastReport() {
        settle();
        // Moves time on, so that reports made one after another in a test do not fall into the
        // same moment.
        clock.advance(6);
        return server.requests().at(server.requests().size() - 1).values;
    }

    std::shared_ptr<BugReporter> reporter = std::make_shared<BugReporter>();
    TestServer server;
    // Log keeps its reporter in a static member that outlives the fixture, so it has to be let go
    // here.
    ~BugReporterTest() override { Log::bugReporter.reset(); }
};

TEST_F(BugReporterTest, AReportSaysWhatHappenedAndWhere) {
    Log::errorReport("a new\nplace", "no such gem");
    auto first = lastReport();
    AppConfig::setDevVersion(true);
    Log::errorReport("fails");
    auto second = lastReport();
    EXPECT_EQ(first["stack_trace"], "no such gem");
    EXPECT_EQ(first["hash"], md5(ByteView(first["stack_trace"])));
    // The first argument names the place; its space and its line break both become underscores.
    EXPECT_EQ(first["error"], "MOB_" + AppConfig::versionString() + "-a_new_place");
    EXPECT_EQ(first["network"], "prod_no");
    EXPECT_TRUE(first["log"].starts_with("userSocialId: null userData: {}\n"));
    EXPECT_FALSE(second.contains("log"));
    EXPECT_EQ(second["network"], "dev_no");
    // Without a second argument the field is still sent, holding the text "null".
    EXPECT_EQ(second["stack_trace"], "null");
    EXPECT_TRUE(second["error"].ends_with("-fails"));
}

TEST(CallStack, IsNamedByThreeOfTheGamesOwnCallsUpToTheFirstCallback) {
    const std::string library = "/lib/libstdc++.so.6(_ZSt20__throw_out_of_rangePKc+0x5f) [0x1]",
                      at = "./game(_ZNKSt6vectorIiSaIiEE2atEm+0x2a) [0x2]",
                      callback = "./game(_ZNKSt8functionIFvvEEclEv+0x10) [0x3]",
                      blow = "./game(_ZN7BadWolf4blowEm+0x1f) [0x4]",
                      knock = "./game(_ZN7BadWolf5knockEm+0x1f) [0x5]", unnamed = "./game(+0x55d0) [0x6]";
    // The library call and the vector's at() are passed over, although the latter lies in the
    // game's own binary. blow, knock and the unnamed call make three, so the last blow is cut.
    EXPECT_EQ(CallStack({library, at, blow, knock, unnamed, blow}).brief(),
              "BadWolf.blow() <- BadWolf.knock() <- <anonymous>()");
    // A std::function call ends the walk, so knock, which lies beyond it, is not named.
    EXPECT_EQ(CallStack({blow, callback, knock}).brief(), "BadWolf.blow()");
}

TEST_F(BugReporterTest, AnErrorIsKnownByWhereItWasThrown) {
    FakePage page;
    EXPECT_THAT(
        reportOf([] { BadWolf::stroll(3); })["stack_trace"],
        testing::AllOf(testing::StartsWith("0 | "), testing::HasSubstr("BadWolf.blow() <- BadWolf.knock()")));

    auto bitten = reportOf(BadWolf::bite);
    EXPECT_THAT(bitten["stack_trace"], testing::StartsWith("1009 | BadWolf.bite()"));
    EXPECT_EQ(bitten["error"], "MOB_1009" + AppConfig::versionString() + "-uncaughtErrorHandler");
    // Index 1, because the exception before this one has already shown its own message on the
    // page.
    EXPECT_EQ(decodeUrl(page.callsOf("showError").at(1)[0].get<std::string>()),
              "[ERROR] uncaughtErrorHandler<br/>ouch");

    EXPECT_FALSE(reportOf(BadWolf::vanish).contains("stack_trace"));
    reportOf([] { BadWolf::stroll(4); }); // another message from the same place
    reportOf(BadWolf::vanish);
    // Three reports for five failures: one each for stroll, bite and vanish. stroll(4) has a new
    // message but the same calls at the top of its stack, and the second vanish is a plain repeat.
    EXPECT_EQ(reports(), 3u);
}

TEST_F(BugReporterTest, AFatalSignalIsReportedWithItsPlayerAndItsLogUntilThatArrives) {
    Log::mobileLogWriter = std::make_shared<MobileLogWriter>(machine.storage);
    const auto crash = [this] {
        CrashNote::leaveOnFatalSignals(machine.storage);
        CrashNote::setPlayer("fb", "Gretel");
        Log::log("test", "the last words");
        BadWolf::fallDown();
    };
    // The crash happens in a child process, so nothing it holds in memory comes back. The steps
    // below have only what it left in the storage.
    EXPECT_EXIT(crash(), testing::KilledBySignal(SIGSEGV), "");

    server.answer("/android/bugs", {.status = 500});
    // The first run sends the report and is refused, the second sends it again and is thanked, the
    // third has nothing left to send: 1, 2 and again 2 requests.
    for (const size_t sent : {1, 2, 2}) {
        Log::mobileLogWriter = std::make_shared<MobileLogWriter>(machine.storage); // the next run
        reporter->reportLastCrash();
        EXPECT_EQ(reports(), sent);
        server.answer("/android/bugs", {.body = "thanks"});
    }
    auto report = lastReport();
    // 11 is the number of SIGSEGV, in the place where an exception has its own number. The unnamed
    // caller is the crash lambda.
    EXPECT_THAT(report["stack_trace"], testing::StartsWith("11 | BadWolf.fallDown() <- <anonymous>()"));
    EXPECT_THAT(report["log"], testing::HasSubstr("the last words"));
    EXPECT_EQ(report["network"] + " " + report["user_id"], "prod_fb Gretel");
    EXPECT_TRUE(reporter->isAttachLog) << "this run's own log is still to come";
}

TEST_F(BugReporterTest, TheSameIsToldOnceAndABurstIsCut) {
    Log::errorReport("place", "first");
    clock.advance(10);
    Log::errorReport("place", "first");
    EXPECT_EQ(reports(), 1u);

    clock.advance(10);
    for (const char* error : {"a", "b", "c", "d"})
        Log::errorReport("place", error);
    // The repeated "first" was dropped even ten seconds later. Of the four errors raised in one
    // moment three pass, which makes 1 + 3 = 4.
    EXPECT_EQ(reports(), 4u);
    // The constant is in milliseconds, the clock takes seconds.
    clock.advance(BugReporter::REPORT_MIN_INTERVAL_MSEC / 1000);
    Log::errorReport("place", "d"); // was not told before
    EXPECT_EQ(reports(), 5u);
}

TEST_F(BugReporterTest, WithoutAServerTheGameGoesOn) {
    AppConfig::set("bug_report_url", "");
    Log::errorReport("place", "first");
    AppConfig::initialize({{"bug_report_url", TestServer::closedAddress()}}, Json::object());
    Log::errorReport("place", "second");
    EXPECT_EQ(reports(), 0u);
    // A report that can't be delivered says nothing about the network, so it must not put the game
    // offline.
    EXPECT_TRUE(InternetChecker::isInternetAvailable());
}

}
