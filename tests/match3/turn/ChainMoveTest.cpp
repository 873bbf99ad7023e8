// A chain is a move like a swap, once a gem was chosen.
#include "match3/board/level/TextBoard.h"
#include "match3/turn/LevelPlay.h"

#include <gtest/gtest.h>

// Draws chains on a small board and checks which ones cost a move. Two are refused, one without a
// chain gem and one from {1, 1} to the distant {2, 3}, and the count stays at 20. The third joins
// three green gems, with a diagonal last step.
TEST(ChainMove, CountsOnlyWhenAGemWasChosen) {
    FieldEditorVO level = levelFromText("R O Y G\n"
                                        "R G G O\n"
                                        "O R Y G");
    level.screens[0].gems[5]->subType = GemSubType::CHAIN_CLONE_BOMB;
    level.screens[0].objectives = {{.type = 3, .objectiveCount = 9}};
    LevelPlay play(std::make_shared<FieldEditorVO>(level), 1);
    ASSERT_EQ(play.state(), LevelPlay::State::WAITING);
    const auto draw = [&](const std::vector<CellPosition>& cells) { return play.drawChain(cells); };
    EXPECT_FALSE(draw({{0, 0}, {1, 0}})) << "no chain gem";
    EXPECT_FALSE(draw({{1, 1}, {2, 3}}));
    EXPECT_EQ(play.board().count(), 20);
    ASSERT_EQ(play.state(), LevelPlay::State::WAITING);

    const CellModel& reached = *play.board().cells()[3];
    // Holding the old gem keeps its address from being reused, so the comparison at the end is
    // reliable.
    const GemPtr gone = reached.gemPtr();
    EXPECT_TRUE(draw({{1, 1}, {1, 2}, {0, 3}}));
    EXPECT_EQ(play.board().count(), 19);
    EXPECT_EQ(play.board().objectives()[0]->currentCount(), 3);
    EXPECT_NE(reached.gemPtr(), gone);
}
