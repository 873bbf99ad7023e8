/*
 * Builds a shop item from one JSON record, field by field in the order of the struct, with no
 * check of the values, since StuffShopModel::update looks for bad prices before it builds its
 * lists.
 */
#include "shop/StuffItemVO.h"

#include "core/utils/ObjectUtil.h"

#include <nlohmann/json.hpp>

using ObjectUtil::integer, ObjectUtil::text, ObjectUtil::valueOf;

StuffItemVO::StuffItemVO(const Json& record)
    : id(integer(record, "id")),
      type(text(record, "type")),
      name(text(record, "name")),
      currency(text(record, "currency")),
      price(integer(record, "price")),
      oldPrice(integer(record, "old_price")),
      buingCount(integer(record, "count")),
      askCount(integer(record, "ask_count")),
      durationSec(integer(record, "duration")),
      endTimeSec(integer(record, "end_time")),
      minPlayerLevel(integer(record, "min_level")),
      vipType(integer(record, "vip_type")),
      vipBonusTime(integer(record, "bonus_time")),
      vipBonusMoveCount(integer(record, "bonus_moves")),
      isVisible(ObjectUtil::isTrue(valueOf(record, "visible"))),
      titleTextKey(text(record, "title")),
      hint(text(record, "hint")),
      itemInfo(text(record, "item_info")),
      iconTextureName(text(record, "icon")) {
    // Without an object under "sale" saleItemVO stays empty, and priceNow() then gives the plain
    // price. An empty object still makes a sale, whose own priceNow() decides.
    if (const Json& sale = valueOf(record, "sale"); sale.is_object())
        saleItemVO.emplace(sale);
}

std::string StuffItemVO::toString() const {
    return "id " + std::to_string(id) + " name " + name + " type " + type + " price " + std::to_string(price);
}
