/*
 * Shows the offer for a first purchase and draws it again when its data or the store's products
 * arrive, so the dialog can open before they are there. The model keeps the state and makes the
 * purchase; its events bring the time left and close the dialog once the offer is paid or switched
 * off.
 */
#include "features/shop/offers/FirstPaidDialog.h"

#include "features/shop/GoodsPicture.h"
#include "features/shop/offers/BuyedFriendsPanel.h"
#include "framework/widgets/ZButton.h"
#include "hud/panels/LifePanel.h"
#include "platform/text/Text.h"
#include "services/Online.h"
#include "services/StoreProducts.h"
#include "shop/FirstPaidModel.h"
#include "shop/ShopController.h"

static const char* pictureOfPack(int id) {
    constexpr std::pair<int, const char*> PICTURES[] = {
        {7, "ImageCoins1"}, {11, "ImageCoins2"}, {12, "ImageCoins3"}, {13, "ImageCoins4"}};
    for (const auto& [pack, picture] : PICTURES)
        if (pack == id)
            return picture;
    // An id outside the table still gets a picture.
    return "ImageCoins6";
}

void FirstPaidDialog::assignView() {
    FirstPaidModel& offer = *getModel<FirstPaidModel>();
    attach(BuyedFriendsPanel::make(assetManager(), viewContainer()));
    // The handlers hold the model and not the dialog, so the purchase doesn't depend on the dialog
    // still being open.
    attach<ZButton>("BtnBuy").click([&offer] { whenOnline([&offer] { offer.purchaseItem(); }); });
    keep(offer.on(FirstPaidModel::PAYED_STATE_CHANGED, [this] { hide(); }));
    keep(offer.on(FirstPaidModel::UPDATE_FIRST_PAID_DATA, [this] { showOffer(); }));
    keep(getController<ShopController>()->billing().on(BillingService::PRODUCTS_LOADED,
                                                       [this] { showOffer(); }));
    keep(offer.on(FirstPaidModel::UPDATE_FIRST_PAID_ID, [this, &offer] { // the server may switch it off
        if (!offer.isEnabled())
            hide();
    }));
    keep(offer.on(FirstPaidModel::UPDATE_ACTION_TIME, [this](int left) { showTime(left); }));
    // Empty and hidden until the first UPDATE_ACTION_TIME tells how many seconds are left.
    text("tfTimer").setText("");
    part("TimerPill").setVisible(false);
}

void FirstPaidDialog::updateTexts() {
    translate("tfTitle", "first_paid_title");
    translate("txt", "first_paid_text");
    showOffer();
}

void FirstPaidDialog::showOffer() {
    const auto pack = getModel<FirstPaidModel>()->paidItem();
    const std::string product = pack ? StoreProducts::offerOf(pack->buingCount) : "";
    // With no pack, or no product for its coins, the view stays as it is until a later event calls
    // this again.
    if (product.empty())
        return;
    const ShopController& shop = *getController<ShopController>();
    translate("tfMoney", "coin_col_text", {pack->buingCount});
    text("BtnBuy.txt").setText(shop.storePrice(product));
    // The old price is that of a second product, whose id is this one's with a suffix.
    text("BtnBuy.tfOldPrice").setText(shop.storePrice(product + StoreProducts::OLD_PRICE_SUFFIX));
    showGoodsPicture(*assetManager(), pictureOfPack(pack->id), container("ContainerPrize"));
}

void FirstPaidDialog::showTime(int seconds) {
    part("TimerPill").setVisible(true);
    text("tfTimer").setText(LifePanel::convertToHHMMSS(seconds));
}
