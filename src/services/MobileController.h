// Lets the player in: starts the phone's services, and tells all features what the network, the server or the
// save on this device knows of the player and their friends.
#pragma once

#include "core/net/Attempts.h"
#include "services/Mobile.h"

class PlayerController;
class ServerConnection;

class MobileController : public EventDispatcher {
public:
    static constexpr const char* LOG = "MobileController";
    static constexpr int FIRST_LOGIN_COINS = 50;

    // The connection and the player must be registered before.
    explicit MobileController(SystemManager& systemManager);

    // At each login Mobile::MOBILE_AUTHORIZED comes from here too, after everybody has their data.
    void initialize();
    bool isReady() const { return _isReady; }
    void startOffline(); // tells again what the save holds

    Mobile& mobile() { return _mobile; }
    Json getUserModelObject(); // a copy of the save

private:
    void authorized(const Json& data);
    void giveFirstLoginCoins();
    void loadFriends(std::function<void()> done);
    void reloadFriends(std::function<void()> done);
    void friendsMissing();
    void tellOfRefusedSave();

    SystemManager& _systemManager;
    ServerConnection& _server;
    PlayerController& _players;
    Mobile _mobile;
    bool _isReady = false;
    Attempts _friendAttempts{10}; // of one player
    std::vector<Listener> _listeners;
    Alive _alive;
};
