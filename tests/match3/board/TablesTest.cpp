// The tables that level files and the rules rely on, and how the board's things read in a log.
#include "match3/board/gems/GemCombinationType.h"
#include "match3/board/gems/SorvanithGemTypes.h"
#include "match3/board/level/TextBoard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

// Checks two lookups. getColorTypes takes the colors to leave out: without 0 and 3, the six colors
// 0 to 5 leave 1, 2, 4 and 5.
TEST(Tables, TellWhatANumberStandsFor) {
    EXPECT_EQ(GemCombinationType::subTypeFromConfig(12), GemSubType::SIMPLE) << "a square leaves nothing";
    EXPECT_THAT(SorvanithGemTypes::getColorTypes({0, 3}), ElementsAre(1, 2, 4, 5));
}

// Fixes the exact log texts, so a change to a toString format has to be made here too. Details
// such as goals, group and part appear just for the gems and features that have them.
TEST(LogTexts, NameCellsFeaturesAndGoals) {
    FieldEditorVO level = levelFromText("R= 17\n"
                                        "50 .");
    auto& gems = level.screens[0].gems;
    gems[1]->details = std::make_shared<GemDetails>(GemDetails{.goals = {{2, 3}}});
    gems[2]->details = std::make_shared<GemDetails>(GemDetails{.goals = {{1, 4}}, .group = 6, .part = 3});
    level.cellFeatures.push_back(
        {.type = CellFeatureTypes::TRACERY, .position = {1, 1}, .count = 2, .group = 5, .total = 1});
    level.screens[0].objectives = {{.type = 21, .objectiveCount = 9, .currentCount = 2}};
    const auto board = boardFromLevel(level);
    const auto cells = board->cells();
    EXPECT_EQ(cells[0]->getFeatures()[0]->toString(), "[CellFeature: type:2 {0,0} 1] ");
    // Goals are written as JSON. The raw string literal lets their quotes stand without escapes.
    EXPECT_EQ(cells[1]->gem()->toString(), R"([BasketGem:17/0 {0,1} -1, [{"type":2,"count":3}]] )");
    EXPECT_EQ(cells[2]->gem()->toString(),
              R"([PizzaGem:50/0 {1,0} -1, [{"type":1,"count":4}] {group: 6, part: 3}] )");
    EXPECT_EQ(cells[3]->getFeatures()[0]->toString(), "[Tracery:3 {1,1} 2 {group: 5, part: 0, total: 1}] ");
    EXPECT_EQ(cells[3]->toString(), "{[1, 1], atStart [1, 1][type:1, gem:null] }");
    EXPECT_EQ(cells[3]->incomingPosesBitMatrix().toString(), " +0: 01 +1: 01");

    LevelObjectiveVO& goal = *board->objectives()[0];
    int changes = 0;
    const Listener listener = goal.on(LevelObjectiveVO::CHANGE, [&] { ++changes; });
    goal.setType(3);
    goal.setSubType(7);
    // Two setters with new values raise CHANGE twice, one event for each call.
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(goal.toString(), "[Objective: 1, 9 | 3/7 count: 2/-1 0/0 true]");
}

TEST(Gem, RemembersWhatItCountedForBeforeAMatchChangedIt) {
    BaseGemModel butterfly;
    butterfly.setType(GemTypes::BUTTERFLY_2);
    butterfly.previousType = GemTypes::BUTTERFLY_1;
    // The goal is compared with previousType: the gem is already BUTTERFLY_2 but still counts for
    // BUTTERFLY_1. Asking leaves its present type as it was.
    EXPECT_TRUE(butterfly.isPreviousRequiredBy(LevelObjectiveVO({.type = GemTypes::BUTTERFLY_1})));
    EXPECT_EQ(butterfly.type(), GemTypes::BUTTERFLY_2);
}

TEST(CellFeature, CountedTowardGoalsOfFeaturesOnly) {
    CellFeatureModel feature(1);
    using namespace LevelObjectiveTypes;
    // The two goals differ in their kind alone, so it is the kind that decides whether a feature
    // is counted.
    for (const int goal : {CELL_FEATURE_TYPE, ENTITY_TYPE})
        EXPECT_EQ(feature.isPreviousRequiredBy(LevelObjectiveVO({.objectiveType = goal})),
                  goal == CELL_FEATURE_TYPE);
}
