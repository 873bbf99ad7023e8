// The phone's store: what its products cost, and their purchase for real money. What was paid for stays open
// in the store until the player has it, whatever happens to the game meanwhile.
#pragma once

#include "core/Lock.h"
#include "platform/basics/Json.h"
#include "platform/phone/PhoneServices.h"

#include <map>
#include <set>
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
    void buy(const std::string& productId, const Done& done);
    bool isBusy() const { return _isBuying; }
    void stopWaiting(); // for the purchase under way; an answer that comes later still reaches its callback
    // Paid for, but the game ended or the connection broke before the player had it.
    void takeOpenPurchases();

private:
    static constexpr double FIRST_PAUSE_SECONDS = 10;

    void check(const StorePurchase& purchase, const Done& done);
    void checked(const StorePurchase& purchase, bool isConfirmed);
    void forget(const StorePurchase& purchase);
    bool give(const StorePurchase& purchase);
    void askAgainLater();
    StorePurchase ours(StorePurchase purchase) const; // its product without the store's prefix
    PlayerID buyerOf(const StorePurchase& purchase);
    void noteBuyer(const StorePurchase& purchase, const Json& buyer);

    SystemManager& _systemManager;
    GameServerManager& _server;
    Seller _seller;
    std::string _prefix;
    ValueGroup& _buyers; // of what was asked for in the store, by product, and of the orders that came of it
    std::vector<StoreProduct> _products;
    bool _areLoaded = false, _isError = false, _isBuying = false;
    Hold _rotationHold;               // the store's sheet doesn't survive a turned phone
    std::vector<StorePurchase> _kept; // paid for, and not the buyer's yet
    std::set<std::string> _closed;    // orders of this run
    // Who waits for the orders that the server is being asked about.
    std::map<std::string, std::vector<Done>> _asked;
    bool _isAskingLater = false;
    double _askAgainSeconds = FIRST_PAUSE_SECONDS;
    Alive _alive, _buying;
};
