// Sells one item of the shop for coins, as often as the player likes.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class BuyGoodsDialog : public DialogFor<BuyGoods> {
public:
    BuyGoodsDialog() { setViewClassName("PopupsPack_2.PopupBuyGoods"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;
};
