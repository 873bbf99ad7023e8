// The phone's store: what its products cost, and their purchase for real money. What was paid for stays open
// in the store until the player has it, whatever happens to the game meanwhile.
#pragma once

#include "platform/phone/PhoneServices.h"

#include <set>
#include <span>
#include <string_view>

// Why the store doesn't sell; each has its own words for the player.
enum class StoreProblem { OFFLINE, NO_STORE, FAILED, SLOW };

struct StoreProductVO {
    const char* id; // without the prefix that this game has in the store
    int coins = 0;  // what it brings, at least
};

struct PriceInfoVO {
    double price = 0;
    std::string currency; // "USD"

    std::string text() const; // "0.99USD"
};

class BillingService {
public:
    static constexpr const char* LOG = "BillingService";
    static constexpr const char *STARTER_PACK = "starter_pack", *OLD_PRICE_SUFFIX = "_old";

    BillingService();

    static std::span<const StoreProductVO> products();

    void loadProducts();
    bool areProductsLoaded() const { return _areLoaded; }
    std::optional<StoreProblem> problem() const; // none while it sells
    // None where the store doesn't know the product.
    std::optional<PriceInfoVO> getProductPrice(std::string_view productId) const;

    // Says whether the player has now got what was paid for. If not, it is kept, and the next purchase of the
    // same product costs nothing. FAILED with an order's number is paid for and not confirmed yet.
    using Done = std::function<bool(StoreOutcome outcome, const StorePurchase& purchase)>;
    void buy(const std::string& productId, const Done& done);
    // Paid for, but the game ended or the connection broke before the player had it.
    void takeOpenPurchases(const Done& done);

private:
    void check(StorePurchase purchase, const Done& done);
    void give(const StorePurchase& purchase, const Done& done);

    std::string _prefix;
    std::vector<StoreProduct> _products;
    bool _areLoaded = false, _isLoading = false;
    std::vector<StorePurchase> _kept;
    std::set<std::string> _closed; // orders of this run
    Alive _alive;
};
