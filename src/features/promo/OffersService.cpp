/*
 * Talks to the offers server over HTTP: it fetches a player's offers and reports what was accepted
 * or completed. load() keeps the player, whose ids and server address the later reports use, so it
 * has to come before them. Where the phone knows the player by another id, a second question
 * follows under that id and both answers are merged into one. Reports of completed steps wait in a
 * queue, and the answer to one, good or bad, lets the next go out.
 */
#include "features/promo/OffersService.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "core/utils/ObjectUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

namespace {

void logRequest(const std::string& title, const std::string& url, const Json& values) {
    Log::info(OffersService::LOG, TypeKey::of<OffersService>(),
              " ~~~~~ " + title + ": \n  " + url + "\n  " + toText(secrets::masked(values)));
}

std::optional<OffersModel> readOffers(const std::string& loader, const HttpAnswer& answer) {
    const Json json = parseJson(answer.body, "the offers").value_or(Json());
    const std::string handler = loader + "_completeHandler";
    Log::info(OffersService::LOG, TypeKey::of<OffersService>(), " " + handler + " obj:", json);
    // An unreadable body ends up as null here, and so counts as no answer, just like a failed
    // request.
    if (json.is_null())
        return std::nullopt;
    Log::info(OffersService::LOG, TypeKey::of<OffersService>(),
              " ~~~~~ " + handler + " OFFERS:", ObjectUtil::valueOf(json, "offers"));
    Log::info(OffersService::LOG, TypeKey::of<OffersService>(),
              " ~~~~~ " + handler + " ACCEPTED:", ObjectUtil::valueOf(json, "accepted"));
    return OffersModel::read(json);
}

}

Json OffersServiceVO::data() const {
    Json values = audience.data();
    values.update({{"user_id", userId}, {"app_id", appId}});
    return values;
}

void OffersService::load(OffersServiceVO player, Answered answered) {
    _player = std::move(player);
    // The second question waits for the first. If the first fails there is no second; if only the
    // second fails, the offers of the first are still handed over.
    ask(false, [this, answered = std::move(answered)](std::optional<OffersModel> first) {
        if (!first || !hasTwoIds())
            return answered(std::move(first));
        Log::info(LOG, this, " loadMobileOffersAsGuest...");
        ask(true, [first, answered](const std::optional<OffersModel>& second) mutable {
            if (second)
                first->merge(*second);
            answered(std::move(first));
        });
    });
}

void OffersService::ask(bool isForPhone, Answered answered) {
    const std::string url = _player.server + "get/" + _player.appId;
    // data() puts in the player's own id, which the question for the phone then overwrites.
    Json values = _player.data();
    if (isForPhone)
        values["user_id"] = _player.mobileUserId;
    logRequest(isForPhone ? "GET (MOB as GUEST)" : "GET", url, values);
    _question = Machine::current().http.send(
        promotionRequest(url, values),
        [isForPhone, answered = std::move(answered)](const HttpAnswer& answer) {
            if (answer.ok())
                return answered(readOffers(isForPhone ? "_urlLoaderOfferMobGuest" : "urlLoader", answer));
            Log::error(LOG, TypeKey::of<OffersService>(),
                       isForPhone ? " _urlLoaderOfferMobGuest event:" : " urlLoader_ioErrorHandler event:",
                       answer.problem);
            answered(std::nullopt);
        });
}

void OffersService::doAcceptRequest(const OfferVO& offer) {
    // Only an offer with platformTo MOB is also reported under the phone's id.
    tell("ACCEPT", "accept/", {{"offer_id", offer.id}}, offer.platformTo == OfferType::MOB, [] {});
}

void OffersService::doneOfferRequest(int level, const AcceptedVO& offer, const StepsVO& step) {
    _completions.push_back({offer.id, level, step.id});
    // A size of 1 means that nothing was on its way. If two more steps are pushed meanwhile the
    // queue holds 3, and each of those goes out from the callback of the one before.
    if (_completions.size() == 1)
        sendNextCompletion();
}

void OffersService::sendNextCompletion() {
    const Completion next = _completions.front();
    tell("COMPLETE", "mob/complete/",
         {{"offer_id", next.offerId}, {"level", next.level}, {"step_id", next.stepId}}, true, [this] {
             // The entry stays in front until its answer comes, which is how doneOfferRequest()
             // sees that a request is running. It is removed after a failure too: that step is not
             // sent again, and the queue moves on.
             _completions.pop_front();
             if (!_completions.empty())
                 sendNextCompletion();
         });
}

void OffersService::tell(const std::string& title, const char* path, Json values, bool isCopied,
                         std::function<void()> ended) {
    const std::string url = _player.server + path + _player.appId;
    // Both sends share `values`, so each sets user_id anew before its request is built.
    const auto send = [&](const std::string& line, const std::string& userId, auto answered) {
        values["user_id"] = userId;
        logRequest(line, url, values);
        Machine::current().http.send(promotionRequest(url, values), std::move(answered)).release();
    };
    // This callback reaches back into the object, hence the guard; that of the copy touches
    // nothing and needs none.
    send(title, _player.userId, _alive.guard([ended = std::move(ended)](const HttpAnswer& answer) {
        if (answer.ok())
            Log::info(LOG, TypeKey::of<OffersService>(),
                      " urlLoaderAccept_completeHandler event:", answer.status);
        else
            Log::error(LOG, TypeKey::of<OffersService>(),
                       " urlLoaderAccept_ioErrorHandler event:", answer.problem);
        ended();
    }));
    if (isCopied && hasTwoIds())
        send(title + "(2)", _player.mobileUserId, [](const HttpAnswer&) {});
}
