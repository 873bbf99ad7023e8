// Ties the offers to this game: under which id the player is known there, and how their presents arrive here.
#pragma once

#include "features/promo/offers/OfferRecords.h"
#include "platform/basics/Event.h"

class Offers;
class SystemManager;

class OffersHelper {
public:
    static constexpr const char* LOG = "OffersHelper";

    // The offers and the shop must be registered before.
    explicit OffersHelper(SystemManager& systemManager);

    // The id by which the sister games know the player, or else that of the phone. "" where there is none.
    std::string getUserId(bool isOfPhone = false) const;
    static bool isMobileFacebook(); // the player's network has an id that the sister games share

    // Greets the player for what their level has completed of other games' offers.
    void checkDoneOffer();
    void giveGreeting(std::vector<StepsVO> steps);
    // The player has all presents of these steps before the first is shown.
    void giveReward(const std::vector<StepsVO>& steps);
    void debugCheckRewards(); // a sample present, for developers

private:
    void checkRewards();
    int getUserLevel() const;

    SystemManager& _systemManager;
    Offers& _offers;
    Listener _answerListener, _playerListener, _tableListener;
    Alive _alive;
};
