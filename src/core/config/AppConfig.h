// The start-up configuration, as the server sent it or the game carries it, and what the game was started
// with. Read through its getters or by key; a missing or wrong value reads as "", 0 or false.
#pragma once

#include "core/utils/ObjectUtil.h"
#include "platform/machine/PerRun.h"

#include <string>
#include <string_view>
#include <vector>

class AppConfig {
public:
    static constexpr const char* LOG = "framework.config.app";

    // Once, at start-up. A configuration that is no object is refused, and the rest goes on.
    static void initialize(const Json& configuration, const Json& launchParameters);
    static bool isInitialized() { return _state->isInitialized; }
    static void set(const std::string& key, const Json& value);

    static bool has(std::string_view key);
    static const Json& getByKey(std::string_view key) { return get({key}); } // null without the key
    static const Json& get(std::initializer_list<std::string_view> keys);    // of a section within
    static std::string text(std::initializer_list<std::string_view> keys) {
        return ObjectUtil::toText(get(keys));
    }
    static int integer(std::initializer_list<std::string_view> keys) {
        return ObjectUtil::toInteger(get(keys));
    }
    static bool flag(std::initializer_list<std::string_view> keys) { return ObjectUtil::isTrue(get(keys)); }

    static std::vector<std::string> languageCodeArray(); // in their configured order
    static bool isSuppressCache() { return flag({"is_suppress_cache"}); }
    static const Json& preloadPartArray() { return getByKey("preload_parts"); }
    static int lifeRecover(); // seconds until one life is back
    static std::string requiredVersion() { return text({"required_version"}); }
    static std::string levelsUrl() { return text({"levels_url"}); }
    static int levelsSize() { return integer({"levels_size"}); }
    static int paidType() { return integer({"user_paid_type"}); }
    static bool isBugReporterAttachLog();
    static std::string getSocialAppIDBySocialNetwork(std::string_view network);

    static bool isEnableStatisticDeltaDNA() { return flag({"stats", "deltadna", "enabled"}); }
    static int statisticDeltaDNA_BulkLength() { return integer({"stats", "deltadna", "bulk_length"}); }
    static int statisticDeltaDNA_BulkInterval() { return integer({"stats", "deltadna", "bulk_interval"}); }
    static bool isEnableStatisticNanigans() { return flag({"stats", "nanigans", "enabled"}); }

    // What the game was started with.
    static std::string launch(std::string_view parameter); // "" without it
    // As the program was started, else as the player has chosen, else the device's own where the game has it.
    static std::string languageCode();
    // The settings are older than any login, so their store is named after nobody.
    static constexpr const char* SETTINGS = "TovuLor_null_null_null";
    static constexpr const char* LANGUAGE_CHOICE = "currentLanguageCode"; // among the settings
    static std::string userAgent();                                       // else that of the page
    static std::string pageUserAgent();                                   // "" without a page
    static std::string userABTestGroup();
    static bool isFirstRun();
    static std::string characterKey(); // scrambles requests to the server
    static std::string serverName() { return launch("server_name"); }
    static std::string gameUserID() { return launch("game_sn_user_id"); }
    static std::string acquisitionChannel() { return launch("acquisitionChannel"); }
    static std::string referrer();
    static std::string inGameURL() { return promotion("ingame_url"); }
    static std::string offerURL() { return promotion("offer_url"); }
    static std::string offerAppID() { return promotion("offer_app_id"); }
    static std::string IPv4Address();
    static bool isLocalServer();

    // Of whom the player is connected as; set again with each login, except in a browser.
    static const std::string& socialNetwork() { return _state->socialNetwork; }
    static void setSocialNetwork(std::string network);
    static const std::string& socialUserID() { return _state->socialUserID; }
    static void setSocialUserID(std::string id);

    // Where this run's assets came from: "INSTALL", "UPDATE", "NORMAL" or "CONTENT".
    static const std::string& loadType() { return _state->loadType; }
    static void setLoadType(std::string loadType) { _state->loadType = std::move(loadType); }

    static void setVersion(std::string_view version, std::string_view revision = {},
                           std::string_view timestamp = {});
    static int versionMajor() { return _state->version[0]; }
    static int versionMinor() { return _state->version[1]; }
    static int versionBuild() { return _state->version[2]; }
    static int versionRevision() { return _state->version[3]; }
    static std::string versionString(); // "1.26.5.0"
    static const std::string& versionTimestamp() { return _state->versionTimestamp; }
    static const std::string& preloaderVersion() { return _state->preloaderVersion; }
    static void setPreloaderVersion(std::string version);

    // The game that players get has no developer's tools: only a build of its own can switch them on.
    static bool isDevVersion() { return _state->isDevVersion; }
    static void setDevVersion(bool isDevVersion) { _state->isDevVersion = isDevVersion; }
    static constexpr bool isLevelDesignerMode() { return false; }
    static constexpr bool isProduction() { return false; }

    // Nothing in the game asks for these.
    static bool isTester();
    static std::string inviterID();
    static std::string inviteRequestID();

private:
    static std::string promotion(std::string_view name);

    struct State {
        bool isInitialized = false, isDevVersion = false;
        std::string socialNetwork, socialUserID, versionTimestamp, preloaderVersion;
        std::string loadType = "UNKNOWN";
        int version[4] = {};
    };
    static inline PerRun<State> _state;
};
