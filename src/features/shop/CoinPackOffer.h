// A pack of coins that costs less than usual: its picture, its coins and the button that buys it.
#pragma once

#include "framework/components/Component.h"

class CashItemVO;
class OfferButton;

class CoinPackOffer : public Component {
public:
    void setPack(const CashItemVO& pack);
    OfferButton& button() { return *_button; }

private:
    void assignView() override;

    OfferButton* _button = nullptr;
};
