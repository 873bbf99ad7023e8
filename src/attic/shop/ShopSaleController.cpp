/*
 * Gathers what is on sale into a ring of offers, shows a window of it and sells the current one.
 * The goods come from the paged shop's entries and from the table of items for coins, and they are
 * gathered again when an offer is sold out. The model owns the ring and the position in it, while
 * the controller runs the purchases and announces their start and end. Pointers to entries of the
 * ring are good only until the next gathering.
 */
#include "attic/shop/ShopSaleController.h"

#include "core/SystemManager.h"
#include "player/PlayerController.h"
#include "shop/ShopController.h"

#include <algorithm>

void ShopSaleDialogModel::setInitialItems(Items items) {
    _items = std::move(items);
    refresh();
}

void ShopSaleDialogModel::showFrom(size_t first) {
    // Any position is brought into the ring: with 5 items, 7 becomes 2. An empty ring must be
    // caught first, as the remainder by zero is undefined.
    _first = _items.empty() ? 0 : first % _items.size();
    dispatch(DATA_CHANGED);
}

ShopSaleDialogModel::Items ShopSaleDialogModel::itemsDataProvider() const {
    if (!isCanShift())
        return _items;
    Items window;
    // The window runs over the end of the ring: from position 4 of 5 items, the places 0, 1 and 2
    // take the items 4, 0 and 1.
    for (int place = 0; place < itemsCount; ++place)
        window.push_back(_items[(_first + place) % _items.size()]);
    return window;
}

const ShopSaleItemData* ShopSaleDialogModel::currentItem() const {
    // The current offer is the window's second place, not its first. With a single item the
    // remainder leads back to that item.
    return _items.empty() ? nullptr : &_items[(_first + 1) % _items.size()];
}

ShopSaleController::ShopSaleController(SystemManager& systemManager,
                                       UpdatedCashShopDialogController& pagedShop)
    : _systemManager(systemManager),
      _pagedShop(pagedShop) {
    _friendsListener = systemManager.getController<PlayerController>()->on(
        PlayerController::CREATE_SHORTED_FRIENDS_LIST, [this] {
            _friendsListener.stop();
            refreshItems();
        });
}

void ShopSaleController::refreshItems() {
    // The paged shop must be refreshed first, because gather() reads its entries.
    _pagedShop.refreshItems();
    gather();
}

void ShopSaleController::gather() {
    const auto isOnSale = [](const auto& goods) {
        return goods && goods->saleItemVO && goods->saleItemVO->isAvailable();
    };
    ShopSaleDialogModel::Items items;
    // Packs for money come first in the ring. Each entry gets either cashItemData or stuffItemVO,
    // and buyCurrentItem() relies on one of them being set.
    for (const UpdatedCashItemData& entry : _pagedShop.model().initialItems())
        if (isOnSale(entry.cashItem))
            items.push_back({.cashItemData = entry});
    const StuffShopModel& shop = _systemManager.getController<ShopController>()->stuffShopModel();
    for (const auto* list : {&shop.boosterStuffItemVOArray(), &shop.serviceStuffItemVOArray(),
                             &shop.resourceStuffItemVOArray(), &shop.skillStuffItemVOArray()})
        for (const StuffItem& item : *list)
            if (isOnSale(item))
                items.push_back({.stuffItemVO = item});
    _model.setInitialItems(std::move(items));
    // Set before the event, so that its listeners find the controller ready.
    _isReady = true;
    dispatch(READY);
}

bool ShopSaleController::isSaleAvailable(bool includeCoinItems) const {
    return std::ranges::any_of(_model.initialItems(), [includeCoinItems](const ShopSaleItemData& entry) {
        // With false only packs for money count, with true also the items sold for coins. The sale
        // is asked again, as it may have ended since the ring was gathered.
        return (entry.cashItemData || includeCoinItems) && entry.sale().isAvailable();
    });
}

void ShopSaleController::buyCurrentItem() {
    const ShopSaleItemData* offer = _model.currentItem();
    if (offer && offer->stuffItemVO)
        buyForCoins(offer->stuffItemVO);
    else if (offer)
        buyForReal(*offer->cashItemData->cashItem);
}

void ShopSaleController::buyForCoins(StuffItem item) {
    dispatch(PURCHASE_START);
    // The callback keeps the item itself, so the right sale is counted even if the ring has moved
    // on before the server answers. Both ways out send PURCHASE_END, so a listener that waits
    // after PURCHASE_START is released.
    _systemManager.getController<ShopController>()->buyStuff(
        {.item = item,
         .done = _alive.guard([this, item](const ServerAnswer& answer) {
             countPurchase(answer.ok() && item->saleItemVO ? &*item->saleItemVO : nullptr);
             dispatch(PURCHASE_END);
         }),
         .cancelled = _alive.guard([this] { dispatch(PURCHASE_END); })});
}

// An offer that is sold out leaves the ring.
void ShopSaleController::countPurchase(const SaleItemVO* sale) {
    if (!sale)
        return;
    sale->countPurchase();
    // The quantity is looked at after the purchase is counted. gather() replaces the ring's
    // entries, so the sale must not be used after it.
    if (sale->quantity == 0)
        gather();
}

void ShopSaleController::addShopListeners() {
    const auto ended = [this](bool isBought) {
        removeShopListeners();
        // The store's event names no item here, so the purchase is counted for the offer that is
        // current when it arrives. The counting comes before PURCHASE_END, whose listeners then
        // see the renewed ring.
        if (isBought && _model.currentItem())
            countPurchase(&_model.currentItem()->sale());
        dispatch(PURCHASE_END);
    };
    ShopController& shop = *_systemManager.getController<ShopController>();
    // Takes away an earlier pair first, so that calling this twice doesn't count one purchase
    // twice.
    removeShopListeners();
    _storeListeners.push_back(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_SUCCESS, [=] { ended(true); }));
    _storeListeners.push_back(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_CANCEL, [=] { ended(false); }));
}
