/*
 * Looks up boss damage items in the shop and keeps the damage of each level in the player's save.
 * The BOSS_POWER section is keyed by the level number as text, so ownedDamage finds what
 * addDamageBuyVip has written. A purchase goes through the shop instead, which receives the level
 * as userLevel and reports back through callbacks.
 */
#include "features/entry/StartLevelBossDamageController.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "heroes/HeroesController.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

StartLevelBossDamageController::StartLevelBossDamageController(SystemManager& systemManager)
    : _shop(*systemManager.getController<ShopController>()),
      _server(systemManager.getController<ServerConnection>()->gameServerManager()) {}

int StartLevelBossDamageController::getDamageByType(int type) {
    // Type 2 gives 20 and type 3 gives 30, while 0 and 4 give 0.
    return type >= 1 && type <= DAMAGE_TYPES ? 10 * type : 0;
}

StuffItem StartLevelBossDamageController::itemOf(int type) const {
    return _shop.stuffShopModel().getStuffItemVOByNameFromServiceArray("damage_" + std::to_string(type));
}

int StartLevelBossDamageController::getPriceByDamageType(int type) const {
    const StuffItem item = itemOf(type);
    return item ? item->priceNow() : 0;
}

int StartLevelBossDamageController::ownedDamage(int level) const {
    const Json& powers = ObjectUtil::valueOf(_server.getOfflineSave(), saveSections::BOSS_POWER);
    return ObjectUtil::integer(powers, std::to_string(level));
}

void StartLevelBossDamageController::purchase(int type, int level, std::function<void(bool success)> done) {
    const StuffItem item = itemOf(type);
    // Without an item the shop is not asked, and done runs before purchase returns.
    if (!item)
        return done(false);
    _shop.buyStuff({.item = item,
                    .done = [done](const ServerAnswer& answer) { done(answer.ok()); },
                    .cancelled = [done] { done(false); },
                    .userLevel = std::to_string(level)});
}

void StartLevelBossDamageController::addDamageBuyVip(int level) {
    // The assignment replaces an amount already stored for this level; it does not add to it.
    _server.change([level](SaveEditor& save) {
        saveSections::object(save.sections(), saveSections::BOSS_POWER)[std::to_string(level)] =
            HeroesController::VIP_BOSS_DAMAGE;
    });
}
