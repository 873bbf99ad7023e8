// The files that came with the game are damaged, so that there is nothing to mend them from.
#include "app/Robot.h"
#include "framework/texts/LanguageManager.h"

#include <fstream>

namespace {

enum class Damage { LOGIN_PAGE, CUT_IN_HALF, LOST, EMPTIED };

constexpr const char *STARTS = "the start screen", *WARNS = "the start screen. The game is incomplete",
                     *STOPS = "The game can’t go on";

constexpr const char* MISSED = "a file is damaged: ";

struct DamagedInstallation : testing::Test {
    DamagedInstallation() {
        std::filesystem::copy(original, install, std::filesystem::copy_options::recursive);
    }

    using Damages = std::vector<std::pair<std::string, Damage>>;

    std::string firstStartWith(const Damages& damages) {
        for (const auto& [name, damage] : damages)
            harm(name, damage);
        const std::string seen = whatThePlayerSees();
        for (const auto& [name, damage] : damages)
            std::filesystem::copy_file(original / name, install / name,
                                       std::filesystem::copy_options::overwrite_existing);
        std::filesystem::remove_all(folder.path / "storage");
        return seen;
    }

    void harm(const std::string& name, Damage damage) const {
        if (damage == Damage::LOGIN_PAGE)
            std::ofstream(install / name) << "<html>Please log in</html>";
        else if (damage == Damage::EMPTIED)
            std::ofstream(install / name) << "{}";
        else if (damage == Damage::LOST)
            std::filesystem::remove(install / name);
        else
            std::filesystem::resize_file(install / name, std::filesystem::file_size(install / name) / 2);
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
        missed.clear();
        for (const std::string& line : core.logged.lines)
            if (const size_t place = line.find(MISSED); place != line.npos)
                missed.insert(line.substr(place + std::string_view(MISSED).size()));
        return !isStarted ? told : told.empty() ? STARTS : STARTS + (". " + told);
    }

    const std::filesystem::path original = std::filesystem::absolute("build/content/install");
    std::set<std::string> missed; // the damaged files of which the player would be told
    TemporaryFolder folder;
    const std::filesystem::path install = folder.path / "install";
};

}

// The game stops at the first of these files that it needs.
TEST_F(DamagedInstallation, SaysWhyItCantStart) {
    using enum Damage;
    const std::pair<const char*, Damage> TABLE[] = {
        {"embedded/config.json", LOGIN_PAGE},
        {"embedded/settings.json", CUT_IN_HALF},
        {"embedded/settings.json", LOST}, // the player's save would be taken for a forged one
        {"embedded/settings.json", EMPTIED},
        {"assets/AND_HD/resource.json", LOGIN_PAGE},
        {"assets/AND_HD/en.json", LOGIN_PAGE},
        {"assets/AND_HD/levels.json", CUT_IN_HALF},
        {"assets/AND_HD/MainMenuH/MainMenuH.json", LOGIN_PAGE},
    };
    for (const auto& [name, damage] : TABLE)
        EXPECT_EQ(firstStartWith({{name, damage}}), STOPS) << name;
}

TEST_F(DamagedInstallation, StartsAndWarnsOnceOfAllThatIsMissing) {
    using enum Damage;
    const Damages damages = {
        {"assets/AND_HD/ru.json", CUT_IN_HALF},
        {"assets/AND_HD/default_configs/hero_config.json", LOGIN_PAGE},
        {"assets/AND_HD/MainMenuH/MainMenuH.png", CUT_IN_HALF},
        {"assets/AND_HD/CommonElements/CommonElements.xml", LOGIN_PAGE},
        {"assets/AND_HD/ScreenGameBg/ImageScreenGameBg.jpg", LOGIN_PAGE},
        {"assets/AND_HD/sound/click.mp3", LOGIN_PAGE},
    };
    EXPECT_EQ(firstStartWith(damages), WARNS);
    for (const auto& [name, damage] : damages)
        EXPECT_TRUE(missed.contains(name)) << name;
}

// Files that would hide each other's damage are not damaged together.
TEST_F(DamagedInstallation, StartsWithoutWhatTheStartScreenCanSpare) {
    using enum Damage;
    const Damages TABLE[] = {
        {{"embedded/fonts.json", LOGIN_PAGE},
         {"embedded/SplashBg.jpg", LOGIN_PAGE},
         {"assets/AND_HD/AnimPopupWin/AnimPopupWin_skeleton.json", CUT_IN_HALF}},
        {{"embedded/Comfortaa-Bold.ttf", CUT_IN_HALF}, {"embedded/derezabold.fnt", CUT_IN_HALF}},
        {{"embedded/derezabold.png", LOGIN_PAGE}, {"assets/version.json", LOGIN_PAGE}},
    };
    for (const Damages& damages : TABLE)
        EXPECT_EQ(firstStartWith(damages), STARTS) << damages[0].first;
}

// It takes many minutes: --gtest_also_run_disabled_tests
TEST_F(DamagedInstallation, DISABLED_StartsOrSaysWhyNotWithEveryFile) {
    int count = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(original)) {
        if (!file.is_regular_file())
            continue;
        const std::string name = file.path().lexically_relative(original);
        const std::string seen =
            firstStartWith({{name, ++count % 2 ? Damage::LOGIN_PAGE : Damage::CUT_IN_HALF}});
        std::cout << name << ": " << seen << std::endl;
        EXPECT_TRUE(seen == STARTS || seen == WARNS || seen == STOPS) << name;
    }
}
