/*
 * Compares the friends in the panel with a line of text: players come by falling level, others
 * only fill up a page that players have begun, and empty places complete each five.
 */
#include "map/Befriended.h"

namespace {

using FriendListTest = Befriended;

TEST_F(FriendListTest, PagesAreAlwaysFull) {
    for (const auto& [levels, others, expected] :
         std::initializer_list<std::tuple<std::vector<int>, int, const char*>>{
             {{}, 0, "- - - - -"},
             {{}, 10, "- - - - -"},
             {{40, 12, 13, 9, 30, 5, 7}, 1, "40 30 13 12 9 7 5 a - -"},
             {{1, 2, 3, 4, 5}, 3, "5 4 3 2 1"}}) {
        // All cases share one player, so each call has to replace the friends of the case before.
        befriend(levels, others);
        EXPECT_EQ(toText(FriendListPanelController(systemManager).friends()), expected);
    }
}

}
