// All that costs less for some time, one beside the other in a ring. The one in the middle can be bought.
#pragma once

#include "attic/shop/UpdatedCashShopDialogController.h"
#include "shop/StuffItemVO.h"

// One offer: either a pack of the store or an item for coins.
struct ShopSaleItemData {
    std::optional<UpdatedCashItemData> cashItemData;
    StuffItem stuffItemVO;

    const SaleItemVO& sale() const {
        return stuffItemVO ? *stuffItemVO->saleItemVO : *cashItemData->cashItem->saleItemVO;
    }
    bool operator==(const ShopSaleItemData&) const = default;
};

class ShopSaleDialogModel : public EventDispatcher {
public:
    static constexpr Event<> DATA_CHANGED{"dataChanged"};
    using Items = std::vector<ShopSaleItemData>;

    int itemsCount = 3; // in sight

    const Items& initialItems() const { return _items; }
    void setInitialItems(Items items);
    void refresh() { showFrom(0); }
    int displayItemIndex() const { return static_cast<int>(_first); }

    Items itemsDataProvider() const;             // those in sight, from left to right
    const ShopSaleItemData* currentItem() const; // none where nothing is on sale
    void nextItem() { showFrom(_first + 1); }
    void previousItem() { showFrom(_first + _items.size() - 1); }
    bool isCanShift() const { return _items.size() > 1; }

private:
    void showFrom(size_t first);

    Items _items;
    size_t _first = 0;
};

class ShopSaleController : public EventDispatcher {
public:
    static constexpr Event<> READY{"ready"}, PURCHASE_START{"purchaseStart"}, PURCHASE_END{"purchaseEnd"};

    ShopSaleController(SystemManager& systemManager, UpdatedCashShopDialogController& pagedShop);

    ShopSaleDialogModel& model() { return _model; }
    bool isReady() const { return _isReady; }
    void refreshItems(); // has the paged shop build its entries, and gathers
    void gather();       // looks what is on sale now
    bool isSaleAvailable(bool includeCoinItems = true) const;
    void buyCurrentItem();
    void buyForCoins(StuffItem item);
    void buyForReal(const CashItemVO&) {} // A pack of the store is only shown here, and not sold.

    // Takes the store's next answer for a purchase of the offer in the middle.
    void addShopListeners();
    void removeShopListeners() { _storeListeners.clear(); }

private:
    void countPurchase(const SaleItemVO* sale);

    SystemManager& _systemManager;
    UpdatedCashShopDialogController& _pagedShop;
    ShopSaleDialogModel _model;
    bool _isReady = false;
    Listener _friendsListener;
    std::vector<Listener> _storeListeners;
    Alive _alive;
};
