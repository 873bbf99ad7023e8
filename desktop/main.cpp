// Opens the stage and lets the play begin.
#include "app/MobilePrePreloader.h"
#include "backstage/Backstage.h"
#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "desktop/Options.h"
#include "platform/basics/Report.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "support/BugReporter.h"
#include "support/CrashNote.h"

#include <csignal>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <iostream>
#include <nlohmann/json.hpp>
#include <sys/file.h>

static std::shared_ptr<Stage> openStage(StageSetup setup) {
    std::string problem;
    std::shared_ptr<Stage> stage = Stage::open(setup, &problem);
    if (!stage && !setup.offscreen) {
        setup.offscreen = true;
        stage = Stage::open(setup, &problem);
    }
    if (!stage)
        std::cerr << "The stage can't be opened: " << problem << "\n";
    else if (stage->isOffscreen())
        std::cout << "The game runs without a window; " PICTURE_FILE " shows what it looks like.\n"
                  << std::flush;
    return stage;
}

// The file is replaced by a rename, so whoever looks at it always finds a whole picture.
static void keepPicture(Stage& stage) {
    Bytes png = stage.picture().toPng();
    std::ofstream(PICTURE_FILE ".new", std::ios::binary)
        .write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    std::rename(PICTURE_FILE ".new", PICTURE_FILE);
}

// An error that nobody handles ends what it interrupted, and not the game, unless every frame fails.
static bool play(Stage& stage) {
    constexpr int MOST_FAILED_FRAMES = 30;
    for (int failedFrames = 0; failedFrames < MOST_FAILED_FRAMES;) {
        try {
            if (!stage.runFrame())
                return true;
            failedFrames = 0;
        } catch (...) {
            ++failedFrames;
            BugReporter::uncaughtErrorHandler();
        }
    }
    return false;
}

// Two games on one storage would overwrite each other's save. The lock ends with the program, however that
// ends. Returns what is in the way, or nothing.
static std::string takeStorage(const std::filesystem::path& storage) {
    std::error_code ignored;
    std::filesystem::create_directories(storage, ignored);
    const int file = open((storage / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (file < 0)
        return "The game can't keep anything in " + storage.string() + ": " + std::strerror(errno) +
               ". XDG_DATA_HOME may name another place.";
    if (flock(file, LOCK_EX | LOCK_NB) != 0)
        return "This game is open already. A friend can play beside it, such as ./play --as gretel.";
    return "";
}

// None where the game plays alone. With a server that the player has named, only the phone's half is used.
static std::unique_ptr<backstage::Backstage> openBackstage(Options& options,
                                                           const std::filesystem::path& home) {
    if (options.isAlone)
        return nullptr;
    std::string problem;
    auto opened = backstage::Backstage::open(
        {home / "backstage", CONTENT_FOLDER, options.user, backstage::Programme::whole()}, problem);
    if (!opened)
        std::cerr << "Backstage can't start, so the game plays without it: " << problem << "\n";
    else if (!options.hasOwnServer())
        options.launchParameters["config_url"] = opened->configAddress();
    return opened;
}

// Closing the terminal ends the game as Ctrl-C does, unless it was started to outlive the terminal.
static void endWithTerminal() {
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN);
}

int main(int count, char** words) {
    constexpr int WRONG_USE = 2;
    Options options;
    if (const std::string problem = options.read({words + 1, words + count}, CONTENT_FOLDER);
        !problem.empty()) {
        std::cerr << problem << "\n";
        return WRONG_USE;
    }
    const std::filesystem::path home = desktopStorage("paper-theatre"),
                                storage = options.user == backstage::PLAYER ? home
                                                                            : home / "friends" / options.user;
    if (const std::string problem = takeStorage(storage); !problem.empty()) {
        std::cerr << problem << "\n";
        return 1;
    }
    std::shared_ptr<Stage> stage = openStage(options.stage);
    if (!stage)
        return 1;
    Machine machine(stage->clock(), CONTENT_FOLDER "/install", storage);
    // A language that is named here replaces what the game's own button has chosen.
    if (options.launchParameters.contains("language")) {
        machine.phone.facts.language = options.launchParameters["language"];
        machine.store.group(AppConfig::SETTINGS).remove(AppConfig::LANGUAGE_CHOICE);
    }
    CrashNote::leaveOnFatalSignals(machine.storage);
    endWithTerminal();
    setReporter([](const std::string& line) { Log::error("platform", line); });
    Log::onTrace = [isAll = options.isLogShown](const std::string& line) {
        if (isAll || Log::isMistake(line))
            std::cerr << line << '\n';
    };
    AppConfig::setDevVersion(IS_DEVELOPER_BUILD);
    const bool hasOwnServer = options.hasOwnServer();
    const auto backstage = openBackstage(options, home);
    if (backstage && !hasOwnServer)
        machine.network.pretend(NetworkType::WIFI); // it stands on this machine, which may have no network
    auto game = std::make_shared<MobilePrePreloader>(*stage, options.launchParameters);
    stage->add(game);

    if (stage->isOffscreen())
        stage->clock().repeat(1, [&] { keepPicture(*stage); });
    if (options.seconds > 0)
        stage->clock().call(options.seconds, [&] { stage->quit(); });
    const bool hasEndedWell = play(*stage);
    if (stage->isOffscreen())
        keepPicture(*stage);
    // The game ends, and writes its log, while the machine is still there.
    stage->clear();
    game.reset();
    return hasEndedWell ? 0 : 1;
}
