// The starter pack: coins and two boosters of each kind, sold once to whoever has come a little way.
#pragma once

#include "shop/CashShopModel.h"

class ShopController;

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

    // The server's record of the pack. Nothing uses it yet: the prices that are shown are the store's.
    int cashItemID() const { return _cashItemID; } // -1 without one
    const CashShopModel::Pack& cashItem() const { return _cashItem; }
    double getPackPrice() const { return _cashItem ? _cashItem->price() : 0; }
    double getPackOldPrice() const { return _cashItem ? _cashItem->oldPrice() : 0; }
    std::string getPackCurrency() const { return _cashItem ? _cashItem->currencyType() : ""; }

private:
    void packsUpdated();

    SystemManager& _systemManager;
    ShopController& _shop;
    int _cashItemID = -1;
    CashShopModel::Pack _cashItem;
    Listener _packsListener, _orderListener;
};
