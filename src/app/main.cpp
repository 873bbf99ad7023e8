// Opens the stage and lets the play begin.
//     theatre [LEVEL] [--offscreen] [--seconds N] [--size WIDTHxHEIGHT]
#include "app/Main.h"
#include "app/MobilePrePreloader.h"
#include "core/Log.h"
#include "platform/Machine.h"
#include "platform/Stage.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iostream>

// What the command line and the environment ask for. openStage may still change stage.offscreen,
// and main goes by the changed value.
struct Options {
    StageSetup stage;
    double seconds = 0; // then it ends; 0 is never
    int level = 0;      // is played at once
};

static Options readOptions(int count, char** words) {
    Options options;
    const char *display = std::getenv("DISPLAY"), *wayland = std::getenv("WAYLAND_DISPLAY");
    // A variable that is set but empty counts as no display; one filled variable is enough for a
    // window.
    options.stage.offscreen = !(display && *display) && !(wayland && *wayland);
    // The first word is the program itself. A flag without its value falls through to the last
    // branch, where atoi makes it level 0.
    for (int i = 1; i < count; ++i) {
        if (!std::strcmp(words[i], "--offscreen"))
            options.stage.offscreen = true;
        else if (!std::strcmp(words[i], "--seconds") && i + 1 < count)
            options.seconds = std::atof(words[++i]);
        else if (!std::strcmp(words[i], "--size") && i + 1 < count)
            std::sscanf(words[++i], "%dx%d", &options.stage.width, &options.stage.height);
        else
            options.level = std::atoi(words[i]);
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
    // Reached when no window was wanted or none could be opened. The flag is written into the
    // caller's setup, so main knows that pictures have to be kept.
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
    // The stream is a temporary, so the file is closed at the end of this statement and complete
    // before it is renamed over the old one.
    std::ofstream(PICTURE_FILE ".new", std::ios::binary)
        .write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    std::rename(PICTURE_FILE ".new", PICTURE_FILE);
}

int main(int count, char** words) {
    Options options = readOptions(count, words);
    std::shared_ptr<Stage> stage = openStage(options.stage);
    if (!stage)
        return 1;
    // Set before the machine and the game are built, so that their first lines are traced too.
    if (std::getenv("THEATRE_LOG"))
        Log::onTrace = [](const std::string& line) { std::cerr << line << "\n"; };
    // Locals are destroyed in reverse order, so the game goes before the machine, and the machine
    // before this hold on the stage.
    Machine machine(stage->clock(), INSTALL_FOLDER, desktopStorage("paper-theatre"));
    auto preloader = std::make_shared<MobilePrePreloader>(*stage, machine.install);
    Main game(*stage, options.level);
    // Added once Main is built, so it comes after whatever that constructor puts on the stage.
    stage->add(preloader);
    Listener ready = game.on(Main::APPLICATION_READY, [&] { preloader->removeFromParent(true); });

    if (options.stage.offscreen)
        stage->clock().repeat(1, [&] { keepPicture(*stage); });
    // Quitting goes through the clock and ends the loop below, so the last picture is still
    // written.
    if (options.seconds > 0)
        stage->clock().call(options.seconds, [&] { stage->quit(); });
    while (stage->runFrame()) {
    }
    // The timer keeps one picture a second; this one catches the state at the very end.
    if (options.stage.offscreen)
        keepPicture(*stage);
    return 0;
}
