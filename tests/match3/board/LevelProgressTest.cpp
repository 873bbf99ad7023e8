// What decides a level: its goals, its boss and its timer bombs.
#include "match3/board/level/BossLevelModel.h"
#include "match3/board/level/LevelObjectiveVO.h"
#include "match3/board/level/TextBoard.h"
#include "match3/board/machinery/TimerBombModel.h"
#include "platform/basics/Random.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

// The totals 3 and 4 arrive as steps of 3 and 1, and the counter is expected to show 1 and then 4,
// so the later, smaller step lands first. With 2, 4 and 6 the steps are equal and the order cannot
// show.
TEST(LevelObjective, ShowsWhatFlewToItsCounter) {
    struct Case {
        std::vector<int> collected, shown;
    };
    for (const Case& one : {Case{{3, 4}, {1, 4}}, Case{{2, 4, 6}, {2, 4, 6}}}) {
        LevelObjectiveVO goal({.objectiveCount = 10});
        for (int count : one.collected)
            goal.setCurrentCount(count);
        std::vector<int> shown;
        EXPECT_TRUE(goal.needUpdateVisualCount());
        do {
            goal.updateVisualCount();
            shown.push_back(goal.visualCount());
        } while (goal.needUpdateVisualCount());
        EXPECT_EQ(shown, one.shown);
    }
}

TEST(LevelObjective, IsCompleteOnceThePlayerSawIt) {
    LevelObjectiveVO goal({.type = 38, .objectiveCount = 2});
    EXPECT_TRUE(goal.isLabel());
    // hasCompleted() follows the real count at once, while isComplete() waits until
    // updateVisualCount() has brought the shown count up to it.
    goal.setCurrentCount(2);
    EXPECT_TRUE(goal.hasCompleted());
    EXPECT_FALSE(goal.isComplete());
    goal.updateVisualCount();
    EXPECT_TRUE(goal.isComplete());

    EXPECT_TRUE(LevelObjectiveVO().isComplete()) << "nothing is asked for";
}

TEST(Boss, TakesHitsAndHealsUpToItsHealth) {
    BossLevelModel boss({.skillId = BossConstants::THORN_BLOCKER_SKILL,
                         .cooldown = 3,
                         .health = 100,
                         .hits = {0, 3},
                         .gradation = 4});
    int healed = 0;
    const Listener listener = boss.on(BossEvent::HEALTH_ADDED, [&] { ++healed; });
    boss.hitBoss(10);
    // A negative hit heals: life went from 100 to 90, and 20 more would make 110, so it stops at
    // 100 and the event comes once.
    boss.hitBoss(-20);
    EXPECT_EQ(boss.life(), 100);
    EXPECT_EQ(healed, 1);
    boss.hitBoss(130);
    EXPECT_TRUE(boss.life() == 0 && boss.isKilled());
    EXPECT_THAT(boss.fullHits(), ElementsAre(0, 3, 50, 17, 303));
    EXPECT_EQ(boss.skill.gradations, 2);

    // 3 - 5 is cut off at 0. The limit then grows by 2, from 3 to 5, and the counter starts again
    // from the new limit.
    boss.changeBossCooldown(-5);
    EXPECT_EQ(boss.cooldownCounter(), 0);
    boss.changeBossCooldownLimit(2);
    EXPECT_EQ(boss.cooldownCounter(), 5);

    Random random;
    EXPECT_EQ(boss.skill.getRandomPosition(random), nullptr);
}

TEST(TimerBombs, EndTheLevelOnlyOutsideClosedAreas) {
    FieldEditorVO level = levelFromText("R! O Y!");
    level.screens[0].gems[0]->timer = 0;
    // With a door on every side the first cell is a closed area, so its bomb may stand at 0
    // without ending the level.
    for (int side : DirectionType::SIDES)
        level.doors.push_back({.position = {0, 0}, .direction = side});
    const auto board = boardFromLevel(level);
    TimerBombModel& bombs = board->timerBombModel();
    EXPECT_FALSE(bombs.checkTimerBombsFinish());

    board->cells()[2]->gem()->combinationReserved = true;
    bombs.modifyTimerBombsCount(3);
    // Being closed in does not keep a bomb from getting more moves: 0 becomes 3.
    EXPECT_EQ(board->cells()[0]->gem()->timer(), 3);
    EXPECT_EQ(board->cells()[2]->gem()->timer(), 9);
    board->cells()[2]->gem()->setTimer(0);
    EXPECT_TRUE(bombs.checkTimerBombsFinish());

    // The closed bomb counts, and so does the one that stands at 0; only activation takes a bomb
    // out of the count.
    EXPECT_EQ(bombs.getTimerBombsCount(), 2);
    board->cells()[2]->gem()->activated = true;
    EXPECT_EQ(bombs.getTimerBombsCount(), 1);
}
