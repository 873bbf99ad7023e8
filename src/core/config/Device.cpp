/*
 * Answers what the game asks about its machine, from the phone's facts and, for browsers, from the
 * page's user agent. initialize() has to come first: it creates the identifier that judges the
 * screen and copies its verdict into the shared state, from which art platform and quality are
 * then read. The system, language, name and DPI queries work without it, as they read the facts
 * afresh at each call.
 */
#include "core/config/Device.h"

#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"

#include <algorithm>

namespace {

const PhoneFacts& facts() {
    return Machine::current().phone.facts;
}

// Searched from the top for a part of the lower-case system text, so the order matters. "ip" must
// follow the exact models, or it would catch them all: "ipad4,1" gives "ipad3", while "iphone14,5"
// matches only "ip" and gives "unknown". The empty last entry is found in every text and so takes
// whatever is left.
constexpr std::pair<std::string_view, const char*> DEVICE_NAMES[] = {
    {"ipad4,", "ipad3"},     {"ipad3,", "ipad3"},     {"ipad2,", "ipad2"}, {"ipad1,", "ipad1"},
    {"iphone3,", "iphone3"}, {"iphone4,", "iphone4"}, {"ipod4,", "ipod4"}, {"ipod5,", "ipod5"},
    {"ip", "unknown"},       {"", "android"},
};

struct Browser {
    std::string_view sign; // in the user agent
    const char* name;
    std::string_view versionAfter, versionUpTo;
};
// The first sign found wins. Chrome has to stand before Safari, because Chrome's user agent also
// contains the word "Safari".
constexpr Browser BROWSERS[] = {
    {"MSIE", "ie", "MSIE ", ";"},
    {"Firefox", "firefox", "Firefox/", ""},
    {"Opera", "opera", "Version/", ""},
    {"Chrome", "chrome", "Chrome/", " "},
    {"Safari", "safari", "Version/", " "},
    {"Konqueror", "konqueror", "KHTML/", " "},
    {"Iceweasel", "iceweasel", "Iceweasel/", " "},
    {"SeaMonkey", "seamonkey", "SeaMonkey/", ""},
};

// Cuts the version out of the text behind the marker: "Chrome/120.0 Safari/537.36" gives "chrome"
// and "120.0". With an empty versionUpTo no end character is searched for, so "Firefox/115.0" at
// the end of the agent gives "115.0". If the sign is there but the marker is not, the version is
// "".
std::pair<std::string, std::string> browserNameAndVersion() {
    if (!Machine::current().page.isAvailable())
        return {"Unavailable to know browser info", "Unavailable to know browser version"};
    const std::string agent = AppConfig::pageUserAgent();
    for (const Browser& browser : BROWSERS) {
        if (agent.find(browser.sign) == std::string::npos)
            continue;
        const size_t marker = agent.find(browser.versionAfter);
        std::string version =
            marker == std::string::npos ? "" : agent.substr(marker + browser.versionAfter.size());
        return {browser.name, version.substr(0, std::min(version.find(browser.versionAfter),
                                                         version.find_first_of(browser.versionUpTo)))};
    }
    return {"unknown", "0.0.0.0"};
}

}

void Device::initialize(bool isMobile) {
    // A later call keeps the identifier, and with it tablet and HD, but still takes over the new
    // isMobile.
    if (!_state->identifier)
        _state->identifier.emplace(isMobile).traceState();
    _state->isMobile = isMobile;
    _state->isTablet = _state->identifier->isTablet();
    _state->isHD = _state->identifier->isHD();
    // Logged last, because the quality and platform getters read the state that was just set.
    Log::log(LOG, TypeKey::of<Device>(), "(initialize) stage:", Stage::current(),
             "isMobile:", _state->isMobile, "isTablet:", _state->isTablet, "qualityCoeff:", qualityCoeff(),
             "qualityType:", qualityType(), "artPlatformType:", artPlatformType());
}

const char* Device::artPlatformType() {
    if (!_state->isMobile)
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

std::string Device::browserName() {
    return browserNameAndVersion().first;
}

std::string Device::browserVersion() {
    return browserNameAndVersion().second;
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

// The search cannot run off the end of the table, as its last entry matches any text, so the
// result may be dereferenced unchecked.
std::string Device::deviceName() {
    std::string system = deviceOS();
    return std::find_if(std::begin(DEVICE_NAMES), std::end(DEVICE_NAMES),
                        [&](auto& entry) { return system.find(entry.first) != std::string::npos; })
        ->second;
}

// Rounds up to the next density step, with a little room above each bound: 160.5 still gives 160,
// 161 gives 240 and 326 gives 480. Above the last bound it is 640.
int Device::DPI() {
    double dpi = facts().screenDpi;
    return dpi < 161 ? 160 : dpi < 241 ? 240 : dpi < 321 ? 320 : dpi < 481 ? 480 : 640;
}
