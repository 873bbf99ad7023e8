// Everything that is bought goes through here. Where the coins don't reach, the coin shop opens, and the
// purchase goes on once they do:
//
//     shop->buyStuff({.item = shop->stuffShopModel().getLifeStuffItemVO(),
//                     .done = forShowing([this](const ServerAnswer& answer) { ... }),
//                     .cancelled = forShowing([this] { ... })});
//
// And what costs real money:
//
//     shop->buyCoinsForCash("coins_pack_135");
#pragma once

#include "shop/BaseShopController.h"

class ShopController : public BaseShopController {
public:
    // The server has answered, or the player has closed the coin shop without buying.
    static constexpr Event<> PURCHASE_FOR_INAPP_CASH_SUCCESS{"purchaseForInappCashSuccess"},
        PURCHASE_FOR_INAPP_CASH_CANCEL{"purchaseForInappCashCancel"};

    // The player, the server's connection and the phone must be registered before.
    explicit ShopController(SystemManager& systemManager);

    void showCashShop();
    void buyStuff(Purchase purchase) override;
    void buyStuffMultiple(Basket basket) override;

    // What a button of a coin shop orders. Nothing is sold whose price the player was not shown.
    void makeOrder(const std::optional<PriceInfoVO>& price, const std::string& productId,
                   Paid done = nullptr);
    void makeMobilePricepointOrder(const std::optional<PricepointVO>& pricepoint);
    void buyPayerPromotion(const std::string&) override {} // A phone has no page on which to pay for one.

    // The coin shop's sale: only the first time that it is switched on, and only before a first purchase.
    // Nothing switches it on yet.
    bool isSaleAvailable() const;
    void setIsSaleAvailable(bool isAvailable) { _isSaleAvailable = isAvailable && ++_salesCount <= 1; }

private:
    bool _isSaleAvailable = false;
    int _salesCount = 0;
};
