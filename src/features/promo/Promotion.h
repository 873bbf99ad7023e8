// Starts the adverts for other games after each login: asks the game server how much the player pays, and
// hands that to the banner and to the offers.
#pragma once

#include "core/net/Attempts.h"
#include "features/promo/PromotionAudience.h"
#include "platform/basics/Event.h"

class SystemManager;

class Promotion {
public:
    static constexpr const char* LOG = "main";

    // The mobile controller, the banner and the offers must be registered before.
    explicit Promotion(SystemManager& systemManager);

    // Opens another game's page outside of this one. Only web and store pages: the address is a server's.
    static bool open(const std::string& address);
    // The page in the store's own program, where the address names the game by its id.
    static std::string inStore(const std::string& address);

private:
    void startBanner();
    void startOffers();
    // `known` is not called unless the game server names the paid type; `who` then stands in the error line.
    void askAudience(const char* who, Attempts& attempts,
                     std::function<void(const PromotionAudience&)> known);
    Json paidTypeQuestion() const;
    PromotionAudience audience(int paidType) const;

    SystemManager& _systemManager;
    bool _isAudienceKnown = false; // since the last login
    Attempts _bannerAttempts{3}, _offersAttempts{3};
    Listener _loginListener, _internetListener;
    Alive _alive;
};
