/*
 * Checks which levels can be played and how far the player has come. Records enter through
 * readLevels or addLevels; progress enters directly as a list or as a message on the server
 * connection. Stars are worked out from a score and the level's targets, so the tests feed scores
 * and read stars back.
 */
#include "game/TestGame.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

struct LevelsModelTest : testing::Test, TestGame {};

TEST_F(LevelsModelTest, KnowsLevelsBranchesAndThoseAddedLater) {
    readLevels({{"levels", {level(1), level(2)}}, {"additionalLevels", {{"2", {level(1), level(1)}}}}});
    // Both branch records carry id 1, so the ids come from the branch key and the place in its
    // list: key "2" gives 20001 and 20002.
    EXPECT_THAT(levels().ids(), ElementsAre(1, 2, 20001, 20002));
    EXPECT_EQ(LevelsModel::convertLevelID(20002), 2);
    EXPECT_EQ(levels().getLevelTypeById(3), -1);
    EXPECT_FALSE(levels().generateGameSessionModel(3));

    Json timed = level(2);
    timed["levelType"] = 2;
    levels().addLevels({timed, level(3)});
    EXPECT_EQ(levels().getLevelTypeById(2), 2); // nobody had asked for the first one
    EXPECT_EQ(levels().generateGameSessionModel(3)->id(), 3);
    EXPECT_EQ(game().currentLevel(), 3);
}

TEST_F(LevelsModelTest, KeepsTheBestScoreOfEachLevelAndItsStars) {
    // Without targets a win still earns one star.
    readLevels({level(1), level(2, {})});
    levels().setPassedLevelVOVec({{{"level", 1}, {"score", 250}}, {{"level", 2}, {"score", 999}}});
    // The 90 is below 250 and changes nothing, its stars included. Level 7 is unknown yet, but its
    // score is kept.
    levels().setPassedLevelVOVec(
        {{{"level", 1}, {"score", 90}, {"stars", 3}}, {{"level", 7}, {"score", 300}}});
    // One bad record refuses the whole list, so the 5000 is not taken either.
    levels().setPassedLevelVOVec(
        {{{"level", 2}, {"score", 5000}}, {{"level", "?"}, {"score", 1}}}); // refused
    std::string won;
    for (const LevelInfoVO& info : levels().passedLevelVOVec())
        won += std::to_string(info.level) + ":" + std::to_string(info.score) + "*" +
               std::to_string(info.stars) + " ";
    EXPECT_EQ(won, "1:250*2 2:999*1 ");
    EXPECT_EQ(levels().passedLevels(), (std::map<int, int>{{1, 2}, {2, 1}}));
    levels().addLevels(Json::array({level(7)}));
    ASSERT_TRUE(levels().isLevelCompleted(7));
    EXPECT_EQ(levels().getLevelProgressByLevel(7)->stars, 3);
}

TEST_F(LevelsModelTest, TheServersListTakesThePlaceOfTheLastOneUnlessItIsWrong) {
    readLevels({level(1), level(2), level(3)});
    auto push = [this](Json records) { connection().dispatch(LevelsModel::USER_LEVELS, records); };
    push({{{"level", 1}, {"score", 100}}, {{"level", 2}, {"score", 100}}});
    push({{{"level", "?"}}});
    EXPECT_TRUE(levels().isLevelCompleted(2));
    push({{{"level", 1}, {"score", 300}}});
    EXPECT_EQ(levels().getLevelProgressByLevel(1)->stars, 3);
    EXPECT_FALSE(levels().isLevelCompleted(2));

    // Once another player signs in, a wrong list must not keep the former player's wins alive.
    server->authorize("fb", "another", [](const Json&) {});
    push({{{"level", "?"}}});
    EXPECT_FALSE(levels().isLevelCompleted(1));
}
