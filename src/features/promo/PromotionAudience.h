// What the servers of adverts for other games are told about the player.
#pragma once

#include "platform/basics/Json.h"
#include "platform/machine/Http.h"

struct PromotionAudience {
    int age = 0; // in years; 0 where the player doesn't say
    int gender = 0;
    int level = 0;
    int paidType = 0;
    int daysInGame = 0;
    std::string country;

    Json data() const; // under the keys that these servers know

    // Of somebody born on "1990-3-25", at a moment in seconds since 1970.
    static int ageOf(const std::string& birthday, int64_t now);
};

// A GET request in the form that these servers expect.
HttpRequest promotionRequest(std::string url, const Json& values);
