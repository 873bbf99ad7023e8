/*
 * Builds the addresses and folders that the game loads from, out of the configuration, the launch
 * parameters and the device. initialize() works out the language files and the two asset roots
 * once and keeps them in the shared state; the other methods compute their answer at each call. It
 * therefore needs AppConfig filled beforehand, and Device set up before a root or platform code is
 * asked for.
 */
#include "core/config/URLConfig.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "core/config/Device.h"
#include "core/net/URLUtil.h"
#include "core/utils/FileUtil.h"

#include <nlohmann/json.hpp>

void URLConfig::initialize() {
    // Emptied first, so that a repeated call leaves no language behind that is no longer
    // configured.
    _state->languageURLs.clear();
    _state->languagePaths.clear();
    for (const std::string& code : AppConfig::languageCodeArray()) {
        _state->languageURLs[code] = languageURL(code);
        _state->languagePaths[code] = text("mobile_language_dir") + code + ".json";
        Log::log(LOG, TypeKey::of<URLConfig>(), "language:", code, "url:", _state->languageURLs[code],
                 "path:", _state->languagePaths[code]);
    }
    _state->staticRoot = URLUtil::getDirectoryPath(versionURL());
    _state->mobileStaticRoot = FileUtil::treatAppStorageURL(mobileAssetPathUrl());
    // The API address is masked before it reaches the log; keep it so when adding to this line.
    Log::log(LOG, TypeKey::of<URLConfig>(), "staticRootPathURL:", _state->staticRoot,
             "mobileStaticRootPathURL:", _state->mobileStaticRoot,
             "serverAPIURL:", secrets::maskedUrl(AppConfig::launch("api_url")));
}

// An address listed for the language itself wins over the common folder. Otherwise the parts are
// simply joined, so the folder must end in its own slash: "lang/" and "de" give "lang/de.json".
std::string URLConfig::languageURL(const std::string& code) {
    std::string own = AppConfig::text({"lang_list_urls", code});
    return own.empty() ? text("language_dir_url") + code + ".json" : own;
}

std::string URLConfig::mobileAssetPathUrl() {
    std::string path = text("mobile_assets_dir_path");
    return path.empty() ? "assets/" : path;
}

// Until Device::initialize() has run, isMobile() is false and the browser's root is returned.
std::string URLConfig::loadRootPathURL() {
    return Device::isMobile() ? _state->mobileStaticRoot : _state->staticRoot;
}

std::string URLConfig::platformCode() {
    return std::string(Device::artPlatformType()) + "_" + Device::qualityType();
}

// Every platform with every quality, four times three, so twelve codes: "IOS_HD", "IOS_SD",
// "IOS_SD2", then "AND_HD" and so on.
std::vector<std::string> URLConfig::platformCodeArray() {
    std::vector<std::string> codes;
    for (std::string platform : ArtPlatformType::LIST)
        for (const char* quality : QualityType::LIST)
            codes.push_back(platform + "_" + quality);
    return codes;
}

// The three qualities of this device's own platform, whichever of them it uses itself.
std::vector<std::string> URLConfig::currentPlatformCodeArray() {
    std::vector<std::string> codes;
    for (const char* quality : QualityType::LIST)
        codes.push_back(std::string(Device::artPlatformType()) + "_" + quality);
    return codes;
}

std::string URLConfig::serverAPIURL() {
    return Device::isMobile() ? mobileSocialMainURL() : AppConfig::launch("api_url");
}

// A browser or emulator whose system is neither Android nor iOS gets "-".
std::string URLConfig::mobilePlatfrom() {
    if (Device::isAmazon())
        return "amazon";
    return Device::isAndroid() ? "android" : Device::isIOS() ? "ios" : "-";
}

// There are only two regions: "android" looks up "android_ru" when the language is Russian and
// "android_int" for every other language.
std::string URLConfig::storeURL(const std::string& platform) {
    const char* region = AppConfig::languageCode() == LanguageCode::RU ? "_ru" : "_int";
    return AppConfig::text({"mobile_store_links", platform + region});
}

// The missing section is only reported; the call still goes on and then returns "". A section that
// lacks just this platform's link gives "" without an error.
std::string URLConfig::requiredStoreURL(const std::string& platform) {
    if (!AppConfig::has("mobile_store_links"))
        Log::error(LOG, TypeKey::of<URLConfig>(),
                   "(" + platform +
                       "AppInStoreURL) the configuration has no property \"mobile_store_links\"");
    return storeURL(platform);
}

// Anything that is not iOS uses the Android list, browsers included. A language without an address
// of its own falls back to the English one.
std::string URLConfig::supportEMail() {
    const char* list = Device::isIOS() ? "support_maillist_ios" : "support_maillist_android";
    const std::string own = AppConfig::text({list, AppConfig::languageCode()});
    return own.empty() ? AppConfig::text({list, LanguageCode::EN}) : own;
}
