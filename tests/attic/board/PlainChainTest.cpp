/*
 * Drives the plain chain command by hand and on a shown board. The gem it starts from must be set
 * as `activateInteractiveEntity` before the command enters the queue; after that, cells are added
 * by selection or touch, and letting go turns the chain into a match.
 */
#include "attic/board/PlainChainCommand.h"

#include "match3/ShownBoard.h"
#include "match3/mechanics/Play.h"
#include "match3/mechanics/QuietView.h"

TEST(PlainChain, HintsAtOneColourUntilAGemIsChosenAndMakesRoundBombs) {
    // Records the gems of the latest hint, so an empty list means that the hint was withdrawn.
    struct : QuietView {
        void showHint(const std::vector<GemPtr>& gems, std::function<void()>) override { hinted = gems; }
        std::vector<GemPtr> hinted;
    } view;
    const auto board = boardFromText("G R B\n"
                                     "G S B");
    board->cells()[1]->gem()->setSubType(GemSubType::CHAIN_AROUND_BOMB);
    board->activateInteractiveEntity = board->cells()[1]->gemPtr();
    Play play(*board, &view);
    const auto command = std::make_shared<PlainChainCommand>();
    play.queue.addCommandToQueue(command);
    // The two G or the two B, both being pairs beside the starting gem.
    ASSERT_EQ(view.hinted.size(), 2u);
    EXPECT_EQ(view.hinted[0]->type(), view.hinted[1]->type());

    command->selectHandler(board->cells()[0]);
    EXPECT_TRUE(view.hinted.empty());
    command->release();
    // The bomb appears in the cell chosen last.
    EXPECT_EQ(board->cells()[0]->gem()->subType(), GemSubType::AROUND_BOMB);
}

TEST(PlainChain, PassesNoOtherChainGem) {
    const auto board = boardFromText("R G O");
    for (const int cell : {0, 2})
        board->cells()[cell]->gem()->setSubType(GemSubType::CHAIN_AROUND_BOMB);
    board->activateInteractiveEntity = board->cells()[0]->gemPtr();
    Play play(*board);
    const auto command = std::make_shared<PlainChainCommand>();
    play.queue.addCommandToQueue(command);
    for (const int cell : {1, 2})
        command->touch({.phase = TouchPhase::MOVED}, board->cells()[cell]);
    // The start and cell 1; cell 2 holds a chain gem and is refused.
    EXPECT_EQ(command->chain().size(), 2u);
    command->touch({.phase = TouchPhase::ENDED}, nullptr);
    EXPECT_EQ(play.combinations.currentCombinations().size(), 1u)
        << "the finger may be lifted beside the board";
}

TEST(PlainChain, PulsesUntilItIsLetGo) {
    ShownBoard shown("G B R Y O V\nR R G B Y G\nY O B R O B\nO G Y B R V");
    // Must come before the touch, which makes the command through this factory.
    shown.controller.adaptCommand(typeid(ChainInteractiveEntityCommand),
                                  [] { return std::make_shared<PlainChainCommand>(); });
    shown.settle();
    const GemPtr start = shown.board->cells()[0]->gemPtr();
    start->setSubType(GemSubType::CHAIN_CLONE_BOMB);
    shown.stage->touch(0, TouchPhase::BEGAN, shown.middle({0, 0}));
    shown.stage.wait(0.2);
    EXPECT_GT(shown.view->getEntityViewByModel(*start)->scaleX(), 1);
    shown.stage->touch(0, TouchPhase::ENDED, shown.middle({0, 0}));
    shown.stage.wait(0.2);
    // Letting go has to restore the exact scale, not merely stop the pulse.
    EXPECT_EQ(shown.view->getEntityViewByModel(*start)->scaleX(), 1);
}
