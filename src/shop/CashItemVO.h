// A pack that the store sells, as the game server describes it: its coins, what comes with them, its price.
#pragma once

#include "shop/StuffItemVO.h"

#include <map>
#include <vector>

struct BonusCashItemVO {
    static constexpr const char *COINS = "coins", *SERVICE = "service";

    explicit BonusCashItemVO(const Json& record);
    Json record() const;

    int bonusCount = 0;
    std::string bonusType, bonusId;
    bool isSale = false;

    bool isCoinsBonus() const { return bonusType == COINS; }
};

struct CurrencyAndPriceVO {
    std::string currencyType;
    double price = 0, oldPrice = 0;
};

class CashItemVO {
public:
    static constexpr int LABEL_PROMO_BEST_VALUE = 1, LABEL_PROMO_MOST_POPULAR = 2;

    explicit CashItemVO(const Json& record);

    int id = 0, type = 0;
    int buingCount = 0; // coins
    std::string titleTextKey, descriptionTextKey;
    bool isVisible = false, isOnePurchase = false;
    std::optional<BonusCashItemVO> coinsBonusCashItemVO; // all of them together
    std::vector<BonusCashItemVO> otherBonusCashItemVOVec;
    std::optional<SaleItemVO> saleItemVO;
    int labelPromotionalID = 0;
    std::vector<std::string> extendedInfo;

    double price() const { return _current.price; }
    double oldPrice() const { return _current.oldPrice; }
    const std::string& currencyType() const { return _current.currencyType; }
    // Its own price in that currency, or else the usual one times `rate`.
    void setCurrency(const std::string& currency, double rate);

    bool isHasBonus() const { return coinsBonusCashItemVO || !otherBonusCashItemVOVec.empty(); }
    bool isLabelBestValue() const { return labelPromotionalID == LABEL_PROMO_BEST_VALUE; }
    bool isLabelMostPopular() const { return labelPromotionalID == LABEL_PROMO_MOST_POPULAR; }
    bool isHasLabelPromo() const { return labelPromotionalID > 0; }
    bool isAlternativePrice() const { return hasTag("alt_price"); }
    int64_t bonusPercent() const; // its bonus coins, against its own
    // Of the bonuses that are not coins. With an empty id any of the type will do.
    const BonusCashItemVO* getBonusByTypeAndId(std::string_view type, std::string_view id = {}) const;
    bool hasTag(std::string_view tag) const;
    std::string toString() const; // for the log

private:
    CurrencyAndPriceVO _usual, _current;
    std::map<std::string, CurrencyAndPriceVO> _others;
};
