// Owns what the game uses of the phone and of networks, and brings the player in.
#pragma once

#include "server/GameServerManager.h"
#include "services/GameService.h"
#include "services/SocialManager.h"

class Mobile : public EventDispatcher {
public:
    static constexpr const char* LOG = "Mobile";
    static constexpr Event<> MOBILE_INITIALIZED{"mobile_initialized"};
    // Somebody plays: a guest or a user of a network, also without a connection. Carries what is theirs.
    static constexpr Event<Json> MOBILE_AUTHORIZED{"mobile_authorized"};
    static constexpr Event<> SOCIAL_CONNECT_BEGIN{"socialConnectBegin"},
        SOCIAL_CONNECT_ERROR{"socialConnectError"};
    static constexpr Event<> INTERNET_AVAILABLE_CHANGE{"internetAvailableChange"};
    // It also tells again what its SocialManager tells.

    explicit Mobile(GameServerManager& gameServerManager);

    // The services start, the save meets the server's, and then whoever played last is authorised.
    void initialize();
    bool isInitialized() const { return _isInitialized; }

    SocialManager& socialManager() { return _socialManager; }
    mobile::GameService& gameService() { return _gameService; }
    GameServerManager& gameServerManager() { return _gameServerManager; }
    bool isInSocialNetwork() const { return !_socialManager.isNoSocialNetwork(); }

    // Whether a login has begun. Its end is told by an event, and then the player is authorised.
    bool socialLogIn(const std::string& network);
    void socialLogOut(); // plays on as a guest
    // True where something else comes before a login. Whoever held it back begins it later.
    std::function<bool()> isLoginHeldBack;

    bool isLocalPushEnabled() const;
    void setIsLocalPushEnabled(bool isEnabled);

private:
    void servicesReady();
    void authorize();

    GameServerManager& _gameServerManager;
    SocialManager _socialManager;
    mobile::GameService _gameService;
    bool _isInitialized = false;
    std::vector<Listener> _listeners;
    Alive _alive;
};
