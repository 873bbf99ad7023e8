// The starter pack: coins and two boosters of each kind, for less, and only once.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class OfferButton;

class StarterPackSaleDialog : public DialogFor<StarterPack> {
public:
    StarterPackSaleDialog() { setViewClassName("PopupsPack_2.PopupStartPack"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;

    OfferButton* _buyNowButton = nullptr;
};
