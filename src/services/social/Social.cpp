/*
 * Runs requests and postings on the player's current network and keeps callers from waiting for an
 * answer that won't come. `call` numbers each one, keeps its callback in `_calls` and hands the
 * service a guarded callback for the answer. Either that answer or `stopWaiting`, whichever is
 * first, takes the call out of the map, and `ended` then tells the events and frees the dialogs.
 * Purchases go to the billing service and the last group of methods to the page, both without
 * touching `_calls`.
 */
#include "services/social/Social.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "platform/machine/Machine.h"
#include "services/BillingService.h"

#include <nlohmann/json.hpp>

Social::Social(SystemManager& systemManager, SocialManager& socialManager, BillingService& billing)
    : _systemManager(systemManager),
      _socialManager(socialManager),
      _billing(billing),
      _internetListener(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE,
                                                     [this] {
                                                         // The event comes with a change in either direction,
                                                         // but only the loss of the connection ends the
                                                         // calls.
                                                         if (!InternetChecker::isInternetAvailable())
                                                             stopWaiting();
                                                     })),
      _networkListener(socialManager.on(SocialManager::INITIALIZED, [this] { stopWaiting(); })) {}

std::string Social::fbGetTokenForBusiness() const {
    return ObjectUtil::text(_socialManager.me(), "token_for_business");
}

bool Social::isApiInProcess() const {
    Log::info(LOG, this, "(isApiInProcess) calls under way:", _calls.size());
    return !_calls.empty();
}

void Social::stopWaiting() {
    // The map is emptied before anyone is told, so a call that a callback starts lands in the new
    // map and isn't ended by this loop. Three calls under way get three callbacks, but
    // REQUEST_ERROR is told once for all of them.
    const auto calls = std::exchange(_calls, {});
    if (calls.empty())
        return;
    const Json answer = {{"error", "no_answer"}};
    ended(answer);
    for (const auto& [call, done] : calls)
        done(answer);
}

void Social::call(const std::function<void(SocialService&, Done)>& ask, Done done) {
    // The number only goes up, so a late answer can't be taken for that of a newer call.
    const int number = ++_lastCall;
    _calls[number] = done;
    if (DialogManager* dialogs = _systemManager.dialogManager())
        _dialogsHold = dialogs->holdBack("social network");
    dispatch(REQUEST_BEGIN);

    Done answered = _alive.guard([this, number, done = std::move(done)](const Json& answer) {
        // `erase` tells the two cases apart: 1 while the call still waits, 0 when `stopWaiting`
        // has answered it already. In the second case only an answer with "sent" gets through,
        // without any event, so that the caller learns what went out after all.
        if (_calls.erase(number) > 0)
            ended(answer);
        else if (!answer.contains("sent"))
            return; // its caller has heard of the failure
        done(answer);
    });
    // Both errors take the way of a real answer, so REQUEST_BEGIN is followed by REQUEST_ERROR and
    // then the callback, all before `call` returns.
    if (_socialManager.isNoSocialNetwork())
        answered({{"error", "no_network"}});
    else if (_socialManager.isSocOffline())
        answered({{"error", "no_internet"}});
    else
        ask(*_socialManager.service(), std::move(answered));
}

void Social::ended(const Json& answer) {
    // The hold stays as long as another call is under way. It goes before the event is told, so
    // that a listener finds the dialogs free.
    if (_calls.empty())
        _dialogsHold.reset();
    if (answer.contains("error"))
        dispatch(REQUEST_ERROR, ObjectUtil::text(answer, "error"));
    else
        dispatch(REQUEST_DONE);
}

void Social::friendsRequest(const SocialService::IDs& recipients, const std::string& message, Done done) {
    // Capturing by reference works because `call` runs this function before it returns and doesn't
    // keep it.
    call(
        [&](SocialService& network, Done answered) {
            // `sendMessage` reads the first recipient without a test, so an empty list has to end
            // here.
            if (recipients.empty())
                return answered({{"error", "no_recipients"}});
            network.friendsRequest(recipients, message, std::move(answered));
        },
        std::move(done));
}

void Social::post(const Posting& posting, Done done) {
    call([&](SocialService& network, Done answered) { network.post(posting, std::move(answered)); },
         [recipient = posting.recipient, done = std::move(done)](Json result) {
             // For the recipient "42", {"response": "7"} becomes {"response": "7", "sent":
             // ["42"]}. This happens after `call` has looked at the answer, so a "sent" added here
             // doesn't bring a late answer through.
             if (!recipient.empty() && !result.contains("error"))
                 result["sent"] = Json::array({recipient});
             done(result);
         });
}

void Social::showOrderBox(const std::string& item, const std::string& placeName, Done done) {
    auto fail = [done](const char* code) { done({{"error", code}, {"isTimeOut", false}}); };
    Log::log(LOG, this, "showOrderBox", item, "in", placeName);
    // Both refusals call back before this returns, and the store isn't asked. A purchase is no
    // request in the sense of `isApiInProcess`: it holds back no dialogs and tells no events.
    if (_billing.isBusy())
        return fail("error_isbusy");
    if (!InternetChecker::isInternetAvailable())
        return fail("error_no_network");
    _billing.buy(item, [done, fail](StoreOutcome outcome, const StorePurchase& purchase) {
        if (outcome == StoreOutcome::BOUGHT)
            done({{"orderID", BillingService::keyOf(purchase)}});
        else
            fail(outcome == StoreOutcome::CANCELLED ? "error_canceled" : "error_failed");
    });
}

// ---- What a phone lacks

static void askNetworksPage(const char* method, const Json& parameters, const Social::Done& done) {
    // The page answers at once, so `done` runs before this returns. An object or an array counts
    // as an answer; nothing, a text or a number becomes {"error": "unknown method friendsInvite"},
    // with the name that was asked for.
    Json answer = Machine::current().page.call(method, Json::array({parameters})).value_or(Json());
    if (!answer.is_structured()) {
        Log::warn(Social::LOG, TypeKey::of<Social>(), "Unknown Mobile api doNitiveMethod.", method);
        answer = {{"error", std::string("unknown method ") + method}};
    }
    if (done)
        done(answer);
}

void Social::friendsInvite(const Json& parameters, const Done& done) {
    askNetworksPage("friendsInvite", parameters, done);
}

void Social::showPayPromotionBox(const std::string& item, const std::string& placeName, const Done& done) {
    askNetworksPage("showOrderEligiblePromo", {{"item", item}, {"place_name", placeName}}, done);
}

void Social::fbOrderBoxSMS(double payerAmount, double usdExchangeInverse, const std::string& pricepointID,
                           const std::string& placeName, const Done& done) {
    askNetworksPage("fbOrederBoxSMS",
                    {{"pricepoint_id", pricepointID},
                     {"place_name", placeName},
                     {"payer_amount", payerAmount},
                     {"usd_exchange_inverse", usdExchangeInverse}},
                    done);
}

void Social::fbGetPaymentInfo(const Done& done) {
    askNetworksPage("fbGetPaymentInfo", Json::object(), done);
}

void Social::fbCheckPermission(const std::string& permission, const Done& done) {
    askNetworksPage("fbCheckPermission", {{"permission", permission}}, done);
}

void Social::fbAskForPermission(const std::string& scope, const Done& done) {
    askNetworksPage("fbAskForPermission", {{"scope", scope}}, done);
}
