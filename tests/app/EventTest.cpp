// A timed event in the real program, with a game server on this machine.
#include "app/Robot.h"
#include "features/event/EventLocationController.h"
#include "server/GameServerForTests.h"

#include <fstream>

namespace {

// The parser throws if the file is missing or broken, so a test can't go on with an empty event.
// Paths are taken from the working directory.
Json readJson(const std::string& file) {
    std::ifstream stream(file);
    return Json::parse(stream);
}

// A robot with a server of its own whose event has been announced, standing on the great map. The
// constructor does all of this, so a test can go straight on to accept the invitation.
struct EventPlayer {
    EventPlayer(int width, int height, int seconds) : robot(folder.path, width, height) {
        server.startEvent(readJson("build/content/server/events/mother-holle.json").dump(), seconds);
        Json configuration = readJson("content/embedded/config.json");
        // The server's values replace those of the same name in the embedded file, so the game
        // talks to the server of this test. The configuration is reset first, as the robot has
        // already been started by now.
        configuration.update(server.configuration());
        AppConfig::reset();
        AppConfig::initialize(configuration, Json::object());
        // The player's data must be handed on to the game's controllers, or the event would never
        // be announced and the next wait would not end well.
        connection().gameServerManager().authorize(
            "fb", "7", [this](const Json& answer) { connection().dispatchSections(answer.at("data")); });
        robot.until("the event is announced", [&] { return event().canShowEventDialog(); });
        robot.screens().show(Lobby{});
        robot.until("the map is there", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
    }

    ServerConnection& connection() { return *robot.system().getController<ServerConnection>(); }
    EventLocationController& event() { return *robot.system().getController<EventLocationController>(); }

    // Leaves the robot on the event's map, with no invitation open.
    void accept() {
        robot.dialogs().show(EventInvitation{});
        robot.until("the invitation is there", [&] { return robot.sees<EventInvitation>(); });
        robot.stage.wait(1);
        robot.look("event_invitation" + window());
        robot.press("BtnBegin");
        robot.until("the event's map is there",
                    [&] { return robot.screens().shows<EventLocation>() && robot.isResting(); });
        robot.stage.wait(3);
        robot.look("event_map" + window());
    }

    // The width tells the pictures of the two positions apart: "_1024" lying and "_768" standing.
    std::string window() { return "_" + std::to_string(int(robot.stage->stageWidth())); }

    // Members are built in this order, and the robot needs the folder's path. They go in reverse,
    // so the robot is gone before its server and its folder.
    TemporaryFolder folder;
    GameServerForTests server;
    Robot robot;
};

}

// The whole way is gone twice, lying and standing, each time with a new player and a new server,
// so the second pass has its reward still to win.
TEST(Event, TheInvitedPlayerWinsALevelAndTakesTheReward) {
    for (const Point size : {Point{1024, 768}, Point{768, 1024}}) {
        EventPlayer player(int(size.x), int(size.y), 200'000);
        Robot& robot = player.robot;
        player.accept();
        robot.press("BtnInfo");
        robot.until("the rules are there", [&] { return robot.sees<EventInformation>(); });
        robot.stage.wait(1);
        robot.look("event_rules" + player.window());
        robot.press("BtnClose");
        robot.until("they are gone", [&] { return !robot.dialogs().currentDialog(); });

        // The name of the point ends with the number of the level, which is used again below to
        // ask whether its reward was taken.
        robot.press("Point_S_1000010001");
        robot.until("the level is offered", [&] { return robot.sees<EnterLevel>(); });
        robot.stage.wait(1);
        robot.look("event_level" + player.window());
        robot.press("BtnNext");
        robot.until("the level begins", [&] { return robot.level() && robot.isResting(); });
        // The win is told to the controller instead of being played, as only what follows it
        // matters here.
        robot.system().getController<GameController>()->gameWin(1500, 2);
        robot.until("the feast is there", [&] { return robot.sees<Victory>(); });
        robot.stage.wait(2);
        robot.press("BtnNext");
        robot.until("the reward is there", [&] { return robot.sees<EventAward>(); });
        robot.stage.wait(2);
        robot.look("event_reward" + player.window());
        robot.press("BtnTake");
        robot.until("the next level is offered", [&] { return robot.sees<EnterLevel>(); });
        EXPECT_TRUE(robot.system().getModel<EventLocationModel>()->isAlreadyGotRewards(1000010001));
        robot.press("BtnClose");
        robot.until("the map is seen", [&] { return !robot.dialogs().currentDialog(); });
        robot.stage.wait(1);
        robot.look("event_after" + player.window());
        // The end of the level must reach the server exactly once, however many dialogs were
        // closed since.
        EXPECT_EQ(std::ranges::count(player.server.methods, "event/endlevel"), 1);
    }
}

TEST(Event, LeadsBackWhenItsTimeIsOver) {
    EventPlayer player(1024, 768, 200'000);
    Robot& robot = player.robot;
    player.accept();
    // The event was started with 200000 seconds to go. The server now says 3, and the game learns
    // of it only by asking, which getStatus does.
    player.server.event["expires"] = 3;
    robot.system().getModel<EventLocationModel>()->getStatus(nullptr);
    robot.press("BtnInfo");
    // Longer than the 3 that were left, so the event ends while the rules are open. The player
    // must be led away only after closing them.
    robot.stage.wait(8);
    EXPECT_TRUE(robot.screens().shows<EventLocation>()) << "the player still reads";
    robot.press("BtnClose");
    robot.until("the great map is back", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
    EXPECT_FALSE(robot.system().getModel<EventLocationModel>()->isInEventLocation());
}
