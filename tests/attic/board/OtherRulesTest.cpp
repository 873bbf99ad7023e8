/*
 * Compares the rule sets that a board can be played with. A table puts the same questions to four
 * sets; then one level is built under two of them to show that the oldest reads goals and labels
 * differently. The last test checks, gem by gem, which goals `isRequiredBy` lets it count for.
 */
#include "attic/board/OtherRules.h"

#include "match3/board/level/TextBoard.h"

#include <gtest/gtest.h>

using namespace GemRules;
using namespace OptionsSetKeys;

TEST(OtherRules, DifferInPatchesBombsAndColorlessGems) {
    using namespace GemSubType;
    // One row holds the answers expected of a rule set. In `superBomb`, -1 stands for no such
    // bomb; in the colour fields, 5 means that the given colour is kept.
    struct Case {
        int key;
        std::vector<int> patches;
        int superBomb, colorBombType, painterType, oldBombType;
        bool hasSplashBomb, hasSuperColorBomb;
    };
    const Case cases[] = {
        {PELLOMA, {10, 11, 12, 13, 14}, -1, -2, 5, 32, true, false},
        {SORVANITH_SET, {11}, BIG_AROUND_BOMB, 5, 5, 2, false, false},
        {WRENFOLD_SET, {11}, AROUND_BOMB, -2, -2, 32, true, true},
        {UNKNOWN_SET, {}, -1, 5, 5, 32, false, false},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.key);
        const GemOptions& options = rulesOf(one.key);
        EXPECT_EQ(optionKey(options), one.key);
        EXPECT_EQ(getPatchTypes(options), one.patches);
        // Only the set's own super bomb explodes in phase 2. With -1 neither bomb matches, so both
        // must give 0.
        for (const int bomb : {AROUND_BOMB, BIG_AROUND_BOMB})
            EXPECT_EQ(options.getPhaseExplosion(bomb), bomb == one.superBomb ? 2 : 0);
        EXPECT_EQ(options.processType(5, COLOR_BOMB), one.colorBombType);
        EXPECT_EQ(options.processType(5, PAINTER_BOMB), one.painterType);
        EXPECT_EQ(options.processType(32, SIMPLE), one.oldBombType);
        EXPECT_EQ(options.processType(24, SIMPLE), GemTypes::COCOON);
        const bool isKnown = one.key != UNKNOWN_SET;
        EXPECT_EQ(getLabelElementType(options), isKnown ? 36 : -1);
        EXPECT_EQ(isBallElement(options, GemTypes::BALL), isKnown);
        EXPECT_EQ(options.isCanMatchType(GemTypes::PATCH), !isKnown);
        EXPECT_TRUE(isPatchLikeType(options, GemTypes::STONE));
        EXPECT_EQ(hasSplashBomb(options), one.hasSplashBomb);
        EXPECT_EQ(hasSuperColorBomb(options), one.hasSuperColorBomb);
    }
    // A key that belongs to no set falls back to the unknown one.
    EXPECT_EQ(optionKey(rulesOf(7)), UNKNOWN_SET);
    EXPECT_TRUE(isAroundBomb(BIG_AROUND_BOMB) && !isAroundBomb(CROSS_BOMB));
    EXPECT_TRUE(JXGemType::isPatchType(15) && JXGemType::isLabelType(36));
}

TEST(OtherRules, TheOldestReadGoalsAndLabelsTheirOwnWay) {
    using namespace GemSubType;
    FieldEditorVO level = levelFromText("? ? ?\n"
                                        "? ? ?");
    // Cell 3 is the first of the second row.
    level.screens[0].cells[3].spawn = SpawnCellType::LABEL_AT_START_TWO;
    level.screens[0].objectives = {{.subType = V_BOMB,
                                    .isLineOfFour = true,
                                    .isRewardLineOfFour = true,
                                    .objectiveCount = 1,
                                    .rewardSubType = H_BOMB}};
    for (const bool isOld : {false, true}) {
        BoardContext context;
        context.gemOptions = &rulesOf(isOld ? PELLOMA : SORVANITH_SET);
        // Each pass gets its own copy of the level, so building the first board cannot change what
        // the second one reads.
        GameFieldModel board(std::make_shared<FieldEditorVO>(level), std::move(context));
        board.addCellEntityModelGenerator();
        // PELLOMA exchanges the two line bombs, both in the goal and in its reward: V_BOMB is read
        // as H_BOMB and the reverse. The other set takes them as written.
        EXPECT_EQ(board.objectives()[0]->subType(), isOld ? H_BOMB : V_BOMB);
        EXPECT_EQ(board.objectives()[0]->rewardSubType, isOld ? V_BOMB : H_BOMB);
        // The spawn mark gives a label with a count of 2 under the old rules alone.
        EXPECT_EQ(board.cells()[3]->gem()->count(), isOld ? 2 : -1);
        EXPECT_EQ(board.cells()[3]->gem()->hasLabel(), isOld);
    }
}

TEST(OtherRules, TheOldestCountAGemAsWhatItWasBeforeAChainTookIt) {
    using namespace GemSubType;
    struct Case {
        const char* name;
        GemRecord gem;
        ObjectiveRecord goal;
        bool counts;
    };
    // A goal without a subtype takes a bomb by its colour, while one with a subtype needs that
    // kind. For bugs and chain gems the colour does not matter, and a chain gem even counts for
    // another chain kind. Of layered gems only the last layer counts.
    const Case cases[] = {
        {"a bomb as its colour", {.type = 1, .subType = H_BOMB}, {.type = 1}, true},
        {"another bomb", {.type = 1, .subType = H_BOMB}, {.type = 1, .subType = V_BOMB}, false},
        {"a bug of any colour", {.type = 1, .subType = BUG}, {.type = 2, .subType = BUG}, true},
        {"any chain gem", {.type = -2, .subType = CHAIN_CLONE_BOMB}, {.subType = CHAIN_AROUND_BOMB}, true},
        {"a last layer", {.type = 1, .count = 1}, {.type = 1}, true},
        {"an outer layer", {.type = 1, .count = 2}, {.type = 1}, false},
    };
    for (const Case& one : cases) {
        // A fresh gem for every row, so nothing is carried over from the row before.
        JXGemModel gem;
        gem.modify(one.gem);
        EXPECT_EQ(gem.isRequiredBy(LevelObjectiveVO(one.goal)), one.counts) << one.name;
    }
}
