// The coin shop with room for three packs at a time.
#pragma once

#include "features/shop/CashShopDialog.h"

struct PagedCashShop {};

class UpdatedCashShopDialog : public DialogFor<PagedCashShop, CashShopDialog> {
public:
    UpdatedCashShopDialog() { setViewClassName("PopupsPack_2.PopupBuyCoinsPaged"); }

private:
    void setOrderCashItems() override;
    void showPage(int page);
};
