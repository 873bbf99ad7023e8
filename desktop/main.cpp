// Opens the stage and lets the play begin.
//     theatre [LEVEL] [--offscreen] [--seconds N] [--size WIDTHxHEIGHT] [--log] [--set NAME=VALUE]...
// What is set is what a phone would start the game with, such as language=de or config_url=http://...
#include "app/MobilePrePreloader.h"
#include "core/AppConfig.h"
#include "core/Log.h"
#include "platform/basics/Report.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iostream>
#include <nlohmann/json.hpp>

struct Options {
    StageSetup stage;
    double seconds = 0;                                      // then it ends; 0 is never
    bool isLogShown = std::getenv("THEATRE_LOG") != nullptr; // all of it, not only what went wrong
    Json launchParameters = Json::object();
};

static Options readOptions(int count, char** words) {
    Options options;
    const char *display = std::getenv("DISPLAY"), *wayland = std::getenv("WAYLAND_DISPLAY");
    options.stage.offscreen = !(display && *display) && !(wayland && *wayland);
    for (int i = 1; i < count; ++i) {
        if (!std::strcmp(words[i], "--offscreen"))
            options.stage.offscreen = true;
        else if (!std::strcmp(words[i], "--seconds") && i + 1 < count)
            options.seconds = std::atof(words[++i]);
        else if (!std::strcmp(words[i], "--size") && i + 1 < count)
            std::sscanf(words[++i], "%dx%d", &options.stage.width, &options.stage.height);
        else if (!std::strcmp(words[i], "--log"))
            options.isLogShown = true;
        else if (!std::strcmp(words[i], "--set") && i + 1 < count) {
            std::string_view pair = words[++i];
            size_t equals = std::min(pair.find('='), pair.size());
            options.launchParameters[std::string(pair.substr(0, equals))] =
                pair.substr(std::min(equals + 1, pair.size()));
        } else {
            options.launchParameters["level"] = words[i];
        }
    }
    return options;
}

static std::shared_ptr<Stage> openStage(StageSetup& setup) {
    std::string problem;
    std::shared_ptr<Stage> stage;
    if (!setup.offscreen)
        stage = Stage::open(setup, &problem);
    if (stage)
        return stage;
    setup.offscreen = true;
    stage = Stage::open(setup, &problem);
    if (stage)
        std::cout << "There is no display here: the game runs all the same, and " PICTURE_FILE
                     " shows what it looks like.\n";
    else
        std::cerr << "The stage can't be opened: " << problem << "\n";
    return stage;
}

// Whoever looks at the file always finds a whole picture.
static void keepPicture(Stage& stage) {
    Bytes png = stage.picture().toPng();
    std::ofstream(PICTURE_FILE ".new", std::ios::binary)
        .write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    std::rename(PICTURE_FILE ".new", PICTURE_FILE);
}

// An error that nobody handles ends what it interrupted, and not the game, unless every frame fails.
static bool play(Stage& stage) {
    constexpr int HOPELESS = 30;
    for (int failedFrames = 0; failedFrames < HOPELESS;) {
        try {
            if (!stage.runFrame())
                return true;
            failedFrames = 0;
        } catch (const std::exception& error) {
            ++failedFrames;
            Log::errorReport("uncaughtErrorHandler", error);
        }
    }
    return false;
}

int main(int count, char** words) {
    Options options = readOptions(count, words);
    std::shared_ptr<Stage> stage = openStage(options.stage);
    if (!stage)
        return 1;
    Machine machine(stage->clock(), INSTALL_FOLDER, desktopStorage("paper-theatre"));
    setReporter([](const std::string& line) { Log::error("platform", line); });
    Log::onTrace = [isAll = options.isLogShown](const std::string& line) {
        if (isAll || line.starts_with("[ERROR]") || line.starts_with("[FATAL"))
            std::cerr << line << '\n';
    };
    AppConfig::setDevVersion(IS_DEVELOPER_BUILD);
    auto game = std::make_shared<MobilePrePreloader>(*stage, options.launchParameters);
    stage->add(game);

    if (options.stage.offscreen)
        stage->clock().repeat(1, [&] { keepPicture(*stage); });
    if (options.seconds > 0)
        stage->clock().call(options.seconds, [&] { stage->quit(); });
    const bool isWell = play(*stage);
    if (options.stage.offscreen)
        keepPicture(*stage);
    // The game ends, and writes its log, while the machine is still there.
    stage->clear();
    game.reset();
    return isWell ? 0 : 1;
}
