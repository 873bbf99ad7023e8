// The phone's store: what its products cost, and their purchase for real money. What was paid for stays open
// in the store until the player has it, whatever happens to the game meanwhile.
#pragma once

#include "core/Lock.h"
#include "core/net/Attempts.h"
#include "platform/basics/Json.h"
#include "platform/phone/PhoneServices.h"

#include <map>
#include <string_view>

class GameServerManager;
struct PlayerID;
class SystemManager;
class ValueGroup;

std::string priceText(double price, const std::string& currency); // "0.99USD"

struct PriceInfoVO {
    double price = 0;
    std::string currency; // "USD"
    double priceUSD = 0;

    std::string text() const { return priceText(price, currency); }
    bool operator==(const PriceInfoVO&) const = default;
};

class BillingService : public EventDispatcher {
public:
    static constexpr const char* LOG = "BillingService";

    static constexpr Event<> PRODUCTS_LOADED{"productsLoaded"};           // also with an error
    static constexpr Event<StoreOutcome> STORE_ANSWERED{"storeAnswered"}; // before the server is asked

    BillingService(SystemManager& systemManager, GameServerManager& server);

    // Tells an order from every other. Some, such as presents of the store, have no number.
    static std::string keyOf(const StorePurchase& purchase);

    void loadProducts();
    bool areProductsLoaded() const { return _areLoaded; } // the store has answered, if only with an error
    bool isProductsError() const { return _isError; }
    bool hasStore() const; // and a server that can confirm what it sells
    // The store's price, else the game's own in US dollars. None for a product that neither knows.
    std::optional<PriceInfoVO> getProductPrice(std::string_view productId) const;

    // Gives the buyer what was paid for, and says whether they have it now. Until then the purchase stays
    // open.
    using Seller = std::function<bool(const StorePurchase& purchase, const PlayerID& buyer)>;
    void setSeller(Seller seller) { _seller = std::move(seller); }

    // BOUGHT: the player has got it. FAILED with an order's number is paid for and comes later; the next
    // purchase of the same product then costs nothing.
    using Done = std::function<void(StoreOutcome outcome, const StorePurchase& purchase)>;
    void buy(const std::string& productId, Done done);
    bool isBusy() const { return _request != nullptr; }
    void stopWaiting(); // for the purchase under way; an answer that comes later still reaches its callback
    // Paid for, but the game ended or the connection broke before the player had it.
    void takeOpenPurchases();

private:
    struct Request;
    struct Order {
        StorePurchase purchase; // paid for
        bool isGiven = false;
        std::vector<Done> waiting = {}; // while the server is asked whether it is true
    };

    void storeAnswered(const std::shared_ptr<Request>& request, StoreOutcome outcome,
                       const StorePurchase& purchase);
    void end(const std::shared_ptr<Request>& request, StoreOutcome outcome, const StorePurchase& purchase);
    void check(const StorePurchase& purchase, Done done);
    void askServer(const StorePurchase& purchase);
    void checked(const std::string& key, bool isConfirmed);
    void close(StorePurchase purchase);
    void lookAgain(const std::string& key);
    StorePurchase ours(StorePurchase purchase) const; // its product without the store's prefix
    std::optional<PlayerID> receiverOf(const StorePurchase& purchase);
    PlayerID notedBuyerOf(const StorePurchase& purchase);

    SystemManager& _systemManager;
    GameServerManager& _server;
    Seller _seller;
    std::string _prefix;
    ValueGroup& _buyers; // of the orders whose buyer the store doesn't know
    std::vector<StoreProduct> _products;
    bool _areLoaded = false, _isError = false;
    std::shared_ptr<Request> _request;    // that the player waits for
    std::map<std::string, Order> _orders; // of this run, by their keys
    Attempts _attempts{10};
    Alive _alive;
};
