/*
 * Loads the prices of a fixed list of products and takes purchases from payment to delivery. A
 * purchase, new or still open in the store, is checked by a server if one is set, and then offered
 * to the caller's callback. Only when that says the player has got the goods is it closed in the
 * store; otherwise it is kept for the next try. Product ids carry the game's prefix towards the
 * store and lose it on the way in.
 */
#include "shop/BillingService.h"

#include "core/CurrencyFormatter.h"
#include "core/InternetChecker.h"
#include "core/Log.h"
#include "core/URLConfig.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <array>
#include <charconv>

namespace {

// All of these ids are asked for at once. A product missing here has no price, even if the store
// sells it.
constexpr StoreProductVO PRODUCTS[] = {
    // the coin shop
    {"coins_pack_25", 25},
    {"coins_pack_135", 135},
    {"coins_pack_275", 275},
    {"coins_pack_575", 575},
    {"coins_pack_1475", 1475},
    {"coins_pack_3125", 3125},
    // the first purchase
    {"coins_pack_14", 50},
    {"coins_pack_15", 135},
    {"coins_pack_16", 275},
    {"coins_pack_17", 575},
    // never sold: prices to compare with
    {"coins_pack_14_old"},
    {"coins_pack_15_old"},
    {"coins_pack_16_old"},
    {"coins_pack_17_old"},
    {"wheel"},
    {BillingService::STARTER_PACK, 135},
    {"starter_pack_old"},
};

// Looked up anew on each call. The phone must have a purchases service, even one that isn't
// supported, as the pointer isn't tested.
Purchases& store() {
    return *Machine::current().phone.services.purchases;
}

std::string storePrefix() {
    constexpr const char* FILE = "embedded/settings.json";
    const auto content = Machine::current().install.read(FILE);
    // Settings that are missing or can't be parsed are no error; they give the same fallback as
    // settings without the key.
    const auto settings = content ? parseJson(*content, FILE) : std::nullopt;
    return settings ? JsonReader(*settings, FILE).text("store_prefix", "") : "";
}

}

std::string PriceInfoVO::text() const {
    std::array<char, 64> digits{};
    // Writes the shortest digits that give the same number, whatever the locale: 0.99 stays
    // "0.99", but 1.50 becomes "1.5" and 5.00 becomes "5".
    const auto end = std::to_chars(digits.begin(), digits.end(), price, std::chars_format::fixed).ptr;
    return std::string(digits.begin(), end) + currency;
}

BillingService::BillingService() : _prefix(storePrefix()) {
    loadProducts();
}

std::span<const StoreProductVO> BillingService::products() {
    return PRODUCTS;
}

void BillingService::loadProducts() {
    if (_areLoaded || _isLoading || !store().supported())
        return;
    std::vector<std::string> ids;
    for (const StoreProductVO& product : PRODUCTS)
        ids.push_back(_prefix + product.id);
    // Set before the call, so that an answer arriving within it isn't overwritten.
    _isLoading = true;
    store().loadProducts(ids, _alive.guard([this](std::optional<std::vector<StoreProduct>> products) {
        _isLoading = false;
        // No list means failure, and loadProducts() may be called again. An empty list counts as
        // loaded.
        _areLoaded = products.has_value();
        _products = std::move(products).value_or(std::vector<StoreProduct>());
        Log::log(LOG, "products of the store:", _products.size());
    }));
}

std::optional<StoreProblem> BillingService::problem() const {
    if (!store().supported())
        return StoreProblem::NO_STORE;
    if (!InternetChecker::isInternetAvailable())
        return StoreProblem::OFFLINE;
    // Also the answer while the products are still loading.
    if (!_areLoaded)
        return StoreProblem::FAILED;
    return std::nullopt;
}

std::optional<PriceInfoVO> BillingService::getProductPrice(std::string_view productId) const {
    constexpr int64_t MICROS_IN_CENT = 10'000;
    const auto found = std::ranges::find(_products, _prefix + std::string(productId), &StoreProduct::id);
    if (found == _products.end())
        return std::nullopt;
    // The whole-number division cuts off parts of a cent: 990000 micros give 99 cents and 0.99,
    // and 1239999 give 123 cents and 1.23.
    return PriceInfoVO{static_cast<double>(found->priceMicros / MICROS_IN_CENT) / 100,
                       CurrencyFormatter::replaceSymbolToISO4217(found->currency)};
}

void BillingService::buy(const std::string& productId, const Done& done) {
    if (const auto kept = std::ranges::find(_kept, productId, &StorePurchase::productId);
        kept != _kept.end()) {
        // A copy, because give() erases from _kept as well and a reference into it would dangle.
        const StorePurchase purchase = *kept;
        _kept.erase(kept);
        return give(purchase, done);
    }
    store().buy(_prefix + productId,
                _alive.guard([this, done](StoreOutcome outcome, const StorePurchase& purchase) {
                    Log::log(LOG, "the store has answered:", static_cast<int>(outcome), purchase.productId);
                    if (outcome == StoreOutcome::BOUGHT)
                        check(purchase, done);
                    else
                        done(outcome, purchase);
                }));
}

void BillingService::takeOpenPurchases(const Done& done) {
    if (store().supported())
        store().loadOpenPurchases(_alive.guard([this, done](const std::vector<StorePurchase>& purchases) {
            for (const StorePurchase& purchase : purchases)
                check(purchase, done);
        }));
}

// Where there is a server for it, it says whether the receipt is a real one. Without its answer the purchase
// stays open.
void BillingService::check(StorePurchase purchase, const Done& done) {
    // From here on the id is the plain one, as buy() looks for it in _kept and the server expects
    // it.
    if (purchase.productId.starts_with(_prefix))
        purchase.productId.erase(0, _prefix.size());
    std::string url = URLConfig::mobileVerifyPurchaseURL();
    if (url.empty())
        return give(purchase, done);
    constexpr std::string_view PLACE = "{method}";
    if (const size_t place = url.find(PLACE); place != std::string::npos)
        url.replace(place, PLACE.size(), "payment/pay");
    const HttpValues form = {{"item", purchase.productId},
                             {"order_id", purchase.orderId},
                             {"receipt", purchase.receipt},
                             {"signature", purchase.signature},
                             {"mob_platform", URLConfig::mobilePlatfrom()}};
    Machine::current()
        .http
        .send({.url = url, .post = true, .form = form},
              _alive.guard([this, purchase, done](const HttpAnswer& answer) {
                  // A failed request and an unreadable body both become null, so the test below
                  // turns them down like a refusal.
                  const Json json =
                      answer.ok() ? parseJson(answer.body, "payment/pay").value_or(Json()) : Json();
                  const JsonReader data(json, "payment/pay");
                  // The product must match too, so a receipt for another one doesn't count.
                  if (data.text("status", "") == "success" && data.text("item", "") == purchase.productId)
                      return give(purchase, done);
                  Log::error(LOG, "a purchase was not confirmed:", purchase.productId, answer.problem);
                  done(StoreOutcome::FAILED, purchase);
              }))
        .release();
}

void BillingService::give(const StorePurchase& purchase, const Done& done) {
    StorePurchase closed = purchase;
    closed.productId.insert(0, _prefix);
    std::erase_if(_kept, [&](const StorePurchase& kept) { return kept.orderId == purchase.orderId; });
    if (_closed.contains(purchase.orderId))
        return; // it was checked twice at the same time
    // Not closed, so the store still has it after a restart, while _kept serves buy() in this run.
    if (!done(StoreOutcome::BOUGHT, purchase))
        return _kept.push_back(purchase);
    // An empty number isn't remembered, or every later purchase without one would pass for closed.
    if (!purchase.orderId.empty())
        _closed.insert(purchase.orderId);
    store().close(closed);
}
