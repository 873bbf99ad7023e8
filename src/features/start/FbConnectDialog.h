// Invites a guest to connect with Facebook, and closes by itself once that is done.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"
#include "resource/ConstantsAsset.h"

class FbConnectDialog : public DialogFor<FbConnect> {
public:
    FbConnectDialog() { setViewClassName("PopupsPack_2.PopupFbConnect"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX};
    }
    void assignView() override;
    void updateTexts() override;
};
