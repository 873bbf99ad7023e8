#include "shop/OnePurchaseSaleController.h"

#include "core/ObjectUtil.h"
#include "core/SystemManager.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "shop/ShopController.h"

bool OnePurchaseSaleController::isAvailable() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel().level() >
               AVAILABLE_AFTER_LEVEL &&
           !isAlreadyPurchased() && !_systemManager.getController<ShopController>()->billing().problem();
}

bool OnePurchaseSaleController::isAlreadyPurchased() const {
    auto& server = _systemManager.getController<ServerConnection>()->gameServerManager();
    return ObjectUtil::integer(server.getOfflineSave(), BillingService::STARTER_PACK) == 1;
}

void OnePurchaseSaleController::purchaseItem() {
    _systemManager.getController<ShopController>()->buyForCash(BillingService::STARTER_PACK,
                                                               _alive.guard([this](bool isBought) {
                                                                   if (isBought)
                                                                       dispatch(UPDATED_SALE_DATA);
                                                               }));
}
