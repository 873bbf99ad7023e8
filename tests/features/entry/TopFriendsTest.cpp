/*
 * Tests the list of friends' scores that comes with the entry dialog, first its model alone and
 * then the list on the stage. Friends come from the TestNetwork by way of connect, scores from the
 * server's answer to level/gettop, and the model joins the two and fills free places with friends
 * to invite. The server's answer has to be set before the dialog opens, because opening it asks
 * for the scores.
 */
#include "features/TestDialogs.h"

#include "features/entry/EnterToPointDialog.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ZButton.h"
#include "game/top/TopFriendsListItemRenderer.h"
#include "platform/phone/PhoneServices.h"
#include "platform/text/Text.h"
#include "social/InviteFriendsService.h"
#include "social/RequestsService.h"
#include "social/SocialPostings.h"

namespace {

// Has an empty view, enough to tell that an invitation was asked for.
struct InviteDialog : DialogFor<InviteFriends> {
    InviteDialog() { setViewClassName("Plain"); }
};

struct TopFriendsTest : testing::Test, TestDialogs {
    TopFriendsTest() {
        dialogs().bind<InviteDialog>();
        systemManager.registerController(std::make_shared<SocialPostings>(systemManager));
    }

    // A part of the list, which stands beside the dialog's own view.
    static std::shared_ptr<DisplayObject> seen(const Container& box, const std::string& name) {
        // A hidden child is passed over with all it contains, so a part that is found has no
        // hidden box between it and the start. Alpha is not looked at, and tests that care for it
        // check it themselves.
        for (const auto& child : box.children()) {
            const auto* inner = dynamic_cast<Container*>(child.get());
            if (!child->visible())
                continue;
            if (child->name() == name)
                return child;
            if (auto found = inner ? seen(*inner, name) : nullptr)
                return found;
        }
        return nullptr;
    }
    std::shared_ptr<DisplayObject> seen(const std::string& name) {
        return seen(*systemManager.dialogsLayer(), name);
    }

    // Keeps the same rule of visibility, but compares the whole text: F2 is not found in F24.
    static bool says(const DisplayObject& object, const std::string& words) {
        if (!object.visible())
            return false;
        if (const auto* text = dynamic_cast<const Text*>(&object))
            return text->text() == words;
        const auto* box = dynamic_cast<const Container*>(&object);
        return box && std::ranges::any_of(box->children(), [&](auto& child) { return says(*child, words); });
    }

    // "me 800*, Ann 500 | Bob": the best one has a star, and who is to be invited stands beside.
    std::string rows(const TopFriendsListModel& list, int page = 1) {
        std::string text;
        for (const TopFriendListItemData& row : list.page(page))
            text += (text.empty() ? "" : ", ") + row.userID + " " + std::to_string(row.score) +
                    (row.isGolden ? "*" : "");
        return text + " | " + (list.invitableData() ? list.invitableData()->userID : "nobody");
    }
};

}

TEST_F(TopFriendsTest, TheBestStandFirstAndFriendsToInviteFillTheRest) {
    connect({"Ann", "Bob", "Cid", "Dan"}, 2);
    // Two rows make a page.
    TopFriendsListModel list(systemManager, 2);
    // Ann's score is a text while the others are numbers; both forms must be read.
    const Json me = {{"user_id", "me"}, {"score", 800}}, ann = {{"user_id", "Ann"}, {"score", "500"}},
               bob = {{"user_id", "Bob"}, {"score", 9}}, stranger = {{"user_id", "Eve"}, {"score", 900}};
    // Eve is no friend, so her 900 points are left out although they are the most. In the second
    // case that frees a place, which Cid takes with 0 points, and Dan is left to be invited. With
    // no scores at all, both fill the page and nobody is left over.
    for (const auto& [top, pages, expected] : std::initializer_list<std::tuple<Json, int, std::string>>{
             {Json::array({me, ann, stranger}), 1, "me 800*, Ann 500 | Cid"},
             {Json::array({stranger, me}), 1, "me 800, Cid 0 | Dan"},
             {Json::array(), 1, "Cid 0, Dan 0 | nobody"},
             {Json::array({me, ann, bob}), 2, "me 800*, Ann 500 | Cid"}}) {
        list.updateFriends(top);
        EXPECT_EQ(rows(list), expected);
        EXPECT_EQ(list.pagesCount(), pages);
    }
    // Page 2 begins one row after page 1, not two: three rows give the pages me and Ann, then Ann
    // and Bob.
    EXPECT_EQ(rows(list, 2), "Ann 500, Bob 9 | Cid") << "a page goes on by one";

    // Two turns lead from Cid to Dan and do not come round to Cid again.
    list.changeInviteData();
    list.changeInviteData();
    EXPECT_EQ(list.invitableData()->userID, "Dan");
    auto& queue = *systemManager.getController<SmartViralQueueController>();
    // From here on both count as invited and may no longer fill free places.
    queue.setUserActivityDone("Cid", RequestType::INVITE);
    queue.setUserActivityDone("Dan", RequestType::INVITE);
    wait(0.2);
    list.updateFriends(Json::array());
    EXPECT_EQ(rows(list), " | nobody") << "all were asked";
    list.changeInviteData();
    // With nobody left, a turn gives an entry with an empty userID and not a null pointer.
    EXPECT_EQ(list.invitableData()->userID, "");
}

TEST_F(TopFriendsTest, TheListComesBesideTheDialogAndGoesAlongIntoTheLevel) {
    dialogs().bind<EnterToPointDialog>();
    answer("level/gettop", {{"level_top",
                             {{{"user_id", "Ann"}, {"score", 500}},
                              {{"user_id", "me"}, {"score", 12480}},
                              {{"user_id", "Bob"}, {"score", 800}}}}});
    connect({"Ann", "Bob", "Cid", "Dan"}, 2);
    // Once lying and once upright, with the same level both times.
    for (const Point size : {Point{1024, 768}, Point{768, 1024}}) {
        stage->resizeWindow(int(size.x), int(size.y));
        wait(0.5);
        dialogs().show(EnterLevel{7});
        wait(4);
        StageForTests::save(stage->picture(), "level_entry_" + std::to_string(int(size.x)));
        dialogs().hide<EnterLevel>(true);
        wait(0.2);
    }
    int asked = 0;
    for (const TestRequest& request : http.requests())
        if (request.path == "/level/gettop") {
            ++asked;
            // Only friends who play are asked about, together with the player: Cid and Dan are
            // missing.
            EXPECT_EQ(request.values.at("friends_list"), "Ann;Bob;me");
        }
    EXPECT_EQ(asked, 1) << "a known answer is kept";
}

TEST_F(TopFriendsTest, TheListIsSeenAlsoWhenFullScreenIsSwitchedOnItsWayIn) {
    dialogs().bind<EnterToPointDialog>();
    dialogs().show(EnterLevel{7});
    // Looks again after each short wait, so that the dialog is caught as soon as it is ready to be
    // shown. Each round takes a whole step of 0.05 seconds.
    for (int frames = 0;
         frames < 600 && !(dialogs().currentDialog() && dialogs().currentDialog()->isShowReady()); ++frames)
        wait(1.0 / 60);
    wait(0.1);
    ASSERT_TRUE(dialogs().currentDialog()->isShowing());
    // The dialog is still on its way in when the layout is told of the change. The list must
    // nevertheless end up fully opaque.
    systemManager.resizeManager()->dispatch(ResizeManager::FULL_SCREEN_CHANGE);
    wait(3);
    ASSERT_TRUE(dialogs().currentDialog()->isShown());
    const auto list = seen("TopListAvatarPanelH");
    ASSERT_TRUE(list);
    // The parent's alpha is checked on its own, since seen would also find a list that is visible
    // but transparent.
    EXPECT_EQ(list->parent()->alpha(), 1);
}

TEST_F(TopFriendsTest, AFriendIsSentOneLifeAndThenLeftInPeace) {
    answer("mail/send", Json::object());
    connect({"Ann", "Bob", "Cid"}, 3);
    TopFriendsListItemRenderer row;
    // The row stands alone on the screens layer, without a dialog or a list around it.
    row.initialize(load("CommonElements"),
                   std::static_pointer_cast<Container>(systemManager.screensLayer()->shared_from_this()));
    row.setDataProvider(TopFriendListItemData{.userID = "Ann", .score = 500});
    // Three taps on the same heart. The first wait is 0 and lets nothing happen, so the second tap
    // comes before any answer; the third comes half a second later. Only the first may send a
    // life.
    for (const double seconds : {0.0, 0.5, 0.5}) {
        stage.tap(*std::static_pointer_cast<GUIView>(row.viewObject())->getChildByPath("IconGiftHeart"));
        // All rows look at the locks again, before the server has answered for this one.
        systemManager.getController<LockController>()->lockUserRequest("Cid", RequestType::LIFE_ASK);
        wait(seconds);
    }
    EXPECT_EQ(facebook->windows.at(0).values["message"], "Here’s a life for you!");
    EXPECT_EQ(facebook->windows.size(), 1u);
    const std::vector<TestRequest> requests = http.requests();
    // The letter must go out before the lock, so they are the last two requests in this order.
    const TestRequest &letter = requests[requests.size() - 2], &lock = requests.back();
    EXPECT_EQ(letter.path + " " + letter.values.at("user_to"), "/mail/send Ann");
    ASSERT_EQ(lock.path, "/lock/setmulti") << "the server remembers it for the next run";
    EXPECT_EQ(Json::parse(lock.values.at("locks"))[0]["type"], RequestType::LIFE);
    EXPECT_TRUE(systemManager.getController<LockController>()->checkRequestLocked("Ann", RequestType::LIFE));

    // Bob's window is cancelled, so no life has reached him.
    facebook->outcome = FacebookAnswer::CANCELLED;
    row.setDataProvider(TopFriendListItemData{.userID = "Bob"});
    stage.tap(*std::static_pointer_cast<GUIView>(row.viewObject())->getChildByPath("IconGiftHeart"));
    wait(0.5);
    const auto queue =
        systemManager.getController<SmartViralQueueController>()->getAllUsers(RequestType::LIFE);
    EXPECT_EQ(queue.back()->socialID(), "Bob") << "whoever was not reached comes last, and is not locked";
}

TEST_F(TopFriendsTest, TheDialogMakesRoomForAnInvitationAndComesBack) {
    dialogs().bind<EnterToPointDialog>();
    answer("level/gettop", {{"level_top", Json::array()}});
    // Ann does not play and there are no scores, so she is the one to be invited and BtAdd is
    // seen.
    connect({"Ann"}, 0);
    open(EnterLevel{7});
    ASSERT_TRUE(seen("BtAdd"));
    stage.tap(*seen("BtAdd"));
    wait(2);
    ASSERT_TRUE(dialogs().currentDialog()->request().type() == TypeKey::of<InviteFriends>());
    // Once the invitation is gone, the entry dialog has to return by itself with its level.
    dialogs().currentDialog()->hide();
    wait(2);
    EXPECT_EQ(dialogs().currentDialog()->request().arguments<EnterLevel>().level, 7);
}

TEST_F(TopFriendsTest, ScoresThatComeBeforeTheFriendsAreShownWithThem) {
    dialogs().bind<EnterToPointDialog>();
    answer("level/gettop", {{"level_top", Json::array({{{"user_id", "Ann"}, {"score", 500}}})}});
    // The network keeps silent on this one question and holds its callback in unanswered, so the
    // scores arrive while the friends are still not complete.
    facebook->isSilent = true;
    facebook->onlyFor = "me/invitable_friends";
    connect({"Ann"}, 1);
    open(EnterLevel{7});
    EXPECT_FALSE(seen("IconGiftHeart"));
    // An empty list is answer enough: the row for Ann can be shown now.
    facebook->unanswered.at(0)({FacebookAnswer::DONE, R"({"data": []})"});
    wait(0.5);
    EXPECT_TRUE(seen("IconGiftHeart"));
}

TEST_F(TopFriendsTest, TheLastDotLeadsToTheLastPageAndTheFirstOneBack) {
    dialogs().bind<EnterToPointDialog>();
    std::vector<std::string> friends;
    Json top = Json::array();
    // Scores fall from 999 for F1 to 976 for F24, so the order of the names is the order of the
    // rows.
    for (int place = 1; place <= 24; ++place)
        top.push_back(
            {{"user_id", friends.emplace_back("F" + std::to_string(place))}, {"score", 1000 - place}});
    answer("level/gettop", {{"level_top", top}});
    connect(friends, friends.size());
    open(EnterLevel{7});
    const auto& dots = dynamic_cast<Container&>(*seen("PanelPages"));
    // Each name must be out of sight before its dot is tapped; otherwise finding it afterwards
    // would prove nothing about the tap.
    for (const auto& [dot, name] : {std::pair(3, "F24"), {0, "F1"}}) {
        EXPECT_FALSE(says(*systemManager.dialogsLayer(), name));
        stage.tap(*dots.at(dot));
        wait(1);
        EXPECT_TRUE(says(*systemManager.dialogsLayer(), name));
    }
}

TEST_F(TopFriendsTest, ARefusedPermissionHidesTheRowsAndKeepsItsQuestion) {
    systemManager.registerController(std::make_shared<InviteFriendsService>(systemManager));
    dialogs().bind<EnterToPointDialog>();
    answer("level/gettop", {{"level_top", Json::array({{{"user_id", "Ann"}, {"score", 500}}})}});
    connect({"Ann"}, 1);
    open(EnterLevel{7});
    ASSERT_TRUE(seen("IconGiftHeart"));
    auto& list = *seen("TopListAvatarPanelH")->parent();
    list.find("PermissionShowFriendsTopList")->setVisible(true); // nothing in the game shows it
    stage.tap(*seen("BtnOK"));
    wait(0.5);
    // The question has to stay in sight while the rows give way to it.
    EXPECT_TRUE(seen("BtnOK"));
    EXPECT_FALSE(seen("IconGiftHeart"));
}
