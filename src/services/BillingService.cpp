#include "services/BillingService.h"

#include "core/AnswerInTime.h"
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

void BillingService::loadProducts() {
    if (_isLoading || !store().supported())
        return;
    std::vector<std::string> ids;
    for (const StoreProducts::Product& product : StoreProducts::ALL)
        ids.push_back(_prefix + product.id);
    constexpr double LONGEST_SECONDS = 20;
    using Products = std::optional<std::vector<StoreProduct>>;
    const std::function<void(const Products&)> take = _alive.guard([this](const Products& products) {
        _isLoading = false;
        _areLoaded = true;
        _isError = !products;
        if (products)
            _products = *products;
        Log::log(LOG, this, "products of the store:", _products.size());
        dispatch(PRODUCTS_LOADED);
    });
    _isLoading = true;
    store().loadProducts(ids, answeredInTime<Products>(LONGEST_SECONDS, std::nullopt, take, take));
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
    const PlayerID& buyer = _server.player();
    _buyers.set(productId, {{"network", buyer.network}, {"id", buyer.socialID}});
    _buyers.flush();

    const Done finish = [ended = _buying.guard([this] { stopWaiting(); }),
                         done](StoreOutcome outcome, const StorePurchase& purchase) mutable {
        ended();
        done(outcome, purchase);
    };
    auto answered = [this, finish, tell = _buying.guard([this](StoreOutcome outcome) {
        dispatch(STORE_ANSWERED, outcome);
    })](StoreOutcome outcome, const StorePurchase& purchase) mutable {
        Log::log(LOG, this, "the store has answered:", static_cast<int>(outcome), purchase.productId);
        tell(outcome);
        if (outcome == StoreOutcome::BOUGHT)
            check(purchase, finish);
        else
            finish(outcome, purchase);
    };
    const auto kept = std::ranges::find(_kept, productId, &StorePurchase::productId);
    if (kept == _kept.end())
        store().buy(_prefix + productId, _alive.guard(std::move(answered)));
    else
        answered(StoreOutcome::BOUGHT, StorePurchase(*kept));
}

// Whoever has asked for it, or plays now if nobody has.
PlayerID BillingService::buyerOf(const std::string& order, const std::string& productId) {
    if (!_buyers.has(order)) {
        const PlayerID& player = _server.player();
        _buyers.set(order, _buyers.has(productId)
                               ? _buyers.get(productId)
                               : Json{{"network", player.network}, {"id", player.socialID}});
        _buyers.remove(productId);
        _buyers.flush();
    }
    const Json& buyer = _buyers.get(order);
    return {ObjectUtil::text(buyer, "network"), ObjectUtil::text(buyer, "id")};
}

void BillingService::stopWaiting() {
    _buying.reset();
    _isBuying = false;
    _rotationHold.reset();
}

void BillingService::takeOpenPurchases() {
    if (store().supported())
        store().loadOpenPurchases(_alive.guard([this](const std::vector<StorePurchase>& purchases) {
            for (const StorePurchase& purchase : purchases)
                check(purchase, [](StoreOutcome, const StorePurchase&) {});
        }));
}

// The server says whether the receipt is a real one. Its digest belongs to this one question, so that an old
// answer can't be played again. Without it the purchase stays open.
void BillingService::check(StorePurchase purchase, const Done& done) {
    if (purchase.productId.starts_with(_prefix))
        purchase.productId.erase(0, _prefix.size());
    if (!_server.config().billingDoServerVerify)
        return give(purchase, done);
    std::random_device chance;
    const std::string nonce = std::to_string(chance()) + std::to_string(chance());
    const std::string digest =
        sha1(purchase.orderId + ";" + purchase.productId + ";" + nonce + ";" + _server.config().purchaseSalt);
    auto answered = [this, purchase, digest, done](const Json& response) {
        const JsonReader data = JsonReader(response, "payment/pay").object("data");
        if (data.text("status", "") == "success" && data.text("item", "") == purchase.productId &&
            data.text("digest", "") == digest)
            return give(purchase, done);
        Log::error(LOG, this, "a purchase was not confirmed:", purchase.productId,
                   ObjectUtil::text(response, "error"));
        // The player's next attempt must not cost money again. But what the store itself doesn't know was
        // never paid, and would stand in the way of every new purchase of this product.
        forget(purchase);
        _kept.push_back(purchase);
        store().loadOpenPurchases(_alive.guard([this, purchase](const std::vector<StorePurchase>& open) {
            if (std::ranges::count(open, keyOf(purchase), keyOf) == 0)
                forget(purchase);
        }));
        done(StoreOutcome::FAILED, purchase);
    };
    _server.verifyPurchase({{"item", purchase.productId},
                            {"order_id", purchase.orderId},
                            {"receipt", purchase.receipt},
                            {"signature", purchase.signature},
                            {"nonce", nonce}},
                           _alive.guard(std::move(answered)));
}

void BillingService::forget(const StorePurchase& purchase) {
    std::erase_if(_kept, [&](const StorePurchase& kept) { return keyOf(kept) == keyOf(purchase); });
}

void BillingService::give(const StorePurchase& purchase, const Done& done) {
    const std::string order = keyOf(purchase);
    StorePurchase closed = purchase;
    closed.productId.insert(0, _prefix);
    forget(purchase);
    if (_closed.contains(order)) { // it was checked twice, or the store has not heard the first time
        store().close(closed);
        return done(StoreOutcome::BOUGHT, purchase);
    }
    if (!_seller || !_seller(purchase, buyerOf(order, purchase.productId))) {
        _kept.push_back(purchase);
        return done(StoreOutcome::FAILED, purchase);
    }
    _closed.insert(order);
    store().close(closed);
    done(StoreOutcome::BOUGHT, purchase);
}
