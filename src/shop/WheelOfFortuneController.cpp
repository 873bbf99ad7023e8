#include "shop/WheelOfFortuneController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "shop/ShopController.h"
#include "shop/WheelModel.h"

#include <nlohmann/json.hpp>

static constexpr const char *PRODUCT = "wheel", *OWED = "owed";

WheelOfFortuneController::WheelOfFortuneController(SystemManager& systemManager)
    : _player(systemManager.getController<PlayerController>()->mePlayerModel()),
      _shop(*systemManager.getController<ShopController>()),
      _store(Machine::current().store.group("wheel")) {
    _prizeListener = systemManager.getModel<WheelModel>()->on(WheelModel::ROLL_WHEEL_SUCCESS,
                                                              [this] { setGivePlayerFreeSpin(false); });
}

bool WheelOfFortuneController::isAvailable() const {
    return _player.level() > AVAILABLE_AFTER_LEVEL;
}

std::optional<PriceInfoVO> WheelOfFortuneController::mobileWheelPriceVO() const {
    auto price = _shop.billing().getProductPrice(PRODUCT);
    if (!price)
        Log::error(LOG, "Cannot get the currency for wheel price");
    return price;
}

void WheelOfFortuneController::purchaseRollWheel(std::function<void(bool isBought)> done) {
    _shop.buyForCash(PRODUCT, _alive.guard([this, done = std::move(done)](bool isBought) {
        if (isBought)
            setGivePlayerFreeSpin(true);
        done(isBought);
    }));
}

bool WheelOfFortuneController::givePlayerFreeSpin() const {
    return _store.get(OWED) == true;
}

void WheelOfFortuneController::setGivePlayerFreeSpin(bool isOwed) {
    if (isOwed == givePlayerFreeSpin())
        return;
    _store.set(OWED, isOwed);
    _store.flush();
}
