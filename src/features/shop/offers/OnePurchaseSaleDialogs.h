// Offers of several goods together that are sold once.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class OnePurchaseSaleDialogBase : public Dialog {
protected:
    void assignPackView(int slot, const std::string& picture, const std::string& count);
};

// Coins and two boosters of each kind, for less.
class StarterPackSaleDialog : public DialogFor<StarterPack, OnePurchaseSaleDialogBase> {
public:
    StarterPackSaleDialog();

private:
    void assignView() override;
    void updateTexts() override;
    void showPrices();
};

// Lives, mirrors and coins for Halloween. Its button on the map is hidden, and the store has no product with
// these goods yet, so it can't be bought.
class HalloweenSaleDialog : public DialogFor<SeasonalSale, OnePurchaseSaleDialogBase> {
public:
    HalloweenSaleDialog() { setViewClassName("PopupPlay.PopupStartPack"); }

private:
    void assignView() override;
    void updateTexts() override;
};

// The empty frame of an offer that lasts for some time. Only the developer's console opens it.
struct TimedAction {};

class ActionDialog : public DialogFor<TimedAction, OnePurchaseSaleDialogBase> {
public:
    ActionDialog() { setViewClassName("PopupsPack_1.PopupAction"); }

private:
    void assignView() override;
    void updateTexts() override;
};
