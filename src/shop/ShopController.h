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

#include "services/BillingService.h"
#include "shop/CashItemOrderController.h"
#include "shop/CashShopDialogHelper.h"
#include "shop/CashShopModel.h"
#include "shop/StuffShopModel.h"

#include <list>

class MePlayerModel;
class Mobile;

class ShopController : public EventDispatcher {
public:
    static constexpr const char* LOG = "baseshopcontroller";
    // The server has answered, or the player has closed the coin shop without buying.
    static constexpr Event<> PURCHASE_FOR_INAPP_CASH_SUCCESS{"purchaseForInappCashSuccess"},
        PURCHASE_FOR_INAPP_CASH_CANCEL{"purchaseForInappCashCancel"};
    // A purchase for real money. What it gives is in the save before its success is told.
    static constexpr Event<> PURCHASE_FOR_REAL_CASH_BEGIN{"purchaseForCashBegin"},
        PURCHASE_FOR_REAL_CASH_SUCCESS{"purchaseForCashSuccess"};
    static constexpr Event<bool> PURCHASE_FOR_REAL_CASH_CANCEL{"purchaseForCashCancel"}; // true: too slow
    // Every order that the player has got, also late or from an earlier run. Each is told once.
    static constexpr Event<StoreOrder> ORDER_PAID{"orderPaid"};

    // The player, the server's connection and the phone must be registered before.
    explicit ShopController(SystemManager& systemManager);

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
    void buyStuff(Purchase purchase);
    void buyStuffMultiple(Basket basket);
    void showCashShop();

    // A purchase for which the coins may be short. It is made at once, or when that coin shop has sold them.
    struct Waiting {
        std::vector<StuffShopModel::Wanted> items;
        std::function<void(Done)> buy;
        Done done;
        Cancelled cancelled;
        int64_t price = 0; // that the player has agreed to
    };
    void whenAffordable(Waiting purchase, TypeKey coinShop);
    void logPurchase(const std::vector<StuffShopModel::Wanted>& items, int64_t price,
                     const ServerAnswer& answer) const;

    // ---- For money

    // The player is told why a purchase fails. `done` is called once; if the store sells after a time-out,
    // only ORDER_PAID tells of it.
    using Paid = std::function<void(bool isBought)>;
    void buyCoinsForCash(const std::string& productId, Paid done = nullptr); // its goods go into the save
    void buyForCash(const std::string& productId, Paid done = nullptr);      // its goods too
    // In any box that takes orders. Both of the above open the store's.
    using OrderBox = std::function<void(CashShopModel::OrderAnswered)>;
    void placeOrder(const char* operation, const std::string& productId, Paid done, const OrderBox& openBox);
    bool processPurchase() const { return _runningOrder != 0; }
    std::string storePrice(std::string_view productId) const; // "0.99USD"
    std::string purchaseplaceName() const;                    // "LobbyScreen.CashShopDialog"

private:
    Mobile& mobile() const;
    GameServerManager& server() const;

    void coinsChanged();
    void buyWaiting(const Waiting& purchase);
    void cancelWaiting(); // the coin shop has closed, or somebody else plays

    void orderInStore(const char* operation, const std::string& productId, Paid done);
    void endOrder(int order, const Paid& done, bool isBought, bool isTimeOut);
    bool give(const StoreOrder& order);
    void returned(); // to the game, from another program
    void takeOpenPurchases();

    SystemManager& _systemManager;
    MePlayerModel& _player;
    StuffShopModel _stuff;
    CashShopDialogHelper _opener;
    CashShopModel _cash;
    CashItemOrderController _orders;
    std::list<Waiting> _waiting;
    bool _isBuyingForWaiting = false; // its answer tells whether the coins reach for the next one as well
    int _runningOrder = 0, _orderCount = 0; // the orders of this run are numbered from 1
    Listener _tableListener;
    std::vector<Listener> _listeners;
    Alive _alive;
};
