#include "shop/WheelOfFortuneController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"
#include "shop/WheelModel.h"

#include <nlohmann/json.hpp>

namespace {

constexpr const char *BOW = "booster_1_1", *VIP = "service_4_1";

// The store keeps the orders that were paid, how many of their turns are owed, and whether a prize waits.
constexpr const char *PAID_ORDERS = "paid_orders", *OWED_SPINS = "owed_spins", *UNCLAIMED = "unclaimed";

int owedSpins(const ValueGroup& store) {
    return store.get(OWED_SPINS).is_number_integer() ? std::max(0, store.get(OWED_SPINS).get<int>()) : 0;
}

}

WheelOfFortuneController::WheelOfFortuneController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _shop(*systemManager.getController<ShopController>()),
      _model(*systemManager.getModel<WheelModel>()),
      _store(Machine::current().store.group("wheel")) {
    populateModel();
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

void WheelOfFortuneController::populateModel() {
    constexpr WheelItemData SECTORS[] = {
        {"ImageBow", BOW},
        {"ImageMirror", "booster_2_1"},
        {"ImageLamp", "booster_3_1"},
        {"ImageVip", VIP},
        {"ImageThirtyCoin", "coins_1_30"},
        {"ImageSixtyCoin", "coins_15_60"},
        {"ImageHundredCoin", "coins_2_100"},
        {"ImageThousandCoin", "coins_16_1000"},
    };
    for (const WheelItemData& sector : SECTORS)
        _model.addItem(sector);
}

// However the prizes are mixed, the bow stands right after the VIP ticket.
void WheelOfFortuneController::updateModel() {
    _model.randomizeItems();
    _model.makeStrictItemsSequenceByItemTypes({VIP, BOW});
    _model.getWheelStatus();
}

std::optional<PriceInfoVO> WheelOfFortuneController::mobileWheelPriceVO() const {
    auto price = _shop.billing().getProductPrice(StoreProducts::WHEEL);
    if (!price)
        Log::error(LOG, this, "Cannot get the currency for wheel price");
    return price;
}

bool WheelOfFortuneController::isAvailable() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel().level() > AVAILABLE_AFTER_LEVEL;
}

void WheelOfFortuneController::purchaseRollWheel() {
    Log::log(LOG, this, "the player buys a turn");
    // Whoever comes back from the store's screen sees that the game is still waiting for its answer.
    _returnListener = _systemManager.stage()->on(Stage::ACTIVATED, [this] {
        _spinner = _systemManager.spinnerManager()->showInternetLoading("a turn of the wheel");
    });
    _shop.buyForCash(StoreProducts::WHEEL, _alive.guard([this](bool isBought) { purchaseEnded(isBought); }));
}

void WheelOfFortuneController::purchaseEnded(bool isBought) {
    _returnListener.stop();
    _spinner.reset();
    if (isBought)
        return;
    dispatch(PURCHASE_FAILED);
    // A player who is offline learns why it failed.
    _systemManager.getController<MobileController>()
        ->mobile()
        .slowOperations()
        .tryConnectionShowFailDialogOrCallback([] {});
}

// The store tells of an order again in the next run where it has not heard that the order was given.
void WheelOfFortuneController::spinPaid(const std::string& orderKey) {
    constexpr size_t REMEMBERED = 50;
    Json orders = _store.get(PAID_ORDERS).is_array() ? _store.get(PAID_ORDERS) : Json::array();
    if (std::ranges::find(orders, Json(orderKey)) != orders.end())
        return;
    orders.push_back(orderKey);
    if (orders.size() > REMEMBERED)
        orders.erase(0);
    _store.set(PAID_ORDERS, std::move(orders));
    _store.set(OWED_SPINS, int64_t{owedSpins(_store)} + 1);
    _store.flush();
    dispatch(PURCHASE_COMPLETE);
}

bool WheelOfFortuneController::givePlayerFreeSpin() const {
    return owedSpins(_store) > 0;
}

void WheelOfFortuneController::rollOwedSpin() {
    if (!std::exchange(_isOwedSpinAsked, true))
        _model.rollWheel();
}

// A prize that comes when the player has left the wheel is taken for them.
void WheelOfFortuneController::rolled() {
    if (std::exchange(_isOwedSpinAsked, false))
        _store.set(OWED_SPINS, owedSpins(_store) - 1);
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
