// The coin shop with room for three packs at a time.
#pragma once

#include "attic/shop/UpdatedCashItemBuy.h"
#include "hud/dialogs/StoreDialog.h"

class ZButton;

struct PagedCashShop {};

class UpdatedCashShopDialog : public DialogFor<PagedCashShop, StoreDialog> {
public:
    UpdatedCashShopDialog() { setViewClassName("PopupCoinsMail.PopupBuyCoins_Ver2"); }
    int displayLevel() const override { return 2; }

    ShowRequest nextDialog; // opens when this one has gone, once

private:
    void assignView() override;
    void unassignView() override { _cards.clear(); }
    void updateTexts() override;
    void onHideComplete() override;
    void showPage();

    ItemList<UpdatedCashItemBuy, UpdatedCashItemData> _cards;
    ZButton *_previous = nullptr, *_next = nullptr;
};
