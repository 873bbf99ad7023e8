/*
 * Shows the coin shop in two states that share the same slots: the store's packs, and price points
 * paid with the phone bill. _isPricepointState decides which cells buildCells() makes, and
 * changing the state or the country builds them again. A cell of either kind draws itself and buys
 * by what it was made from; price points are ordered through the sleeping shop. During a sale the
 * way to the price points is closed and a countdown ends the dialog.
 */
#include "attic/shop/FullCashShopDialog.h"

#include "attic/shop/SleepingShop.h"
#include "core/Log.h"
#include "core/utils/DateUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"
#include "server/Timestamp.h"
#include "services/CurrentMobile.h"
#include "services/StoreProducts.h"

// ---- A pack

FullCashItemBuy::FullCashItemBuy(std::optional<PricepointVO> pricepoint)
    : CashItemBuy(""),
      _isPricepoint(true),
      _pricepoint(std::move(pricepoint)) {
    Log::log(LOG, this, "setData --> pricepointVO =", _pricepoint ? _pricepoint->toString() : "null");
}

void FullCashItemBuy::setData(CashShopModel::Pack record) {
    Log::log(LOG, this, "setData --> cashItemVO =", record ? record->toString() : "null");
    // A missing record leaves the former one in place.
    if (record)
        _record = std::move(record);
}

int FullCashItemBuy::count() const {
    // A price point knows its own coins and price; a pack leaves both to the base class.
    return _pricepoint ? _pricepoint->buingCoins : CashItemBuy::count();
}

std::string FullCashItemBuy::price() const {
    return _pricepoint ? priceText(_pricepoint->payerAmount, _pricepoint->currency) : CashItemBuy::price();
}

void FullCashItemBuy::assignView() {
    CashItemBuy::assignView();
    if (_isPricepoint)
        Log::log(LOG, this, "CashItemBuy.confirateViewPricePoint",
                 _pricepoint ? _pricepoint->toString() : "null");
    // A cell made for a price point but given none is an empty slot and stays hidden. A pack is
    // shown in any case.
    viewObject()->setVisible(_pricepoint || !_isPricepoint);
    part("BtnBuy").setVisible(!sleepingShop().shop.isSaleAvailable());
}

void FullCashItemBuy::updateTexts() {
    CashItemBuy::updateTexts();
    // Comes after the base class, so that the coins of the price point replace its text.
    if (_isPricepoint)
        translate("txt2", "coin_col_text", {count()});
}

void FullCashItemBuy::buy() const {
    if (!_isPricepoint)
        return CashItemBuy::buy();
    // A connection error left from before is taken away before the new try.
    dialogManager()->hide<ConnectionError>();
    Log::log(LOG, this, "buyButton_onClickHandler _isUsePricepoint: true");
    if (_pricepoint)
        Log::log(LOG, this, "onBuyButtonClick --> cashID =", _pricepoint->id);
    // An empty slot may be passed on as well: without a price point nothing is ordered.
    sleepingShop().shop.makeMobilePricepointOrder(_pricepoint);
}

void FullCashItemBuy::activateButton() {
    _buyButton->setEnabled(true);
}

void FullCashItemBuy::deactivateButton() {
    _buyButton->setEnabled(false);
}

void FullCashItemBuy::onResize() {
    _buyButton->viewObject()->setPivot({});
}

// ---- The shop

void FullCashShopDialog::beginShowing() {
    CashShopDialog::beginShowing();
    // A dialog that was left on the price points opens with the packs again.
    _isPricepointState = false;
}

void FullCashShopDialog::assignView() {
    CashShopDialog::assignView();
    assignPurchaseByMobileButton();
}

void FullCashShopDialog::updateTexts() {
    CashShopDialog::updateTexts();
    // The button names the place it leads to, not the one that is shown.
    translate("BtnMobile.txt", _isPricepointState ? "back" : "in_mobile_btn");
}

void FullCashShopDialog::buildCells() {
    _cells.clear();
    if (_isPricepointState)
        buildCashShopItemMobileSMS();
    else
        for (int slot = 1; slot <= SLOTS; ++slot)
            addCell(makeComponent<FullCashItemBuy>(std::string(StoreProducts::ALL[slot - 1].id)), slot);
    part("TitleBuyCoins").setVisible(!_isPricepointState);
    part("tfTitle").setVisible(!_isPricepointState && !isSaleWillBeShown());
    part("BtnChangeRegion").setVisible(_isPricepointState);
    // Order and labels come last because they work on the finished cells.
    setOrderCashItems();
    assignPromoLabelAndItems();
}

// A price point can stand in the place of the largest pack, too.
void FullCashShopDialog::setOrderCashItems() {
    DisplayObject& largest = part(slotName(SLOTS));
    // Noted before the base class arranges the slots, which may change it. For a player who has
    // paid, the price points fill up from the last slot, so its own visibility has to be put back.
    const bool isSeen = largest.visible();
    CashShopDialog::setOrderCashItems();
    if (_isPricepointState && hasPaidBefore())
        largest.setVisible(isSeen);
}

// The server's records choose the labelled packs for a player of a network; else their coins do.
void FullCashShopDialog::assignPromoLabelAndItems() {
    // Turns a question to FullCashItemBuy into one that takes the base class's cells. The cast
    // holds because buildCells() makes no other kind of cell.
    const auto asked = [](bool (FullCashItemBuy::*isLabelled)() const) {
        return [isLabelled](const CashItemBuy& cell) {
            return (static_cast<const FullCashItemBuy&>(cell).*isLabelled)();
        };
    };
    const auto isBest = asked(&FullCashItemBuy::isLabelBestValue),
               isPopular = asked(&FullCashItemBuy::isLabelMostPopular);
    const auto isByRecord = [&](const auto& cell) { return isBest(*cell) || isPopular(*cell); };
    // One label from the records is enough to use them for both icons; with none, the base class
    // chooses.
    if (!mobile().isInSocialNetwork() || std::ranges::none_of(_cells, isByRecord))
        return CashShopDialog::assignPromoLabelAndItems();
    placeLabel("IconActionBestValue", isBest);
    placeLabel("IconActionPopular", isPopular);
}

FullCashItemBuy& FullCashShopDialog::cell(int slot) const {
    // Cells are found by the order in which they were added, which matches the slots for the
    // packs. A slot outside the range makes at() throw.
    return static_cast<FullCashItemBuy&>(*_cells.at(slot - 1));
}

void FullCashShopDialog::setPackRecord(int slot, CashShopModel::Pack record) {
    cell(slot).setData(std::move(record));
    // A new record can change which pack is labelled, so the labels are placed again.
    assignPromoLabelAndItems();
}

// ---- Paying with the phone bill

void FullCashShopDialog::assignPurchaseByMobileButton() {
    MobilePricepointController& pricepoints = sleepingShop().pricepoints;
    part("BtnMobile").setVisible(pricepoints.isOffered());
    attach<ZButton>("BtnMobile").click([this] { changeState(); }).setEnabled(!isSaleWillBeShown());
    // The click only moves the controller on; the cells follow when it reports CHANGE_COUNTRY.
    attach<ZButton>("BtnChangeRegion").click([&pricepoints] { pricepoints.nextCounty(); });
    keep(pricepoints.on(MobilePricepointController::CHANGE_COUNTRY, [this] { buildCells(); }));
}

void FullCashShopDialog::changeState() {
    // Must come first, since the cells and the texts both read the new state.
    _isPricepointState = !_isPricepointState;
    buildCells();
    updateTexts();
}

void FullCashShopDialog::buildCashShopItemMobileSMS() {
    const MobilePricepointController& pricepoints = sleepingShop().pricepoints;
    Log::log(LOG, this, "buildCashShopItemMobileSMS", pricepoints.currentMobileCountryName());
    text("BtnChangeRegion.txt").setText(pricepoints.currentMobileCountryName());
    // One fewer than there are slots is asked for, so one slot remains empty.
    const auto group = pricepoints.getTruncatedCurrentPricepointVOCombiner(SLOTS - 1);
    if (!group)
        Log::fatal(LOG, this, " pricepointVOCombiner == null ");
    // Without a group the loop still makes every cell, all of them empty and hidden.
    std::vector<PricepointVO> left = group ? group->pricepointVOVec : std::vector<PricepointVO>();
    // Takes price points from the back of the list. With three of them, a player who has paid
    // finds the last in slot SLOTS and the others in the two slots before it; anybody else finds
    // them in slots 1, 2 and 3, the last one first. The slots left over get empty cells.
    for (int index = SLOTS; index >= 1; --index) {
        std::optional<PricepointVO> dearest;
        if (!left.empty()) {
            dearest = left.back();
            left.pop_back();
        }
        addCell(makeComponent<FullCashItemBuy>(dearest), hasPaidBefore() ? index : SLOTS + 1 - index);
    }
}

// ---- Sales

bool FullCashShopDialog::isSaleWillBeShown() const {
    return sleepingShop().shop.isSaleAvailable();
}

void FullCashShopDialog::startSaleCountdown(int seconds) {
    part("tfSale").setVisible(true);
    part("tfTimer").setVisible(true);
    // The end is fixed once and the rest is worked out from the clock, so a missed tick doesn't
    // lengthen the sale.
    keep(systemManager()->on(SystemManager::TIMER_EVERY_SECOND, [this, end = Timestamp::time() + seconds] {
        // The price points have no countdown, and the dialog doesn't close under them. Back at the
        // packs, the next tick shows the right time or hides the dialog.
        if (_isPricepointState)
            return;
        const int64_t left = end - Timestamp::time();
        // Zero is still shown; the dialog hides once the end has passed.
        if (left < 0)
            return hide();
        text("tfTimer").setText(DateUtil::convertSecondsToMinSecString(static_cast<int>(left)));
    }));
}

void FullCashShopDialog::removeUnusedCashItems(CashShopModel::Packs& packs) {
    // Players who have paid keep only the packs with an alternative price, the others only those
    // without.
    std::erase_if(packs, [](const auto& pack) { return pack->isAlternativePrice() != hasPaidBefore(); });
}
