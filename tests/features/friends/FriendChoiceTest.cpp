/*
 * Checks how friends are ordered, searched and chosen for a request, three to a page. One friend
 * is locked before the list is built, and each search then starts from the choice the last one
 * left.
 */
#include "features/friends/FriendChoice.h"

#include "core/utils/StringUtil.h"
#include "features/TestDialogs.h"

struct FriendChoiceTest : testing::Test, TestDialogs {
    static std::string join(const FriendChoice::Friends& friends) { return StringUtil::join(friends, " "); }
};

TEST_F(FriendChoiceTest, OnlyThoseInSightAreChosen) {
    connect({"Ann", "Bob", "Anton", "Zoë", "Аня"}, 2);
    systemManager.getController<LockController>()->lockUserRequest("Ann", RequestType::LIFE_ASK);
    FriendChoice choice(systemManager, RequestType::LIFE_ASK);
    choice.refresh("Zoë");
    EXPECT_EQ(join(choice.page(1)), "Zoë Bob Anton");
    EXPECT_EQ(join(choice.page(3)), "Anton Аня Ann")
        << "a page goes on by one, and whoever was asked is last";
    EXPECT_EQ(join(choice.chosen()), "Zoë Bob Anton Аня");

    for (const auto& [name, seen, chosen] :
         std::initializer_list<std::tuple<const char*, const char*, const char*>>{
             {"a n", "Anton Ann", "Anton"},
             {"АН", "Аня", "Аня"},
             {"", "Zoë Bob Anton", "Zoë Bob Anton Аня"}}) {
        // While everybody is chosen, a search narrows the choice to those it finds, and an empty
        // one brings back all but Ann, who is locked.
        choice.search(name);
        EXPECT_EQ(join(choice.page(1)), seen) << name;
        EXPECT_EQ(join(choice.chosen()), chosen) << name;
    }
    choice.choose("Bob", false);
    EXPECT_FALSE(choice.isAllChosen());
    choice.search("b");
    EXPECT_EQ(join(choice.chosen()), "") << "not everybody was chosen before";
    choice.search("x");
    EXPECT_EQ(choice.pagesCount(), 1);
    EXPECT_FALSE(choice.canChoose());

    FriendChoice toInvite(systemManager, RequestType::INVITE);
    toInvite.refresh();
    // Ann and Bob, the first 2 connected, play already and aren't invited.
    EXPECT_EQ(join(toInvite.page(1)), "Anton Zoë Аня");
}
