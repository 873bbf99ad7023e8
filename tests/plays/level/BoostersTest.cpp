// Boosters and skills, used with touches in the real program.
#include "plays/level/Veteran.h"

#include "framework/dialogs/SpinnerManager.h"
#include "framework/layouts/ResizeManager.h"
#include "game/screen/BoardControls.h"
#include "hud/dialogs/SystemDialogs.h"

namespace {

using HeroTypes::DESTROY_SKILL, HeroTypes::USEFUL_SKILL;
using Cells = std::vector<CellPosition>;

// The gems come back in the order of the cells, so gems[0] belongs to the first cell asked for.
// Tests call this before the deed and keep the pointers, because afterwards the same cells may
// hold other gems or none.
std::vector<GemPtr> gemsAt(Veteran& robot, const Cells& cells) {
    std::vector<GemPtr> gems;
    for (CellPosition cell : cells)
        gems.push_back(robot.cellAt(cell).gemPtr());
    return gems;
}

// It asks the gems themselves, not the board, so it needs pointers taken by gemsAt() before the
// deed. For an empty list it is true, so a case needs at least one victim.
bool areDestroyed(const std::vector<GemPtr>& gems) {
    return std::ranges::all_of(gems, [](const GemPtr& gem) { return gem->isDestroyed(); });
}

int stockOf(Veteran& robot, const char* booster) {
    return robot.boosters().getBoosterByID(booster).amount();
}

}

// Each case aims the same booster twice on one board. The first time it is cancelled and must
// change nothing; the second time it is accepted and must destroy every listed victim.
TEST(BoostersInPlay, DestroyWhatTheyAreAimedAtAndCostNoMove) {
    const struct {
        const char *button, *id;
        Cells victims; // the first is aimed at
    } CASES[] = {
        {"BtnBoostersBow", BoosterTypes::BOOSTER_MAGIC_BOW, {{0, 2}}},
        {"BtnBoostersMirror",
         BoosterTypes::BOOSTER_MAGIC_MIRROR,
         {{0, 3}, {1, 1}, {2, 4}, {4, 0}, {4, 5}, {5, 3}}},
    };
    for (const auto& [button, id, victims] : CASES) {
        SCOPED_TRACE(button);
        Veteran robot;
        robot.practise();
        const auto gems = gemsAt(robot, victims);
        robot.press(button);
        robot.touch(victims[0]);
        robot.press("BtnCancel");
        robot.rest();
        EXPECT_FALSE(gems[0]->isDestroyed());
        // Cancelling costs nothing: both boosters are still in stock, and the accepted one below
        // brings the number from 2 to 1.
        EXPECT_EQ(stockOf(robot, id), 2);

        robot.press(button);
        robot.touch(victims[0]);
        robot.look(std::string(button) + "_aimed");
        robot.press("BtnAccept");
        // This pause is only for the picture of the booster at work. The results are read after
        // rest(), when the board has settled.
        robot.stage.wait(0.6);
        robot.look(std::string(button) + "_acts");
        robot.rest();
        EXPECT_TRUE(areDestroyed(gems));
        EXPECT_EQ(stockOf(robot, id), 1);
        // The booster came out of the stock, so the coins it would cost when bought are untouched.
        EXPECT_EQ(robot.me().coins(), 500);
        // count() goes down by one with each move, as the later tests show, so the full number
        // means that the booster was not counted as a move.
        EXPECT_EQ(robot.board().count(), Veteran::MOVES);
    }
}

// The next level would otherwise lack what this one's packs lack, and the bow hang over it.
TEST(BoostersInPlay, ABowLeavesTheScreenThoughItCantShootOrNeverEnds) {
    constexpr const char* BOW = "AnimBoosterBow_skeleton";
    // In a merge patch null removes the key, so the first bow has no BowAction at all. The second
    // keeps the action and changes nothing in it but plays, which becomes 0.
    for (const char* moves : {R"({"BowAction": null})", R"({"BowAction": {"plays": 0}})"}) {
        SCOPED_TRACE(moves);
        Veteran robot;
        robot.practise();
        const Pack& pack = robot.level()->controls().pictures();
        // This is a copy. The patched bow reaches the game only through addObject() under the same
        // name, which has to happen before the button is pressed.
        Json bow = *pack->getObject(BOW);
        bow["puppets"][0]["moves"].merge_patch(Json::parse(moves));
        pack->addObject(BOW, bow);
        const Container& layer = *robot.system().underDialogsLayer();
        const int before = layer.count();
        robot.press("BtnBoostersBow");
        robot.touch({0, 2});
        // Without this check the last comparison of the layer would also hold if the bow had never
        // appeared.
        EXPECT_GT(layer.count(), before);
        robot.press("BtnAccept");
        robot.rest();
        robot.stage.wait(2);
        EXPECT_EQ(layer.count(), before);
        // The bow is spent even though its animation was broken: 2 in stock before, 1 now.
        EXPECT_EQ(stockOf(robot, BoosterTypes::BOOSTER_MAGIC_BOW), 1);
    }
}

// The back key puts back what the player has in hand. While an item flies to its goal, the key waits.
TEST(BoostersInPlay, TheBackKeyPutsBackABoosterThatIsAimed) {
    Veteran robot;
    robot.practise();
    // The second of waiting gives a dialog time to open. Without it, the checks that none is there
    // could pass too early.
    const auto pressBack = [&] {
        robot.stage->key({.back = true});
        robot.stage.wait(1);
    };
    robot.press("BtnBoostersBow");
    robot.stage.wait(0.5);
    pressBack();
    EXPECT_EQ(robot.boosters().currentBooster(), nullptr);
    EXPECT_TRUE(robot.canMove());
    EXPECT_FALSE(robot.dialogs().currentDialog());
    // No item really flies here; the callback alone tells the game that one has started. The key
    // must then do nothing, neither now nor later by opening a dialog. Once a move has been played
    // and the board rests, the same key asks whether to leave.
    robot.board().context().callbacks.call(AnimatorCallbackManager::REQUIREMENT_FLY_START);
    pressBack();
    EXPECT_FALSE(robot.dialogs().currentDialog());
    robot.play(1);
    robot.rest();
    pressBack();
    EXPECT_TRUE(robot.sees<LeaveLevel>());
}

// The stock is saved as 0, so accepting the lamp buys it. The phone then changes its size twice
// and the back key is pressed while the lamp acts, and the player must still get what the coins
// paid for.
TEST(BoostersInPlay, ALampThatWasPaidForActsThoughThePhoneIsTurned) {
    Veteran robot;
    robot.save({{"user_boosters", {{{"booster_id", BoosterTypes::BOOSTER_MAGIC_LAMP}, {"amount", 0}}}}});
    robot.practise();
    robot.press("BtnBoostersLamp");
    robot.look("lamp_aimed");
    robot.press("BtnAccept");
    robot.stage->resizeWindow(1200, 768); // the shot that flies must find its gem's new place
    robot.stage.wait(0.3);
    robot.turn(768, 1024);
    robot.stage->key({.back = true});
    robot.stage.wait(0.4);
    robot.look("lamp_acts");
    robot.rest();
    robot.stage.wait(1);
    robot.look("lamp_done");
    EXPECT_FALSE(robot.dialogs().currentDialog());
    // The price is read from the shop item, not written down here, so the test stays right when
    // the price changes. It must be taken exactly once.
    EXPECT_EQ(robot.me().coins(), 500 - robot.boosters().itemOf(BoosterTypes::BOOSTER_MAGIC_LAMP)->price);
    EXPECT_EQ(std::ranges::count_if(robot.board().cells(),
                                    [](const CellModel* cell) {
                                        // A cell may have no gem, as the hole does, so that is
                                        // asked before the subtype.
                                        return cell->gem() && cell->gem()->subType() != GemSubType::SIMPLE;
                                    }),
              3);

    robot.press("BtnBoostersMirror");
    robot.touch({5, 0});
    robot.look("mirror_standing");
    // The accept button stands for a valid target: it is there after a gem was touched and goes
    // away when the hole is touched.
    EXPECT_TRUE(Robot::find(*robot.stage, "BtnAccept"));
    robot.touch(Veteran::HOLE);
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnAccept")) << "a hole is no target";
    // The notice comes up while the mirror is still in hand. Putting the mirror back would give
    // the player the turn, but it has to wait for the notice.
    robot.dialogs().show(Disconnected{});
    robot.until("the notice is there", [&] { return robot.isTold<Disconnected>(); });
    robot.press("BtnCancel");
    robot.stage.wait(1);
    EXPECT_FALSE(robot.canMove()) << "the next turn waits until the notice has gone";
    robot.rest();
}

// The cat's one touch at {3, 3} also takes cells 0 and 5 of its row and its column. The girl
// destroys just the three gems she touches. The pig has no touches, and that empty list chooses
// the drawing branch below.
TEST(SkillsInPlay, DestroyWhatIsChosenAndSpendTheirCharge) {
    const struct {
        const char* hero;
        Cells touches, victims;
    } CASES[] = {
        {"cat", {{3, 3}}, {{3, 3}, {0, 3}, {5, 3}, {3, 0}, {3, 5}}},
        {"girl", {{0, 0}, {3, 3}, {5, 1}}, {{0, 0}, {3, 3}, {5, 1}}},
        {"pig", {}, {{2, 1}, {2, 2}}},
    };
    for (const auto& [hero, touches, victims] : CASES) {
        SCOPED_TRACE(hero);
        Veteran robot;
        robot.practise(hero);
        const auto gems = gemsAt(robot, victims);
        robot.press("ItemSpell1");
        // The tap goes to the button within SpellPers, where the chosen skill can be put back.
        // Neither the charge nor the board may have changed when the skill is chosen again.
        robot.stage.tap(*robot.partOfLevel("SpellPers.ItemSpell1"));
        robot.rest();
        EXPECT_FALSE(robot.skills().cantUseSkill(DESTROY_SKILL)) << "a second tap puts the skill back";
        EXPECT_FALSE(robot.skills().isSkillActivated());

        robot.press("ItemSpell1");
        robot.stage.wait(0.3);
        robot.look(std::string(hero) + "_aims");
        for (CellPosition cell : touches)
            robot.touch(cell);
        if (touches.empty()) {
            robot.touch(victims[0]);
            robot.look("pig_chain");
            robot.draw({{1, 2}, {2, 2}, {2, 3}, {2, 2}}); // to a third gem, and back
        }
        robot.look(std::string(hero) + "_destroys");
        robot.rest();
        EXPECT_TRUE(areDestroyed(gems));
        EXPECT_TRUE(robot.skills().cantUseSkill(DESTROY_SKILL));
        // The buttons for boosters and skills are taken away while a skill acts, so finding both
        // again shows that the controls have come back.
        EXPECT_TRUE(Robot::find(*robot.stage, "BtnBoostersBow") && Robot::find(*robot.stage, "ItemSpell1"));
        EXPECT_EQ(robot.board().count(), Veteran::MOVES);
    }
}

// Only a finger that came down on the board draws beyond its edge. The cross lies beside the board, too.
TEST(SkillsInPlay, ATapBesideTheBoardNeverFiresThePigsChain) {
    Veteran robot;
    robot.practise("pig");
    const auto gems = gemsAt(robot, {{4, 2}, {5, 1}});
    robot.press("ItemSpell1");
    robot.stage.wait(0.3);
    robot.touch({4, 2});
    const Point edge = robot.middle({5, 1});
    // The difference of the two middles is one cell's step outwards, so this point lies 0.8 of a
    // cell past the middle of {5, 1}. With cells 100 wide that is 80 from the middle and 30
    // outside the edge. Were it taken for {5, 1}, the chain from {4, 2} would have its second gem.
    robot.stage.tap(edge + (edge - robot.middle({4, 1})) * 0.8f);
    robot.rest();
    EXPECT_FALSE(robot.skills().isSkillActivated()) << "it is put back";
    EXPECT_FALSE(gems[0]->isDestroyed() || gems[1]->isDestroyed());
    EXPECT_FALSE(robot.skills().cantUseSkill(DESTROY_SKILL)) << "the charge stays";
}

TEST(SkillsInPlay, TheCatExchangesTwoGemsThatLieApart) {
    Veteran robot;
    robot.practise("cat");
    const auto gems = gemsAt(robot, {{0, 0}, {5, 3}});
    robot.press("ItemSpell2");
    robot.touch({0, 0});
    robot.touch({5, 3});
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnBoostersBow") || Robot::find(*robot.stage, "ItemSpell1"))
        << "nothing else can be taken while the gems are on their way";
    robot.stage.wait(0.3);
    robot.look("cat_exchanges");
    robot.rest();
    EXPECT_TRUE(Robot::find(*robot.stage, "BtnBoostersBow"));
    // The cells are asked for in reverse order. If A lay at {0, 0} and B at {5, 3}, then {5, 3}
    // now holds A and {0, 0} holds B, which gives A, B again. Pointers are compared, so gems that
    // merely look alike would not do.
    EXPECT_EQ(gemsAt(robot, {{5, 3}, {0, 0}}), gems);
    EXPECT_TRUE(robot.skills().cantUseSkill(USEFUL_SKILL));
    EXPECT_EQ(robot.board().count(), Veteran::MOVES);
}

TEST(SkillsInPlay, TheGirlMendsAHole) {
    Veteran robot(1280, 720);
    robot.practise("girl");
    robot.press("ItemSpell2");
    robot.stage.wait(0.4);
    robot.look("girl_sees_holes");
    // The hole is still empty with the skill chosen, so the gem found at the end can only have
    // come after the touch.
    EXPECT_FALSE(robot.cellAt(Veteran::HOLE).gem());
    robot.touch(Veteran::HOLE);
    robot.look("girl_mends");
    robot.rest();
    robot.look("girl_mended");
    EXPECT_TRUE(robot.cellAt(Veteran::HOLE).gem());
    EXPECT_TRUE(Robot::find(*robot.stage, "BtnBoostersBow"));
    EXPECT_TRUE(robot.skills().cantUseSkill(USEFUL_SKILL));
}

// The freeze must outlive the turn of the phone, cover one scoring move and then end. The move
// made under it leaves the count at MOVES; the next one, without it, brings it to MOVES - 1.
TEST(SkillsInPlay, ThePigsFreezeTheMovesAlsoAcrossATurnOfThePhone) {
    Veteran robot;
    robot.practise("pig");
    robot.press("ItemSpell2");
    robot.stage.wait(0.7);
    robot.look("freeze");
    robot.turn(768, 1024);
    robot.until("the phone is turned", [&] { return robot.isResting() && robot.canMove(); });
    robot.look("freeze_standing");
    EXPECT_TRUE(robot.skills().isSkillActivated());
    robot.score();
    robot.stage.wait(1);
    robot.until("the freeze is over", [&] { return robot.canMove() && !robot.skills().isSkillActivated(); });
    EXPECT_EQ(robot.board().count(), Veteran::MOVES);
    EXPECT_TRUE(robot.skills().cantUseSkill(USEFUL_SKILL));
    robot.play(1);
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1);
}

TEST(SkillsInPlay, AnEmptySkillIsChargedForCoins) {
    Veteran robot;
    robot.practise("cat");
    // With no charge left, pressing the skill opens the offer instead of aiming. The test asks
    // only that coins were spent, not how many.
    robot.skills().setCurrentHeroActiveSkillsCount(DESTROY_SKILL, 0);
    robot.press("ItemSpell1");
    robot.until("the charge is offered", [&] { return robot.sees<ChargeHeroSkill>(); });
    robot.look("charge_offer");
    robot.press("BtnChargingMoney");
    robot.until("the skill is charged", [&] { return !robot.skills().cantUseSkill(DESTROY_SKILL); });
    EXPECT_LT(robot.me().coins(), 500);
}

TEST(BoostersInPlay, ShowThatTheyWaitForASilentServer) {
    Veteran robot(RobotSetup{.isLoggedIn = true, .level = 44});
    robot.save({{"user_boosters", {{{"booster_id", BoosterTypes::BOOSTER_MAGIC_BOW}, {"amount", 2}}}}});
    robot.practise();
    const auto gems = gemsAt(robot, {{0, 2}});
    robot.press("BtnBoostersBow");
    robot.touch({0, 2});
    // The request is spoiled only after aiming, just before the accept that sends it. The spinner
    // has to show while the answer is awaited and be gone when the gem is destroyed.
    robot.spoil("main/removebooster", {Fault::SILENT});
    robot.press("BtnAccept");
    robot.stage.wait(0.5);
    EXPECT_TRUE(robot.system().spinnerManager()->isShowing());
    robot.until("the booster acts", [&] { return areDestroyed(gems); }, 30);
    EXPECT_FALSE(robot.system().spinnerManager()->isShowing());
}

// First the shop is opened over an aimed bow, which must still be in hand when the shop closes.
// Then the art changes in the middle of a move, and the new view must wait until the board is
// done.
TEST(BoostersInPlay, WaitWhileThePlayerIsInTheShopAndOtherArtWaitsForTheBoard) {
    Veteran robot(RobotSetup{});
    robot.practise();
    const auto gems = gemsAt(robot, {{0, 2}});
    robot.press("BtnBoostersBow");
    robot.touch({0, 2});
    robot.press("PanelCoins.BtnAdd");
    robot.until("the shop is open", [&] { return robot.sees<CashShop>(); });
    robot.look("booster_shop");
    robot.press("BtnClose");
    robot.press("BtnAccept");
    robot.rest();
    EXPECT_TRUE(areDestroyed(gems));
    EXPECT_EQ(stockOf(robot, BoosterTypes::BOOSTER_MAGIC_BOW), 1);

    const auto before = robot.level()->viewObject();
    // value() throws if the board offers no swap, so the test then fails here and not at a later
    // wait.
    const auto swap = robot.board().availableCombinationSwap.value();
    robot.stage.drag(robot.middle(swap.first), robot.middle(swap.second));
    // The move is counted as soon as the gems match, while the board is still busy. The change of
    // quality has to fall into that time, so there is no rest() before it.
    robot.until("the gems have matched", [&] { return robot.board().count() < Veteran::MOVES; }, 2);
    robot.system().resizeManager()->dispatch(ResizeManager::QUALITY_TYPE_CHANGE);
    EXPECT_EQ(robot.level()->viewObject(), before);
    robot.until("the view is new", [&] { return robot.level()->viewObject() != before; });
    robot.rest();
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1);
}
