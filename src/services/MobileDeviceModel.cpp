/*
 * Gives the ids of the phone and of the installation, and the game's version as text or as a
 * number that can be compared.
 */
#include "services/MobileDeviceModel.h"

#include "core/utils/ObjectUtil.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

#include <random>

const std::string& MobileDeviceModel::tovuID() {
    return Machine::current().phone.facts.deviceId;
}

std::string MobileDeviceModel::tovuUniqueID() {
    constexpr const char* KEY = "unique_id";
    ValueGroup& settings = Machine::current().store.group("settings");
    // Anything but a text, as on the first run, is replaced by a new id; later calls read the kept
    // one.
    if (!settings.get(KEY).is_string())
        settings.set(KEY, md5(tovuID() + std::to_string(std::random_device()())));
    return ObjectUtil::toText(settings.get(KEY));
}

std::string MobileDeviceModel::getVersion(bool isPadded) {
    const std::string& version = Machine::current().phone.facts.appVersion;
    return isPadded ? std::to_string(versionNumber(version)) : version;
}

int MobileDeviceModel::versionNumber(std::string_view version) {
    constexpr int PART = 1000;
    int number = 0, part = 0;
    for (char sign : version) {
        if (sign == '.')
            number = (number + std::exchange(part, 0)) * PART;
        else if (std::isdigit(static_cast<unsigned char>(sign)))
            part = (part * 10 + sign - '0') % PART;
    }
    // "1.26.5" goes from 1000 to 1026000 and ends as 1026005. "1.26" is only 1026, so compare
    // versions with equally many parts.
    return number + part;
}
