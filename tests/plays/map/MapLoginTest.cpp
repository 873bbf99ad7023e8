// A player with friends, and a guest who becomes one, on the map and at home.
#include "plays/map/Traveller.h"

TEST(MapLogin, TheMapBecomesThatOfWhoeverLogsIn) {
    for (const int level : {9, 20}) { // in the guest's land, and in another
        Traveller robot({.level = 3});
        robot.changeOnServer([&](Json& record) { record["save"]["profile"]["level"] = level; });
        robot.openMap();
        robot.logIn("BtnFb");
        robot.closeDialogs();
        robot.until("the player's level is seen",
                    [&] { return robot.isInWindow(Traveller::pointName(level)) && robot.standsAt(level); });
        EXPECT_FALSE(Robot::find(*robot.stage, "BtnFb"));
        EXPECT_TRUE(Robot::find(*robot.stage, "BtnAddFriend"));
        robot.stage.wait(1);
        robot.press(Traveller::pointName(level));
        robot.await<EnterLevel>("the level is offered");
    }
}
