#include "core/config/DeviceQualityIdentifier.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "core/utils/StringUtil.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"

#include <map>

static int shorterScreenSide() {
    const PhoneFacts& phone = Machine::current().phone.facts;
    return std::min(phone.screenWidth, phone.screenHeight);
}

std::string DatabaseDeviceItemVO::toString() const {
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
    const auto found = std::find_if(_devices.rbegin(), _devices.rend(), [&](const auto& device) {
        return StringUtil::upperCase(device.modelName) == StringUtil::upperCase(modelName);
    });
    return found == _devices.rend() ? nullptr : &*found;
}

DeviceQualityIdentifier::DeviceQualityIdentifier(bool isMobile, const BaseDevicesDatabase& devices)
    : _isMobile(isMobile) {
    const DatabaseDeviceItemVO* found = devices.getDBDeviceByModelName(model());
    if (found)
        Log::log(LOG, this, "DeviceQualityIdentifier :: _currentDBDevice =", found->toString());
    const DatabaseDeviceItemVO row = found ? *found : DatabaseDeviceItemVO();
    _isTablet = row.isTablet == row.UNDECIDED ? isTabletByDisplay() : row.isTablet == 1;
    _isHD = row.isHD == row.UNDECIDED ? isHDByDisplay() : row.isHD == 1;
    const PhoneFacts& phone = Machine::current().phone.facts;
    if (row.isTablet == row.UNDECIDED)
        Log::log(LOG, this, "isMobile:", isMobile, "shorter side:", shorterScreenSide(),
                 "dpi:", phone.screenDpi, "isTablet:", _isTablet);
    if (row.isHD == row.UNDECIDED)
        Log::log(LOG, this, "isMobile:", isMobile, "isTablet:", _isTablet, "resolution:", phone.screenWidth,
                 phone.screenHeight, "HD from:", HD_SIDE_LENGTH, "isHD:", _isHD);
}

bool DeviceQualityIdentifier::isTabletByDisplay() const {
    constexpr double PHONE_INCHES = 3; // a phone's shorter side is at most so long
    return _isMobile && shorterScreenSide() > PHONE_INCHES * Machine::current().phone.facts.screenDpi;
}

bool DeviceQualityIdentifier::isHDByDisplay() const {
    return _isMobile && _isTablet && shorterScreenSide() >= HD_SIDE_LENGTH;
}

int DeviceQualityIdentifier::APP_SD_HEIGHT() {
    return static_cast<int>(Device::INITIAL_HD_HEIGHT * Device::SD_QUALITY_COEFF * Device::SCALE_COEFF);
}

std::string DeviceQualityIdentifier::generationOf(const std::string& identifier) {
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
    const auto found = GENERATIONS.find(identifier);
    return found == GENERATIONS.end() ? "" : found->second;
}

void DeviceQualityIdentifier::traceState() const {
    const PhoneFacts& phone = Machine::current().phone.facts;
    const Stage* stage = Stage::current();
    const auto size = [](int width, int height) {
        return std::to_string(width) + "x" + std::to_string(height);
    };
    const std::string screen = size(phone.screenWidth, phone.screenHeight);
    const std::pair<const char*, LogValue> lines[] = {
        {"model", model()},
        {"stage size", stage ? size(stage->pixelWidth(), stage->pixelHeight()) : "none"},
        {"full-screen size", screen},
        {"resolution@dpi", screen + "@" + LogValue(phone.screenDpi).text},
        {"os", phone.systemText},
        {"isHD", _isHD},
        {"isTablet", _isTablet},
        {"isHD by display", isHDByDisplay()},
        {"isTablet by display", isTabletByDisplay()},
        {"deviceName", phone.model},
        {"manufacturer", phone.manufacturer},
        {"operatingSystem", phone.system},
        {"operatingSystemVersion", phone.systemVersion},
        {"mobileCarrier", phone.carrier},
    };
    std::string text = "\n======== DEVICE INFO ========";
    for (const auto& [label, value] : lines)
        text.append("\n").append(label).append(": ").append(value.text);
    Log::log(LOG, this, text + "\n-----------------------------");
}
