/*
 * Keeps a list of the shop's items that are on sale and a current place in it that wraps around at
 * both ends. Refreshing rebuilds the list and goes back to its start. Purchases are counted by
 * item name, and those counts take an item off sale once its quantity is used up.
 */
#include "shop/ShopSaleController.h"

#include "core/SystemManager.h"
#include "shop/ShopController.h"

#include <algorithm>

void ShopSaleController::refreshItems() {
    const StuffShopModel& shop = _systemManager.getController<ShopController>()->stuffShopModel();
    _items.clear();
    _current = 0;
    for (const auto* list : {&shop.boosterStuffItemVOArray(), &shop.serviceStuffItemVOArray(),
                             &shop.resourceStuffItemVOArray(), &shop.skillStuffItemVOArray()})
        std::ranges::copy_if(*list, std::back_inserter(_items),
                             [this](const StuffItem& item) { return isOnSale(item); });
    dispatch(DATA_CHANGED);
}

// Only sales based on quantity look at the count. With a quantity of 3, the item is on sale until
// three have been bought.
bool ShopSaleController::isOnSale(const StuffItem& item) const {
    if (!item->saleItemVO || !item->saleItemVO->isAvailable())
        return false;
    const auto bought = _bought.find(item->name);
    return !item->saleItemVO->isQuantityBased() || bought == _bought.end() ||
           bought->second < item->saleItemVO->quantity;
}

// Checks each item anew, because a sale may have ended since the list was built.
bool ShopSaleController::isSaleAvailable() const {
    return std::ranges::any_of(_items, [this](const StuffItem& item) { return isOnSale(item); });
}

StuffItem ShopSaleController::itemAt(int place) const {
    const int count = static_cast<int>(_items.size());
    // Adding the count allows steps backwards: with 5 items and the current one at 0, place -1
    // gives 4. The sum must not be negative.
    return count == 0 ? nullptr : _items[static_cast<size_t>((_current + place + count) % count)];
}

void ShopSaleController::move(int by) {
    if (_items.empty())
        return;
    const int count = static_cast<int>(_items.size());
    _current = (_current + by + count) % count;
    dispatch(DATA_CHANGED);
}

void ShopSaleController::buyCurrentItem(std::function<void()> done) {
    const StuffItem item = itemAt(0);
    if (!item)
        return done();
    _systemManager.getController<ShopController>()->buyStuff(
        {.item = item,
         .done = _alive.guard([this, item, done](const ServerAnswer& answer) {
             if (answer.ok())
                 ++_bought[item->name];
             // The count has just gone up, so this purchase may have been the last one allowed.
             // The list is rebuilt before the caller is told.
             if (!isOnSale(item))
                 refreshItems();
             done();
         }),
         .cancelled = done});
}
