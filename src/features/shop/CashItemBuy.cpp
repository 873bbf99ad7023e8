/*
 * Fills one pack's view from two sources: the billing service gives the price, and the shop's
 * model gives the bonuses that come with the pack. A press on the button passes just the product
 * id on. The product is kept by reference, so it must outlive this component.
 */
#include "features/shop/CashItemBuy.h"

#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"
#include "shop/ShopController.h"

#include <algorithm>

void CashItemBuy::assignView() {
    ShopController& shop = *getController<ShopController>();
    // Empty where the store knows no price: the label is then blank and the button disabled.
    const auto price = shop.billing().getProductPrice(_product.id);
    text("tfCount").setText(std::to_string(_product.coins));
    text("BtnBuy.txt").setText(price ? price->text() : "");
    attach<ZButton>("BtnBuy")
        .click([&shop, id = _product.id] { shop.buyForCash(id); })
        .setEnabled(price.has_value());

    // Only the first coins bonus is shown as a number, so a bonusCount of 20 reads "+20".
    const auto bonuses = shop.cashShopModel().getRealPackBunusByPack(_product.id);
    const auto coins = std::ranges::find_if(bonuses, &BonusCashItemVO::isCoinsBonus);
    part("IconBonus").setVisible(coins != bonuses.end());
    if (coins != bonuses.end())
        text("IconBonus.tfCountBonus.txt").setText("+" + std::to_string(coins->bonusCount));
    part("InfiniteLife")
        .setVisible(std::ranges::find(bonuses, BonusCashItemVO::SERVICE, &BonusCashItemVO::bonusType) !=
                    bonuses.end());
}

void CashItemBuy::updateTexts() {
    translate("txt2", "pack_" + std::to_string(_product.coins));
    translate("IconBonus.tfBonus.txt", "bonus_text");
    translate("InfiniteLife.tfTime.txt", "time_meter_text");
}
