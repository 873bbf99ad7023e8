// A strip at the upper edge that tells of the sister game for a while. The game goes on beneath it.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class FakeIOSAdvertisementDialog : public DialogFor<SisterGameStrip> {
public:
    FakeIOSAdvertisementDialog();
    bool isNotice() const override { return true; }
    bool isCloseable() const override { return false; }
    bool isSpinnerEnabled() const override { return false; }

private:
    std::vector<std::string> additionalPackNames() override { return {}; }
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void placeParts() override;
    void follow();
};
