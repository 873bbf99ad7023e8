// Whether the game is online. It believes the device until a request fails on the network; from then on only
// an answer of the game server's check file, asked for every few seconds, brings it back.
#pragma once

#include "platform/basics/Event.h"

#include <functional>

class InternetChecker {
public:
    static constexpr const char* LOG = "framework.config.internet";
    static constexpr Event<> INTERNET_AVAILABLE_CHANGE{"internetAvailableChange"};
    static constexpr Event<> CHECK_INTERNET_COMPLETE{"checkInternetComplete"};

    static EventDispatcher& events(); // sends both

    static bool isInternetAvailable();
    static bool checkInternetConnection(); // the same, and from now on the device's network is watched

    static void goOfflineOnNetworkError();
    static void goOfflineOnRequestTimeOut();
    // While held, the game stays offline; released, it is online again if the network came back meanwhile.
    static void goOfflineUntilGameLoaded(bool hold = true);

    // Asks the server now. One of both is called, once, with the first answer that comes.
    static void waitForInternetStatus(std::function<void()> available, std::function<void()> unavailable);

private:
    static void refresh();
    static void watchNetwork();
    static void pollMonitor();
    static void startChecking();
    static void setInternetAvailable(bool isAvailable);
    static void goOffline();
    static void check();
    static void checked(bool isAvailable);
};
