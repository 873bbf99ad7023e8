// The files that came with the game are damaged, so that there is nothing to mend them from.
#include "app/Robot.h"
#include "framework/texts/LanguageManager.h"

#include <fstream>

namespace {

enum class Damage { LOGIN_PAGE, CUT_IN_HALF, LOST, EMPTIED };

constexpr const char *STARTS = "the start screen", *WARNS = "the start screen. The game is incomplete",
                     *STOPS = "The game can’t go on";

struct DamagedInstallation : testing::Test {
    DamagedInstallation() {
        std::filesystem::copy(original, install, std::filesystem::copy_options::recursive);
    }

    std::string firstStartWith(const std::string& name, Damage damage) {
        if (damage == Damage::LOGIN_PAGE)
            std::ofstream(install / name) << "<html>Please log in</html>";
        else if (damage == Damage::EMPTIED)
            std::ofstream(install / name) << "{}";
        else if (damage == Damage::LOST)
            std::filesystem::remove(install / name);
        else
            std::filesystem::resize_file(install / name, std::filesystem::file_size(install / name) / 2);
        const std::string seen = whatThePlayerSees();
        std::filesystem::copy_file(original / name, install / name,
                                   std::filesystem::copy_options::overwrite_existing);
        std::filesystem::remove_all(folder.path / "storage");
        return seen;
    }

    // The screen, if it comes with its texts, and the titles of the alerts.
    std::string whatThePlayerSees() {
        TestCore core(folder.path);
        StageForTests stage(1024, 768);
        stage->clock().add({&core.clock, [](Animated*) {}});
        std::string told;
        core.machine.phone.setAlerts([&](const Alert& alert) {
            told += alert.title;
            return 0;
        });
        stage->add(std::make_shared<MobilePrePreloader>(*stage, Json::object()));
        for (int step = 0; step < 600 && told != STOPS && !core.logged.has("[PRELOAD-STEP-12]"); ++step) {
            stage->step(0.1);
            core.settle();
        }
        const bool isStarted =
            core.logged.has("[PRELOAD-STEP-12]") && Robot::find(*stage, "BtnPlay") &&
            SystemManager::getInstance()->languageManager()->hasTranslation("support_email_title");
        stage->clear();
        return !isStarted ? told : told.empty() ? STARTS : STARTS + (". " + told);
    }

    const std::filesystem::path original = std::filesystem::absolute("build/content/install");
    TemporaryFolder folder;
    const std::filesystem::path install = folder.path / "install";
};

}

TEST_F(DamagedInstallation, StartsOrSaysWhyNotWithEachKindOfFile) {
    using enum Damage;
    const std::tuple<const char*, Damage, const char*> TABLE[] = {
        {"embedded/config.json", LOGIN_PAGE, STOPS},
        {"embedded/settings.json", CUT_IN_HALF, STOPS},
        {"embedded/settings.json", LOST, STOPS}, // the player's save would be taken for a forged one
        {"embedded/settings.json", EMPTIED, STOPS},
        {"embedded/fonts.json", LOGIN_PAGE, STARTS},
        {"embedded/Comfortaa-Bold.ttf", CUT_IN_HALF, STARTS},
        {"embedded/derezabold.fnt", CUT_IN_HALF, STARTS},
        {"embedded/derezabold.png", LOGIN_PAGE, STARTS},
        {"embedded/SplashBg.jpg", LOGIN_PAGE, STARTS},
        {"assets/version.json", LOGIN_PAGE, STARTS},
        {"assets/AND_HD/resource.json", LOGIN_PAGE, STOPS},
        {"assets/AND_HD/en.json", LOGIN_PAGE, STOPS},
        {"assets/AND_HD/ru.json", CUT_IN_HALF, WARNS},
        {"assets/AND_HD/levels.json", CUT_IN_HALF, STOPS},
        {"assets/AND_HD/default_configs/hero_config.json", LOGIN_PAGE, WARNS},
        {"assets/AND_HD/MainMenuH/MainMenuH.json", LOGIN_PAGE, STOPS},
        {"assets/AND_HD/MainMenuH/MainMenuH.png", CUT_IN_HALF, WARNS},
        {"assets/AND_HD/CommonElements/CommonElements.xml", LOGIN_PAGE, WARNS},
        {"assets/AND_HD/ScreenGameBg/ImageScreenGameBg.jpg", LOGIN_PAGE, WARNS},
        // The start screen needs neither of these.
        {"assets/AND_HD/sound/click.mp3", LOGIN_PAGE, STARTS},
        {"assets/AND_HD/AnimPopupWin/AnimPopupWin_skeleton.json", CUT_IN_HALF, STARTS},
    };
    for (const auto& [name, damage, expected] : TABLE)
        EXPECT_EQ(firstStartWith(name, damage), expected) << name;
}

// It takes many minutes: --gtest_also_run_disabled_tests
TEST_F(DamagedInstallation, DISABLED_StartsOrSaysWhyNotWithEveryFile) {
    int count = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(original)) {
        if (!file.is_regular_file())
            continue;
        const std::string name = file.path().lexically_relative(original);
        const std::string seen = firstStartWith(name, ++count % 2 ? Damage::LOGIN_PAGE : Damage::CUT_IN_HALF);
        std::cout << name << ": " << seen << std::endl;
        EXPECT_TRUE(seen == STARTS || seen == WARNS || seen == STOPS) << name;
    }
}
