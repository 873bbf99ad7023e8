// What one player has on this phone is nothing to whoever plays next.
#include "app/Robot.h"

#include "features/event/EventLocationModel.h"
#include "features/presents/DailyRewardModel.h"
#include "heroes/SkillsController.h"
#include "services/MobileController.h"
#include "shop/WheelModel.h"
#include "social/LockController.h"

namespace {

constexpr int REWARDED = 1000010005; // the event's fifth level

// Leaving an account here means a login to the network "no", the code that also stands for a
// guest. The change takes time, so the helper waits; without that the checks after it could still
// read the last player's state.
void logOut(Robot& robot) {
    robot.system().getController<MobileController>()->mobile().socialLogIn("no");
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
}

}

// Each holder is given something of the player's, then all are asked again after the logout.
TEST(NextPlayer, FindsNeitherLocksNorChargesNorPresentsOfTheLast) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.level = 12, .programme = {.dailyPresent = true, .event = true}});
    robot.changeOnServer([](Json& record) {
        record["save"]["profile"]["level"] = 12;
        record["save"]["user_levels"] = {{{"level", REWARDED}, {"score", 5000}, {"stars", 3}}};
        record["save"]["owed_spins"] = 1;
    });
    robot.logIn();
    robot.openMap();
    robot.system().getController<GameController>()->startGame(11);
    robot.until("the level is there", [&] { return robot.level() && robot.isResting() && robot.canMove(); });

    // These references are kept across the logout, so the later checks question the same objects
    // that held the last player's state.
    auto& locks = *robot.system().getController<LockController>();
    auto& skills = *robot.system().getController<SkillsController>();
    auto& event = *robot.system().getModel<EventLocationModel>();
    auto& ladder = *robot.system().getModel<DailyRewardModel>();
    auto& wheel = *robot.system().getModel<WheelModel>();
    locks.lockUserRequest("gretel", RequestType::LIFE);
    skills.setCurrentHeroActiveSkillsCount(HeroTypes::DESTROY_SKILL, 3);
    event.acceptReward(REWARDED, [](const ServerAnswer&) {});
    // Subscribed before the roll, so that its success cannot pass unheard. The state is set by
    // hand because no wheel dialog is opened in this test.
    const Listener drawn =
        wheel.on(WheelModel::ROLL_WHEEL_SUCCESS, [&] { wheel.setState(WheelState::TURNING); });
    wheel.rollWheel();
    robot.until("the reward is taken and the wheel turns",
                [&] { return event.isAlreadyGotRewards(REWARDED) && wheel.prize(); });
    // Without this the checks after the logout could pass on things that were never there. The
    // event and the wheel were already proved by the wait above.
    ASSERT_TRUE(locks.checkRequestLocked("gretel", RequestType::LIFE) && ladder.activeReward());

    logOut(robot);
    EXPECT_FALSE(locks.checkRequestLocked("gretel", RequestType::LIFE));
    EXPECT_EQ(skills.currentHeroActiveSkillsCount(HeroTypes::DESTROY_SKILL), 0);
    EXPECT_FALSE(event.isAlreadyGotRewards(REWARDED));
    EXPECT_FALSE(ladder.activeReward());
    EXPECT_FALSE(wheel.prize());
}

// Whoever takes leave of the last player may still ask what is open.
TEST(NextPlayer, FindsTheLastOnesDialogsClosedOnceEverybodyHasHeardOfThem) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true, .level = 12});
    robot.openMap();
    robot.open(EnterLevel{12});
    bool wasOpen = false;
    // The "or" keeps a true once seen, so a later AUTH_COMPLETE that finds the dialog closed
    // cannot wipe it out.
    const Listener leave = robot.system().getController<PlayerController>()->on(
        PlayerController::AUTH_COMPLETE, [&] { wasOpen = wasOpen || robot.sees<EnterLevel>(); });
    logOut(robot);
    EXPECT_TRUE(wasOpen);
    // The closing may come after the logout is through, so it is waited for instead of checked at
    // once.
    robot.until("the dialog has closed", [&] { return !robot.dialogs().currentDialog(); });
}
