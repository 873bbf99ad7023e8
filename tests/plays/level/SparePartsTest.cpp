// What the level's rooms offer, though nothing in the game calls it yet.
#include "plays/level/Veteran.h"

#include "framework/motion/BezierCurve.h"
#include "game/boosters/BoosterCommands.h"
#include "game/screen/BoardControls.h"
#include "game/tutorial/HelpArrow.h"
#include "platform/display/Bitmap.h"

// Tries parts directly or through their controllers: curves are computed and drawn on a small
// bitmap, a hand is led along its points, and a level and a lamp are started by calls where other
// plays press buttons.
TEST(SpareParts, ACurveOfAnyDegreeRunsFromItsFirstPointToItsLast) {
    const BezierCurve curve{{{0, 0}, {0, 8}, {8, 8}, {8, 0}}};
    // Two steps give three points. Halfway, x is (0 + 3*0 + 3*8 + 8) / 8 = 4 and y is (0 + 3*8 +
    // 3*8 + 0) / 8 = 6.
    EXPECT_EQ(curve.getCurvePoints(2), (std::vector<Point>{{0, 0}, {4, 6}, {8, 0}}));
}

TEST(SpareParts, ACurveAndItsEnvelopeAreDrawnWhereTheyRun) {
    const BezierCurve curve{{{2, 2}, {2, 18}, {18, 18}, {18, 2}}};
    Bitmap paper(20, 20);
    // Four bytes make a pixel and the last one is tested, so (10, 14) looks at byte 4 * 290 + 3 =
    // 1163.
    const auto isInked = [&](int x, int y) { return paper.pixels()[4 * (20 * y + x) + 3] > 0; };
    curve.draw(paper, 16);
    // Halfway the curve is at (10, 14). (10, 18) lies on the line between its two inner points,
    // which only the envelope reaches.
    EXPECT_TRUE(isInked(10, 14));
    EXPECT_FALSE(isInked(10, 18));
    curve.drawCurveEnvelope(paper, 0.5);
    EXPECT_TRUE(isInked(10, 18));
}

TEST(SpareParts, AHandWalksOnWhenItIsShownAgainAndGoesAfterItsLastPoint) {
    Veteran robot;
    robot.practise();
    HelpArrow hand(robot.level()->controls().pictures()->getTexture("BgArrowTutorial"), 64);
    hand.setPath({{100, 100}, {200, 100}});
    hand.setVisible(false);
    robot.stage.wait(2);
    EXPECT_FALSE(hand.visible());
    hand.setVisible(true);
    robot.stage.wait(2);
    EXPECT_TRUE(hand.visible());

    hand.setPoints({{100, 100}, {400, 100}});
    // The first call leads to the second point. The next one finds none left and hides the hand.
    hand.nextPoint();
    EXPECT_TRUE(hand.visible());
    hand.nextPoint();
    EXPECT_FALSE(hand.visible());
}

TEST(SpareParts, TheFirstLevelIsStartedWithoutAScreen) {
    Veteran robot(RobotSetup{.isLoggedIn = true});
    // Counted beforehand, so that calls made while logging in do not matter.
    const size_t before = robot.calls("level/start").size();
    robot.game().firstStartGame(Json::array());
    robot.stage.wait(1);
    EXPECT_EQ(robot.calls("level/start").size(), before + 1);
    EXPECT_EQ(robot.game().lastLevelPlayed(), 1);
}

TEST(SpareParts, ALampThatNobodyWatchesOverActsAtATouch) {
    Veteran robot;
    robot.practise();
    const auto bombs = [&] {
        return std::ranges::count_if(robot.board().cells(), [](const auto& cell) {
            return cell->gem() && cell->gem()->subType() > 0;
        });
    };
    robot.system().getController<TQSwapGamePlayController>()->runBoosterOrSkillCommand(
        BoosterTypes::BOOSTER_MAGIC_LAMP);
    robot.stage.wait(0.3);
    robot.touch({2, 1});
    robot.until("three gems are bombs", [&] { return bombs() == 3; }, 6);
}
