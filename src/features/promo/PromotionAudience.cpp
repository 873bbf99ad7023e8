/*
 * Turns what the advert servers are told about the player into JSON, works out an age from a
 * birthday, and packs values as text fields into a request.
 */
#include "features/promo/PromotionAudience.h"

#include "core/utils/ObjectUtil.h"

#include <nlohmann/json.hpp>

#include <cstdio>
#include <ctime>

Json PromotionAudience::data() const {
    return {{"country", country}, {"age", age},       {"sex", gender},
            {"level", level},     {"paid", paidType}, {"days_in", daysInGame}};
}

// A birthday that can't be read as three numbers gives 0, and so does one in the future. A
// birthday still to come this year takes one off: on 24 March 2020 somebody born on "1990-3-25" is
// 2020 - 1990 - 1 = 29.
int PromotionAudience::ageOf(const std::string& birthday, int64_t now) {
    int year = 0, month = 0, day = 0;
    if (std::sscanf(birthday.c_str(), "%4d-%2d-%2d", &year, &month, &day) != 3)
        return 0;
    const std::time_t moment = now;
    std::tm today{};
    localtime_r(&moment, &today);
    const bool isStillToCome = std::pair(month, day) > std::pair(today.tm_mon + 1, today.tm_mday);
    return std::max(0, today.tm_year + 1900 - year - isStillToCome);
}

HttpRequest promotionRequest(std::string url, const Json& values) {
    HttpRequest request{.url = std::move(url), .headers = {{"Content-type", "application/json"}}};
    for (const auto& [key, value] : values.items())
        request.form.emplace_back(key, ObjectUtil::toText(value));
    return request;
}
