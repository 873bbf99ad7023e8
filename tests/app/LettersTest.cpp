// Letters from friends in the real program.
#include "app/Robot.h"

#include "server/offline/MobileServerManager.h"
#include "services/MobileController.h"
#include "social/MailModel.h"

TEST(Letters, WaitInTheTopPanelOfTheMap) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    // Two letters of different types from the same sender. The handlers below hold this list by
    // reference, so each answer tells its state at that moment.
    std::vector<Json> box = {{{"id", 1}, {"type", 2}, {"user_from", "3"}, {"lifetime", 7000}},
                             {{"id", 2}, {"type", 1}, {"user_from", "3"}, {"lifetime", 90}}};
    auto& server = *robot.system().getController<MobileServerManager>();
    server.answerOffline("mail/get", [&](const Json&, Json&) {
        return Json{{"data", {{"mail", {{"list", box}, {"count", box.size()}}}}}};
    });
    // Whichever letter the request names, the last one is taken out, so the box shrinks from two
    // letters to one. That one is what the test waits for at its end.
    server.answerOffline("mail/accept", [&](const Json&, Json&) {
        box.pop_back();
        return Json{{"data", Json::object()}};
    });
    // Both answers are in place before the login, so a request for letters that follows it finds
    // them.
    robot.system().getController<MobileController>()->mobile().socialManager().connected("fb", "me");
    robot.screens().show(Lobby{});
    robot.until("the letters have come", [&] { return robot.system().getModel<MailModel>()->hasMail(); });
    robot.stage.wait(2);
    robot.look("map_letters");

    robot.press("BtnMailInPanel");
    robot.until("they are shown", [&] { return robot.sees<Mail>(); });
    robot.press("BtnMail");
    robot.until("one was accepted", [&] { return robot.system().getModel<MailModel>()->mailCount() == 1; });
    robot.look("letters");
}
