// A pack of coins for a player who keeps losing.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class CoinPackOffer;

class PayPromoDialog : public DialogFor<PromotionPack> {
public:
    PayPromoDialog() { setViewClassName("PopupsPack_2.PopupPromotion"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;

    std::shared_ptr<CoinPackOffer> _offer;
};
