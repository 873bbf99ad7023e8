// A whole fall, with new gems and for those who watch it.
#include "Play.h"
#include "QuietView.h"

#include "match3/mechanics/moves/FullDownGemsCommand.h"

namespace {

// Tells what moved in each step.
class Watcher : public QuietView {
public:
    // One text per step of the fall, with its moves in the order they were given.
    std::vector<std::string> steps;
    int shown = 0;

    // Calls complete at once, so that the fall ends without an animation and the command can go
    // on.
    void showFall(const GemFallSteps& all, std::function<void()> complete) override {
        ++shown;
        for (const auto& step : all) {
            std::string& text = steps.emplace_back();
            // A plus marks a gem that was created during the fall rather than moved.
            for (const GemFallStep& move : step)
                text += (move.isCreated ? "+" : "") + move.toString() + " ";
        }
        complete();
    }
};

}

TEST(FullDownGemsCommand, FillsWhatCanBeFilled) {
    const auto board = boardFromText(". R . # .\n"
                                     ". . S . G=\n"
                                     "O . . # .\n"
                                     ". Y . . .");
    board->addCellEntityModelGenerator();
    play<FullDownGemsCommand>(*board);
    const std::string settled = toText(*board);
    // The O from cell 10 has dropped by one row.
    EXPECT_EQ(board->cells()[15]->gem()->type(), 1);
    EXPECT_EQ(board->cells()[9]->gem()->type(), 3) << "a grid holds its gem";
    // This covers cells 14 and 19 too. They lie under the held G=, so nothing can fall straight
    // into them and gems have to come from the side.
    for (const CellModel* cell : board->cells())
        EXPECT_EQ(cell->gem() != nullptr, cell->ableToContain()) << cell->toString() << settled;
    play<FullDownGemsCommand>(*board);
    EXPECT_EQ(toText(*board), settled);
}

TEST(FullDownGemsCommand, TellsEveryStep) {
    const auto board = boardFromText("R^\nO\nY\n.");
    board->addCellEntityModelGenerator();
    Watcher watcher;
    Play(*board, &watcher).run(std::make_shared<FullDownGemsCommand>());
    const auto from = [](int row) {
        return "(" + CellPosition{row, 0}.toString() + "->" + CellPosition{row + 1, 0}.toString() + ") ";
    };
    ASSERT_FALSE(watcher.steps.empty());
    // The single gap at the bottom moves the whole column in one step, listed from the bottom up:
    // Y, O, R and then the new gem, which enters from row -1 above the board.
    EXPECT_EQ(watcher.steps[0], from(2) + from(1) + from(0) + "+" + from(-1));
    Play(*board, &watcher).run(std::make_shared<FullDownGemsCommand>());
    EXPECT_EQ(watcher.shown, 1) << "a full board has nothing to show";
}

TEST(FullDownGemsCommand, LeavesClosedAreasAlone) {
    FieldEditorVO level = levelFromText("R .\n"
                                        ". .");
    // Closes all four sides of cell 2. R lies right above it and may not drop in, while the open
    // cell 3 beside it is filled.
    for (int side : {DirectionType::UP, DirectionType::DOWN, DirectionType::LEFT, DirectionType::RIGHT})
        level.doors.push_back({.position = {1, 0}, .direction = side});
    const auto board = boardFromLevel(level);
    board->addCellEntityModelGenerator();
    play<FullDownGemsCommand>(*board);
    EXPECT_EQ(board->cells()[2]->gem(), nullptr);
    EXPECT_NE(board->cells()[3]->gem(), nullptr);
}
