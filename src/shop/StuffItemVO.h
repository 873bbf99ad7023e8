// What coins buy: boosters, more moves, lives, resources, charges of a hero's skill.
#pragma once

#include "server/SaleItemVO.h"

#include <memory>
#include <optional>
#include <string_view>

struct StuffItemVO {
    static constexpr std::string_view TYPE_BOOSTER = "booster", TYPE_SERVICE = "service",
                                      TYPE_RESOURCE = "resource", TYPE_SKILLS = "skills";

    // A value that is missing or no number is 0.
    explicit StuffItemVO(const Json& record);

    int id = 0; // one of its type
    std::string type, name;
    std::string currency;
    int price = 0, oldPrice = 0;
    int buingCount = 0;  // what one purchase gives: moves, seconds, lives, pieces
    int askCount = 0;    // what a friend's help gives
    int durationSec = 0; // of VIP and infinite lives
    int endTimeSec = 0;
    int minPlayerLevel = 0;
    int vipType = 0, vipBonusTime = 0, vipBonusMoveCount = 0;
    bool isVisible = false;
    std::string titleTextKey, hint;
    std::string itemInfo; // its name in statistics
    std::string iconTextureName;
    std::optional<SaleItemVO> saleItemVO;

    bool isBooster() const { return type == TYPE_BOOSTER; }
    bool isService() const { return type == TYPE_SERVICE; }
    bool isResource() const { return type == TYPE_RESOURCE; }
    std::string toString() const; // for the log
    int priceNow() const { return saleItemVO ? saleItemVO->priceNow(price) : price; }
};

using StuffItem = std::shared_ptr<const StuffItemVO>;
