// The arithmetic on a plain save, as the game and a server both use it.
#include "server/offline/Answers.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace {

constexpr int64_t NOW = 1'000'000, ONE_DAY = 86400;

// The order of the members matters: the editor is built last from the shop and the save, and it
// writes into that same save, which is why the tests can look there. 1500 is the number of seconds
// until a life returns.
struct SaveEditorTest : testing::Test {
    const Json shop = Json::parse(R"([
        {"type": "booster", "id": "1", "name": "bow", "price": "29"},
        {"type": "service", "id": 4, "name": "vip_3", "duration": 259200, "vip_type": 3},
        {"type": "service", "id": 5, "name": "vip_30", "duration": 2592000, "vip_type": 30}])");
    Json save = offline::newSave(NOW);
    SaveEditor editor{save, {NOW, 1500, shop}};
};

TEST_F(SaveEditorTest, BoostersOfOneKindShareARecord) {
    editor.addCoins(100);
    offline::answer("wheel-fortune/rollwheel", {}, editor);
    offline::answer("wheel-fortune/takeprize", {}, editor);
    // One roll allows one prize. The second attempt must give an error and no further booster.
    EXPECT_TRUE(offline::answer("wheel-fortune/takeprize", {}, editor)->contains("error"))
        << "it counts once";
    for (const int isInLevel : {0, 1}) // one that is bought on the board is used at once
        offline::answer("shop/buy", {{"type", "booster"}, {"id", 1}, {"in_level", isInLevel}}, editor);
    EXPECT_FALSE(editor.addBoosters(9, 1));
    // The amount of 2 is one from the wheel and one from the shop. The one bought in a level is
    // paid for but not stored, so the coins fall by 2 * 29 to 42. Kind 9 isn't in the shop and
    // leaves no record.
    EXPECT_EQ(save["user_boosters"], Json::parse(R"([{"booster_id": 1, "amount": 2, "name": "bow"}])"));
    EXPECT_EQ(save["profile"]["coins"], 100 - 2 * 29);
}

TEST_F(SaveEditorTest, TheWheelsVipNeverOutlastsTheLongest) {
    const struct {
        int type, daysLeft, typeAfter, daysAfter;
    } cases[] = {{0, 0, 3, 3},    {3, 1, 3, 3}, {30, 10, 30, 13}, {30, 29, 30, 30},
                 {30, -5, 30, 3}, {3, 6, 3, 6}, {30, 45, 30, 45}};
    // The prize adds three days but stops at the length of the player's type: 10 becomes 13, while
    // 29 becomes 30. Time that has run out counts from now, so -5 gives 3. What is already longer,
    // such as 45, is not shortened.
    for (const auto& [type, daysLeft, typeAfter, daysAfter] : cases) {
        editor.setVip(type, daysLeft * ONE_DAY);
        editor.addVipPrize();
        EXPECT_EQ(save["profile"]["vip_type"], typeAfter);
        EXPECT_EQ(save["profile"]["vip_expires"], NOW + daysAfter * ONE_DAY) << type << " " << daysLeft;
    }
}

TEST_F(SaveEditorTest, VipThatIsBoughtTwiceLastsTwice) {
    editor.setVip(30, 20 * ONE_DAY);
    // Service 4 lasts 259200 seconds, which is three days. They are added to the 20 left, and the
    // higher type 30 stays.
    editor.addPrize("service", 4, 1);
    EXPECT_EQ(save["profile"]["vip_type"], 30);
    EXPECT_EQ(save["profile"]["vip_expires"], NOW + 23 * ONE_DAY);
}

TEST_F(SaveEditorTest, AVideosLifeStartsTheTimerAnew) {
    save["profile"]["life"] = 0;
    editor.setNextLife(20);
    // The 20 seconds that were left are dropped, and the full 1500 begin with the new life.
    EXPECT_EQ((*offline::answer("main/addLifeAdv", {}, editor))["data"]["time_life_recover"], 1500);
    editor.addCoins(INT64_C(1) << 40);
    // 2^40 coins are more than the field may hold, so the sum stops at INT32_MAX and doesn't wrap
    // around.
    EXPECT_EQ(save["profile"]["coins"], INT32_MAX);
}

}
