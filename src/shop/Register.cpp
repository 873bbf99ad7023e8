/*
 * Creates the shop's controllers and models and registers them with the system manager, in an
 * order that their constructors depend on.
 */
#include "shop/Register.h"

#include "core/SystemManager.h"
#include "shop/FirstPaidModel.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/ShopController.h"
#include "shop/VIPController.h"
#include "shop/WheelModel.h"
#include "shop/WheelOfFortuneController.h"

void registerGoods(SystemManager& systemManager) {
    // Must come before OnePurchaseSaleController, whose constructor fetches the registered shop
    // and dereferences it at once.
    systemManager.registerController(std::make_shared<ShopController>(systemManager));
    systemManager.registerController(std::make_shared<VIPController>(systemManager));
    systemManager.registerModel(std::make_shared<FirstPaidModel>(systemManager));
    systemManager.registerController(std::make_shared<OnePurchaseSaleController>(systemManager));
    systemManager.registerModel(std::make_shared<WheelModel>(systemManager));
    systemManager.registerController(std::make_shared<WheelOfFortuneController>(systemManager));
}
