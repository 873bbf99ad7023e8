// The offer at the end of a level's moves, in the real program.
#include "plays/map/Traveller.h"

namespace {

void runOutOfMoves(Traveller& robot) {
    robot.openMap();
    robot.press("Point_12");
    robot.await<EnterLevel>("the level is offered");
    robot.press("BtnNext");
    robot.until("the level begins", [&] { return robot.level() && robot.isResting() && robot.canMove(); });
    robot.level()->board()->model().setCount(1);
    robot.play(1);
    robot.await<OutOfMoves>("more moves are offered");
}

}

TEST(OutOfMoves, NobodyPaysForALevelThatWasGivenUp) {
    Traveller robot({.level = 12, .coins = 500});
    runOutOfMoves(robot);
    robot.look("out_of_moves");
    const Point button = robot.placeOf("BtnBuy3");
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
    robot.stage.tap(robot.placeOf("BtnBuy3"));
    robot.pressBack();
    robot.turn(720, 1280);
    robot.until("the level goes on", [&] { return !robot.dialogs().currentDialog() && robot.canMove(); });
    EXPECT_EQ(robot.me().coins(), 471);
    EXPECT_EQ(robot.level()->board()->model().count(), 5);
}
