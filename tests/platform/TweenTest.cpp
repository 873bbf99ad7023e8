/*
 * Moves a plain number with tweens on a clock that is advanced by hand, so that values and
 * callbacks can be checked at exact times. A tween reads its start through one function and writes
 * through another, and does nothing until the clock advances. That leaves room to add delays,
 * repeats and callbacks after it was put on the clock. The curves themselves are checked without a
 * clock.
 */
#include "platform/motion/Tween.h"

#include <gtest/gtest.h>
#include <string>

namespace {

struct Motion : testing::Test {
    Clock clock;
    float place = 0;

    std::shared_ptr<Tween> moveTo(float end, double seconds, Ease ease = Ease::LINEAR) {
        auto tween = std::make_shared<Tween>(nullptr, seconds, ease);
        // Both functions use the fixture's number, so several tweens in one test compete for the
        // same value.
        tween->to([this] { return place; }, [this](float value) { place = value; }, end);
        clock.add(tween);
        return tween;
    }
};

TEST(Easing, CurvesStartAndEndWhereTheyShould) {
    // The values at a quarter follow from the formulas: 0.25 cubed is 0.015625 for easeIn, and 1 -
    // 0.75 cubed is 0.578125 for easeOut. A combined curve squeezes two into halves, so easeInOut
    // gives 0.5 cubed / 2 = 0.0625. In easeOutInBack the swings happen around the middle, which is
    // why it doesn't leave 0 to 1. An unknown name means linear.
    struct {
        const char* name;
        Ease ease;
        double atQuarter;
        bool overshoots;
    } curves[] = {
        {"linear", Ease::LINEAR, 0.25, false},
        {"easeIn", Ease::IN, 0.015625, false},
        {"easeOut", Ease::OUT, 0.578125, false},
        {"easeInOut", Ease::IN_OUT, 0.0625, false},
        {"easeOutIn", Ease::OUT_IN, 0.4375, false},
        {"easeInBack", Ease::IN_BACK, -0.064137, true},
        {"easeOutBack", Ease::OUT_BACK, 0.817410, true},
        {"easeInOutBack", Ease::IN_OUT_BACK, -0.043849, true},
        {"easeOutInBack", Ease::OUT_IN_BACK, 0.543849, false},
        {"easeOutElastic", Ease::OUT_ELASTIC, 0.911612, true},
        {"easeOutBounce", Ease::OUT_BOUNCE, 0.472656, false},
        {"easeInBounce", Ease::IN_BOUNCE, 0.027344, false},
        {"no such curve", Ease::LINEAR, 0.25, false},
    };
    for (auto& curve : curves) {
        SCOPED_TRACE(curve.name);
        EXPECT_EQ(easeNamed(curve.name), curve.ease);
        EXPECT_NEAR(eased(curve.ease, 0), 0, 1e-9);
        EXPECT_NEAR(eased(curve.ease, 1), 1, 1e-9);
        EXPECT_NEAR(eased(curve.ease, 0.25), curve.atQuarter, 1e-5);
        bool outside = false;
        // Tries about a hundred points, with a little room for rounding so that ends at 0 and 1
        // don't count as outside.
        for (double x = 0; x <= 1; x += 0.01)
            outside |= eased(curve.ease, x) < -1e-9 || eased(curve.ease, x) > 1 + 1e-9;
        EXPECT_EQ(outside, curve.overshoots);
    }
}

TEST_F(Motion, StartValuesAreReadAfterTheDelay) {
    moveTo(100, 1)->delay(0.5);
    clock.advance(0.25);
    place = 50;
    // The first quarter of a second completes the delay, the other half second moves from 50
    // halfway to 100. Had the start been read at once, as 0, this would be 50.
    clock.advance(0.75);
    EXPECT_FLOAT_EQ(place, 75);
}

TEST_F(Motion, TheOneAddedLastWins) {
    moveTo(100, 1);
    // Both write in each advance, in the order they were added, so the later one has the last
    // word.
    moveTo(-100, 1);
    clock.advance(0.5);
    EXPECT_LT(place, 0);
    clock.advance(0.5);
    EXPECT_EQ(place, -100);
}

TEST_F(Motion, RunsThereAndBackWithAPause) {
    std::string heard;
    moveTo(10, 1)
        ->repeat(3, true, 0.5)
        .onStart([&] { heard += "s"; })
        .onRepeat([&] { heard += "r"; })
        .onComplete([&] { heard += "c"; });
    // Three runs of 1 second with two pauses of 0.5 take 4 seconds. A repeat is reported when a
    // run ends, before its pause: at 1.25 the value rests at 10 with "sr". At 1.75 it is a quarter
    // of the way back, at 2.5 it has reached 0, and the third run goes from 3 to 4.
    struct {
        double step;
        float place;
        const char* heard;
    } moments[] = {{0.5, 5, "s"}, {0.75, 10, "sr"},  {0.5, 7.5, "sr"}, {0.75, 0, "srr"},
                   {1, 5, "srr"}, {0.5, 10, "srrc"}, {1, 10, "srrc"}};
    for (auto& moment : moments) {
        clock.advance(moment.step);
        EXPECT_FLOAT_EQ(place, moment.place);
        EXPECT_EQ(heard, moment.heard);
    }
    EXPECT_TRUE(clock.idle());
}

TEST_F(Motion, TheNextOneBeginsWhereThisOneEnds) {
    bool nextIsThere = false;
    auto next = std::make_shared<Tween>(nullptr, 1);
    next->to([this] { return place; }, [this](float value) { place = value; }, 0);
    // The test never adds the second tween itself: the first one does, before it reports its
    // completion. The second then starts from 10 and is at 7.5 after a quarter of its second.
    moveTo(10, 1)->next(next).onComplete([&] { nextIsThere = clock.contains(next.get()); });
    clock.advance(1);
    EXPECT_EQ(place, 10);
    EXPECT_TRUE(nextIsThere);
    clock.advance(0.25);
    EXPECT_FLOAT_EQ(place, 7.5);
}

TEST_F(Motion, NeitherTimeNorTargetIsNeededToComplete) {
    int completed = 0;
    tween(clock, nullptr, 0).to(X, 5).onComplete([&] { ++completed; });
    moveTo(3, 0)->onComplete([&] { ++completed; });
    // Even without any repeats the end value is written, after the 3 of the tween before.
    moveTo(4, 0)->repeat(0);
    // No time passes, yet this one call has to finish all three.
    clock.advance(0);
    EXPECT_EQ(completed, 2);
    EXPECT_EQ(place, 4);
}

TEST_F(Motion, ARemovedTweenMovesNothingAndNeverCompletes) {
    using Call = std::function<void()>;
    // Pointers to the methods that set a callback, so the same removal is tried at the start,
    // during an update and between two runs.
    Tween& (Tween::*moments[])(Call) = {&Tween::onStart, &Tween::onUpdate, &Tween::onRepeat};
    for (auto moment : moments) {
        place = 0;
        bool completed = false;
        auto tween = moveTo(10, 1);
        tween->repeat(2).onComplete([&] { completed = true; });
        (*tween.*moment)([&] {
            // The local pointer still holds the tween while it is removed within its own callback.
            // Any value written later would replace the -1, even in the same advance, which is
            // long enough for both runs.
            clock.remove(tween.get());
            place = -1;
        });
        clock.advance(5);
        clock.advance(5);
        EXPECT_EQ(place, -1);
        EXPECT_FALSE(completed);
    }
}

TEST_F(Motion, ItsCompletionMayClearTheClockOrStartAnew) {
    auto first = moveTo(10, 1);
    // When this is called, the tween has already left the clock. The order inside matters: purging
    // after the new tween was added would remove that one too.
    first->onComplete([&, tween = first.get()] {
        EXPECT_FALSE(clock.contains(tween));
        clock.purge();
        moveTo(20, 1);
    });
    // Would run until 9 seconds, so the clock can only be idle at the end if the purge took it
    // away.
    moveTo(-5, 9);
    clock.advance(1);
    clock.advance(1);
    EXPECT_EQ(place, 20);
    EXPECT_TRUE(clock.idle());
}

}
