// Everything that is bought goes through here. Where the coins don't reach, the coin shop opens, and the
// purchase goes on once they do:
//
//     shop->buyStuff({.item = shop->stuffShopModel().getLifeStuffItemVO(),
//                     .done = forView([this](const ServerAnswer& answer) { ... }),
//                     .cancelled = forView([this] { ... })});
#pragma once

#include "shop/StuffShopModel.h"

#include <memory>

class DialogManager;
class MePlayerModel;

class ShopController : public EventDispatcher {
public:
    static constexpr const char* LOG = "baseshopcontroller";
    // The server has answered, or the player has closed the coin shop without buying.
    static constexpr Event<> PURCHASE_FOR_INAPP_CASH_SUCCESS{"purchaseForInappCashSuccess"},
        PURCHASE_FOR_INAPP_CASH_CANCEL{"purchaseForInappCashCancel"};

    // The player and the server's connection must be registered before.
    explicit ShopController(SystemManager& systemManager);
    ~ShopController() override;

    StuffShopModel& stuffShopModel() { return _stuff; }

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

    // `closed` is called once, when the player leaves it.
    void showCashShop(std::function<void()> closed = nullptr);
    void hideCashShop();

private:
    struct Waiting;

    // At once, or when the coins have come.
    void whenPaid(int64_t price, std::function<void()> buy, Cancelled cancelled);
    void end(const Waiting& waiting);

    SystemManager& _systemManager;
    MePlayerModel& _player;
    StuffShopModel _stuff;
    std::vector<std::shared_ptr<Waiting>> _waiting;
    Listener _shopListener;
    std::vector<std::function<void()>> _closed;
    Alive _alive;
};
