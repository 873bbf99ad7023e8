// The whole game by touches. It takes too long with sanitizers, so it runs in the optimised build:
// ./test --optimised journey.
#include "plays/journey/Adventurer.h"

TEST(Journey, AGuestWithoutAServerLearnsEveryLessonAndBeatsTheLastVillain) {
#ifndef NDEBUG
    GTEST_SKIP() << "only in the optimised build";
#endif
    constexpr int LAST_LEVEL = 45;
    Adventurer guest({.hasBackstage = false, .coins = 100'000});
    guest.travelBeyond(LAST_LEVEL);
    for (int level = 1; level <= LAST_LEVEL; ++level)
        EXPECT_EQ(guest.lessonsLearnt.contains(level), bool(guest.levels().getLevelById(level)->tutorial))
            << level;
    EXPECT_TRUE(guest.hasMetHeroLesson);
    EXPECT_EQ(guest.errors(), "");
}
