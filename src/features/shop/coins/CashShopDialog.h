// The coin shop: sells coins for money. Whoever has bought there before also sees the largest pack.
#pragma once

#include "hud/dialogs/StoreDialog.h"
#include "player/DialogRequests.h"
#include "shop/CashShopModel.h"

class CashItemBuy;

class CashShopDialog : public DialogFor<CashShop, StoreDialog> {
public:
    static constexpr const char* LOG = "CashShopDialog";

    CashShopDialog() { setViewClassName("PopupsPack_2.PopupBuyCoins"); }
    int displayLevel() const override { return 2; }

    bool isSaleWillBeShown() const;

    // Nothing uses these yet.
    CashItemBuy& cell(int slot) const { return *_cells.at(slot - 1); }
    void setPackRecord(int slot, CashShopModel::Pack record); // which may ask for a label
    void startSaleCountdown(int seconds);                     // the shop closes when it is over
    static void removeUnusedCashItems(CashShopModel::Packs& packs);

private:
    static constexpr int SLOTS = 6;

    void beginShowing() override;
    void endShowing() override { purchaseEnded(); }
    void assignView() override;
    void unassignView() override { _cells.clear(); }
    void updateTexts() override;
    void onShowComplete() override;
    void placeParts() override;

    void changeState();
    void buildCells();
    void buildCashShopItemMobileSMS();
    void addCell(std::shared_ptr<CashItemBuy> cell, int slot);
    void setOrderCashItems();
    void assignPromoLabelAndItems();
    void assignPurchaseByMobileButton();
    void purchaseEnded();

    std::vector<std::shared_ptr<CashItemBuy>> _cells;
    std::array<float, SLOTS + 1> _slotY{}; // as they are drawn, by their numbers
    bool _isPricepointState = false;       // it sells for the phone bill
    bool _isBuyProcess = false;
    Hold _spinner;
};
