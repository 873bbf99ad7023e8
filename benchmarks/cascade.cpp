// A board in full cascade: what a frame of it costs the processor, without the driver's own work.
#include "../tests/match3/PlainScreen.h"
#include "Measures.h"
#include "match3/animators/FieldActionsPlayer.h"
#include "match3/board/level/TextBoard.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "match3/turn/TQSwapWaitMatchCommand.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/display/Texture.h"
#include "platform/text/Text.h"

#include <benchmark/benchmark.h>

#include <fstream>
#include <iterator>
#include <optional>

static Bytes readWhole(const std::string& name) {
    std::ifstream file(name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

static std::shared_ptr<const BoardArt> loadArt() {
    auto art = std::make_shared<BoardArt>();
    for (const std::string pack : {"GameFieldPack", "AnimFieldElements", "AnimGravitation"}) {
        const std::string file = "build/content/install/assets/AND_HD/" + pack + "/" + pack;
        const Bytes xml = readWhole(file + ".xml");
        art->add(Atlas::fromXml(Texture::fromBytes(readWhole(file + ".png"), file),
                                {reinterpret_cast<const char*>(xml.data()), xml.size()}, pack));
    }
    fonts::registerFace("derezabold", readWhole("/usr/share/fonts/truetype/comfortaa/Comfortaa-Bold.ttf"),
                        {0.09f, 0x3d2c57});
    return art;
}

// Bombs everywhere, on a screen of 1280 by 960.
struct BombBoard {
    BombBoard() {
        std::string rows;
        for (int cell = 0; cell < 81; ++cell)
            rows += std::string(1, "ROYGBV"[(cell % 9 + cell / 9 * 2) % 6]) + "-|+x@o  "[cell % 8] +
                    (cell % 9 == 8 ? "\n" : " ");
        FieldEditorVO level = levelFromText(rows);
        level.count = 1'000'000;
        level.screens.front().objectives.push_back({.type = 0, .objectiveCount = 1'000'000});
        board = boardFromLevel(level);
        board->addCellEntityModelGenerator();
        stage->add(place);
        view.emplace(place, board, loadArt(), stage->clock(), screen);
        player.emplace(controller.fieldActions(), *view);
        view->resize({0, 0, 1280, 960});
        controller.runGameSession(board, &*view);
        controller.startGame();
        // A text draws its letters when they are first needed, which a real game has done long before.
        stage->add(
            std::make_shared<Text>(300, 100, "+0123456789", TextStyle{.font = "derezabold", .size = 70}));
        frame();
    }
    ~BombBoard() { controller.clearGameSession(); }

    void frame() {
        stage->step(1.0 / 60);
        stage->render();
    }
    // Makes the move of the hint, if the board waits for one.
    bool swap() {
        TQSwapWaitMatchCommand* waiting = controller.swapCommand();
        const auto move = board->availableCombinationSwap;
        return waiting && !waiting->isSwapping() && move &&
               waiting->swap(*board->fieldUtils().getCellAt(move->first),
                             *board->fieldUtils().getCellAt(move->second));
    }

    std::shared_ptr<Stage> stage = Stage::open({.width = 1280, .height = 960, .offscreen = true});
    std::shared_ptr<GameFieldModel> board;
    TQSwapGamePlayController controller{stage->clock()};
    PlainScreen screen;
    std::shared_ptr<Container> place = screen.place;
    std::optional<TQGameFieldView> view;
    std::optional<FieldActionsPlayer> player;
};

static void fullCascade(benchmark::State& state) {
    BombBoard game;
    const DriverIdle idle(true);
    const int64_t before = allocations;
    int drawCalls = 0, moves = 0;
    const auto play = [&] {
        moves += game.swap();
        game.frame();
        drawCalls = std::max(drawCalls, game.stage->drawCalls());
    };
    for (auto _ : state)
        play();
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
    state.counters["moves"] = moves;

    // To ask for the processor's time can take as long as half a frame, so these frames are others.
    double longest = 0;
    for (int64_t frame = 0; frame < state.iterations(); ++frame) {
        const double start = processorSeconds();
        play();
        longest = std::max(longest, processorSeconds() - start);
    }
    state.counters["most draw calls"] = drawCalls;
    state.counters["longest frame, us"] = longest * 1e6;
}
BENCHMARK(fullCascade)->Iterations(6000)->Unit(benchmark::kMicrosecond);

// A board that waits, really drawn. Most of it is the software that stands in for a graphics processor.
static void settledBoard(benchmark::State& state) {
    constexpr int FRAMES = 240;
    BombBoard game;
    double ours = 0;
    {
        const DriverIdle idle(true);
        for (int frame = 0; frame < FRAMES; ++frame)
            game.frame();
        const double start = processorSeconds();
        for (int frame = 0; frame < FRAMES; ++frame)
            game.frame();
        ours = (processorSeconds() - start) / FRAMES;
    }
    const auto drawn = [&] {
        game.frame();
        glFinish();
    };
    const double before = processorSeconds(CLOCK_PROCESS_CPUTIME_ID);
    for (auto _ : state)
        drawn();
    state.counters["all cores, ms"] =
        (processorSeconds(CLOCK_PROCESS_CPUTIME_ID) - before) * 1000 / double(state.iterations());
    state.counters["ours, us"] = ours * 1e6;
    state.counters["draw calls"] = game.stage->drawCalls();

    // What the same software needs for one plain sheet of that size.
    game.place->setVisible(false);
    game.stage->add(std::make_shared<Quad>(1280, 960, 0x5b3d70));
    const double sheet = processorSeconds(CLOCK_PROCESS_CPUTIME_ID);
    for (int frame = 0; frame < FRAMES; ++frame)
        drawn();
    state.counters["plain sheet, ms"] = (processorSeconds(CLOCK_PROCESS_CPUTIME_ID) - sheet) * 1000 / FRAMES;
}
BENCHMARK(settledBoard)->Iterations(300)->Unit(benchmark::kMillisecond)->UseRealTime();
