/*
 * Steps a clock by hand and checks the order and number of what it runs: single calls, repeated
 * calls and Animated objects that are advanced at each step. Much of it concerns changes made from
 * inside a running step, such as adding, removing, cancelling, throwing or destroying the clock
 * itself.
 */
#include "platform/motion/Clock.h"

#include <gtest/gtest.h>
#include <stdexcept>
#include <string>

namespace {

struct Counter : Animated {
    int steps = 0;
    int last = 1000;
    std::function<void()> during;
    // Returning true keeps it on the clock. The hook runs first, so it can change the clock in the
    // middle of a step.
    bool advance(double) override {
        ++steps;
        if (during)
            during();
        return steps < last;
    }
};

TEST(Clock, CallsRunInTheOrderOfTheirTimeWhateverTheStep) {
    Clock clock;
    std::string heard;
    clock.call(0.3, [&] { heard += "c"; });
    clock.call(0.1, [&] {
        heard += "a";
        // Counts from the time of the call that makes it, 0.1, and not from the end of the step.
        // It is due at 0.2 and comes before "c".
        clock.call(0.1, [&] { heard += "b"; });
    });
    clock.advance(1);
    EXPECT_EQ(heard, "abc");
}

// If the new call ran in the same step, advance() would never return.
TEST(Clock, ACallWithoutDelayWaitsForTheNextStep) {
    Clock clock;
    int calls = 0;
    std::function<void()> again = [&] {
        ++calls;
        clock.call(0, again);
    };
    clock.call(0, again);
    clock.advance(1);
    EXPECT_EQ(calls, 1);
    clock.advance(1);
    EXPECT_EQ(calls, 2);
}

TEST(Clock, ARepeatedCallCanCancelItself) {
    Clock clock;
    int calls = 0;
    CallId repeated = 0;
    repeated = clock.repeat(0.25, [&] {
        // The id is read when the call runs, long after repeat() has returned it. Ten seconds
        // would have room for 40 calls.
        if (++calls == 3)
            clock.cancel(repeated);
    });
    clock.advance(10);
    EXPECT_EQ(calls, 3);
    EXPECT_TRUE(clock.idle());
}

TEST(Clock, WhatMovesMayChangeTheClockThatMovesIt) {
    Clock clock;
    auto first = std::make_shared<Counter>();
    auto second = std::make_shared<Counter>();
    auto added = std::make_shared<Counter>();
    clock.add(first);
    clock.add(second);
    first->during = [&] {
        clock.remove(second.get());
        clock.add(added);
        clock.remove(first.get());
    };
    clock.advance(0.1);
    // Removed before its turn came, it must not move even in the step already under way, and what
    // was added waits for the next.
    EXPECT_EQ(second->steps, 0);
    EXPECT_EQ(added->steps, 0);
    clock.advance(0.1);
    EXPECT_EQ(first->steps, 1);
    EXPECT_EQ(added->steps, 1);
}

TEST(Clock, MayEndInsideItsOwnCall) {
    auto clock = std::make_unique<Clock>();
    int calls = 0;
    clock->call(0.1, [&] {
        ++calls;
        clock.reset();
    });
    clock->call(0.2, [&] { ++calls; });
    // The clock is destroyed while its own advance() still runs, which must then stop without
    // touching the call due at 0.2.
    clock->advance(1);
    EXPECT_EQ(calls, 1);
}

TEST(Clock, TellsWhenTheNextCallIsDue) {
    Clock clock;
    EXPECT_FALSE(clock.untilNextCall());
    auto cancelled = clock.call(0.1, [] {});
    clock.call(0.5, [] {});
    clock.cancel(cancelled);
    EXPECT_DOUBLE_EQ(*clock.untilNextCall(), 0.5);
}

// The first step fails in the moving object, the second in the repeated call. Both must stay on
// the clock after their error, so each is reached a second time.
TEST(Clock, GoesOnAfterAnError) {
    struct Moving : Animated {
        bool advance(double) override { return ++steps == 1 ? throw std::runtime_error("fell") : false; }
        int steps = 0;
    };
    Clock clock;
    const auto moving = std::make_shared<Moving>();
    clock.add(moving);
    int calls = 0;
    clock.repeat(1, [&] {
        if (++calls == 1)
            throw std::runtime_error("tripped");
    });
    EXPECT_THROW(clock.advance(0), std::runtime_error);
    EXPECT_THROW(clock.advance(1), std::runtime_error);
    clock.advance(1);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(moving->steps, 2);
    EXPECT_EQ(moving.use_count(), 1); // its place is free again
}

}
