// What greets a player on the map of the real program.
#include "app/Robot.h"

#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "server/offline/MobileServerManager.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"
#include "shop/TestStore.h"

TEST(Presents, GreetThePlayerOnTheMap) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    auto& offline = *robot.system().getController<MobileServerManager>();
    Json save = offline.getOfflineSave();
    save["profile"].update({{"level", 12}, {"coins", 40}});
    offline.saveOfflineSave(save);
    auto& server = *robot.system().getController<ServerConnection>();
    // Builds the section of the daily present: two days with their gifts, the day whose turn it
    // is, and the seconds until it can be taken.
    const auto ladder = [](int active, int locked) {
        return Json{{"list",
                     {{{"day", 1}, {"type", "coins"}, {"count", 10}},
                      {{"day", 2}, {"type", "booster"}, {"id", 1}, {"count", 1}}}},
                    {"active", active},
                    {"time_unlock_bonus", locked}};
    };
    // Day 1 is open with no time to wait, so the present can greet the player as soon as the map
    // comes.
    server.dispatchSections({{"profile", save["profile"]}, {"daily_bonus", ladder(1, 0)}});
    // Plays the server: the 40 coins and the 10 of day 1 make 50, and day 2 is locked for 86400
    // seconds, a whole day. The `save` here is the handler's parameter and hides the test's own,
    // which keeps its 40 coins.
    offline.answerOffline("main/acceptdailybonus", [&](const Json&, Json& save) {
        save["profile"]["coins"] = 50;
        return Json{{"data", {{"profile", save["profile"]}, {"daily_bonus", ladder(2, 86400)}}}};
    });

    robot.stage.wait(2.5);
    robot.screens().show(Lobby{});
    robot.until("a present is there", [&] { return robot.sees<DailyReward>(); });
    robot.stage.wait(1);
    robot.look("present_on_map");
    // The window is turned while the dialog is open, so BtnTake is then pressed where the standing
    // layout has put it.
    robot.turn(768, 1024);
    robot.look("present_on_map_standing");
    robot.press("BtnTake");
    // The map can rest with a dialog open, so the dialog's absence is asked for as well.
    robot.until("the map is free", [&] { return robot.isResting() && !robot.dialogs().currentDialog(); });
    robot.look("map_after_present");
    EXPECT_EQ(robot.system().getController<PlayerController>()->mePlayerModel().coins(), 50);
}

// A player of a network, without a server: the store sells a turn, and a bow is won.
TEST(Presents, TheWheelTurnsOnTheMap) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    auto store = std::make_unique<TestStore>();
    // The phone owns the store from here on, and `store` is empty. This comes before
    // loadProducts(), so that the products are asked of the test's store.
    Machine::current().phone.services.purchases = std::move(store);
    robot.system().getController<ShopController>()->billing().loadProducts();
    auto& mobile = robot.system().getController<MobileController>()->mobile();
    mobile.socialManager().connected("fb", "me");
    robot.until("the player is known", [&] { return mobile.isInSocialNetwork(); });
    robot.stage.wait(3);
    auto& offline = *robot.system().getController<MobileServerManager>();
    // Read only after the login has settled, so that level 12 is added to the save as the login
    // left it.
    Json save = offline.getOfflineSave();
    save["profile"]["level"] = 12;
    offline.saveOfflineSave(save);
    // The changed profile is both stored and dispatched, so the running game hears of it too.
    robot.system().getController<ServerConnection>()->dispatchSections({{"profile", save["profile"]}});

    robot.screens().show(Lobby{});
    robot.until("the map is there", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
    // The offer opens by itself and would lie over the map's buttons, so it is awaited and closed
    // before the wheel is pressed.
    robot.until("an offer is there", [&] { return robot.sees<StarterPack>(); });
    robot.look("offer_on_map");
    robot.press("BtnClose");
    robot.until("the map is free", [&] { return !robot.dialogs().currentDialog(); });
    robot.press("BtnWheel");
    robot.until("the wheel is there", [&] { return robot.sees<WheelOfFortune>(); });
    robot.press("BtnSpinMoney");
    robot.stage.wait(3);
    robot.look("wheel_on_map");
    // Eight seconds after the press the wheel is expected to have stopped; the window is turned
    // only then, before the prize is taken.
    robot.stage.wait(5);
    robot.turn(768, 1024);
    robot.look("wheel_on_map_standing");
    robot.press("BtnCheck");
    // The prize is looked for in the stored save, not on the screen. Waiting until the list has an
    // entry also makes the index 0 below valid.
    robot.until("the bow is the player's",
                [&] { return !offline.getOfflineSave()["user_boosters"].empty(); });
    EXPECT_EQ(offline.getOfflineSave()["user_boosters"][0]["booster_id"], "1");
}
