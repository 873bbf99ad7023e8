// Chains that the player draws from a chain gem.
#include "Play.h"
#include "match3/mechanics/moves/ChainInteractiveEntityCommand.h"
#include "match3/mechanics/moves/SwapRules.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// A board whose first cell of type `chainGem` starts the chain.
struct Chain {
    // Every index in chainGems gets the chain subtype, and the first of them is where the chain
    // starts.
    Chain(const char* rows, std::vector<int> chainGems) : board(boardFromText(rows)), play(*board) {
        for (int cell : chainGems)
            board->cells()[cell]->gem()->setSubType(GemSubType::CHAIN_CLONE_BOMB);
        // Has to be set before the command is queued, since an idle queue starts a command inside
        // the add call.
        board->activateInteractiveEntity = board->cells()[chainGems.front()]->gemPtr();
        play.queue.addCommandToQueue(command, [this](bool done) { result = done; });
    }

    // Passes the cells on in order, as a finger would cross them. The command may refuse a cell,
    // so tests read the outcome from places().
    void draw(std::initializer_list<int> cells) {
        for (int cell : cells)
            command->selectHandler(board->cells()[cell]);
    }
    // Gives the chain as cell indexes, the same numbers that draw() takes: row 1, column 2 on a
    // board of 4 columns is 6.
    std::vector<int> places() const {
        std::vector<int> cells;
        for (const GemPtr& gem : command->chain())
            cells.push_back(gem->row() * board->columnCount() + gem->column());
        return cells;
    }

    // Declared before play, which refers to the board and so must be built after it and destroyed
    // before it.
    std::unique_ptr<GameFieldModel> board;
    Play play;
    std::shared_ptr<ChainInteractiveEntityCommand> command =
        std::make_shared<ChainInteractiveEntityCommand>();
    // Stays empty until the command ends, so value() throws if release() did not finish it.
    std::optional<bool> result;
};

}

TEST(Chain, GoesOnThroughOneColourAndBackStepByStep) {
    Chain chain("R G G O\n"
                "B G S G\n"
                "O O G R",
                {0});
    chain.draw({10});
    EXPECT_THAT(chain.places(), ElementsAre(0)) << "too far";
    // O at 3, S at 6 and B at 4 are refused, while 7 is reached from 2 by a diagonal step.
    chain.draw({1, 2, 3, 6, 7, 4});
    EXPECT_THAT(chain.places(), ElementsAre(0, 1, 2, 7));
    chain.draw({10, 1});
    EXPECT_THAT(chain.places(), ElementsAre(0, 1, 2, 7, 10))
        << "only the gem before the last one takes a step back";
    // 7 takes back 10, then 2 takes back 7, and from there 5 is a new diagonal neighbour.
    chain.draw({7, 2, 5});
    EXPECT_THAT(chain.places(), ElementsAre(0, 1, 2, 5));
    // Touching the start drops the whole chain at once, unlike a gem in its middle.
    chain.draw({0, 4});
    EXPECT_THAT(chain.places(), ElementsAre(0, 4)) << "from the start any colour will do";
}

TEST(Chain, AnotherChainGemLetsTheColourChange) {
    Chain chain("R G O B O V", {0, 2, 4});
    chain.draw({1, 2, 3, 4});
    // The chain gem at 2 lets the chain go from G to B.
    EXPECT_THAT(chain.places(), ElementsAre(0, 1, 2, 3, 4));
    chain.command->release();
    EXPECT_TRUE(chain.result.value());
    chain.play.run(std::make_shared<TakeAwayCommand>());
    EXPECT_EQ(toText(*chain.board), ". . . . O V") << "the last one led nowhere and stays";
}

TEST(Chain, WithoutAGemIsNoMove) {
    Chain chain("R G S", {0});
    // Steps to G and back, so that the start alone is left at release.
    chain.draw({1, 0});
    chain.command->release();
    EXPECT_FALSE(chain.result.value());
    EXPECT_TRUE(chain.play.combinations.currentCombinations().empty());
    EXPECT_EQ(chain.board->activateInteractiveEntity, nullptr);
}

TEST(Chain, HitsWhatLiesBesideItAndMakesBombsLikeTheFirst) {
    Chain chain("R G- G  G V\n"
                "O S2 P1 V V",
                {0});
    chain.draw({1, 2});
    chain.command->release();
    const auto& combinations = chain.play.combinations.currentCombinations();
    ASSERT_EQ(combinations.size(), 1u);
    EXPECT_EQ(combinations[0]->initiatorOfCombination(), chain.board->cells()[0]->gemPtr());
    // Cell 1 is the first bomb in the chain and passes its kind on to the plain gem at 2, whose
    // origin is still SIMPLE.
    EXPECT_EQ(chain.board->cells()[2]->gem()->subType(), GemSubType::H_BOMB);
    EXPECT_EQ(chain.board->cells()[2]->gem()->subTypeOrigin, GemSubType::SIMPLE);
    chain.play.combinations.searchCombinations();
    chain.play.run(std::make_shared<TakeAwayCommand>());
    // Cells 3 and 4 were not drawn; the row bombs cleared them. S2 and P1 lie right below the
    // chain and lose one layer each.
    EXPECT_EQ(toText(*chain.board), ". .  . . .\nO S1 . V V");
}

TEST(Chain, ALongerMinimumAsksForTwoGemsOfAColor) {
    // The start gem does not count towards the minimum of 2, so a single G beside it is too
    // little.
    for (const auto& [row, isAvailable] : {std::pair{"R G G", true}, {"R G O", false}}) {
        const auto board = boardFromText(row);
        board->cells()[0]->gem()->setSubType(GemSubType::CHAIN_AROUND_BOMB);
        EXPECT_EQ(ChainGemMechanics::hasAvailableCombinations(*board->cells()[0], 2), isAvailable) << row;
    }
}
