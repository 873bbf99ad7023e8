/*
 * Checks that the live log sends its lines in batches, keeps a refused batch and ends with its
 * owner. A sending falls due when the clock moves by INTERVAL, and settle() lets it finish. The
 * server has no answer for /logger.php until the first batch has failed.
 */
#include "support/DebugMobileUtils.h"

#include "core/TestCore.h"
#include "tools/TestServer.h"

#include <gtest/gtest.h>

// A batch that was refused comes again, before the lines that were written meanwhile.
TEST(LiveLog, SendsEachLineUntilItArrives) {
    TestCore core;
    TestServer server;
    std::string link;
    {
        DebugMobileUtils live(server.address("/"));
        live.startLiveLog();
        link = live.getAutoLoggerUrl();
        Log::log("test", "the first line");
        core.clock.advance(DebugMobileUtils::INTERVAL);
        core.settle();
        server.answer("/logger.php", TestAnswer{});
        Log::log("test", "the second line");
        core.clock.advance(DebugMobileUtils::INTERVAL);
        core.settle();
        core.clock.advance(DebugMobileUtils::INTERVAL);
        core.settle();
    }
    // The live log ended with the block above. Its hold on the log must end too, while the line
    // still reaches the ordinary log.
    Log::log("test", "nobody follows this one");
    EXPECT_TRUE(core.logged.has("nobody follows"));
    core.clock.advance(DebugMobileUtils::INTERVAL);
    core.settle();

    const std::vector<TestRequest> requests = server.requests();
    // The refused batch, and then one with both lines. The third interval had nothing new and sent
    // nothing.
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(link, server.address("/?file=") + requests[1].values.at("ll_name") + ".txt");
    const std::string log = requests[1].values.at("ll_log");
    EXPECT_LT(log.find("the first line"), log.find("the second line"));
    EXPECT_NE(log.find("the second line"), std::string::npos);
}
