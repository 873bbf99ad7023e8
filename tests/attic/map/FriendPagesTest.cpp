/*
 * Builds a list of friends, walks through it by items and by pages, and then checks the two side
 * places that show one name each. The side places change when the viral queue is told that
 * somebody was asked and the list is refreshed for the same id.
 */
#include "attic/map/FriendPages.h"
#include "map/Befriended.h"

namespace {

using FriendPagesTest = Befriended;

TEST_F(FriendPagesTest, PagesTurnUntilTheLastFriend) {
    befriend({1, 2, 3, 4, 5, 6, 7}, 0);
    FriendListPanelController friends(systemManager);
    FriendPages list(systemManager, friends);
    int turned = 0;
    Listener listener = list.on(FriendPages::CENTER_DATA_CHANGED, [&] { ++turned; });
    EXPECT_TRUE(!list.isCanShiftLeft() && list.isCanShiftRight());
    using List = FriendPages;
    // Seven friends in pages of five: the last page starts at 5, the next page from there stays at
    // 5, and a page back from 4 stops at 0 instead of going to -1.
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
    // Seven calls, seven announcements, although one of the turns leaves the index where it was.
    EXPECT_EQ(turned, 7);
    EXPECT_EQ(toText(list.page()), "7 6 5 4 3");
}

TEST_F(FriendPagesTest, WhoeverWasAskedMakesPlaceForTheNext) {
    befriend({1, 2}, 2);
    FriendListPanelController friends(systemManager);
    FriendPages list(systemManager, friends);
    EXPECT_EQ(list.leftSideData() + list.rightSideData(), "1a");
    auto& queue = *systemManager.getController<SmartViralQueueController>();
    // The queue is told first, since the refresh looks for somebody who hasn't been asked yet: b
    // takes the place of a.
    queue.setUserActivityDone("a", RequestType::INVITE);
    list.refreshDataIfNeeded("a");
    EXPECT_EQ(list.leftSideData() + list.rightSideData(), "1b");
    queue.setUserActivityDone("b", RequestType::INVITE);
    list.refreshDataIfNeeded("b");
    EXPECT_EQ(list.rightSideData(), "");
    list.shiftLeftSideData();
    EXPECT_EQ(list.leftSideData(), "2");
    // With two friends the second shift comes round to the first again.
    list.shiftLeftSideData();
    EXPECT_EQ(list.leftSideData(), "1");
}

}
