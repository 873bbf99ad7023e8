// Decides once whether the device is a tablet and whether it gets the large art.
#pragma once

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

// A table of such models. The game has none yet.
class BaseDevicesDatabase {
public:
    void addDevice(DatabaseDeviceItemVO device) { _devices.push_back(std::move(device)); }
    // Case is ignored, and of two rows the later one wins.
    const DatabaseDeviceItemVO* getDBDeviceByModelName(const std::string& modelName) const;

private:
    std::vector<DatabaseDeviceItemVO> _devices;
};

class DeviceQualityIdentifier {
public:
    static constexpr const char* LOG = "framework.device.qualityidentyfier";
    static constexpr int HD_SIDE_LENGTH = 960;

    explicit DeviceQualityIdentifier(bool isMobile, const BaseDevicesDatabase& devices = {});

    bool isTablet() const { return _isTablet; }
    bool isHD() const { return _isHD; }
    std::string model() const { return "unknown"; } // no device tells it
    bool isIphoneHD() const { return model().starts_with("iPhone 5") || model().starts_with("iPhone 6"); }
    static int APP_SD_HEIGHT();
    // "5C" for the hardware identifier "iPhone5,3"; empty for one that is not known.
    static std::string generationOf(const std::string& identifier);

    void traceState() const; // everything about the device, for support

private:
    bool isTabletByDisplay() const;
    bool isHDByDisplay() const;

    bool _isMobile, _isTablet = false, _isHD = false;
};
