// Guns and witch guns at the end of a turn.
#include "Play.h"
#include "QuietView.h"
#include "match3/board/gems/MatchDataVO.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/mechanics/obstacles/GunsActivateCommand.h"
#include "match3/mechanics/obstacles/WitchGunsActivateCommand.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// Angles in degrees for GemDetails, not to be mixed up with the DirectionType values that
// aimDirection() returns.
constexpr int RIGHT = 90;
constexpr int LEFT = 270;

// Replaces the details of the gem as a whole. It works on the level, so it has to be called before
// the board is built from it.
void arm(FieldEditorVO& level, int cell, GemDetails details) {
    level.screens[0].gems[cell]->details = std::make_shared<GemDetails>(std::move(details));
}

// The cell must hold a gun: an empty cell is not checked for, and any other gem makes the cast
// throw.
BaseGunGemModel& gunAt(GameFieldModel& board, int cell) {
    return dynamic_cast<BaseGunGemModel&>(*board.cells()[cell]->gem());
}

// Fills the gun with one match, by passing a booster count equal to its maximum charge.
void charge(BaseGunGemModel& gun) {
    MatchDataVO data;
    data.booster.emplace(MatchDataVO::Booster{}).count = gun.getMaxChargeCount();
    gun.matchMeBy(data);
}

}

TEST(Guns, HitEverythingAheadThatAShotCanHurt) {
    struct Case {
        const char* before;
        const char* after;
    };
    // The gun at cell 0 shoots right and the shot runs to the end of its row. Reeds, grids and
    // layers take the hit in place of what they cover, so O= becomes O and S2 becomes S1. Gems
    // such as L or 50 are not hurt but do not stop the shot either, which still reaches G behind
    // them. Other rows stay as they are, and a gun with nothing ahead shoots all the same.
    const Case cases[] = {
        {"42 R # O S2 S", "42 . # . S1 ."},
        {"42 R~ O= 51 51~ Y", "42 R O 51 51 ."},
        {"42 L 10 18 17 50 G", "42 L 10 18 17 50 ."},
        {"42 44 C2 P2 G", "42 . C1 P1 ."},
        {"42 R- R\nO  O Y", "42 . .\nO  O Y"},
        {"42 R\nO  26", "42 .\nO  26"},
        {"42", "42"},
    };
    for (const Case& one : cases) {
        FieldEditorVO level = levelFromText(one.before);
        arm(level, 0, {.angle = RIGHT, .colors = {{1, 2}}});
        const auto board = boardFromLevel(level);
        EXPECT_FALSE(play<GunsActivateCommand>(*board)) << "nothing is charged";
        charge(gunAt(*board, 0));
        EXPECT_TRUE(board->gunsController().hasActivatedGuns());
        EXPECT_TRUE(play<GunsActivateCommand>(*board));
        EXPECT_EQ(toText(*board), one.after);
        const BaseGunGemModel& gun = gunAt(*board, 0);
        // No trace of the shot may remain, or the gun would shoot again or stay reserved in the
        // next search.
        EXPECT_FALSE(gun.activated || gun.combinationReserved || board->gunsController().hasActivatedGuns());
        // Back at the 2 that its colour entry asks for.
        EXPECT_EQ(gun.chargeCount(), 2);
    }
}

TEST(Guns, TheLastOneChargedShootsFirstAndSetsOffTheNext) {
    FieldEditorVO level = levelFromText("42 R 42 42 O 42");
    for (int cell : {0, 2, 3, 5})
        arm(level, cell, {.angle = cell == 0 || cell == 3 ? RIGHT : LEFT, .colors = {{1, 2}}});
    // The goal of 10 is above the four shots to come, so the counts are not cut off by reaching
    // it.
    level.screens[0].objectives = {{.type = GemTypes::GUN_BULLET, .objectiveCount = 10}};
    const auto board = boardFromLevel(level);
    std::vector<int> shots;
    std::vector<Listener> listeners;
    for (int cell : {0, 2, 3, 5})
        listeners.push_back(
            gunAt(*board, cell).on(BaseGunGemModel::SHOOT, [&, cell] { shots.push_back(cell); }));
    charge(gunAt(*board, 0));
    charge(gunAt(*board, 3));
    QuietView view;
    Play play(*board, &view);
    EXPECT_TRUE(play.run(std::make_shared<GunsActivateCommand>()));
    EXPECT_NEAR(play.clock.now(), 4 * GunsActivateCommand::NEXT_GUN_DELAY, 0.01)
        << "the player sees each shot";
    // The one at 5 hits that at 2 through the one that has shot already.
    EXPECT_THAT(shots, ElementsAre(3, 5, 2, 0));
    EXPECT_EQ(toText(*board), "42 . 42 42 . 42");
    EXPECT_EQ(board->objectives()[0]->currentCount(), 4);
    EXPECT_EQ(board->objectives()[0]->visualCount(), 4);
    EXPECT_EQ(board->context().gunPriority, 0);
}

TEST(Guns, HurtABossByATwentiethOfItsLifeButAlwaysAtLeastByOne) {
    // The loss is a twentieth rounded down: 99 / 20 gives 4 and leaves 95. For a life of 5 it
    // would be zero and is raised to 1.
    for (const auto& [life, left] : {std::pair{99, 95}, {20, 19}, {5, 4}}) {
        FieldEditorVO level = levelFromText("42 R");
        arm(level, 0, {.angle = RIGHT, .colors = {{1, 2}}});
        level.levelType = LevelType::ERA_OF_TRANSITION;
        level.boss = BossRecord{.health = life, .hits = {GemTypes::GUN_BULLET}};
        const auto board = boardFromLevel(level);
        charge(gunAt(*board, 0));
        play<GunsActivateCommand>(*board);
        EXPECT_EQ(board->bossLevelModel()->life(), left);
    }
}

TEST(Guns, AShotThatNeverEndsIsGivenUp) {
    // Never completes, so the command has to get past it by its own time limit.
    class Endless : public BaseGameCommand {
        void executeExt() override {}
    };
    FieldEditorVO level = levelFromText("42 R\n42 O");
    arm(level, 0, {.angle = RIGHT, .colors = {{1, 2}}});
    arm(level, 2, {.angle = RIGHT, .colors = {{1, 2}}});
    const auto board = boardFromLevel(level);
    int errors = 0;
    board->context().log = [&](LogLevel level, auto, auto) { errors += level == LogLevel::Error; };
    charge(gunAt(*board, 0));
    charge(gunAt(*board, 2));
    Play play(*board);
    play.session.makePlayback = [] { return std::make_shared<Endless>(); };
    EXPECT_TRUE(play.run(std::make_shared<GunsActivateCommand>()));
    // One error for each gun: after the first is given up, the second still gets its turn and its
    // own delay.
    EXPECT_EQ(errors, 2);
    EXPECT_NEAR(play.clock.now(), 2 * GunsActivateCommand::DEADLOCK_DELAY, 0.1);
    EXPECT_TRUE(play.combinations.currentCombinations().empty());
    // A shot that is given up hurts nothing and leaves no combination behind.
    EXPECT_EQ(toText(*board), "42 R\n42 O");
}

TEST(Guns, AreInOrderAfterARunThatWasCutShort) {
    FieldEditorVO level = levelFromText("42 R\n42 O");
    arm(level, 0, {.angle = RIGHT, .colors = {{1, 2}}});
    arm(level, 2, {.angle = RIGHT, .colors = {{1, 2}}});
    const auto board = boardFromLevel(level);
    charge(gunAt(*board, 0));
    charge(gunAt(*board, 2));
    QuietView view;
    Play play(*board, &view);
    play.queue.addCommandToQueue(std::make_shared<GunsActivateCommand>());
    // Cuts the command off after the gun at 2, charged last, has begun and before the gun at 0 has
    // had its turn.
    play.queue.clearCurrentQueue();
    play.clock.advance(10);
    // The shot already under way still takes effect, and its gun is reset like after a normal
    // turn.
    EXPECT_EQ(toText(*board), "42 R\n42 .");
    EXPECT_FALSE(gunAt(*board, 2).activated);
    EXPECT_EQ(gunAt(*board, 2).chargeCount(), 2);
    EXPECT_TRUE(gunAt(*board, 0).activated);
    // The gun at 0 kept its charge, so a new command picks it up.
    EXPECT_TRUE(play.run(std::make_shared<GunsActivateCommand>()));
    EXPECT_EQ(toText(*board), "42 .\n42 .");
}

TEST(Guns, TurnUntilSomethingLiesAhead) {
    FieldEditorVO level = levelFromText("R . .\n. 42 O\n. 42 .");
    arm(level, 4, {.rotatable = true, .colors = {{1, 2}}});
    arm(level, 7, {.rotatable = false, .colors = {{1, 2}}});
    const auto board = boardFromLevel(level);
    GunEntitiesController& guns = board->gunsController();
    std::vector<int> aims;
    for (int turn = 0; turn < 4; ++turn) {
        for (const auto& gun : guns.guns())
            guns.rotateGun(*gun);
        aims.push_back(gunAt(*board, 4).aimDirection());
    }
    // The gun at 4 starts facing up and turns clockwise past empty cells: O on the right, the
    // other gun below, R at the upper left, then O again. A gun therefore counts as something
    // ahead.
    EXPECT_THAT(aims, ElementsAre(DirectionType::RIGHT, DirectionType::DOWN, DirectionType::UP_LEFT,
                                  DirectionType::RIGHT));
    EXPECT_EQ(gunAt(*board, 7).aimDirection(), DirectionType::UP);
}

TEST(WitchGuns, CoverWhatTheirBulletCan) {
    struct Case {
        BulletRecord bullet;
        const char* before;
        const char* after;
    };
    // A bullet brings its targets up to a level and does not add to it: with grid 2 both R and O=
    // end with two grids, and with stone 3 S1 becomes S3 while S4 keeps its four. Reeds skip gems
    // under a grid but do cover one with a bug. The sewn bullet turns R into its colour 4, which
    // is B. An unknown kind changes nothing and counts as no shot.
    const Case cases[] = {
        {{"grid", 2}, "44 R 51 L O= C Y~ S 26 #", "44 R== 51== L O== C Y~ S 26 #"},
        {{"reed", 0}, "44 R O- C Y= G& S V~", "44 R~ O- C Y= G&~ S V~"},
        {{"stone", 3}, "44 R O2 S1 S4 Y=", "44 S3 O2 S3 S4 Y="},
        {{"patch", 2}, "44 R O2 P1 P3 Y= 51", "44 P2 O2 P2 P3 Y= 51"},
        {{"sewn", 2, {4}}, "44 R O2 S 51", "44 B2 O2 S 51"},
        {{"pearls", 2}, "44 R", "44 R"},
    };
    for (const Case& one : cases) {
        FieldEditorVO level = levelFromText(one.before);
        arm(level, 0, {.angle = RIGHT, .period = 2, .bullets = {one.bullet}});
        const auto board = boardFromLevel(level);
        GunEntitiesController& guns = board->gunsController();
        // Each call counts one turn, so with a period of 2 the gun is due after the second.
        guns.recalculateWitchGunPeriod();
        EXPECT_FALSE(play<WitchGunsActivateCommand>(*board)) << "its time has not come";
        guns.recalculateWitchGunPeriod();
        // Compares the texts and not the pointers, because one side is a string_view.
        const bool shoots = std::string_view(one.before) != one.after;
        EXPECT_EQ(play<WitchGunsActivateCommand>(*board), shoots);
        EXPECT_EQ(toText(*board), one.after);
    }
}

TEST(WitchGuns, TurnToTheNextDirectionWithTargetsAndMaySewLabelsOn) {
    FieldEditorVO level = levelFromText("R  R  S\n"
                                        "O  44 .\n"
                                        "S  #  S");
    arm(level, 4, {.rotatable = true, .period = 1, .bullets = {{"sewn_label", 1, {4}}}});
    const auto board = boardFromLevel(level);
    board->gunsController().recalculateWitchGunPeriod();
    EXPECT_TRUE(play<WitchGunsActivateCommand>(*board));
    // The gun faces up at first and looks for a target from the next direction on, so R above it
    // is left alone. Going clockwise, the stones, the empty cell and # offer none, and the first
    // target is O on the left.
    EXPECT_EQ(toText(*board), "R  R  S\nB1 44 .\nS  #  S");
    EXPECT_EQ(gunAt(*board, 4).aimDirection(), DirectionType::LEFT);
    const BaseGemModel& sewn = *board->cells()[3]->gem();
    EXPECT_TRUE(sewn.hasLabel() && !sewn.movable && !sewn.canJump);
}

TEST(Guns, AShotPressesADoorButtonAndTheGunTurnsOnlyAfterIt) {
    FieldEditorVO level = levelFromText("42 26 R\n"
                                        "O  G  Y");
    arm(level, 0, {.rotatable = true, .angle = RIGHT, .colors = {{1, 2}}});
    arm(level, 1, {.doorButtonConfig = {{4, 9}}});
    const auto board = boardFromLevel(level);
    BaseGunGemModel& gun = gunAt(*board, 0);
    // Has no effect yet, as the gun has not shot.
    board->gunsController().rotateShootedGuns(gun);
    EXPECT_EQ(gun.angleDegree(), RIGHT);
    charge(gun);
    play<GunsActivateCommand>(*board);
    EXPECT_TRUE(board->cells()[1]->gem()->activated) << "however many matches it still wanted";
    // The button does not stop the shot, which goes on to R.
    EXPECT_FALSE(board->cells()[2]->gem());
    // Having shot, the gun takes no new charge at this point, before it has been turned.
    EXPECT_FALSE(gun.isCanCharge());
    board->gunsController().rotateShootedGuns(gun);
    // The next direction clockwise from right, where G lies.
    EXPECT_EQ(gun.aimDirection(), DirectionType::DOWN_RIGHT);
}
