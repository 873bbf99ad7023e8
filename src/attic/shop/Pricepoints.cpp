/*
 * Asks Facebook for the player's currency and phone bill prices and offers them country by
 * country. The controller creates its model at the first request. The model parses the answer,
 * groups the price points by country and sends events, which the controller turns into its own.
 * The controller keeps the chosen country by name and looks up its group in the model whenever it
 * is needed.
 */
#include "attic/shop/Pricepoints.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

// A coin that is nearly paid for is given. Without a rate nothing can be counted.
static int coinsFor(double amount, double coinPrice) {
    // At 0.5 a coin, 1.95 is 3.9 coins and gives 4, while 1.85 is 3.7 and gives 3. The upper limit
    // keeps the cast within the range of int, and a negative amount gives 0.
    constexpr double NEARLY = 0.8, MOST = 1e9;
    const double coins = coinPrice > 0 ? std::clamp(amount / coinPrice, 0.0, MOST) : 0;
    return static_cast<int>(coins - std::floor(coins) > NEARLY ? std::ceil(coins) : coins);
}

std::string PricepointVO::toString() const {
    return "country " + country + " payerAmount " + Json(payerAmount).dump() + " currency " + currency +
           " buingCoins " + std::to_string(buingCoins);
}

void FBMobilePricepointModel::loadUserPricepointData(Social& social) {
    if (!Machine::current().page.isAvailable())
        return Log::error(
            LOG, this,
            "update public/js/api/social/fb.js ! you need call in js registerNativeMethod(fbGetPaymentInfo)");
    social.fbGetPaymentInfo(_alive.guard([this](const Json& answer) { parsePaymentData(answer); }));
}

void FBMobilePricepointModel::parsePaymentData(const Json& answer) {
    if (answer.contains("error"))
        return Log::error(LOG, this, "onGetPaymentInfo", answer["error"]);
    if (answer.is_null())
        return Log::warn(LOG, this, "parsePaymentData No price points data.");
    const JsonReader reader(answer, "fbGetPaymentInfo");
    PaymentInfo info = read(reader);
    if (!reader.ok())
        return Log::error(LOG, this, reader.problem());
    // The answer was read into a separate object, so a faulty one has left the old data whole.
    // Both events come after this line, so their listeners see the new currency and price points
    // together.
    _info = std::move(info);
    if (reader.has("currency"))
        dispatch(LOAD_USER_CURRENCY);
    // An answer may bring the currency alone, and then the listeners for price points aren't
    // called.
    if (!reader.object("payment_mobile_pricepoints").has("pricepoints"))
        return;
    Log::log(LOG, this, "parsePricePoints END", _info.pricepointVOCombinerVec.size());
    dispatch(CHANGE_PRICEPOINT);
}

// The price points are all new. Of the rest, what the answer leaves out stays as it was.
FBMobilePricepointModel::PaymentInfo FBMobilePricepointModel::read(const JsonReader& answer) const {
    const JsonReader currency = answer.object("currency");
    PaymentInfo next{.currencyType = currency.text("user_currency", _info.currencyType),
                     .USDExchangeInverse = currency.number("usd_exchange_inverse", _info.USDExchangeInverse),
                     .currencyOffset = currency.number("currency_offset", _info.currencyOffset),
                     .USDExchange = currency.number("usd_exchange", _info.USDExchange)};
    auto& groups = next.pricepointVOCombinerVec;
    for (const JsonReader& record : answer.object("payment_mobile_pricepoints").list("pricepoints")) {
        const double amount = record.number("payer_amount");
        // The coin's price is in dollars and is first turned into the player's currency. At 0.05
        // dollars and 20 units to the dollar a coin costs 1 unit, so 30 units buy 30 coins. While
        // the rate still has its starting value of -1 the price is negative and the coins are 0.
        const PricepointVO point{record.text("country"),
                                 record.text("currency"),
                                 record.text("pricepoint_id"),
                                 amount,
                                 record.text("payout_base_amount", ""),
                                 coinsFor(amount, _oneCoinPrice * next.USDExchangeInverse),
                                 next.USDExchangeInverse};
        // The records of one country needn't stand together. Each joins its country's group, and
        // the groups keep the order in which their countries first appear.
        auto group = std::ranges::find(groups, point.country, &PricepointVOCombiner::country);
        if (group == groups.end())
            group = groups.insert(group, {point.country});
        group->pricepointVOVec.push_back(point);
    }
    // Without a prediction the first country of the new list is taken, and with an empty list the
    // former prediction stays.
    next.predictedMobileCountryName = answer.text(
        "predicted_mobile_country", groups.empty() ? _info.predictedMobileCountryName : groups[0].country);
    return next;
}

MobilePricepointController::MobilePricepointController(SystemManager& systemManager, double oneCoinPrice,
                                                       bool isSwitchedOn)
    : _systemManager(systemManager),
      _oneCoinPrice(oneCoinPrice) {
    if (!isSwitchedOn)
        return;
    // A login to another network leaves this listener in place. The first one to Facebook asks for
    // the prices and ends it.
    _loginListener =
        systemManager.getController<PlayerController>()->on(PlayerController::AUTH_COMPLETE, [this] {
            if (AppConfig::socialNetwork() != "fb")
                return;
            loadUserPricepointData();
            _loginListener.stop();
        });
}

void MobilePricepointController::loadUserPricepointData() {
    // The model is made once and kept, so a repeated request adds no second pair of listeners and
    // can fall back on values from the earlier answer.
    if (!_model) {
        _model.emplace(_oneCoinPrice);
        _currencyListener =
            _model->on(FBMobilePricepointModel::LOAD_USER_CURRENCY, [this] { dispatch(LOAD_USER_CURRENCY); });
        _pricepointsListener =
            _model->on(FBMobilePricepointModel::CHANGE_PRICEPOINT, [this] { pricepointsChanged(); });
    }
    _model->loadUserPricepointData(_systemManager.getController<MobileController>()->mobile().social());
}

void MobilePricepointController::pricepointsChanged() {
    // A new list goes back to the predicted country, whatever nextCounty() had chosen.
    _country = _model->info().predictedMobileCountryName;
    // The flag is set only by a list that isn't empty, so the status is announced once, and an
    // empty list later doesn't withdraw it.
    if (!_model->info().pricepointVOCombinerVec.empty() && !std::exchange(_isAvailable, true))
        dispatch(CHANGE_PRICEPOINT_STATUS);
}

bool MobilePricepointController::isOffered() const {
    return _isAvailable && AppConfig::socialNetwork() == "fb";
}

void MobilePricepointController::nextCounty() {
    if (!_model || _model->info().pricepointVOCombinerVec.empty())
        return;
    const auto& groups = _model->info().pricepointVOCombinerVec;
    const PricepointVOCombiner* current = getCurrentPricepointVOCombiner();
    // With the countries A, B and C, A leads to B and C back to A, while a name outside the list
    // leads to A. current[1] exists because the last group has been ruled out.
    _country = (!current || current == &groups.back() ? groups.front() : current[1]).country;
    dispatch(CHANGE_COUNTRY);
}

const PricepointVOCombiner* MobilePricepointController::getCurrentPricepointVOCombiner() const {
    if (!_model) {
        Log::warn(LOG, this,
                  "[MobilePricepointController] getCurrentPricepointVOCombiner :: "
                  "fbMobilePricepointModel is null");
        return nullptr;
    }
    const auto& groups = _model->info().pricepointVOCombinerVec;
    const auto group = std::ranges::find(groups, _country, &PricepointVOCombiner::country);
    // The pointer leads into the model's own vector, so it must not be kept beyond the next
    // answer, which replaces that vector.
    return group == groups.end() ? nullptr : &*group;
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
    PricepointVOCombiner group = *current;
    auto& points = group.pricepointVOVec;
    // With seven points and five slots, indexes 2 and 3 are erased and 0, 1, 4, 5 and 6 stay.
    // Fewer than two slots leave the list uncut, as the number to keep at the end would be
    // negative. The cut is made in a copy, so the model keeps the full list.
    if (slots >= CHEAPEST && std::ssize(points) > slots)
        points.erase(points.begin() + CHEAPEST, points.end() - (slots - CHEAPEST));
    return group;
}
