// Sells one item of the shop for coins, as often as the player likes. Only the developer's console opens it.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"
#include "shop/Offer.h"

class BuyGoodsDialog : public DialogFor<BuyGoods> {
public:
    BuyGoodsDialog() { setViewClassName("PopupBuyBooster"); }

private:
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void onShowComplete() override;

    Offer _offer{*systemManager()};
};
