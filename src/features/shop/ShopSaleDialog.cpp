/*
 * Shows three neighbouring items of a sale, with the controller's current item in the middle. The
 * arrows only move the controller's position; its event then leads back to updateTexts, which
 * redraws everything. Buying always concerns the current item and closes the dialog only when the
 * sale is over.
 */
#include "features/shop/ShopSaleDialog.h"

#include "features/shop/StuffItemView.h"
#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"
#include "server/Timestamp.h"
#include "shop/ShopSaleController.h"

#include <cmath>

void ShopSaleDialog::assignView() {
    auto& sale = *getController<ShopSaleController>();
    for (size_t place = 0; place < _offers.size(); ++place)
        _offers[place] = &attach<StuffItemView>("ItemActionPack" + std::to_string(place + 1));
    attach<ZButton>("BtnLeft").click([&sale] { sale.previousItem(); });
    attach<ZButton>("BtnRight").click([&sale] { sale.nextItem(); });
    _buyButton = &attach<ZButton>("BtnBuyActionCoins").click([this] { buy(); });
    // Refreshed before the listener is added, so a change reported during the refresh does not
    // redraw a view that is still being set up.
    sale.refreshItems();
    keep(sale.on(ShopSaleController::DATA_CHANGED, [this] { updateTexts(); }));
}

void ShopSaleDialog::updateTexts() {
    constexpr int HOUR = 3600;
    const auto& sale = *getController<ShopSaleController>();
    const StuffItem current = sale.itemAt(0);
    const bool isAlone = sale.items().size() < 2;
    // A single item has no neighbours to show or to turn to. With no item at all, the next loop
    // hides the middle as well.
    for (const char* name : {"BtnLeft", "BtnRight", "ItemActionPack1", "ItemActionPack3"})
        part(name).setVisible(!isAlone);
    for (const char* name : {"ItemActionPack2", "BtnBuyActionCoins", "ActionTimer"})
        part(name).setVisible(current != nullptr);
    translate("BtnBuyActionCoins.tfBuy", "buy_btn");
    if (!current)
        return;
    // Places 0, 1 and 2 show the items at -1, 0 and 1. The results are dereferenced, so the
    // controller must return an item at each of them whenever there is a current one, even if it
    // is the only one.
    for (int place = 0; place < 3; ++place)
        _offers[static_cast<size_t>(place)]->setItem(*sale.itemAt(place - 1));
    // 150 instead of 200 gives 0.75 and so -25 percent. A price of 0 counts as unchanged, which
    // avoids dividing by it.
    const double share = current->price > 0 ? double(current->priceNow()) / current->price : 1;
    translate("tfTitle", "action_title_1", {std::lround(100 * share - 100)});
    translate("txt", StuffItemView::hintOf(*current));
    const int64_t left = std::max<int64_t>(0, current->saleItemVO->toTs - Timestamp::time());
    // Rounded up to whole hours: 1 second left reads 1, 3601 seconds read 2, and a sale that has
    // ended reads 0.
    translate("ActionTimer.txt", "action_timer", {(left + HOUR - 1) / HOUR});
    text("BtnBuyActionCoins.tfCoin").setText(std::to_string(current->priceNow()));
    text("BtnBuyActionCoins.tfSale").setText(std::to_string(current->price));
}

void ShopSaleDialog::buy() {
    // Locked until the answer comes, so that a second press cannot buy twice.
    _buyButton->setEnabled(false);
    getController<ShopSaleController>()->buyCurrentItem(forView([this] {
        _buyButton->setEnabled(true);
        if (!getController<ShopSaleController>()->isSaleAvailable())
            hide();
    }));
}
