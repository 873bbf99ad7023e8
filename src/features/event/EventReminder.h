// Whoever lost a level of the event is invited back after every few ordinary levels that were lost as well.
#pragma once

#include "platform/basics/Event.h"

class SystemManager;

class EventReminder {
public:
    static constexpr int SHOW_AGAIN_AFTER_FAILS_COUNT = 3;

    // The game and the event's controller must be registered before.
    explicit EventReminder(SystemManager& systemManager);

private:
    void lobbyShown();

    SystemManager& _systemManager;
    Listener _screenListener;
};
