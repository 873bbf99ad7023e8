// The friends of a map in pages of five, and two who stand beside them: one to send a present to, and one to
// invite.
#pragma once

#include "map/FriendListPanelController.h"
#include "social/FriendsController.h"

class FriendPages : public EventDispatcher {
public:
    static constexpr const char* LOG = "FriendListPanelController";
    static constexpr Event<> CENTER_DATA_CHANGED = FriendListPanelController::CENTER_DATA_CHANGED,
                             LEFT_DATA_CHANGED{"LEFT_DATA_CHANGED"}, RIGHT_DATA_CHANGED{"RIGHT_DATA_CHANGED"};
    static constexpr int ITEMS_COUNT = FriendListPanelController::ITEMS_COUNT;

    using Friends = FriendListPanelController::Friends;

    FriendPages(SystemManager& systemManager, FriendListPanelController& list);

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

    int count() const { return static_cast<int>(_list.friends().size()); }
    void listChanged();
    void showFrom(int index); // or as near to it as a full page allows
    void shift(Side& side, const std::vector<PlayerModel*>& users);
    FriendsController& sender() const;

    SystemManager& _systemManager;
    FriendListPanelController& _list;
    SmartViralQueueController& _queue;
    Friends _known; // when the two beside the page were chosen
    int _index = 0;
    Side _left{LEFT_DATA_CHANGED, "getLeftBlockFakeFriend"},
        _right{RIGHT_DATA_CHANGED, "getRightBlockFakeFriend"};
    Listener _listListener;
};
