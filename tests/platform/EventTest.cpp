/*
 * Sends events through a dispatcher and notes what the listeners heard, in a string or a sum. The
 * handles returned by on are kept in variables, because a listener's life is tied to its handle.
 * Most of the tests change the dispatcher or its listeners from inside a running listener.
 */
#include "platform/basics/Event.h"

#include <gtest/gtest.h>
#include <string>

namespace {

constexpr Event<int> COUNTED{"counted"};
constexpr Event<> RANG{"rang"};

TEST(Events, ListenersRunByPriorityThenInTheOrderTheyWereAdded) {
    EventDispatcher bell;
    std::string heard;
    auto a = bell.on(RANG, [&] { heard += "a"; });
    auto b = bell.on(RANG, [&] { heard += "b"; });
    auto first = bell.on(
        RANG, [&] { heard += "!"; }, 5);
    // The listener with priority 5 was added last but comes first; the two without a given
    // priority keep their order.
    bell.dispatch(RANG);
    EXPECT_EQ(heard, "!ab");
}

TEST(Events, AssigningAHandleAgainReplacesTheListener) {
    EventDispatcher bell;
    int sum = 0;
    Listener listener = bell.on(COUNTED, [&](int count) { sum += count; });
    listener = bell.on(COUNTED, [&](int count) { sum += 10 * count; });
    bell.dispatch(COUNTED, 2);
    // The new listener alone gives 10 * 2 = 20. Had the old one stayed, the sum would be 22.
    EXPECT_EQ(sum, 20);
    listener.stop();
    EXPECT_EQ(bell.listenerCount(), 0);
}

TEST(Events, AListenerMayRemoveOthersAddNewOnesAndStopTheEvent) {
    EventDispatcher bell;
    std::string heard;
    Listener second, late;
    auto first = bell.on(RANG, [&] {
        heard += "1";
        second.stop();
        late = bell.on(RANG, [&] { heard += "L"; });
    });
    second = bell.on(RANG, [&] { heard += "2"; });
    auto third = bell.on(RANG, [&] {
        heard += "3";
        bell.stopEvent();
    });
    auto fourth = bell.on(RANG, [&] { heard += "4"; });
    // The second listener is stopped before its turn, the late one has to wait for another
    // dispatch, and the third ends the event before the fourth.
    bell.dispatch(RANG);
    EXPECT_EQ(heard, "13");
}

TEST(Events, TheSenderMayBeDestroyedByAListener) {
    auto bell = std::make_unique<EventDispatcher>();
    int heard = 0;
    auto first = bell->on(RANG, [&] {
        ++heard;
        bell.reset();
    });
    auto second = bell->on(RANG, [&] { ++heard; });
    bell->dispatch(RANG);
    // The dispatch under way still reaches the second listener, although the first has already
    // destroyed the bell.
    EXPECT_EQ(heard, 2);
}

TEST(Events, AListenerMayEndItselfWhileItRuns) {
    EventDispatcher bell;
    auto word = std::make_shared<std::string>("long enough to live on the heap, out of the function itself");
    std::string heard;
    Listener listener;
    listener = bell.on(RANG, [&, word] {
        listener.stop();
        // Reads a captured value after the listener has ended itself, so the function and its
        // captures must live until the call returns.
        heard = *word;
    });
    bell.dispatch(RANG);
    EXPECT_EQ(heard, *word);
}

TEST(Alive, GuardedWorkStaysSilentOnceItsOwnerIsGone) {
    int calls = 0;
    std::function<void(int)> work;
    {
        Alive alive;
        work = alive.guard([&](int count) { calls += count; });
        work(1);
    }
    // The guard's owner ended with the block above, so this call must do nothing and not touch
    // what the work refers to.
    work(1);
    EXPECT_EQ(calls, 1);
}

}
