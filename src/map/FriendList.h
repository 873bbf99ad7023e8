// The player's friends in pages of five: those who play come first, the furthest ahead at the front. Beside
// the pages stand a friend to send a present to, and one to invite.
#pragma once

#include "platform/basics/Event.h"
#include "social/SmartViralQueueController.h"

class FriendList : public EventDispatcher {
public:
    static constexpr Event<> CENTER_DATA_CHANGED{"CENTER_DATA_CHANGED"},
        LEFT_DATA_CHANGED{"LEFT_DATA_CHANGED"}, RIGHT_DATA_CHANGED{"RIGHT_DATA_CHANGED"};
    static constexpr int ITEMS_COUNT = 5;

    using Friends = std::vector<std::string>; // their social ids; "" for a place that is free

    explicit FriendList(SystemManager& systemManager);

    void updateFriendsList();
    const Friends& friends() const { return _friends; } // always full pages
    Friends page() const;

    int displayItemIndex() const { return _index; } // the first friend of the page
    void showFrom(int index);                       // or as near to it as a full page allows
    bool isCanShiftLeft() const { return _index > 0; }
    bool isCanShiftRight() const { return _index + ITEMS_COUNT < static_cast<int>(_friends.size()); }

    // Those beside the pages. Whoever was asked makes place for the next one.
    const std::string& leftSideData() const { return _left; }
    const std::string& rightSideData() const { return _right; }
    void shiftLeftSideData();
    void shiftRightSideData();

private:
    const std::string& next(const std::vector<PlayerModel*>& users, size_t& turn) const;

    PlayerController& _players;
    SmartViralQueueController& _queue;
    Friends _friends;
    std::string _left, _right;
    size_t _leftTurn = 0, _rightTurn = 0;
    int _index = 0;
    Listener _lockListener;
};
