#include "app/Robot.h"

// The small art is no part of an ordinary build: content build build/content-sd --platform AND_SD
TEST(SmallPhone, StartsWithItsOwnArt) {
    const auto install = std::filesystem::absolute("build/content-sd/install");
    if (!std::filesystem::exists(install))
        GTEST_SKIP() << "only with the art for small phones";
    TemporaryFolder folder;
    std::filesystem::create_directory_symlink(install, folder.path / "install");
    TestCore core(folder.path);
    core.machine.phone.facts.screenDpi = 640;
    StageForTests stage(1024, 600);
    stage->clock().add({&core.clock, [](Animated*) {}});
    stage->add(std::make_shared<MobilePrePreloader>(*stage, Json::object()));
    const auto look = [&](const char* name) {
        for (int step = 0; step < 60; ++step) {
            stage.wait(0.1);
            core.settle();
        }
        StageForTests::save(stage->picture(), name);
    };
    look("small_phone_start");
    EXPECT_TRUE(Device::isSD());
    if (const auto play = Robot::find(*stage, "BtnPlay"))
        stage.tap(StageForTests::middle(*play));
    look("small_phone_level");
    EXPECT_TRUE(SystemManager::getInstance()->screenManager()->shows<PlayLevel>());
    stage->clear();
}
