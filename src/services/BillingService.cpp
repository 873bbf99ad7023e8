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

// What the store is told of a buyer. All guests are one to it, so that what they have paid for never waits
// for a device whose number has changed.
std::string codeOf(const PlayerID& player) {
    return md5(player.network + ";" + player.socialID);
}

}

// What the player wants to buy. There is an order as soon as it is paid for.
struct BillingService::Request {
    PlayerID buyer;
    Done done;
    Hold rotationHold = {}; // the store's sheet doesn't survive a turned phone
};

std::string priceText(double price, const std::string& currency) {
    std::array<char, 64> digits{};
    const auto end = std::to_chars(digits.begin(), digits.end(), price, std::chars_format::fixed).ptr;
    return std::string(digits.begin(), end) + currency;
}

BillingService::BillingService(SystemManager& systemManager, GameServerManager& server)
    : _systemManager(systemManager),
      _server(server),
      _prefix(server.config().billingStorePrefix),
      _buyers(Machine::current().store.group("buyers")),
      _answerListener(server.queue().on(GameServerQueue::ANSWERED, [this] { closeKept(); })) {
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

StorePurchase BillingService::theirs(StorePurchase purchase) const {
    purchase.productId.insert(0, _prefix);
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

void BillingService::buy(const std::string& productId, Done done) {
    const auto request = std::make_shared<Request>(Request{_server.player(), std::move(done)});
    _request = request;
    if (ResizeManager* screen = _systemManager.resizeManager())
        request->rotationHold = screen->rotationLock().hold("store");
    loadOpenPurchases(
        [this, request, productId](const auto& open) { buyUnlessPaid(request, productId, open); });
}

// The store sells a product again only when its last order is closed.
void BillingService::buyUnlessPaid(const std::shared_ptr<Request>& request, const std::string& productId,
                                   const std::vector<StorePurchase>& open) {
    for (const StorePurchase& purchase : open) {
        if (purchase.productId != productId || receiverOf(purchase) != request->buyer)
            continue;
        if (!_server.hasGot(keyOf(purchase), request->buyer))
            return storeAnswered(request, StoreOutcome::BOUGHT, purchase);
        close(purchase);
    }
    if (request != _request) // the player was told meanwhile that it has failed
        return end(request, StoreOutcome::CANCELLED, {});
    store().buy(_prefix + productId, codeOf(request->buyer),
                _alive.guard([this, request](StoreOutcome outcome, const StorePurchase& purchase) {
                    storeAnswered(request, outcome, ours(purchase));
                }));
}

void BillingService::storeAnswered(const std::shared_ptr<Request>& request, StoreOutcome outcome,
                                   StorePurchase purchase) {
    Log::log(LOG, this, "the store has answered:", static_cast<int>(outcome), purchase.productId);
    if (request == _request)
        dispatch(STORE_ANSWERED, outcome);
    if (outcome != StoreOutcome::BOUGHT)
        return end(request, outcome, purchase);
    noteBuyer(purchase, noteOf(request->buyer)); // somebody else may play by now
    check(purchase,
          [this, request](StoreOutcome given, const StorePurchase& order) { end(request, given, order); });
}

void BillingService::end(const std::shared_ptr<Request>& request, StoreOutcome outcome,
                         const StorePurchase& purchase) {
    if (request == _request)
        stopWaiting();
    request->done(outcome, purchase);
}

void BillingService::stopWaiting() {
    if (const auto request = std::exchange(_request, nullptr))
        request->rotationHold.reset();
}

// ---- Whose purchase it is

// The order of an account waits until that account plays, on whatever phone.
std::optional<PlayerID> BillingService::receiverOf(const StorePurchase& purchase) const {
    for (const PlayerID& player : {_server.player(), PlayerID{}})
        if (codeOf(player) == purchase.buyer)
            return player;
    return std::nullopt;
}

void BillingService::noteBuyer(StorePurchase& purchase, const Json& buyer) {
    if (!purchase.buyer.empty())
        return;
    const std::string order = keyOf(purchase);
    if (!_buyers.has(order)) {
        _buyers.set(order, buyer);
        _buyers.remove(purchase.productId);
        _buyers.flush();
    }
    const Json& noted = _buyers.get(order);
    purchase.buyer = codeOf({ObjectUtil::text(noted, "network"), ObjectUtil::text(noted, "id")});
}

// The store doesn't know who has redeemed a code: that is whoever plays now. Nor does it know who has bought
// from an earlier version of the game, which has noted that under the product.
void BillingService::loadOpenPurchases(std::function<void(const std::vector<StorePurchase>&)> done) {
    store().loadOpenPurchases(_alive.guard([this, done = std::move(done)](std::vector<StorePurchase> open) {
        for (StorePurchase& purchase : open) {
            purchase = ours(std::move(purchase));
            const Json asked = _buyers.get(purchase.productId);
            noteBuyer(purchase, asked.is_null() ? noteOf(_server.player()) : asked);
        }
        done(open);
    }));
}

// ---- From the money to the goods

void BillingService::takeOpenPurchases() {
    if (store().supported())
        loadOpenPurchases([this](const std::vector<StorePurchase>& open) {
            for (const StorePurchase& purchase : open)
                check(purchase, [](StoreOutcome, const StorePurchase&) {});
        });
}

void BillingService::check(const StorePurchase& purchase, Done done) {
    const std::optional<PlayerID> receiver = receiverOf(purchase);
    if (!receiver)
        return done(StoreOutcome::FAILED, purchase);
    const std::string key = keyOf(purchase);
    std::vector<Done>& waiting = _checks[key];
    waiting.push_back(std::move(done));
    if (waiting.size() > 1)
        return;
    if (_server.hasGot(key, *receiver) || !_server.config().billingDoServerVerify)
        checked(purchase, true);
    else
        askServer(purchase);
}

// The server says whether the receipt is a real one. Its digest belongs to this one question, so that an old
// answer can't be played again.
void BillingService::askServer(const StorePurchase& purchase) {
    std::random_device chance;
    const std::string nonce = std::to_string(chance()) + std::to_string(chance());
    const std::string digest =
        sha1(purchase.orderId + ";" + purchase.productId + ";" + nonce + ";" + _server.config().purchaseSalt);
    auto answered = [this, purchase, digest](const Json& response) {
        const JsonReader data = JsonReader(response, "payment/pay").object("data");
        std::string wrong;
        for (const auto& [key, expected] : {std::pair<const char*, std::string>{"status", "success"},
                                            {"item", purchase.productId},
                                            {"digest", digest}})
            if (wrong.empty() && data.text(key, "") != expected)
                wrong = key;
        if (!wrong.empty()) {
            const std::string error = ObjectUtil::text(response, "error");
            Log::error(LOG, this, "a purchase was not confirmed:", purchase.productId,
                       error.empty() ? "the answer has a wrong " + wrong : error);
        }
        checked(purchase, wrong.empty());
    };
    _server.verifyPurchase({{"item", purchase.productId},
                            {"order_id", purchase.orderId},
                            {"receipt", purchase.receipt},
                            {"signature", purchase.signature},
                            {"nonce", nonce}},
                           _alive.guard(std::move(answered)));
}

void BillingService::checked(const StorePurchase& purchase, bool isConfirmed) {
    const std::string key = keyOf(purchase);
    const std::optional<PlayerID> receiver = receiverOf(purchase); // who may have gone meanwhile
    const bool isGiven = isConfirmed && receiver && _seller && _seller(purchase, *receiver);
    if (isGiven) {
        store().acknowledge(theirs(purchase));
        _given[key] = purchase;
        closeKept();
    } else {
        _attempts.again([this] { takeOpenPurchases(); });
    }
    for (const Done& done : std::exchange(_checks[key], {}))
        done(isGiven ? StoreOutcome::BOUGHT : StoreOutcome::FAILED, purchase);
}

// Until the game server has the goods, a lost phone would take them along.
void BillingService::closeKept() {
    for (const auto& [key, purchase] : std::map(_given))
        if (const auto receiver = receiverOf(purchase); receiver && _server.isKept(key, *receiver))
            close(purchase);
}

void BillingService::close(const StorePurchase& purchase) {
    _attempts.succeeded();
    _given.erase(keyOf(purchase));
    store().close(theirs(purchase));
}
