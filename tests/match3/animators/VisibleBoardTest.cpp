/*
 * Plays three moves on a random board of seven by seven and films each, then draws one still
 * picture of a board with many kinds of pieces. The pictures are not compared with anything: the
 * checks only ask that a move is on offer.
 */
#include "match3/ShownBoard.h"

TEST(VisibleBoard, Films) {
    ShownBoard shown(withGoal("? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n"
                              "? ? ? ? ? ? ?\n? ? ? ? ? ? ?"));
    shown.settle();
    for (int move = 0; move < 3; ++move) {
        ASSERT_TRUE(shown.controller.swapCommand());
        const auto gems = shown.board->availableCombination;
        // Copied before the swap is played, because the board looks for a new one afterwards.
        const auto swap = shown.board->availableCombinationSwap;
        ASSERT_TRUE(swap);
        shown.swap(swap->first, swap->second);
        shown.film("swap" + std::to_string(move), 1.6, 32, 8);
        shown.settle();
    }
}

TEST(VisibleBoard, ShowsEverything) {
    ShownBoard shown(withGoal("R- O| Y+ Gx Bo V@ R!\n"
                              "O* Y% G& S1 S3 P1 P3\n"
                              "17 18 22 26 42 44 C2\n"
                              "6 7 8 9 10 R~ O=\n"
                              "51 52 53 36 # V== G===\n"
                              "R G B Y O V R"),
                     1, false);
    shown.stage.wait(0.1);
    StageForTests::save(shown.stage->picture(), "everything");
}
