// How long the player waits for the game to start, once its content is installed.
#include "Measures.h"
#include "app/MobilePrePreloader.h"
#include "backstage/Backstage.h"
#include "core/Log.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "resource/UnzipHelper.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>
#include <optional>
#include <thread>

namespace {

constexpr double WAITS = 3; // a second for the splash, and two until the bar is full

// The comparison is there for std::greater, which puts the slowest steps first.
struct Step {
    double seconds = 0;
    std::string name;
    bool operator>(const Step& other) const { return seconds > other.seconds; }
};

// The whole start runs inside the constructor; afterwards the object holds nothing but its
// measurements. Total times are read from a steady clock, while the steps count processor time, so
// waiting doesn't make a step look slow.
struct OneStart {
    double firstPicture = 0, total = 0;
    std::vector<Step> steps; // the slowest first

    explicit OneStart(const std::filesystem::path& storage, bool hasBackstage = false) {
        std::string name = "the first picture";
        bool isOver = false;
        // Follows the game through its log. A frame gets the name of the last step announced by
        // the time it ends: "[PRELOAD-STEP-12]" becomes "STEP-12]", and that line also ends the
        // start.
        Log::onTrace = [&](const std::string& line) {
            if (size_t start = line.find("STEP-"); start != std::string::npos)
                name = line.substr(start);
            isOver = isOver || line.find("[PRELOAD-STEP-12]") != std::string::npos;
        };
        const auto begin = std::chrono::steady_clock::now();
        auto now = [&] {
            return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
        };
        auto stage = Stage::open({.offscreen = true});
        Machine machine(stage->clock(), "build/content/install", storage);
        machine.network.pretend(NetworkType::WIFI);
        Json launchParameters = Json::object();
        // Declared before the game, so it is destroyed after it and its address stays good for as
        // long as the game may ask.
        std::unique_ptr<backstage::Backstage> backstage;
        if (std::string problem; hasBackstage) {
            backstage = backstage::Backstage::open(
                {storage / "backstage", "build/content", backstage::PLAYER, backstage::Programme::whole()},
                problem);
            if (!backstage)
                throw std::runtime_error(problem);
            launchParameters["config_url"] = backstage->configAddress();
        }
        auto game = std::make_shared<MobilePrePreloader>(*stage, launchParameters);
        stage->add(game);
        while (!isOver) {
            const double start = processorSeconds();
            stage->runFrame();
            const double seconds = processorSeconds() - start;
            // The first frame is not counted as a step, because the player sees nothing stand still before
            // it.
            if (firstPicture == 0)
                firstPicture = now();
            else
                steps.push_back({seconds, name});
        }
        total = now();
        // The listener refers to variables of this constructor, so it has to be taken off before
        // they are gone.
        Log::onTrace = nullptr;
        stage->remove(game.get());
        // Only the first three places are sorted, which is all that slowest() reads. At least
        // three steps must exist, and as the first frame isn't one of them, that means four
        // frames.
        std::partial_sort(steps.begin(), steps.begin() + 3, steps.end(), std::greater());
    }

    std::string slowest() const {
        std::string lines;
        // The cast cuts off the fraction: 0.0169 seconds are shown as 16 ms.
        for (int i = 0; i < 3; i++)
            lines +=
                "\n    " + std::to_string(static_cast<int>(steps[i].seconds * 1000)) + " ms " + steps[i].name;
        return lines;
    }
};

void startOfTheGame(benchmark::State& state) {
    const auto storage = std::filesystem::temp_directory_path() / "theatre-bench-start";
    // What an earlier run left behind would make the first start a later one, so the folder is
    // emptied.
    std::filesystem::remove_all(storage);
    OneStart first(storage); // installs the content
    for (auto _ : state) {
        OneStart start(storage);
        state.counters["first picture ms"] = start.firstPicture * 1000;
        state.counters["beyond the waits ms"] = (start.total - WAITS) * 1000;
        state.counters["slowest when it is installed ms"] = first.steps[0].seconds * 1000;
        // A third start, on the same storage but with backstage, gives the difference. It falls
        // inside the measured loop, so the benchmark's own time covers two starts; the counters
        // are the figures to read.
        state.counters["backstage's delay ms"] = (OneStart(storage, true).total - start.total) * 1000;
        state.SetLabel("when it is installed:" + first.slowest() + "\n  later:" + start.slowest());
    }
    std::filesystem::remove_all(storage);
}
BENCHMARK(startOfTheGame)->Name("start of the game")->Unit(benchmark::kMillisecond)->Iterations(1);

// All packs at once, while a picture is due sixty times a second.
void startOfAnUpdate(benchmark::State& state) {
    const std::filesystem::path served = "build/content/server/AND_HD";
    for (auto _ : state) {
        const auto storage = std::filesystem::temp_directory_path() / "theatre-bench-update";
        std::filesystem::remove_all(storage);
        // copy_file doesn't create folders, so assets has to exist before the first archive is
        // copied.
        std::filesystem::create_directories(storage / "assets");
        Clock clock;
        Machine machine(clock, "build/content/install", storage);
        std::vector<std::string> archives;
        for (const auto& file : std::filesystem::directory_iterator(served))
            if (file.path().extension() == ".zip") {
                // The name is kept relative to the storage, such as assets/Shop.zip for a file
                // Shop.zip, and the same name serves for the copy and for the queue.
                archives.push_back("assets/" + file.path().filename().string());
                std::filesystem::copy_file(file.path(), storage / archives.back());
            }
        // Empty until the queue answers, then true or false. The loop waits for an answer of
        // either kind, and a failure is reported after it.
        std::optional<bool> isUnpacked;
        double slowest = 0;
        UnzipQueueHelper queue;
        queue.checkZipArrayUnpacked(archives, [&](bool success) { isUnpacked = success; });
        while (!isUnpacked) {
            const double start = processorSeconds();
            clock.advance(1 / 60.);
            // Measures the clock's advance alone. The pause of a millisecond comes after the
            // reading, so it isn't part of the frame.
            slowest = std::max(slowest, processorSeconds() - start);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        if (!*isUnpacked)
            state.SkipWithError("an archive could not be unpacked");
        state.counters["slowest frame ms"] = slowest * 1000;
        std::filesystem::remove_all(storage);
    }
}
BENCHMARK(startOfAnUpdate)->Name("start of an update")->Unit(benchmark::kMillisecond)->Iterations(1);

}
