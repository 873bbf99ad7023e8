// Invites a guest to connect with Facebook, and closes by itself once that is done.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class FbConnectDialog : public DialogFor<FbConnect> {
public:
    FbConnectDialog() { setViewClassName("PopupsPack_2.PopupFbConnect"); }

private:
    void assignView() override;
    void updateTexts() override;
};
