// The social network that the player is connected through, or "no" for a guest.
#pragma once

#include "platform/basics/Event.h"

#include <string>

class SocialManager : public EventDispatcher {
public:
    static constexpr const char* LOG = "SocialManager";
    static constexpr Event<> INITIALIZED{"social_network_initialized"};         // a network, or none again
    static constexpr Event<> NOT_INITIALIZED{"social_network_not_initialized"}; // a login failed

    const std::string& socialNetwork() const { return _network; }
    const std::string& userID() const { return _userID; }

    bool isNoSocialNetwork() const { return _network == "no"; }
    bool isSocOffline() const { return _isOffline; }               // the login is kept without a connection
    bool isSocOfflineAndNoInitializing() const { return _isBusy; } // a login is under way

    // One of both events follows. False when the player is there already, or a login is under way.
    bool changeNetwork(const std::string& network);
    void connected(const std::string& network, const std::string& userID); // a login has succeeded
    void giveUp(); // the login that is under way has failed

private:
    std::string _network = "no", _userID;
    bool _isOffline = false, _isBusy = false;
    Alive _alive;
};
