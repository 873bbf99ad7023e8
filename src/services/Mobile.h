// Owns what the game uses of the phone and of networks, and brings the player in.
#pragma once

#include "server/GameServerManager.h"
#include "services/BillingService.h"
#include "services/GameService.h"
#include "services/Notifications.h"
#include "services/RateService.h"
#include "services/SlowOperationsController.h"
#include "services/VideoOfferManager.h"
#include "services/social/Social.h"

class Mobile : public EventDispatcher {
public:
    static constexpr const char* LOG = "Mobile";
    static constexpr Event<> MOBILE_INITIALIZED{"mobile_initialized"};
    // Somebody plays: a guest or a user of a network, also without a connection. Carries what is theirs.
    static constexpr Event<Json> MOBILE_AUTHORIZED{"mobile_authorized"};
    static constexpr Event<> SOCIAL_CONNECT_BEGIN{"socialConnectBegin"},
        SOCIAL_CONNECT_ERROR{"socialConnectError"};
    // The player wants to log in, but the rest of the content must be downloaded before.
    static constexpr Event<> LOGIN_NEEDS_CONTENT{"loginNeedsContent"};
    // The game server doesn't let the network's player in, or the login of the last run holds no more; a
    // guest plays on.
    static constexpr Event<> LOGIN_REFUSED{"loginRefused"};
    static constexpr Event<> INTERNET_AVAILABLE_CHANGE{"internetAvailableChange"};
    // It also tells again what its SocialManager tells.

    Mobile(SystemManager& systemManager, GameServerManager& gameServerManager);

    // The services start, the save meets the server's, and then whoever played last is authorised.
    void initialize();
    bool isInitialized() const { return _isInitialized; }
    // False from the moment when somebody logs in or out until MOBILE_AUTHORIZED.
    bool isPlayerThere() const { return _isPlayerThere; }

    const MobileConfigVO& mobileConfigVO() const { return _gameServerManager.config(); }
    GameServerManager& gameServerManager() { return _gameServerManager; }
    SocialManager& socialManager() { return _socialManager; }
    Social& social() { return _social; }
    BillingService& billingService() { return _billing; }
    GameService& gameService() { return _gameService; }
    VideoOfferManager& videoOfferManager() { return _videos; }
    RateService& rateService() { return _rateService; }
    Notifications& notifications() { return _notifications; }
    SlowOperationsController& slowOperations() { return _slowOperations; }

    bool isInSocialNetwork() const { return !_socialManager.isNoSocialNetwork(); }
    // Whether a login has begun. Its end is told by an event, and then the player is authorised.
    bool socialLogIn(const std::string& network);
    void socialLogOut(); // plays on as a guest

    bool isLocalPushEnabled() const { return _notifications.isLocalPushEnabled(); }
    void setIsLocalPushEnabled(bool isEnabled) { _notifications.setIsLocalPushEnabled(isEnabled); }

private:
    void servicesReady();
    void authorize();
    void notLetIn(const std::string& problem);
    void sessionRefused(const std::string& problem);

    SystemManager& _systemManager;
    GameServerManager& _gameServerManager;
    SocialManager _socialManager;
    BillingService _billing;
    Social _social;
    GameService _gameService;
    VideoOfferManager _videos;
    RateService _rateService;
    Notifications _notifications;
    SlowOperationsController _slowOperations;
    bool _isInitialized = false, _isPlayerThere = false;
    std::vector<Listener> _listeners;
    Listener _levelListener; // until the level of a refused player has ended
    Alive _alive, _starting;
};
