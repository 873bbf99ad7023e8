// What is seen of boosters and charges over a real level, and that nothing of it stays behind.
#include "plays/level/Veteran.h"

#include "game/boosters/BoosterCommands.h"
#include "game/screen/BoardControls.h"

TEST(BoosterPuppets, GoWhenTheirBoosterIsPutBackOrHasActed) {
    Veteran robot;
    robot.practise();
    const Container& layer = *robot.system().underDialogsLayer();
    // Counted once, before all six rounds of three boosters and two endings, so a puppet left
    // behind by one round also shows in the later ones.
    const int before = layer.count();
    for (const char* button : {"BtnBoostersBow", "BtnBoostersMirror", "BtnBoostersLamp"})
        for (const char* ending : {"BtnCancel", "BtnAccept"}) {
            robot.press(button);
            robot.touch({2, 2});
            EXPECT_EQ(layer.count(), before + 1) << button;
            robot.press(ending);
            robot.rest();
            robot.stage.wait(1);
            EXPECT_EQ(layer.count(), before) << button << ", " << ending;
        }
    EXPECT_EQ(robot.errors(), "");
}

TEST(BoosterPuppets, CanHideUnderDialogsAndAMirrorMaySwirlInTheGemsColour) {
    Veteran robot;
    robot.practise();
    const Pack& pictures = robot.level()->controls().pictures();
    // A small drawing is put in place before the booster runs. In its animGreen move the size of
    // the swirl goes from 1 to 3.
    pictures->addObject("AnimBoosterMirror_skeleton", Json::parse(R"({"puppets": [
        {"name": "AnimBoosterMirror", "parts": [{"name": "AnimBoosterKestrimGravity"}],
         "moves": {"AnimMirrorEmerging": {}, "AnimMirrorHover": {}}},
        {"name": "AnimBoosterKestrimGravity", "parts": [{"name": "swirl", "pictures": ["mirror_back"]}],
         "moves": {"animGreen": {"swirl": {"size": [[0, 1], [0.1, 3]]}}}}]})"));
    const auto mirror = std::dynamic_pointer_cast<AbstractBoosterCommand>(
        robot.system().getController<TQSwapGamePlayController>()->runBoosterOrSkillCommand(
            BoosterTypes::BOOSTER_MAGIC_MIRROR));
    robot.stage.wait(0.3);
    // The puppet was added last, so it is the last child of the layer.
    const DisplayObject& puppet = *robot.system().underDialogsLayer()->children().back();
    const float width = puppet.width();
    robot.touch({0, 3}); // a clover
    // A threefold swirl passes twice the old width with room to spare, while a puppet that ignores
    // the gem's colour stays as it was.
    EXPECT_GT(puppet.width(), 2 * width);

    mirror->hideUnderDialogs();
    robot.dialogs().show(BuyBooster{});
    robot.until("a dialog is there", [&] { return robot.sees<BuyBooster>(); });
    // hideUnderDialogs() was called while no dialog was open, and it must go on working: the
    // puppet goes when one comes and returns when it closes.
    EXPECT_FALSE(puppet.visible());
    robot.closeDialogs();
    EXPECT_TRUE(puppet.visible());
}

TEST(ChargeSparks, FillTheButtonWhenTheyArrive) {
    Veteran robot;
    robot.save({{"color_skills", {{"3", 270}, {"4", 268}}}}); // the girl's second skill lacks two apples
    robot.practise("girl");
    const DisplayObject& plus = *robot.partOfLevel("SpellPers.ItemSpell2.ContainerBtnAddSkill");
    robot.score();
    // The skill counts as charged before the button shows it: 268 + 2 = 270 is reached at once,
    // but the plus stays until the sparks arrive.
    robot.until("the skill is charged",
                [&] { return !robot.skills().cantUseSkill(HeroTypes::USEFUL_SKILL); });
    robot.stage.wait(0.15);
    robot.look("sparks");
    // If the plus were already hidden here, the button would have filled ahead of its sparks.
    EXPECT_TRUE(plus.visible());
    robot.until("the button is full", [&] { return !plus.visible(); }, 2);
}
