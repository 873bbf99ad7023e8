#include "features/shop/coins/CashShopDialog.h"

#include "core/Log.h"
#include "core/utils/DateUtil.h"
#include "features/shop/coins/CashItemBuy.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "platform/display/Stage.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "server/Timestamp.h"
#include "services/CurrentMobile.h"
#include "services/Online.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

namespace {

std::string slotName(int number) {
    return "ItemCoinsPack" + std::to_string(number);
}

bool hasPaidBefore() {
    return SystemManager::getInstance()
        ->getController<PlayerController>()
        ->mePlayerModel()
        .hasRealCashPayment();
}

}

void CashShopDialog::beginShowing() {
    _isPricepointState = _isBuyProcess = false;
    ShopController& shop = *getController<ShopController>();
    keepForShowing(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_BEGIN, [this] { _isBuyProcess = true; }));
    keepForShowing(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_SUCCESS, [this] { purchaseEnded(); }));
    keepForShowing(shop.on(ShopController::PURCHASE_FOR_REAL_CASH_CANCEL, [this] {
        purchaseEnded();
        whenOnline([] {}); // A player who is offline learns why it failed.
    }));
    keepForShowing(systemManager()->stage()->on(Stage::ACTIVATED, [this] {
        if (_isBuyProcess)
            _spinner = spinnerManager()->showInternetLoading("coin shop");
    }));
}

void CashShopDialog::purchaseEnded() {
    _isBuyProcess = false;
    _spinner.reset();
}

void CashShopDialog::assignView() {
    for (int slot = 1; slot <= SLOTS; ++slot)
        _slotY[slot] = part(slotName(slot)).y();
    part("tfSale").setVisible(false);
    part("tfTimer").setVisible(false);
    assignPurchaseByMobileButton();
    buildCells();
}

void CashShopDialog::updateTexts() {
    translate("tfTitle", "buy_coin_title");
    translate("BtnMobile.txt", _isPricepointState ? "back" : "in_mobile_btn");
    translate("IconActionPopular.tfActionPopular", "popular_text");
    translate("IconActionBestValue.tfActionBestValue", "best_value_text");
}

void CashShopDialog::placeParts() {
    DialogFor::placeParts();
    setOrderCashItems();
    assignPromoLabelAndItems();
}

void CashShopDialog::buildCells() {
    _cells.clear();
    if (_isPricepointState)
        buildCashShopItemMobileSMS();
    else
        for (int slot = 1; slot <= SLOTS; ++slot)
            addCell(makeComponent<CashItemBuy>(StoreProducts::ALL[slot - 1].id), slot);
    part("TitleBuyCoins").setVisible(!_isPricepointState);
    part("tfTitle").setVisible(!_isPricepointState && !isSaleWillBeShown());
    part("BtnChangeRegion").setVisible(_isPricepointState);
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
    for (int slot = 1; slot <= SLOTS; ++slot)
        part(slotName(slot)).setY(isPayer ? _slotY[slot] : _slotY[SLOTS + 1 - slot] + halfSlot);
    part("WelcomeScene").setVisible(!isPayer);
    part("CoinsBelow").setVisible(isPayer);
    if (!isPayer || !_isPricepointState)
        part(slotName(SLOTS)).setVisible(isPayer);
}

// The server's records choose the labelled packs for a player of a network; else their coins do.
void CashShopDialog::assignPromoLabelAndItems() {
    constexpr int BEST_VALUE_COINS = 3125, POPULAR_COINS = 275;
    const bool isByRecords =
        mobile().isInSocialNetwork() && std::ranges::any_of(_cells, [](const auto& cell) {
            return cell->isLabelBestValue() || cell->isLabelMostPopular();
        });
    const auto place = [this](const char* name, const auto& isLabelled) {
        DisplayObject& label = part(name);
        label.setVisible(false);
        for (const auto& cell : _cells)
            if (cell->viewObject() && cell->viewObject()->visible() && isLabelled(*cell)) {
                label.setVisible(true);
                label.setY(cell->viewObject()->y() - label.height() / 3);
            }
    };
    place("IconActionBestValue", [&](const CashItemBuy& cell) {
        return isByRecords ? cell.isLabelBestValue() : cell.count() == BEST_VALUE_COINS;
    });
    place("IconActionPopular", [&](const CashItemBuy& cell) {
        return isByRecords ? cell.isLabelMostPopular() : cell.count() == POPULAR_COINS;
    });
}

void CashShopDialog::setPackRecord(int slot, CashShopModel::Pack record) {
    cell(slot).setData(std::move(record));
    assignPromoLabelAndItems();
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

// ---- Paying with the phone bill

void CashShopDialog::assignPurchaseByMobileButton() {
    auto& pricepoints = *getController<MobilePricepointController>();
    part("BtnMobile").setVisible(pricepoints.isOffered());
    attach<ZButton>("BtnMobile").click([this] { changeState(); }).setEnabled(!isSaleWillBeShown());
    attach<ZButton>("BtnChangeRegion").click([&pricepoints] { pricepoints.nextCounty(); });
    keep(pricepoints.on(MobilePricepointController::CHANGE_COUNTRY, [this] { buildCells(); }));
}

void CashShopDialog::changeState() {
    _isPricepointState = !_isPricepointState;
    buildCells();
    updateTexts();
}

void CashShopDialog::buildCashShopItemMobileSMS() {
    const auto& pricepoints = *getController<MobilePricepointController>();
    Log::log(LOG, this, "buildCashShopItemMobileSMS", pricepoints.currentMobileCountryName());
    text("BtnChangeRegion.txt").setText(pricepoints.currentMobileCountryName());
    const auto group = pricepoints.getTruncatedCurrentPricepointVOCombiner(SLOTS - 1);
    if (!group)
        Log::fatal(LOG, this, " pricepointVOCombiner == null ");
    std::vector<PricepointVO> left = group ? group->pricepointVOVec : std::vector<PricepointVO>();
    for (int index = SLOTS; index >= 1; --index) {
        std::optional<PricepointVO> dearest;
        if (!left.empty()) {
            dearest = left.back();
            left.pop_back();
        }
        addCell(makeComponent<CashItemBuy>(dearest), hasPaidBefore() ? index : SLOTS + 1 - index);
    }
}

// ---- Sales

bool CashShopDialog::isSaleWillBeShown() const {
    return getController<ShopController>()->isSaleAvailable();
}

void CashShopDialog::startSaleCountdown(int seconds) {
    part("tfSale").setVisible(true);
    part("tfTimer").setVisible(true);
    keep(systemManager()->on(SystemManager::TIMER_EVERY_SECOND, [this, end = Timestamp::time() + seconds] {
        if (_isPricepointState)
            return;
        const int64_t left = end - Timestamp::time();
        if (left < 0)
            return hide();
        text("tfTimer").setText(DateUtil::convertSecondsToMinSecString(static_cast<int>(left)));
    }));
}

void CashShopDialog::removeUnusedCashItems(CashShopModel::Packs& packs) {
    std::erase_if(packs, [](const auto& pack) { return pack->isAlternativePrice() != hasPaidBefore(); });
}
