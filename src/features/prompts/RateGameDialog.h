// How many stars is the game worth? Five go to the store, fewer are a letter to us.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class RateGameDialog : public DialogFor<RateGame> {
public:
    RateGameDialog() { setViewClassName("PopupsPack_1.PopupRateGame"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;
    void onHideComplete() override;
};
