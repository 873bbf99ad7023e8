// The first screen's buttons, in the real program.
#include "plays/map/Traveller.h"

#include "framework/layouts/ResizeManager.h"
#include "heroes/HeroesController.h"
#include "hud/dialogs/SystemDialogs.h"
#include "services/MobileController.h"

namespace {

// The badge counts as seen only if it and all its parents are visible. The button must agree with
// it, opaque with the badge and half transparent without, so each call checks both signs,
// whichever answer the test expects.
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

    // The same button now logs the player out, and its next press logs them in again without the
    // question that a first login brings.
    robot.press("BtnSocialFb");
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    robot.stage.wait(1);
    EXPECT_TRUE(offersLogin(robot));
    robot.press("BtnSocialFb");
    // The wait also ends if the question appears. A wrong dialog then fails at the next line
    // instead of using up the whole wait.
    robot.until("the player is back", [&] { return robot.isLoggedIn() || robot.sees<FbConnect>(); });
    EXPECT_TRUE(robot.isLoggedIn());
    robot.openMap();
}

TEST(StartScreen, ALoginThatEndsWhileThePhoneTurnsLetsThePlayerIn) {
    Traveller robot({.isLoggedIn = true, .level = 3});
    robot.press("BtnSocialFb");
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    robot.stage.wait(1);

    // The listener has to run ahead of the screen's own, so that the screen hears of the login
    // when its view has just been taken away.
    constexpr int BEFORE_THE_SCREEN = 1;
    const Listener turning = robot.system().getController<MobileController>()->mobile().on(
        Mobile::MOBILE_AUTHORIZED,
        [&] {
            // This rebuilds the view as a turn does, but at exactly this instant.
            robot.system().resizeManager()->dispatch(ResizeManager::QUALITY_TYPE_CHANGE);
            // Proves that the rebuild has left the screen without a view. Otherwise the test could
            // pass without ever reaching the moment it is about.
            EXPECT_FALSE(robot.screens().currentScreen()->viewObject()) << "it is between two views";
        },
        BEFORE_THE_SCREEN);
    robot.logIn();
    // Reaching the map is the proof here: a login lost between the two views would leave the robot
    // on the first screen.
    robot.openMap();
}

TEST(StartScreen, OffersTheRestOfTheGameToWhoeverHasOutgrownItsFirstLands) {
    Traveller robot({.level = 31});
    // From here on the game counts as having only its base content, and level 31 lies just past
    // point 30, the last one expected on the map below.
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(true);
    robot.press("BtnPlay");
    robot.await<LoadOriginContent>("the rest is offered");
    EXPECT_TRUE(robot.dialogs().currentDialog()->request().arguments<LoadOriginContent>().isCloseHidden);
    EXPECT_TRUE(robot.screens().shows<Start>());

    // The map stays with the last land that is installed, and its arrow makes the same offer.
    robot.closeDialogs();
    // The map is shown directly, since the play button leads only to the offer.
    robot.screens().show(Lobby{});
    robot.arrive<Lobby>("the map is there");
    robot.closeDialogs();
    EXPECT_TRUE(robot.part("Point_30"));
    robot.press("BtnRight");
    robot.await<LoadOriginContent>("the rest is offered again");
}

TEST(StartScreen, PlayTakesANewcomerIntoTheFirstLevelWithTheCat) {
    Traveller robot({});
    // Two dialogs are opened and closed first, so that the play button is also shown to work after
    // them.
    robot.pressBack();
    robot.await<ExitGame>("the back key asks before it ends the game");
    robot.press("BtnClose");
    robot.press("BtnSocialFb");
    robot.await<FbConnect>("the guest is asked");
    robot.press("BtnClose");
    robot.press("BtnPlay");
    // The play button leads straight into the level, with no map or entry dialog to press through.
    // Rest is enough to wait for, because no move is made here.
    robot.until("the level begins", [&] { return robot.level() && robot.isResting(); });
    EXPECT_EQ(robot.level()->board()->model().id(), 1);
    EXPECT_EQ(robot.system().getController<HeroesController>()->getActivatedHero(), "cat");
}

TEST(StartScreen, AGuestPlaysWithoutTheFriendsOfWhoeverPlayedBefore) {
    Traveller robot({.isLoggedIn = true});
    const auto playFirstLevel = [&] {
        robot.press("BtnPlay");
        robot.until("the level begins", [&] { return robot.level() && robot.isResting(); });
        // The scores are taken from the request of the level's screen, so they must be read before
        // the first screen replaces it.
        const auto scores = robot.screens().currentScreen()->request().arguments<PlayLevel>().levelTop;
        robot.screens().show(Start{});
        robot.arrive<Start>("the first screen is back");
        return scores->size();
    };
    // The first result is dropped, because the scores may still be on their way when that level
    // begins. The second game must have some, or the guest's zero at the end would mean nothing.
    playFirstLevel();
    EXPECT_GT(playFirstLevel(), 0u) << "the scores came during the first game";
    robot.press("BtnSocialFb");
    robot.until("a guest plays", [&] { return !robot.isLoggedIn(); });
    robot.stage.wait(1);
    EXPECT_EQ(playFirstLevel(), 0u);
}
