#include "shop/CashItemOrderController.h"

#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "core/SystemManager.h"
#include "platform/basics/Codec.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"
#include "shop/BillingService.h"
#include "shop/CashShopModel.h"
#include "shop/StuffShopModel.h"

#include <nlohmann/json.hpp>

#include <algorithm>

using namespace saveSections;

namespace {

constexpr const char* GIVEN_ORDERS = "store_orders";

// Some purchases, such as presents of the store, have no number.
std::string keyOf(const StorePurchase& purchase) {
    return purchase.orderId.empty() ? md5(purchase.receipt) : purchase.orderId;
}

void addBoosters(Json& save, const StuffItemVO& booster, int count) {
    Json& stock = list(save, "user_boosters");
    const auto known = std::ranges::find_if(
        stock, [&](const Json& record) { return ObjectUtil::integer(record, "booster_id") == booster.id; });
    if (known == stock.end())
        stock.push_back({{"booster_id", booster.id}, {"amount", count}, {"name", booster.name}});
    else
        (*known)["amount"] = ObjectUtil::integer(*known, "amount") + count;
}

void addEndlessLives(Json& save, int seconds) {
    Json& profile = object(save, PROFILE);
    const int64_t known = JsonReader(profile, PROFILE).longInteger("infinite_life_expires", int64_t{0});
    profile["infinite_life_expires"] = std::max(known, Timestamp::time() + seconds);
    profile["life"] = profile["max_life"];
    setNextLife(save, 0);
}

}

bool CashItemOrderController::onOrderCompleteSuccess(const StorePurchase& purchase) const {
    const auto product =
        std::ranges::find(BillingService::products(), purchase.productId, &StoreProductVO::id);
    if (product == BillingService::products().end() || product->coins == 0)
        return false;

    auto& server = _systemManager.getController<ServerConnection>()->gameServerManager();
    Json save = server.getOfflineSave();
    Json& given = list(save, GIVEN_ORDERS);
    const std::string key = keyOf(purchase);
    if (std::ranges::find(given, Json(key)) != given.end())
        return true;
    given.push_back(key);

    int64_t coins = product->coins;
    for (const BonusCashItemVO& bonus : _packs.getRealPackBunusByPack(purchase.productId)) {
        if (bonus.isCoinsBonus())
            coins += std::max(0, bonus.bonusCount);
        else if (bonus.bonusType == BonusCashItemVO::SERVICE)
            if (const StuffItem item = _items.getStuffItemVOByIDFromArrayByType(
                    std::atoi(bonus.bonusId.c_str()), StuffItemVO::TYPE_SERVICE))
                addEndlessLives(save, item->durationSec);
    }
    if (purchase.productId == BillingService::STARTER_PACK) {
        for (int id = 1; id <= 3; ++id)
            if (const StuffItem booster = _items.getBoosterStuffItemVOByID(id))
                addBoosters(save, *booster, 2);
        save["starter_pack"] = 1;
    }
    Json& profile = object(save, PROFILE);
    profile["coins"] = ObjectUtil::integer(profile, "coins") + coins;
    if (!server.isGuest())
        save[UNSENT_COINS] = ObjectUtil::integer(save, UNSENT_COINS) + coins;
    profile["paid"] = ObjectUtil::integer(profile, "paid") + 1;
    Log::log("CashItemOrderController", purchase.productId, "gives coins:", coins);
    server.saveOfflineSaveAndSync(std::move(save));
    _systemManager.getController<PlayerController>()->dispatchMeUpdated();
    return true;
}
