// Presents for trying other games. The player accepts an offer here, plays there, and finds the presents
// here; and what was accepted there is done here.
#pragma once

#include "features/promo/OffersService.h"

class Offers {
public:
    static constexpr const char* LOG = OffersService::LOG;

    // Asks for the offers each time that Promotion knows the player, which must be registered before.
    explicit Offers(SystemManager& systemManager);

    const OfferVO* offer() const; // the first with something left to do, or none
    void gotoUrl();               // accepts it and opens the other game's page

    bool canShowPromo() const; // when the game has started
    void incrementShoPromoCounter();
    void incrementDefeatCounter();
    void registerEvent(AdvertMoment moment); // shows the offer if it is time for it

    // Tells the server what the player has done by reaching this level. Of each offer the last such step.
    std::vector<StepsVO> checkDoneOffer(int level);

private:
    void load(const PromotionAudience& audience);
    void take(OffersAnswer answer);
    void giveRewards();
    std::string userId() const;
    std::string mobileUserId() const;

    SystemManager& _systemManager;
    OffersService _service;
    AdvertCounter _counter;
    OffersAnswer _answer;
    Listener _audienceListener;
};
