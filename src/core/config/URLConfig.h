// Every address and storage path of the game, made from the start-up configuration. Like it, an address that
// is not configured reads as "".
#pragma once

#include "core/config/AppConfig.h"

#include <map>

class URLConfig {
public:
    static constexpr const char* LOG = "framework.config.url";

    static void initialize(); // by AppConfig
    // Every address that is requested passes through here, so that it could be changed in one place.
    static std::string treatURL(std::string url) { return url; }

    static std::string loaderURL() { return text("loaderURL"); } // where the program came from

    // Where each language's file is downloaded from, and where it is kept.
    static const std::map<std::string, std::string>& languageURLLookup() { return _state->languageURLs; }
    static const std::map<std::string, std::string>& mobileLanguagePathLookup() {
        return _state->languagePaths;
    }
    static std::string currentLanguageURL() { return languageURL(AppConfig::languageCode()); }

    // Asset packs and their versions.
    static std::string versionURL() { return text("version_url"); }
    static std::string versionURLForBaseContent() { return text("version_url_base_content"); }
    static std::string mobileAssetPathUrl(); // in the storage; "assets/" unless told
    static const std::string& staticRootPathURL() { return _state->staticRoot; }
    static const std::string& mobileStaticRootPathURL() { return _state->mobileStaticRoot; }
    static std::string loadRootPathURL();

    // "AND_HD", the folder of this device's art.
    static std::string platformCode();
    static std::string platformDir() { return platformCode() + "/"; }
    static std::vector<std::string> platformCodeArray();        // of every platform in every quality
    static std::vector<std::string> currentPlatformCodeArray(); // of this platform in every quality

    // The game server. "{method}" stands for the method's name.
    static std::string serverAPIURL();
    static std::string mobileAPIURL() { return text("mobile_api_url"); }
    static std::string mobileVerifyPurchaseURL() { return text("mobile_verify_purchase_url"); }
    static std::string mobileLogURL() { return text("mobile_log_url"); }
    static std::string bugReportURL() { return text("bug_report_url"); }
    static std::string mobileCheckInternetURL() { return text("mobile_check_internet_url"); }
    static std::string mobileCheckInternetStaticURL() { return text("mobile_check_internet_static_url"); }

    // Social networks, by the code of the network.
    static std::string mobileSocialMainURL() {
        return getMobileSocialMainURLByNetwork(AppConfig::socialNetwork());
    }
    static std::string getMobileSocialMainURLByNetwork(std::string_view network) {
        return AppConfig::text({"mobile_social_main_url", network});
    }
    static std::string getMobileSocialAuthURLBySocialNetwork(std::string_view network) {
        return AppConfig::text({"mobile_social_auth_url", network});
    }
    static std::string getMobileSocialAuthCallbackURLBySocialNetwork(std::string_view network) {
        return AppConfig::text({"mobile_social_auth_callback_url", network});
    }
    static std::string mobilePostingPathURL() { return text("mobile_posts_url"); }
    static std::string mobileShareOkURL() { return text("mobile_ok_share_url"); }
    static std::string mobileFacebookActionURL() {
        return AppConfig::text({"mobile_facebook_og", "fb_action_url"});
    }
    static std::string applicationFB() { return text("application_fb"); }
    static std::string getFacebookAppNamespace() { return text("namespace"); }

    // Stores and support, for the player's language.
    static std::string mobilePlatfrom(); // "amazon", "android", "ios" or "-"
    static std::string mobileAppInStoreURL() { return storeURL(mobilePlatfrom()); }
    static std::string androidAppInStoreURL() { return requiredStoreURL("android"); }
    static std::string iosAppInStoreURL() { return requiredStoreURL("ios"); }
    static std::string supportEMail();

    static std::string statisticNanigans() { return AppConfig::text({"stats", "nanigans", "url"}); }

private:
    static std::string text(std::string_view key) { return AppConfig::text({key}); }
    static std::string languageURL(const std::string& code);
    static std::string storeURL(const std::string& platform);
    static std::string requiredStoreURL(const std::string& platform); // its lack is an error

    struct State {
        std::map<std::string, std::string> languageURLs, languagePaths;
        std::string staticRoot, mobileStaticRoot;
    };
    static inline PerRun<State> _state;
};
