// The coin shop: sells coins for money. Whoever has bought there before also sees the largest pack.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class CashShopDialog : public DialogFor<CashShop> {
public:
    CashShopDialog() { setViewClassName("PopupsPack_2.PopupBuyCoins"); }
    int displayLevel() const override { return 2; }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;
    void callShowStart() override;
    void onShowComplete() override;
    virtual void setOrderCashItems(); // places the packs
};
