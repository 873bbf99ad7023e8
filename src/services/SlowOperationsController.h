// Waits for what needs the network, and tells the player when it has failed. Logins and requests to friends
// are watched without being asked for.
#pragma once

#include "core/Lock.h"
#include "core/net/InternetConnectionManager.h"

#include <set>

class Mobile;

class SlowOperationsController {
public:
    static constexpr const char* LOG = "SlowOperationsController";

    SlowOperationsController(SystemManager& systemManager, Mobile& mobile);

    // It is done at once, or the player is told that there is no connection.
    void tryConnectionShowFailDialogOrCallback(const std::function<void()>& callback);

    void waitForInappPurchse(); // for the server's answer to a purchase for coins
    // For a purchase in the store. False when none can begin, and the player has been told why.
    bool waitRealPurchse(std::function<void()> terminate);

private:
    void wait(WaitAction action, std::function<void(WaitStatus)> ended, std::function<void()> terminate);
    void waitForLogin();
    void waitForAccount();
    void loginRefused();
    void waitForRequest();
    void longWaitBegan(const std::string& method);
    void showLongWait(const std::string& method);
    bool isAnswerAwaited() const;
    void longWaitEnded(const std::string& method);

    SystemManager& _systemManager;
    Mobile& _mobile;
    std::map<WaitAction, Listener> _waits;
    std::vector<Hold> _loginHolds; // from the network's yes until somebody plays
    Hold _longWaitSpinner;
    Listener _idleListener, _firstScreenListener;
    std::vector<Listener> _listeners;
};
