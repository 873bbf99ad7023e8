/*
 * Reads one pack of the store from its JSON record and answers questions about its price, bonuses
 * and tags. The constructor sorts the bonuses, adding up those in coins and listing the others,
 * and keeps the prices in further currencies beside the usual one. setCurrency() then only swaps
 * the current price, from which price(), oldPrice() and currencyType() read. BonusCashItemVO also
 * writes itself back to JSON, with the same keys that its constructor reads.
 */
#include "shop/CashItemVO.h"

#include "core/utils/ObjectUtil.h"
#include "core/utils/StringUtil.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <climits>
#include <cmath>

using ObjectUtil::integer, ObjectUtil::text, ObjectUtil::valueOf;

namespace {

CurrencyAndPriceVO pricesOf(const Json& record, std::string currency) {
    // The fallback for either price.
    constexpr double UNKNOWN = 9999;
    const JsonReader prices(record, "a pack");
    return {std::move(currency), prices.number("price", UNKNOWN), prices.number("old_price", UNKNOWN)};
}

// Rounds to two decimals: 4.99 at a rate of 1.17 is 5.8383, which becomes 584 / 100 = 5.84.
double cents(double price) {
    return std::round(price * 100) / 100;
}

}

BonusCashItemVO::BonusCashItemVO(const Json& record)
    : bonusCount(integer(record, "count")),
      bonusType(text(record, "type")),
      bonusId(text(record, "id")),
      isSale(integer(record, "sale") == 1) {}

// The sale flag is not written, so a bonus that is read back from this record has lost it.
Json BonusCashItemVO::record() const {
    return {{"type", bonusType}, {"id", bonusId}, {"count", bonusCount}};
}

// _current copies _usual, which works only because the class declares _usual first.
CashItemVO::CashItemVO(const Json& record)
    : id(integer(record, "id")),
      type(integer(record, "type")),
      buingCount(integer(record, "count")),
      titleTextKey(text(record, "title")),
      descriptionTextKey(text(record, "description")),
      isVisible(ObjectUtil::isTrue(valueOf(record, "visible"))),
      isOnePurchase(integer(record, "one_purchase") == 1),
      labelPromotionalID(integer(record, "label_promo")),
      _usual(pricesOf(record, text(record, "currency"))),
      _current(_usual) {
    for (const Json& entry : valueOf(record, "bonus")) {
        if (!entry.is_object())
            continue;
        BonusCashItemVO bonus(entry);
        if (!bonus.isCoinsBonus()) {
            otherBonusCashItemVOVec.push_back(std::move(bonus));
            continue;
        }
        // Bonuses of 100 and 50 coins become one of 150, with the other fields taken from the last
        // entry. The sum is made in 64 bits and clamped, since two large counts could exceed int.
        if (coinsBonusCashItemVO)
            bonus.bonusCount = static_cast<int>(std::clamp<int64_t>(
                int64_t{bonus.bonusCount} + coinsBonusCashItemVO->bonusCount, INT_MIN, INT_MAX));
        coinsBonusCashItemVO = std::move(bonus);
    }
    if (const Json& sale = valueOf(record, "sale"); sale.is_object())
        saleItemVO.emplace(sale);
    for (const Json& tag : valueOf(record, "extended_info"))
        extendedInfo.push_back(ObjectUtil::toText(tag));
    // On an array, items() would give the indexes as keys, and "0" would pass for a currency.
    if (const Json& others = valueOf(record, "extended_price"); others.is_object())
        for (auto& [currency, prices] : others.items())
            _others[currency] = pricesOf(prices, currency);
}

void CashItemVO::setCurrency(const std::string& currency, double rate) {
    if (StringUtil::upperCase(currency) == StringUtil::upperCase(currencyType()))
        return;
    // The pack's own price in that currency goes first. Otherwise the usual price is converted,
    // never the current one, so `rate` counts from the usual currency and repeated changes don't
    // pile up rounding.
    if (const auto other = _others.find(currency); other != _others.end())
        _current = other->second;
    else
        _current = {currency, cents(_usual.price * rate), cents(_usual.oldPrice * rate)};
}

int64_t CashItemVO::bonusPercent() const {
    if (!coinsBonusCashItemVO || buingCount == 0)
        return 0;
    // The division is done in double, as whole numbers would give 0 for most packs; the cast then
    // cuts the fraction. 100 bonus coins on 300 give 33.
    return static_cast<int64_t>(double(coinsBonusCashItemVO->bonusCount) / buingCount * 100);
}

const BonusCashItemVO* CashItemVO::getBonusByTypeAndId(std::string_view bonusType,
                                                       std::string_view bonusId) const {
    // The first match wins. The pointer leads into this pack's own vector, so it must not outlive
    // the pack.
    for (const BonusCashItemVO& bonus : otherBonusCashItemVOVec)
        if (bonus.bonusType == bonusType && (bonusId.empty() || bonus.bonusId == bonusId))
            return &bonus;
    return nullptr;
}

bool CashItemVO::hasTag(std::string_view tag) const {
    return std::ranges::find(extendedInfo, tag) != extendedInfo.end();
}

std::string CashItemVO::toString() const {
    // dump() writes 4.99 where std::to_string would write 4.990000, and writes a bool as a word.
    return "id " + std::to_string(id) + " type " + std::to_string(type) + " price " + Json(price()).dump() +
           " currency " + currencyType() + " isHasBonus: " + Json(isHasBonus()).dump() +
           " labelPromo: " + std::to_string(labelPromotionalID);
}
