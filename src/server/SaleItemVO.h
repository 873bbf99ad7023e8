// A lower price for some time, or for so many purchases.
#pragma once

#include "platform/basics/Json.h"
#include "server/Timestamp.h"

#include <string>

struct SaleItemVO {
    explicit SaleItemVO(const Json& record);

    mutable int quantity = -1; // purchases left, or -1 for any number; a sale counts it down
    std::string discount;
    int64_t fromTs = 0, toTs = 0; // moments of the server's time
    double price = 0;

    bool isQuantityBased() const { return quantity != -1; }
    bool isAvailable(int64_t now = Timestamp::time()) const { return toTs >= now && quantity != 0; }
    int priceNow(int usualPrice, int64_t now = Timestamp::time()) const {
        return isAvailable(now) ? static_cast<int>(price) : usualPrice;
    }
    void countPurchase() const { quantity -= quantity > 0; }
};
