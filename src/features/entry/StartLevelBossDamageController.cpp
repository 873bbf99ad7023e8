#include "features/entry/StartLevelBossDamageController.h"

#include "core/SystemManager.h"
#include "heroes/HeroesController.h"
#include "shop/ShopController.h"

StartLevelBossDamageController::StartLevelBossDamageController(SystemManager& systemManager)
    : _shop(*systemManager.getController<ShopController>()),
      _heroes(*systemManager.getController<HeroesController>()) {}

int StartLevelBossDamageController::getDamageByType(int type) {
    return type >= 1 && type <= DAMAGE_TYPES ? 10 * type : 0;
}

StuffItem StartLevelBossDamageController::itemOf(int type) const {
    return _shop.stuffShopModel().getStuffItemVOByNameFromServiceArray("damage_" + std::to_string(type));
}

int StartLevelBossDamageController::getPriceByDamageType(int type) const {
    const StuffItem item = itemOf(type);
    return item ? item->priceNow() : 0;
}

// Both controllers live as long as the game, so that what was paid for is had even when nobody waits for it.
void StartLevelBossDamageController::purchase(int type, std::function<void(bool success)> done) {
    const StuffItem item = itemOf(type);
    if (!item)
        return done(false);
    _shop.buyStuff({.item = item,
                    .done =
                        [&heroes = _heroes, type, done](const ServerAnswer& answer) {
                            if (answer.ok())
                                heroes.setExtraBossDamage(getDamageByType(type));
                            done(answer.ok());
                        },
                    .cancelled = [done] { done(false); }});
}

void StartLevelBossDamageController::addDamageBuyVip() {
    _heroes.setExtraBossDamage(HeroesController::VIP_BOSS_DAMAGE);
}
