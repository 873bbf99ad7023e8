/*
 * Leaves all decisions to its controller: a press starts the purchase there, and the controller's
 * event closes the dialog once the pack is bought. The pack is asked for again whenever the texts
 * are updated.
 */
#include "features/shop/PayPromoDialog.h"

#include "features/shop/CoinPackOffer.h"
#include "features/shop/OfferButton.h"
#include "features/shop/PayPromoDialogController.h"

void PayPromoDialog::assignView() {
    auto& promotion = *getController<PayPromoDialogController>();
    _offer = makeComponent<CoinPackOffer>();
    attach(_offer).setViewObject(viewObject());
    _offer->button().click([&promotion] { promotion.purchaseItem(); });
    keep(promotion.on(PayPromoDialogController::PAY_PROMO_STATE_CHANGED, [this] { hide(); }));
}

void PayPromoDialog::updateTexts() {
    translate("tfTitle", "promo_fb");
    translate("txt", "first_paid_text");
    // When no pack is on offer any more, the one already shown stays.
    if (const auto pack = getController<PayPromoDialogController>()->payPromoPack())
        _offer->setPack(*pack);
}
