// The coin shop with all that its drawing has room for: packs that are paid with the phone bill, labels that
// the server's records choose, and a sale.
#pragma once

#include "attic/shop/Pricepoints.h"
#include "features/shop/coins/CashItemBuy.h"
#include "features/shop/coins/CashShopDialog.h"
#include "shop/CashShopModel.h"

class FullCashItemBuy : public CashItemBuy {
public:
    explicit FullCashItemBuy(const std::string& productId) : CashItemBuy(productId) {}
    // Paid with the phone bill. Without a price point the place stays empty.
    explicit FullCashItemBuy(std::optional<PricepointVO> pricepoint);

    int count() const override;

    // The server's record of the pack, which may ask for a label.
    void setData(CashShopModel::Pack record);
    bool isLabelBestValue() const { return _record && _record->isLabelBestValue(); }
    bool isLabelMostPopular() const { return _record && _record->isLabelMostPopular(); }

    void activateButton();
    void deactivateButton();
    void onResize();

private:
    void assignView() override;
    void updateTexts() override;
    std::string price() const override;
    void buy() const override;

    bool _isPricepoint = false;
    std::optional<PricepointVO> _pricepoint;
    CashShopModel::Pack _record;
};

struct FullCashShop {};

class FullCashShopDialog : public DialogFor<FullCashShop, CashShopDialog> {
public:
    bool isSaleWillBeShown() const;
    FullCashItemBuy& cell(int slot) const;
    void setPackRecord(int slot, CashShopModel::Pack record);
    void startSaleCountdown(int seconds); // the shop closes when it is over
    static void removeUnusedCashItems(CashShopModel::Packs& packs);

private:
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void buildCells() override;
    void setOrderCashItems() override;
    void assignPromoLabelAndItems() override;

    void assignPurchaseByMobileButton();
    void changeState();
    void buildCashShopItemMobileSMS();

    bool _isPricepointState = false; // it sells for the phone bill
};
