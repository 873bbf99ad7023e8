/*
 * Shows the coin packs page by page and lets the player switch country and way of paying. Its own
 * buttons only call the shared controller, and DATA_CHANGED brings the result to showPage, which
 * fills the cards, arrows and texts.
 */
#include "attic/shop/UpdatedCashShopDialog.h"

#include "attic/shop/SleepingShop.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ZButton.h"

void UpdatedCashShopDialog::assignView() {
    auto& shop = sleepingShop().pages;
    part("ItemCoinsPack1").setVisible(false); // The cards are copies of it.
    _previous = &attach<ZButton>("BtnLeft").click([&shop] { shop.model().previousPage(); });
    _next = &attach<ZButton>("BtnRight").click([&shop] { shop.model().nextPage(); });
    attach<ZButton>("BtnChangeRegion").click([&shop] { shop.changeCountry(); });
    attach<ZButton>("BtnMobile").click([&shop] { shop.changeState(); });
    part("BtnMobile").setVisible(shop.isPricepointsAvailable());

    const auto row = std::static_pointer_cast<Container>(container("ContainerItems").shared_from_this());
    // The step follows the page size of the model: 600 wide with three on a page gives 200.
    _cards.itemDeltaX = static_cast<int>(row->ownBounds().width) / shop.model().itemsCount;
    _cards.onItemInitialize = [this, row](UpdatedCashItemBuy& card) { card.initialize(assetManager(), row); };
    keep(shop.model().on(UpdatedCashShopDialogModel::DATA_CHANGED, [this] { showPage(); }));
    // Dispatches DATA_CHANGED before it returns, so the arrows, cards and listener must be ready
    // by now. It also goes back to the store's packs.
    shop.refreshItems();
}

void UpdatedCashShopDialog::updateTexts() {
    const auto& shop = sleepingShop().pages;
    translate("TitleBuyCoins_Ver2.tfTitle", "buy_coin_title");
    translate("BtnChangeRegion.tfRegion", "region");
    // The button names where it leads, not what is shown now.
    translate("BtnMobile.txt", shop.isUsePricepoint() ? "back" : "in_mobile_btn");
    text("BtnChangeRegion.txt").setText(shop.getCountryName());
}

void UpdatedCashShopDialog::showPage() {
    auto& shop = sleepingShop().pages;
    part("TitleBuyCoins_Ver2").setVisible(!shop.isUsePricepoint());
    _cards.setDataProvider(shop.model().itemsDataProvider());
    _previous->setEnabled(shop.model().isCanShiftLeft());
    _next->setEnabled(shop.model().isCanShiftRight());
    updateTexts();
}

void UpdatedCashShopDialog::onHideComplete() {
    // The request is taken out of the member before it is shown, so a later closing doesn't open
    // it again.
    if (ShowRequest next = std::exchange(nextDialog, {}))
        dialogManager()->show(std::move(next));
}
