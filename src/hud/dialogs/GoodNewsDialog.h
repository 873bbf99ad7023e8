// What a dialog with good news shares with others: friends may hear of it, and a guest is offered to connect.
#pragma once

#include "framework/dialogs/Dialog.h"

class GoodNewsDialog : public Dialog {
protected:
    virtual void tellFriends() = 0;
    virtual void openNext() {} // what follows, when it has been read

    // Those who override these call them.
    void assignView() override;
    void updateTexts() override;
    void placeParts() override;
    void baseCloseButton_onClick() override;

private:
    void tellOrConnect();
};
