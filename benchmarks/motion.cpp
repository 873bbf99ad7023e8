// What moving things cost in a frame.
#include "platform/basics/Json.h"
#include "platform/display/Image.h"
#include "platform/motion/Skeleton.h"
#include "platform/motion/Tween.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

namespace {

void tweensRunning(benchmark::State& state) {
    Clock clock;
    // A tween lasts one second, which is sixty frames, and a run can be far longer. The repeat is
    // what keeps all thousand at work to the end.
    for (int number = 0; number < 1000; ++number)
        tween(clock, std::make_shared<Quad>(10, 10), 1, Ease::OUT_BACK).to(X, 100).to(Y, 50).repeat(0, true);
    for (auto _ : state)
        clock.advance(1.0 / 60);
}
BENCHMARK(tweensRunning)->Name("1,000 tweens of two numbers, a frame")->Unit(benchmark::kMicrosecond);

// Builds the puppets from data made up here and plays them on a bare clock. They are on no stage,
// so the time is that of the movement without any drawing.
void puppetsPlaying(benchmark::State& state) {
    Json parts = Json::array(), idle = {{"plays", 0}};
    std::string regions;
    for (int number = 0; number < 15; ++number) {
        std::string name = "part" + std::to_string(number);
        parts.push_back({{"name", name}, {"at", {10, 10}}});
        // Halving the number makes a tree in which a parent is listed before its children: parts 2
        // and 3 hang on 1, and part 14 hangs on 7, 3, 1 and 0 in turn.
        if (number > 0)
            parts.back()["on"] = "part" + std::to_string(number / 2);
        // The last key has the same value as the first, so the move can begin again without a
        // jump.
        idle[name] = {{"turn", {{0, 0}, {1, 20}, {2, 0}}}, {"size", {{0, 1}, {1, 1.1, 0.9}, {2, 1}}}};
        regions += "<SubTexture name='" + name + "' x='0' y='0' width='20' height='10'/>";
    }
    Json puppets = {{"puppets", {{{"name", "crowd"}, {"parts", parts}, {"moves", {{"idle", idle}}}}}}};
    SkeletonFactory factory;
    factory.addData("crowd", SkeletonData::fromJson(puppets, "crowd"));
    factory.addAtlas("crowd", Atlas::fromXml(Texture::fromBitmap(Bitmap(20, 10, 0xffffff, 1)),
                                             "<TextureAtlas>" + regions + "</TextureAtlas>", "crowd"));
    Clock clock;
    for (int number = 0; number < 50; ++number) {
        auto armature = factory.build("crowd");
        armature->play("idle");
        clock.add(armature);
    }
    for (auto _ : state)
        clock.advance(1.0 / 60);
}
BENCHMARK(puppetsPlaying)->Name("50 puppets of 15 parts, a frame")->Unit(benchmark::kMicrosecond);

}
