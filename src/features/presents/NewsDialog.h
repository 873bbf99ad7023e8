// What is new, as the configuration tells it: a title, a text and a picture.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "hud/friends/LikeBlock.h"
#include "player/DialogRequests.h"

class NewsDialog : public DialogFor<News> {
public:
    NewsDialog() { setViewClassName("PopupNewShare.PopupNews"); }
    static bool hasNews(); // and the player is no newcomer

private:
    void assignView() override;
    void updateTexts() override;
    void unassignView() override { _like.hide(); }
    void placeParts() override;
    void showLikeBlock();
    void pressMainButton();

    LikeBlock _like;
};
