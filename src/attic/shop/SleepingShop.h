// What the coin shops and offers that nothing opens have in common. The first that asks for it has it made.
#pragma once

#include "attic/shop/BaseShopController.h"
#include "attic/shop/PayPromoDialogController.h"
#include "attic/shop/Pricepoints.h"
#include "attic/shop/ShopSaleController.h"
#include "attic/shop/UpdatedCashShopDialogController.h"

struct SleepingShop {
    SleepingShop();

    BaseShopController shop;
    MobilePricepointController pricepoints;
    UpdatedCashShopDialogController pages;
    ShopSaleController sale;
    PayPromoDialogController promotion;
};

SleepingShop& sleepingShop();
