// Sells extra damage for the next play of a boss level.
#pragma once

#include "shop/StuffItemVO.h"

#include <functional>

class HeroesController;
class ShopController;
class SystemManager;

class StartLevelBossDamageController {
public:
    static constexpr int DAMAGE_TYPES = 3;

    // The shop and the heroes must be registered before.
    explicit StartLevelBossDamageController(SystemManager& systemManager);

    // Types count from 1; any other has neither damage nor price.
    static int getDamageByType(int type);
    StuffItem itemOf(int type) const; // in the shop
    int getPriceByDamageType(int type) const;

    // Calls back once: whether the player has it now.
    void purchase(int type, std::function<void(bool success)> done);
    void addDamageBuyVip(); // the weakest one, which costs a VIP nothing

private:
    ShopController& _shop;
    HeroesController& _heroes;
};
