// Sells turns of the wheel of fortune. What was paid for is owed to the player until the wheel has given a
// prize, whatever happens to the dialog or the game meanwhile.
#pragma once

#include "services/BillingService.h"

#include <functional>

class MePlayerModel;
class ShopController;
class SystemManager;
class ValueGroup;

class WheelOfFortuneController {
public:
    static constexpr const char* LOG = "WheelOfFortuneController";
    static constexpr int AVAILABLE_AFTER_LEVEL = 10;

    // The shop and the wheel must be registered before.
    explicit WheelOfFortuneController(SystemManager& systemManager);

    bool isAvailable() const;
    std::optional<PriceInfoVO> mobileWheelPriceVO() const; // none where the store doesn't know it
    void purchaseRollWheel(std::function<void(bool isBought)> done);
    bool givePlayerFreeSpin() const; // one is owed

private:
    void setGivePlayerFreeSpin(bool isOwed);

    const MePlayerModel& _player;
    ShopController& _shop;
    ValueGroup& _store;
    Listener _prizeListener;
    Alive _alive;
};
