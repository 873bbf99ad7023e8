#include "support/BugReporter.h"

#include "core/TestCore.h"
#include "platform/basics/Codec.h"
#include "tools/TestServer.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace {

struct BugReporterTest : testing::Test, TestCore {
    BugReporterTest() {
        Log::bugReporter = std::make_shared<BugReporter>();
        server.answer("/android/bugs", {.body = "thanks"});
        AppConfig::initialize({{"bug_report_url", server.address("/{snname}/bugs")}}, Json::object());
    }
    size_t reports() {
        settle();
        return server.requests().size();
    }

    TestServer server;
    ~BugReporterTest() override { Log::bugReporter.reset(); }
};

TEST_F(BugReporterTest, AReportSaysWhatHappenedAndWhere) {
    Log::errorReport("a new\nplace", std::out_of_range("no such gem"));
    Log::errorReport("elsewhere", "second");
    ASSERT_EQ(reports(), 2u);
    auto first = server.requests()[0].values, second = server.requests()[1].values;
    EXPECT_EQ(first["stack_trace"], "no such gem");
    EXPECT_EQ(first["hash"], md5(ByteView(first["stack_trace"])));
    EXPECT_EQ(first["error"], "MOB_" + AppConfig::versionString() + "-a_new_place");
    EXPECT_EQ(first["network"], "prod_no");
    EXPECT_TRUE(first["log"].starts_with("userSocialId: null userData: {}\n"));
    EXPECT_FALSE(second.contains("log"));
}

TEST_F(BugReporterTest, TheSameIsToldOnceAndABurstIsCut) {
    Log::errorReport("place", "first");
    clock.advance(10);
    Log::errorReport("place", "first");
    EXPECT_EQ(reports(), 1u);

    clock.advance(10);
    for (const char* error : {"a", "b", "c", "d"})
        Log::errorReport("place", error);
    EXPECT_EQ(reports(), 4u);
    clock.advance(BugReporter::REPORT_MIN_INTERVAL);
    Log::errorReport("place", "d"); // was not told before
    EXPECT_EQ(reports(), 5u);
}

TEST_F(BugReporterTest, WithoutAServerTheGameGoesOn) {
    AppConfig::reset();
    Log::errorReport("place", "first");
    AppConfig::initialize({{"bug_report_url", TestServer::closedAddress()}}, Json::object());
    Log::errorReport("place", "second");
    EXPECT_EQ(reports(), 0u);
    EXPECT_TRUE(InternetChecker::isInternetAvailable());
}

}
