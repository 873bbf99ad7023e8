// A better price for the first purchase: its coins, how long it lasts, and the friends who have bought.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class FirstPaidDialog : public DialogFor<FirstPurchase> {
public:
    FirstPaidDialog() { setViewClassName("PopupsPack_2.PopupAction"); }

private:
    void assignView() override;
    void updateTexts() override;
    void showOffer();
    void showTime(int seconds);
};
