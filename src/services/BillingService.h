// The phone's store: what its products cost, and their purchase for real money. What was paid for stays open
// in the store until the game server has it in the buyer's save, whatever happens to the phone meanwhile.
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

    // Gives the buyer what was paid for, unless they have got it, and says whether it is on the disk.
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

    void buyUnlessPaid(const std::shared_ptr<Request>& request, const std::string& productId,
                       const std::vector<StorePurchase>& open);
    void storeAnswered(const std::shared_ptr<Request>& request, StoreOutcome outcome, StorePurchase purchase);
    void end(const std::shared_ptr<Request>& request, StoreOutcome outcome, const StorePurchase& purchase);
    void check(const StorePurchase& purchase, Done done);
    void askServer(const StorePurchase& purchase);
    void checked(const StorePurchase& purchase, bool isConfirmed);
    void closeKept();
    void close(const StorePurchase& purchase);
    StorePurchase ours(StorePurchase purchase) const; // its product without the store's prefix
    StorePurchase theirs(StorePurchase purchase) const;
    std::optional<PlayerID> receiverOf(const StorePurchase& purchase) const; // none while they don't play
    // Where the store doesn't know who has bought it, that is whoever was named first.
    void noteBuyer(StorePurchase& purchase, const Json& buyer);
    void loadOpenPurchases(std::function<void(const std::vector<StorePurchase>&)> done);

    SystemManager& _systemManager;
    GameServerManager& _server;
    Seller _seller;
    std::string _prefix;
    ValueGroup& _buyers; // of the orders whose buyer the store doesn't know
    std::vector<StoreProduct> _products;
    bool _areLoaded = false, _isError = false;
    std::shared_ptr<Request> _request; // that the player waits for
    // Orders by their keys: who waits while the server is asked whether they are true, and those that are
    // given and not closed.
    std::map<std::string, std::vector<Done>> _checks;
    std::map<std::string, StorePurchase> _given;
    Attempts _attempts{10};
    Listener _answerListener;
    Alive _alive;
};
