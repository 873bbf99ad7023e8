// The tables that level files and the rules rely on, and how the board's things read in a log.
#include "match3/board/gems/GemCombinationType.h"
#include "match3/board/gems/SorvanithGemTypes.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/board/level/TextBoard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

TEST(Tables, TellWhatANumberStandsFor) {
    using namespace GemCombinationType;
    EXPECT_EQ(toString(MATCH_4LINE_H), "[3:MATCH_4LINE_H:2]");
    EXPECT_EQ(toString(ACTIVATE_COLOR_BOMB), "[0:NO_COMBINATION:0]");
    EXPECT_EQ(subTypeFromConfig(12), GemSubType::SIMPLE) << "a square leaves nothing";
    EXPECT_TRUE(isSingleMatch(MATCH_SINGLE) && isInteractive(MATCH_5LINE) && !isInteractive(MATCH_T));
    EXPECT_THAT(SorvanithGemTypes::getColorTypes({0, 3}), ElementsAre(1, 2, 4, 5));
    EXPECT_EQ(SorvanithGemTypes::getBombColor(33), 3);
    EXPECT_EQ(SorvanithGemTypes::getLabelColor(33), -1);
}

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
    EXPECT_EQ(cells[1]->gem()->toString(), R"([BasketGem:17/0 {0,1} -1, [{"type":2,"count":3}]] )");
    EXPECT_EQ(cells[2]->gem()->toString(),
              R"([PizzaGem:50/0 {1,0} -1, [{"type":1,"count":4}] {group: 6, part: 3}] )");
    EXPECT_EQ(cells[3]->getFeatures()[0]->toString(), "[Tracery:3 {1,1} 2 {group: 5, part: 0, total: 1}] ");
    EXPECT_EQ(cells[3]->toString(), "{[1, 1], atStart [1, 1][type:1, gem:null] }");
    EXPECT_EQ(cells[3]->incomingPosesBitMatrix().toString(), " +0: 01 +1: 01");

    LevelObjectiveVO& goal = *board->objectives()[0];
    EXPECT_TRUE(goal.isThorn());
    int changes = 0;
    const Listener listener = goal.on(LevelObjectiveVO::CHANGE, [&] { ++changes; });
    goal.setType(3);
    goal.setSubType(7);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(goal.toString(), "[Objective: 1, 9 | 3/7 count: 2/-1 0/0 true]");
}

TEST(FieldUtils, KnowTheBoardsExtentAndItsCorners) {
    const auto board = boardFromText("# # #  #\n"
                                     "# R S2 #\n"
                                     "# L G2 #");
    const FieldUtils& utils = board->fieldUtils();
    EXPECT_EQ(std::pair(utils.realRowCount(), utils.realColumnCount()), std::pair(2, 2));
    const CellModel& cell = *utils.getCellAt(1, 1);
    EXPECT_THAT(
        (std::array{cell.topLeftCell(), cell.topRightCell(), cell.bottomLeftCell(), cell.bottomRightCell()}),
        ElementsAre(utils.getCellAt(0, 0), utils.getCellAt(0, 2), utils.getCellAt(2, 0),
                    utils.getCellAt(2, 2)));
}

TEST(Gem, RemembersWhatItCountedForBeforeAMatchChangedIt) {
    BaseGemModel butterfly;
    butterfly.setType(GemTypes::BUTTERFLY_2);
    butterfly.previousType = GemTypes::BUTTERFLY_1;
    EXPECT_TRUE(butterfly.isPreviousRequiredBy(LevelObjectiveVO({.type = GemTypes::BUTTERFLY_1})));
    EXPECT_EQ(butterfly.type(), GemTypes::BUTTERFLY_2);
}

TEST(CellFeature, CountedTowardGoalsOfFeaturesOnly) {
    CellFeatureModel feature(1);
    using namespace LevelObjectiveTypes;
    for (const int goal : {CELL_FEATURE_TYPE, ENTITY_TYPE})
        EXPECT_EQ(feature.isPreviousRequiredBy(LevelObjectiveVO({.objectiveType = goal})),
                  goal == CELL_FEATURE_TYPE);
}

TEST(Boss, CountsDownFromWhereItWasSet) {
    BossLevelModel boss({.cooldown = 3, .health = 1});
    boss.setCooldown(5);
    boss.setCooldownCounter(2);
    boss.changeBossCooldown();
    EXPECT_EQ(boss.cooldownCounter(), 1);
    boss.changeBossCooldownLimit(0);
    EXPECT_EQ(boss.cooldownCounter(), 5);
}
