// What the real program tells those who look after it arrives at their server.
#include "app/Robot.h"

#include "platform/basics/Codec.h"
#include "support/BugReporter.h"
#include "support/Support.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

// The robot's installation is a link to the built one. This puts a copy in its place, with one more setting.
static void installWithSetting(const std::filesystem::path& folder, const char* key, const Json& value) {
    namespace fs = std::filesystem;
    const fs::path built = fs::absolute("build/content/install"), install = folder / "install";
    // Removes the link alone and leaves what it points to. Without this, the directories below
    // would be made inside the build.
    fs::remove(install);
    fs::create_directories(install);
    // The assets are only read, so a link will do. The embedded part is a real copy, because its
    // settings are rewritten below.
    fs::create_directory_symlink(built / "assets", install / "assets");
    fs::copy(built / "embedded", install / "embedded");
    Json settings = Json::parse(std::ifstream(built / "embedded/settings.json"));
    settings[key] = value;
    std::ofstream(install / "embedded/settings.json") << settings;
}

TEST(SupportPlay, OnlyADevelopersLogIsLiveButEveryLetterNamesItsPage) {
    for (const bool isDeveloper : {false, true}) {
        TemporaryFolder folder;
        // Runs while the robot is being prepared, when the address of the backstage is known but
        // the program has not yet read its settings.
        const auto namePage = [&](backstage::Backstage& backstage) {
            installWithSetting(folder.path, "live_log_url", backstage.address("/"));
        };
        Robot robot(folder.path, {.isDeveloper = isDeveloper, .prepare = namePage});
        std::string letter;
        // Keeps the decoded letter and answers whether there was one, so an empty address counts
        // as not opened.
        robot.machine.phone.setBrowser(
            [&](const std::string& address) { return !(letter = decodeUrl(address)).empty(); });
        Log::sendMobileLog();
        robot.stage.wait(3.5);

        std::string live, kept;
        // The same address receives both kinds of call. Pieces of the live log are joined, as a
        // marker may be in any of them, and only a call with "movesafe" gives the name of the kept
        // page.
        for (const Json& call : robot.calls("/logger.php")) {
            live += call.value("ll_log", "");
            kept += call.contains("movesafe") ? call.value("ll_name", "") : "";
        }
        // Compares two truths: the marker must be there for a developer and must be absent for a
        // player.
        EXPECT_EQ(live.find("[PRELOAD-STEP-2]") != std::string::npos, isDeveloper);
        EXPECT_THAT(kept, testing::StartsWith(isDeveloper ? "play_" : "null"));
        // The name that went to the server must be the one in the letter, or its reader would open
        // a page that isn't there.
        EXPECT_THAT(letter,
                    HasSubstr("'Autologger' Log:\n" + robot.backstage().address("/?file=") + kept + ".txt"));
    }
}

TEST(SupportPlay, ALogABugReportAndATicketArrive) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true, .level = 9});
    robot.openMap();
    const std::string userId = robot.me().socialID();
    std::string letter;
    robot.machine.phone.setBrowser([&](const std::string& address) {
        letter = decodeUrl(address);
        return true;
    });

    // The first upload fails and no more, so the two calls counted below are the failure and the
    // second try.
    robot.spoil("/log", {.kind = Fault::FAILING, .times = 1});
    robot.press("BtnSettings");
    robot.stage.wait(1);
    // The settings have one of two buttons for this, so the one that is there gets pressed.
    robot.press(Robot::find(*robot.stage, "BtnFeedback") ? "BtnFeedback" : "BtnMessage");
    robot.until("the letter opens", [&] { return !letter.empty(); });
    // Fatal, because the next line reads the second call by its index.
    ASSERT_EQ(robot.calls("/log").size(), 2u);
    EXPECT_THAT(robot.calls("/log")[1].value("log", ""), HasSubstr("[PRELOAD-STEP-2]"));
    EXPECT_THAT(letter, testing::StartsWith("mailto:support@"));
    EXPECT_THAT(letter, HasSubstr("Soc UID: " + userId));
    EXPECT_THAT(letter, HasSubstr("v.1026005\nRaw Log:\nfile://"));

    // The cast to a reference throws if another kind of reporter is installed.
    dynamic_cast<BugReporter&>(*Log::bugReporter).isAttachScreenShot = true;
    try {
        robot.stage->at(99);
    } catch (...) {
        // Called inside the catch block, where the exception is still the current one and the
        // handler can ask for it.
        BugReporter::uncaughtErrorHandler();
    }
    robot.stage.wait(0.5);
    ASSERT_EQ(robot.calls("/bug").size(), 1u);
    const Json report = robot.calls("/bug")[0];
    EXPECT_EQ(report["user_id"], userId);
    EXPECT_EQ(report["network"], "prod_fb");
    // The trace is one line: a frame number, a bar, a function with its brackets, and an arrow to
    // the next frame.
    EXPECT_THAT(report.value("stack_trace", ""), testing::ContainsRegex("^0 [|] .+[(][)] <- "));
    EXPECT_THAT(report.value("log", ""), HasSubstr("AppVersion: "));
    EXPECT_TRUE(Bitmap::decode(Base64Fast::decode(report.value("screen", ""))));

    std::string answer;
    robot.system().getController<Support>()->sendTicket(
        robot.backstage().address("/ticket"), "Where is my crown?", [&](auto& text) { answer = text; });
    robot.until("the desk answers", [&] { return !answer.empty(); });
    EXPECT_THAT(answer, HasSubstr("success"));
    const std::string ticket = robot.calls("/ticket").at(0).value("parts", "");
    // The blank line parts the headers of a form field from its value, so this checks the framing
    // along with the words.
    EXPECT_THAT(ticket, HasSubstr("name=\"message\";\r\n\r\nWhere is my crown?\r\n"));
    EXPECT_THAT(ticket, HasSubstr("[PRELOAD-STEP-2]"));
}

TEST(SupportPlay, TheCrashOfTheLastRunIsReportedAtTheStart) {
    TemporaryFolder folder;
    // A robot that only lends its storage. It is gone at the end of the statement, and the file
    // waits for the next start.
    Robot(folder.path)
        .machine.storage.write("data/log/crash.txt",
                               std::string("11\nplayer fb gretel\n./game(_ZN4Wolf4blowEv+0x1f)[0x55]\n"));
    Robot robot(folder.path, RobotSetup{});
    const Json report = robot.calls("/bug").at(0);
    // The 11 on the file's first line leads the trace, and _ZN4Wolf4blowEv is told as Wolf.blow().
    // The player comes from the last word of the second line.
    EXPECT_EQ(report["stack_trace"], "11 | Wolf.blow()");
    EXPECT_EQ(report["user_id"], "gretel");
    // The file must go once it is reported, or every later start would report the same crash
    // again.
    EXPECT_FALSE(robot.machine.storage.exists("data/log/crash.txt"));
}
