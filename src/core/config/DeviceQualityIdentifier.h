// Decides once whether the device is a tablet and whether it gets the large art.
#pragma once

#include <string>

class DeviceQualityIdentifier {
public:
    static constexpr const char* LOG = "framework.device.qualityidentyfier";
    static constexpr int HD_SIDE_LENGTH = 960;

    explicit DeviceQualityIdentifier(bool isMobile);

    bool isTablet() const { return _isTablet; }
    bool isHD() const { return _isHD; }
    std::string model() const { return "unknown"; } // no device tells it

    void traceState() const; // everything about the device, for support

private:
    bool isTabletByDisplay() const;
    bool isHDByDisplay() const;

    bool _isMobile, _isTablet = false, _isHD = false;
};
