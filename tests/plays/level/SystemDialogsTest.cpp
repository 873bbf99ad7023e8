// The dialogs about the game itself, in the real program.
#include "plays/level/Veteran.h"

#include "framework/texts/LanguageManager.h"
#include "hud/dialogs/SystemDialogs.h"
#include "platform/text/Text.h"

// Shows the game's own dialogs and compares what they say with the texts of the LanguageManager
// under the expected keys. Some are shown directly, others follow an event or a button. The
// dialogs of the download depend on the static state of the updater, so each play sets whether the
// base content is used before it begins. Progress is either dispatched by hand or left to requests
// that fail. shownText reads a text by its path in a dialog's view, and that path must lead to a
// Text, as the cast to a reference throws otherwise.
static std::string shownText(const Dialog* dialog, const char* path) {
    const auto text = GUIUtil::getChildByPath(path, dialog->viewObject().get());
    return dynamic_cast<Text&>(*text).text();
}

TEST(SystemDialogs, ANoticeGoesByItselfWhileTheLevelGoesOnAndASecondGameIsToldOf) {
    Veteran robot;
    robot.practise();
    const LanguageManager& words = *robot.system().languageManager();
    // The third notice brings a key of its own, "no_such_text", and must still show the words of
    // "connection_lost".
    for (const auto& [notice, key] : {std::pair{Disconnected{}, "connection_lost"},
                                      {Disconnected{.isConnected = true}, "connection_restored"},
                                      {Disconnected{true, 1, "no_such_text"}, "connection_lost"}}) {
        const Dialog* dialog = robot.dialogs().show(notice);
        robot.until("the notice is there", [&] { return robot.isTold<Disconnected>(); });
        EXPECT_EQ(shownText(dialog, "tfTitle"), words.get(key));
        EXPECT_TRUE(robot.canMove());
        // Each notice has one second more than its own hideAfter to disappear.
        robot.until("it has gone", [&] { return !robot.isTold<Disconnected>(); }, notice.hideAfter + 1);
    }

    robot.system().getController<ServerConnection>()->dispatch(ServerConnection::DUBLICATE_GAME);
    robot.until("the player is told", [&] { return robot.sees<DuplicateGameStarted>(); });
    EXPECT_EQ(shownText(robot.dialogs().currentDialog(), "txt"), words.get("too_many_instance_text"));
}

TEST(SystemDialogs, ADownloadTellsOfTheNetworkAndOfItsFilesAndThenGoes) {
    using Updater = MobileBackloadAssetsUpdater;
    Veteran robot;
    Updater::setIsBaseContentUsed(true);
    robot.setNetwork(false);
    robot.dialogs().show(LoadOriginContent{.isCloseHidden = true});
    robot.until("the rest is offered", [&] { return robot.sees<LoadOriginContent>(); });
    const LanguageManager& words = *robot.system().languageManager();

    robot.press("BtnDownload");
    // Neither the back key nor a turned window may close the dialog, and after the turn it must
    // still show the download and not the offer.
    robot.stage->key({.back = true});
    robot.turn(768, 1024);
    ASSERT_TRUE(robot.sees<LoadOriginContent>());
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnDownload"));
    EXPECT_TRUE(Robot::find(*robot.stage, "BtnClose")) << "nobody is locked in without a network";
    EXPECT_EQ(shownText(robot.dialogs().currentDialog(), "ProgressDownload.txt1"),
              words.get("no_internet_mob"));

    // Progress is told by hand, as there is no network: 3 of 12 must appear behind the text as " :
    // 3 / 12".
    Updater::getInstance().dispatch(Updater::LOADING_COMPLETE, {.totalAssets = 12, .loadedAssets = 3});
    robot.look("download");
    EXPECT_EQ(shownText(robot.dialogs().currentDialog(), "ProgressDownload.txt1"),
              words.get("new_content_download_text1"));
    EXPECT_EQ(shownText(robot.dialogs().currentDialog(), "ProgressDownload.txt2"),
              words.get("new_content_download_text2") + " : 3 / 12");

    Updater::setIsBaseContentUsed(false);
    Updater::getInstance().dispatch(Updater::LOADING_COMPLETE, {.totalAssets = 12, .loadedAssets = 12});
    robot.until("it has gone", [&] { return !robot.dialogs().currentDialog(); });
}

TEST(SystemDialogs, ADownloadThatKeepsFailingMayBeTriedAgainOrLeft) {
    Veteran robot(RobotSetup{});
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(true);
    // The fault has no count, so the second attempt fails like the first.
    robot.spoil("/content/", {Fault::FAILING});
    robot.press("BtnPlay");
    robot.until("the rest is offered", [&] { return robot.sees<LoadOriginContent>(); });
    // The way out is missing until a download has failed. Below, the same button closes the
    // dialog.
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnClose"));
    for (int attempt = 0; attempt < 2; ++attempt) {
        robot.press("BtnDownload");
        EXPECT_FALSE(Robot::find(*robot.stage, "BtnDownload"));
        robot.until("it is offered again",
                    [&] { return Robot::find(*robot.stage, "BtnDownload") != nullptr; });
    }
    robot.look("download_failed");
    robot.press("BtnClose");
    robot.stage.wait(2);
    EXPECT_FALSE(robot.dialogs().currentDialog());
    EXPECT_TRUE(robot.screens().shows<Start>());
    EXPECT_TRUE(MobileBackloadAssetsUpdater::isBaseContentUsed());
    // Whoever gives up the download goes on with the base content, and the map must still open
    // with it.
    robot.openMap();
}
