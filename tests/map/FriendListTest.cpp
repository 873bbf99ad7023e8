#include "map/FriendListPanelController.h"

#include "framework/TestFramework.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "server/offline/MobileServerManager.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace {

struct FriendListTest : testing::Test, TestFramework {
    FriendListTest() {
        systemManager.registerController(
            std::make_shared<ServerConnection>(std::make_shared<MobileServerManager>(MobileConfigVO{})));
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
        systemManager.registerController(std::make_shared<LockController>(systemManager));
        systemManager.registerController(std::make_shared<SmartViralQueueController>(systemManager));
    }

    // Those who play stand at these levels; the others are called "a", "b" and so on.
    void befriend(const std::vector<int>& levels, int others) {
        Json friends = Json::array(), players = Json::array(), profiles = Json::array();
        for (int level : levels) {
            const std::string id = std::to_string(level);
            friends.push_back({{"id", id}, {"first_name", id}});
            players.push_back(id);
            profiles.push_back({{"social_id", id}, {"level", level}});
        }
        for (int i = 0; i < others; ++i)
            friends.push_back({{"id", std::string(1, char('a' + i))}, {"first_name", "Somebody"}});
        systemManager.getController<PlayerController>()->updateMeFromMobile(
            {{"friends", friends}, {"app_friend_ids", players}});
        systemManager.getController<ServerConnection>()->dispatchSections({{"friends", profiles}});
    }
};

std::string toText(const FriendListPanelController::Friends& friends) {
    std::string text;
    for (const std::string& id : friends)
        text += (text.empty() ? "" : " ") + (id.empty() ? "-" : id);
    return text;
}

TEST_F(FriendListTest, PagesAreAlwaysFull) {
    for (const auto& [levels, others, expected] :
         std::initializer_list<std::tuple<std::vector<int>, int, const char*>>{
             {{}, 0, "- - - - -"},
             {{}, 10, "- - - - -"},
             {{40, 12, 13, 9, 30, 5, 7}, 1, "40 30 13 12 9 7 5 a - -"},
             {{1, 2, 3, 4, 5}, 3, "5 4 3 2 1"}}) {
        befriend(levels, others);
        EXPECT_EQ(toText(FriendListPanelController(systemManager).friends()), expected);
    }
}

TEST_F(FriendListTest, PagesTurnUntilTheLastFriend) {
    befriend({1, 2, 3, 4, 5, 6, 7}, 0);
    FriendListPanelController list(systemManager);
    int turned = 0;
    Listener listener = list.on(FriendListPanelController::CENTER_DATA_CHANGED, [&] { ++turned; });
    EXPECT_TRUE(!list.isCanShiftLeft() && list.isCanShiftRight());
    using List = FriendListPanelController;
    for (const auto& [turn, expected] : {std::pair(&List::nextItem, 1),
                                         {&List::gotoLastItem, 5},
                                         {&List::nextPage, 5},
                                         {&List::previousItem, 4},
                                         {&List::previousPage, 0},
                                         {&List::nextPage, 5},
                                         {&List::gotoFirstItem, 0}}) {
        (list.*turn)();
        EXPECT_EQ(list.displayItemIndex(), expected);
    }
    EXPECT_EQ(turned, 7);
    EXPECT_EQ(toText(list.page()), "7 6 5 4 3");
}

TEST_F(FriendListTest, WhoeverWasAskedMakesPlaceForTheNext) {
    befriend({1, 2}, 2);
    FriendListPanelController list(systemManager);
    EXPECT_EQ(list.leftSideData() + list.rightSideData(), "1a");
    auto& queue = *systemManager.getController<SmartViralQueueController>();
    queue.setUserActivityDone("a", RequestType::INVITE);
    list.refreshDataIfNeeded("a");
    EXPECT_EQ(list.leftSideData() + list.rightSideData(), "1b");
    queue.setUserActivityDone("b", RequestType::INVITE);
    list.refreshDataIfNeeded("b");
    EXPECT_EQ(list.rightSideData(), "");
    list.shiftLeftSideData();
    EXPECT_EQ(list.leftSideData(), "2");
    list.shiftLeftSideData();
    EXPECT_EQ(list.leftSideData(), "1");
}

}
