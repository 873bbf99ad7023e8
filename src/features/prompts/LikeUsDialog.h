// Invites the player to like the page of the game. Whoever has closed it three times is left in peace.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class LikeUsDialog : public DialogFor<LikeUs> {
public:
    LikeUsDialog() { setViewClassName("PopupPrefailLoseVictoryRate.PopupLikeUs"); }
    static bool isHiddenByUser();

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;
    void baseCloseButton_onClick() override;
};
