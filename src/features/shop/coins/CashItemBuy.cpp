/*
 * Fills one cell of the coin shop from a product id: the coins, the price and the bonuses are
 * looked up by it. Attaching a view sets the price, the click handler and the bonus icons, while
 * updateTexts sets the translated texts. A click ends in the shop controller, which is asked to
 * sell the pack.
 */
#include "features/shop/coins/CashItemBuy.h"

#include "core/Log.h"
#include "framework/dialogs/DialogManager.h"
#include "hud/widgets/GameButtons.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

#include <algorithm>

CashItemBuy::CashItemBuy(std::string productId) : _productId(std::move(productId)) {
    Log::log(LOG, this, "setData --> data =", getController<ShopController>()->storePrice(_productId),
             "| cashItemID =", _productId);
}

int CashItemBuy::count() const {
    return StoreProducts::numberIn(_productId);
}

std::string CashItemBuy::price() const {
    return getController<ShopController>()->storePrice(_productId);
}

void CashItemBuy::assignView() {
    text("tfCount").setText(std::to_string(count()));
    auto& button = attach<BuyForRealButton>("BtnBuy");
    button.labelPriceName = "txt";
    button.setPrice(price());
    button.click([this] { buy(); });
    _buyButton = &button;
    part("BtnSaleBuy").setVisible(false); // No pack has a sale price.
    showBonuses();
}

void CashItemBuy::showBonuses() {
    constexpr const char* ENDLESS_LIVES = "13"; // the id of that service in the shop's table
    const auto bonuses = getController<ShopController>()->cashShopModel().getRealPackBunusByPack(_productId);
    Json logged = Json::array();
    for (const BonusCashItemVO& bonus : bonuses)
        logged.push_back(bonus.record());
    Log::log(LOG, this, "###", _productId, "=", logged);

    // The first coins bonus gives the number. With none, the icon is hidden and its text left
    // alone, as there is no bonus to read.
    const auto coins = std::ranges::find_if(bonuses, &BonusCashItemVO::isCoinsBonus);
    part("IconBonus").setVisible(coins != bonuses.end());
    if (coins != bonuses.end())
        text("IconBonus.tfCountBonus.txt").setText("+" + std::to_string(coins->bonusCount));
    // Type and id must both match, so a bonus of another type with the same id doesn't show the
    // icon.
    part("InfiniteLife").setVisible(std::ranges::any_of(bonuses, [](const BonusCashItemVO& bonus) {
        return bonus.bonusType == BonusCashItemVO::SERVICE && bonus.bonusId == ENDLESS_LIVES;
    }));
}

void CashItemBuy::updateTexts() {
    // The count is part of the key as well as a value in the text: 275 coins use "pack_275".
    translate("txt2", "pack_" + std::to_string(count()), {count()});
    translate("IconBonus.tfBonus.txt", "bonus_text");
    translate("InfiniteLife.tfTime.txt", "time_meter_text");
}

void CashItemBuy::buy() const {
    dialogManager()->hide<ConnectionError>();
    Log::log(LOG, this, "buyButton_onClickHandler _isUsePricepoint: false");
    Log::log(LOG, this, "onBuyButtonClick --> cashID =", _productId);
    ShopController& shop = *getController<ShopController>();
    // Without price info no order is started, and the click leaves just an error in the log.
    if (shop.billing().getProductPrice(_productId))
        shop.buyCoinsForCash(_productId);
    else
        Log::error(LOG, this, "BaseCashShopItem createCashItemOrderCommand price info == null");
}
