/*
 * Runs the offers for trying other games, on both sides. When Promotion knows the audience, load
 * asks the server, take keeps the answer, and giveRewards hands out presents for steps done in the
 * other game. The first offer with an open step is the one advertised, and without one the advert
 * methods do nothing. checkDoneOffer serves the opposite direction: it reports steps reached in
 * this game for offers accepted elsewhere.
 */
#include "features/promo/Offers.h"

#include "core/AppConfig.h"
#include "core/Log.h"
#include "core/SystemManager.h"
#include "features/promo/OffersReward.h"
#include "framework/dialogs/DialogManager.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

static constexpr const char *STORE = "tqoffer", *REWARDED = "rewarded";

Offers::Offers(SystemManager& systemManager)
    : _systemManager(systemManager),
      _counter(STORE, "show_promo_offer"),
      _audienceListener(systemManager.getController<Promotion>()->on(
          Promotion::AUDIENCE_KNOWN, [this](const PromotionAudience& audience) { load(audience); })) {}

// An iPhone tells its games no id of its own; there the phone's network of players has one.
std::string Offers::mobileUserId() const {
    const PhoneFacts& phone = Machine::current().phone.facts;
    if (phone.system != "iOS")
        return phone.deviceId;
    const GameService& games = _systemManager.getController<MobileController>()->mobile().gameService();
    // Without a login the id is empty, and where userId depends on it, load then sends nothing.
    return games.authenticated() ? games.uid() : "";
}

std::string Offers::userId() const {
    const SocialManager& social = _systemManager.getController<MobileController>()->mobile().socialManager();
    const bool isKnownByPhone = social.isNoSocialNetwork() || social.socialNetwork() == "vk";
    return isKnownByPhone
               ? mobileUserId()
               : _systemManager.getController<MobileController>()->mobile().social().fbGetTokenForBusiness();
}

void Offers::load(const PromotionAudience& audience) {
    const OffersServiceVO player{AppConfig::offerURL(), AppConfig::offerAppID(), userId(), mobileUserId(),
                                 audience};
    // Nothing is asked for a player without an id. The lists stay unset, so no advert comes up and
    // no reward is given.
    if (player.server.empty() || player.userId.empty())
        return;
    _service.load(player, [this](std::optional<OffersAnswer> answer) {
        if (answer)
            take(std::move(*answer));
    });
}

// What is known stays for the whole run: the player may be in the middle of it.
void Offers::take(OffersAnswer answer) {
    // The two lists are judged apart: if the first answer had only offers, a later one can still
    // bring the accepted list.
    if (!_answer.offers)
        _answer.offers = std::move(answer.offers);
    if (!_answer.accepted)
        _answer.accepted = std::move(answer.accepted);
    giveRewards();
}

// The server doesn't hear that a present was given, and may tell of the step again at the next start.
void Offers::giveRewards() {
    ValueGroup& store = Machine::current().store.group(STORE);
    // Anything but an object, as on the first start, is replaced by an empty one.
    Json rewarded = store.get(REWARDED).is_object() ? store.get(REWARDED) : Json::object();
    std::vector<StepsVO> steps;
    if (!_answer.offers)
        return;
    for (OfferVO& offer : *_answer.offers)
        for (StepsVO& step : offer.steps) {
            if (step.status != StepsVO::DONE)
                continue;
            // Marked in memory even if the store already knows the step, so a later pass in this
            // run skips it.
            step.status = StepsVO::REWARDED;
            // Step ids are joined with the offer's, as in "12:3", so equal step ids in two offers
            // don't get mixed up.
            const std::string name = std::to_string(offer.id) + ":" + std::to_string(step.id);
            if (!rewarded.contains(name))
                steps.push_back(step);
            rewarded[name] = true;
        }
    // Nothing new was found, so the stored record already has each done step and needs no writing.
    if (steps.empty())
        return;
    OffersReward::give(_systemManager, steps);
    store.set(REWARDED, std::move(rewarded));
    store.flush();
}

const OfferVO* Offers::offer() const {
    if (_answer.offers)
        for (const OfferVO& offer : *_answer.offers)
            if (!offer.openSteps().empty())
                return &offer;
    return nullptr;
}

void Offers::gotoUrl() {
    const OfferVO* accepted = offer();
    if (!accepted || accepted->url.empty())
        return Log::error(LOG, "the offer leads nowhere");
    _service.accept(*accepted);
    Promotion::open(Promotion::inStore(accepted->url));
}

bool Offers::canShowPromo() const {
    return offer() && _counter.canShowAtStart(offer()->limits);
}

void Offers::incrementShoPromoCounter() {
    // A start without an offer doesn't use up the day's limit.
    if (offer())
        _counter.countStart();
}

void Offers::incrementDefeatCounter() {
    if (offer())
        _counter.countDefeat();
}

void Offers::registerEvent(AdvertMoment moment) {
    // Without an offer isDue isn't called, so the moment isn't counted either.
    if (offer() && _counter.isDue(moment, offer()->limits))
        _systemManager.dialogManager()->show(OffersPromo{});
}

// Reports each due step to the server but returns just the last one of each offer. If steps for
// levels 5 and 10 are due at level 12, both are reported and the one for 10 is returned.
// takeDueSteps removes them, so the next call doesn't report them again.
std::vector<StepsVO> Offers::checkDoneOffer(int level) {
    std::vector<StepsVO> done;
    if (!_answer.accepted)
        return done;
    for (AcceptedVO& offer : *_answer.accepted) {
        const std::vector<StepsVO> steps = offer.takeDueSteps(level);
        for (const StepsVO& step : steps)
            _service.complete(offer, step, level);
        if (!steps.empty())
            done.push_back(steps.back());
    }
    return done;
}
