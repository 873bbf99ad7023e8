// A pack of coins for a player who keeps losing.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class CheckBox;

class PayPromoDialog : public DialogFor<PromotionPack> {
public:
    PayPromoDialog() { setViewClassName("PopupsPack_1.PopupActionFacebookPromo"); }

    // "Hello! Come in! Sit down" gives "Hello!" and " Come in!". The second is empty for a single phrase.
    static std::pair<std::string, std::string> titleAndSubtitle(const std::string& words);

private:
    void assignView() override;
    void updateTexts() override;
    void paid();

    CheckBox* _share = nullptr;
};
