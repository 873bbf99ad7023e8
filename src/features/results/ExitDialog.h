// Asks whether to give up the running level, which costs the life that it began with.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class ExitDialog : public DialogFor<LeaveLevel> {
public:
    ExitDialog() { setViewClassName("PopupsPack_1.PopupExitLoseLife"); }

private:
    void assignView() override;
    void updateTexts() override;
};
