// Levels with a boss: what hurts it, and when it acts.
#include "Game.h"

#include "match3/board/gems/PizzaGemModel.h"
#include "match3/board/level/BossLevelModel.h"

namespace {

// The objectives are cleared so that the boss alone stands between the player and the win. Its
// hits list holds colour 0 and the cocoon, which the damage cases below rely on.
FieldEditorVO bossLevel(int skill, int health = 1000) {
    FieldEditorVO level = plainLevel();
    level.levelType = LevelType::ERA_OF_TRANSITION;
    level.screens[0].objectives.clear();
    level.boss = BossRecord{.skillId = skill,
                            .cooldown = 2,
                            .health = health,
                            .hits = {0, GemTypes::COCOON},
                            .value = 7,
                            .timer = 9};
    return level;
}

}

TEST(Boss, IsHurtByWhatItFears) {
    const ExtScoreDataVO mirror{"2", true, false};
    struct Case {
        const char* what;
        int type;
        const char* gems;
        int damage;
        int told;
        std::optional<ExtScoreDataVO> mark = {};
    };
    using namespace GemCombinationType;
    // In the blast cases a red gem costs the boss 10 and a cocoon 30: "R O R" gives 2 * 10 = 20,
    // "O C R" gives 30 + 10 = 40. A match works differently, since "O R R" does no harm in spite
    // of its two reds. DAMAGE_CHANGE is expected for the pizza and the basket alone.
    const Case cases[] = {
        {"its colour", MATCH_3LINE, "R R R", 30, 0},
        {"another colour", MATCH_3LINE, "O R R", 0, 0},
        {"a blast, once for each gem", ACTIVATE_H_BOMB, "R O R", 20, 0},
        {"a cocoon in a blast", ACTIVATE_H_BOMB, "O C R", 40, 0},
        {"a cocoon", MATCH_SINGLE, "C", 30, 0},
        {"a pizza", MATCH_SINGLE, "50", 300, 1},
        {"a basket", MATCH_SINGLE, "17", 50, 1},
        {"a booster, each gem less than the one before", MATCH_SINGLE, "R O R", 6, 0, mirror},
    };
    for (const Case& one : cases) {
        Game game(bossLevel(BossConstants::REGENERATION_SKILL));
        BossLevelModel& boss = *game.board->bossLevelModel();
        int told = 0;
        const Listener listener = boss.on(BossEvent::DAMAGE_CHANGE, [&] { ++told; });
        const auto gems = boardFromText(one.gems);
        // Scoring is what hurts the boss, so the level is never started and the gems come from a
        // drawing of their own.
        game.score.collectCombination(
            GemCombinationModel(one.type, gems->fieldUtils().getCurrentGemsList(), false, nullptr, one.mark));
        EXPECT_EQ(boss.lifeMax() - boss.life(), one.damage) << one.what;
        EXPECT_EQ(told, one.told) << one.what;
    }
}

TEST(Boss, UsesItsSkillEverySecondMove) {
    for (int skill = BossConstants::DESTROY_SKILL; skill <= BossConstants::STONE_BLOCKER_SKILL; ++skill) {
        Game game(bossLevel(skill, 100000));
        game.start();
        BossLevelModel& boss = *game.board->bossLevelModel();
        // Life starts at half of a huge maximum: there is room to heal, and six moves of matches
        // do not beat the boss.
        boss.setLife(50000);
        int healed = 0;
        const Listener listener = boss.on(BossEvent::HEALTH_ADDED, [&] { ++healed; });
        for (int move = 1; move <= 6; ++move) {
            game.swapFirst();
            game.run();
            // With a cooldown of 2 the counter reads 1 after odd moves and is back at 2 after even
            // ones, so six moves hold three uses of the skill.
            EXPECT_EQ(boss.cooldownCounter(), 2 - move % 2) << skill;
        }
        EXPECT_EQ(healed, skill == BossConstants::REGENERATION_SKILL ? 3 : 0);
    }
}

TEST(Boss, IsBeatenWhenItsLifeIsGone) {
    Game game(bossLevel(BossConstants::REGENERATION_SKILL, 1));
    game.start();
    // A loss or a stuck board also sets hasEnded and stops the loop, so the last event has to show
    // that it was a win.
    while (!game.hasEnded) {
        game.swapFirst();
        game.run();
    }
    EXPECT_TRUE(game.told().ends_with("won "));
    EXPECT_EQ(game.board->count(), 0);
}
