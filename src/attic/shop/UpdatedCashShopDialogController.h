// The entries of the paged coin shop, one for each product of the store, and the page that is shown of them.
#pragma once

#include "attic/shop/Pricepoints.h"
#include "services/BillingService.h"
#include "shop/CashShopModel.h"

class SystemManager;

struct UpdatedCashItemData {
    std::string mobileCashItemID;                 // the product; "" for a price point
    int mobileCashItemBuingCount = 0;             // coins
    std::optional<PriceInfoVO> mobilePriceInfoVO; // the store's
    int imageIndex = -1;                          // of the picture, 1 to 6
    CashShopModel::Pack cashItem;                 // the server's record, where somebody has given one
    std::optional<PricepointVO> webPricepointVO;

    std::string priceLabel() const;                   // as it stands on the button
    std::string mobileLanguageDescriptionTag() const; // the text of its name
    std::string imageName() const { return imageIndex < 0 ? "" : "ImageCoins" + std::to_string(imageIndex); }
    bool operator==(const UpdatedCashItemData&) const = default;
};

class UpdatedCashShopDialogModel : public EventDispatcher {
public:
    static constexpr Event<> DATA_CHANGED{"dataChanged"};
    using Items = std::vector<UpdatedCashItemData>;

    int itemsCount = 3; // on a page

    const Items& initialItems() const { return _items; }
    void setInitialItems(Items items);
    void refresh() { showFrom(0); } // back to the first page

    Items itemsDataProvider() const; // the page
    int displayItemIndex() const { return _first; }
    void nextPage() { showFrom(_first + itemsCount); }
    void previousPage() { showFrom(_first - itemsCount); }
    bool isCanShiftLeft() const { return _first > 0; }
    bool isCanShiftRight() const { return _first + itemsCount < std::ssize(_items); }

private:
    void showFrom(int first);

    Items _items;
    int _first = 0;
};

class UpdatedCashShopDialogController {
public:
    UpdatedCashShopDialogController(SystemManager& systemManager, MobilePricepointController& pricepoints);

    UpdatedCashShopDialogModel& model() { return _model; }
    void refreshItems(); // those of the store

    // Between the store and the phone bill.
    void changeState();
    bool isUsePricepoint() const { return _isUsePricepoint; }
    bool isPricepointsAvailable() const { return _pricepoints.isOffered(); }
    void changeCountry() { _pricepoints.nextCounty(); }
    const std::string& getCountryName() const { return _pricepoints.currentMobileCountryName(); }

private:
    void rebuild();
    UpdatedCashShopDialogModel::Items storeItems() const;
    UpdatedCashShopDialogModel::Items pricepointItems(bool isPayer) const;

    SystemManager& _systemManager;
    MobilePricepointController& _pricepoints;
    UpdatedCashShopDialogModel _model;
    bool _isUsePricepoint = false;
    Listener _packsListener, _countryListener;
};
