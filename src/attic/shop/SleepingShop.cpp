/*
 * Builds the shared shop objects in the order of their declaration, which matters: the paged shop
 * takes the price points, and the sale takes the paged shop.
 */
#include "attic/shop/SleepingShop.h"

#include "core/SystemManager.h"
#include "platform/machine/PerRun.h"

static constexpr double DOLLARS_FOR_A_COIN = 0.0322;

SleepingShop::SleepingShop()
    : shop(*SystemManager::getInstance()),
      pricepoints(*SystemManager::getInstance(), DOLLARS_FOR_A_COIN, false),
      pages(*SystemManager::getInstance(), pricepoints),
      sale(*SystemManager::getInstance(), pages),
      promotion(*SystemManager::getInstance()) {
    shop.setMobilePricepointController(pricepoints);
}

SleepingShop& sleepingShop() {
    static PerRun<SleepingShop> shop;
    return *shop;
}
