// Everything that is bought goes through here. Where the coins don't reach, the coin shop opens, and the
// purchase goes on once they do:
//
//     shop->buyStuff({.item = shop->stuffShopModel().getLifeStuffItemVO(),
//                     .done = forShowing([this](const ServerAnswer& answer) { ... }),
//                     .cancelled = forShowing([this] { ... })});
//
// And what costs real money:
//
//     shop->buyForCash("coins_pack_135");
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

class ShopController : public EventDispatcher {
public:
    static constexpr const char* LOG = "baseshopcontroller";
    // The server has answered, or the player has closed the coin shop without buying.
    static constexpr Event<> PURCHASE_FOR_INAPP_CASH_SUCCESS{"purchaseForInappCashSuccess"},
        PURCHASE_FOR_INAPP_CASH_CANCEL{"purchaseForInappCashCancel"};
    static constexpr Event<> PURCHASE_FOR_INAPP_CASH_BEGIN{"purchaseForInappCashBegin"}; // of a plain one
    // A purchase for real money. What it gives is in the save before the second one.
    static constexpr Event<> PURCHASE_FOR_REAL_CASH_BEGIN{"purchaseForCashBegin"},
        PURCHASE_FOR_REAL_CASH_SUCCESS{"purchaseForCashSuccess"};
    static constexpr Event<bool> PURCHASE_FOR_REAL_CASH_CANCEL{"purchaseForCashCancel"}; // true: too slow
    // Every paid order, also a late one and one that an earlier run has left open. The store closes it next.
    static constexpr Event<StoreOrder> ORDER_PAID{"orderPaid"};

    // The player and the server's connection must be registered before.
    explicit ShopController(SystemManager& systemManager);

    StuffShopModel& stuffShopModel() { return _stuff; }
    CashShopModel& cashShopModel() { return _cash; }
    CashShopDialogHelper& cashShopDialogHelper() { return _opener; }
    BillingService& billing() const;
    void showCashShop();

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
    void buyStuff(Purchase purchase);
    void buyStuffMultiple(std::vector<StuffShopModel::Wanted> items, PurchasePlace place, Done done = nullptr,
                          Cancelled cancelled = nullptr);

    // ---- For money

    // A product of the store, one at a time. The player is told why it fails. `done` is called once; after a
    // time-out it is called a second time if the store sells after all.
    using Paid = std::function<void(bool isBought)>;
    void buyForCash(const std::string& productId, Paid done = nullptr);
    bool processPurchase() const { return _runningOrder != 0; }
    std::string storePrice(std::string_view productId) const; // "0.99USD"
    std::string purchaseplaceName() const;                    // "LobbyScreen.CashShopDialog"

    // ---- Not in use yet

    // Without a wait, statistics or an event at the end; missing coins are bought in `classDialogCash`.
    void buyStuffPlainly(Purchase purchase);
    void buyStuffMultiplePlainly(std::vector<StuffShopModel::Wanted> items, PurchasePlace place, Done done,
                                 Cancelled cancelled);
    TypeKey classDialogCash;

    void buyForCashSMS(const PricepointVO& pricepoint);
    void buyPayerPromotion(const std::string& productId);
    void followCurrencyOf(MobilePricepointController& pricepoints);

    // The coin shop's sale: only the first time that it is switched on, and only before a first purchase.
    bool isSaleAvailable() const;
    void setIsSaleAvailable(bool isAvailable) { _isSaleAvailable = isAvailable && ++_salesCount <= 1; }

private:
    // A purchase for which the coins are short.
    struct Waiting {
        int64_t price;
        std::function<void()> buy;
        Cancelled cancelled;
    };

    void whenPaid(Waiting purchase, TypeKey coinShop); // at once, or when the coins have come
    void coinsChanged();
    void coinShopClosed();

    void placeOrder(const char* operation, std::string productId, Paid done,
                    const std::function<void(CashShopModel::OrderAnswered)>& openBox);
    void endOrder(int order, const Paid& done, bool isBought, bool isTimeOut);
    void give(const StoreOrder& order);
    void takeOpenPurchases();
    Mobile& mobile() const;

    SystemManager& _systemManager;
    MePlayerModel& _player;
    StuffShopModel _stuff;
    CashShopModel _cash;
    CashItemOrderController _orders;
    CashShopDialogHelper _opener;
    std::list<Waiting> _waiting;
    int _runningOrder = 0, _orderCount = 0; // the orders of this run are numbered from 1
    bool _isSaleAvailable = false;
    int _salesCount = 0;
    Listener _tableListener;
    std::vector<Listener> _listeners;
    Alive _alive;
};
