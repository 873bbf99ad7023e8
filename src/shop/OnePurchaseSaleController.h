// The starter pack: coins and two boosters of each kind, sold once to whoever has come a little way.
#pragma once

#include "platform/basics/Event.h"

class SystemManager;

class OnePurchaseSaleController : public EventDispatcher {
public:
    static constexpr int AVAILABLE_AFTER_LEVEL = 9;
    static constexpr Event<> UPDATED_SALE_DATA{"updatedSaleData"}; // it was bought

    // The shop must be registered before.
    explicit OnePurchaseSaleController(SystemManager& systemManager) : _systemManager(systemManager) {}

    bool isAvailable() const;        // and there is a store to buy it from
    bool isAlreadyPurchased() const; // the player's save knows
    void purchaseItem();

private:
    SystemManager& _systemManager;
    Alive _alive;
};
