// Both letter boxes in the real program.
#include "attic/Dialogs.h"
#include "attic/mail/MailTweens.h"
#include "attic/mail/SentLetters.h"
#include "plays/friends/FriendlyRobot.h"
#include "tools/FakePage.h"

namespace {

// Five lives, and one letter of each other kind. The cat writes, and so does somebody who is no friend.
void writeLetters(FriendlyRobot& robot) {
    // The place in this table decides the id: Gretel's life becomes 1 and the last row 10. The
    // tests below name letters by these ids, so a row put in between would shift them.
    const std::tuple<MailType, const char*, int> LETTERS[] = {{MailType::LIFE, "gretel", 0},
                                                              {MailType::LIFE, "hansel", 0},
                                                              {MailType::LIFE, "3", 1},
                                                              {MailType::LIFE, "vasilisa", 0},
                                                              {MailType::LIFE, "merlin", 0},
                                                              {MailType::ASK_LIFE, "aladdin", 1},
                                                              {MailType::RESOURCE, "stranger", 0},
                                                              {MailType::ASK_RESOURCE, "gerda", 1},
                                                              {MailType::GIFT, "rapunzel", 0},
                                                              {MailType::JAMMED_HELP, "pinocchio", 0}};
    // This changes the server's record only. The game learns of the letters when it next fetches
    // its mail.
    robot.changeOnServer([&](Json& record) {
        for (const auto& [type, from, isOwedThanks] : LETTERS) {
            const size_t id = record["mail"].size() + 1;
            // The later the letter, the sooner it ends: number 1 has 86000 - 8000 = 78000 seconds
            // left, number 10 only 6000. The tests that skip time rely on these gaps.
            record["mail"].push_back({{"id", id},
                                      {"type", type},
                                      {"user_from", from},
                                      {"soc_request_id", "7"},
                                      {"back_reward", isOwedThanks},
                                      {"ends", DateUtil::unixTime() + 86000 - 8000 * id}});
        }
        record["last_letter"] = record["mail"].size();
    });
}

// The parameters are turned into one text to search in. JSON that was already a string inside them
// shows its quotes with backslashes, and at least one event must have been recorded before.
std::string lastEvent(FriendlyRobot& robot) {
    return robot.calls("facebook/event").back()["parameters"].dump();
}

TEST(Letters, GroupsAreAcceptedAfterTheirSendersHaveHeard) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    writeLetters(robot);
    // With 2 lives there is room, so the letters with lives can be accepted and stand first.
    robot.setLives(2);
    robot.press("BtnMailInPanel");
    robot.until("they are shown", [&] { return robot.sees<Mail>(); });
    robot.look("mail");
    // Letters of one kind share a row, so ten letters begin with a row of five. The third row is
    // letter 7, whose sender is no friend, and it is shown under the name of Puss in Boots.
    EXPECT_EQ(robot.texts("txt"),
              (Words{"Gretel and 4 friends each send you a life.", "Aladdin asks you for a life.",
                     "Puss in Boots sends you a present for a hero."}));
    robot.tap("BtnMail", 0);
    EXPECT_EQ(robot.last("mail/accept", {"id", "life_backward_send"}),
              "id=1;2;3;4;5 life_backward_send=true");
    EXPECT_TRUE(robot.calls("facebook/apprequests").empty()) << "nobody wanted anything back";
    // Two lives and five letters would make 7, but the count ends at 5. All five letters are used
    // up all the same.
    EXPECT_EQ(robot.me().lifeCount(), 5);

    // Only the next request is cancelled. Aladdin's letter may go only once the answer to him has
    // been sent, so five of the ten letters remain.
    robot.spoil("facebook/apprequests", {Fault::CANCELLED, 1});
    robot.tap("BtnMail", 0);
    EXPECT_EQ(robot.mail().mailCount(), 5) << "the player did not send the answer";
    robot.pressAndWait("BtnListPanelRight");
    robot.tap("BtnMail", 0);
    // The first page holds letters 6, 7 and 8, so the second begins with 9. It is a present and
    // needs no request to anybody.
    EXPECT_EQ(robot.last("mail/accept", {"id"}), "id=9");
    EXPECT_EQ(robot.texts("txt").at(0), "Aladdin asks you for a life.") << "back on the first page";

    // Here the button accepts everything that is left, on whichever page it lies.
    robot.pressAndWait("BtnInvite");
    const std::vector<Json> requests = robot.calls("facebook/apprequests");
    // The entries are read by index below, so the test stops here if the number is wrong. The
    // first of the three is the cancelled one, then come Aladdin, who wanted a life, and Gerda,
    // who wanted a resource.
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests[1], (Json{{"to", "aladdin"}, {"message", "Here’s a life for you!"}}));
    EXPECT_EQ(requests[2]["to"], "gerda");
    EXPECT_TRUE(robot.onServer()["mail"].empty());
    EXPECT_EQ(robot.all("tfNoMail").size(), 1u);
    robot.look("mail_empty");
    EXPECT_EQ(robot.errors(), "");
}

TEST(Letters, ARowNamesEachSenderOnceAndNoStrangerHoldsUpTheOthers) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    robot.changeOnServer([&](Json& record) {
        // Two wishes from different senders, one of them unknown, and two lives from the same
        // friend: the first pair tests who is asked, the second how senders are counted.
        for (const auto& [type, from] : {std::pair{MailType::ASK_LIFE, "aladdin"},
                                         {MailType::ASK_LIFE, "stranger"},
                                         {MailType::LIFE, "gretel"},
                                         {MailType::LIFE, "gretel"}})
            record["mail"].push_back({{"id", record["mail"].size() + 1},
                                      {"type", type},
                                      {"user_from", from},
                                      {"soc_request_id", "7"},
                                      {"back_reward", type == MailType::ASK_LIFE ? 1 : 0}});
    });
    robot.setLives(2);
    robot.open(Mail{});
    // Gretel's two letters make one sender, so no number is added to her name, while the stranger
    // still counts as the one friend beside Aladdin.
    EXPECT_EQ(robot.texts("txt"),
              (Words{"Aladdin and 1 friend each ask you for a life.", "Gretel sends you a life."}));
    robot.tap("BtnMail", 0);
    EXPECT_EQ(robot.last("facebook/apprequests", {"to"}), "to=aladdin");
    // The request leaves the stranger out, yet both wishes are accepted. Otherwise his letter
    // would stay in the box for good.
    EXPECT_EQ(robot.last("mail/accept", {"id"}), "id=1;2");
}

TEST(Letters, TheBoxWaitsForTheServerAndSurvivesASilentNetwork) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path, {.isLoggedIn = true,
                                      .level = 7,
                                      .width = 720,
                                      .height = 1280,
                                      .launchParameters = {{"language", "ru"}}});
    writeLetters(robot);
    robot.setLives(2);
    robot.spoil("mail/get", {.kind = Fault::SLOW, .times = 1, .seconds = 3});
    robot.dialogs().show(Mail{});
    // Half a second before the slow answer is due, the box must not yet stand there with its
    // buttons.
    robot.stage.wait(2.5);
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnInvite"));
    robot.until("they are shown", [&] { return robot.sees<Mail>(); });
    robot.look("mail_russian");
    // Five senders are told as the first one and 4 others, and the number 4 needs its own Russian
    // word form.
    EXPECT_EQ(robot.texts("txt").at(0), "Gretel и ещё 4 друга дарят тебе жизнь.");

    // One request stays without an answer, so the game must give up on it by itself. The fault is
    // then used up, and the other wish is answered as usual.
    robot.spoil("facebook/apprequests", {Fault::SILENT, 1});
    robot.press("BtnInvite");
    robot.until("the game gives up", [&] { return robot.sees<ConnectionError>(); });
    robot.pressAndWait("BtnClose");
    // Nine of the ten letters are gone, although one request failed in the middle, and the second
    // press clears the last.
    EXPECT_EQ(robot.mail().mailCount(), 1) << "the wish that was not answered stays";
    robot.pressAndWait("BtnInvite");
    EXPECT_EQ(robot.mail().mailCount(), 0);
}

TEST(Letters, OneThatHasExpiredLeavesTheOpenBox) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    writeLetters(robot);
    robot.open(Mail{});
    // Letter 10 has 86000 - 80000 = 6000 seconds left and ends now. Letter 9 still has 14000, so
    // exactly one disappears.
    robot.skipTime(6000);
    robot.stage.wait(3);
    EXPECT_EQ(robot.mail().mailCount(), 9);

    // A server that says no more of it is asked less and less, and the second page can be read meanwhile.
    robot.spoil("mail/get", {Fault::CANCELLED});
    const auto add = [&](int id, MailType type, int lifetime) {
        robot.mail().addTestMail(
            {{"id", id}, {"type", type}, {"user_from", "gretel"}, {"lifetime", lifetime}});
    };
    // With no time left this letter is over at once, and as the server's list is refused the game
    // has a lasting reason to ask again.
    add(20, MailType::GIFT, 0);
    // These 184200 seconds are shown as 2 days and 3 hours. The extra 600 keep the hour from
    // changing during the minute of waiting below.
    add(21, MailType::MOVES, 2 * 86400 + 3 * 3600 + 600);
    robot.pressAndWait("BtnListPanelRight");
    const size_t asked = robot.calls("mail/get").size();
    const Words page = robot.texts("txt");
    robot.stage.wait(60);
    // A steady question every few seconds would soon pass this limit, so the pauses between them
    // have to grow.
    EXPECT_LT(robot.calls("mail/get").size() - asked, 6u);
    // The repeated questions must not throw the reader back to the first page or rebuild it with
    // other rows.
    EXPECT_EQ(robot.texts("txt"), page);
    EXPECT_EQ(robot.texts("tfTime").back(), "02 d 03\u00a0h");
}

TEST(Letters, OnAnEventsMapEachLiesAlone) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    writeLetters(robot);
    // The lives are not lowered here, so they are full and the letters that bring lives move
    // behind the others. That is why letter 6 comes first.
    robot.open(EventMail{});
    robot.look("mail_event");
    EXPECT_EQ(robot.texts("txt2").at(0), "Aladdin asks you for a life.")
        << "there is no room for another life";
    robot.spoil("facebook/apprequests", {Fault::CANCELLED, 1});
    robot.tap("BtnMail", 0);
    EXPECT_TRUE(robot.calls("mail/accept").empty()) << "the player did not send the answer";
    robot.tap("BtnMail", 0);
    EXPECT_EQ(robot.last("mail/accept", {"id", "life_backward_send"}), "id=6");
    EXPECT_EQ(robot.last("facebook/apprequests", {"to"}), "to=aladdin");
    // The 7 is the soc_request_id that writeLetters gave to each letter, so the event can be
    // traced back to the request.
    EXPECT_NE(lastEvent(robot).find(R"("uniqueTracking":"7")"), std::string::npos) << lastEvent(robot);
    robot.tap("BtnMail", 0);
    EXPECT_NE(lastEvent(robot).find(R"(itemType\":\"resource)"), std::string::npos) << lastEvent(robot);

    robot.pressAndWait("BtnListPanelRight");
    robot.look("mail_event_lives");
    robot.tap("BtnMail", 0);
    // Letters 6 and 7 have been accepted, 10 - 2 = 8. The tap on a life changes nothing while the
    // lives are full.
    EXPECT_EQ(robot.mail().mailCount(), 8) << "a life waits until there is room";

    // The longest of the letters had 78000 seconds when written, so a whole day ends them all.
    robot.skipTime(86400);
    robot.stage.wait(3);
    EXPECT_EQ(robot.mail().mailCount(), 0) << "the map tells of none that is over";
    // In this box the button leads to the dialog for inviting friends, while in Mail it accepts
    // the letters.
    robot.press("BtnInvite");
    robot.until("friends can be invited", [&] { return robot.sees<InviteFriends>(); });
}

TEST(Letters, RowsCanPopInAndFlyOff) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    writeLetters(robot);
    robot.setLives(2);
    // This has to come before MovingMail is opened, as it makes the dialog known to the program.
    bindSleepingDialogs(robot.dialogs());
    robot.open(MovingMail{});
    auto& dialog = dynamic_cast<MovingMailDialog&>(*robot.dialogs().currentDialog());
    int finished = 0;
    const Listener listener = robot.mail().on(MovingMailItem::FINISH_MOVE, [&] { ++finished; });

    // The heart lies in a row and the row in the page, so two steps up lead to the page, whose
    // children are the rows.
    const Container& page = *robot.all("BtnHeartMail").at(0)->parent()->parent();
    dialog.moveMail(0);
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnListPanelRight"));
    // While one row leaves and the next comes in, both are on the page, 3 + 1. The leaving one
    // must be taken away afterwards, or rows would pile up.
    robot.until("a fourth row pops in", [&] { return page.count() == 4; }, 2);
    robot.stage.wait(2);
    EXPECT_EQ(page.count(), 3);
    dialog.updatePageAnimation(2);
    robot.stage.wait(1);
    EXPECT_EQ(finished, 2);
    // Vasilisa wrote the fourth letter, so the page has moved on past the first three.
    EXPECT_EQ(robot.texts("txt2").at(0), "Vasilisa sends you a life.");
    EXPECT_TRUE(Robot::find(*robot.stage, "BtnListPanelRight"));

    const auto heart = robot.all("BtnHeartMail").at(0);
    // The row is held by a shared pointer of its own, so it can still be examined after the
    // animation has faded it out.
    const auto row = heart->parent()->shared_from_this();
    DialogTweenHelper::animateSendMailHeart(heart, {40, 30}, row);
    robot.stage.wait(2);
    EXPECT_EQ(heart->position(), (Point{40, 30}));
    EXPECT_EQ(row->alpha(), 0);

    SentLetters letters(robot.system());
    letters.sendMail({"aladdin"}, MailType::LIFE, "Here!");
    robot.stage.wait(1);
    EXPECT_EQ(robot.last("mail/send", {"user_to", "type"}), "user_to=aladdin type=2") << "a heart";
    // Sending a life to someone who has asked for one also accepts his letter, number 6, so he is
    // not answered twice.
    EXPECT_EQ(robot.last("mail/accept", {"id"}), "id=6") << "his wish has come true";

    for (int id = 60; const auto& [from, type] : {std::pair{"a", MailType::ASK_LIFE},
                                                  {"b", MailType::ASK_LIFE},
                                                  {"a", MailType::LIFE},
                                                  {"a", MailType::ASK_LIFE}})
        robot.mail().addTestMail({{"id", id++}, {"type", type}, {"user_from", from}, {"lifetime", 900}});
    const size_t before = robot.calls("mail/accept").size();
    letters.acceptMailExternally({"a", "c"}, MailType::ASK_LIFE);
    robot.stage.wait(1);
    // Only letters 60 and 63 match both the sender and the kind. Letter 61 is from b, 62 brings a
    // life, and c has written nothing, so there are two calls.
    EXPECT_EQ(robot.calls("mail/accept").size(), before + 2);
}

TEST(Letters, EachOfFourPagesHasItsOwnDotAndOnlyAGrantedPermissionShowsThem) {
    TemporaryFolder folder;
    FriendlyRobot robot(folder.path);
    robot.open(Mail{});
    for (int id = 1; id <= 50; ++id)
        robot.mail().addTestMail(
            {{"id", id}, {"type", MailType::GIFT}, {"user_from", "gretel"}, {"lifetime", 900}});
    const auto room = robot.all("ContainerItems").at(0);
    // The dot is checked before the drag, so the first round looks at the page as it opened and
    // the fourth at the page after three drags.
    for (int page = 1; page <= 4; ++page) {
        EXPECT_EQ(robot.all("IconPageBeigeActive").at(0)->parent()->name(),
                  "PageDot_" + std::to_string(page));
        // The finger goes from near the right edge to near the left one, which brings the next
        // page. The points are given inside the container and turned into places on the stage.
        robot.stage.drag(room->toGlobal({room->width() - 20, 60}), room->toGlobal({20, 60}));
        robot.stage.wait(0.6);
    }

    auto& view = dynamic_cast<Container&>(*robot.dialogs().currentDialog()->viewObject());
    view.find("PermissionShowFriendsMail")->setVisible(true);
    robot.pressAndWait("BtnOK");
    EXPECT_TRUE(robot.all("BtnMail").empty());

    // The page exists only from here on. The OK above had nobody to answer it, so it granted
    // nothing and the letters stayed hidden.
    FakePage page;
    page.answers["fbAskForPermission"] = {{"granted", true}};
    const size_t logins = robot.calls("auth").size(), lists = robot.calls("mail/get").size();
    robot.pressAndWait("BtnOK");
    EXPECT_EQ(page.callsOf("fbAskForPermission").at(0).at(0).at("scope"), "user_friends");
    EXPECT_EQ(robot.calls("auth").size(), logins + 1) << "the friends are loaded anew";
    // Both counts were taken before the press, so one grant must cause exactly one new login and
    // one new list of letters.
    EXPECT_EQ(robot.calls("mail/get").size(), lists + 1);
    EXPECT_TRUE(robot.all("PermissionShowFriendsMail").empty());
    EXPECT_EQ(robot.all("ContainerItems").size(), 1u);
}

TEST(Letters, AGuestCanJoinFromTheBox) {
    TemporaryFolder folder;
    // No login is asked for in this setup. A guest sees neither the note about an empty box nor
    // the button for accepting, only the way to log in.
    FriendlyRobot robot(folder.path, {.level = 7});
    robot.open(Mail{});
    EXPECT_TRUE(robot.all("tfNoMail").empty() && robot.all("BtnInvite").empty());
    robot.press("ButtonEnerSocial");
    robot.until("the player is logged in", [&] { return robot.isLoggedIn(); });
}

}
