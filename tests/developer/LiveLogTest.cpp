/*
 * Follows a live log over three intervals against a test server. The server has no answer ready
 * for the first batch, so the second request must carry both lines. Requests are counted after the
 * log is gone.
 */
#include "developer/LiveLog.h"

#include "core/TestCore.h"
#include "tools/TestServer.h"

#include <gtest/gtest.h>

// A batch that was refused comes again, before the lines that were written meanwhile.
TEST(LiveLog, SendsEachLineUntilItArrives) {
    TestCore core;
    TestServer server;
    std::string name;
    {
        LiveLog live(server.address("/"));
        name = live.name();
        Log::log("test", "the first line");
        core.clock.advance(LiveLog::INTERVAL);
        core.settle();
        server.answer("/logger.php", TestAnswer{});
        Log::log("test", "the second line");
        core.clock.advance(LiveLog::INTERVAL);
        core.settle();
        // Nothing is left to send in this third interval, so the count stays at two.
        core.clock.advance(LiveLog::INTERVAL);
        core.settle();
    }
    // The live log is destroyed by now: this line still reaches the ordinary log, but must cause
    // no third request.
    Log::log("test", "nobody follows this one");
    EXPECT_TRUE(core.logged.has("nobody follows"));
    core.clock.advance(LiveLog::INTERVAL);
    core.settle();

    const std::vector<TestRequest> requests = server.requests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[1].values.at("ll_name"), name);
    const std::string log = requests[1].values.at("ll_log");
    EXPECT_LT(log.find("the first line"), log.find("the second line"));
    EXPECT_NE(log.find("the second line"), std::string::npos);
}
