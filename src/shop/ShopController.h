// Everything that is bought goes through here. Where the coins don't reach, the coin shop opens, and the
// purchase goes on once they do:
//
//     shop->buyStuff({.item = shop->stuffShopModel().getLifeStuffItemVO(),
//                     .done = forView([this](const ServerAnswer& answer) { ... }),
//                     .cancelled = forView([this] { ... })});
//
// And what costs real money:
//
//     shop->buyForCash("coins_pack_135", forView([this](bool isBought) { ... }));
#pragma once

#include "services/BillingService.h"
#include "shop/CashItemOrderController.h"
#include "shop/CashShopModel.h"
#include "shop/StuffShopModel.h"

#include <memory>

class DialogManager;
class MePlayerModel;
class Mobile;

class ShopController : public EventDispatcher {
public:
    static constexpr const char* LOG = "baseshopcontroller";
    // The server has answered, or the player has closed the coin shop without buying.
    static constexpr Event<> PURCHASE_FOR_INAPP_CASH_SUCCESS{"purchaseForInappCashSuccess"},
        PURCHASE_FOR_INAPP_CASH_CANCEL{"purchaseForInappCashCancel"};
    // A purchase for real money. What it gives is in the save before the second one.
    static constexpr Event<> PURCHASE_FOR_REAL_CASH_BEGIN{"purchaseForCashBegin"},
        PURCHASE_FOR_REAL_CASH_SUCCESS{"purchaseForCashSuccess"};
    static constexpr Event<bool> PURCHASE_FOR_REAL_CASH_CANCEL{"purchaseForCashCancel"}; // true: too slow

    // The player and the server's connection must be registered before.
    explicit ShopController(SystemManager& systemManager);
    ~ShopController() override;

    StuffShopModel& stuffShopModel() { return _stuff; }
    CashShopModel& cashShopModel() { return _cash; }
    BillingService& billing();

    // One of both is called, once. An answer may be an error.
    using Done = StuffShopModel::Done;
    using Cancelled = std::function<void()>;
    struct Purchase {
        StuffItem item;
        int count = 1;
        PurchasePlace place = PurchasePlace::GENERAL;
        Done done = nullptr;
        Cancelled cancelled = nullptr;
    };
    void buyStuff(Purchase purchase);
    void buyStuffMultiple(std::vector<StuffShopModel::Wanted> items, PurchasePlace place, Done done = nullptr,
                          Cancelled cancelled = nullptr);

    // A product of the store, one at a time. `done` is called once. The player is told why it fails.
    using Paid = std::function<void(bool isBought)>;
    void buyForCash(const std::string& productId, Paid done = nullptr);
    bool processPurchase() const { return _payment != nullptr; }
    void tellProblem(StoreProblem problem);

    // `closed` is called once, when the player leaves it.
    void showCashShop(std::function<void()> closed = nullptr);
    void hideCashShop();

private:
    struct Waiting;
    struct Payment;

    // At once, or when the coins have come.
    void whenPaid(int64_t price, std::function<void()> buy, Cancelled cancelled);
    void end(const Waiting& waiting);
    void track(const StuffItemVO& item);

    void endPayment(bool isBought, bool isTimeOut = false);
    void takeOpenPurchases();
    Mobile& mobile() const;

    SystemManager& _systemManager;
    MePlayerModel& _player;
    StuffShopModel _stuff;
    CashShopModel _cash;
    CashItemOrderController _orders;
    std::shared_ptr<Payment> _payment; // the one under way
    Listener _internetListener, _loginListener;
    std::vector<std::shared_ptr<Waiting>> _waiting;
    Listener _shopListener;
    std::vector<std::function<void()>> _closed;
    Alive _alive;
};
