// The way from the first treasure to a hero's first upgrade, in the real program.
#include "app/Robot.h"

#include "heroes/HeroesController.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"

// Each press waits until the lesson or dialog before it has come, because a press that comes too
// early would find no button or be held back by the lesson.
TEST(Home, TheFirstTreasureLeadsToTheCatsFirstUpgrade) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    // The treasure holds two resources, 5 of "3" and 1 of "6". It is put into the save before the
    // map is shown.
    const Json chest = {{"levelToUnlock", 10000}, {"drop", {{"1", {{"resources", {{"3", 5}, {"6", 1}}}}}}}};
    robot.system().getController<ServerConnection>()->gameServerManager().saveOfflineSave(
        {{"profile", {{"level", 20}, {"coins", 500}, {"life", 5}, {"max_life", 5}}},
         {"chests", {{"1", chest}}}});
    robot.screens().show(Lobby{});
    robot.until("the map is there", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
    robot.stage.wait(2);
    robot.look("treasure");

    robot.press("ChestClose");
    robot.until("the lesson shows the way", [&] { return robot.lessons().isActivated(); });
    robot.stage.wait(1);
    robot.look("way_home");
    robot.press("BtnHome");
    // The lesson is followed by the number of its step: at 2 the cat can be pressed, at 3 his
    // skill can be raised.
    robot.until("the cat is shown", [&] { return robot.lessons().getCurrentTutorial()->currentStep() == 2; });
    robot.stage.wait(2);
    robot.look("lesson_cat");
    robot.press("ItemPers_1");
    robot.until("his skills are shown",
                [&] { return robot.lessons().getCurrentTutorial()->currentStep() == 3; });
    robot.look("lesson_upgrade");
    robot.press("BtnSkillUp");
    robot.until("he is proud", [&] { return robot.sees<HeroLevelUp>(); });
    robot.stage.wait(0.5);
    robot.look("proud");
    EXPECT_EQ(robot.system().getController<HeroesController>()->getHeroByName("cat")->level, 2);
    // The upgrade ends the lesson, so the way back to the map is free and the buttons below can be
    // pressed without its guidance.
    EXPECT_FALSE(robot.lessons().hasAnyTutorial());

    robot.press("BtnClose");
    robot.until("his skills are shown again", [&] { return robot.sees<HeroSkills>(); });
    robot.press("BtnClose");
    robot.stage.wait(1);
    robot.press("BtnBackHomelocation");
    robot.until("the map is there", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
}
