// What a level costs when nobody watches: whole turns, and the parts that every turn is made of.
#include "match3/board/TextBoard.h"
#include "match3/mechanics/MoveSearch.h"
#include "match3/turn/LevelPlay.h"

#include <benchmark/benchmark.h>

namespace {

// Nine by nine, six colours, and no end to it.
std::shared_ptr<const FieldEditorVO> plainLevel() {
    std::string rows = "?^ ?^ ?^ ?^ ?^ ?^ ?^ ?^ ?^\n";
    for (int row = 1; row < 9; ++row)
        rows += "? ? ? ? ? ? ? ? ?\n";
    FieldEditorVO level = levelFromText(rows);
    level.count = 1'000'000'000;
    level.screens.front().objectives.push_back({.objectiveCount = 1'000'000'000});
    return std::make_shared<FieldEditorVO>(std::move(level));
}

std::unique_ptr<GameFieldModel> build(const std::shared_ptr<const FieldEditorVO>& level, uint64_t seed) {
    auto board = std::make_unique<GameFieldModel>(level, BoardContext(seed));
    board->addCellEntityModelGenerator();
    return board;
}

// The first move there is, again and again.
void playTurns(benchmark::State& state, const std::shared_ptr<const FieldEditorVO>& level) {
    LevelPlay play(level, 1);
    for (auto _ : state) {
        const std::optional<Move> move = MoveSearch(play.board()).first();
        play.swap(move->from->position(), move->to->position());
    }
    state.counters["turns a second"] =
        benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
}

void plainTurns(benchmark::State& state) {
    playTurns(state, plainLevel());
}
BENCHMARK(plainTurns)->Name("A whole turn on a plain level")->Unit(benchmark::kMicrosecond);

void search(benchmark::State& state) {
    const auto board = build(plainLevel(), 1);
    CombinationsModel combinations(*board);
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

void buildBoard(benchmark::State& state) {
    const auto level = plainLevel();
    uint64_t seed = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(std::make_unique<GameFieldModel>(level, BoardContext(++seed)));
}
BENCHMARK(buildBoard)->Name("A board from its level, empty")->Unit(benchmark::kMicrosecond);

void fill(benchmark::State& state) {
    const auto level = plainLevel();
    uint64_t seed = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(build(level, ++seed));
}
BENCHMARK(fill)->Name("A board from its level, filled")->Unit(benchmark::kMicrosecond);

}
