/*
 * Talks to the offers server over HTTP for one player. A load asks under the player's id and,
 * where the phone has another one, asks again under that, then hands a single result to the
 * caller. Accepted offers are told at once, while completed steps wait in a queue whose front
 * stays there until its answer has come. The requests take the server, the app and the ids from
 * the player given to load(), so that call has to come first.
 */
#include "features/promo/offers/OffersService.h"

#include "core/Secrets.h"
#include "core/utils/ObjectUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

namespace {

void logRequest(const std::string& title, const std::string& url, const std::string& values) {
    OFFERS_LOG.info(" ~~~~~ " + title + ": \n  " + url + "\n  " + values);
}

void logFailure(const std::string& loader, const HttpAnswer& answer) {
    const char* handler =
        answer.failure == HttpFailure::SECURITY ? "_securityErrorHandler" : "_ioErrorHandler";
    OFFERS_LOG.error(" " + loader + handler + " event:", answer.problem);
}

std::optional<OffersModel> readOffers(const std::string& loader, const HttpAnswer& answer) {
    // A body that cannot be parsed becomes a null Json and so ends like a body that says null:
    // there are no offers.
    const Json json = parseJson(answer.body, "the offers").value_or(Json());
    const std::string handler = loader + "_completeHandler";
    OFFERS_LOG.info(" " + handler + " obj:", json);
    if (json.is_null())
        return std::nullopt;
    OFFERS_LOG.info(" ~~~~~ " + handler + " OFFERS:", ObjectUtil::valueOf(json, "offers"));
    OFFERS_LOG.info(" ~~~~~ " + handler + " ACCEPTED:", ObjectUtil::valueOf(json, "accepted"));
    return OffersModel::read(json);
}

}

Json OffersServiceVO::data() const {
    Json values = audience.data();
    // update() overwrites equal keys, so these two win over whatever the audience brings under the
    // same names.
    values.update({{"user_id", userId}, {"app_id", appID}});
    return values;
}

void OffersService::load(OffersServiceVO player, Answered answered) {
    _player = std::move(player);
    ask("GET", _player.userId, [this, answered = std::move(answered)](const HttpAnswer& answer) {
        if (!answer.ok()) {
            logFailure("urlLoader", answer);
            return answered(std::nullopt);
        }
        // From here on a missing result is not yet the end: with two ids the second question is
        // still asked, and its callback is the one that answers the caller.
        std::optional<OffersModel> first = readOffers("urlLoader", answer);
        if (_player.hasTwoIds())
            return askAsPhone(std::move(first), answered);
        answered(std::move(first));
    });
}

// What was done before the player logged in is known under the phone's id. It only adds to the first answer.
void OffersService::askAsPhone(std::optional<OffersModel> first, Answered answered) {
    OFFERS_LOG.info(" loadMobileOffersAsGuest...");
    // Each way through this callback ends in answered(), so a failed or unreadable second answer
    // leaves the first result as it was.
    ask("GET (MOB as GUEST)", _player.mobileUserId, [first, answered](const HttpAnswer& answer) mutable {
        if (!answer.ok())
            OFFERS_LOG.error(" _urlLoaderOfferMobGuest event:", answer.problem);
        else if (const auto second = readOffers("_urlLoaderOfferMobGuest", answer); !second)
            OFFERS_LOG.error(" _completeHandler error:", "the answer holds no offers");
        else if (first)
            first->merge(*second);
        answered(std::move(first));
    });
}

void OffersService::ask(const char* title, const std::string& userId,
                        std::function<void(const HttpAnswer&)> ended) {
    const std::string url = _player.server + "get/" + _player.appID;
    Json values = _player.data();
    // data() has filled in the player's own id. It is replaced here because the second question
    // goes out under the phone's id with all other values unchanged.
    values["user_id"] = userId;
    logRequest(title, url, toText(secrets::masked(values)));
    // The transfer is kept in the member so that stop() can drop it. There is room for one
    // question, and a new one takes the place of the last.
    _question = Machine::current().http.send(promotionRequest(url, values), std::move(ended));
}

void OffersService::doAcceptRequest(const OfferVO& offer) {
    // Nobody waits for this answer, hence the empty callback. Only an offer for MOB is also told
    // under the phone's id.
    tell({_player, "ACCEPT", "accept/", {{"offer_id", offer.id}}, offer.platformTo == OfferType::MOB}, [] {});
}

void OffersService::doneOfferRequest(int level, const AcceptedVO& offer, const StepsVO& step) {
    _completions.push_back({.player = _player,
                            .title = "COMPLETE",
                            .path = "mob/complete/",
                            .values = {{"offer_id", offer.id}, {"level", level}, {"step_id", step.step_id}},
                            .isCopied = true});
    // A size of one means that nothing was on its way before this step, so it has to be sent from
    // here. With a second step the size is two, and the callback of the first will send it.
    if (_completions.size() == 1)
        sendNextCompletion();
}

void OffersService::sendNextCompletion() {
    // The front is removed only when its answer is there, since its presence is what keeps
    // doneOfferRequest() from sending early. A failed answer removes it too, so one failure does
    // not hold up the steps behind it, and the failed step is not sent again.
    tell(_completions.front(), [this] {
        _completions.pop_front();
        if (!_completions.empty())
            sendNextCompletion();
    });
}

void OffersService::tell(const Message& message, std::function<void()> ended) {
    const OffersServiceVO& player = message.player;
    const std::string url = player.server + message.path + player.appID;
    const auto send = [&](const std::string& title, const std::string& userId, auto answered) {
        Json values = {{"user_id", userId}};
        // The line for the log is built apart from the values that are sent and has stars in place
        // of the id, as in "user_id = ***, offer_id = 7".
        std::string line = "user_id = ***";
        for (const auto& [key, value] : message.values) {
            values[key] = value;
            line += std::string(", ") + key + " = " + std::to_string(value);
        }
        logRequest(title, url, line);
        // These transfers are not held in _question, so stop() does not touch them and several can
        // be under way together.
        Machine::current().http.send(promotionRequest(url, values), std::move(answered)).release();
    };
    // ended() runs after success and failure alike, because the queue of completions moves on only
    // through it. The callback is guarded by _alive, as ended may use this service.
    send(message.title, player.userId, _alive.guard([ended = std::move(ended)](const HttpAnswer& answer) {
        if (answer.ok())
            OFFERS_LOG.info(" urlLoaderAccept_completeHandler event:", answer.status);
        else
            logFailure("urlLoaderAccept", answer);
        ended();
    }));
    // The copy leaves without waiting for the first answer. Its own callback is empty, so it
    // cannot move the queue on a second time.
    if (message.isCopied && player.hasTwoIds())
        send(message.title + std::string("(2)"), player.mobileUserId, [](const HttpAnswer&) {});
}
