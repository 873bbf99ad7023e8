// Friends who come only when a dialog that shows them is open.
#include "app/Robot.h"

TEST(LateFriends, CanBeAskedInTheDialogThatIsOpen) {
    TemporaryFolder folder;
    {
        // Only fills the folder and ends at once. The robots below are told neither of a login nor
        // of a level reached, and start from what this one leaves there.
        Robot robot(folder.path, {.isLoggedIn = true, .level = 12});
    }
    const std::pair<ShowRequest, const char*> dialogs[] = {
        {AskLives{}, "BtnSend"}, {EventMail{}, "BtnInvite"}, {OutOfMoves{12, "plus5"}, "BtnAsk"}};
    for (const auto& [dialog, button] : dialogs) {
        SCOPED_TRACE(dialog.type().name());
        const bool isOfLevel = dialog.needs().place == Needs::LEVEL; // which then begins at once
        Robot robot(folder.path, {.launchParameters = isOfLevel ? Json{{"level", "12"}} : Json::object(),
                                  .prepare = [](backstage::Backstage& stage) {
                                      // The list of friends is held back, so that the dialog can
                                      // open first. It has to be arranged before the run begins,
                                      // as the list may be asked for early.
                                      stage.traffic().spoil("facebook/me/invitable_friends",
                                                            {Fault::SLOW, 1, 9});
                                  }});
        if (!isOfLevel)
            robot.openMap();
        robot.dialogs().show(dialog);
        const auto& players = *robot.system().getController<PlayerController>();
        robot.until("the dialog is there",
                    [&] { return robot.dialogs().currentDialog() && robot.isResting(); });
        // Without this the test could pass with friends who were there from the start.
        ASSERT_FALSE(players.hasFriendToInvite());
        // The dialog stays open all the while, so the button below belongs to one that was built
        // without friends.
        robot.until("the friends have come", [&] { return players.hasFriendToInvite(); });
        robot.press(button);
        robot.stage.wait(1);
        const size_t asked = robot.calls("facebook/apprequests").size() + robot.calls("facebook/feed").size();
        // Either exactly one request went out, by whichever of the two ways, or the list of
        // friends to choose from has opened.
        EXPECT_TRUE(asked == 1 || robot.sees<InviteFriends>());
    }
}
