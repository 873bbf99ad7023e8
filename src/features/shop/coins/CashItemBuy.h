// One pack of the coin shop: its coins, what comes with them, and its price on the button that buys it.
#pragma once

#include "framework/components/Component.h"
#include "shop/CashItemVO.h"
#include "shop/Pricepoints.h"

class CashItemBuy : public Component {
public:
    static constexpr const char* LOG = "BaseCashShopItem";

    explicit CashItemBuy(std::string productId) : _productId(std::move(productId)) {}
    // Paid with the phone bill. Without a price point the place stays empty.
    explicit CashItemBuy(std::optional<PricepointVO> pricepoint) : _pricepoint(std::move(pricepoint)) {}

    int count() const; // its coins

    // The server's record of the pack, which may ask for a label. Nobody gives one yet.
    void setData(std::shared_ptr<const CashItemVO> record) { _record = std::move(record); }
    bool isLabelBestValue() const { return _record && _record->isLabelBestValue(); }
    bool isLabelMostPopular() const { return _record && _record->isLabelMostPopular(); }
    bool isAlternativePrice() const { return _record && _record->isAlternativePrice(); }

private:
    void assignView() override;
    void updateTexts() override;
    void showBonuses();
    void buy() const;

    std::string _productId;
    std::optional<PricepointVO> _pricepoint;
    std::shared_ptr<const CashItemVO> _record;
};
