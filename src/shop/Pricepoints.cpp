/*
 * Turns the payment info of the social network into price points grouped by country, and keeps
 * track of the country being shown. After a login the controller asks for the info once, and the
 * model parses the answer into a fresh copy that replaces the old one only if the whole was
 * readable. The controller then takes the predicted country as the current one and tells its
 * listeners. Switching countries and getting the current group both look up that country name in
 * the model.
 */
#include "shop/Pricepoints.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

// A coin that is nearly paid for is given. Without a rate nothing can be counted.
static int coinsFor(double amount, double coinPrice) {
    constexpr double NEARLY = 0.8, MOST = 1e9;
    // The upper bound keeps the result within an int. With a coin price of 0.5, an amount of 4.95
    // makes 9.9 coins and is rounded up to 10, while 4.75 makes 9.5 and gives 9.
    const double coins = coinPrice > 0 ? std::clamp(amount / coinPrice, 0.0, MOST) : 0;
    return static_cast<int>(coins - std::floor(coins) > NEARLY ? std::ceil(coins) : coins);
}

std::string PricepointVO::toString() const {
    return "country " + country + " payerAmount " + Json(payerAmount).dump() + " currency " + currency +
           " buingCoins " + std::to_string(buingCoins);
}

bool FBMobilePricepointModel::read(const Json& paymentInfo, double oneCoinPrice) {
    const JsonReader info(paymentInfo, "fbGetPaymentInfo");
    // Values that the answer lacks fall back to those of the last good reading, which is why the
    // new model is filled from the members of this one.
    FBMobilePricepointModel next{info.object("currency").text("user_currency", currencyType),
                                 info.object("currency").number("usd_exchange_inverse", USDExchangeInverse)};
    next.currencyOffset = info.object("currency").number("currency_offset", currencyOffset);
    next.USDExchange = info.object("currency").number("usd_exchange", USDExchange);
    auto& groups = next.pricepointVOCombinerVec;
    for (const JsonReader& record : info.object("payment_mobile_pricepoints").list("pricepoints")) {
        // The coin price is multiplied by the inverse rate before the amount is divided by it.
        // With a coin price of 0.02 and an inverse rate of 50, a coin costs 1 in the payer's
        // currency, so an amount of 30 gives 30 coins.
        const double amount = record.number("payer_amount");
        const PricepointVO point{record.text("country"),
                                 record.text("currency"),
                                 record.text("pricepoint_id"),
                                 amount,
                                 record.text("payout_base_amount", ""),
                                 coinsFor(amount, oneCoinPrice * next.USDExchangeInverse),
                                 next.USDExchangeInverse};
        // Groups stand in the order in which their countries first appear, and that order is also
        // the one nextCounty() walks through.
        auto group = std::ranges::find(groups, point.country, &PricepointVOCombiner::country);
        if (group == groups.end())
            group = groups.insert(group, {point.country});
        group->pricepointVOVec.push_back(point);
    }
    next.predictedMobileCountryName = info.text(
        "predicted_mobile_country", groups.empty() ? predictedMobileCountryName : groups[0].country);
    // Asked only after all fields have been read. On a problem the model stays as it was before
    // the call.
    if (!info.ok()) {
        Log::error(LOG, this, info.problem());
        return false;
    }
    Log::log(LOG, this, "parsePricePoints END", groups.size());
    *this = std::move(next);
    return true;
}

MobilePricepointController::MobilePricepointController(SystemManager& systemManager, double oneCoinPrice,
                                                       bool isSwitchedOn)
    : _systemManager(systemManager),
      _oneCoinPrice(oneCoinPrice) {
    if (!isSwitchedOn)
        return;
    _loginListener =
        systemManager.getController<PlayerController>()->on(PlayerController::AUTH_COMPLETE, [this] {
            // A login to another network leaves the listener in place, so a later login to "fb"
            // still loads the price points.
            if (AppConfig::socialNetwork() != "fb")
                return;
            loadUserPricepointData();
            _loginListener.stop();
        });
}

void MobilePricepointController::loadUserPricepointData() {
    _systemManager.getController<MobileController>()->mobile().social().fbGetPaymentInfo(
        _alive.guard([this](const Json& answer) { takePaymentInfo(answer); }));
}

void MobilePricepointController::takePaymentInfo(const Json& answer) {
    if (answer.contains("error"))
        return Log::error(FBMobilePricepointModel::LOG, this, "onGetPaymentInfo", answer["error"]);
    if (answer.is_null())
        return Log::warn(FBMobilePricepointModel::LOG, this, "parsePaymentData No price points data.");
    // The model outlives a single answer. If the very first reading fails, it exists but has no
    // groups, so callers must check for both cases.
    if (!_model)
        _model.emplace();
    if (!_model->read(answer, _oneCoinPrice))
        return;
    // Told before the country below is set, so listeners still find the earlier country here.
    if (answer.contains("currency"))
        dispatch(LOAD_USER_CURRENCY);
    _country = _model->predictedMobileCountryName;
    // The flag is only touched when there are groups, and the exchange lets the status change be
    // told the first time alone.
    if (!_model->pricepointVOCombinerVec.empty() && !std::exchange(_isAvailable, true))
        dispatch(CHANGE_PRICEPOINT_STATUS);
}

bool MobilePricepointController::isOffered() const {
    return _isAvailable && AppConfig::socialNetwork() == "fb";
}

void MobilePricepointController::nextCounty() {
    if (!_model || _model->pricepointVOCombinerVec.empty())
        return;
    const auto& groups = _model->pricepointVOCombinerVec;
    const PricepointVOCombiner* current = getCurrentPricepointVOCombiner();
    // After the last country comes the first, and an unknown country also leads to the first. The
    // last group must be caught beforehand, because current[1] reads the next element of the
    // vector.
    _country = (!current || current == &groups.back() ? groups.front() : current[1]).country;
    dispatch(CHANGE_COUNTRY);
}

// The pointer leads into the model's vector. A later successful read() replaces that vector, so
// don't keep the pointer across answers.
const PricepointVOCombiner* MobilePricepointController::getCurrentPricepointVOCombiner() const {
    if (!_model) {
        Log::warn(LOG, this,
                  "[MobilePricepointController] getCurrentPricepointVOCombiner :: "
                  "fbMobilePricepointModel is null");
        return nullptr;
    }
    const auto group =
        std::ranges::find(_model->pricepointVOCombinerVec, _country, &PricepointVOCombiner::country);
    return group == _model->pricepointVOCombinerVec.end() ? nullptr : &*group;
}

std::optional<PricepointVOCombiner>
MobilePricepointController::getTruncatedCurrentPricepointVOCombiner(int slots) const {
    constexpr int CHEAPEST = 2;
    const PricepointVOCombiner* current = getCurrentPricepointVOCombiner();
    if (!current) {
        Log::warn(LOG, this,
                  "[MobilePricepointController] getTruncatedCurrentPricepointVOCombiner :: "
                  "pricepointVOCombiner is null");
        return std::nullopt;
    }
    // A copy is cut, so the model keeps its full list.
    PricepointVOCombiner group = *current;
    auto& points = group.pricepointVOVec;
    // The first two points stay, and the remaining slots are filled from the end. With 7 points
    // and 4 slots, the points 0, 1, 5 and 6 are left. Fewer than two slots, or a list that already
    // fits, leave the group uncut.
    if (slots >= CHEAPEST && std::ssize(points) > slots)
        points.erase(points.begin() + CHEAPEST, points.end() - (slots - CHEAPEST));
    return group;
}
