/*
 * Sends touches to a small board and checks the picture, such as selected gems and their places,
 * as well as the model, such as the board's text and the moves left. The fixture settles the board
 * first and turns cells into points on the stage. Touching lets no time pass, so a test decides
 * with wait or settle how much happens between two touches. The level begins with 20 moves; one
 * played move leaves 19. A second fixture adds a gem that starts chains.
 */
#include "match3/ShownBoard.h"
#include "match3/mechanics/moves/ChainInteractiveEntityCommand.h"

// The red gem above the gap can go down into the row.
static constexpr const char* ROWS = "G B R Y O\n"
                                    "R R G B Y\n"
                                    "Y O B G O\n"
                                    "O G Y B G";

struct TouchTest : testing::Test {
    ShownBoard shown{withGoal(ROWS)};
    // Swapping these two puts a third red gem beside the two in row 1, so it is a move that
    // counts.
    CellPosition red{0, 2}, below{1, 2};

    void SetUp() override { shown.settle(); }
    // This reads what the cell holds now. A test that wants to follow a gem through a swap has to
    // copy the pointer first.
    const GemPtr& gem(CellPosition cell) { return shown.board->fieldUtils().getCellAt(cell)->gemPtr(); }
    bool isSelected(CellPosition cell) { return shown.view->getEntityViewByModel(*gem(cell))->isSelected(); }
    void touch(TouchPhase phase, CellPosition cell, int finger = 0) {
        shown.stage->touch(finger, phase, shown.middle(cell));
    }
    // The finger stays down for 0.12 seconds, so touch and release fall into different frames and
    // each tap takes that much of the test's time.
    void tap(CellPosition cell) {
        touch(TouchPhase::BEGAN, cell);
        shown.stage.wait(0.12);
        touch(TouchPhase::ENDED, cell);
    }
};

TEST_F(TouchTest, AnswersInTheSameFrame) {
    touch(TouchPhase::BEGAN, red);
    EXPECT_TRUE(isSelected(red));
    const GemPtr moved = gem(red);
    // The model has swapped before any time has passed; settling is needed only for the move to be
    // counted.
    touch(TouchPhase::MOVED, below);
    EXPECT_EQ(gem(below), moved);
    shown.settle();
    EXPECT_EQ(shown.board->count(), 19);
}

TEST_F(TouchTest, TapsChooseAndLetGo) {
    tap(red);
    EXPECT_TRUE(isSelected(red));
    tap(red);
    EXPECT_FALSE(isSelected(red));
    tap(red);
    tap({3, 0}); // no neighbour
    EXPECT_FALSE(isSelected(red));
    EXPECT_TRUE(isSelected({3, 0}));
    // The gem at (3, 0) is selected now and red is not its neighbour, so this tap only moves the
    // selection. The next one makes the swap, and it is the first move spent in the whole test.
    tap(red);
    tap(below);
    shown.settle();
    EXPECT_EQ(shown.board->count(), 19);
}

TEST_F(TouchTest, ADiagonalDragLetsGo) {
    const std::string before = toText(*shown.board);
    touch(TouchPhase::BEGAN, red);
    // The first step leaves red diagonally, which ends the drag. The later step to the cell below
    // would make a match, but must no longer count.
    touch(TouchPhase::MOVED, {1, 3});
    touch(TouchPhase::MOVED, below);
    touch(TouchPhase::ENDED, below);
    EXPECT_EQ(toText(*shown.board), before);
    EXPECT_FALSE(isSelected(red));
}

TEST_F(TouchTest, ASwapWithoutAMatchSwingsBackAndCostsNothing) {
    const std::string before = toText(*shown.board);
    touch(TouchPhase::BEGAN, red);
    // Red moves left over another red gem, but column 1 then holds only two in a line, so the swap
    // is undone.
    touch(TouchPhase::MOVED, {0, 1});
    touch(TouchPhase::ENDED, {0, 1});
    shown.stage.wait(0.2);
    tap(below); // too early
    EXPECT_FALSE(isSelected(below));
    // The second tap comes after the swing back is over. The gem is then at its cell's centre and
    // touches are heard again.
    shown.stage.wait(0.3);
    EXPECT_EQ(shown.view->getEntityViewByModel(*gem(red))->position(), shown.view->getCellCenterPoint(red));
    tap(below);
    EXPECT_TRUE(isSelected(below));
    EXPECT_EQ(toText(*shown.board), before);
    EXPECT_EQ(shown.board->count(), 20);
}

TEST_F(TouchTest, AMoveIsHintedAtUntilTheBoardIsTouched) {
    shown.stage.wait(3.9); // after the second that it took to settle
    const auto hinted = [&] {
        // A hinted gem is known by its animator. Each cell of this board holds a gem, which the
        // lookup relies on.
        return std::ranges::count_if(shown.board->cells(), [&](const CellModel* cell) {
            return shown.view->getEntityViewByModel(*cell->gem())->animator() != nullptr;
        });
    };
    EXPECT_EQ(hinted(), 0);
    shown.stage.wait(0.2);
    // The three gems of the possible match are shown. The hint begins between 3.9 and 4.1 seconds,
    // has ended at 6.3 and is there again at 11.1.
    EXPECT_EQ(hinted(), 3);
    shown.stage.wait(2.2);
    EXPECT_EQ(hinted(), 0);
    shown.stage.wait(4.8);
    EXPECT_EQ(hinted(), 3);
    // The touched gem need not be part of the hint: any touch on the board ends it.
    touch(TouchPhase::BEGAN, {3, 0});
    EXPECT_EQ(hinted(), 0);
}

// A thumb that holds the phone rests on the board's edge, and trembles.
TEST_F(TouchTest, AThumbOnTheBoardNeitherMakesAMoveNorSpoilsOne) {
    const std::string before = toText(*shown.board);
    constexpr int THUMB = 1, FINGER = 2;
    const CellPosition edge{3, 2};
    touch(TouchPhase::BEGAN, edge, THUMB);
    shown.stage.wait(1);
    touch(TouchPhase::BEGAN, red, FINGER);
    // The thumb reports a move while red is selected. It must not be taken for a drag of red, nor
    // end the finger's own stroke.
    touch(TouchPhase::MOVED, edge, THUMB);
    EXPECT_TRUE(isSelected(red));
    EXPECT_EQ(toText(*shown.board), before) << "a tap is no swap";
    touch(TouchPhase::MOVED, below, FINGER);
    touch(TouchPhase::ENDED, below, FINGER);
    shown.settle();
    EXPECT_EQ(shown.board->count(), 19);
}

TEST_F(TouchTest, AFingerThatTheSystemTakesAwayLeavesNothing) {
    touch(TouchPhase::BEGAN, red);
    // Losing the stage's activity cancels the touch without an ENDED. A selection made by that
    // same touch goes with it, while one left by a finished tap is kept.
    shown.stage->setActive(false);
    shown.stage->setActive(true);
    EXPECT_FALSE(isSelected(red));
    tap(red);
    touch(TouchPhase::BEGAN, red);
    shown.stage->setActive(false);
    EXPECT_TRUE(isSelected(red)) << "what an earlier tap has chosen stays";
}

TEST_F(TouchTest, TapsOfOneSlowFrameAllCount) {
    // No time passes between the four touches, so they reach the game in one frame; both taps must
    // still be told apart to make the swap.
    for (const CellPosition cell : {red, below}) {
        touch(TouchPhase::BEGAN, cell);
        touch(TouchPhase::ENDED, cell);
    }
    shown.settle();
    EXPECT_EQ(shown.board->count(), 19);
}

struct PearlTest : TouchTest {
    // All three cells hold red gems. The last step, from (1, 1) to (0, 2), is diagonal.
    const CellPosition pearl{1, 0}, beside{1, 1}, end{0, 2};

    void SetUp() override {
        // The base fixture has to settle the board before the gem is changed.
        TouchTest::SetUp();
        gem(pearl)->setSubType(GemSubType::CHAIN_AROUND_BOMB);
    }
    void draw(int finger) {
        touch(TouchPhase::BEGAN, pearl, finger);
        touch(TouchPhase::MOVED, beside, finger);
        touch(TouchPhase::MOVED, end, finger);
    }
    // Moves are counted only after the board has come to rest, so this lets all running turns end
    // first.
    int movesLeft() {
        shown.settle();
        return shown.board->count();
    }
};

TEST_F(PearlTest, AStrokeIsHeardWholeHoweverSlowTheFrame) {
    touch(TouchPhase::BEGAN, pearl);
    touch(TouchPhase::ENDED, pearl);
    shown.stage.wait(0.1);
    EXPECT_FALSE(shown.controller.chainCommand()) << "no chain stays open without a finger";
    EXPECT_EQ(movesLeft(), 20);
    EXPECT_FALSE(shown.board->availableCombination.empty()) << "a move can still be hinted at";
    // The whole stroke arrives with no frame in between, and still has to make one move.
    draw(0);
    touch(TouchPhase::ENDED, end);
    EXPECT_EQ(movesLeft(), 19);
}

TEST_F(PearlTest, OnlyTheFingerThatDrawsAChainPlaysIt) {
    draw(1);
    shown.stage.wait(0.1);
    // Another finger's touch and release must neither end nor play the open chain, which keeps its
    // three gems.
    touch(TouchPhase::BEGAN, {3, 4}, 2);
    touch(TouchPhase::ENDED, {3, 4}, 2);
    ASSERT_TRUE(shown.controller.chainCommand());
    EXPECT_EQ(shown.controller.chainCommand()->chain().size(), 3u);
    // Losing the first finger gives the chain up without playing it: no move is spent, and the
    // same chain can be drawn again.
    shown.stage->setActive(false); // a call
    shown.stage->setActive(true);
    EXPECT_EQ(movesLeft(), 20);
    draw(1);
    touch(TouchPhase::ENDED, end, 1);
    EXPECT_EQ(movesLeft(), 19);
}
