// A stage without a screen for the tests of every room: time by hand, touches from code, and a look at what
// is drawn. Include it; nothing has to be linked.
//
//     StageForTests stage(320, 240);
//     stage->add(button);
//     stage.tap(*button);
//     stage.wait(0.5);
//     stage.expectPicture("a button that was pressed", {{{10, 10}, 0xff8800}, {{300, 10}, 0x000000}});
//
// Pictures lie in `pictures/` beside the test program: those that failed, and with FILMS=1 all.
#pragma once

#include "platform/display/Stage.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

extern "C" void __lsan_do_leak_check() __attribute__((weak)); // there only with the sanitizers
// Some graphics drivers forget a little memory of their own.
extern "C" __attribute__((used)) inline const char* __lsan_default_suppressions() {
    return "leak:libgallium";
}

class StageForTests {
public:
    struct Spot {
        Point place; // in stage coordinates
        Color color;
    };

    explicit StageForTests(int width = 320, int height = 240) {
        lookForLeaksAtExit();
        std::string problem;
        _stage = Stage::open({.width = width, .height = height, .offscreen = true}, &problem);
        if (!_stage)
            throw std::runtime_error("No stage: " + problem);
    }

    Stage* operator->() const { return _stage.get(); }
    Stage& operator*() const { return *_stage; }

    // In frames of a sixtieth of a second, as the player would see them.
    void wait(double seconds) {
        for (; seconds > 0; seconds -= 1.0 / 60)
            _stage->step(std::min(seconds, 1.0 / 60));
    }

    void tap(Point place) {
        _stage->touch(0, TouchPhase::BEGAN, place);
        _stage->step(0.05);
        _stage->touch(0, TouchPhase::ENDED, place);
    }
    void tap(const DisplayObject& object) { tap(middle(object)); }

    void drag(Point from, Point to, int moves = 5) {
        _stage->touch(0, TouchPhase::BEGAN, from);
        for (int move = 1; move <= moves; move++) {
            _stage->step(1.0 / 60);
            _stage->touch(0, TouchPhase::MOVED, from + (to - from) * (float(move) / float(moves)));
        }
        _stage->touch(0, TouchPhase::ENDED, to);
    }
    void drag(const DisplayObject& object, const DisplayObject& to) { drag(middle(object), middle(to)); }

    static Point middle(const DisplayObject& object) { return object.toGlobal(object.ownBounds().center()); }

    // Compares the colours of some of the picture's pixels, each channel with a tolerance.
    void expectPicture(const std::string& name, std::initializer_list<Spot> spots, int tolerance = 6) {
        const Bitmap picture = _stage->picture();
        save(picture, name);
        for (const Spot& spot : spots) {
            Color seen = colorAt(picture, spot.place);
            EXPECT_LE(distance(seen, spot.color), tolerance)
                << std::hex << "at " << spot.place.x << ", " << spot.place.y << " is 0x" << seen
                << " instead of 0x" << spot.color << " in " << keep(picture, name);
        }
    }

    static Color colorAt(const Bitmap& picture, Point pixel) {
        int x = std::clamp(int(pixel.x), 0, picture.width() - 1),
            y = std::clamp(int(pixel.y), 0, picture.height() - 1);
        const uint8_t* bytes = &picture.pixels()[(size_t(y) * picture.width() + x) * 4];
        return Color(bytes[0] << 16 | bytes[1] << 8 | bytes[2]);
    }

    // The largest difference of the three channels.
    static int distance(Color first, Color second) {
        int most = 0;
        for (int shift : {0, 8, 16})
            most = std::max(most, std::abs(int(first >> shift & 0xff) - int(second >> shift & 0xff)));
        return most;
    }

    // Only with FILMS=1, because nobody looks at a thousand pictures after every run.
    static void save(const Bitmap& picture, const std::string& name) {
        if (std::getenv("FILMS"))
            keep(picture, name);
    }
    static std::string keep(const Bitmap& picture, const std::string& name) {
        auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "pictures";
        std::filesystem::create_directories(folder);
        Bytes png = picture.toPng();
        std::ofstream(folder / (name + ".png"), std::ios::binary)
            .write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
        return (folder / (name + ".png")).string();
    }

private:
    // While the driver is there: nobody could tell afterwards which leaks are its own.
    static void lookForLeaksAtExit() {
        static const bool once = __lsan_do_leak_check && std::atexit(__lsan_do_leak_check) == 0;
        static_cast<void>(once);
    }

    std::shared_ptr<Stage> _stage;
};
