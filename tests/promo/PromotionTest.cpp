/*
 * Checks that an age counts only birthdays already reached, and is 0 for unreadable or future
 * dates.
 */
#include "promo/Promotion.h"

#include <gtest/gtest.h>

TEST(Promotion, CountsWholeYears) {
    // Noon UTC, so nearby time zones share the date.
    constexpr int64_t JUNE_15_2020 = 1592222400;
    const std::pair<const char*, int> ages[] = {{"1990-6-15", 30}, {"1990-6-16", 29}, {"1990-7-1", 29},
                                                {"", 0},           {"someday", 0},    {"2030-1-1", 0}};
    for (auto [birthday, age] : ages)
        EXPECT_EQ(Promotion::ageOf(birthday, JUNE_15_2020), age) << birthday;
}
