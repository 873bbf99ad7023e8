/*
 * Judges the device by the shorter side of its screen, once, in the constructor; the results do
 * not change afterwards. First that side in inches decides on tablet, then its pixels decide on
 * HD, which only a tablet can get. Outside mobile both stay false. traceState() only reports and
 * decides nothing.
 */
#include "core/config/DeviceQualityIdentifier.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"

// Taking the smaller of the two makes the verdict the same whether the device is held upright or
// sideways.
static int shorterScreenSide() {
    const PhoneFacts& phone = Machine::current().phone.facts;
    return std::min(phone.screenWidth, phone.screenHeight);
}

DeviceQualityIdentifier::DeviceQualityIdentifier(bool isMobile) : _isMobile(isMobile) {
    // Must come before the HD test, which reads _isTablet.
    _isTablet = isTabletByDisplay();
    _isHD = isHDByDisplay();
    const PhoneFacts& phone = Machine::current().phone.facts;
    Log::log(LOG, this, "isMobile:", isMobile, "shorter side:", shorterScreenSide(), "dpi:", phone.screenDpi,
             "isTablet:", _isTablet, "resolution:", phone.screenWidth, phone.screenHeight,
             "HD from:", HD_SIDE_LENGTH, "isHD:", _isHD);
}

// Compares pixels with three inches' worth of them, which avoids a division by the dpi. 1536
// pixels at 264 dpi are more than 792, so a tablet; 1080 at 420 dpi are fewer than 1260, so a
// phone. With a dpi of 0 any screen that has a size counts as a tablet.
bool DeviceQualityIdentifier::isTabletByDisplay() const {
    constexpr double PHONE_INCHES = 3; // a phone's shorter side is at most so long
    return _isMobile && shorterScreenSide() > PHONE_INCHES * Machine::current().phone.facts.screenDpi;
}

// A tablet 600 pixels wide stays with the small art, and so does a phone, however many pixels it
// has.
bool DeviceQualityIdentifier::isHDByDisplay() const {
    return _isMobile && _isTablet && shorterScreenSide() >= HD_SIDE_LENGTH;
}

void DeviceQualityIdentifier::traceState() const {
    const PhoneFacts& phone = Machine::current().phone.facts;
    const Stage* stage = Stage::current();
    const auto size = [](int width, int height) {
        return std::to_string(width) + "x" + std::to_string(height);
    };
    const std::string screen = size(phone.screenWidth, phone.screenHeight);
    // LogValue lets texts, numbers and flags stand in one list, which is printed in this order.
    // There may be no stage yet, hence "none".
    const std::pair<const char*, LogValue> lines[] = {
        {"model", model()},
        {"stage size", stage ? size(stage->pixelWidth(), stage->pixelHeight()) : "none"},
        {"full-screen size", screen},
        {"resolution@dpi", screen + "@" + LogValue(phone.screenDpi).text},
        {"os", phone.systemText},
        {"isHD", _isHD},
        {"isTablet", _isTablet},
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
