// The last level of a location is won. Its picture and its name are shown, and friends can hear of it.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class CheckBox;

class FinishLocationDialog : public DialogFor<FinishLocation> {
public:
    FinishLocationDialog() { setViewClassName("PopupsPack_2.PopupFinishLocation"); }

private:
    void assignView() override;
    void unassignView() override { _pictures = nullptr; }
    void updateTexts() override;
    void showPicture();
    void showLoginState();
    void shareAndClose();
    std::string locationName() const;

    CheckBox* _share = nullptr;
    Pack _pictures;
};
