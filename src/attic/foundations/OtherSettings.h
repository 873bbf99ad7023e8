// What the start-up configuration may hold besides that which the game asks for.
#pragma once

#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "core/utils/DateUtil.h"

namespace OtherSettings {

inline int initialAppWidth() {
    // Nothing is kept here: the getters ask the configuration at each call, so a value set later
    // is seen at once.
    return AppConfig::integer({"app_width"});
}
inline int initialAppHeight() {
    return AppConfig::integer({"app_height"});
}
inline bool isShowAds() {
    return AppConfig::flag({"is_show_ads"});
}

// Assets and files of the game.
inline void setVersionURL(const std::string& url) { // the root of the assets stays
    AppConfig::set("version_url", url);
}
inline const Json& alternativeVersionURLs() {
    return AppConfig::getByKey("alternative_version_urls");
}
inline std::string mobileVersionPath() {
    // No slash is put between, so the root has to end with one.
    return URLConfig::mobileStaticRootPathURL() + "version.json";
}
inline std::string postingPathURL() {
    return URLConfig::staticRootPathURL() + "posts/";
}
inline std::string versionSuffix() {
    // The brackets matter: without them the language would be added only in the second case. With
    // the cache suppressed the time makes the suffix change; otherwise it stays the same for one
    // user and language. There is no leading "?" or "&", so the caller has to join it to the
    // address.
    return (AppConfig::isSuppressCache() ? "t=" + std::to_string(DateUtil::now())
                                         : "v=" + AppConfig::socialUserID()) +
           "&lang=" + AppConfig::languageCode();
}
inline std::string getGameConfigFile(std::string_view name) {
    return AppConfig::text({"game_config_files", "json_files", name});
}

// Servers and networks.
inline std::string mobileSaveTokenURL() {
    return AppConfig::text({"mobile_save_token_url"});
}
inline std::string mobileBaseURL() {
    // The address depends on the social network that is current at the call.
    return AppConfig::text({"mobile_base_url", AppConfig::socialNetwork()});
}
inline std::string socialAppID() {
    return AppConfig::getSocialAppIDBySocialNetwork(AppConfig::socialNetwork());
}
inline std::string getMobileSocialAppID(std::string_view network) {
    // Here the caller names the network, unlike in socialAppID(), which takes the current one.
    return AppConfig::text({"mobile_social_app_id", network});
}

// Statistics.
inline std::string statisticDeltaDNA() {
    return AppConfig::text({"stats", "deltadna", "url"});
}
inline int statisticDeltaDNA_BulkRepeat() {
    return AppConfig::integer({"stats", "deltadna", "bulk_repeat"});
}
inline int statisticDeltaDNA_BulkTimeout() {
    return AppConfig::integer({"stats", "deltadna", "bulk_sleep_timeout"});
}
inline std::string statisticTovu() {
    return AppConfig::text({"stats", "tovustat", "url"});
}
inline bool isEnableStatisticTovu() {
    // The flag is separate from the address: statisticTovu() does not look at it, so a caller has
    // to ask for both.
    return AppConfig::flag({"stats", "tovustat", "enabled"});
}

// A browser build loads its modules by address.
inline std::string preloaderViewURL() {
    return AppConfig::text({"preloader_view_url"});
}
inline std::string applicationSWFURL() {
    // assetsName() cuts this address into folders and answers "noData!" when it is empty.
    return AppConfig::text({"application_swf_url"});
}
std::string assetsName(); // the two folders after "cdn" in the program's address

}
