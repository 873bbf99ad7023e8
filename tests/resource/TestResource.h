// A machine whose asset packs are written in the test.
#pragma once

#include "core/SystemManager.h"
#include "core/TestCore.h"
#include "platform/basics/Json.h"
#include "platform/display/Bitmap.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "resource/ResourceManager.h"
#include "resource/URLUpdater.h"

#include <fstream>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

struct TestResource : TestCore {
    // The same relative path is used below the storage and below the install folder, so a test can
    // put a file of one name into either.
    static constexpr const char* PACKS = "assets/AND_HD/";

    explicit TestResource(const std::filesystem::path& root = {}) : TestCore(root) {
        // The screen size has to be set before Device::initialize(), which would otherwise work
        // with other facts.
        machine.phone.facts.screenWidth = machine.phone.facts.screenHeight = 1536;
        Device::initialize();
    }

    void store(const std::string& name, ByteView content) { machine.storage.write(PACKS + name, content); }
    void install(const std::string& name, ByteView content) {
        // The name may contain folders, as in "Map/Map.json", so they are created first. Binary
        // mode keeps the bytes as they are.
        const auto path = machine.install.root() / PACKS / name;
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << content.text();
    }

    static Bytes picture(int width, int height, Color color = 0xffffff) {
        return Bitmap(width, height, color, 1).toPng();
    }
    static std::string atlas(const std::string& name, int x, int y, int width, int height) {
        return "<TextureAtlas><SubTexture name='" + name + "' x='" + std::to_string(x) + "' y='" +
               std::to_string(y) + "' width='" + std::to_string(width) + "' height='" +
               std::to_string(height) + "'/></TextureAtlas>";
    }

    // Until nothing is read any more, with time for whoever waits a second to try again.
    void load(double seconds = 0) {
        // Time passes in steps of 0.1 with the reading settled after each, so work started by a
        // timer ends before the next step. The time is rounded up to whole steps: 0.25 takes three
        // of them, 0.3 seconds in all.
        settle();
        for (; seconds > 0; seconds -= 0.1) {
            clock.advance(0.1);
            settle();
        }
    }
};
