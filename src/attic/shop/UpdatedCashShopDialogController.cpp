/*
 * Makes the list of coin entries, from the store's products or from price points, and cuts it into
 * pages. A call to refreshItems or changeState, new pack data and, for price points, another
 * country all end in rebuild. That makes the whole list anew, and the model goes back to the first
 * page and tells its listeners.
 */
#include "attic/shop/UpdatedCashShopDialogController.h"

#include "core/SystemManager.h"
#include "player/PlayerController.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"

#include <algorithm>

static constexpr int COIN_PICTURES = 6;

std::string UpdatedCashItemData::priceLabel() const {
    if (webPricepointVO)
        return priceText(webPricepointVO->payerAmount, webPricepointVO->currency);
    return mobilePriceInfoVO ? mobilePriceInfoVO->text() : "0 USD";
}

std::string UpdatedCashItemData::mobileLanguageDescriptionTag() const {
    return "mob_pack_" + std::to_string(mobileCashItemBuingCount);
}

void UpdatedCashShopDialogModel::setInitialItems(Items items) {
    _items = std::move(items);
    refresh();
}

// The last page is always full, so it may repeat entries of the one before it.
void UpdatedCashShopDialogModel::showFrom(int first) {
    // With 7 entries, the page after 3 asks for 6 and gets 7 - 3 = 4, so entries 4 and 5 are seen
    // twice. For a list shorter than a page the limit is negative, so the bound of 0 must be
    // applied last. The size is cast first, as an unsigned one would wrap.
    _first = std::max(0, std::min(first, static_cast<int>(_items.size()) - itemsCount));
    dispatch(DATA_CHANGED);
}

UpdatedCashShopDialogModel::Items UpdatedCashShopDialogModel::itemsDataProvider() const {
    // A list of two ends at its own end here, since three steps from the start would run past it.
    return {_items.begin() + _first, isCanShiftRight() ? _items.begin() + _first + itemsCount : _items.end()};
}

UpdatedCashShopDialogController::UpdatedCashShopDialogController(SystemManager& systemManager,
                                                                 MobilePricepointController& pricepoints)
    : _systemManager(systemManager),
      _pricepoints(pricepoints) {
    // The store's entries don't depend on the country. A change made while they are shown is
    // picked up when changeState rebuilds.
    _countryListener = _pricepoints.on(MobilePricepointController::CHANGE_COUNTRY, [this] {
        if (_isUsePricepoint)
            rebuild();
    });
}

void UpdatedCashShopDialogController::refreshItems() {
    _isUsePricepoint = false;
    // One member holds the listener, so a further call replaces it. New packs rebuild whichever
    // list is chosen then.
    _packsListener = _systemManager.getController<ShopController>()->cashShopModel().on(
        CashShopModel::PACKS_DATA_UPDATED, [this] { rebuild(); });
    rebuild();
}

void UpdatedCashShopDialogController::changeState() {
    _isUsePricepoint = !_isUsePricepoint;
    rebuild();
}

void UpdatedCashShopDialogController::rebuild() {
    const bool isPayer =
        _systemManager.getController<PlayerController>()->mePlayerModel().hasRealCashPayment();
    UpdatedCashShopDialogModel::Items items = _isUsePricepoint ? pricepointItems(isPayer) : storeItems();
    for (int place = 0; auto& item : items) {
        // Pictures go up from 1, or down from 6 for one who has paid. The ninth entry would get 9
        // or -2, which the clamp turns into 6 or 1.
        item.imageIndex = std::clamp(isPayer ? COIN_PICTURES - place : place + 1, 1, COIN_PICTURES);
        ++place;
    }
    _model.setInitialItems(std::move(items));
}

UpdatedCashShopDialogModel::Items UpdatedCashShopDialogController::storeItems() const {
    const auto& shop = *_systemManager.getController<ShopController>();
    UpdatedCashShopDialogModel::Items items;
    // The coins are read from the product's id, and cashItem stays empty.
    for (const StoreProducts::Product& product : StoreProducts::ALL)
        items.push_back(
            {product.id, StoreProducts::numberIn(product.id), shop.billing().getProductPrice(product.id)});
    return items;
}

UpdatedCashShopDialogModel::Items UpdatedCashShopDialogController::pricepointItems(bool isPayer) const {
    UpdatedCashShopDialogModel::Items items;
    // Without a group the list is empty, and so is the page.
    if (const auto group = _pricepoints.getTruncatedCurrentPricepointVOCombiner(COIN_PICTURES))
        for (const PricepointVO& point : group->pricepointVOVec)
            items.push_back({.mobileCashItemBuingCount = point.buingCoins, .webPricepointVO = point});
    // Together with the falling picture numbers in rebuild, six points keep their own pictures
    // when turned round.
    if (isPayer)
        std::ranges::reverse(items);
    return items;
}
