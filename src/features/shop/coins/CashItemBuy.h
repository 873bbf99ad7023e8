// One pack of the coin shop: its coins, what comes with them, and its price on the button that buys it.
#pragma once

#include "framework/components/Component.h"
#include "framework/widgets/ZButton.h"
#include "shop/CashItemVO.h"
#include "shop/Pricepoints.h"

class CashItemBuy : public Component {
public:
    static constexpr const char* LOG = "BaseCashShopItem";

    explicit CashItemBuy(std::string productId);
    // Paid with the phone bill. Without a price point the place stays empty.
    explicit CashItemBuy(std::optional<PricepointVO> pricepoint);

    int count() const; // its coins

    // The server's record of the pack, which may ask for a label. Nobody gives one yet.
    void setData(std::shared_ptr<const CashItemVO> record);
    bool isLabelBestValue() const { return _record && _record->isLabelBestValue(); }
    bool isLabelMostPopular() const { return _record && _record->isLabelMostPopular(); }
    bool isAlternativePrice() const { return _record && _record->isAlternativePrice(); }

    // Nothing disables the button yet: the shop itself refuses a second purchase while one runs.
    void activateButton() { _buyButton->setEnabled(true); }
    void onResize() { _buyButton->viewObject()->setPivot({}); }
    void deactivateButton() { _buyButton->setEnabled(false); }

private:
    void assignView() override;
    void updateTexts() override;
    void showBonuses();
    void buy() const;

    std::string _productId;
    std::optional<PricepointVO> _pricepoint;
    std::shared_ptr<const CashItemVO> _record;
    ZButton* _buyButton = nullptr;
};
