#include "features/shop/BuyGoodsDialog.h"

#include "features/shop/StuffItemView.h"
#include "framework/widgets/ZButton.h"
#include "hud/CoinsPanel.h"
#include "platform/text/Text.h"
#include "shop/ShopController.h"

void BuyGoodsDialog::assignView() {
    const StuffItem& item = arguments().item;
    part("BtnBuy").setVisible(item != nullptr);
    part("ItemGoods").setVisible(item != nullptr);
    if (!item)
        return;
    attach<StuffItemView>("ItemGoods").setItem(*item);
    text("BtnBuy.txt").setText(std::to_string(item->priceNow()));
    attach<ZButton>("BtnBuy").click([item] { getController<ShopController>()->buyStuff({.item = item}); });

    auto coins = componentManager()->createComponent<CoinsPanel>();
    attach(coins);
    coins->initialize(assetManager(), displayContainer());
    coins->viewObject()->setPosition({370, 870}); // below the sheet
}

void BuyGoodsDialog::updateTexts() {
    if (const StuffItem& item = arguments().item) {
        translate("tfTitle", StuffItemView::nameOf(*item));
        translate("tfDescr", StuffItemView::hintOf(*item));
    }
}
