// What the level's rooms offer, though nothing in the game calls it yet.
#include "plays/level/Veteran.h"

#include "framework/motion/BezierCurve.h"
#include "game/boosters/BoosterCommands.h"
#include "game/screen/BoardControls.h"
#include "game/skills/PigSkillAnimations.h"
#include "game/skills/PigSkills.h"
#include "game/skills/SkillAnimations.h"
#include "game/tutorial/GameFieldTutorial.h"
#include "match3/board/gems/BaseGunGemModel.h"
#include "platform/display/Bitmap.h"

TEST(SpareParts, ACurveOfAnyDegreeRunsFromItsFirstPointToItsLast) {
    const BezierCurve curve{{{0, 0}, {0, 8}, {8, 8}, {8, 0}}};
    EXPECT_EQ(curve.getCurvePoints(2), (std::vector<Point>{{0, 0}, {4, 6}, {8, 0}}));
}

TEST(SpareParts, ACurveAndItsEnvelopeAreDrawnWhereTheyRun) {
    const BezierCurve curve{{{2, 2}, {2, 18}, {18, 18}, {18, 2}}};
    Bitmap paper(20, 20);
    const auto isInked = [&](int x, int y) { return paper.pixels()[4 * (20 * y + x) + 3] > 0; };
    curve.draw(paper, 16);
    EXPECT_TRUE(isInked(10, 14));
    EXPECT_FALSE(isInked(10, 18));
    curve.drawCurveEnvelope(paper, 0.5);
    EXPECT_TRUE(isInked(10, 18));
}

TEST(SpareParts, TheBowChargesAGunToTheFull) {
    Veteran robot;
    robot.begin(26);
    const auto gunIn = [](const auto& cell) { return dynamic_cast<BaseGunGemModel*>(cell->gem()); };
    const auto& cells = robot.board().cells();
    const auto cell = std::ranges::find_if(cells, gunIn);
    ASSERT_NE(cell, cells.end());
    MagicBowBoosterCommand::shotGun(**cell);
    EXPECT_TRUE(gunIn(*cell)->isCharged());
}

TEST(SpareParts, ALessonTellsOfItsSecondStepAndOfItsEnd) {
    Veteran robot;
    robot.begin(1);
    std::string told;
    robot.lessons().destroyTutorial();
    robot.board().currentTutorialStep = 0;
    robot.lessons().createTutorial(std::make_shared<GameFieldTutorial>(
        robot.lessons(), *robot.level(), [&] { told += "second "; }, [&] { told += "end"; }));
    robot.lessons().activateTutorial();
    EXPECT_EQ(told, "");
    robot.learn();
    robot.learn();
    EXPECT_EQ(told, "second end");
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
    hand.nextPoint();
    EXPECT_TRUE(hand.visible());
    hand.nextPoint();
    EXPECT_FALSE(hand.visible());
}

TEST(SpareParts, TheFirstLevelIsStartedWithoutAScreen) {
    Veteran robot(RobotSetup{.isLoggedIn = true});
    const size_t before = robot.calls("level/start").size();
    robot.game().firstStartGame(Json::array());
    robot.stage.wait(1);
    EXPECT_EQ(robot.calls("level/start").size(), before + 1);
    EXPECT_EQ(robot.game().lastLevelPlayed(), 1);
}

TEST(SpareParts, TheBoostersMoveIntoOtherPlaces) {
    Veteran robot;
    robot.practise();
    const auto places = std::make_shared<Container>(), place = std::make_shared<Container>();
    place->setName("ContainerBooster_1");
    places->add(place);
    BoosterPanel& panel = robot.level()->controls().boosterPanel();
    panel.rebuildInto(*places);
    ASSERT_EQ(place->count(), 1);
    place->at(0)->setY(40);
    panel.resetHeight();
    EXPECT_EQ(place->at(0)->position(), Point{});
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

TEST(SpareParts, ThePigsFirstGemSpinsUntilItIsStopped) {
    Veteran robot;
    robot.practise("pig");
    const auto skill = std::dynamic_pointer_cast<PigsDestroySkillCommand>(
        robot.system().getController<TQSwapGamePlayController>()->runBoosterOrSkillCommand("pig_1"));
    ASSERT_TRUE(skill);
    robot.stage.wait(0.3);
    robot.touch({2, 1});
    const auto gem = robot.level()->board()->view()->getEntityViewByModel(*robot.cellAt({2, 1}).gem());
    skill->spinStartGem(true);
    robot.stage.wait(0.25);
    EXPECT_GT(gem->rotation(), 0);
    skill->spinStartGem(false);
    robot.stage.wait(0.25);
    EXPECT_EQ(gem->rotation(), 0);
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
    robot.until(
        "three gems are bombs", [&] { return bombs() == 3; }, 6);
}
