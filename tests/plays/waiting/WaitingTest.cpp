// Networks and servers that take their time: whoever waits sees it, and nobody acts for somebody else
// meanwhile.
#include "plays/map/Traveller.h"

#include "framework/dialogs/SpinnerManager.h"
#include "services/MobileController.h"

namespace {

struct Patient : Traveller {
    using Traveller::Traveller;

    bool isSpinning() { return system().spinnerManager()->isShowing(); }
    Mobile& phone() { return system().getController<MobileController>()->mobile(); }
    void tap(const std::string& name) { stage.tap(placeOf(name)); }
};

}

TEST(Waiting, ForAPostThatHoldsBackTheNextDialogIsSeen) {
    Patient robot({.isLoggedIn = true, .level = 2});
    robot.openMap();
    robot.press("Point_2");
    robot.win();
    robot.press("BtnNext");
    robot.await<HeroLevelUp>("there is more good news");
    robot.spoil("facebook/", {.kind = Fault::SLOW, .seconds = 4});
    robot.press("ButtonTellSocial");
    robot.stage.wait(1.5);
    robot.look("waiting_for_a_post");
    EXPECT_TRUE(robot.isSpinning());
    robot.await<BoosterDiscovered>("the next news is there");
    EXPECT_FALSE(robot.isSpinning());
}

TEST(Waiting, ForAnAccountTheGuestCanDoNothingInItsName) {
    Patient robot({.level = 15, .coins = 0});
    robot.changeOnServer(
        [](Json& record) { record["save"]["profile"].update({{"level", 15}, {"coins", 500}}); });
    robot.openMap();
    robot.press("Point_15");
    robot.await<EnterBossLevel>("the villain waits");
    robot.dialogs().enqueueAsLast(InviteFriends{});
    robot.spoil("auth", {.kind = Fault::SLOW, .seconds = 9});
    robot.phone().socialLogIn("fb");
    robot.until("the server is asked", [&] { return !robot.calls("auth").empty(); });
    for (int second = 0; second < 7; ++second) {
        robot.stage.wait(1);
        robot.tap("BtnStartBoss_1");
        robot.pressBack();
        EXPECT_TRUE(robot.isSpinning());
        EXPECT_TRUE(robot.dialogs().checkShowing<EnterBossLevel>());
    }
    robot.until("the account plays", [&] { return robot.isLoggedIn(); });
    robot.stage.wait(2);
    EXPECT_FALSE(robot.isSpinning());
    EXPECT_EQ(robot.me().coins(), 500 + MobileController::FIRST_LOGIN_COINS);
}
