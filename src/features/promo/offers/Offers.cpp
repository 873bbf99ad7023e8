/*
 * Keeps the offers of the current player and decides when to show them. init() asks the service,
 * take() fills the model from the answer and dispatches ANSWERED, and forget() clears it when
 * somebody else plays. Showing, counting and opening the page depend on the current offer, the
 * first with an open step, while checkDoneOffer() works on the accepted ones.
 */
#include "features/promo/offers/Offers.h"

#include "core/Secrets.h"
#include "features/promo/Promotion.h"
#include "framework/dialogs/DialogManager.h"
#include "player/DialogRequests.h"

#include <nlohmann/json.hpp>

void Offers::init(const OffersServiceVO& player) {
    if (player.server.empty())
        return OFFERS_LOG.warn("(OffersServiceVO path to server is NULL);");
    OFFERS_LOG.info("(create OffersService) vo:", player.data());
    _service.load(player, [this](std::optional<OffersModel> answer) { take(std::move(answer)); });
}

void Offers::forget() {
    _service.stop();
    // take() keeps a list that is already there, so without this the next player would go on with
    // the offers of the last one.
    _model = {};
}

// What is known stays for as long as this player plays: they may be in the middle of it.
void Offers::take(std::optional<OffersModel> answer) {
    if (!answer)
        return OFFERS_LOG.error("(OffersService IO_ERROR or SECURITY_ERROR or return config is NULL);");
    OFFERS_LOG.info("(_urlLoader Event.COMPLETE) data:" + answer->text + ";");
    if (!_model.offers)
        _model.offers = std::move(answer->offers);
    if (!_model.accepted)
        _model.accepted = std::move(answer->accepted);
    // Comes after both lists are in place, because OffersHelper looks through them for done steps
    // as soon as it hears this.
    dispatch(ANSWERED);
}

const OfferVO* Offers::offerFor(const std::string& operation) const {
    if (!_model.offerVO())
        OFFERS_LOG.warn("( " + operation + " ) OfferVO: null ;");
    return _model.offerVO();
}

std::vector<StepsVO> Offers::getOfferSteps() const {
    return _model.offerVO() ? _model.offerVO()->openSteps() : std::vector<StepsVO>();
}

void Offers::gotoUrl() {
    if (!initialised())
        return;
    const OfferVO* offer = _model.offerVO();
    // initialised() is also true with an accepted list alone, so there may be no current offer
    // here.
    if (!offer || offer->url.empty())
        return OFFERS_LOG.error("(redirect player) initialised:true; url: null");
    const std::string page = Promotion::inStore(offer->url), logged = secrets::maskedUrl(offer->url);
    OFFERS_LOG.info("(redirect player) initialised:true; url:" + logged + ";");
    _service.doAcceptRequest(*offer);
    OFFERS_LOG.info("(redirect player) '" + logged + "' -> '" + secrets::maskedUrl(page) + "'");
    Promotion::open(page);
}

bool Offers::canShowPromo() const {
    const OfferVO* offer = offerFor("canShowPromo");
    return offer && counter.canShowAtStart(offer->limits);
}

void Offers::incrementShoPromoCounter() {
    if (_model.offerVO())
        counter.countStart();
}

void Offers::incrementDefeatCounter() {
    if (_model.offerVO())
        ++counter.counterRegEventShowPrefail;
}

void Offers::registerEvent(AdvertMoment moment) {
    if (!initialised())
        return OFFERS_LOG.info("(registerEvent) initialised: false ;");
    OFFERS_LOG.info(std::string("(registerEvent) initialised: true; event: ") + eventName(moment) + ";");
    const OfferVO* offer = offerFor("registerEvent");
    // The moment must be due under the offer's own limits, and a dialog that is already showing
    // isn't opened a second time.
    if (offer && counter.isDue(moment, offer->limits) && !_dialogs.checkShowing<OffersPromo>())
        _dialogs.show(OffersPromo{});
}

// getSteps() takes the due steps out of the offer, so a later call doesn't report them again. At
// level 12 an offer with steps for levels 5 and 10 sends two requests, but only the step for 10
// goes into the result.
std::vector<StepsVO> Offers::checkDoneOffer(int level) {
    std::vector<StepsVO> done;
    if (!_model.accepted)
        return done;
    for (AcceptedVO& offer : *_model.accepted) {
        const std::vector<StepsVO> steps = offer.getSteps(level);
        for (const StepsVO& step : steps)
            _service.doneOfferRequest(level, offer, step);
        if (!steps.empty())
            done.push_back(steps.back());
    }
    return done;
}
