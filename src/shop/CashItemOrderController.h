// Puts into the player's save what they have paid for in the store.
#pragma once

#include "platform/basics/Event.h"

#include <string>

class CashShopModel;
class SaveEditor;
class StuffShopModel;
class SystemManager;
struct BonusCashItemVO;

struct StoreOrder {
    std::string productId;
    std::string key; // tells it from every other order
};

class CashItemOrderController {
public:
    static constexpr const char* LOG = "CashItemOrderController";

    CashItemOrderController(SystemManager& systemManager, const CashShopModel& packs,
                            const StuffShopModel& items)
        : _systemManager(systemManager),
          _packs(packs),
          _items(items) {}

    // However often an order comes, it counts once. A product without coins, such as a turn of the wheel, is
    // not for the save.
    void onOrderCompleteSuccess(const StoreOrder& order);

private:
    void addBonus(const BonusCashItemVO& bonus, SaveEditor& save) const;

    SystemManager& _systemManager;
    const CashShopModel& _packs;
    const StuffShopModel& _items;
    Listener _syncListener; // until the game server has taken the save with the order
};
