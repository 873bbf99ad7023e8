// One picture of another game, chosen by the banner server for this player, and the link behind it.
#pragma once

#include "core/URLRequester.h"
#include "features/promo/AdvertCounter.h"
#include "features/promo/Promotion.h"

class InGameBanner {
public:
    static constexpr const char* LOG = "InGameBanner";

    // Asks for the banner each time that Promotion knows the player, which must be registered before.
    explicit InGameBanner(SystemManager& systemManager);

    const std::string& getBannerURL() const { return _imageURL; } // of the picture; "" without one
    void gotoUrl();

    bool canShowPromo() const { return _counter.canShowAtStart(_limits); } // when the game has started
    void incrementShoPromoCounter() { _counter.countStart(); }
    void incrementDefeatCounter() { _counter.countDefeat(); }
    void registerEvent(AdvertMoment moment); // shows the banner if it is time for it

private:
    void load(const PromotionAudience& audience);
    void take(const Json& answer);

    SystemManager& _systemManager;
    AdvertCounter _counter;
    AdvertLimits _limits; // never, until the server says more
    std::string _url, _imageURL;
    bool _isKnown = false;
    URLRequester _question;
    Listener _audienceListener;
};
