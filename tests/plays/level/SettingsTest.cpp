// The switches of the start screen's settings and the buttons in the map's corner, in the real program.
#include "plays/level/Veteran.h"

#include "core/config/AppConfig.h"
#include "framework/audio/AudioManager.h"
#include "framework/texts/LanguageManager.h"
#include "hud/dialogs/SystemDialogs.h"
#include "services/MobileController.h"

// Plays two scenes through a Veteran in the running program. The first presses the switches of the
// settings and compares the game's own state with the icon on the button, then walks through the
// languages. The second opens the panels in the map's corner and ends by leaving the game, which
// shows in what the stage's frames return.
TEST(Settings, EachSwitchTurnsItsSettingOffAndOnAndTheLanguagesGoRound) {
    Veteran robot;
    const AudioManager& audio = *robot.system().audioManager();
    Mobile& mobile = robot.system().getController<MobileController>()->mobile();
    const struct {
        const char *button, *offIcon;
        std::function<bool()> isOn;
    } SWITCHES[] = {{"BtnMusic", "IconMusic_off", [&] { return audio.isMusicOn(); }},
                    {"BtnSound", "IconSound_off", [&] { return audio.isSoundOn(); }},
                    {"BtnNotify", "IconNotify_off", [&] { return mobile.isLocalPushEnabled(); }}};
    robot.press("BtnSettings");
    for (const auto& [button, offIcon, isOn] : SWITCHES)
        for (bool isWanted : {false, true}) {
            robot.press(button);
            const auto& view = dynamic_cast<Container&>(*Robot::find(*robot.stage, button));
            EXPECT_EQ(isOn(), isWanted) << button;
            EXPECT_EQ(view.find(offIcon)->visible(), !isWanted) << button;
        }

    std::set<std::string> seen;
    // With n languages, n presses must show n different codes. As the last of them must be "en",
    // the round closes there.
    for (size_t press = 0; press < AppConfig::languageCodeArray().size(); ++press) {
        robot.press("BtnLanguage");
        EXPECT_TRUE(seen.insert(robot.system().languageManager()->currentLanguageCode()).second);
    }
    EXPECT_EQ(robot.system().languageManager()->currentLanguageCode(), "en");
    EXPECT_EQ(robot.errors(), "");
}

TEST(Settings, TheMapsCornerLeadsToTheGamesServiceAndOutOfTheGame) {
    Veteran robot(RobotSetup{.level = 44});
    robot.openMap();
    robot.press("BtnGoogle");
    for (const char* button : {"BtnAchieve", "BtnAskGifts"}) {
        robot.press(button);
        robot.press("BtnRehearsalClose");
    }
    // Two presses must have sent two calls, and they must differ, or both buttons would lead to
    // the same screen.
    const std::vector<Json> shown = robot.calls("games/screen");
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_NE(shown[0], shown[1]);

    robot.press("BtnSettings");
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnAchieve")) << "one panel closes the other";
    robot.press("BtnExit");
    robot.until("the player is asked", [&] { return robot.sees<ExitGame>(); });
    // A frame returns true while the program goes on. Asking the player must not end it yet, only
    // the answer does.
    EXPECT_TRUE(robot.stage->runFrame());
    robot.press("BtnExitDialog");
    EXPECT_FALSE(robot.stage->runFrame());
}
