// Sells extra damage for the next play of a boss level. It lies in the player's save until then.
#pragma once

#include "shop/StuffItemVO.h"

#include <functional>

class GameServerManager;
class ShopController;
class SystemManager;

class StartLevelBossDamageController {
public:
    static constexpr int DAMAGE_TYPES = 3;

    // The connection and the shop must be registered before.
    explicit StartLevelBossDamageController(SystemManager& systemManager);

    // Types count from 1; any other has neither damage nor price.
    static int getDamageByType(int type);
    StuffItem itemOf(int type) const; // in the shop
    int getPriceByDamageType(int type) const;

    int ownedDamage(int level) const; // that waits for the villain of this level
    // Calls back once: whether the player has it now.
    void purchase(int type, int level, std::function<void(bool success)> done);
    void addDamageBuyVip(int level); // the weakest one, which costs a VIP nothing

private:
    ShopController& _shop;
    GameServerManager& _server;
};
