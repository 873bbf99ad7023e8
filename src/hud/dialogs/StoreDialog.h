// A dialog that sells for money. While the store has not named its prices it doesn't appear, and the player
// is told so instead.
#pragma once

#include "framework/dialogs/Dialog.h"

class StoreDialog : public Dialog {
protected:
    StoreDialog() { useAsyncDialogMode = false; }

    virtual void tellNoStore();

private:
    bool checkCreateView() override;
    void callShowStart() override;
};
