// Invites the player to like the page of the game. Whoever has closed it three times is left in peace.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "hud/friends/LikeBlock.h"

struct LikeUs {};

class LikeUsDialog : public DialogFor<LikeUs> {
public:
    LikeUsDialog() { setViewClassName("PopupPrefailLoseVictoryRate.PopupLikeUs"); }
    static bool isHiddenByUser();

private:
    void assignView() override;
    void unassignView() override { _like.hide(); }
    void updateTexts() override;
    void onShowComplete() override { showLikeBlock(); }
    void placeParts() override;
    void hideStart() override { _like.hide(); }
    void baseCloseButton_onClick() override;
    void showLikeBlock();

    LikeBlock _like;
};
