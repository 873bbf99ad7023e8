// What boosters and heroes do to the board.
#include "Play.h"
#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/mechanics/patterns/ChainGemMechanicPattern.h"
#include "match3/mechanics/patterns/ColorCollectorPattern.h"
#include "match3/mechanics/patterns/CreateCellPattern.h"
#include "match3/mechanics/patterns/EraseCellContentPattern.h"
#include "match3/mechanics/patterns/ExplosionPattern.h"
#include "match3/mechanics/patterns/FreezeTimeOrStepsPattern.h"
#include "match3/mechanics/patterns/GemsSwapPattern.h"
#include "match3/mechanics/patterns/GemsTransformPattern.h"
#include "match3/mechanics/patterns/SelectiveExplosionPattern.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Aims boosters' patterns at small text boards and checks which cells they choose and what they
// leave behind. A pattern works on the session inside Use: select() aims it, getTargetCells()
// lists what it would hit, and apply() or applyToCell() hits. Hits that destroy are gathered as
// combinations in that session, and after() takes those away before it reads the board as text.
// The freezing pattern works on the session's clock instead, so its tests move time forward by
// hand.
struct Use {
    explicit Use(const FieldEditorVO& level) : board(boardFromLevel(level)), play(*board) {}
    explicit Use(const char* rows) : Use(levelFromText(rows)) {}

    CellModel* at(int cell) { return board->cells()[cell]; }
    // The board once what was hit has gone.
    std::string after() {
        // This also empties the list of combinations, so a test that looks at them has to do so
        // before it calls after().
        play.run(std::make_shared<TakeAwayCommand>());
        return toText(*board);
    }

    // Must stay above play, which is built from this board and has to be destroyed before it.
    std::unique_ptr<GameFieldModel> board;
    Play play;
};

// Text alone cannot give a gun its colour, so the details are put into the level before the board
// is made from it.
FieldEditorVO withGun(const char* rows, int cell, int color) {
    FieldEditorVO level = levelFromText(rows);
    level.screens[0].gems[cell]->details = std::make_shared<GemDetails>(GemDetails{.colors = {{color, 2}}});
    return level;
}

}

TEST(ExplosionPattern, DestroysItsShape) {
    struct Case {
        ExplosionPattern::Shape shape;
        const char* after;
    };
    // The aim is cell 6, the B in row 1, column 2. The row is hit beyond the # as well, so the G
    // at its start goes. The column takes the B, strips V~ to V and leaves the L. The diagonals
    // lower S2 to S1.
    const Case cases[] = {
        {ExplosionPattern::HORIZONTAL_EXPLOSION, "R  O L  S2\n.  # .  .\nR= O V~ G"},
        {ExplosionPattern::VERTICAL_EXPLOSION, "R  O L S2\nG  # . Y\nR= O V G"},
        {ExplosionPattern::X_CROSS_EXPLOSION, "R  . L  S1\nG  # .  Y\nR= . V~ ."},
        {ExplosionPattern::CROSS_EXPLOSION, "R  O L S2\n.  # . .\nR= O V G"},
    };
    for (const Case& one : cases) {
        Use use("R  O L  S2\n"
                "G  # B  Y\n"
                "R= O V~ G");
        ExplosionPattern pattern(use.play.session, one.shape);
        EXPECT_THAT(pattern.getTargetCells(), IsEmpty()) << "nothing is aimed at";
        pattern.select(use.at(6));
        // The list itself is not needed; the call is made for what it does to the pattern before
        // apply().
        pattern.getTargetCells();
        EXPECT_TRUE(pattern.apply());
        // One aim is good for one use, so a repeated apply() reports that it did nothing.
        EXPECT_FALSE(pattern.apply());
        EXPECT_EQ(use.after(), one.after);
    }
}

TEST(ExplosionPattern, ChargesGunsAndSparesWhatIsNoTarget) {
    Use use(withGun("O 42 R 17 44 L 18 50 26", 1, 1));
    ExplosionPattern pattern(use.play.session, ExplosionPattern::HORIZONTAL_EXPLOSION);
    const auto& gun = dynamic_cast<BaseGunGemModel&>(*use.at(1)->gem());
    // Hits only the O in cell 0. The gun in cell 1 has colour 1, the same as that O, and counts
    // one charge; the explosion along the row then fills it.
    EXPECT_TRUE(pattern.applyToCell(use.at(0)));
    EXPECT_EQ(gun.chargeCount(), 1) << "a gem of its colour went beside it";
    pattern.select(use.at(2));
    pattern.getTargetCells();
    pattern.apply();
    EXPECT_TRUE(gun.isCharged());
    EXPECT_EQ(use.after(), ". 42 . 17 . L 18 50 26");
    // Cell 0 was emptied by after(), and an empty cell is refused.
    EXPECT_FALSE(pattern.applyToCell(use.at(0)));
}

TEST(SelectiveExplosionPattern, TakesPicksInTheirOrderAndNoMoreThanAllowed) {
    Use use("R S3 C3 17 51~ 18 G O");
    SelectiveExplosionPattern pattern(use.play.session, 4);
    // Cells 3 and 5 are refused, the second 2 is ignored, and 2, 1, 4 and 0 use up the limit of
    // four, so 7 comes too late. Refused and repeated picks do not count towards the limit.
    for (int cell : {3, 2, 5, 2, 1, 4, 0, 7})
        pattern.select(use.at(cell));
    EXPECT_THAT(pattern.getTargetCells(), ElementsAre(use.at(2), use.at(1), use.at(4), use.at(0)));
    pattern.apply();
    // A pick is one hit: S3 becomes S2 and 51~ loses only its cover, while R and C3 go.
    EXPECT_EQ(use.after(), ". S2 . 17 51 18 G O");
}

// A bomb among the picks reaches others, which then are gone already.
TEST(SelectiveExplosionPattern, TakesEachGemOnce) {
    Use use("R O- Y G");
    SelectiveExplosionPattern picks(use.play.session, 3);
    ChainGemMechanicPattern chain(use.play.session);
    for (int cell : {1, 0})
        picks.select(use.at(cell));
    picks.apply();
    chain.applyToCell(use.at(2));
    // The hit on cell 2 adds no second combination, because the bomb in cell 1 has already taken
    // that gem.
    EXPECT_EQ(use.play.combinations.currentCombinations().size(), 1u);
    EXPECT_EQ(use.after(), ". . . .");
}

TEST(GemsSwapPattern, KeepsTheFirstChoiceAndReplacesTheSecond) {
    Use use("R C2 S O2 42 G R= B L");
    GemsSwapPattern pattern(use.play.session);
    // The answer has two places, first and second choice, with null for one that is still open.
    const auto choose = [&](int cell) {
        pattern.select(use.at(cell));
        return pattern.getTargetCells();
    };
    // None of these may be swapped, so both places stay open after each try.
    for (int cell : {2, 3, 4, 6, 8})
        EXPECT_THAT(choose(cell), ElementsAre(nullptr, nullptr)) << cell;
    EXPECT_THAT(choose(0), ElementsAre(use.at(0), nullptr));
    EXPECT_THAT(choose(1), ElementsAre(use.at(0), use.at(1)));
    EXPECT_THAT(choose(5), ElementsAre(use.at(0), use.at(5)));
    // Choosing the first cell again keeps it and drops the second choice.
    EXPECT_THAT(choose(0), ElementsAre(use.at(0), nullptr));
    EXPECT_FALSE(pattern.apply()) << "nothing matches";
}

TEST(GemsTransformPattern, MakesBombsOfTwoKindsInTurnWhereThereAreEnoughGems) {
    // This board lacks only the last B of the one below. With too few suitable gems the pattern
    // names none at all, instead of making fewer bombs.
    Use few("R O& S R- Y1 G~");
    EXPECT_THAT(GemsTransformPattern(few.play.session).getTargetCells(), IsEmpty());

    Use use("R O& S R- Y1 G~ B");
    GemsTransformPattern pattern(use.play.session);
    const std::vector<CellModel*> cells = pattern.getTargetCells();
    ASSERT_EQ(cells.size(), 3u);
    // The choice is made once and kept, so asking again must not pick other cells.
    EXPECT_EQ(pattern.getTargetCells(), cells);
    std::vector<int> kinds;
    for (CellModel* cell : cells) {
        pattern.applyToCell(cell);
        kinds.push_back(cell->gem()->subType());
    }
    // The two kinds alternate in the order in which cells are hit, so three cells give the first
    // kind twice.
    EXPECT_THAT(kinds, ElementsAre(GemSubType::CROSS_BOMB, GemSubType::X_CROSS_BOMB, GemSubType::CROSS_BOMB));
    EXPECT_FALSE(pattern.applyToCell(nullptr));

    GemsTransformPattern colorless(use.play.session, 1, {GemSubType::COLOR_BOMB});
    colorless.applyToCell(use.at(0));
    // A colour bomb gives up the colour of the gem that it is made from.
    EXPECT_EQ(use.at(0)->gem()->type(), GemTypes::HAS_NO_COLOR);
}

TEST(ColorCollectorPattern, CollectsOneColourAndGivesTheScoreToItsBooster) {
    Use use("R R2 R= R~ O R G");
    ColorCollectorPattern pattern(use.play.session);
    // Set before apply(), because the combination made there carries the id.
    pattern.boosterId = "2";
    EXPECT_FALSE(pattern.canApplyToCell(use.at(3))) << "under a reed";
    pattern.select(use.at(0), true);
    EXPECT_THAT(pattern.getTargetCells(), ElementsAre(use.at(0), use.at(1), use.at(2), use.at(5)));
    EXPECT_TRUE(pattern.apply());
    ASSERT_EQ(use.play.combinations.currentCombinations().size(), 1u);
    EXPECT_EQ(use.play.combinations.currentCombinations()[0]->externalParameters()->id, "2");
    // R= was among the targets but loses only its cover, whereas R2 goes whole.
    EXPECT_EQ(use.after(), ". . R R~ O . G");
    EXPECT_FALSE(ColorCollectorPattern(use.play.session).apply()) << "nothing was aimed at";
}

TEST(EraseCellContentPattern, DestroysLayersAtOnceExceptOfWhatFalls) {
    struct Case {
        const char* before;
        const char* after;
        bool erased;
    };
    // The last value is what apply() returns. 51 and 52 only move on to the next number and give
    // false; 53 goes and gives true.
    const Case cases[] = {
        {"P3", ".", true},   {"C3", ".", true},   {"R", ".", true},  {"R2", "R1", true}, {"R==", "R", true},
        {"51", "52", false}, {"52", "53", false}, {"53", ".", true}, {"44", ".", true},
    };
    for (const Case& one : cases) {
        Use use(one.before);
        EraseCellContentPattern pattern(use.play.session);
        EXPECT_TRUE(pattern.canHoverEntity(use.at(0)));
        pattern.select(use.at(0), true);
        EXPECT_EQ(pattern.apply(), one.erased);
        EXPECT_EQ(use.after(), one.after) << one.before;
    }
    // 17, 50, L and the empty cell are refused. 17= is accepted, as it has a cover that can be
    // taken.
    Use spared("17 50 L . 17=");
    const EraseCellContentPattern pattern(spared.play.session);
    for (int cell = 0; cell < 5; ++cell)
        EXPECT_EQ(pattern.canApplyToCell(spared.at(cell)), cell == 4);
    EXPECT_FALSE(pattern.canApplyToCell(nullptr));
}

TEST(CreateCellPattern, OpensHolesThatGemsThenFallInto) {
    FieldEditorVO level = levelFromText("R # #\n"
                                        "# O #");
    level.screens[0].cells[0].type = 91;
    level.screens[0].cells[0].isMovableMainInGroup = true;
    // The platform's path leads over cell 1, so that hole is not offered and applying to it fails.
    level.platforms = {{.type = 91, .path = {{0, 1}}}};
    // Doors on all four sides shut in cell 5, which keeps that hole out of the targets too.
    level.doors = {{.position = {1, 2}, .direction = DirectionType::UP},
                   {.position = {1, 2}, .direction = DirectionType::LEFT},
                   {.position = {1, 2}, .direction = DirectionType::DOWN},
                   {.position = {1, 2}, .direction = DirectionType::RIGHT}};
    Use use(level);
    CreateCellPattern pattern(use.play.session);
    EXPECT_THAT(pattern.getTargetCells(), ElementsAre(use.at(3), use.at(2))) << "from the bottom up";
    EXPECT_FALSE(pattern.applyToCell(use.at(1)));
    use.at(3)->destroy();
    EXPECT_TRUE(pattern.applyToCell(use.at(3)));
    // The gem above falls into cell 3 only if the new cell is open and joined to its neighbour.
    EXPECT_TRUE(use.board->fallingStep().fallGemFrom(*use.at(0)));
    EXPECT_EQ(toText(*use.board), ". # #\nR O #");
}

TEST(ChainGemMechanicPattern, ListsTheColourTouchedLastAndHitsWhatCounts) {
    Use use("R C2 R S R~ G");
    ChainGemMechanicPattern pattern(use.play.session);
    // Touching the S or the R under a reed leaves the list of the last colour as it was, without
    // cell 4 itself.
    for (int cell : {0, 3, 4}) {
        pattern.select(use.at(cell), true);
        EXPECT_THAT(pattern.getTargetCells(), ElementsAre(use.at(0), use.at(2)));
    }
    pattern.applyToCell(use.at(0));
    // C2 lies between the two R gems and takes a hit from each: the first lowers it to 1, the
    // second leaves a plain C.
    EXPECT_EQ(use.at(1)->gem()->count(), 1);
    pattern.applyToCell(use.at(2));
    EXPECT_EQ(use.after(), ". C . S R~ G");
}

TEST(FreezeTimeOrStepsPattern, ShowsItsSecondsAndLeavesTheMovesAlone) {
    Use use("R! O");
    GameFieldModel& board = *use.board;
    std::vector<int> shown;
    // The subscription lasts as long as this object, so it has to be kept in a variable.
    const Listener listener =
        board.on(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE, [&] { shown.push_back(board.shownCount()); });
    std::vector<int> ticks;
    int completed = 0;
    FreezeTimeOrStepsPattern pattern(use.play.session, {.seconds = 3,
                                                        .timerBombBonus = 3,
                                                        .onTick = [&](int left) { ticks.push_back(left); },
                                                        .onComplete = [&] { ++completed; }});
    pattern.apply();
    EXPECT_EQ(use.at(0)->gem()->timer(), 12);
    EXPECT_TRUE(board.freezeStepOrTimeCounter);
    // The real count changes during the freeze, but no update may show it before the end.
    board.addCount(5);
    for (int second = 0; second < 5; ++second)
        use.play.clock.advance(1);
    // The seconds 3, 2 and 1 are shown first, then the real count with the 5 added. onTick also
    // hears the 0 at the end, and the two further seconds bring nothing.
    EXPECT_THAT(shown, ElementsAre(3, 2, 1, 25));
    EXPECT_THAT(ticks, ElementsAre(3, 2, 1, 0));
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(board.freezeStepOrTimeCounter);
}

TEST(FreezeTimeOrStepsPattern, OfTwoTheLongerOneIsShownAndOneThatIsDroppedEnds) {
    Use use("R O");
    GameFieldModel& board = *use.board;
    FreezeTimeOrStepsPattern shorter(use.play.session, {.seconds = 2});
    shorter.apply();
    {
        // Leaving this scope destroys the longer freeze with one second to go. The shorter one ran
        // out after two seconds without ending it.
        FreezeTimeOrStepsPattern longer(use.play.session, {.seconds = 5});
        longer.apply();
        std::vector<int> shown;
        for (int second = 0; second < 4; ++second) {
            shown.push_back(board.shownCount());
            use.play.clock.advance(1);
        }
        EXPECT_THAT(shown, ElementsAre(5, 4, 3, 2));
    }
    EXPECT_EQ(board.shownCount(), board.count());
}

TEST(FreezeTimeOrStepsPattern, IsSilentWhenTheLevelIsLeftAtItsLastSecond) {
    Use use("R O");
    int completed = 0;
    auto pattern = std::make_unique<FreezeTimeOrStepsPattern>(
        use.play.session,
        FreezeTimeOrStepsPattern::Settings{.seconds = 1, .onComplete = [&] { ++completed; }});
    // At the last tick the flag is cleared and then the event is sent, and here the pattern is
    // destroyed inside its own call. After sending it, the pattern must notice that it is gone and
    // not report completion.
    const Listener listener = use.board->on(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE, [&] {
        if (!use.board->freezeStepOrTimeCounter)
            pattern.reset();
    });
    pattern->apply();
    use.play.clock.advance(1);
    EXPECT_FALSE(pattern);
    EXPECT_EQ(completed, 0);
}

TEST(Patterns, PressADoorButtonAtOnceButAnExplosionOnlyHitsIt) {
    // The factories return patterns by value and the result is built in place, so the patterns
    // need not be copyable. isAimed selects applyToCell() instead of apply().
    const auto isPressed = [](auto make, bool isAimed) {
        FieldEditorVO level = levelFromText("26 R");
        level.screens[0].gems[0]->details =
            std::make_shared<GemDetails>(GemDetails{.doorButtonConfig = {{4, 2}}});
        Use use(level);
        auto pattern = make(use.play.session);
        pattern.select(use.at(0));
        EXPECT_TRUE(pattern.canHoverEntity(use.at(0)));
        EXPECT_THAT(pattern.getTargetCells(), testing::Contains(use.at(0)));
        isAimed ? pattern.applyToCell(use.at(0)) : pattern.apply();
        // Neither pressing nor hitting the button makes a combination, so after() would have
        // nothing to take away.
        EXPECT_THAT(use.play.combinations.currentCombinations(), IsEmpty());
        return use.at(0)->gem()->activated;
    };
    EXPECT_TRUE(isPressed([](GameSession& game) { return EraseCellContentPattern(game); }, false));
    EXPECT_TRUE(isPressed([](GameSession& game) { return ColorCollectorPattern(game); }, false));
    EXPECT_TRUE(isPressed([](GameSession& game) { return SelectiveExplosionPattern(game, 1); }, false));
    EXPECT_FALSE(isPressed(
        [](GameSession& game) { return ExplosionPattern(game, ExplosionPattern::CROSS_EXPLOSION); }, true));
}

TEST(GemsTransformPattern, MakesColorlessBombsOfAllItsTargetsInOneUse) {
    Use use("R O");
    GemsTransformPattern pattern(use.play.session, 2, {GemSubType::COLOR_BOMB});
    pattern.getTargetCells();
    EXPECT_TRUE(pattern.apply());
    // Colourless gems are written with -2 in place of a letter.
    EXPECT_EQ(toText(*use.board), "-2* -2*");
}
