// The files that came with the game are damaged, so that there is nothing to mend them from.
#include "app/Robot.h"
#include "framework/texts/LanguageManager.h"

#include <fstream>

namespace {

// The real installation, but for one file that holds nonsense.
void installWithDamage(const std::filesystem::path& folder, const std::string& name) {
    using enum std::filesystem::copy_options;
    std::filesystem::copy(std::filesystem::absolute("build/content/install"), folder / "install", recursive);
    std::ofstream(folder / "install" / name) << "<html>Please log in</html>";
}

// What the player is told, or else that the start screen is there with its texts.
std::string outcomeWithDamaged(const std::string& name) {
    TemporaryFolder folder;
    installWithDamage(folder.path, name);
    TestCore core(folder.path);
    StageForTests stage(1024, 768);
    stage->clock().add({&core.clock, [](Animated*) {}});
    std::string outcome;
    core.machine.phone.setAlerts([&](const Alert& alert) {
        outcome = alert.text;
        return 0;
    });
    stage->add(std::make_shared<MobilePrePreloader>(*stage, Json::object()));
    for (int step = 0; step < 600 && outcome.empty(); ++step) {
        stage->step(0.1);
        core.settle();
        if (core.logged.has("[PRELOAD-STEP-11]") && Robot::find(*stage, "BtnPlay"))
            outcome = SystemManager::getInstance()->languageManager()->hasTranslation("support_email_title")
                          ? "starts"
                          : "no texts";
    }
    stage->clear();
    return outcome;
}

}

TEST(DamagedInstallation, StartsOrSaysWhyNot) {
    const char* const DAMAGED = "Some of its files are damaged. Please install it again.";
    const std::pair<const char*, const char*> TABLE[] = {
        {"embedded/config.json", DAMAGED},
        {"embedded/settings.json", "starts"},
        {"embedded/fonts.json", "starts"},
        {"assets/version.json", "starts"},
        {"assets/AND_HD/resource.json", DAMAGED},
        {"assets/AND_HD/en.json", DAMAGED},
        {"assets/AND_HD/ru.json", "starts"},
        {"assets/AND_HD/levels.json", DAMAGED},
        {"assets/AND_HD/default_configs/hero_config.json", "starts"},
        {"assets/AND_HD/MainMenuH/MainMenuH.json", DAMAGED},
        {"assets/AND_HD/MainMenuH/MainMenuH.png", "starts"},
    };
    for (const auto& [name, expected] : TABLE)
        EXPECT_EQ(outcomeWithDamaged(name), expected) << name;
}
