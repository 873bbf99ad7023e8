// Puts into the player's save what they have paid for in the store.
#pragma once

#include "server/SaveBook.h"

#include <string>
#include <vector>

class CashShopModel;
class StuffShopModel;
class SystemManager;
struct BonusCashItemVO;

struct StoreOrder {
    std::string productId;
    std::string key; // tells it from every other order
    PlayerID buyer;
};

class CashItemOrderController {
public:
    static constexpr const char* LOG = "CashItemOrderController";

    CashItemOrderController(SystemManager& systemManager, const CashShopModel& packs,
                            const StuffShopModel& items)
        : _systemManager(systemManager),
          _packs(packs),
          _items(items) {}

    // What comes with a product now is the buyer's, also if the order is only given in a later run.
    void promise(const std::string& productId) const;
    // However often an order comes, it counts once, and for whoever has bought it. False when it could not be
    // written down.
    bool onOrderCompleteSuccess(const StoreOrder& order);

private:
    std::vector<BonusCashItemVO> bonusesOf(const std::string& productId) const;
    void addBonus(const BonusCashItemVO& bonus, SaveEditor& save) const;

    SystemManager& _systemManager;
    const CashShopModel& _packs;
    const StuffShopModel& _items;
};
