// The player's friends in pages of five: those who play come first, the furthest ahead at the front. The maps
// take their friends from it. Nothing shows its pages yet, nor the two friends who stand beside them: one to
// send a present to, and one to invite.
#pragma once

#include "social/FriendsController.h"

class FriendListPanelController : public EventDispatcher {
public:
    static constexpr const char* LOG = "FriendListPanelController";
    static constexpr Event<> CENTER_DATA_CHANGED{"CENTER_DATA_CHANGED"},
        LEFT_DATA_CHANGED{"LEFT_DATA_CHANGED"}, RIGHT_DATA_CHANGED{"RIGHT_DATA_CHANGED"};
    static constexpr int ITEMS_COUNT = 5;

    using Friends = std::vector<std::string>; // their social ids; "" for a place that is free

    // The player and the queue of friends must be registered before.
    explicit FriendListPanelController(SystemManager& systemManager);

    void initialize(); // begins anew at the first page, as soon as the friends are known
    void updateFriendsList();
    const Friends& friends() const { return _friends; } // full pages, or none before the friends are known
    Friends page() const;

    int displayItemIndex() const { return _index; } // the first friend of the page
    void nextItem() { showFrom(_index + 1); }
    void previousItem() { showFrom(_index - 1); }
    void nextPage() { showFrom(_index + ITEMS_COUNT); }
    void previousPage() { showFrom(_index - ITEMS_COUNT); }
    void gotoFirstItem() { showFrom(0); }
    void gotoLastItem() { showFrom(count() - ITEMS_COUNT); }
    bool isCanShiftLeft() const { return _index > 0; }
    bool isCanShiftRight() const { return _index + ITEMS_COUNT < count(); }

    const std::string& leftSideData() const { return _left.id; }
    const std::string& rightSideData() const { return _right.id; }
    void shiftLeftSideData();
    void shiftRightSideData();
    // Shows the page again. If this friend is one of the two beside it, the next one takes that place.
    void refreshDataIfNeeded(const std::string& id = {});

    using Done = FriendsController::Done;
    void sendHeart(const Friends& ids, Done done = nullptr); // its message greets the first of them
    void sendResource(const Friends& ids, Done done = nullptr);
    void sendInvite(const Friends& ids, Done done = nullptr);

private:
    struct Side {
        Event<> changed;
        const char* whenEmpty; // for the log
        std::string id;
        size_t turn = 0;
    };

    int count() const { return static_cast<int>(_friends.size()); }
    void showFrom(int index); // or as near to it as a full page allows
    void shift(Side& side, const std::vector<PlayerModel*>& users);
    FriendsController& sender() const;

    SystemManager& _systemManager;
    PlayerController& _players;
    SmartViralQueueController& _queue;
    Friends _friends;
    int _index = 0;
    Side _left{LEFT_DATA_CHANGED, "getLeftBlockFakeFriend"},
        _right{RIGHT_DATA_CHANGED, "getRightBlockFakeFriend"};
    Listener _listListener, _dataListener, _playerListener;
};
