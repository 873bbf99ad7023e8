/*
 * Leaves two requests pending while the server breaks off, cancels one, and then counts in the
 * server's own list what arrived after the connection came back.
 */
#include "attic/services/PendingRequests.h"

#include "server/GameServerForTests.h"

struct PendingRequestsTest : ServerTest {
    PendingRequestsTest() {
        configuration = remote.configuration();
        open();
    }

    GameServerForTests remote;
};

TEST_F(PendingRequestsTest, WaitForTheConnectionUnlessCancelled) {
    PendingRequests requests(*manager);
    authorize("fb", "anna");
    remote.breaksOff = 1000;
    ask("level/start", {{"id", 5}});
    // Empties the list, so the level/start asked just above can't be counted as the cancelled one.
    remote.methods.clear();
    requests.addPendingRequest("level/start", {{"id", 5}});
    requests.addPendingRequest("level/gettop", {{"id", 5}});
    requests.cancelPendingRequest("level/start");
    remote.breaksOff = 0;
    wait(10); // until the game notices
    EXPECT_EQ(std::ranges::count(remote.methods, "level/gettop"), 1);
    EXPECT_EQ(std::ranges::count(remote.methods, "level/start"), 0);
}
