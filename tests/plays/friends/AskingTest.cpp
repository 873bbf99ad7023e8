// Asking and inviting friends in the real program.
#include "attic/services/FriendQuestions.h"
#include "core/config/URLConfig.h"
#include "features/friends/BaseFriendDialog.h"
#include "hud/motion/DialogTweenHelper.h"
#include "plays/friends/FriendlyRobot.h"
#include "services/MobileController.h"
#include "social/FriendsController.h"
#include "social/InviteFriendsService.h"
#include "tools/FakePage.h"

namespace {

// Drives the dialogs for asking and inviting friends, and the senders behind them, then checks the
// recorded network calls and the locks that remain. A robot built on a folder that an earlier one
// used takes up what that one left, which is how restarts and a second player are staged; the
// inner scopes close one game before the next opens. Much happens only as stage time passes, so a
// check follows a wait or an until. Faults are laid on a call before the press that triggers it.
// Typing a name into the search field narrows the choice to whoever matches.
void chooseOnly(FriendlyRobot& robot, const std::string& typed) {
    robot.press("tfSearchInput");
    for (char letter : typed)
        robot.stage->key({.typed = std::string(1, letter)});
    robot.stage.wait(0.5);
}

// A lock belongs to a pair of friend and request type, so both are needed. The question goes to
// the robot's own running game, so after a restart it shows what that game has loaded again.
bool isLocked(FriendlyRobot& robot, const std::string& id, RequestType type) {
    return robot.system().getController<LockController>()->checkRequestLocked(id, type);
}

TEST(Asking, AFriendAnswersWithALifeAndIsLeftInPeaceAlsoAfterARestart) {
    TemporaryFolder folder;
    {
        FriendlyRobot robot(folder.path);
        // The lives must be gone before the panel is tapped, and starting from 0 makes the one
        // life won at the end easy to tell.
        robot.setLives(0);
        // The button is looked for inside PanelLifes, so that a BtnAdd elsewhere on the stage
        // cannot be tapped by mistake.
        robot.stage.tap(
            *Robot::find(dynamic_cast<Container&>(*Robot::find(*robot.stage, "PanelLifes")), "BtnAdd"));
        robot.until("lives are offered", [&] { return robot.sees<BuyLife>(); });
        robot.press("BtnAsk");
        robot.until("the friends are there", [&] { return robot.sees<AskLives>(); });
        robot.look("friends_lives");
        // The odd mix of small and capital letters still has to find Gretel, and the request below
        // must go to her and nobody else.
        chooseOnly(robot, "gR");
        robot.pressAndWait("BtnSend");
        EXPECT_EQ(robot.last("facebook/apprequests", {"to", "message"}),
                  "to=gretel message=Gretel, could you send me a life?");
        // The server's letter follows the network's request and goes to the same friend.
        EXPECT_EQ(robot.last("mail/send", {"user_to", "type", "attach_id", "soc_request_id"}),
                  "user_to=gretel type=3 attach_id=0 soc_request_id=1");
        robot.press("BtnClose");
        robot.until("lives are offered again", [&] { return robot.sees<BuyLife>(); });
        robot.closeDialogs();

        // Nothing the player presses brings this letter, so the wait has a limit of its own, 70,
        // for the game to learn of it by itself.
        robot.until(
            "the answer is announced", [&] { return Robot::find(*robot.stage, "BtnMailInPanel") != nullptr; },
            70);
        robot.press("BtnMailInPanel");
        robot.until("the letter is there", [&] { return robot.sees<Mail>(); });
        robot.pressAndWait("BtnMail");
        EXPECT_EQ(robot.me().lifeCount(), 1);
        EXPECT_EQ(robot.errors(), "");
    }
    // The first robot is gone by now and this setup is empty, so the lock can only come from what
    // was kept outside that game. Hansel, who was not asked, shows that not everybody is locked.
    FriendlyRobot robot(folder.path, {});
    EXPECT_TRUE(isLocked(robot, "gretel", RequestType::LIFE_ASK));
    EXPECT_FALSE(isLocked(robot, "hansel", RequestType::LIFE_ASK));
}

// Four games share one folder, one after the other: Gretel's is opened and closed, the player asks
// her, she finds the wish and grants it, and the player collects the life.
TEST(Asking, ASecondGameAnswersTheWishAndTheFirstGetsTheLife) {
    TemporaryFolder folder;
    const RobotSetup gretel = {.isLoggedIn = true, .user = "gretel"};
    {
        FriendlyRobot first(folder.path, gretel);
    }
    {
        FriendlyRobot robot(folder.path);
        robot.setLives(1);
        robot.open(AskLives{.friendID = "gretel"});
        // Pressing CheckChoose first empties the choice, so the tap on the first row adds Gretel
        // alone. A tap turns a row over, so without the press it would take her out instead.
        robot.press("CheckChoose");
        robot.tap("tfName", 0);
        robot.pressAndWait("BtnAskShare");
        EXPECT_EQ(robot.last("mail/send", {"user_to"}), "user_to=gretel");
        // This button does two things at once: it asks the chosen friend and puts one entry in the
        // feed.
        EXPECT_EQ(robot.calls("facebook/feed").size(), 1u);
    }
    {
        FriendlyRobot robot(folder.path, gretel);
        robot.press("BtnMailInPanel");
        robot.until("the letter is there", [&] { return robot.sees<Mail>(); });
        EXPECT_EQ(robot.texts("txt"), Words{"Wanderer asks you for a life."});
        robot.pressAndWait("BtnMail");
    }
    FriendlyRobot robot(folder.path, {});
    robot.open(Mail{});
    EXPECT_EQ(robot.texts("txt"), Words{"Gretel sends you a life."});
    robot.pressAndWait("BtnMail");
    // One life was set before asking and one came with the letter, 1 + 1 = 2, so the gift reached
    // the player who had asked and was counted once.
    EXPECT_EQ(robot.me().lifeCount(), 2);
}

TEST(Asking, AnInvitationGoesToTokensAndLocksOnlyWhenNetworkAndServerHaveTakenIt) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    robot.press("BtnAddFriend");
    robot.until("the friends are there", [&] { return robot.sees<InviteFriends>(); });
    const Words order = robot.texts("tfName");
    // The first three spoil the network's own request, before the server is told. The last lets
    // that request pass and spoils the server's call, so the lock has to wait for both.
    const std::pair<const char*, Fault::Kind> MISHAPS[] = {{"facebook/apprequests", Fault::CANCELLED},
                                                           {"facebook/apprequests", Fault::FAILING},
                                                           {"facebook/apprequests", Fault::NONSENSE},
                                                           {"main/sendinvite", Fault::CANCELLED}};
    for (const auto& [call, kind] : MISHAPS) {
        robot.spoil(call, {kind, 1});
        // Counted anew in each round, because the requests of earlier rounds stay in the record. A
        // press that did nothing, or sent twice, would miss before + 1.
        const size_t before = robot.calls("facebook/apprequests").size();
        robot.pressAndWait("BtnSend");
        // The error dialog would lie over the list, and the next round has to reach BtnSend again.
        if (robot.sees<ConnectionError>())
            robot.pressAndWait("BtnClose");
        EXPECT_EQ(robot.calls("facebook/apprequests").size(), before + 1) << "the button works again";
        EXPECT_FALSE(isLocked(robot, "kai", RequestType::INVITE)) << call << kind;
        EXPECT_EQ(robot.texts("tfName"), order);
    }

    // All four friends who do not play are chosen at the start, so this tap takes the first,
    // Alice, out. Kai, Sinbad and Yaga remain.
    robot.tap("tfName", 0);
    robot.turn(768, 1024);
    robot.look("friends_invite");
    robot.pressAndWait("BtnSend");
    EXPECT_EQ(robot.last("facebook/apprequests", {"to"}), "to=invite-kai,invite-sinbad,invite-yaga")
        << "the choice outlives a turned phone";
    // The network gets tokens such as invite-kai, parted by commas, while the server gets plain
    // ids parted by semicolons. Mixing up the two forms would address nobody the server knows.
    EXPECT_EQ(robot.last("main/sendinvite", {"user_to", "user_to_social_id"}),
              "user_to=kai;sinbad;yaga user_to_social_id=kai;sinbad;yaga");
    EXPECT_TRUE(isLocked(robot, "kai", RequestType::INVITE));
    // Kai and Sinbad are locked now but still listed, behind Alice, who can still be invited.
    EXPECT_EQ(robot.texts("tfName"), (Words{"Alice", "Kai", "Sinbad"}));
    robot.look("friends_invited");
}

TEST(Asking, EndsWhenTheNetworkSaysNothingAndIsRecordedWhenItDoesSoLater) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    robot.open(AskLives{.friendID = "gretel"});
    robot.press("CheckChoose");
    robot.tap("tfName", 0);
    // The answer takes 30 seconds, longer than the game is willing to wait. The fault holds for
    // one call only, so the second request below is answered at the usual speed.
    robot.spoil("facebook/apprequests", {.kind = Fault::SLOW, .times = 1, .seconds = 30});
    robot.press("BtnSend");
    robot.until("the game gives up", [&] { return robot.sees<ConnectionError>(); });
    robot.pressAndWait("BtnClose");
    EXPECT_TRUE(robot.calls("mail/send").empty());
    // Touching a second row makes the next request differ from the first, which was for Gretel
    // alone. The last check can then tell whose letter came late.
    robot.tap("tfName", 1);
    robot.pressAndWait("BtnSend");
    EXPECT_EQ(robot.calls("facebook/apprequests").size(), 2u) << "the button works again";
    EXPECT_EQ(robot.calls("mail/send").size(), 1u);
    // The late answer still leads to a letter, with the receivers of its own request and not with
    // those chosen since.
    robot.until("the first one has gone out", [&] { return robot.calls("mail/send").size() == 2; });
    EXPECT_EQ(robot.last("mail/send", {"user_to"}), "user_to=gretel");
}

TEST(Asking, TheNextFriendsAreThePlayersToChoose) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    robot.open(AskLives{});
    robot.press("CheckChoose");
    robot.tap("tfName", 0);
    // The locks are confirmed only after 3 seconds, when the player is already choosing again.
    // That late answer must not disturb the new choice.
    robot.spoil("lock/setmulti", {.kind = Fault::SLOW, .seconds = 3});
    robot.pressAndWait("BtnSend");
    robot.press("CheckChoose"); // all others are chosen after a request
    robot.tap("tfName", 1);
    const std::string chosen = robot.texts("tfName").at(1);
    // About 2 of the 3 seconds have gone by in the waits above, so the answer about the locks
    // falls into these 4, after the choice and before the sending.
    robot.stage.wait(4);
    robot.pressAndWait("BtnSend");
    const PlayerController& players = *robot.system().getController<PlayerController>();
    // The rows show first names but the request carries tokens, so the name read from the screen
    // is looked up among the players to get the token to expect.
    const auto user = std::ranges::find(players.friendPlayerModelVec(), chosen, &PlayerModel::firstName);
    EXPECT_EQ(robot.last("facebook/apprequests", {"to"}), "to=" + (*user)->socialTokenOrigin());
}

TEST(Asking, WhoIsChosenStaysSoWhenTheFriendsAreLoadedAnew) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    robot.open(AskLives{.friendID = "gretel"});
    robot.press("CheckChoose");
    robot.tap("tfName", 0);
    // The reload comes between choosing and sending. If the choice were lost or set back to
    // everybody, the request would not name Gretel alone.
    robot.system().getController<PlayerController>()->updateFriendsInRuntime([] {});
    robot.stage.wait(1);
    robot.pressAndWait("BtnSend");
    EXPECT_EQ(robot.last("facebook/apprequests", {"to"}), "to=gretel");
}

TEST(Asking, OnVkATouchAsksOneWhoPlaysAndInvitesOneWhoDoesNot) {
    TemporaryFolder folder;
    Robot guest(folder.path, {.level = 7});
    guest.system().getController<MobileController>()->mobile().socialLogIn("vk");
    guest.stage.wait(2);
    for (const char* id : {"gretel", "kai"}) {
        // The friend named here stands in the first cell, which is the one tapped below. The
        // dialog given as next has to appear once this one is closed.
        guest.dialogs().show(AskResources{.friendID = id, .next = BuyLife{}});
        guest.until("the friends are there", [&] { return guest.sees<AskResources>(); });
        // There is no button for sending on this network: the touch on a cell is itself the
        // request.
        EXPECT_FALSE(Robot::find(*guest.stage, "BtnSend"));
        auto& dialog = dynamic_cast<BaseFriendDialog&>(*guest.dialogs().currentDialog());
        guest.stage.tap(*dialog.friendItemList().cells().front()->viewObject());
        guest.stage.wait(1);
        guest.press("BtnClose");
        guest.until("the next dialog comes", [&] { return guest.sees<BuyLife>(); });
        guest.closeDialogs();
    }
    // Gretel plays, so she gets a letter, while Kai does not and gets an invitation. Each list is
    // read from its first entry, as the two go by different calls.
    EXPECT_EQ(guest.calls("mail/send").at(0)["type"], "51");
    EXPECT_EQ(guest.calls("mail/send").at(0)["attach_id"], "6");
    EXPECT_EQ(guest.calls("main/sendinvite").at(0)["user_to"], "kai");
}

TEST(Asking, PagesGoOnByOneFriendAndCanAlsoSlide) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path, {.isLoggedIn = true,
                                      .level = 7,
                                      .width = 1280,
                                      .height = 720,
                                      .launchParameters = {{"language", "ru"}}});
    robot.open(AskLives{});
    const Words first = robot.texts("tfName");
    robot.press("BtnListPanelRight");
    // The arrow moves the list at once, without a running tween, and by one row: what was second
    // now stands first.
    EXPECT_EQ(DialogTweenHelper::friendItemTweenCount(), 0);
    EXPECT_EQ(robot.texts("tfName")[0], first[1]);
    robot.look("friends_russian");

    bool hasArrived = false;
    auto& dialog = dynamic_cast<BaseFriendDialog&>(*robot.dialogs().currentDialog());
    // The page begins with first[1] here. After the slide Yaga stands before it, and the callback
    // must have come by then.
    dialog.friendItemList().changePageTween(false, "yaga", [&] { hasArrived = true; });
    robot.stage.wait(1);
    EXPECT_TRUE(hasArrived);
    EXPECT_EQ(robot.texts("tfName"), (Words{"Yaga", first[1], first[2]}));

    // No phone shows the question for the permission, and none grants it.
    dynamic_cast<Container&>(*dialog.viewObject()).find("PermissionShowFriendsViral")->setVisible(true);
    robot.pressAndWait("BtnOK");
    // Only visible parts are gathered by texts, so an empty list means that the rows are hidden,
    // not that they have been removed.
    EXPECT_TRUE(robot.texts("tfName").empty());
    robot.look("friends_permission");
}

TEST(Asking, SingleRequestsHaveTheirOwnForms) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    PlayerController& players = *robot.system().getController<PlayerController>();
    MoreRequests requests(robot.system());
    int sent = 0;
    // Adds one for a success and nothing for a failure, so the 3 expected below means that all
    // three single requests reported success.
    auto count = [&](bool isSent) { sent += isSent; };
    auto letter = [&] {
        robot.stage.wait(0.5);
        return robot.last("mail/send", {"user_to", "type", "attach_id", "from"});
    };

    requests.sendHeart(*players.getUserByID("gretel"), count);
    EXPECT_EQ(letter(), "user_to=gretel type=2 attach_id=0 from=top_panel");
    requests.sendResource(*players.getUserByID("hansel"), count);
    EXPECT_EQ(letter(), "user_to=hansel type=52 attach_id=6 from=top_panel");
    requests.sendInvite(*players.getUserByID("kai"), count);
    robot.stage.wait(0.5);
    // Values that a call does not carry are left out of the text, so this also proves that a
    // single invitation sends no user_to_social_id.
    EXPECT_EQ(robot.last("main/sendinvite", {"user_to", "user_to_social_id"}), "user_to=kai");
    EXPECT_EQ(sent, 3);
    EXPECT_TRUE(isLocked(robot, "gretel", RequestType::LIFE) && isLocked(robot, "kai", RequestType::INVITE));
    EXPECT_TRUE(robot.calls("lock/setmulti").empty()) << "these locks are only on the device";

    FriendsController& friends = *robot.system().getController<FriendsController>();
    // The friend named in the call is put at the head of the list.
    EXPECT_EQ(appPlayerModelVec(players, "merlin").front()->socialID(), "merlin");
    EXPECT_EQ(notAppPlayerModelVec(players).size(), 4u);
    friends.send(RequestType::LIFE_ASK, Words(60, "merlin"));
    robot.stage.wait(0.5);
    // Sixty ids go in and fifty go out, and fifty ids have 49 semicolons between them.
    EXPECT_EQ(std::ranges::count(robot.last("mail/send", {"user_to"}), ';'), 49) << "fifty at most";
    // A token is accepted in place of an id: invite-yaga locks the player yaga.
    lockUsersByIDs(friends, {"invite-yaga"});
    EXPECT_TRUE(isLocked(robot, "yaga", RequestType::INVITE));
    robot.stage.wait(0.5);

    const size_t windows = robot.calls("facebook/apprequests").size();
    // The made-up network gets the address in use now, so its calls still arrive where the robot
    // records them.
    AppConfig::initialize({{"mobile_social_main_url", {{"wq", URLConfig::mobileSocialMainURL()}}}},
                          Json::object());
    AppConfig::setSocialNetwork("wq");
    // The stranger is dropped from the receivers, as only merlin appears in the letter.
    friends.send(RequestType::LIFE, {"merlin", "stranger"});
    EXPECT_EQ(letter(), "user_to=merlin type=2 attach_id=0");
    EXPECT_EQ(robot.calls("facebook/apprequests").size(), windows) << "that network has no window for it";
    FakePage page;
    page.answers["friendsInvite"] = Json::array({"alice"});
    // Kai is handed in, but the page answers with alice, and the server is told of the one the
    // window returned.
    friends.send(RequestType::INVITE, {"kai"});
    robot.stage.wait(0.5);
    EXPECT_EQ(robot.last("main/sendinvite", {"user_to"}), "user_to=alice") << "its own window chooses";
    InviteFriendsService& permission = *robot.system().getController<InviteFriendsService>();
    permission.checkPermissionForFriends();
    EXPECT_TRUE(permission.isPermissionForFriends()) << "only Facebook knows this permission";
    // The network is switched back before the second check, since on the other one the permission
    // counts as given without the page being asked.
    AppConfig::setSocialNetwork("fb");
    page.answers["fbCheckPermission"] = {{"granted", false}};
    permission.checkPermissionForFriends();
    EXPECT_FALSE(permission.isPermissionForFriends());
}

}
