/*
 * Draws one coin pack and turns a press on its button into an order. refreshData writes the count,
 * picture, badge and price, and runs again when the store turns busy or free. buy checks the
 * connection first and then orders either a price point or a product of the store through the
 * shared shop controller.
 */
#include "attic/shop/UpdatedCashItemBuy.h"

#include "attic/shop/SleepingShop.h"
#include "core/net/InternetChecker.h"
#include "framework/dialogs/DialogManager.h"
#include "hud/widgets/GameButtons.h"
#include "services/CurrentMobile.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"

void UpdatedCashItemBuy::assignView() {
    _button = &attach<BuyForRealButton>("BtnBuy");
    _button->labelPriceName = "txt";
    _button->click([this] { buy(); });
    ShopController& shop = *getController<ShopController>();
    // Each card hears the events of the one shop, so a purchase begun on one card locks the others
    // too, until it succeeds or is cancelled.
    keep(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_BEGIN, [this] { setStoreBusy(true); }));
    keep(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_SUCCESS, [this] { setStoreBusy(false); }));
    keep(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_CANCEL, [this] { setStoreBusy(false); }));
    refreshData();
}

void UpdatedCashItemBuy::setStoreBusy(bool isBusy) {
    _isStoreBusy = isBusy;
    refreshData();
}

void UpdatedCashItemBuy::refreshData() {
    if (!viewObject() || !dataProvider())
        return;
    const UpdatedCashItemData& entry = *dataProvider();
    const int coins = entry.mobileCashItemBuingCount;
    show("tfCount", std::to_string(coins), showGoods(entry.cashItem.get(), coins, entry.imageName()));
    const std::string label = promotionLabel();
    text("IconBonus_BuyCoin.tfBonus.txt").setText(label);
    part("IconBonus_BuyCoin").setVisible(!label.empty());
    _button->setPrice(entry.priceLabel());

    // The other products of the store don't give the coins that their names suggest.
    const StoreProducts::Product* product = StoreProducts::find(entry.mobileCashItemID);
    // A price point has no product to look up, so it can be sold without one.
    const bool isSold = entry.webPricepointVO || (product && product->kind == StoreProducts::Kind::COINS);
    _button->setEnabled(isSold && !_isStoreBusy);
}

// The first match wins: a bonus, then best value, then popular. A guest sees best value on 2500
// coins, but a running sale with a bonus of 20 turns that into "+20%".
std::string UpdatedCashItemBuy::promotionLabel() const {
    constexpr int BEST_FOR_GUESTS = 2500, POPULAR_WITH_GUESTS = 600;
    const CashItemVO* pack = dataProvider()->cashItem.get();
    if (pack && (pack->coinsBonusCashItemVO || (pack->saleItemVO && pack->saleItemVO->isAvailable())))
        return "+" + std::to_string(pack->bonusPercent()) + "%";
    const bool isGuest = !mobile().isInSocialNetwork();
    const int coins = dataProvider()->mobileCashItemBuingCount;
    if ((isGuest && coins == BEST_FOR_GUESTS) || (pack && pack->isLabelBestValue()))
        return languageManager()->get("best_value_text");
    if ((isGuest && coins == POPULAR_WITH_GUESTS) || (pack && pack->isLabelMostPopular()))
        return languageManager()->get("popular_text");
    return "";
}

void UpdatedCashItemBuy::buy() {
    if (!InternetChecker::isInternetAvailable())
        return dialogManager()->showConnectionErrorDialogClinetPurchase();
    dialogManager()->hide<ConnectionError>();
    BaseShopController& shop = sleepingShop().shop;
    // A copy, so that the order keeps its values if the card is given other data meanwhile.
    const UpdatedCashItemData entry = *dataProvider();
    if (entry.webPricepointVO)
        return shop.makeMobilePricepointOrder(entry.webPricepointVO);
    // The answer may come after the card has gone, so the callback holds the pack and not the
    // card. A purchase is counted only if it succeeded and the pack has a sale.
    shop.makeOrder(entry.mobilePriceInfoVO, entry.mobileCashItemID, [pack = entry.cashItem](bool isBought) {
        if (isBought && pack && pack->saleItemVO)
            pack->saleItemVO->countPurchase();
    });
}
