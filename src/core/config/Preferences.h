// The player's settings on this device: sound, language, and what was already shown. Written at once.
#pragma once

#include "platform/basics/Json.h"

class Preferences {
public:
    static constexpr const char* LOG = "preferences";

    // Opens the store; later calls change nothing.
    static void initialize(std::string_view name);

    // `otherwise` where nothing is stored, or something of another type.
    static bool getSetting(std::string_view key, bool otherwise);
    static int getSetting(std::string_view key, int otherwise);
    static double getSetting(std::string_view key, double otherwise);
    static std::string getSetting(std::string_view key, const char* otherwise);

    static void setSetting(std::string_view key, const Json& value);
    static void deleteSetting(std::string_view key);
    static void clear();
};
