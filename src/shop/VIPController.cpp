/*
 * Derives the player's VIP flag from the time when VIP runs out. update() runs at the start, every
 * second and at each change of the player, so the flag follows both the clock and a new expiry
 * time. The items on offer come from the shop's current table, and each lookup may find none.
 */
#include "shop/VIPController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/Timestamp.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"

#include <algorithm>
#include <climits>

VIPController::VIPController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _player(systemManager.getController<PlayerController>()->mePlayerModel()),
      _items(systemManager.getController<ShopController>()->stuffShopModel()) {
    _listeners.push_back(_player.on(MePlayerModel::CHANGE, [this] { update(); }));
    _listeners.push_back(systemManager.on(SystemManager::TIMER_EVERY_SECOND, [this] { update(); }));
    _itemsListener = _items.on(StuffShopModel::EVENT_CHANGE_SERVICE_LIST, [this] {
        Log::info("vipmodel", this, "VIPModel.setVIPDataFromServerConfig");
        // The listener stops itself, so the event is sent only for the first list of services that
        // comes after the start.
        _itemsListener.stop();
        dispatch(CONFIG_UPLOADED_FIRST);
    });
    systemManager.getController<MobileController>()->mobile().notifications().add(
        "push_vip_ended", [this] { return getRemainSeconds(); });
    update();
}

void VIPController::update() {
    const int seconds = getRemainSeconds();
    if (_player.isVIP() && seconds == 0)
        Log::log(LOG, this, "checkEndVIP", seconds);
    _player.setIsVIP(seconds > 0);
}

void VIPController::showVIPDialog() const {
    _systemManager.dialogManager()->show(BuyVip{});
}

void VIPController::completePurchase() {
    Log::log(LOG, this, "BaseVIPController.completePurchase");
    dispatch(VIP_PURCHASE_COMPLETE);
}

int VIPController::getRemainSeconds() const {
    // An expiry at 1000 read at 1060 gives 0, not -60, and one too far away for an int is cut to
    // INT_MAX before the cast.
    return static_cast<int>(std::clamp<int64_t>(_player.vipExpiresTime() - Timestamp::time(), 0, INT_MAX));
}

// A new player may try it for a few days.
StuffItem VIPController::getCurrentVIP() const {
    constexpr int SEVEN_DAYS = 604800;
    // Exactly 604800 seconds after registration, which is 7 times 86400, still counts as new.
    const bool isNew = _player.vipType() == 0 && _player.timeSinceRegistrationSec() <= SEVEN_DAYS;
    return isNew ? _items.getVIP3DayStuffItemVO() : _items.getVIP30DayStuffItemVO();
}

int VIPController::bonusTime() const {
    // The bonus comes from the 30-day item even for a VIP of 3 days.
    const StuffItem item = _items.getVIP30DayStuffItemVO();
    return item && _player.isVIP() ? item->vipBonusTime : 0;
}

int VIPController::bonusMoves() const {
    const StuffItem item = _items.getVIP30DayStuffItemVO();
    return item && _player.isVIP() ? item->vipBonusMoveCount : 0;
}
