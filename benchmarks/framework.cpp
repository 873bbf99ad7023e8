// What a dialog costs: building the largest one, and showing one again and again.
#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/Device.h"
#include "framework/Managers.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/GUIView.h"
#include "platform/display/Stage.h"
#include "platform/display/Texture.h"
#include "platform/machine/Machine.h"
#include "resource/ResourceManager.h"

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <nlohmann/json.hpp>

namespace {

// Carries no data; its type alone ties together the binding, the showing and the hiding of the
// dialog.
struct Ask {};

class AskDialog : public DialogFor<Ask> {
public:
    // The name must be the one under which Theatre adds the layout to the pack.
    AskDialog() { setViewClassName("Shop"); }
};

// Twenty rows with what a shop has in each: a picture, two buttons with words, a price and a ribbon.
Json largestDialog() {
    auto part = [](const char* name, float y) {
        return Json{{"name", name}, {"x", 10}, {"y", y}, {"width", 100}, {"height", 100}};
    };
    auto words = [&](const char* name) {
        Json text = part(name, 50);
        text.update({{"fontName", "Comfortaa"}, {"fontSize", 40}, {"textColor", 0xffffff}});
        return text;
    };
    Json rows = Json::array();
    // A row is described by eleven parts: itself, its six children, and two more inside each of
    // the two buttons. Twenty rows make 220. They lie 5 apart and are 100 high, so they overlap,
    // which doesn't matter for the cost of building them.
    for (int row = 0; row < 20; row++) {
        Json buy = part("Picture", 10), gift = buy;
        buy["c"] = gift["c"] = {part("Picture", 0), words("txt")};
        rows.push_back(part("Picture", static_cast<float>(row * 5)));
        rows.back()["c"] = {part("Picture", 0), buy, gift, words("tfPrice"), part("Picture", 1),
                            part("Picture", 2)};
    }
    return {{"name", "Shop"}, {"width", 1000}, {"height", 1000}, {"c", rows}};
}

// A game with just enough in it to open one dialog. The constructor fills the pack before loading
// it, lets ten frames pass, and binds the dialog last.
struct Theatre {
    Theatre() {
        Log::defaultPriority = Log::NONE_PRIORITY;
        Device::initialize();
        addManagers(game);
        game.initialize();
        game.resourceManager()->setUndisposablePacks({"Shop"});
        pack = game.resourceManager()->getAssetManagerByPackName("Shop");
        pack->addObject("Shop", largestDialog());
        pack->addTexture("Picture", Texture::fromBitmap(Bitmap(8, 8, 0xffffff, 1)));
        pack->load();
        step(10);
        game.dialogManager()->bind<AskDialog>();
    }
    // Moves the clock by sixtieths of a second and never asks the stage to render, so these
    // benchmarks leave drawing out.
    void step(int frames) {
        for (int frame = 0; frame < frames; frame++)
            stage->clock().advance(1.0 / 60);
    }

    // The order of the fields matters: the machine and the game take the clock of the stage, and
    // the machine takes the folder. Being destroyed in reverse order, they also go before the
    // stage does.
    std::shared_ptr<Stage> stage = Stage::open({.width = 64, .height = 48, .offscreen = true});
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "theatre-benchmark";
    Machine machine{stage->clock(), folder / "install", folder / "storage"};
    SystemManager game{stage->clock(), &*stage};
    Pack pack;
};

// Counts what is inside at every depth, but not the container it is given. Two children, one of
// them a container of three, make 5.
int count(const Container& container) {
    int parts = container.count();
    for (auto& child : container.children())
        if (auto inner = dynamic_cast<const Container*>(child.get()))
            parts += count(*inner);
    return parts;
}

void buildTheLargestDialog(benchmark::State& state) {
    Theatre theatre;
    int parts = 0;
    for (auto _ : state) {
        std::shared_ptr<GUIView> view;
        // The callback writes to the local view, which is declared first and so outlives this
        // handle. The view arrives in some later frame, hence the loop that steps until it is
        // there.
        auto building =
            GUIView::asyncCreate(theatre.pack, "Shop", {}, [&](auto built) { view = std::move(built); });
        while (!view)
            theatre.step(1);
        // Counting and disposing are kept out of the time, because only the building is of
        // interest.
        state.PauseTiming();
        parts = count(*view);
        view->dispose();
        state.ResumeTiming();
    }
    state.counters["parts"] = parts;
}
BENCHMARK(buildTheLargestDialog)->Unit(benchmark::kMillisecond);

void showAndHideADialog(benchmark::State& state) {
    Theatre theatre;
    auto showAndHide = [&] {
        theatre.game.dialogManager()->show(Ask{});
        theatre.step(10);
        theatre.game.dialogManager()->hide<Ask>(true);
    };
    // One round goes ahead of the first reading, so that memory taken once and kept isn't counted
    // as left behind by each dialog.
    showAndHide();
    const size_t before = mallinfo2().uordblks;
    for (auto _ : state)
        showAndHide();
    // A second of frames lets work still waiting on the clock finish before the memory is read
    // again.
    theatre.step(60);
    state.counters["bytes left by each"] =
        static_cast<double>(mallinfo2().uordblks - before) / static_cast<double>(state.iterations());
}
BENCHMARK(showAndHideADialog)->Unit(benchmark::kMillisecond);

}
