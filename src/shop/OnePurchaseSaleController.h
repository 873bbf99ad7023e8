// The starter pack: coins and two boosters of each kind, sold once to whoever has come a little way.
#pragma once

#include "shop/CashShopModel.h"

class ShopController;
class SystemManager;

class OnePurchaseSaleController : public EventDispatcher {
public:
    static constexpr int AVAILABLE_AFTER_LEVEL = 9;
    // It was bought, or the server has sent its packs.
    static constexpr Event<> UPDATED_SALE_DATA{"updatedSaleData"};

    // The shop must be registered before.
    explicit OnePurchaseSaleController(SystemManager& systemManager);

    bool isAvailable() const;
    bool isAlreadyPurchased() const;
    void purchaseItem();

private:
    SystemManager& _systemManager;
    ShopController& _shop;
    Listener _packsListener, _orderListener;
};
