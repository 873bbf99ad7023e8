// Lower prices for some time: three offers in a row, of which the middle one can be bought.
#pragma once

#include "attic/shop/GoodsCard.h"
#include "attic/shop/ShopSaleController.h"
#include "framework/widgets/ZButton.h"
#include "hud/dialogs/StoreDialog.h"

class ShopSaleItem : public GoodsCard<ShopSaleItemData> {
public:
    ShopSaleItem() { setViewClassName("PopupCoinsMail.PopupActionSocial.ItemActionPack1"); }

private:
    void assignView() override;
    void refreshData() override;
};

// A price in money, with the old one beside it. The coin packs keep a hidden place for it, "BtnSaleBuy".
class BuySaleForRealButton : public ZButton {
public:
    // The texts that it writes into.
    std::string labelPriceName = "tfValue", labelCurrencyName = "tfPrice";
    std::string labelOldPriceName = "tfOldValue", labelOldCurrencyName = "tfOldPrice";

    void setPrice(const std::string& price) { text(labelPriceName).setText(price); }
    void setOldPrice(const std::string& price) { text(labelOldPriceName).setText(price); }
    void setCurrency(const std::string& currency);

private:
    void assignView() override;
};

class ShopSaleDialog : public DialogFor<ShopSale, StoreDialog> {
public:
    ShopSaleDialog() { setViewClassName("PopupCoinsMail.PopupActionSocial"); }

private:
    void assignView() override;
    void unassignView() override { _cards.clear(); }
    void updateTexts() override;
    void showOffers();
    void describe(const CashItemVO& pack);
    void describe(const StuffItemVO& item);
    void setBuying(bool isBuying);
    void stepAsideFor(Dialog& other);

    ItemList<ShopSaleItem, ShopSaleItemData> _cards;
    std::vector<ZButton*> _arrows, _buyButtons;
};
