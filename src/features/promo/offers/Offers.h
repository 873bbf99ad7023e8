// Presents for trying other games. The player accepts an offer here, plays there, and finds the presents
// here; and what was accepted there is done here.
#pragma once

#include "features/promo/offers/OffersService.h"

class DialogManager;

class Offers : public EventDispatcher {
public:
    static constexpr const char* STORE = "tqoffer";
    static constexpr Event<> ANSWERED{"answered"};

    explicit Offers(DialogManager& dialogs) : _dialogs(dialogs) {}

    void init(const OffersServiceVO& player); // asks for the offers
    void forget();                            // somebody else plays, who has other offers
    bool initialised() const { return _model.offerVO() || _model.accepted; }
    OffersModel& model() { return _model; }

    std::vector<StepsVO> getOfferSteps() const; // what is left to do of the current offer
    void gotoUrl();                             // accepts that offer and opens the other game's page

    bool canShowPromo() const; // when the game has started
    void incrementShoPromoCounter();
    void incrementDefeatCounter();
    void registerEvent(AdvertMoment moment); // shows the offer if it is time for it

    // Tells the server what the player has done by reaching this level. Of each offer the last such step.
    std::vector<StepsVO> checkDoneOffer(int level);

    AdvertCounter counter{OFFERS_LOG, STORE, "show_promo_offer"};

private:
    void take(std::optional<OffersModel> answer);
    const OfferVO* offerFor(const std::string& operation) const; // with a warning where there is none

    DialogManager& _dialogs;
    OffersService _service;
    OffersModel _model;
};
