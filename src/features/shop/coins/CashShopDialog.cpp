/*
 * Runs the coin shop: six slots of the view get a cell for one store product each, and whether the
 * player has paid before decides their order. assignView records where the slots were drawn before
 * buildCells fills and moves them. The order is worked out from those records, so it can be redone
 * at each layout, and the promo labels follow because they depend on where the cells ended up.
 * During a showing, shop events track a running purchase for the spinner.
 */
#include "features/shop/coins/CashShopDialog.h"

#include "features/shop/coins/CashItemBuy.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "platform/display/Stage.h"
#include "player/PlayerController.h"
#include "services/Online.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

std::string CashShopDialog::slotName(int slot) {
    return "ItemCoinsPack" + std::to_string(slot);
}

bool CashShopDialog::hasPaidBefore() {
    return getController<PlayerController>()->mePlayerModel().hasRealCashPayment();
}

void CashShopDialog::beginShowing() {
    _isBuyProcess = false;
    ShopController& shop = *getController<ShopController>();
    keepForShowing(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_BEGIN, [this] { _isBuyProcess = true; }));
    keepForShowing(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_SUCCESS, [this] { purchaseEnded(); }));
    keepForShowing(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_CANCEL, [this] {
        purchaseEnded();
        whenOnline([] {}); // A player who is offline learns why it failed.
    }));
    // The spinner doesn't come with the purchase itself, but when the stage is activated while one
    // is still running.
    keepForShowing(systemManager()->stage()->on(Stage::ACTIVATED, [this] {
        if (_isBuyProcess)
            _spinner = spinnerManager()->showInternetLoading("coin shop");
    }));
}

// Clears the flag along with the spinner, so that a later activation of the stage can't bring the
// spinner back.
void CashShopDialog::purchaseEnded() {
    _isBuyProcess = false;
    _spinner.reset();
}

void CashShopDialog::assignView() {
    // Read before buildCells moves the slots; afterwards y() would give the changed places.
    for (int slot = 1; slot <= SLOTS; ++slot)
        _slotY[slot] = part(slotName(slot)).y();
    for (const char* unused : {"tfSale", "tfTimer", "BtnMobile", "BtnChangeRegion"})
        part(unused).setVisible(false);
    buildCells();
}

void CashShopDialog::updateTexts() {
    translate("tfTitle", "buy_coin_title");
    translate("IconActionPopular.tfActionPopular", "popular_text");
    translate("IconActionBestValue.tfActionBestValue", "best_value_text");
}

void CashShopDialog::placeParts() {
    DialogFor::placeParts();
    setOrderCashItems();
    assignPromoLabelAndItems();
}

void CashShopDialog::buildCells() {
    // Slots count from 1 and products from 0, so slot 1 sells ALL[0].
    for (int slot = 1; slot <= SLOTS; ++slot)
        addCell(makeComponent<CashItemBuy>(StoreProducts::ALL[slot - 1].id), slot);
    setOrderCashItems();
    assignPromoLabelAndItems();
}

void CashShopDialog::addCell(std::shared_ptr<CashItemBuy> cell, int slot) {
    cell->setViewObject(getViewChildByPath(slotName(slot)));
    _cells.push_back(std::move(cell));
}

// Before the first purchase there are five packs, the smallest at the bottom, and a picture above them.
void CashShopDialog::setOrderCashItems() {
    const bool isPayer = hasPaidBefore();
    const float halfSlot = part(slotName(SLOTS)).height() / 2;
    // For a first purchase the places are mirrored and lowered by half a slot: slot 1 goes to the
    // place of slot 6, slot 5 to that of slot 2. Slot 6 would go to the top, but is hidden below.
    // A payer gets the drawn places back.
    for (int slot = 1; slot <= SLOTS; ++slot)
        part(slotName(slot)).setY(isPayer ? _slotY[slot] : _slotY[SLOTS + 1 - slot] + halfSlot);
    part("WelcomeScene").setVisible(!isPayer);
    part("CoinsBelow").setVisible(isPayer);
    part(slotName(SLOTS)).setVisible(isPayer);
}

void CashShopDialog::assignPromoLabelAndItems() {
    constexpr int BEST_VALUE_COINS = 3125, POPULAR_COINS = 275;
    placeLabel("IconActionBestValue",
               [](const CashItemBuy& cell) { return cell.count() == BEST_VALUE_COINS; });
    placeLabel("IconActionPopular", [](const CashItemBuy& cell) { return cell.count() == POPULAR_COINS; });
}

void CashShopDialog::placeLabel(const char* name,
                                const std::function<bool(const CashItemBuy& cell)>& isLabelled) {
    DisplayObject& label = part(name);
    label.setVisible(false);
    // A hidden slot gets no label, so visibility must be settled by setOrderCashItems first. If
    // several cells match, the last one has the label.
    for (const auto& cell : _cells)
        if (cell->viewObject() && cell->viewObject()->visible() && isLabelled(*cell)) {
            label.setVisible(true);
            label.setY(cell->viewObject()->y() - label.height() / 3);
        }
}

void CashShopDialog::onShowComplete() {
    constexpr const char* CURRENCY = "CURRENCY";
    if (!hasComeIn())
        Statistics::track(StatisticsEvents::SHOP_ENTERED,
                          {{"isLastMissionFailed", !getController<GameController>()->isLastLevelWon()},
                           {"shopType", CURRENCY},
                           {"shopID", CURRENCY},
                           {"shopName", CURRENCY}});
}
