#include "services/BillingService.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/URLConfig.h"
#include "core/utils/CurrencyFormatter.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "server/GameServerManager.h"
#include "services/StoreProducts.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <array>
#include <charconv>
#include <random>

namespace {

Purchases& store() {
    return *Machine::current().phone.services.purchases;
}

Json noteOf(const PlayerID& player) {
    return {{"network", player.network}, {"id", player.socialID}};
}

}

std::string priceText(double price, const std::string& currency) {
    std::array<char, 64> digits{};
    const auto end = std::to_chars(digits.begin(), digits.end(), price, std::chars_format::fixed).ptr;
    return std::string(digits.begin(), end) + currency;
}

BillingService::BillingService(SystemManager& systemManager, GameServerManager& server)
    : _systemManager(systemManager),
      _server(server),
      _prefix(server.config().billingStorePrefix),
      _buyers(Machine::current().store.group("buyers")) {
    loadProducts();
}

std::string BillingService::keyOf(const StorePurchase& purchase) {
    return purchase.orderId.empty() ? md5(purchase.receipt) : purchase.orderId;
}

StorePurchase BillingService::ours(StorePurchase purchase) const {
    if (purchase.productId.starts_with(_prefix))
        purchase.productId.erase(0, _prefix.size());
    return purchase;
}

// A store may leave a question unanswered for ever, so every call asks anew.
void BillingService::loadProducts() {
    if (!store().supported())
        return;
    std::vector<std::string> ids;
    for (const StoreProducts::Product& product : StoreProducts::ALL)
        ids.push_back(_prefix + product.id);
    store().loadProducts(ids, _alive.guard([this](std::optional<std::vector<StoreProduct>> products) {
        _areLoaded = true;
        _isError = !products;
        if (products)
            _products = std::move(*products);
        Log::log(LOG, this, "products of the store:", _products.size());
        dispatch(PRODUCTS_LOADED);
    }));
}

// No money is taken for a purchase that nobody could confirm.
bool BillingService::hasStore() const {
    return store().supported() &&
           !(_server.config().billingDoServerVerify && URLConfig::mobileVerifyPurchaseURL().empty());
}

std::optional<PriceInfoVO> BillingService::getProductPrice(std::string_view productId) const {
    constexpr int64_t MICROS_IN_CENT = 10'000;
    const StoreProducts::Product* ours = StoreProducts::find(productId);
    const double dollars = ours ? ours->priceUSD : 0;
    const auto found = std::ranges::find(_products, _prefix + std::string(productId), &StoreProduct::id);
    if (found != _products.end() && found->priceMicros > 0)
        return PriceInfoVO{static_cast<double>(found->priceMicros / MICROS_IN_CENT) / 100,
                           CurrencyFormatter::replaceSymbolToISO4217(found->currency), dollars};
    if (!ours)
        return std::nullopt;
    return PriceInfoVO{dollars, "USD", dollars};
}

void BillingService::buy(const std::string& productId, const Done& done) {
    _isBuying = true;
    if (ResizeManager* screen = _systemManager.resizeManager())
        _rotationHold = screen->rotationLock().hold("store");
    const PlayerID buyer = _server.player();
    _buyers.set(productId, noteOf(buyer));
    _buyers.flush();

    const Done finish = [ended = _buying.guard([this] { stopWaiting(); }),
                         done](StoreOutcome outcome, const StorePurchase& purchase) mutable {
        ended();
        done(outcome, purchase);
    };
    auto answered = [this, buyer, finish, tell = _buying.guard([this](StoreOutcome outcome) {
        dispatch(STORE_ANSWERED, outcome);
    })](StoreOutcome outcome, const StorePurchase& sold) mutable {
        const StorePurchase purchase = ours(sold);
        Log::log(LOG, this, "the store has answered:", static_cast<int>(outcome), purchase.productId);
        tell(outcome);
        if (outcome != StoreOutcome::BOUGHT)
            return finish(outcome, purchase);
        noteBuyer(purchase, noteOf(buyer));
        check(purchase, finish);
    };
    const auto kept = std::ranges::find_if(_kept, [&](const StorePurchase& purchase) {
        return purchase.productId == productId && buyerOf(purchase) == buyer;
    });
    if (kept == _kept.end())
        store().buy(_prefix + productId, _alive.guard(std::move(answered)));
    else
        answered(StoreOutcome::BOUGHT, StorePurchase(*kept));
}

// ---- Whose purchase it is

void BillingService::noteBuyer(const StorePurchase& purchase, const Json& buyer) {
    const std::string order = keyOf(purchase);
    if (_buyers.has(order))
        return;
    _buyers.set(order, buyer);
    if (_buyers.get(purchase.productId) == buyer)
        _buyers.remove(purchase.productId);
    _buyers.flush();
}

// Whoever has asked for it, or plays now if nobody has.
PlayerID BillingService::buyerOf(const StorePurchase& purchase) {
    const Json asked = _buyers.get(purchase.productId);
    noteBuyer(purchase, asked.is_null() ? noteOf(_server.player()) : asked);
    const Json& buyer = _buyers.get(keyOf(purchase));
    return {ObjectUtil::text(buyer, "network"), ObjectUtil::text(buyer, "id")};
}

// ---- From the money to the goods

void BillingService::stopWaiting() {
    _buying.reset();
    _isBuying = false;
    _rotationHold.reset();
}

void BillingService::takeOpenPurchases() {
    if (store().supported())
        store().loadOpenPurchases(_alive.guard([this](const std::vector<StorePurchase>& purchases) {
            for (const StorePurchase& purchase : purchases)
                check(ours(purchase), [](StoreOutcome, const StorePurchase&) {});
        }));
}

// The server says whether the receipt is a real one. Its digest belongs to this one question, so that an old
// answer can't be played again. Without it the purchase stays open.
void BillingService::check(const StorePurchase& purchase, const Done& done) {
    std::vector<Done>& waiting = _asked[keyOf(purchase)];
    waiting.push_back(done);
    if (waiting.size() > 1)
        return;
    buyerOf(purchase); // before anybody else asks for the same product
    forget(purchase);
    _kept.push_back(purchase); // the player's next attempt must not cost money again
    if (!_server.config().billingDoServerVerify || _closed.contains(keyOf(purchase)))
        return checked(purchase, true);

    std::random_device chance;
    const std::string nonce = std::to_string(chance()) + std::to_string(chance());
    const std::string digest =
        sha1(purchase.orderId + ";" + purchase.productId + ";" + nonce + ";" + _server.config().purchaseSalt);
    auto answered = [this, purchase, digest](const Json& response) {
        const JsonReader data = JsonReader(response, "payment/pay").object("data");
        const bool isConfirmed = data.text("status", "") == "success" &&
                                 data.text("item", "") == purchase.productId &&
                                 data.text("digest", "") == digest;
        if (!isConfirmed)
            Log::error(LOG, this, "a purchase was not confirmed:", purchase.productId,
                       ObjectUtil::text(response, "error"));
        checked(purchase, isConfirmed);
    };
    _server.verifyPurchase({{"item", purchase.productId},
                            {"order_id", purchase.orderId},
                            {"receipt", purchase.receipt},
                            {"signature", purchase.signature},
                            {"nonce", nonce}},
                           _alive.guard(std::move(answered)));
}

void BillingService::checked(const StorePurchase& purchase, bool isConfirmed) {
    const bool isGiven = isConfirmed && give(purchase);
    if (isGiven)
        forget(purchase);
    else // What the store doesn't know was never paid, and would stand in the way of a new purchase.
        store().loadOpenPurchases(_alive.guard([this, purchase](const std::vector<StorePurchase>& open) {
            if (std::ranges::count(open, keyOf(purchase), keyOf) == 0)
                forget(purchase);
            else
                askAgainLater();
        }));
    const auto waiting = _asked.extract(keyOf(purchase));
    for (const Done& done : waiting.mapped())
        done(isGiven ? StoreOutcome::BOUGHT : StoreOutcome::FAILED, purchase);
}

void BillingService::forget(const StorePurchase& purchase) {
    std::erase_if(_kept, [&](const StorePurchase& kept) { return keyOf(kept) == keyOf(purchase); });
}

// The store hears of it once more if it has not closed the order the first time.
bool BillingService::give(const StorePurchase& purchase) {
    const std::string order = keyOf(purchase);
    if (!_closed.contains(order) && !(_seller && _seller(purchase, buyerOf(purchase))))
        return false;
    _closed.insert(order);
    _askAgainSeconds = FIRST_PAUSE_SECONDS;
    StorePurchase closed = purchase;
    closed.productId.insert(0, _prefix);
    store().close(closed);
    return true;
}

// More and more seldom.
void BillingService::askAgainLater() {
    constexpr double LONGEST_SECONDS = 300;
    if (std::exchange(_isAskingLater, true))
        return;
    Machine::current().clock.call(_askAgainSeconds, _alive.guard([this] {
        _isAskingLater = false;
        takeOpenPurchases();
    }));
    _askAgainSeconds = std::min(_askAgainSeconds * 2, LONGEST_SECONDS);
}
