// No move is left on the board: the player begins anew or leaves. Only the developer's console opens it; in
// a level the defeat dialog says this.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class OverCombinationsDialog : public DialogFor<OverCombinations> {
public:
    OverCombinationsDialog() { setViewClassName("PopupExitGameNoMoves"); }

private:
    void assignView() override;
    void updateTexts() override { translate("tfTitle", "no_comb_text"); }
    void onShowComplete() override;
    void baseCloseButton_onClick() override;
};
