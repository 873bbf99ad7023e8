/*
 * Shows a row of reduced offers and keeps it in step with the shared sale controller. assignView
 * ties the buttons to that controller and listens to its model; a press on an arrow asks the model
 * for another offer, and DATA_CHANGED leads to showOffers, which places the cards anew and has the
 * texts written for the offer in the middle. Purchases are left to the controller, whose start and
 * end events lock and free the buy buttons.
 */
#include "attic/shop/ShopSaleDialog.h"

#include "attic/shop/SleepingShop.h"
#include "attic/shop/UpdatedCashShopDialog.h"
#include "features/shop/offers/BuyedFriendsPanel.h"
#include "framework/dialogs/DialogManager.h"
#include "match3/match/BoosterTypes.h"
#include "server/Timestamp.h"

#include <algorithm>

void ShopSaleItem::assignView() {
    // With the pivot in the centre, showOffers can place a card by its middle and scale it without
    // shifting it.
    viewObject()->setPivot({viewObject()->width() / 2, viewObject()->height() / 2});
    refreshData();
}

void ShopSaleItem::refreshData() {
    if (!viewObject() || !dataProvider())
        return;
    // The item for coins goes first where it is set, as in sale(). The pack is read only without
    // one, so an offer needs at least one of the two.
    const auto& [pack, item] = *dataProvider();
    const int count = item ? item->buingCount : pack->mobileCashItemBuingCount;
    const BoosterTypes::Booster* booster = item ? BoosterTypes::findByKey(item->name) : nullptr;
    // An item whose name is no known booster gets the picture of coins.
    const bool isPlain = item ? showGoods(nullptr, count, booster ? booster->picture : "ImageCoins1")
                              : showGoods(pack->cashItem.get(), count, pack->imageName());
    show("tfNumber", "x" + std::to_string(count), isPlain);
}

void BuySaleForRealButton::assignView() {
    // setCurrency writes into both texts, so the default is set only where the view has both.
    if (hasPart(labelCurrencyName) && hasPart(labelOldCurrencyName))
        setCurrency("USD");
}

void BuySaleForRealButton::setCurrency(const std::string& currency) {
    text(labelCurrencyName).setText(currency);
    text(labelOldCurrencyName).setText(currency);
}

void ShopSaleDialog::assignView() {
    auto& sale = sleepingShop().sale;
    attach(BuyedFriendsPanel::make(assetManager(), viewContainer()));
    part("ItemActionPack1").setVisible(false); // The cards are copies of it.
    _arrows = {&attach<ZButton>("BtnLeft").click([&sale] { sale.model().previousItem(); }),
               &attach<ZButton>("BtnRight").click([&sale] { sale.model().nextItem(); })};
    // Both buttons buy the same offer. updateTexts shows the one that fits its kind of price.
    _buyButtons = {&attach<ZButton>("BtnBuyAction").click([&sale] { sale.buyCurrentItem(); }),
                   &attach<ZButton>("BtnBuyActionCoins").click([&sale] { sale.buyCurrentItem(); })};
    _cards.onItemInitialize = [this](ShopSaleItem& card) {
        card.initialize(assetManager(),
                        std::static_pointer_cast<Container>(container("ContainerItems").shared_from_this()));
    };
    keep(sale.model().on(ShopSaleDialogModel::DATA_CHANGED, [this] { showOffers(); }));
    keep(getController<ShopController>()->stuffShopModel().on(StuffShopModel::CHANGE,
                                                              [&sale] { sale.refreshItems(); }));
    keep(sale.on(ShopSaleController::PURCHASE_START, [this] { setBuying(true); }));
    keep(sale.on(ShopSaleController::PURCHASE_END, [this] { setBuying(false); }));
    keep(
        dialogManager()->on(DialogConstants::SHOW_COMPLETE, [this](Dialog* other) { stepAsideFor(*other); }));
    // This comes last, because an answer may arrive at once, and showOffers needs the arrows and
    // the card initializer.
    sale.refreshItems();
}

// The offer in the middle is the largest, and a lone one stands there too.
void ShopSaleDialog::showOffers() {
    constexpr float SIDE_SCALE = 0.8f;
    const ShopSaleDialogModel& offers = sleepingShop().sale.model();
    const Rect row = container("ContainerItems").ownBounds();
    _cards.itemDeltaX = static_cast<int>(row.width) / offers.itemsCount;
    // In a row 600 wide with three in sight the step is 200. A ring starts at 300 - 200 = 100 and
    // goes on at 300 and 500, while a lone offer starts at 300.
    _cards.itemStartX = static_cast<int>(row.width) / 2 - (offers.isCanShift() ? _cards.itemDeltaX : 0);
    _cards.itemStartY = static_cast<int>(row.height) / 2;
    _cards.setDataProvider(offers.itemsDataProvider());
    // The row starts one step left of its centre, so index 1 is the card in the middle. Change
    // this test and itemStartX together.
    for (const auto& card : _cards.getAllItems())
        if (card->viewObject())
            card->viewObject()->setScale(card->itemIndex == 1 || !offers.isCanShift() ? 1 : SIDE_SCALE);
    for (ZButton* arrow : _arrows)
        arrow->setEnabled(offers.isCanShift());
    updateTexts();
}

// With nothing on sale both buy buttons are hidden and the remaining texts stay as they were.
void ShopSaleDialog::updateTexts() {
    constexpr int HOUR = 3600;
    const ShopSaleItemData* offer = sleepingShop().sale.model().currentItem();
    translate("BtnBuyActionCoins.tfBuy", "buy_btn");
    part("BtnBuyAction").setVisible(offer && offer->cashItemData);
    part("BtnBuyActionCoins").setVisible(offer && offer->stuffItemVO);
    if (!offer)
        return;
    const int64_t left = std::max(offer->sale().toTs, Timestamp::time()) - Timestamp::time();
    // Hours are rounded up, so the last second still counts as one: 1 s gives 1, 3600 s gives 1
    // and 3601 s gives 2. A sale that is over gives 0.
    translate("ActionTimer.txt", "action_timer", {(left + HOUR - 1) / HOUR});
    // The same choice as in sale(), so that the timer and the description speak of one offer.
    if (offer->stuffItemVO)
        describe(*offer->stuffItemVO);
    else
        describe(*offer->cashItemData->cashItem);
}

void ShopSaleDialog::describe(const CashItemVO& pack) {
    // A pack gives more coins, hence the plus. The item for coins below gets cheaper and has a
    // minus.
    translate("tfTitle", "action_title_1", {"+", pack.bonusPercent()});
    text("txt").setText(pack.titleTextKey);
    text("BtnBuyAction.txt").setText(pack.currencyType() + " " + priceText(pack.price(), ""));
}

void ShopSaleDialog::describe(const StuffItemVO& item) {
    // A price of 300 lowered to 200 gives 33.3, and the cast cuts it to 33. A price of zero counts
    // as no discount, which avoids a division by zero.
    const double discount = item.price > 0 ? (1 - double(item.priceNow()) / item.price) * 100 : 0;
    const BoosterTypes::Booster* booster = BoosterTypes::findByKey(item.name);
    translate("tfTitle", "action_title_1", {"-", static_cast<int64_t>(discount)});
    text("txt").setText(booster ? languageManager()->get(booster->hint) : "");
    text("BtnBuyActionCoins.tfCoin").setText(std::to_string(item.priceNow()));
    text("BtnBuyActionCoins.tfSale").setText(std::to_string(item.price));
}

void ShopSaleDialog::setBuying(bool isBuying) {
    for (ZButton* button : _buyButtons)
        button->setEnabled(!isBuying);
    // After a purchase the dialog stays open as long as some offer, for money or for coins, is
    // left.
    if (!isBuying && !sleepingShop().sale.isSaleAvailable())
        hide();
}

// The paged coin shop brings the sale back when it closes.
void ShopSaleDialog::stepAsideFor(Dialog& other) {
    // The event comes for other dialogs too, and the cast picks out the paged shop. That shop
    // empties nextDialog when it uses it, so stepping aside once brings one return.
    if (auto* pagedShop = dynamic_cast<UpdatedCashShopDialog*>(&other)) {
        pagedShop->nextDialog = ShopSale{};
        hide(true);
    }
}
