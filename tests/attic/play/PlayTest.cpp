// What boosters, skills and lessons could do besides.
#include "attic/play/Boosters.h"
#include "attic/play/Lessons.h"
#include "attic/play/Skills.h"
#include "plays/level/Veteran.h"

#include "game/screen/BoardControls.h"
#include "game/skills/PigSkillAnimations.h"
#include "game/tutorial/GameFieldTutorial.h"
#include "match3/board/gems/BaseGunGemModel.h"

TEST(SpareParts, TheBowChargesAGunToTheFull) {
    Veteran robot;
    robot.begin(26);
    // Serves both as the test in the search and as the way to the gun afterwards: any other gem,
    // or none, gives a null pointer, which counts as no match.
    const auto gunIn = [](const auto& cell) { return dynamic_cast<BaseGunGemModel*>(cell->gem()); };
    const auto& cells = robot.board().cells();
    const auto cell = std::ranges::find_if(cells, gunIn);
    // Ends the test here if the level has no gun, because the iterator is dereferenced next.
    ASSERT_NE(cell, cells.end());
    laterBoosters::shotGun(**cell);
    EXPECT_TRUE(gunIn(*cell)->isCharged());
}

TEST(SpareParts, ALessonTellsOfItsSecondStepAndOfItsEnd) {
    Veteran robot;
    robot.begin(1);
    std::string told;
    // Clears away the lesson that came with the level and sets the step back, so the new lesson
    // starts from its beginning.
    robot.lessons().destroyTutorial();
    robot.board().currentTutorialStep = 0;
    robot.lessons().createTutorial(std::make_shared<GameFieldTutorial>(robot.lessons(), *robot.level()));
    // Made after the lesson exists and before it is activated, so it can't miss a step. It is also
    // declared after the text that its callbacks write to and so is destroyed before it.
    const LessonFollower follower(robot.lessons(), [&] { told += "second "; }, [&] { told += "end"; });
    robot.lessons().activateTutorial();
    EXPECT_EQ(told, "");
    robot.learn();
    robot.learn();
    // Two learned steps give each message once and in this order; activating alone told nothing.
    EXPECT_EQ(told, "second end");
}

TEST(SpareParts, TheBoostersMoveIntoOtherPlaces) {
    Veteran robot;
    robot.practise();
    const auto places = std::make_shared<Container>(), place = std::make_shared<Container>();
    place->setName("ContainerBooster_1");
    places->add(place);
    BoosterPanel& panel = robot.level()->controls().boosterPanel();
    laterBoosters::rebuildInto(panel, *places);
    ASSERT_EQ(place->count(), 1);
    // Moved out of place on purpose: without this the check below couldn't tell whether
    // resetHeight() did anything.
    place->at(0)->setY(40);
    laterBoosters::resetHeight(panel);
    EXPECT_EQ(place->at(0)->position(), Point{});
}

TEST(SpareParts, TheBoosterPanelChangesTheBoosterInHand) {
    Veteran robot;
    robot.practise();
    // Takes the bow first, so the next call has to exchange one booster for another and not just
    // pick one up.
    robot.press("BtnBoostersBow");
    BoosterPanel& panel = robot.level()->controls().boosterPanel();
    // The position is dereferenced unchecked, which requires the mirror to be on the panel in this
    // level.
    laterBoosters::switchAt(panel, *panel.getBoosterButtonPositionByID(BoosterTypes::BOOSTER_MAGIC_MIRROR));
    robot.stage.wait(0.5);
    // Compares addresses: the booster in hand must be the very object that the controller keeps,
    // not an equal one.
    EXPECT_EQ(robot.boosters().currentBooster(),
              &robot.boosters().getBoosterByID(BoosterTypes::BOOSTER_MAGIC_MIRROR));
}

TEST(SpareParts, ThePigsLightsAndACursorLeaveNothingBehind) {
    Veteran robot;
    robot.practise("pig");
    const BoardControls& controls = robot.level()->controls();
    Container& layer = *robot.system().dialogsLayer();
    // Counted before any of the helpers exists, as the measure for the end.
    const int before = layer.count();
    {
        // The lights, the freeze and the cursor live until the end of this block, which destroys
        // them in reverse order. Whatever they have put on the layer has to go with them.
        const laterSkills::ColourLights lights(controls.pictures(), *robot.level()->board()->view(),
                                               robot.cellAt({2, 1}).gem()->type());
        PigUsefulSkillAnimation freeze(controls);
        freeze.update(5);
        robot.stage.wait(1.5);
        freeze.playIceActive();
        laterSkills::CursorHelper cursor(controls.pictures(), layer, "BgArrowTutorial");
        cursor.moveCursor({300, 300});
        robot.stage.wait(0.3);
        robot.look("spare_parts");
        // Without this the equal counts at the end would prove nothing, since the helpers might
        // never have shown themselves.
        EXPECT_GT(layer.count(), before);
    }
    // The rest may take a moment to leave the layer, so the count is compared after a second and
    // not right after the block.
    robot.stage.wait(1);
    EXPECT_EQ(layer.count(), before);
    robot.play(1);
    // One move fewer than at the start: the board still takes a move after all these effects.
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1);
}

TEST(SpareParts, AGemSpinsUntilItIsStopped) {
    Veteran robot;
    robot.practise();
    TQGameFieldView& field = *robot.level()->board()->view();
    const auto gem = field.getEntityViewByModel(*robot.cellAt({2, 1}).gem());
    laterSkills::spin(gem, field.clock(), true);
    robot.stage.wait(0.25);
    EXPECT_GT(gem->rotation(), 0);
    // The same function stops the spin and also sets the gem upright; it isn't left at the angle
    // it had reached.
    laterSkills::spin(gem, field.clock(), false);
    robot.stage.wait(0.25);
    EXPECT_EQ(gem->rotation(), 0);
}

TEST(SpareParts, TheOneBowIsHandedOutUntilItIsReleased) {
    const auto pictures = std::make_shared<AssetManagerExt>();
    const auto layer = std::make_shared<Container>();
    const auto bow = laterBoosters::theOnly<BoosterBowView>(pictures, *layer);
    EXPECT_EQ(laterBoosters::theOnly<BoosterBowView>(pictures, *layer), bow);
    // Until this call each request got the same bow. Releasing it makes the next request create
    // another one.
    bow->release();
    EXPECT_NE(laterBoosters::theOnly<BoosterBowView>(pictures, *layer), bow);
}
