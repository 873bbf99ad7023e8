#include "server/MobileConfigVO.h"

#include "core/Device.h"
#include "core/Log.h"
#include "platform/basics/Json.h"
#include "platform/machine/Files.h"

#include <nlohmann/json.hpp>

MobileConfigVO MobileConfigVO::read(const Folder& install) {
    constexpr const char* FILE = "embedded/settings.json";
    MobileConfigVO config;
    config.platform = Device::isIOS() ? "ios" : "android";
    std::optional<Bytes> content = install.read(FILE);
    std::optional<Json> json = content ? parseJson(*content, FILE) : std::nullopt;
    if (!json)
        return config;
    JsonReader settings(*json, FILE);
    config.requestKey = settings.text("request_key", "");
    config.saveSalt = settings.text("save_salt", "");
    if (!settings.ok())
        Log::error("MobileConfigVO", settings.problem());
    return config;
}
