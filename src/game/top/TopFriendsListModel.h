// Who stands in the list of a level's best players: the player and friends with their scores, then friends
// to invite where places are left, and one more beside them.
#pragma once

#include "platform/basics/Json.h"

#include <optional>
#include <string>
#include <vector>

class PlayerController;
class SmartViralQueueController;
class SystemManager;

struct TopFriendListItemData {
    std::string userID;    // "" for nobody: friends can be invited, but none is known
    int score = 0;         // of whoever plays
    bool isGolden = false; // the best of all
    bool isMe = false;

    bool operator==(const TopFriendListItemData&) const = default;
};

class TopFriendsListModel {
public:
    // `itemsCount` rows can be seen at a time.
    TopFriendsListModel(SystemManager& systemManager, int itemsCount);

    void updateFriends(const Json& levelTop); // [{"user_id", "score"}], the best first

    // Pages count from 1, and each begins one row after the one before it.
    int pagesCount() const;
    std::vector<TopFriendListItemData> page(int page) const;

    // None where nobody can be invited.
    const std::optional<TopFriendListItemData>& invitableData() const { return _invitable; }
    void getNextInviteData(); // somebody who is not in the list
    void changeInviteData();  // whoever comes next

private:
    PlayerController& _players;
    SmartViralQueueController& _queue;
    int _itemsCount;
    std::vector<TopFriendListItemData> _rows;
    std::optional<TopFriendListItemData> _invitable;
    size_t _shownFriend = 0; // the place of the next one in the queue of those to invite
};
