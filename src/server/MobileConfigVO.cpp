/*
 * Reads the settings that came with this build into one MobileConfigVO, which installed() makes at
 * its first call in a run and then hands out by reference. A missing or broken file still gives a
 * usable object with default values, and isDamaged tells the two cases apart.
 */
#include "server/MobileConfigVO.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "platform/basics/Json.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"

#include <nlohmann/json.hpp>

// Just the default for a build whose settings name no prefix; a platform other than the two named
// here gets the last one.
static const char* storePrefixOf(const std::string& platform) {
    if (platform == "amazon")
        return "com.vd.marbosk.amazon.";
    return platform == "ios" ? "com.tovulor.sorvanith.int." : "com.tovulor.sorvanith.int.dev.";
}

static MobileConfigVO readSettings() {
    constexpr const char* FILE = "embedded/settings.json";
    const std::optional<Bytes> content = Machine::current().install.read(FILE);
    const auto found = content ? parseJson(*content, FILE) : std::nullopt;
    const bool isDamaged = !found || !found->is_object();
    // With an empty object the reads below fall back to their defaults, so a damaged file needs no
    // path of its own.
    const Json json = isDamaged ? Json::object() : *found;
    const JsonReader settings(json, FILE);

    MobileConfigVO config;
    config.isDamaged = isDamaged;
    config.platform = settings.text("platform", Device::isIOS() ? "ios" : "android");
    config.configEnterPoints = settings.texts("config_enter_points");
    config.configScheme = settings.text("config_scheme", "https");
    config.liveLogURL = settings.text("live_log_url", "");
    config.consoleKeys = settings.text("console_keys", "");
    config.requestKey = settings.text("request_key", "");
    config.saveSalt = settings.text("save_salt", "");
    // A file that parses well is damaged too when it has no salt, as the saves are signed with it.
    config.isDamaged |= config.saveSalt.empty();

    config.billingDoServerVerify = true;
    // The platform has to be read before this, because the default prefix depends on it.
    config.billingStorePrefix = settings.text("store_prefix", storePrefixOf(config.platform));
    config.billingAndroidPublicKey = settings.text("store_public_key", "");
    config.purchaseSalt = settings.text("purchase_salt", "");
    config.appleAppID = settings.text("apple_app_id", "");

    config.socialOKSecretKey = settings.text("ok_secret", "");
    config.socialMailruSecretKey = settings.text("mailru_secret", "");
    config.placeholderAvatars = settings.texts("placeholder_avatars");
    config.pushGCMProjectID = settings.text("push_sender_id", "");
    config.achievementsDefaultLeaderboardName = settings.text("leaderboard", "");
    for (const auto& [key, id] : settings.object("achievements").members())
        config.achievements[key] = id.text();
    // A value of the wrong kind is logged and does not set isDamaged.
    if (!settings.ok())
        Log::error("MobileConfigVO", TypeKey::of<MobileConfigVO>(), settings.problem());
    return config;
}

const MobileConfigVO& MobileConfigVO::installed() {
    struct Installed {
        MobileConfigVO config = readSettings();
    };
    static PerRun<Installed> installed;
    return installed->config;
}
