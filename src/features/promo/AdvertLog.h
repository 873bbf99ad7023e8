// The offers and the banner write into the game's main log, each line under the name of its module:
//     (InGameBanner warn the text);
#pragma once

#include "core/Log.h"

struct AdvertLog {
    static constexpr const char* CHANNEL = "main";

    template <class... Values> void info(const Values&... values) const {
        Log::log(CHANNEL, line("info", {values...}));
    }
    template <class... Values> void warn(const Values&... values) const {
        Log::warn(CHANNEL, line("warn", {values...}));
    }
    template <class... Values> void error(const Values&... values) const {
        Log::error(CHANNEL, line("error", {values...}));
    }

    std::string line(const char* level, std::initializer_list<LogValue> values) const {
        std::string text = std::string("(") + module + " " + level;
        for (const LogValue& value : values)
            text += " " + value.text;
        return text + ");";
    }

    const char* module;
};

inline constexpr AdvertLog OFFERS_LOG{"CrossPromo_Offers"}, BANNER_LOG{"InGameBanner"};
