/*
 * Decides when the player is sent to the game's page in the store. Wins are counted in the store's
 * settings, so they outlast a run, while _wasShown lives only in memory. The answers of the
 * phone's prompt are kept by two listeners, and showRatingDialog() weighs all of it.
 */
#include "services/RateService.h"

#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/net/URLUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

namespace {

constexpr const char *ACTIONS = "ratebox_actions_counter", *CAN_RATE = "ratebox_can_rate",
                     *DID_RATE = "ratebox_did_rate";

RatingPrompt& prompt() {
    return *Machine::current().phone.services.rating;
}

}

RateService::RateService(const MobileConfigVO& config)
    : _config(config),
      _settings(Machine::current().store.group("uinfo")),
      _ratedListener(prompt().on(RatingPrompt::RATED, [this] { _settings.set(DID_RATE, true); })),
      _neverListener(prompt().on(RatingPrompt::NEVER, [this] { _settings.set(CAN_RATE, false); })) {}

bool RateService::isInitialized() const {
    return prompt().supported();
}

bool RateService::isCanRate() const {
    // A missing value differs from false, so a player who has not answered yet may be asked.
    return _settings.get(CAN_RATE) != false;
}

bool RateService::isDidRate() const {
    return _settings.get(DID_RATE) == true;
}

int RateService::getActionCounter() const {
    return ObjectUtil::toInteger(_settings.get(ACTIONS));
}

void RateService::incrementActionCounter() {
    // Widened before adding, so that the largest int doesn't overflow.
    _settings.set(ACTIONS, int64_t{getActionCounter()} + 1);
}

void RateService::resetActionCounter() {
    _settings.set(ACTIONS, 0);
}

void RateService::resetRateBoxConditions() {
    _wasShown = false;
    prompt().resetConditions();
    prompt().countLaunch();
}

void RateService::showRatingDialog(int conditionValue) {
    const bool mayAsk =
        isInitialized() && isCanRate() && !isDidRate() && !prompt().ratedThisVersion() && !_wasShown;
    // Both limits are inclusive: where 5 wins are required, 4 are too few and the fifth is enough.
    if (!mayAsk || !InternetChecker::isInternetAvailable() ||
        getActionCounter() < _config.rateboxActionsCountRequired ||
        conditionValue < _config.rateboxConditionValueRequired)
        return;
    const std::string id = URLUtil::getParameter(URLConfig::androidAppInStoreURL(), "id");
    if (id.empty())
        return; // there is no page to show
    Machine::current().phone.openAddress("market://details?id=" + encodeUrl(id));
    // Noted only once the page was opened, so a call turned away above costs neither the counter
    // nor the chance. After this the player is left alone until resetRateBoxConditions(), and must
    // collect wins anew.
    _wasShown = true;
    resetActionCounter();
}
