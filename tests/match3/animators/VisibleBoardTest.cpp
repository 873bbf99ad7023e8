#include "match3/ShownBoard.h"

TEST(VisibleBoard, Films) {
    FieldEditorVO level = levelFromText("? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?");
    ShownBoard shown(level);
    shown.film("start", 1);
    shown.settle();
    const auto move = shown.board->availableCombinationSwap;
    ASSERT_TRUE(move);
    shown.swap(move->first, move->second);
    shown.film("swap", 1.6);
}

TEST(VisibleBoard, ShowsEverything) {
    ShownBoard shown(levelFromText("R- O| Y+ Gx Bo V@ R!\n"
                                   "O* Y% G& S1 S3 P1 P3\n"
                                   "17 18 22 26 42 44 C2\n"
                                   "6 7 8 9 10 R~ O=\n"
                                   "51 52 53 36 # V== G===\n"
                                   "R G B Y O V R"), 1, false);
    shown.stage.wait(0.1);
    StageForTests::save(shown.stage->picture(), "everything");
}
