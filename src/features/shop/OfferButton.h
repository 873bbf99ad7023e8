// Buys a product of the store that costs less than usual: the old price is crossed out below the new one.
#pragma once

#include "hud/GameButtons.h"

class OfferButton : public TQButton {
public:
    // Without a store there are no prices; whoever presses the button is told so.
    void setProduct(const std::string& productId);
    int discount() const { return _discount; } // in percent

private:
    int _discount = 0;
};
