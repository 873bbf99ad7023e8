// What the real program tells those who look after it arrives at their server.
#include "app/Robot.h"

#include "platform/basics/Codec.h"
#include "support/BugReporter.h"
#include "support/Support.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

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

    robot.spoil("/log", {.kind = Fault::FAILING, .times = 1});
    robot.press("BtnSettings");
    robot.stage.wait(1);
    robot.press(Robot::find(*robot.stage, "BtnFeedback") ? "BtnFeedback" : "BtnMessage");
    robot.until("the letter opens", [&] { return !letter.empty(); });
    ASSERT_EQ(robot.calls("/log").size(), 2u);
    EXPECT_THAT(robot.calls("/log")[1].value("log", ""), HasSubstr("[PRELOAD-STEP-2]"));
    EXPECT_THAT(letter, testing::StartsWith("mailto:support@"));
    EXPECT_THAT(letter, HasSubstr("Soc UID: " + userId));
    EXPECT_THAT(letter, HasSubstr("v.1026005\nRaw Log:\nfile://"));

    dynamic_cast<BugReporter&>(*Log::bugReporter).isAttachScreenShot = true;
    try {
        robot.stage->at(99);
    } catch (...) {
        BugReporter::uncaughtErrorHandler();
    }
    robot.stage.wait(0.5);
    ASSERT_EQ(robot.calls("/bug").size(), 1u);
    const Json report = robot.calls("/bug")[0];
    EXPECT_EQ(report["user_id"], userId);
    EXPECT_EQ(report["network"], "prod_fb");
    EXPECT_THAT(report.value("stack_trace", ""), testing::StartsWith("0 | Container.at() <- "));
    EXPECT_THAT(report.value("log", ""), HasSubstr("AppVersion: "));
    EXPECT_TRUE(Bitmap::decode(Base64Fast::decode(report.value("screen", ""))));

    std::string answer;
    robot.system().getController<Support>()->sendTicket(
        robot.backstage().address("/ticket"), "Where is my crown?", [&](auto& text) { answer = text; });
    robot.until("the desk answers", [&] { return !answer.empty(); });
    EXPECT_THAT(answer, HasSubstr("success"));
    const std::string ticket = robot.calls("/ticket").at(0).value("parts", "");
    EXPECT_THAT(ticket, HasSubstr("name=\"message\";\r\n\r\nWhere is my crown?\r\n"));
    EXPECT_THAT(ticket, HasSubstr("[PRELOAD-STEP-2]"));
}

TEST(SupportPlay, TheCrashOfTheLastRunIsReportedAtTheStart) {
    TemporaryFolder folder;
    Robot(folder.path)
        .machine.storage.write("data/log/crash.txt", std::string("11\n./game(_ZN4Wolf4blowEv+0x1f)[0x55]\n"));
    Robot robot(folder.path, RobotSetup{});
    EXPECT_EQ(robot.calls("/bug").at(0)["stack_trace"], "11 | Wolf.blow()");
}
