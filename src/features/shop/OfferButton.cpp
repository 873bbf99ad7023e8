/*
 * Looks up two store products, the real one and its twin with the old-price suffix, and derives
 * the discount from both prices.
 */
#include "features/shop/OfferButton.h"

#include "shop/ShopController.h"

#include <cmath>

void OfferButton::setProduct(const std::string& productId) {
    const BillingService& billing = getController<ShopController>()->billing();
    const auto price = billing.getProductPrice(productId),
               oldPrice = billing.getProductPrice(productId + BillingService::OLD_PRICE_SUFFIX);
    // If either price is absent, or the old one is not higher, nothing is crossed out and the
    // discount is 0.
    const bool isCheaper = price && oldPrice && price->price < oldPrice->price;
    // A price of 3 against 4 gives 100 - 75, so 25 percent.
    _discount = isCheaper ? static_cast<int>(std::lround(100 - 100 * price->price / oldPrice->price)) : 0;
    text("txt").setText(price ? price->text() : languageManager()->get("buy_btn"));
    text("tfOldPrice").setText(isCheaper ? oldPrice->text() : "");
    part("ActionStroke").setVisible(isCheaper);
}
