/*
 * Turns a paid store order into goods in the buyer's save. promise() writes the bonuses that a
 * product has now to the machine's store; onOrderCompleteSuccess() later looks the product up and
 * hands GameServerManager::give() a function that adds bonuses, coins and the extras of certain
 * products through a SaveEditor. bonusesOf() decides which bonus list counts, and addBonus() turns
 * one entry into coins or endless lives. promise() has to come before the order is given, or else
 * the bonus table of that later moment is used.
 */
#include "shop/CashItemOrderController.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "match3/match/BoosterTypes.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "services/StoreProducts.h"
#include "shop/CashShopModel.h"
#include "shop/StuffShopModel.h"

#include <nlohmann/json.hpp>

#include <algorithm>

static ValueGroup& promises() {
    return Machine::current().store.group("promises");
}

// Entries are kept by product id and not by order, so one product has one promise at a time.
void CashItemOrderController::promise(const std::string& productId) const {
    Json bonuses = Json::array();
    for (const BonusCashItemVO& bonus : _packs.getRealPackBunusByPack(productId))
        bonuses.push_back(bonus.record());
    promises().set(productId, std::move(bonuses));
    // Flushed at once, because the order may only be given in a later run.
    promises().flush();
}

std::vector<BonusCashItemVO> CashItemOrderController::bonusesOf(const std::string& productId) const {
    std::vector<BonusCashItemVO> promised;
    for (const Json& bonus : promises().get(productId))
        promised.emplace_back(bonus);
    // Without a stored bonus, the table that the packs hold now decides.
    return promised.empty() ? _packs.getRealPackBunusByPack(productId) : promised;
}

bool CashItemOrderController::onOrderCompleteSuccess(const StoreOrder& order) {
    const StoreProducts::Product* product = StoreProducts::find(order.productId);
    if (!product)
        return false;

    GameServerManager& server = _systemManager.getController<ServerConnection>()->gameServerManager();
    if (!server.isGuest())
        _syncListener = server.on(GameServerManager::SYNCHRONIZED, [this] {
            Log::log(LOG, this, "CashItemOrderController :: onSyncDataFromServerCompleted - Sync completed");
            _syncListener.stop();
        });
    // Captures the locals by reference, so it may run only while this call lasts.
    const auto addGoods = [&](SaveEditor& save) {
        Log::log(LOG, this, "onOrderComplete --> packName:", order.productId, "buingCoins", product->coins);
        for (const BonusCashItemVO& bonus : bonusesOf(order.productId))
            addBonus(bonus, save);
        Log::log(LOG, this, "currentUserModel -->", secrets::masked(save.profile()));
        Log::log(LOG, this, "profileFieldName --> profile");
        save.addCoins(product->coins);
        if (order.productId == StoreProducts::WHEEL)
            save.addOwedSpins(1);
        if (order.productId == StoreProducts::STARTER_PACK) {
            for (const BoosterTypes::Booster& booster : BoosterTypes::BOOSTERS)
                save.addBoosters(ObjectUtil::toInteger(std::string(booster.id)),
                                 StoreProducts::STARTER_PACK_BOOSTERS);
            save.sections()[saveSections::STARTER_PACK] = 1;
        }
        Log::log(LOG, this, " SAVE --> saveObj.starter_pack =",
                 ObjectUtil::integer(save.sections(), saveSections::STARTER_PACK));
        // Widened to 64 bits before the addition, so that a count at the limit of int can't
        // overflow.
        save.profile()["paid"] = int64_t{ObjectUtil::integer(save.profile(), "paid")} + 1;
    };
    // Listeners hear of new goods only once give() has succeeded; after a failure nothing is
    // announced.
    if (!server.give(order.key, addGoods, order.buyer))
        return false;
    _systemManager.getController<PlayerController>()->dispatchMeUpdated();
    return true;
}

void CashItemOrderController::addBonus(const BonusCashItemVO& bonus, SaveEditor& save) const {
    Log::log(LOG, this, "Try add currentBonus -->", bonus.bonusType, bonus.bonusId, bonus.bonusCount);
    // A negative count takes no coins away: -50 becomes 0.
    if (bonus.isCoinsBonus())
        return save.addCoins(std::max(0, bonus.bonusCount));
    if (bonus.bonusType != BonusCashItemVO::SERVICE)
        return;
    // The id names a service item of the shop, and the player gets that item's duration. An id
    // that the shop doesn't know adds nothing.
    const int id = std::atoi(bonus.bonusId.c_str());
    if (const StuffItem item = _items.getStuffItemVOByIDFromArrayByType(id, StuffItemVO::TYPE_SERVICE))
        save.addEndlessLives(item->durationSec);
}
