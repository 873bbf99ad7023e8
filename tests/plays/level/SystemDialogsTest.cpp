// The dialogs about the game itself, in the real program.
#include "plays/level/Veteran.h"

#include "core/net/InternetChecker.h"
#include "framework/texts/LanguageManager.h"
#include "hud/dialogs/SystemDialogs.h"
#include "platform/text/Text.h"

TEST(SystemDialogs, ADownloadTellsOfTheNetworkAndOfItsFilesAndThenGoes) {
    using Updater = MobileBackloadAssetsUpdater;
    Veteran robot;
    Updater::setIsBaseContentUsed(true);
    robot.setNetwork(false);
    ASSERT_FALSE(InternetChecker::checkInternetConnection());
    robot.dialogs().show(LoadOriginContent{.isCloseHidden = true});
    robot.until("the rest is offered", [&] { return robot.sees<LoadOriginContent>(); });
    const auto shown = [&](const char* path) {
        const auto text = GUIUtil::getChildByPath(path, robot.dialogs().currentDialog()->viewObject().get());
        return dynamic_cast<Text&>(*text).text();
    };
    const LanguageManager& words = *robot.system().languageManager();

    robot.press("BtnDownload");
    robot.stage->key({.back = true});
    robot.turn(768, 1024);
    ASSERT_TRUE(robot.sees<LoadOriginContent>());
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnDownload") || Robot::find(*robot.stage, "BtnClose"));
    EXPECT_EQ(shown("ProgressDownload.txt1"), words.get("no_internet_mob"));

    Updater::getInstance().dispatch(Updater::LOADING_COMPLETE, {.totalAssets = 12, .loadedAssets = 3});
    robot.look("download");
    EXPECT_EQ(shown("ProgressDownload.txt1"), words.get("new_content_download_text1"));
    EXPECT_EQ(shown("ProgressDownload.txt2"), words.get("new_content_download_text2") + " : 3 / 12");

    Updater::getInstance().dispatch(Updater::LOADING_COMPLETE, {.totalAssets = 12, .loadedAssets = 12});
    robot.until("it has gone", [&] { return !robot.dialogs().currentDialog(); });
}
