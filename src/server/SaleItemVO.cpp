/*
 * Reads a sale from its record; without a quantity it is unlimited, and without an end it counts
 * as over.
 */
#include "server/SaleItemVO.h"

#include "core/utils/ObjectUtil.h"

SaleItemVO::SaleItemVO(const Json& record) : discount(ObjectUtil::text(record, "discount")) {
    const JsonReader sale(record, "a sale");
    quantity = sale.integer("available_quantity", -1);
    fromTs = sale.longInteger("from_ts", int64_t{0});
    toTs = sale.longInteger("to_ts", int64_t{0});
    price = sale.number("price", 0.0);
}
