// Sells the best seats of the theatre for some days, and tells a VIP how long they have them.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"
#include "shop/Offer.h"

class ZButton;

class VIPDialog : public DialogFor<BuyVip> {
public:
    static constexpr const char* LOG = "vipDialog";

    VIPDialog() { setViewClassName("PopupsPack_2.PopupBuyVip"); }

private:
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void buy();
    void showTimeLeft();

    Offer _offer{*systemManager()};
    ZButton* _buyButton = nullptr;
    bool _isVIP = false; // when the dialog opened; it closes when that changes
};
