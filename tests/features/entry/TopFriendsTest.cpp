#include "features/TestDialogs.h"

#include "features/entry/EnterToPointDialog.h"
#include "framework/widgets/ZButton.h"
#include "game/top/TopFriendsListItemRenderer.h"
#include "platform/phone/PhoneServices.h"
#include "social/RequestsService.h"
#include "social/SocialPostings.h"

namespace {

struct InviteDialog : DialogFor<InviteFriends> {
    InviteDialog() { setViewClassName("Plain"); }
};

struct TopFriendsTest : testing::Test, TestDialogs {
    TopFriendsTest() {
        dialogs().bind<InviteDialog>();
        systemManager.registerController(std::make_shared<SocialPostings>(systemManager));
        systemManager.registerController(std::make_shared<RequestsService>(systemManager));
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
    TopFriendsListModel list(systemManager, 2);
    const Json me = {{"user_id", "me"}, {"score", 800}}, ann = {{"user_id", "Ann"}, {"score", "500"}},
               bob = {{"user_id", "Bob"}, {"score", 9}}, stranger = {{"user_id", "Eve"}, {"score", 900}};
    for (const auto& [top, pages, expected] : std::initializer_list<std::tuple<Json, int, std::string>>{
             {Json::array({me, ann, stranger}), 1, "me 800*, Ann 500 | Cid"},
             {Json::array({stranger, me}), 1, "me 800, Cid 0 | Dan"},
             {Json::array(), 1, "Cid 0, Dan 0 | nobody"},
             {Json::array({me, ann, bob}), 2, "me 800*, Ann 500 | Cid"}}) {
        list.updateFriends(top);
        EXPECT_EQ(rows(list), expected);
        EXPECT_EQ(list.pagesCount(), pages);
    }
    EXPECT_EQ(rows(list, 2), "Ann 500, Bob 9 | Cid") << "a page goes on by one";

    list.changeInviteData();
    list.changeInviteData();
    EXPECT_EQ(list.invitableData()->userID, "Dan");
    auto& queue = *systemManager.getController<SmartViralQueueController>();
    queue.setUserActivityDone("Cid", RequestType::INVITE);
    queue.setUserActivityDone("Dan", RequestType::INVITE);
    wait(0.2);
    list.updateFriends(Json::array());
    EXPECT_EQ(rows(list), " | nobody") << "all were asked";
    list.changeInviteData();
    EXPECT_EQ(list.invitableData()->userID, "");
}

TEST_F(TopFriendsTest, TheListComesBesideTheDialogAndGoesAlongIntoTheLevel) {
    dialogs().bind<EnterToPointDialog>();
    answer("level/gettop", {{"level_top",
                             {{{"user_id", "Ann"}, {"score", 500}},
                              {{"user_id", "me"}, {"score", 12480}},
                              {{"user_id", "Bob"}, {"score", 800}}}}});
    connect({"Ann", "Bob", "Cid", "Dan"}, 2);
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
            EXPECT_EQ(request.values.at("friends_list"), "Ann;Bob;me");
        }
    EXPECT_EQ(asked, 1) << "a known answer is kept";
}

TEST_F(TopFriendsTest, AFriendIsSentOneLifeAndThenLeftInPeace) {
    answer("mail/send", Json::object());
    connect({"Ann"}, 1);
    TopFriendsListItemRenderer row;
    row.initialize(load("CommonElements"),
                   std::static_pointer_cast<Container>(systemManager.screensLayer()->shared_from_this()));
    row.setDataProvider(TopFriendListItemData{.userID = "Ann", .score = 500});
    for (int tap = 0; tap < 2; ++tap) {
        stage.tap(*std::static_pointer_cast<GUIView>(row.viewObject())->getChildByPath("IconGiftHeart"));
        wait(0.5);
    }
    EXPECT_EQ(facebook->windows.at(0).values["message"], "Here’s a life for you!");
    const TestRequest letter = http.requests().back();
    EXPECT_EQ(letter.path + " " + letter.values.at("user_to"), "/mail/send Ann");
    EXPECT_TRUE(systemManager.getController<SmartViralQueueController>()->checkRequestLocked(
        "Ann", RequestType::LIFE));
}
