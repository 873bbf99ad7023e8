// The offer at the end of a level's moves, in the real program.
#include "plays/map/Traveller.h"

#include "game/VideoAdsController.h"
#include "services/MobileController.h"

namespace {

// Waits until the level exists, the board is at rest and moves are allowed, because makeLastMove
// plays at once after it.
void beginLevel(Traveller& robot) {
    robot.openMap();
    robot.press("Point_12");
    robot.await<EnterLevel>("the level is offered");
    robot.press("BtnNext");
    robot.until("the level begins", [&] { return robot.level() && robot.isResting() && robot.canMove(); });
}

// The counter is set to one, so that a single move brings the offer without playing the level
// through. A level must be running, as level() is followed without a check.
void makeLastMove(Traveller& robot) {
    robot.level()->board()->model().setCount(1);
    robot.play(1);
    robot.await<OutOfMoves>("more moves are offered");
}

void runOutOfMoves(Traveller& robot) {
    beginLevel(robot);
    makeLastMove(robot);
}

// Videos are only for those who have played for more than two days.
RobotSetup oldHand() {
    // The early registration is what brings the video into the offer, and the login gives the
    // robot an account record to write it in.
    return {.isLoggedIn = true, .level = 12, .prepare = [](backstage::Backstage& backstage) {
                backstage.players().change(backstage.user(),
                                           [](Json& record) { record["save"]["profile"]["register"] = 1; });
            }};
}

}

TEST(OutOfMoves, NobodyPaysForALevelThatWasGivenUp) {
    Traveller robot({.level = 12, .coins = 500});
    runOutOfMoves(robot);
    robot.look("out_of_moves");
    // The place is remembered while the button is there. The finger is lifted at the same point
    // after the back key, when looking the button up again could find nothing, and placeOf needs a
    // part that exists.
    const Point button = robot.placeOf("BtnBuy3");
    // The tap is split in two: the finger goes down on the button, the level is given up, and only
    // then does the finger rise. A purchase made at the end of the touch would show as fewer than
    // 500 coins.
    robot.stage->touch(0, TouchPhase::BEGAN, button);
    robot.stage.wait(0.1);
    robot.pressBack();
    robot.lift(button);
    robot.await<Defeat>("the level is lost");
    EXPECT_EQ(robot.me().coins(), 500);
    robot.look("defeat");
}

TEST(OutOfMoves, PaidMovesComeWhateverHappensMeanwhile) {
    Traveller robot({.level = 12, .coins = 500});
    runOutOfMoves(robot);
    robot.press("PanelCoins.BtnAdd");
    robot.await<CashShop>("more coins are offered");
    robot.press("BtnClose");
    robot.await<OutOfMoves>("the moves are still offered");
    // No wait stands between the tap, the back key and the turn, so neither closing the dialog nor
    // rebuilding the view gets a pause in which the purchase could settle first.
    robot.stage.tap(robot.placeOf("BtnBuy3"));
    robot.pressBack();
    robot.turn(720, 1280);
    robot.until("the level goes on", [&] { return !robot.dialogs().currentDialog() && robot.canMove(); });
    // Going from 500 to 471 coins means that 29 were taken, once. The last move had used up the
    // counter, so the five moves below are the bought ones.
    EXPECT_EQ(robot.me().coins(), 471);
    EXPECT_EQ(robot.level()->board()->model().count(), 5);
}

TEST(OutOfMoves, AVideoHelpsOnceAndNoFriendAfterIt) {
    Traveller robot(oldHand());
    runOutOfMoves(robot);
    robot.look("out_of_moves_video");
    robot.turn(720, 1280);
    robot.look("out_of_moves_video_portrait");
    robot.press("BtnAsk");
    robot.until("the level goes on", [&] { return !robot.dialogs().currentDialog() && robot.canMove(); });
    EXPECT_EQ(robot.calls("video").size(), 1u);
    EXPECT_EQ(robot.level()->board()->model().count(), 3);
    // The counter is set back to one whatever the video left on it, which brings the second offer
    // in the same level. This time it has no button for asking at all.
    makeLastMove(robot);
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnAsk"));
}

// Whoever goes on, gives up or looks for coins while a video takes long to open isn't shown it, and may see
// it the next time.
TEST(OutOfMoves, AVideoThatNobodyWaitsForDoesNotOpen) {
    RobotSetup setup = oldHand();
    setup.coins = 500;
    Traveller robot(std::move(setup));
    runOutOfMoves(robot);
    // The delay is set before the button is pressed, so that the request already meets it. That
    // leaves five seconds in which the player can do something else.
    const auto askForSlowVideo = [&] {
        robot.spoil("video", {.kind = Fault::SLOW, .seconds = 5});
        robot.press("BtnAsk");
    };
    const auto expectNoVideo = [&] {
        // Eight seconds outlast the delay of five. Looking once a second also catches a video that
        // opens in between, which a single look at the end could miss.
        for (int second = 0; second < 8; ++second) {
            robot.stage.wait(1);
            EXPECT_FALSE(Robot::find(*robot.stage, "BtnRehearsalClose"));
        }
    };
    askForSlowVideo();
    robot.press("PanelCoins.BtnAdd");
    robot.await<CashShop>("more coins are offered");
    expectNoVideo();
    robot.press("BtnClose");
    robot.await<OutOfMoves>("the moves are still offered");

    // The button can be pressed again in the same level, since a video that was not shown does not
    // count as the one that helps.
    askForSlowVideo();
    robot.press("BtnBuy3");
    robot.until("the level goes on", [&] { return !robot.dialogs().currentDialog() && robot.canMove(); });
    expectNoVideo();
    // This is counted after the video's time has passed. Five moves were bought, so a late reward
    // of three would make it eight.
    EXPECT_EQ(robot.level()->board()->model().count(), 5);

    makeLastMove(robot);
    askForSlowVideo();
    robot.pressBack();
    robot.await<Defeat>("the level is lost");
    expectNoVideo();
    // With the delay gone the video comes through. Its three moves show that the abandoned
    // requests have not spoiled later ones.
    robot.mend();
    robot.press("BtnReplay");
    robot.until("it begins anew", [&] { return robot.level() && robot.isResting() && robot.canMove(); });
    makeLastMove(robot);
    robot.press("BtnAsk");
    robot.until("the video helps", [&] { return !robot.dialogs().currentDialog() && robot.canMove(); });
    EXPECT_EQ(robot.level()->board()->model().count(), 3);

    robot.spoil("video", {.kind = Fault::SLOW, .seconds = 5});
    // Here the video is asked for through the controller while another dialog is open, so the rule
    // is tried away from the offer of moves too. Closing that dialog is what gives the video up.
    robot.open(WheelOfFortune{});
    robot.system().getController<VideoAdsController>()->showVideo(nullptr);
    robot.press("BtnClose");
    expectNoVideo();

    robot.system().getController<VideoAdsController>()->showVideo(nullptr);
    robot.system().getController<MobileController>()->mobile().socialLogOut();
    expectNoVideo();
    // Confirms that the player really was logged out, as otherwise the silence before it would
    // prove little.
    EXPECT_FALSE(robot.isLoggedIn());
}

TEST(OutOfMoves, ABrowserHasItsOwnDialogsAroundALevel) {
    Traveller robot({.isLoggedIn = true, .level = 12});
    robot.openMap();
    // This comes after the map is open, because becomeBrowser loads the two dialog packs and then
    // switches the device, which stays switched until it is initialized again.
    robot.becomeBrowser({"PopupLevelStartAll", "PopupPrefailLoseVictoryRate"},
                        {"GameFieldPack", "CommonElements", "CommonElementsBox", "HeroSkins"});
    robot.dialogs().show(EnterLevel{12});
    robot.await<EnterLevel>("the level is offered");
    EXPECT_TRUE(robot.isInWindow("PopupLevelStart"));
    robot.closeDialogs();
    // Only the dialogs' packs were loaded for the browser, so the map and the level are entered as
    // on a phone. The switch back comes before the last move, so that the offer is built as a
    // browser's.
    Device::initialize(true);
    beginLevel(robot);
    Device::initialize(false);
    makeLastMove(robot);
    EXPECT_TRUE(robot.isInWindow("PopupPrefail"));
    robot.press("BtnClose");
    robot.await<Defeat>("the level is lost");
    EXPECT_EQ(robot.errors(), "");
    // The log is searched as well as the errors, so that a part missing from a browser's dialog is
    // noticed even if it is only logged.
    EXPECT_FALSE(robot.logged.has("Cannot get child"));
}
