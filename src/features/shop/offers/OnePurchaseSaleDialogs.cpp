/*
 * Fills the dialogs that offer several goods together, putting each good's picture and count into
 * a numbered slot through one shared helper. The starter pack's button hands the purchase to the
 * sale controller, whose event closes the dialog. Its prices are drawn when the view is assigned
 * and again once the store's products load. The other dialogs start no purchase.
 */
#include "features/shop/offers/OnePurchaseSaleDialogs.h"

#include "features/shop/GoodsPicture.h"
#include "framework/widgets/ZButton.h"
#include "match3/match/BoosterTypes.h"
#include "platform/text/Text.h"
#include "services/Online.h"
#include "services/StoreProducts.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/ShopController.h"

#include <cmath>

void OnePurchaseSaleDialogBase::assignPackView(int slot, const std::string& picture,
                                               const std::string& count) {
    // Slot 2 is the group "FreePack2", which holds both the picture and the count.
    const std::string group = "FreePack" + std::to_string(slot);
    showGoodsPicture(*assetManager(), picture, container(group + ".ContainerImage"));
    text(group + ".tfCount").setText(count);
}

StarterPackSaleDialog::StarterPackSaleDialog() {
    setViewClassName("PopupsPack_2.PopupStartPack");
    useAsyncDialogMode = false;
}

void StarterPackSaleDialog::assignView() {
    auto& sale = *getController<OnePurchaseSaleController>();
    attach<ZButton>("BtnBuyNow").click([&sale] { whenOnline([&sale] { sale.purchaseItem(); }); });
    keep(sale.on(OnePurchaseSaleController::UPDATED_SALE_DATA, [this, &sale] {
        // The event tells of changed sale data, which need not be a purchase, so the state is
        // asked before closing.
        if (sale.isAlreadyPurchased())
            hide();
    }));
    // The number runs on through both steps: the boosters take the slots from 1, and the coins the
    // one after the last booster. The view therefore needs one FreePack group more than there are
    // boosters.
    int slot = 0;
    for (const BoosterTypes::Booster& booster : BoosterTypes::BOOSTERS)
        assignPackView(++slot, booster.picture, "x" + std::to_string(StoreProducts::STARTER_PACK_BOOSTERS));
    assignPackView(++slot, "ImageResourceChest",
                   std::to_string(StoreProducts::find(StoreProducts::STARTER_PACK)->coins));
    // The store may tell its own prices only now.
    keep(getController<ShopController>()->billing().on(BillingService::PRODUCTS_LOADED,
                                                       [this] { showPrices(); }));
    showPrices();
}

void StarterPackSaleDialog::showPrices() {
    ShopController& shop = *getController<ShopController>();
    const std::string product = StoreProducts::STARTER_PACK, old = product + StoreProducts::OLD_PRICE_SUFFIX;
    const double share =
        shop.billing().getProductPrice(product)->price / shop.billing().getProductPrice(old)->price;
    // The old price and the badge show just for a real saving: a share of 0.75 gives 100 - 75, so
    // "-25%", while equal prices give a share of 1 and hide both.
    const bool isCheaper = share < 1;
    text("BtnBuyNow.txt").setText(shop.storePrice(product));
    text("OldPrice.tfOldPrice").setText(shop.storePrice(old));
    part("OldPrice").setVisible(isCheaper);
    part("ImageDiscount").setVisible(isCheaper);
    if (isCheaper)
        text("ImageDiscount.txt").setText("-" + std::to_string(std::lround(100 - 100 * share)) + "%");
}

void StarterPackSaleDialog::updateTexts() {
    translate("tfTitle", "starter_pack");
    translate("txt", "starter_pack_offer");
}

void HalloweenSaleDialog::assignView() {
    attach<ZButton>("BtnBuyNow").setEnabled(false);
}

void HalloweenSaleDialog::updateTexts() {
    translate("tfTitle", "halloween_sale_title");
    translate("txt", "halloween_sale_desc");
    translate("BtnBuyNow.txt", "buy_btn");
    // Filled here and not in assignView, because the hours are a translated text.
    assignPackView(1, "ImageResourceHeart", languageManager()->get("duration_hour_short", {2}));
    assignPackView(2, "ImageResourceMirror", "x2");
    assignPackView(3, "ImageResourceChest", "240");
}

void ActionDialog::assignView() {
    // Nothing is sold here, so the button just closes the dialog.
    attach<ZButton>("BtnBuy").click([this] { hide(); });
}

void ActionDialog::updateTexts() {
    translate("tfTitle", "first_paid_title");
    translate("BtnBuy.txt", "ok_btn");
}
