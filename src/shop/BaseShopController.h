// Sells the store's products for money, one at a time, and the shop's items for coins. The game buys through
// ShopController, which adds a spinner and statistics to the purchases for coins.
#pragma once

#include "services/BillingService.h"
#include "shop/CashItemOrderController.h"
#include "shop/CashShopDialogHelper.h"
#include "shop/CashShopModel.h"
#include "shop/StuffShopModel.h"

#include <list>

class MePlayerModel;
class Mobile;
class MobilePricepointController;

class BaseShopController : public EventDispatcher {
public:
    static constexpr const char* LOG = "baseshopcontroller";
    static constexpr Event<> PURCHASE_FOR_INAPP_CASH_BEGIN{"purchaseForInappCashBegin"};
    // A purchase for real money. What it gives is in the save before its success is told.
    static constexpr Event<> PURCHASE_FOR_REAL_CASH_BEGIN{"purchaseForCashBegin"},
        PURCHASE_FOR_REAL_CASH_SUCCESS{"purchaseForCashSuccess"};
    static constexpr Event<bool> PURCHASE_FOR_REAL_CASH_CANCEL{"purchaseForCashCancel"}; // true: too slow
    // Every order that the player has got, also late or from an earlier run. The store closes it next.
    static constexpr Event<StoreOrder> ORDER_PAID{"orderPaid"};

    // The player, the server's connection and the phone must be registered before.
    explicit BaseShopController(SystemManager& systemManager);

    StuffShopModel& stuffShopModel() { return _stuff; }
    CashShopModel& cashShopModel() { return _cash; }
    CashShopDialogHelper& cashShopDialogHelper() { return _opener; }
    BillingService& billing() const;

    // ---- For coins

    // One of both is called, once. An answer may be an error.
    using Done = StuffShopModel::Done;
    using Cancelled = std::function<void()>;
    struct Purchase {
        StuffItem item;
        int count = 1;
        PurchasePlace place = PurchasePlace::GENERAL;
        Done done = nullptr;
        Cancelled cancelled = nullptr;
        std::string userLevel = {};
    };
    struct Basket {
        std::vector<StuffShopModel::Wanted> items;
        PurchasePlace place = PurchasePlace::GENERAL;
        Done done = nullptr;
        Cancelled cancelled = nullptr;
        std::string userLevel = {};
    };
    // Coins that are missing are sold in the dialog of setClassDialogCash(). Nothing uses these forms yet.
    virtual void buyStuff(Purchase purchase);
    virtual void buyStuffMultiple(Basket basket);
    void setClassDialogCash(TypeKey coinShop);

    // ---- For money

    // The player is told why a purchase fails. `done` is called once; if the store sells after a time-out,
    // only ORDER_PAID tells of it.
    using Paid = std::function<void(bool isBought)>;
    void buyCoinsForCash(const std::string& productId, Paid done = nullptr); // its goods go into the save
    void buyForCash(const std::string& productId, Paid done = nullptr);      // its goods too
    void buyForCashSMS(const PricepointVO& pricepoint);
    virtual void buyPayerPromotion(const std::string& productId); // nothing uses it yet
    bool processPurchase() const { return _runningOrder != 0; }
    std::string storePrice(std::string_view productId) const; // "0.99USD"
    std::string purchaseplaceName() const;                    // "LobbyScreen.CashShopDialog"

    // From now on the server's packs show their prices in the currency of the price points.
    void setMobilePricepointController(MobilePricepointController& pricepoints);

protected:
    // A purchase for which the coins may be short.
    struct Waiting {
        std::vector<StuffShopModel::Wanted> items;
        std::function<void(Done)> buy;
        Done done;
        Cancelled cancelled;
        int64_t price = 0; // that the player has agreed to
    };
    void whenAffordable(Waiting purchase, TypeKey coinShop); // at once, or when the coins have come
    Mobile& mobile() const;
    GameServerManager& server() const;

    SystemManager& _systemManager;
    MePlayerModel& _player;
    StuffShopModel _stuff;
    CashShopDialogHelper _opener;
    Alive _alive;

private:
    using OrderBox = std::function<void(CashShopModel::OrderAnswered)>;

    void buyPlainly(const char* operation, Waiting purchase);
    void coinsChanged();
    void buyWaiting(const Waiting& purchase);
    void cancelWaiting(); // the coin shop has closed, or somebody else plays

    void orderInStore(const char* operation, const std::string& productId, Paid done);
    void placeOrder(const char* operation, const std::string& productId, Paid done, const OrderBox& openBox);
    void endOrder(int order, const Paid& done, bool isBought, bool isTimeOut);
    bool give(const StoreOrder& order);
    void takeOpenPurchases();
    void setUserCurrencyFromMobilePircepointController(const MobilePricepointController& pricepoints);

    CashShopModel _cash;
    CashItemOrderController _orders;
    TypeKey _classDialogCash;
    std::list<Waiting> _waiting;
    bool _isBuyingForWaiting = false; // its answer tells whether the coins reach for the next one as well
    int _runningOrder = 0, _orderCount = 0; // the orders of this run are numbered from 1
    Listener _tableListener;
    std::vector<Listener> _listeners;
};
