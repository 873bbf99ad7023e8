// Levels on which much acts by itself, played by chance: after every turn the board must be in order.
#include "match3/board/Settle.h"
#include "match3/mechanics/moves/MoveSearch.h"
#include "match3/turn/LevelPlay.h"

#include <gtest/gtest.h>

#include <set>

namespace {

// Cells are counted row by row from 0, and the cell must already have a gem record. In the
// seven-column gun level, 15 is row 2, column 1, where the drawing has a 42.
void arm(FieldEditorVO& level, int cell, GemDetails details) {
    level.screens[0].gems[cell]->details = std::make_shared<GemDetails>(std::move(details));
}

// The first cell listed becomes the main one of its group, so the order of the list matters. The
// type is copied to the cells before the record is moved into the level.
void addPlatform(FieldEditorVO& level, std::initializer_list<int> cells, PlatformRecord platform) {
    for (int cell : cells) {
        level.screens[0].cells[cell].type = platform.type;
        level.screens[0].cells[cell].isMovableMainInGroup = cell == *cells.begin();
    }
    level.platforms.push_back(std::move(platform));
}

FieldEditorVO withGuns() {
    FieldEditorVO level = levelFromText("?^ ?^ ?^ ?^ ?^ ?^ ?^\n"
                                        "?  ?  ?  ?  ?  ?  ?\n"
                                        "?  42 ?  S2 ?  42 ?\n"
                                        "?  ?  ?  44 ?  ?  ?\n"
                                        "?  ?  P3 ?  ?  C2 ?\n"
                                        "42 ?  ?  18 ?= ?  ?");
    // The indices 15, 19, 35 and 24 point at the three 42s and the 44 in the drawing. Moving one
    // of these in the text means changing its index here as well.
    arm(level, 15, {.rotatable = true, .angle = 90, .colors = {{0, 2}, {1, 2}}});
    arm(level, 19, {.rotatable = true, .angle = 90, .colors = {{2, 2}, {1, 3}, {3, 1}}});
    arm(level, 35, {.angle = 45, .colors = {{0, 1}}});
    arm(level, 24,
        {.rotatable = true,
         .period = 2,
         .bullets = {
             {"stone", 2}, {"patch", 2}, {"sewn", 1, {0, 1, 2}}, {"sewn_label", 1, {3}}, {"grid", 2}}});
    return level;
}

FieldEditorVO withPlatforms() {
    FieldEditorVO level = levelFromText("?^ ?^ ?^ ?^ ?^ ?^ ?^\n"
                                        "?  ?  ?  ?  ?  ?  ?\n"
                                        "?  ?  #  #  #  ?  ?\n"
                                        "?  ?  #  #  #  ?  ?\n"
                                        "?  ?  ?  ?  ?  ?  ?\n"
                                        "?  ?  ?  ?  ?  ?  ?");
    // Read row first, the path leads the main cell 15 (row 2, column 1) through the three holes of
    // row 2. Cell 22 lies right below it, and row 3 has holes in the same columns.
    addPlatform(level, {15, 22},
                {.type = 91, .period = 2, .speed = 2, .cyclic = true, .path = {{2, 2}, {2, 3}, {2, 4}}});
    addPlatform(level, {33}, {.type = 101, .path = {{3, 4}, {2, 4}}});
    return level;
}

FieldEditorVO withBalls() {
    FieldEditorVO level = levelFromText("?^ ?^ ?^ ?^ ?^ ?^\n"
                                        "10 ?  ?  ?  ?  ?\n"
                                        "?  ?  ?  ?  ?  ?\n"
                                        "?  ?  ?  ?  ?  ?$\n"
                                        "?  ?  ?  ?  ?  ?");
    // Gem 6 is the 10 in row 1, column 0, the cell where the ball's record starts. It is kept from
    // moving and jumping so that it stays at that start.
    level.screens[0].gems[6]->movable = level.screens[0].gems[6]->canJump = false;
    level.hasBallConfig = true;
    // Positions are row first: the path runs right along row 1, down column 3 and right along row
    // 3, to end at {3, 5}, the cell drawn with $.
    level.balls = {{"0_1", {1, 0}, {{1, 1}, {1, 2}, {1, 3}, {2, 3}, {3, 3}, {3, 4}, {3, 5}}}};
    return level;
}

FieldEditorVO withIngredients() {
    FieldEditorVO level = levelFromText("?^ L ?^ ?^ ?^\n?  ? ?  ?  ?\n?  ? ?  L  ?\n?  ? ?  ?  ?");
    level.levelType = LevelType::FULL_DOWN_ELEMENTS;
    level.screens.push_back(levelFromText("? ? ? ? ?\n? ? ? ? ?\n? ? L ? ?\n?$ ?$ ?$ ?$ ?$").screens[0]);
    // The first screen has four rows, 0 to 3, so the second one begins at row 4, shifted by two
    // columns. The $ cells are found in the bottom row of this second screen alone.
    level.screens[1].position = {4, 2};
    return level;
}

FieldEditorVO withBoss(int skill) {
    FieldEditorVO level = levelFromText("?^ ?^ ?^ ?^ ?^ ?^\n"
                                        "?  ?  ?  ?  ?  ?\n"
                                        "?  ?  ?  S2 ?  ?\n"
                                        "?  ?  ?  ?  ?  ?\n"
                                        "?  ?  ?  ?  ?  ?");
    level.levelType = LevelType::ERA_OF_TRANSITION;
    // The health is set far beyond what matches take: at 30 for a line of three, 100000 would need
    // over 3300 lines. So the skill gets many turns to act.
    level.boss = BossRecord{.skillId = skill,
                            .cooldown = 2,
                            .health = 100000,
                            .hits = {0, 1},
                            .value = 2,
                            .timer = 6,
                            .gradation = 2};
    return level;
}

// Every gem in one cell, none in a hole or still marked, nothing left to fall or to match.
void expectOrder(GameFieldModel& board) {
    const std::string drawn = toText(board);
    std::set<const BaseGemModel*> gems;
    for (const CellModel* cell : board.cells()) {
        ASSERT_EQ(board.fieldUtils().getCellAt(cell->position()), cell);
        const BaseGemModel* gem = cell->gem();
        // An empty cell is in order; the rules that follow are about gems.
        if (!gem)
            continue;
        // The insertion fails if the same gem was already met in an earlier cell, which is how a
        // gem standing in two cells is found.
        ASSERT_TRUE(cell->ableToContain() && !gem->isDestroyed() && gems.insert(gem).second) << drawn;
        // The way back from gem to cell must agree with the way from cell to gem, or later moves
        // would act on the wrong place.
        ASSERT_EQ(board.fieldUtils().getCellByEntity(*gem), cell) << drawn;
        ASSERT_FALSE(gem->combinationReserved || gem->activated) << gem->toString() << "\n" << drawn;
    }
    ASSERT_FALSE(board.fieldUtils().hasLine()) << drawn;
    // Settling changes the board if anything can still fall. On a board in order it does nothing,
    // so the drawing made beforehand must still match.
    settle(board);
    ASSERT_EQ(toText(board), drawn);
}

}

TEST(BusyLevels, StayInOrder) {
    std::vector<std::pair<std::string, FieldEditorVO>> levels = {{"guns", withGuns()},
                                                                 {"platforms", withPlatforms()},
                                                                 {"balls", withBalls()},
                                                                 {"ingredients", withIngredients()}};
    for (int skill = BossConstants::DESTROY_SKILL; skill <= BossConstants::STONE_BLOCKER_SKILL; ++skill)
        levels.emplace_back("boss " + std::to_string(skill), withBoss(skill));

    for (auto& [name, level] : levels) {
        // Boss levels keep their own way to win. The others get a goal of 500, so large that play
        // tends to last until the moves run out.
        if (!level.boss)
            level.screens[0].objectives = {{.type = 0, .objectiveCount = 500}};
        for (int seed = 1; seed <= 8; ++seed) {
            SCOPED_TRACE(name + ", seed " + std::to_string(seed));
            // Each play gets its own copy of the level. One seed drives both the board and the
            // choice of moves, so the name and seed in the trace are enough to repeat a failure.
            LevelPlay play(std::make_shared<FieldEditorVO>(level), seed);
            Random choice(seed);
            while (play.state() == LevelPlay::State::WAITING) {
                ASSERT_NO_FATAL_FAILURE(expectOrder(play.board()));
                const std::vector<Move> moves = MoveSearch(play.board()).all();
                // A board that waits for a move must offer one; having none belongs to the STUCK
                // state.
                ASSERT_FALSE(moves.empty()) << toText(play.board());
                const Move& move = moves[choice.below(static_cast<int>(moves.size()))];
                ASSERT_TRUE(play.swap(move.from->position(), move.to->position()));
            }
            // Winning and losing are both fine here, as the moves are picked by chance.
            EXPECT_NE(play.state(), LevelPlay::State::STUCK);
        }
    }
}
