// Shows the sister game to whoever has come to the end of the map.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class LocationPromoDialog : public DialogFor<LocationPromo> {
public:
    LocationPromoDialog() { setViewClassName("PopupsPack_1.PopupCrossPromo"); }

private:
    void assignView() override;
    void updateTexts() override;
    void placeParts() override;
    void follow();
};
