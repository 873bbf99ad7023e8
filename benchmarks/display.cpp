// What the display tree costs the processor.
#include "Measures.h"
#include "platform/display/Gpu.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int IMAGES = 10000;

// A tiny picture, so that filling it counts for nothing.
std::shared_ptr<Stage> openStage() {
    return Stage::open({.width = 16, .height = 16, .offscreen = true});
}

// Cuts one atlas into four rows of four squares; i = 6, for example, starts at x 128 and y 64. All
// sixteen regions lie on the same texture, which is what lets plainLoop draw everything as a
// single run.
std::vector<std::shared_ptr<Texture>> regions() {
    auto atlas = Texture::fromBitmap(Bitmap(256, 256, 0xffffff, 1));
    std::vector<std::shared_ptr<Texture>> regions;
    for (int i = 0; i < 16; i++)
        regions.push_back(Texture::region(atlas, {float(i % 4 * 64), float(i / 4 * 64), 64, 64}));
    return regions;
}

// Where an image is at a given time. It depends on nothing but the number and the time, so the
// tree and the plain loop get the same work. For i = 250 and time 0.01, x is 50.01 and y is 1.99,
// because 250 / 100 is a whole-number division.
struct Body {
    float x, y, turn, scale;

    Body(int i, float time)
        : x(float(i % 100) + time),
          y(float(i / 100) - time),
          turn(time * 0.1f + float(i)),
          scale(0.7f + 0.0001f * float(i % 100) + time * 0.001f) {}
};

void tenThousandImages(benchmark::State& state) {
    auto stage = openStage();
    auto textures = regions();
    std::vector<std::shared_ptr<Image>> images;
    for (int i = 0; i < IMAGES; i++) {
        images.push_back(std::make_shared<Image>(textures[i % textures.size()]));
        images.back()->setPivot({32, 32});
        stage->add(images.back());
    }
    // These frames are drawn before the allocations are read, so what the first frames set up once
    // isn't charged to the measured ones.
    stage->render();
    stage->render();
    // The argument is turned round here: driver 0 passes true and driver 1 passes false. The
    // object has to live as long as the loop.
    DriverIdle idle(!state.range(0));
    float time = 0;
    const int64_t before = allocations;
    for (auto _ : state) {
        time += 0.01f;
        for (int i = 0; i < IMAGES; i++) {
            Body body(i, time);
            images[i]->setPosition({body.x, body.y});
            images[i]->setRotation(body.turn);
            images[i]->setScale(body.scale);
        }
        stage->render();
    }
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
    state.counters["draw calls"] = stage->drawCalls();
}
BENCHMARK(tenThousandImages)->ArgName("driver")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// The same corners, written by a loop that knows nothing but them.
void plainLoop(benchmark::State& state) {
    auto stage = openStage();
    auto textures = regions();
    GpuTexture screen(16, 16);
    Gpu gpu;
    DriverIdle idle(!state.range(0));
    Recording recording;
    float time = 0;
    for (auto _ : state) {
        time += 0.01f;
        recording.clear();
        // Room for four corners an image, 40,000 in all. The loop below must write exactly that
        // many, since nothing checks the pointer.
        Corner* corner = recording.add(IMAGES * 4);
        for (int i = 0; i < IMAGES; i++) {
            Body body(i, time);
            const Point* part = textures[i % textures.size()]->corners;
            const float c = std::cos(body.turn) * body.scale, s = std::sin(body.turn) * body.scale;
            // The first corner is the position less the turned and scaled pivot, which must stay
            // the (32, 32) that tenThousandImages sets. With no turn, a scale of 0.7 and a
            // position of (50, 2), c is 0.7 and s is 0, so the corner is at (27.6, -20.4) and the
            // next one 44.8 to its right.
            const float x = body.x - 32 * c + 32 * s, y = body.y - 32 * s - 32 * c;
            *corner++ = {x, y, part[0].x, part[0].y, ~0u, 0};
            *corner++ = {x + 64 * c, y + 64 * s, part[1].x, part[1].y, ~0u, 0};
            *corner++ = {x - 64 * s, y + 64 * c, part[2].x, part[2].y, ~0u, 0};
            *corner++ = {x + 64 * c - 64 * s, y + 64 * s + 64 * c, part[3].x, part[3].y, ~0u, 0};
        }
        // One run for all the corners is right only because the regions share the texture of the
        // first.
        recording.runs = {{.texture = textures[0]->gpu, .end = IMAGES * 4}};
        const GpuTarget target{screen.framebuffer(), 16, 16};
        gpu.gatherFrame(recording, target);
        gpu.submitFrame(target);
    }
}
BENCHMARK(plainLoop)->ArgName("driver")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// Two thousand objects in forty containers.
void tree(benchmark::State& state) {
    auto stage = openStage();
    auto textures = regions();
    std::vector<std::shared_ptr<Image>> images;
    for (int i = 0; i < 40; i++) {
        auto box = std::make_shared<Container>();
        stage->add(box);
        for (int j = 0; j < 50; j++) {
            images.push_back(std::make_shared<Image>(textures[j % textures.size()]));
            box->add(images.back());
        }
    }
    const int moving = int(state.range(0));
    DriverIdle idle(true);
    float time = 0;
    for (auto _ : state) {
        time += 0.01f;
        // Spreads the moved images evenly over the tree: with 10 of 2,000 they are numbers 0, 200,
        // 400 and so on, each in a container of its own. With 0 the loop doesn't run, so nothing
        // is divided by zero.
        for (int i = 0; i < moving; i++)
            images[i * int(images.size()) / moving]->setPosition({time, float(i)});
        stage->render();
    }
    state.counters["draw calls"] = stage->drawCalls();
}
BENCHMARK(tree)->ArgName("moving")->Arg(0)->Arg(10)->Arg(2000)->Unit(benchmark::kMicrosecond);

}
