// What a level costs when nobody watches: whole turns, and the parts that every turn is made of.
#include "Measures.h"

#include "match3/board/level/LevelCatalogue.h"
#include "match3/board/level/TextBoard.h"
#include "match3/mechanics/moves/MoveSearch.h"
#include "match3/turn/LevelPlay.h"

#include <benchmark/benchmark.h>

#include <fstream>
#include <iterator>

namespace {

// Nine by nine, six colours, and no end to it.
std::shared_ptr<const FieldEditorVO> plainLevel() {
    // Starts as text, then gets a move count and a goal of a thousand million, so that neither can
    // run out in the middle of a benchmark.
    std::string rows = "?^ ?^ ?^ ?^ ?^ ?^ ?^ ?^ ?^\n";
    for (int row = 1; row < 9; ++row)
        rows += "? ? ? ? ? ? ? ? ?\n";
    FieldEditorVO level = levelFromText(rows);
    level.count = 1'000'000'000;
    level.screens.front().objectives.push_back({.objectiveCount = 1'000'000'000});
    return std::make_shared<FieldEditorVO>(std::move(level));
}

// Gives a board that is already filled. Both benchmarks of a settled board use the same level and
// seed 1, so their times belong to the same starting point.
std::unique_ptr<GameFieldModel> build(const std::shared_ptr<const FieldEditorVO>& level, uint64_t seed) {
    auto board = std::make_unique<GameFieldModel>(level, BoardContext(seed));
    board->addCellEntityModelGenerator();
    return board;
}

std::shared_ptr<const FieldEditorVO> busiestLevel() {
    constexpr int EVERYTHING_AT_ONCE = 40;
    // The path is relative, so the benchmark has to be started from the folder that holds tests.
    std::ifstream file("tests/simulation/levels.json");
    LevelCatalogue levels;
    levels.read(std::string(std::istreambuf_iterator<char>(file), {}));
    // A copy is taken, so the changes below don't touch the catalogue's own level. The id must
    // exist in the file, because the result is used without a check.
    FieldEditorVO level = *levels.getLevelById(EVERYTHING_AT_ONCE);
    level.count = 1'000'000'000;
    for (ObjectiveRecord& goal : level.screens.front().objectives)
        goal.objectiveCount = 1'000'000'000;
    return std::make_shared<FieldEditorVO>(std::move(level));
}

// The first move there is, again and again. A level that is lost, or leaves only its bombs to swap, begins
// anew.
void playTurns(benchmark::State& state, const std::shared_ptr<const FieldEditorVO>& level) {
    uint64_t seed = 1;
    auto play = std::make_unique<LevelPlay>(level, seed);
    const int64_t before = allocations;
    for (auto _ : state) {
        // The search is made anew for each turn, since the swap before it has changed the board.
        std::optional<Move> move = MoveSearch(play->board()).first();
        // A turn needs both a move and a level that waits for one. Otherwise the next seed starts
        // a new level, and the move is searched again because the old one pointed into the board
        // just replaced. The loop goes on until a seed gives both. These restarts are part of the
        // time and of the allocations.
        while (!move || play->state() != LevelPlay::State::WAITING) {
            play = std::make_unique<LevelPlay>(level, ++seed);
            move = MoveSearch(play->board()).first();
        }
        play->swap(move->from->position(), move->to->position());
    }
    state.counters["allocations"] =
        static_cast<double>(allocations - before) / static_cast<double>(state.iterations());
    // kIsRate divides the number of turns by the time they took.
    state.counters["turns a second"] =
        benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
}

void plainTurns(benchmark::State& state) {
    playTurns(state, plainLevel());
}
BENCHMARK(plainTurns)->Name("A turn on a plain level")->Unit(benchmark::kMicrosecond);

void busyTurns(benchmark::State& state) {
    playTurns(state, busiestLevel());
}
BENCHMARK(busyTurns)->Name("A turn on a level with everything")->Unit(benchmark::kMicrosecond);

void search(benchmark::State& state) {
    const auto board = build(plainLevel(), 1);
    CombinationsModel combinations(*board);
    // The board doesn't change between rounds, and DoNotOptimize keeps the compiler from dropping
    // a result that nobody reads.
    for (auto _ : state)
        benchmark::DoNotOptimize(combinations.searchCombinations());
}
BENCHMARK(search)->Name("A search of a settled board");

void moveCheck(benchmark::State& state) {
    const auto board = build(plainLevel(), 1);
    MoveSearch moves(*board);
    for (auto _ : state)
        benchmark::DoNotOptimize(moves.all().size());
}
BENCHMARK(moveCheck)->Name("All moves of a board");

}
