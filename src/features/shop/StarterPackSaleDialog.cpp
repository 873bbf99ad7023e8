/*
 * Presents one fixed store product, whose price and discount come from the OfferButton. The
 * controller makes the purchase, and its update event closes the dialog.
 */
#include "features/shop/StarterPackSaleDialog.h"

#include "features/shop/OfferButton.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/ShopController.h"

void StarterPackSaleDialog::assignView() {
    auto& sale = *getController<OnePurchaseSaleController>();
    _buyNowButton = &attach<OfferButton>("BtnBuy");
    _buyNowButton->click([&sale] { sale.purchaseItem(); });
    keep(sale.on(OnePurchaseSaleController::UPDATED_SALE_DATA, [this] { hide(); }));
}

void StarterPackSaleDialog::updateTexts() {
    // These counts are fixed texts, not read from the product, so they must be changed together
    // with the pack's contents.
    for (const auto& [pack, count] :
         {std::pair("FreePack1", "x2"), {"FreePack2", "x2"}, {"FreePack3", "x2"}, {"FreePack4", "135"}})
        text(std::string(pack) + ".tfCount").setText(count);
    translate("tfTitle", "starter_pack");
    translate("txt", "starter_pack_offer");
    // Must precede the lines below, because setProduct computes the discount they read. 30 becomes
    // "-30%", and at 0 the picture is hidden.
    _buyNowButton->setProduct(BillingService::STARTER_PACK);
    text("ImageDiscount.txt").setText("-" + std::to_string(_buyNowButton->discount()) + "%");
    part("ImageDiscount").setVisible(_buyNowButton->discount() > 0);
}
