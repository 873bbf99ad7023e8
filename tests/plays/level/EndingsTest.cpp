// The ways in which a level is lost, in the real program.
#include "plays/level/Veteran.h"

// The bomb's timer is 1, so the single move made by score() runs it out. The offer of more turns
// comes first, and the bomb goes off only when that is declined.
TEST(LevelEndings, ABombThatIsNotDefusedGoesOffBeforeTheDefeat) {
    Veteran robot;
    Json level = Veteran::practice();
    level["entities"][5][0] = {{"type", 0}, {"subType", GemSubType::TIMER_BOMB}, {"timer", 1}};
    robot.addPractice(level);
    robot.begin(Veteran::PRACTICE);
    robot.score();
    robot.until("more turns are offered", [&] { return robot.sees<OutOfMoves>(); });
    EXPECT_STREQ(robot.dialogs().currentDialog()->request().arguments<OutOfMoves>().offer, "plus5_oil_bomb");

    robot.press("BtnClose");
    robot.until("the offer has gone", [&] { return !robot.dialogs().currentDialog(); });
    // The time is taken from the game's own clock once the offer has closed, so the closing itself
    // does not count towards the two seconds.
    const double declined = robot.system().clock().now();
    robot.until("the level is lost", [&] { return robot.dialogs().checkShowing<Defeat>(); });
    EXPECT_GT(robot.system().clock().now() - declined, 2) << "a second before the blast and one after it";
    EXPECT_EQ(robot.errors(), "");
}

// Four gems of four different types on a board of two by two can never make a match, whichever are
// swapped. The defeat must also name this as its reason.
TEST(LevelEndings, ABoardWithoutAnyMoveIsLostAtOnce) {
    Veteran robot;
    robot.addPractice(
        {{"cells", {{1, 1}, {1, 1}}},
         {"entities", Json::parse(R"([[{"type": 0}, {"type": 1}], [{"type": 2}, {"type": 3}]])")}});
    robot.game().startGame(Veteran::PRACTICE);
    robot.until("the level is lost", [&] { return robot.sees<Defeat>(); });
    EXPECT_TRUE(robot.dialogs().currentDialog()->request().arguments<Defeat>().isOverCombination);
    EXPECT_TRUE(robot.logged.has("gameFieldModel_GAME_NO_COMBINATIONS"));
}

// The player asks to leave while the arrow that wins the level is on its way.
TEST(LevelEndings, AWonLevelCantBeLeftAsLost) {
    Veteran robot;
    robot.addPractice({{"id", 9}, {"objectives", {{{"type", 0}, {"requirementCount", 1}}}}});
    robot.begin(9);
    robot.press("BtnBoostersBow");
    robot.touch({0, 0});
    // The first button lets the arrow fly; the other two ask to leave before it lands.
    for (const char* button : {"BtnAccept", "BtnSettings", "BtnExit"})
        robot.press(button);
    robot.until("the map is there", [&] {
        // This is checked at each look while waiting, so a dialog that shows only for a moment is
        // noticed too.
        EXPECT_FALSE(robot.dialogs().checkShowing<LeaveLevel>());
        return robot.screens().shows<Lobby>() && robot.isResting();
    });
    EXPECT_TRUE(robot.game().isLastLevelWon());
}
