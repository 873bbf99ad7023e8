// What it costs to have a board: from the level file to the first gems, and the questions a turn asks of it.
#include "match3/board/level/LevelCatalogue.h"
#include "match3/board/level/TextBoard.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

namespace {

// The rows of nine marks in plainLevel are written out by hand, so a change of this number has to
// be made there too; the grids in levelFile follow it by themselves.
constexpr int SIZE = 9;

std::shared_ptr<const FieldEditorVO> plainLevel() {
    std::string rows;
    for (int row = 0; row < SIZE; ++row)
        rows += "? ? ? ? ? ? ? ? ?\n";
    return std::make_shared<FieldEditorVO>(levelFromText(rows));
}

// Builds the catalogue's text in memory, so that reading a disk is no part of what is measured. A
// count of 2,000 gives the ids 1 to 2,000, each level with three grids of 9 by 9.
std::string levelFile(int count) {
    using Json = nlohmann::json;
    const Json cells(SIZE, Json(SIZE, 1));
    const Json gems(SIZE, Json(SIZE, Json{{"type", 99}, {"subType", 0}, {"count", -1}, {"movable", true}}));
    Json levels = Json::array();
    for (int id = 1; id <= count; ++id)
        levels.push_back({{"id", id},
                          {"count", 20},
                          {"entityTypes", {0, 1, 2, 3, 4, 5}},
                          {"chances", {1, 1, 1, 1, 1, 1}},
                          {"cells", cells},
                          {"spawns", cells},
                          {"entities", gems},
                          {"objectives", {{{"type", 1}, {"requirementCount", 20}}}}});
    return levels.dump();
}

void catalogue(benchmark::State& state) {
    const std::string file = levelFile(2000);
    for (auto _ : state)
        LevelCatalogue().read(file);
}
BENCHMARK(catalogue)->Name("a catalogue of 2,000 levels")->Unit(benchmark::kMillisecond);

void build(benchmark::State& state) {
    const auto level = plainLevel();
    for (auto _ : state)
        GameFieldModel board(level);
}
BENCHMARK(build)->Name("a 9x9 board from its level")->Unit(benchmark::kMicrosecond);

void fill(benchmark::State& state) {
    const auto level = plainLevel();
    uint64_t seed = 0;
    for (auto _ : state) {
        // The seed is raised before it is used, so the boards are filled from the seeds 1, 2, 3
        // and so on. The time is a mean over different fillings, and the next run meets the same
        // seeds in the same order.
        GameFieldModel board(level, BoardContext(++seed));
        board.addCellEntityModelGenerator();
    }
}
BENCHMARK(fill)->Name("a 9x9 board, filled")->Unit(benchmark::kMicrosecond);

// In the seventh column, the Y of the sixth row changes places with the R below it, and three Y
// then fill the last three rows.
void moveCheck(benchmark::State& state) {
    // The only move is in the last corner.
    const auto board = boardFromText("R G B R G B R G B\n"
                                     "Y V O Y V O Y V O\n"
                                     "R G B R G B R G B\n"
                                     "Y V O Y V O Y V O\n"
                                     "R G B R G B R G B\n"
                                     "Y V O Y V O Y V O\n"
                                     "R G B R G B R G B\n"
                                     "Y V O Y V O Y Y O\n"
                                     "R G B R G B Y G B");
    // A search that misses the move is reported as an error, so a wrong answer can't pass for a
    // fast one.
    for (auto _ : state)
        if (!board->fieldUtils().hasSwap())
            state.SkipWithError("no move");
}
BENCHMARK(moveCheck)->Name("the last move on a 9x9 board, found")->Unit(benchmark::kMicrosecond);

}
