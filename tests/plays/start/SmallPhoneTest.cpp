/*
 * Leads a robot player in a 1024 by 600 window through the start, map, home and level screens and
 * the dialogs over them, taking a picture at each stop. Small local helpers carry the walk: one
 * waits for rest and takes the picture, one wraps a dialog around that, one changes the screen.
 * The order matters, as a dialog opens over whatever screen the steps before it left.
 */
#include "app/Robot.h"

#include "game/GameController.h"

TEST(SmallPhone, ShowsEveryScreenWithItsOwnArt) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.hasBackstage = false,
                              .level = 30,
                              .coins = 500,
                              .width = 1024,
                              .height = 600,
                              .isSmallPhone = true});
    // Fatal, because pictures taken with another set of art would prove nothing about this one.
    ASSERT_TRUE(Device::isSD());
    const auto look = [&](const std::string& name) {
        robot.until("everything rests", [&] { return robot.isResting(); });
        robot.stage.wait(2);
        robot.look("small_phone_" + name);
    };
    const auto lookAtDialog = [&](const std::string& name, const auto& request) {
        robot.dialogs().show(request);
        look(name);
        robot.closeDialogs();
    };
    const auto changeScreen = [&]<class Request>(const Request& request) {
        robot.screens().show(request);
        // The type of the request also names the screen to wait for, so a caller gives it once.
        robot.until("the screen is there", [&] { return robot.screens().shows<Request>(); });
    };

    look("start");
    robot.openMap();
    look("map");
    lookAtDialog("shop", CashShop{});
    lookAtDialog("entry", EnterLevel{29});
    lookAtDialog("boss_entry", EnterBossLevel{15});
    lookAtDialog("defeat", Defeat{12});
    lookAtDialog("life", BuyLife{});
    lookAtDialog("connect", FbConnect{});
    robot.turn(600, 1024);
    look("map_upright");
    robot.turn(1024, 600);
    changeScreen(Home{});
    look("home");
    lookAtDialog("skills", HeroSkills{});
    lookAtDialog("new_skill", HeroLevelUp{.heroID = 3, .heroLevel = 2});
    robot.system().getController<GameController>()->startGame(29);
    robot.until("a move can be made", [&] { return robot.canMove(); });
    robot.play(2);
    look("level");
    lookAtDialog("victory", Victory{29, 5000, 3});
    // Errors are gathered over the whole walk, so one logged at any stop fails here.
    EXPECT_EQ(robot.errors(), "");
}
