// The first screen's buttons, in the real program.
#include "plays/map/Traveller.h"

#include "heroes/HeroesController.h"

namespace {

bool offersLogin(Traveller& robot) {
    const bool hasBadge = Traveller::isSeen(*robot.part("Coins_txt"));
    EXPECT_EQ(robot.part("BtnSocialFb")->alpha(), hasBadge ? 1 : 0.5f);
    return hasBadge;
}

}

TEST(StartScreen, ItsSocialButtonAsksOnlyBeforeTheFirstLogin) {
    Traveller robot({.level = 3});
    robot.changeOnServer([](Json& record) { record["save"]["profile"]["level"] = 3; });
    EXPECT_TRUE(offersLogin(robot));
    robot.press("BtnSocialFb");
    robot.await<FbConnect>("the guest is asked");
    robot.press("BtnClose");
    robot.logIn();
    EXPECT_FALSE(offersLogin(robot));

    robot.press("BtnSocialFb");
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    robot.stage.wait(1);
    EXPECT_TRUE(offersLogin(robot));
    robot.press("BtnSocialFb");
    robot.until("the player is back", [&] { return robot.isLoggedIn() || robot.sees<FbConnect>(); });
    EXPECT_TRUE(robot.isLoggedIn());
    robot.openMap();
}

TEST(StartScreen, PlayTakesANewcomerIntoTheFirstLevelWithTheCat) {
    Traveller robot({});
    robot.press("BtnSocialFb");
    robot.await<FbConnect>("the guest is asked");
    robot.press("BtnClose");
    robot.press("BtnPlay");
    robot.until("the level begins", [&] { return robot.level() && robot.isResting(); });
    EXPECT_EQ(robot.level()->board()->model().id(), 1);
    EXPECT_EQ(robot.system().getController<HeroesController>()->getActivatedHero(), "cat");
}
