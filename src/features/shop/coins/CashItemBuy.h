// One pack of the coin shop: its coins, what comes with them, and its price on the button that buys it.
#pragma once

#include "framework/components/Component.h"

class ZButton;

class CashItemBuy : public Component {
public:
    static constexpr const char* LOG = "BaseCashShopItem";

    explicit CashItemBuy(std::string productId);

    virtual int count() const; // its coins

protected:
    void assignView() override;
    void updateTexts() override;
    virtual std::string price() const;
    virtual void buy() const;

    ZButton* _buyButton = nullptr;

private:
    void showBonuses();

    std::string _productId;
};
