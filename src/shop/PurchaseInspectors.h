// What ends the wait for a purchase.
#pragma once

#include "services/OperationInspectors.h"

class ShopController;

// For coins: the game server must answer.
class InappPurchseOperationInspector : public BaseOperationInspector {
public:
    InappPurchseOperationInspector(SystemManager& systemManager, Mobile& mobile, ShopController& shop)
        : BaseOperationInspector(systemManager, mobile),
          _shop(shop) {}

private:
    void listen() override;

    ShopController& _shop;
};

// For money: the store must sell, and the game server must confirm it.
class RealPurchseOperationInspector : public BaseOperationInspector {
public:
    RealPurchseOperationInspector(SystemManager& systemManager, Mobile& mobile, ShopController& shop)
        : BaseOperationInspector(systemManager, mobile),
          _shop(shop) {}

private:
    std::optional<WaitStatus> refusal() const override;
    void listen() override;
    WaitStatus statusWhenLate() const override;

    ShopController& _shop;
    bool _isPaid = false;
};
