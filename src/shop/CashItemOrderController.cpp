#include "shop/CashItemOrderController.h"

#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "core/SystemManager.h"
#include "platform/basics/Codec.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"
#include "services/BillingService.h"
#include "shop/CashShopModel.h"
#include "shop/StuffShopModel.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace {

// Some purchases, such as presents of the store, have no number.
std::string keyOf(const StorePurchase& purchase) {
    return purchase.orderId.empty() ? md5(purchase.receipt) : purchase.orderId;
}

}

bool CashItemOrderController::onOrderCompleteSuccess(const StorePurchase& purchase) const {
    const auto product =
        std::ranges::find(BillingService::products(), purchase.productId, &StoreProductVO::id);
    if (product == BillingService::products().end() || product->coins == 0)
        return false;

    _systemManager.getController<ServerConnection>()->gameServerManager().change([&](SaveEditor& save) {
        if (!save.addOrder(keyOf(purchase)))
            return;
        Log::log("CashItemOrderController", "onOrderComplete --> packName:", purchase.productId);
        save.addUnsentCoins(product->coins);
        for (const BonusCashItemVO& bonus : _packs.getRealPackBunusByPack(purchase.productId)) {
            if (bonus.isCoinsBonus())
                save.addUnsentCoins(std::max(0, bonus.bonusCount));
            else if (bonus.bonusType == BonusCashItemVO::SERVICE)
                if (const StuffItem item = _items.getStuffItemVOByIDFromArrayByType(
                        std::atoi(bonus.bonusId.c_str()), StuffItemVO::TYPE_SERVICE))
                    save.addEndlessLives(item->durationSec);
        }
        if (purchase.productId == BillingService::STARTER_PACK) {
            for (int id = 1; id <= 3; ++id)
                save.addBoosters(id, 2);
            save.sections()["starter_pack"] = 1;
        }
        save.profile()["paid"] = int64_t{ObjectUtil::integer(save.profile(), "paid")} + 1;
    });
    _systemManager.getController<PlayerController>()->dispatchMeUpdated();
    return true;
}
