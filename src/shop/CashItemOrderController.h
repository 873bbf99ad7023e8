// Puts into the player's save what they have paid for in the store.
#pragma once

#include <string>

struct StorePurchase;
class CashShopModel;
class StuffShopModel;
class SystemManager;

class CashItemOrderController {
public:
    CashItemOrderController(SystemManager& systemManager, const CashShopModel& packs,
                            const StuffShopModel& items)
        : _systemManager(systemManager),
          _packs(packs),
          _items(items) {}

    // True when the player has it now, or had it already: however often an order comes, it counts once.
    // False for a product that is not for the save, such as a turn of the wheel.
    bool onOrderCompleteSuccess(const StorePurchase& purchase) const;

private:
    SystemManager& _systemManager;
    const CashShopModel& _packs;
    const StuffShopModel& _items;
};
