/*
 * Checks that a recycling factory hands released products out again, the newest first and emptied,
 * and that a product can outlive its factory. The last test draws random indices and compares each
 * with the one before it.
 */
#include "core/FactoryManager.h"
#include "core/types/RecycleFactory.h"
#include "core/utils/MathUtil.h"

#include <gtest/gtest.h>

namespace {

struct Action {
    virtual ~Action() = default;
    virtual void empty() { cell = 0, ++emptied; }
    int cell = 0, emptied = 0;
};
struct Fall : Action {};

}

TEST(RecycleFactory, GivesTheLastProductLetGoOf) {
    RecycleFactory<Action> factory;
    EXPECT_EQ(factory.receive(1), nullptr);
    factory.registerProductConstructor<Fall>(1);
    auto first = factory.receive(1), second = factory.receive(1);
    first->cell = second->cell = 5;
    Action *a = first.get(), *b = second.get();
    first.reset();
    second.reset();

    // b was let go of last, so it comes back first and a follows. The 5 in its cell is gone
    // because empty() ran once on the way.
    auto third = factory.receive(1), fourth = factory.receive(1);
    EXPECT_EQ(third.get(), b);
    EXPECT_EQ(fourth.get(), a);
    EXPECT_EQ(third->cell, 0);
    EXPECT_EQ(third->emptied, 1);
}

TEST(RecycleFactory, AProductMayOutliveIt) {
    std::shared_ptr<Action> action;
    {
        // The factory ends with this block while action still holds the product, so the release
        // comes when there is no factory left to take it back.
        RecycleFactory<Action> factory;
        factory.registerProductConstructor<Fall>(1);
        action = factory.receive(1);
    }
    EXPECT_EQ(action->emptied, 0);
}

TEST(MathUtil, NeverPicksTheSameTwiceInARow) {
    for (int round = 0, last = 1; round < 100; ++round) {
        int next = MathUtil::getNextRandomIndex(last, 3);
        ASSERT_TRUE(next != last && next >= 0 && next < 3);
        last = next;
    }
    // With nothing to choose from the result is 0, which is no valid index, so callers must check
    // the count themselves.
    EXPECT_EQ(MathUtil::getNextRandomIndex(5, 0), 0);
}
