// What the phone tells the player while the game is out of sight. A feature says when its notice is due:
//
//     notifications.add("push_mob_text_13", [this] { return secondsUntilNextChest(); });
#pragma once

#include "platform/basics/Event.h"
#include "server/MobileConfigVO.h"

class SystemManager;

class Notifications {
public:
    Notifications(SystemManager& systemManager, const MobileConfigVO& config);

    // `secondsFromNow` is asked whenever the player leaves; 0 or less means that nothing is to be told.
    void add(std::string textKey, std::function<int()> secondsFromNow);

    bool isLocalPushEnabled() const; // the player's switch
    void setIsLocalPushEnabled(bool isEnabled);

    // Messages of a server reach the phone by this token, which is empty until the phone has given one.
    void enrollForPush();
    const std::string& pushToken() const { return _pushToken; }

private:
    void schedule();
    std::string language() const;

    SystemManager& _systemManager;
    const MobileConfigVO& _config;
    std::vector<std::pair<std::string, std::function<int()>>> _notices;
    std::string _pushToken;
    Listener _leaveListener, _returnListener;
    Alive _alive;
};
