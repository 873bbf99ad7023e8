/*
 * Turns the raw facts of the phone into the choices the game makes by them. The flags for mobile,
 * tablet and HD are stored by initialize, while the questions about system, language and density
 * read the facts afresh at each call. The art platform needs both, so it is WEB until initialize
 * has run with isMobile set.
 */
#include "core/Device.h"

#include "core/Log.h"
#include "platform/machine/Machine.h"

#include <algorithm>

namespace {

const PhoneFacts& facts() {
    return Machine::current().phone.facts;
}

// The first entry found in the system text wins, so "ip" must stay behind the exact models that
// also contain it.
constexpr std::pair<std::string_view, const char*> DEVICE_NAMES[] = {
    {"ipad4,", "ipad3"},     {"ipad3,", "ipad3"},     {"ipad2,", "ipad2"}, {"ipad1,", "ipad1"},
    {"iphone3,", "iphone3"}, {"iphone4,", "iphone4"}, {"ipod4,", "ipod4"}, {"ipod5,", "ipod5"},
    {"ip", "unknown"},       {"", "android"},
};

}

void Device::initialize(bool isMobile) {
    constexpr double TABLET_INCHES = 3; // a phone's shorter side is at most so long
    constexpr int HD_SIDE = 960;
    int side = std::min(facts().screenWidth, facts().screenHeight);
    _isMobile = isMobile;
    // A side of 1536 at 264 dpi exceeds 3 * 264 = 792 and makes a tablet; 1080 at 480 dpi stays
    // below 1440 and makes a phone, which is then never HD.
    _isTablet = isMobile && side > TABLET_INCHES * facts().screenDpi;
    _isHD = _isTablet && side >= HD_SIDE;
    Log::log(LOG, "(initialize) screen:", facts().screenWidth, "x", facts().screenHeight,
             "dpi:", facts().screenDpi, "system:", facts().systemText, "isMobile:", _isMobile,
             "isTablet:", _isTablet, "qualityType:", qualityType(), "artPlatformType:", artPlatformType());
}

const char* Device::artPlatformType() {
    if (!_isMobile)
        return ArtPlatformType::WEB;
    return isAndroid() ? ArtPlatformType::ANDROID
           : isIOS()   ? ArtPlatformType::IOS
                       : ArtPlatformType::EMULATOR;
}

bool Device::isAndroid() {
    return facts().system.find("Android") != std::string::npos;
}

bool Device::isIOS() {
    return facts().system.find("iOS") != std::string::npos;
}

bool Device::isWindows() {
    return deviceOS().find("win") != std::string::npos;
}

std::string Device::deviceOS() {
    std::string text = facts().systemText;
    std::transform(text.begin(), text.end(), text.begin(),
                   [](unsigned char letter) { return std::tolower(letter); });
    return text;
}

std::string Device::language() {
    const std::string& code = facts().language;
    return code == "sp" ? "es" : code == "jp" ? "ja" : code;
}

std::string Device::deviceName() {
    std::string system = deviceOS();
    return std::find_if(std::begin(DEVICE_NAMES), std::end(DEVICE_NAMES),
                        [&](auto& entry) { return system.find(entry.first) != std::string::npos; })
        ->second;
}

int Device::DPI() {
    double dpi = facts().screenDpi;
    // Rounds up to the next step, though a fraction above one still belongs to it: 160.5 gives
    // 160, and 326 gives 480.
    return dpi < 161 ? 160 : dpi < 241 ? 240 : dpi < 321 ? 320 : dpi < 481 ? 480 : 640;
}
