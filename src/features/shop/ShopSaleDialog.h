// Lower prices for some time: three offers in a row, of which the middle one can be bought.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

#include <array>

class StuffItemView;
class ZButton;

class ShopSaleDialog : public DialogFor<ShopSale> {
public:
    ShopSaleDialog() { setViewClassName("PopupsPack_2.PopupActionSocial"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;
    void buy();

    std::array<StuffItemView*, 3> _offers{};
    ZButton* _buyButton = nullptr;
};
