/*
 * Checks a spare set of board parts: a board, a goal, a boss and tables of gem numbers. The board
 * is built from text, cloned, edited and settled, so copying and gravity show in the printed rows.
 * Goal and boss take named settings, and their tests read back the record or the counter that
 * results.
 */
#include "attic/board/SpareParts.h"

#include "attic/board/BoardTables.h"
#include "match3/board/Settle.h"
#include "match3/board/level/TextBoard.h"

#include <gtest/gtest.h>

TEST(SpareParts, ABoardMayHaveAnotherGravityAndOtherWordsThanItsLevel) {
    SpareBoard board(std::make_shared<FieldEditorVO>(levelFromText("R .\n"
                                                                   "G #")));
    board.addCellEntityModelGenerator();
    // The twin is cloned before the level is edited, so the edit must not reach it.
    const auto twin = board.clone(BoardContext());
    board.changeLevel([](FieldEditorVO& level) { level.levelFillEntityType = "paper"; });
    EXPECT_EQ(board.level().levelFillEntityType, "paper");
    EXPECT_EQ(twin->level().levelFillEntityType, "");
    // One direction for each of the 4 cells. R slides right into the gap, while G is held by the #
    // beside it.
    board.updateGravity(std::vector(4, static_cast<int>(DirectionType::RIGHT)));
    settle(board);
    EXPECT_EQ(toText(board), ". R\n"
                             "G #");
}

TEST(SpareParts, AGoalWritesOnlyWhatIsSet) {
    EXPECT_EQ(SpareGoal({.objectiveCount = 5}).serialize(),
              Json({{"startCount", -1}, {"requirementCount", 5}, {"requirementType", 1}}));
    EXPECT_TRUE(SpareGoal({.type = 21}).isThorn());
}

TEST(SpareBoss, CountsDownFromWhereItWasSet) {
    SpareBoss boss({.cooldown = 3, .health = 1});
    boss.setCooldown(5);
    boss.setCooldownCounter(2);
    boss.changeBossCooldown();
    EXPECT_EQ(boss.cooldownCounter(), 1);
    // A limit of 0 refills the counter from the cooldown set last: 5, not the 3 from the
    // constructor.
    boss.changeBossCooldownLimit(0);
    EXPECT_EQ(boss.cooldownCounter(), 5);
}

TEST(BoardTables, TellWhatANumberStandsFor) {
    using namespace GemCombinationType;
    EXPECT_EQ(toString(MATCH_4LINE_H), "[3:MATCH_4LINE_H:2]");
    EXPECT_EQ(toString(ACTIVATE_COLOR_BOMB), "[0:NO_COMBINATION:0]");
    EXPECT_TRUE(isSingleMatch(MATCH_SINGLE) && isInteractive(MATCH_5LINE) && !isInteractive(MATCH_T));
    // Bomb and label numbers are a base plus a colour, and each lookup answers -1 for the other's
    // range.
    for (int color = 0; color < GemTypes::COLOR_COUNT; ++color) {
        const int bomb = GemTypes::BOMB_TYPE + color, label = GemTypes::LABEL_ELEMENT_TYPE + color;
        EXPECT_EQ(SorvanithGemTypes::getBombColor(bomb), color);
        EXPECT_EQ(SorvanithGemTypes::getLabelColor(bomb), -1);
        EXPECT_EQ(SorvanithGemTypes::getBombColor(label), -1);
        EXPECT_EQ(SorvanithGemTypes::getLabelColor(label), color);
    }
}
