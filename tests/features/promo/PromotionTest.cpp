/*
 * Checks two static functions against tables of input and expected output: the age in whole years
 * on a fixed day, and the rewriting of a web store address into one for the store app.
 */
#include "features/promo/Promotion.h"

#include <gtest/gtest.h>

TEST(Promotion, CountsWholeYears) {
    // tm_mon counts from 0 and tm_year from 1900, so 5 and 120 mean June 2020; mktime reads the
    // fields as local time.
    std::tm day{.tm_mday = 15, .tm_mon = 5, .tm_year = 120};
    const int64_t june152020 = std::mktime(&day); // where the phone is
    // Somebody born on 15 June is 30 on that day, one born a day later is still 29. An empty,
    // unreadable or future date gives 0 rather than an error.
    const std::pair<const char*, int> ages[] = {{"1990-6-15", 30}, {"1990-6-16", 29}, {"1990-7-1", 29},
                                                {"", 0},           {"someday", 0},    {"2030-1-1", 0}};
    for (auto [birthday, age] : ages)
        EXPECT_EQ(PromotionAudience::ageOf(birthday, june152020), age) << birthday;
}

TEST(Promotion, FindsTheGameInTheStore) {
    // The id moves to the front, hl is dropped and campaignid is kept. An address without a store
    // path or with an empty id comes back as it was.
    const std::pair<const char*, const char*> addresses[] = {
        {"https://store/apps/details?id=a.game", "market://details?id=a.game"},
        {"https://store/apps/details?hl=en&id=a.game&campaignid=5",
         "market://details?id=a.game&campaignid=5"},
        {"https://a.game/?campaignid=5", "https://a.game/?campaignid=5"},
        {"https://a.game/?id=", "https://a.game/?id="},
        {"id=5", "id=5"}};
    for (auto [address, page] : addresses)
        EXPECT_EQ(Promotion::inStore(address), page);
}
