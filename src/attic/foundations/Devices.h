// What is known of devices by their names. The game goes by their screens.
#pragma once

#include "core/config/DeviceQualityIdentifier.h"

#include <string>
#include <vector>

// What is known of one model, where its screen would mislead.
struct DatabaseDeviceItemVO {
    static constexpr int UNDECIDED = -1; // then the screen decides; 1 is yes, anything else no

    std::string modelName;
    int isTablet = UNDECIDED, isHD = UNDECIDED;
    int declaredScreenResulutionX = 0, declaredScreenResulutionY = 0, declaredScreenDPI = 0;
    int realScreenResolutionX = 0, realScreenResolutionY = 0, realScreenDPI = 0;

    std::string toString() const;
};

class BaseDevicesDatabase {
public:
    void addDevice(DatabaseDeviceItemVO device) { _devices.push_back(std::move(device)); }
    // Case is ignored, and of two rows the later one wins.
    const DatabaseDeviceItemVO* getDBDeviceByModelName(const std::string& modelName) const;

    // Where the table doesn't know the model, its screen decides.
    bool isTablet(const DeviceQualityIdentifier& device) const;
    bool isHD(const DeviceQualityIdentifier& device) const;

private:
    std::vector<DatabaseDeviceItemVO> _devices;
};

namespace Devices {

bool isIphoneHD(const std::string& model);
int APP_SD_HEIGHT();
// "5C" for the hardware identifier "iPhone5,3"; empty for one that is not known.
std::string generationOf(const std::string& identifier);
bool isIOS5();

}
