/*
 * Answers questions about a device from its names: whether it is a tablet or HD, whether it runs
 * iOS 5 and which generation it belongs to. Both questions to the database look the model up first
 * and fall back on the screen when there is no row or the row is undecided. The functions of
 * Devices use no such rows; they go by fixed prefixes, the system's text, constants and a built-in
 * table.
 */
#include "attic/foundations/Devices.h"

#include "core/config/Device.h"
#include "core/utils/StringUtil.h"
#include "platform/machine/Machine.h"

#include <map>

std::string DatabaseDeviceItemVO::toString() const {
    // The flags are printed as numbers, so an undecided one shows as -1.
    const std::pair<const char*, int> fields[] = {
        {"isTablet", isTablet},
        {"isHD", isHD},
        {"declaredScreenResulutionX", declaredScreenResulutionX},
        {"declaredScreenResulutionY", declaredScreenResulutionY},
        {"declaredScreenDPI", declaredScreenDPI},
        {"realScreenResolutionX", realScreenResolutionX},
        {"realScreenResolutionY", realScreenResolutionY},
        {"realScreenDPI", realScreenDPI},
    };
    std::string text = "[DatabaseDeviceItemVO] modelName: " + modelName;
    for (const auto& [name, value] : fields)
        text.append(", ").append(name).append(": ").append(std::to_string(value));
    return text;
}

const DatabaseDeviceItemVO* BaseDevicesDatabase::getDBDeviceByModelName(const std::string& modelName) const {
    // The search runs from the back, so that a row added later hides an earlier one of the same
    // name. The pointer leads into the vector: use it before the next addDevice, which may move
    // the rows.
    const auto found = std::find_if(_devices.rbegin(), _devices.rend(), [&](const auto& device) {
        return StringUtil::upperCase(device.modelName) == StringUtil::upperCase(modelName);
    });
    return found == _devices.rend() ? nullptr : &*found;
}

bool BaseDevicesDatabase::isTablet(const DeviceQualityIdentifier& device) const {
    const DatabaseDeviceItemVO* known = getDBDeviceByModelName(device.model());
    // A row with 0 overrules a screen that looks like a tablet's; a row with -1 counts as no row
    // at all.
    return known && known->isTablet != known->UNDECIDED ? known->isTablet == 1 : device.isTablet();
}

bool BaseDevicesDatabase::isHD(const DeviceQualityIdentifier& device) const {
    const DatabaseDeviceItemVO* known = getDBDeviceByModelName(device.model());
    return known && known->isHD != known->UNDECIDED ? known->isHD == 1 : device.isHD();
}

bool Devices::isIphoneHD(const std::string& model) {
    // These are names with a space, so "iPhone 6 Plus" passes too, while the hardware identifier
    // "iPhone5,3" does not.
    return model.starts_with("iPhone 5") || model.starts_with("iPhone 6");
}

// Such a device calls its system "iPhone OS 5.1".
bool Devices::isIOS5() {
    const std::string& text = Machine::current().phone.facts.systemText;
    const size_t at = text.find("OS");
    // In "iPhone OS 5.1" the "OS" starts at 7, so the digit stands at 10, past two letters and a
    // space. The size is checked before the character is read.
    return Device::isIOS() && at != std::string::npos && at + 3 < text.size() && text[at + 3] == '5';
}

int Devices::APP_SD_HEIGHT() {
    // The cast drops the fraction and does not round.
    return static_cast<int>(Device::INITIAL_HD_HEIGHT * Device::SD_QUALITY_COEFF * Device::SCALE_COEFF);
}

std::string Devices::generationOf(const std::string& identifier) {
    static const std::map<std::string, std::string> GENERATIONS = {
        // iPhones
        {"iPhone1,1", "1"},
        {"iPhone1,2", "3G"},
        {"iPhone2,1", "3GS"},
        {"iPhone3,1", "4"},
        {"iPhone3,2", "4"},
        {"iPhone3,3", "4"},
        {"iPhone4,1", "4S"},
        {"iPhone5,1", "5"},
        {"iPhone5,2", "5"},
        {"iPhone5,3", "5C"},
        {"iPhone5,4", "5C"},
        {"iPhone6,1", "5S"},
        {"iPhone6,2", "5S"},
        {"iPhone7,1", "6 Plus"},
        {"iPhone7,2", "6"},
        // iPads
        {"iPad1,1", "1"},
        {"iPad2,1", "2"},
        {"iPad2,2", "2"},
        {"iPad2,3", "2"},
        {"iPad2,4", "2"},
        {"iPad2,5", "Mini"},
        {"iPad2,6", "Mini"},
        {"iPad2,7", "Mini"},
        {"iPad3,1", "3"},
        {"iPad3,2", "3"},
        {"iPad3,3", "3"},
        {"iPad3,4", "4"},
        {"iPad3,5", "4"},
        {"iPad3,6", "4"},
        {"iPad4,1", "Air"},
        {"iPad4,2", "Air"},
        {"iPad4,3", "Air"},
        {"iPad4,4", "Mini 2"},
        {"iPad4,5", "Mini 2"},
        {"iPad4,6", "Mini 2"},
        {"iPad4,7", "Mini 3"},
        {"iPad4,8", "Mini 3"},
        {"iPad4,9", "Mini 3"},
        {"iPad5,3", "Air 2"},
        {"iPad5,4", "Air 2"},
        // iPods
        {"iPod1,1", "1"},
        {"iPod2,1", "2"},
        {"iPod3,1", "3"},
        {"iPod4,1", "4"},
        {"iPod5,1", "5"},
    };
    // Only the exact identifier is found. The answer does not tell the family: "iPhone1,1",
    // "iPad1,1" and "iPod1,1" all give "1".
    const auto found = GENERATIONS.find(identifier);
    return found == GENERATIONS.end() ? "" : found->second;
}
