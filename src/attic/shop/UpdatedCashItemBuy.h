// One entry of the paged coin shop, with the button that buys it.
#pragma once

#include "attic/shop/GoodsCard.h"
#include "attic/shop/UpdatedCashShopDialogController.h"

class BuyForRealButton;

class UpdatedCashItemBuy : public GoodsCard<UpdatedCashItemData> {
public:
    UpdatedCashItemBuy() { setViewClassName("PopupCoinsMail.PopupBuyCoins_Ver2.ItemCoinsPack1"); }

private:
    void assignView() override;
    void refreshData() override;
    std::string promotionLabel() const; // "" for none
    void buy();
    void setStoreBusy(bool isBusy);

    BuyForRealButton* _button = nullptr;
    bool _isStoreBusy = false;
};
