// One pack of the coin shop: its coins, what comes with them, and its price on the button that buys it.
#pragma once

#include "framework/components/Component.h"
#include "services/BillingService.h"

class CashItemBuy : public Component {
public:
    explicit CashItemBuy(const StoreProductVO& product) : _product(product) {}

private:
    void assignView() override;
    void updateTexts() override;

    const StoreProductVO& _product;
};
