// Sells turns of the wheel of fortune. What was paid for is owed to the player until the wheel has given a
// prize, and the prize until the server has handed it over, whatever happens to the dialog or the game.
#pragma once

#include "services/BillingService.h"

#include <vector>

class ShopController;
class SystemManager;
class WheelModel;

class WheelOfFortuneController : public EventDispatcher {
public:
    static constexpr const char* LOG = "WheelOfFortuneController";
    static constexpr int AVAILABLE_AFTER_LEVEL = 10;
    static constexpr Event<> PURCHASE_COMPLETE{"purchaseComplete"}; // a turn is owed now
    static constexpr Event<> PURCHASE_FAILED{"purchaseFailed"};

    // The shop and the wheel must be registered before.
    explicit WheelOfFortuneController(SystemManager& systemManager);

    bool isAvailable() const;
    // Mixes the prizes anew, and asks the server for the wheel's status and for a prize that it still owes.
    void updateModel();
    std::optional<PriceInfoVO> mobileWheelPriceVO() const;
    void purchaseRollWheel();
    bool givePlayerFreeSpin() const; // one is owed

private:
    void populateModel();
    void purchaseEnded(bool isBought);
    void playerCame();

    SystemManager& _systemManager;
    ShopController& _shop;
    WheelModel& _model;
    GameServerManager& _server;
    Listener _returnListener; // while the store sells a turn
    Hold _spinner;
    std::vector<Listener> _listeners;
    Alive _alive;
};
