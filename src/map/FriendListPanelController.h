// The player's friends as the maps show them: those who play, the furthest ahead at the front, and as many
// others as fill their last five places.
#pragma once

#include "platform/basics/Event.h"

#include <string>
#include <vector>

class PlayerController;
class SystemManager;

class FriendListPanelController : public EventDispatcher {
public:
    static constexpr Event<> CENTER_DATA_CHANGED{"CENTER_DATA_CHANGED"};
    static constexpr int ITEMS_COUNT = 5;

    using Friends = std::vector<std::string>; // their social ids; "" for a place that is free

    // The player must be registered before.
    explicit FriendListPanelController(SystemManager& systemManager);

    void initialize(); // begins anew, as soon as the friends are known
    void updateFriendsList();
    const Friends& friends() const { return _friends; } // none before they are known

private:
    PlayerController& _players;
    Friends _friends;
    Listener _listListener, _dataListener, _playerListener;
};
