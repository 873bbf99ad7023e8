/*
 * Reads the installed settings anew at each call; text that doesn't parse counts as an empty
 * object too.
 */
#include "app/BuildSettings.h"

#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

Json buildSettings() {
    constexpr const char* FILE = "embedded/settings.json";
    auto content = Machine::current().install.read(FILE);
    return content ? parseJson(*content, FILE).value_or(Json::object()) : Json::object();
}
