#include "shop/Register.h"

#include "core/SystemManager.h"
#include "player/DialogRequests.h"
#include "shop/FirstPaidModel.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/Pricepoints.h"
#include "shop/ShopController.h"
#include "shop/VIPController.h"
#include "shop/WheelModel.h"
#include "shop/WheelOfFortuneController.h"

void registerGoods(SystemManager& systemManager) {
    constexpr double DOLLARS_FOR_A_COIN = 0.0322;
    constexpr bool ARE_PRICEPOINTS_ON = false;
    const auto shop = std::make_shared<ShopController>(systemManager);
    const auto pricepoints =
        std::make_shared<MobilePricepointController>(systemManager, DOLLARS_FOR_A_COIN, ARE_PRICEPOINTS_ON);
    shop->setClassDialogCash(TypeKey::of<PagedCashShop>());
    shop->setMobilePricepointController(*pricepoints);
    systemManager.registerController(shop);
    systemManager.registerController(pricepoints);
    systemManager.registerController(std::make_shared<VIPController>(systemManager));
    systemManager.registerModel(std::make_shared<FirstPaidModel>(systemManager));
    systemManager.registerController(std::make_shared<OnePurchaseSaleController>(systemManager));
    systemManager.registerModel(std::make_shared<WheelModel>(systemManager));
    systemManager.registerController(std::make_shared<WheelOfFortuneController>(systemManager));
}
