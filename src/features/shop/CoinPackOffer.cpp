/*
 * Shows a pack by switching on one of four ready pictures and hands its store product to the
 * button, which finds the price itself. The button exists only once the view is assigned, so
 * setPack must come after that.
 */
#include "features/shop/CoinPackOffer.h"

#include "features/shop/OfferButton.h"
#include "shop/FirstPaidModel.h"

void CoinPackOffer::assignView() {
    _button = &attach<OfferButton>("BtnBuy");
}

void CoinPackOffer::setPack(const CashItemVO& pack) {
    constexpr int COINS[] = {50, 135, 275, 575}; // each has a picture of its own
    // 135 coins show ImageCoins2; an amount outside the list shows no picture.
    for (int picture = 1; picture <= 4; ++picture)
        part("ContainerPrize.ImageCoins" + std::to_string(picture))
            .setVisible(COINS[picture - 1] == pack.buingCount);
    translate("tfMoney", "coin_col_text", {pack.buingCount});
    _button->setProduct(FirstPaidModel::productOf(pack));
}
