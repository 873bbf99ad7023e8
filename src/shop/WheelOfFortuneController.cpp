#include "shop/WheelOfFortuneController.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"
#include "shop/WheelModel.h"

#include <nlohmann/json.hpp>

static constexpr const char *OWED_ORDERS = "owed_orders", *UNCLAIMED = "unclaimed";

static Json owedOrders(const ValueGroup& store) {
    return store.get(OWED_ORDERS).is_array() ? store.get(OWED_ORDERS) : Json::array();
}

WheelOfFortuneController::WheelOfFortuneController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _shop(*systemManager.getController<ShopController>()),
      _model(*systemManager.getModel<WheelModel>()),
      _store(Machine::current().store.group("wheel")) {
    _listeners.push_back(_shop.on(ShopController::ORDER_PAID, [this](const StoreOrder& order) {
        if (order.productId == StoreProducts::WHEEL)
            spinPaid(order.key);
    }));
    _listeners.push_back(_model.on(WheelModel::ROLL_WHEEL_SUCCESS, [this] { rolled(); }));
    _listeners.push_back(_model.on(WheelModel::ROLL_WHEEL_FAILED, [this] { _isOwedSpinAsked = false; }));
    _listeners.push_back(
        _model.on(WheelModel::PRIZE_TAKEN, [this] { setPrizeUnclaimed(_model.prize().has_value()); }));

    // The last run may have ended while the wheel was turning.
    auto& phone = *systemManager.getController<MobileController>();
    _listeners.push_back(phone.on(Mobile::MOBILE_AUTHORIZED, [this, &mobile = phone.mobile()] {
        if (_store.get(UNCLAIMED) == true && !_model.prizeAtOffline() && mobile.isInSocialNetwork())
            _model.askForPrize();
    }));
}

bool WheelOfFortuneController::isAvailable() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel().level() > AVAILABLE_AFTER_LEVEL;
}

void WheelOfFortuneController::purchaseRollWheel() {
    _shop.buyForCash(StoreProducts::WHEEL, _alive.guard([this](bool isBought) {
        if (!isBought)
            dispatch(PURCHASE_FAILED);
    }));
}

void WheelOfFortuneController::spinPaid(const std::string& orderKey) {
    Json orders = owedOrders(_store);
    if (std::ranges::find(orders, Json(orderKey)) == orders.end())
        orders.push_back(orderKey);
    _store.set(OWED_ORDERS, std::move(orders));
    _store.flush();
    dispatch(PURCHASE_COMPLETE);
}

bool WheelOfFortuneController::givePlayerFreeSpin() const {
    return !owedOrders(_store).empty();
}

void WheelOfFortuneController::rollOwedSpin() {
    if (!std::exchange(_isOwedSpinAsked, true))
        _model.rollWheel();
}

// A prize that comes when the player has left the wheel is taken for them.
void WheelOfFortuneController::rolled() {
    if (Json orders = owedOrders(_store); std::exchange(_isOwedSpinAsked, false) && !orders.empty()) {
        orders.erase(0);
        _store.set(OWED_ORDERS, std::move(orders));
    }
    setPrizeUnclaimed(true);
    _systemManager.clock().call(0, _alive.guard([this] {
        if (!_model.isRolledNow())
            _model.takePrize();
    }));
}

void WheelOfFortuneController::setPrizeUnclaimed(bool isUnclaimed) {
    _store.set(UNCLAIMED, isUnclaimed);
    _store.flush();
}
