/*
 * Offers the starter pack and tells listeners when the offer may have changed. It keeps no state
 * of the sale itself: the level comes from the player and the purchase from the server's save, so
 * both are read anew at each question. The order goes through the shop.
 */
#include "shop/OnePurchaseSaleController.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"

OnePurchaseSaleController::OnePurchaseSaleController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _shop(*systemManager.getController<ShopController>()) {
    _packsListener =
        _shop.cashShopModel().on(CashShopModel::PACKS_DATA_UPDATED, [this] { dispatch(UPDATED_SALE_DATA); });
    // ORDER_PAID tells of other products too, so those are left out here.
    _orderListener = _shop.on(ShopController::ORDER_PAID, [this](const StoreOrder& order) {
        if (order.productId == StoreProducts::STARTER_PACK)
            dispatch(UPDATED_SALE_DATA);
    });
}

bool OnePurchaseSaleController::isAvailable() const {
    // The comparison is strict: level 9 is still too low, and level 10 is the first that sees the
    // offer.
    return _systemManager.getController<PlayerController>()->mePlayerModel().level() >
               AVAILABLE_AFTER_LEVEL &&
           !isAlreadyPurchased();
}

bool OnePurchaseSaleController::isAlreadyPurchased() const {
    auto& server = _systemManager.getController<ServerConnection>()->gameServerManager();
    return ObjectUtil::integer(server.getOfflineSave(), saveSections::STARTER_PACK) == 1;
}

void OnePurchaseSaleController::purchaseItem() {
    _shop.buyCoinsForCash(StoreProducts::STARTER_PACK);
}
