// What the level's rooms offer, though nothing in the game calls it yet.
#include "plays/level/Veteran.h"

#include "framework/motion/BezierCurve.h"
#include "game/screen/BoardControls.h"
#include "game/skills/PigSkillAnimations.h"
#include "game/skills/SkillAnimations.h"

TEST(SpareParts, ACurveOfAnyDegreeRunsFromItsFirstPointToItsLast) {
    const BezierCurve curve{{{0, 0}, {0, 8}, {8, 8}, {8, 0}}};
    EXPECT_EQ(curve.getCurvePoints(2), (std::vector<Point>{{0, 0}, {4, 6}, {8, 0}}));
}

TEST(SpareParts, TheBoosterPanelChangesTheBoosterInHand) {
    Veteran robot;
    robot.practise();
    robot.press("BtnBoostersBow");
    BoosterPanel& panel = robot.level()->controls().boosterPanel();
    panel.switchBoosterAt(*panel.getBoosterButtonPositionByID(BoosterTypes::BOOSTER_MAGIC_MIRROR));
    robot.stage.wait(0.5);
    EXPECT_EQ(robot.boosters().currentBooster(),
              &robot.boosters().getBoosterByID(BoosterTypes::BOOSTER_MAGIC_MIRROR));
}

TEST(SpareParts, ThePigsLightsAndACursorLeaveNothingBehind) {
    Veteran robot;
    robot.practise("pig");
    const BoardControls& controls = robot.level()->controls();
    Container& layer = *robot.system().dialogsLayer();
    const int before = layer.count();
    {
        PigDestroySkillAnimation chain(controls.pictures(), *robot.level()->board()->view());
        chain.touchHover(&robot.cellAt({2, 1}));
        chain.showLights();
        PigUsefulSkillAnimation freeze(controls);
        freeze.update(5);
        robot.stage.wait(1.5);
        freeze.playIceActive();
        CursorHelper cursor(controls.pictures(), layer, "BgArrowTutorial");
        cursor.moveCursor({300, 300});
        robot.stage.wait(0.3);
        robot.look("spare_parts");
        EXPECT_GT(layer.count(), before);
        chain.clearHoverSelection();
    }
    robot.stage.wait(1);
    EXPECT_EQ(layer.count(), before);
    robot.play(1);
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1);
}
