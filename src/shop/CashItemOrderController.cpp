#include "shop/CashItemOrderController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"
#include "services/StoreProducts.h"
#include "shop/CashShopModel.h"
#include "shop/StuffShopModel.h"

#include <nlohmann/json.hpp>

#include <algorithm>

void CashItemOrderController::onOrderCompleteSuccess(const StoreOrder& order) const {
    const StoreProducts::Product* product = StoreProducts::find(order.productId);
    if (!product || product->coins == 0)
        return;

    _systemManager.getController<ServerConnection>()->gameServerManager().change([&](SaveEditor& save) {
        if (!save.addOrder(order.key))
            return;
        Log::log("CashItemOrderController", this, "onOrderComplete --> packName:", order.productId);
        save.addUnsentCoins(product->coins);
        for (const BonusCashItemVO& bonus : _packs.getRealPackBunusByPack(order.productId)) {
            if (bonus.isCoinsBonus())
                save.addUnsentCoins(std::max(0, bonus.bonusCount));
            else if (bonus.bonusType == BonusCashItemVO::SERVICE)
                if (const StuffItem item = _items.getStuffItemVOByIDFromArrayByType(
                        std::atoi(bonus.bonusId.c_str()), StuffItemVO::TYPE_SERVICE))
                    save.addEndlessLives(item->durationSec);
        }
        if (order.productId == StoreProducts::STARTER_PACK) {
            for (int id = 1; id <= 3; ++id)
                save.addBoosters(id, StoreProducts::STARTER_PACK_BOOSTERS);
            save.sections()["starter_pack"] = 1;
        }
        save.profile()["paid"] = int64_t{ObjectUtil::integer(save.profile(), "paid")} + 1;
    });
    _systemManager.getController<PlayerController>()->dispatchMeUpdated();
}
