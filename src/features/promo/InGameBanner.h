// One picture of another game, chosen by the banner server for this player, and the link behind it.
#pragma once

#include "features/promo/AdvertCounter.h"
#include "features/promo/PromotionAudience.h"
#include "platform/basics/Event.h"

class DialogManager;

struct InGameBannerModel {
    int id = -1;
    std::string url, imageURL;
    int priority = 0, size = 0;
    AdvertLimits limits; // never, until the server says more

    // What the answer doesn't speak of stays as it was.
    InGameBannerModel updated(const JsonReader& answer) const;
};

class InGameBanner : public EventDispatcher {
public:
    static constexpr Event<> ANSWERED{"answered"};

    explicit InGameBanner(DialogManager& dialogs) : _dialogs(dialogs) {}

    void init(const std::string& server, const PromotionAudience& audience); // asks for the banner
    bool initialised() const { return _isInitialised; }                      // the server has answered
    const InGameBannerModel& model() const { return _model; }
    const std::string& getBannerURL() const { return _model.imageURL; } // "" without a picture
    void gotoUrl();

    bool canShowPromo() const { return counter.canShowAtStart(_model.limits); } // when the game has started
    void incrementShoPromoCounter() { counter.countStart(); }
    void incrementDefeatCounter() { ++counter.counterRegEventShowPrefail; }
    void registerEvent(AdvertMoment moment); // shows the banner if it is time for it

    AdvertCounter counter{BANNER_LOG, "tqbanner", "show_promo_banner"};

private:
    void take(const HttpAnswer& answer);

    DialogManager& _dialogs;
    InGameBannerModel _model;
    bool _isInitialised = false;
    Alive _alive;
};
