/*
 * Opens the two dialogs that list friends, the invitation and the plea for lives, over the map,
 * and leaves a picture of each. The friends come straight from a made-up answer, without any
 * network.
 */
#include "app/Robot.h"

#include "player/PlayerController.h"

#include <gtest/gtest.h>

TEST(Robot, InvitesFriendsFromTheMap) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    robot.press("BtnPlay");
    robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
    robot.screens().show(Lobby{});
    robot.until("the map is there", [&] { return !robot.level() && robot.isResting(); });
    // Only the friend with number 1 is also among the app's friends; the other three are not.
    robot.system().getController<PlayerController>()->updateMeFromMobile(
        {{"friends",
          {{{"id", "1"}, {"first_name", "Hansel"}},
           {{"id", "2"}, {"first_name", "Gretel"}},
           {{"id", "3"}, {"first_name", "Rapunzel"}},
           {{"id", "4"}, {"first_name", "Cinderella"}}}},
         {"app_friend_ids", {"1"}}});
    for (const auto& [request, name] : {std::pair(ShowRequest(InviteFriends{}), "friends_map_invite"),
                                        {ShowRequest(AskLives{}), "friends_map_lives"}}) {
        robot.dialogs().show(request);
        robot.until("the friends are there",
                    [&] { return robot.dialogs().currentDialog() && robot.isResting(); });
        robot.look(name);
        robot.press("BtnClose");
        robot.until("they have gone", [&] { return !robot.dialogs().currentDialog(); });
        // Turned after each pass, so the second dialog is seen standing.
        robot.turn(768, 1024);
    }
}
