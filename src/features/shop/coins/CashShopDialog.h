// The coin shop: sells coins for money. Whoever has bought there before also sees the largest pack.
#pragma once

#include "hud/dialogs/StoreDialog.h"
#include "player/DialogRequests.h"

class CashItemBuy;

class CashShopDialog : public DialogFor<CashShop, StoreDialog> {
public:
    static constexpr const char* LOG = "CashShopDialog";

    CashShopDialog() { setViewClassName("PopupsPack_2.PopupBuyCoins"); }
    int displayLevel() const override { return 2; }

protected:
    static constexpr int SLOTS = 6;

    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    // Called at the end of assignView, when the drawn places of the slots are already stored.
    virtual void buildCells();
    void addCell(std::shared_ptr<CashItemBuy> cell, int slot);
    virtual void setOrderCashItems();
    virtual void assignPromoLabelAndItems();
    void placeLabel(const char* name, const std::function<bool(const CashItemBuy& cell)>& isLabelled);
    static std::string slotName(int slot);
    static bool hasPaidBefore();

    // In slot order when filled by buildCells. Emptied with the view, so that a rebuilt view
    // doesn't add a second set.
    std::vector<std::shared_ptr<CashItemBuy>> _cells;

private:
    // A dialog closed in the middle of a purchase must not leave its spinner behind.
    void endShowing() override { purchaseEnded(); }
    void unassignView() override { _cells.clear(); }
    void onShowComplete() override;
    void placeParts() override;
    void purchaseEnded();

    // Index 0 stays unused, so that a slot's number is its index.
    std::array<float, SLOTS + 1> _slotY{}; // as they are drawn, by their numbers
    bool _isBuyProcess = false;
    Hold _spinner;
};
