// The snow queen heals herself, on the real game screen.
#include "plays/level/Veteran.h"

#include "match3/board/level/BossLevelModel.h"

TEST(BoardPlay, ABossHealsWhenHerCountdownEndsAndTheTurnGoesOn) {
    Veteran robot(1280, 720);
    robot.begin(45);
    robot.learn();
    BossLevelModel& boss = *robot.board().bossLevelModel();
    // Half of her life is taken first, so that there is room to heal.
    boss.hitBoss(boss.lifeMax() / 2);
    boss.dispatch(BossEvent::DAMAGE_CHANGE);
    // The call takes a difference, not a new value: a counter of 4 gives 1 - 4 = -3 and ends at 1,
    // so the next turn finishes the countdown.
    boss.changeBossCooldown(1 - boss.cooldownCounter());

    int lifeBefore = 0, lifeAfter = 0;
    // Her life is noted when the counter reaches 0, after the damage of the turn, so the
    // difference is the healing alone.
    const Listener countdown = boss.on(BossEvent::COOLDOWN_CHANGED, [&] {
        if (boss.cooldownCounter() == 0)
            lifeBefore = boss.life();
    });
    const Listener healing = boss.on(BossEvent::HEALTH_ADDED, [&] { lifeAfter = boss.life(); });
    robot.play(1);
    robot.until("she heals", [&] { return lifeAfter > 0; });
    EXPECT_EQ(lifeAfter, lifeBefore + boss.skill.count);
    // Pictures are taken only where FILMS is set: six of them, 0.22 seconds apart.
    for (int frame = 0; frame < (std::getenv("FILMS") ? 6 : 0); ++frame) {
        robot.look("boss_healing_" + std::to_string(frame));
        robot.stage.wait(0.22);
    }
    robot.rest();
    EXPECT_EQ(boss.cooldownCounter(), boss.cooldown());
}
