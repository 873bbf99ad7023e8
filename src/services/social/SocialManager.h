// The social network that the player is connected through, or "no" for a guest. A login is kept for the next
// run, and holds while there is no connection. Only a refusal ends it, or the player.
#pragma once

#include "server/GameServerManager.h"
#include "services/social/SocialService.h"

class SocialManager : public EventDispatcher {
public:
    static constexpr const char* LOG = "SocialManager";
    static constexpr Event<> API_STARTED{"social_api_start_initialized"};       // just before INITIALIZED
    static constexpr Event<> INITIALIZED{"social_network_initialized"};         // a network, or none again
    static constexpr Event<> NOT_INITIALIZED{"social_network_not_initialized"}; // a login failed
    static constexpr Event<> RESTORE_REFUSED{"social_network_restore_refused"}; // that of the last run

    SocialManager(SystemManager& systemManager, const MobileConfigVO& config);
    ~SocialManager() override;

    const std::string& socialNetwork() const { return _account->login.network; }
    const std::string& userID() const { return _account->login.socialID; }
    const ServerLogin& login() const { return _account->login; }
    const Json& me() const { return *_account->me; } // the player's record; empty for a guest
    SocialService* service() const { return _account->service.get(); } // none for a guest

    bool isNoSocialNetwork() const { return service() == nullptr; }
    bool isSocOffline() const; // the login is kept without a connection
    bool isSocOfflineAndNoInitializing() const { return _next != nullptr; } // a login is under way
    bool isPageShown() const; // the player is busy with a web page of a network

    // Goes on as whoever played last, or as a guest where that fails. INITIALIZED follows in any case, and
    // then RESTORE_REFUSED where a login holds no more.
    void restore();
    // One of both events follows. False when the player is there already, or a login is under way.
    bool changeNetwork(const std::string& network);
    void giveUp(); // the login that is under way has failed

    // For the next run. A login is worth that when the game server has let the player in.
    void remember();
    void forget() const;
    bool isLoginUnreadable() const { return _isLoginUnreadable; } // so a guest plays, for this run

    // Asks the network again who plays; those that are known stay where that fails.
    void reloadAppFriendIDs(std::function<void()> done);
    bool knowsAppFriends() const { return _account->knowsAppFriends; } // it has told them in this run

private:
    struct Account {
        ServerLogin login;
        std::shared_ptr<Json> me;
        std::unique_ptr<SocialService> service;
        bool knowsAppFriends = false;

        void takeAppFriends(const Json& ids);
    };

    std::shared_ptr<Account> accountOf(const std::string& network) const;
    void identify(std::function<void(bool isRefused)> failed);
    void switchToNext();
    static void endLater(std::shared_ptr<Account> account);

    SystemManager& _systemManager;
    const MobileConfigVO& _config;
    std::shared_ptr<Account> _account, _next; // `_next` stands while a login is under way
    bool _isLoginUnreadable = false;
    Alive _attempt;
};
