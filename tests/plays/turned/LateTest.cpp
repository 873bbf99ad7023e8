// Friends who come only when a dialog that shows them is open.
#include "app/Robot.h"

TEST(LateFriends, CanBeAskedInTheDialogThatIsOpen) {
    TemporaryFolder folder;
    {
        Robot robot(folder.path, {.isLoggedIn = true});
    }
    const std::pair<ShowRequest, const char*> dialogs[] = {
        {AskLives{}, "BtnSend"}, {EventMail{}, "BtnInvite"}, {OutOfMoves{12, "plus5"}, "BtnAsk"}};
    for (const auto& [dialog, button] : dialogs) {
        SCOPED_TRACE(dialog.type().name());
        Robot robot(folder.path, {.level = 12, .prepare = [](backstage::Backstage& stage) {
                                      stage.traffic().spoil("facebook/me/invitable_friends",
                                                            {Fault::SLOW, 1, 15});
                                  }});
        robot.openMap();
        if (dialog.needs().place == Needs::LEVEL) {
            robot.screens().show(PlayLevel{12});
            robot.until("the level begins", [&] { return robot.canMove(); });
        }
        robot.dialogs().show(dialog);
        const auto& players = *robot.system().getController<PlayerController>();
        robot.until("the dialog is there",
                    [&] { return robot.dialogs().currentDialog() && robot.isResting(); });
        ASSERT_FALSE(players.hasFriendToInvite());
        robot.until("the friends have come", [&] { return players.hasFriendToInvite(); });
        robot.press(button);
        robot.stage.wait(1);
        const size_t asked = robot.calls("facebook/apprequests").size() + robot.calls("facebook/feed").size();
        EXPECT_TRUE(asked == 1 || robot.sees<InviteFriends>());
    }
}
