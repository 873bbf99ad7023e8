/*
 * Moves two containers along an arc and a curve by a clock that the test advances by hand, and
 * compares their places halfway and at the end.
 */
#include "framework/motion/MotionPaths.h"

#include "framework/motion/BezierCurve.h"
#include "platform/display/Container.h"
#include "platform/motion/Clock.h"

#include <gtest/gtest.h>

TEST(MotionPaths, AShotBulgesUpwardsAndACurveSwingsAside) {
    Clock clock;
    const auto shot = std::make_shared<Container>(), swinging = std::make_shared<Container>();
    fly(clock, shot, CannonBallPath{.from = {0, 0}, .to = {400, 0}}, 2);
    fly(clock, swinging, BezierCurvePath{.from = {0, 0}, .to = {300, 120}}, 2);
    clock.advance(1);
    // Halfway along the 400 the shot is 100 higher, as y grows downwards.
    EXPECT_EQ(shot->position(), Point(200, -100));
    EXPECT_EQ(swinging->position(), Point(202.5f, 22.5f));
    clock.advance(1);
    EXPECT_EQ(swinging->position(), Point(300, 120));
    // Halfway, the control point weighs a half and each end a quarter: x is 4 / 2 + 8 / 4 = 4, and
    // y is 8 / 2 = 4.
    EXPECT_EQ(BezierCurve::getCurvePointAtPosition({{0, 0}, {4, 8}, {8, 0}}, 0.5f), Point(4, 4));
}
