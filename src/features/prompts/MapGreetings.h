// What waits for the player on every map: a present that is due and, once in a run, the letters.
#pragma once

#include "framework/dialogs/ShowRequest.h"
#include "platform/basics/Event.h"

class SystemManager;

class MapGreetings {
public:
    static constexpr int REWARD_AFTER_LEVEL = 7;

    // It opens its dialogs after those of the StartPopupController, which must be registered before.
    explicit MapGreetings(SystemManager& systemManager);

private:
    void greet(TypeKey map);
    void showPresents();
    void showMail(const ShowRequest& dialog, bool& wasShown);

    SystemManager& _systemManager;
    bool _hasShownMail = false, _hasShownEventMail = false; // in this run
    Listener _mapListener;
};
