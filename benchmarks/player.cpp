// What keeping the player's progress costs the frame in which it happens.
#include "core/Log.h"
#include "platform/machine/Machine.h"
#include "server/offline/MobileServerManager.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

namespace {

void levelWon(benchmark::State& state) {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "theatre-bench";
    {
        Clock clock;
        Machine machine(clock, folder, folder);
        Log::defaultPriority = Log::FATAL_PRIORITY;
        MobileServerManager manager(MobileConfigVO{});
        Json levels = Json::array();
        for (int level = 1; level <= 500; ++level)
            levels.push_back({{"level", level}, {"score", 12345}, {"stars", 3}});
        // The save is filled before the loop, so that the wins are measured against 500 levels and
        // not an empty save.
        manager.saveOfflineSave({{"user_levels", levels}});
        // Starts above the 12345 already saved and rises with each request, so every win is a new
        // best score for level 500: 20001, 20002 and so on.
        int score = 20000;
        for (auto _ : state)
            manager.sendRequestToSocialServer(
                "level/end", {{"id", 500}, {"score", ++score}, {"stars", 3}, {"complete", 1}},
                [](const Json&) {});
    }
    // The manager and the machine ended with the block above, so neither still uses the folder
    // when it is removed.
    std::filesystem::remove_all(folder);
}
BENCHMARK(levelWon)
    ->Name("a win kept, with 500 levels in the save")
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(200);

}
