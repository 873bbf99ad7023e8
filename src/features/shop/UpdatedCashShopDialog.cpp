/*
 * Takes the place of the base class's reordering, which calls it when the packs are ready, and
 * splits them into two pages.
 */
#include "features/shop/UpdatedCashShopDialog.h"

#include "framework/widgets/ZButton.h"

void UpdatedCashShopDialog::setOrderCashItems() {
    attach<ZButton>("BtnLeft").click([this] { showPage(0); });
    attach<ZButton>("BtnRight").click([this] { showPage(1); });
    showPage(0);
}

void UpdatedCashShopDialog::showPage(int page) {
    constexpr int ROWS = 3;
    // Integer division gives the page: packs 0 to 2 belong to page 0, 3 to 5 to page 1.
    for (int pack = 0; pack < 2 * ROWS; ++pack)
        part("ItemCoinsPack" + std::to_string(pack + 1)).setVisible(pack / ROWS == page);
    part("BtnLeft").setVisible(page > 0);
    part("BtnRight").setVisible(page == 0);
}
