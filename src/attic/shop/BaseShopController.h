// What the shop could do beside what the game asks of it: buy for coins without a spinner and statistics,
// take orders on a network's page or for the phone bill, and put its coins on sale.
#pragma once

#include "shop/ShopController.h"

class MobilePricepointController;
struct PricepointVO;

class BaseShopController : public EventDispatcher {
public:
    static constexpr const char* LOG = ShopController::LOG;
    static constexpr Event<> PURCHASE_FOR_INAPP_CASH_BEGIN{"purchaseForInappCashBegin"};

    // The game's own shop must be registered before.
    explicit BaseShopController(SystemManager& systemManager);

    // Coins that are missing are sold in the dialog of setClassDialogCash().
    void setClassDialogCash(TypeKey coinShop);
    void buyStuff(ShopController::Purchase purchase);
    void buyStuffMultiple(ShopController::Basket basket);

    // What a button of a coin shop orders. Nothing is sold whose price the player was not shown.
    void makeOrder(const std::optional<PriceInfoVO>& price, const std::string& productId,
                   ShopController::Paid done = nullptr);
    void makeMobilePricepointOrder(const std::optional<PricepointVO>& pricepoint);
    void buyForCashSMS(const PricepointVO& pricepoint);
    void buyPayerPromotion(const std::string& productId); // on the page of the player's network

    // The coin shop's sale: only the first time that it is switched on, and only before a first purchase.
    bool isSaleAvailable() const;
    void setIsSaleAvailable(bool isAvailable) { _isSaleAvailable = isAvailable && ++_salesCount <= 1; }

    // From now on the server's packs show their prices in the currency of the price points.
    void setMobilePricepointController(MobilePricepointController& pricepoints);
    void setUserCurrency(const std::string& currency, double rate);

private:
    void buyPlainly(const char* operation, ShopController::Waiting purchase);
    void buyInOrderBoxSMS(const PricepointVO& pricepoint, CashShopModel::OrderAnswered answered);
    void buyInPromotionOrderBox(const std::string& productId, CashShopModel::OrderAnswered answered);
    void setUserCurrencyFromMobilePircepointController(const MobilePricepointController& pricepoints);
    const MePlayerModel& player() const;
    Social& social() const;

    SystemManager& _systemManager;
    ShopController& _shop;
    TypeKey _classDialogCash;
    bool _isSaleAvailable = false;
    int _salesCount = 0;
    std::vector<Listener> _listeners;
};
