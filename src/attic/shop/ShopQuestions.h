// What else could be asked of the shop's table, the server's packs and the offers made from them.
#pragma once

#include "shop/CashShopModel.h"
#include "shop/StuffShopModel.h"

// ---- Items for coins

// The ids of both VIP items in the table.
constexpr const char *VIP_3_DAYS_ID = "4", *VIP_30_DAYS_ID = "5";

StuffItem getRandomBoosterItemVO(const StuffShopModel& table);
StuffItem getStuffItemVOByNameFromBoosterArray(const StuffShopModel& table, std::string_view name);
StuffItem getStuffByNameFromResourceList(const StuffShopModel& table, std::string_view name);
StuffItem getInfiniteLife120hStuffItemVO(const StuffShopModel& table);
bool checkIsVip(const StuffItemVO& item);
// The boosters and services alone, from the pack "mobile_shop".
void loadSharedItems(SystemManager& systemManager, StuffShopModel& table);
// The game server sends its table unasked, so these two have nothing to request.
inline void updateBoosterDataFromServer(StuffShopModel&) {}
inline void updateServiceDataFromServer(StuffShopModel&) {}

// Whether the web page around a browser build shows its VIP button.
void setEnabledVip(bool isEnabled);

// ---- Packs for money

// The server's record of the starter pack, whose shown prices are the store's.
class StarterPackRecord {
public:
    explicit StarterPackRecord(const CashShopModel& packs);

    int cashItemID() const { return _cashItem ? _cashItem->id : -1; }
    const CashShopModel::Pack& cashItem() const { return _cashItem; }
    double getPackPrice() const { return _cashItem ? _cashItem->price() : 0; }
    double getPackOldPrice() const { return _cashItem ? _cashItem->oldPrice() : 0; }
    std::string getPackCurrency() const { return _cashItem ? _cashItem->currencyType() : ""; }

private:
    CashShopModel::Pack _cashItem;
};

// The offer of the first purchase, from a whole answer of the server that brings packs too.
void updatePaidData(SystemManager& systemManager, const Json& answer);
