/*
 * Holds the configuration and the launch parameters of the run and answers questions about them,
 * such as language, user, network and version. `initialize` stores both, derives the user and
 * network from the parameters and then sets up the URLs. Several getters let a launch parameter
 * win over the configuration or another source. Outside a browser the user and network can still
 * be changed later.
 */
#include "core/config/AppConfig.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "core/config/Preferences.h"
#include "core/config/URLConfig.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

namespace {

// Both start as empty objects, so a lookup before `initialize` meets an object without keys.
struct Given {
    Json config = Json::object(), parameters = Json::object();
};
PerRun<Given> given;

const Json& parameter(std::string_view name) {
    return ObjectUtil::getValueByKeys(given->parameters, {name});
}

// Empty parts are kept and there is at least one part: "a,,b" gives "a", "" and "b", and an empty
// text gives one empty part. The separator must not be empty, because it would be found at 0 for
// ever and nothing would be removed.
std::vector<std::string> split(std::string_view text, std::string_view separator) {
    std::vector<std::string> parts;
    for (size_t end; (end = text.find(separator)) != std::string_view::npos;
         text.remove_prefix(end + separator.size()))
        parts.emplace_back(text.substr(0, end));
    parts.emplace_back(text);
    return parts;
}

}

void AppConfig::initialize(const Json& configuration, const Json& launchParameters) {
    Log::log(LOG, TypeKey::of<AppConfig>(), "[PRELOAD-STEP-5] Init all App Configs!");
    Log::log(LOG, TypeKey::of<AppConfig>(), "configObject:", configuration,
             "launchParams:", launchParameters);
    _state->isInitialized = true;

    // Must come before the first `languageCode()` below, which may read the player's saved
    // language from the preferences.
    Preferences::initialize(SETTINGS);

    if (configuration.is_object())
        given->config.update(configuration);
    else
        Log::fatal(LOG, TypeKey::of<AppConfig>(),
                   "Wrong config.json or file is absent! configObject:", configuration);

    if (launchParameters.is_object())
        given->parameters = launchParameters;
    _state->socialUserID = launch("userID");
    _state->socialNetwork = launch("network");
    // Only a missing parameter gets this default; a network that was given, even an empty one, is
    // kept.
    if (!given->parameters.contains("network") && isLocalServer())
        _state->socialNetwork = SocialNetwork::VK;
    if (Device::isBrowser() && !given->parameters.contains("language"))
        Log::warn(
            LOG, TypeKey::of<AppConfig>(),
            "There is no \"language\" among the launch parameters. The default is used:", languageCode());
    Log::info(LOG, TypeKey::of<AppConfig>(), "(setUpByLaunchParameters)",
              Json{{"language", languageCode()},
                   {"userID", socialUserID()},
                   {"ab_test", userABTestGroup()},
                   {"network", socialNetwork()},
                   {"userAgent", launch("userAgent")}});
    // Comes last, when the configuration, the parameters and the network are in place.
    URLConfig::initialize();
}

void AppConfig::set(const std::string& key, const Json& value) {
    given->config[key] = value;
}

void AppConfig::setSocialNetwork(std::string network) {
    // In a browser the value taken at launch stays, and the attempt is only logged.
    if (Device::isBrowser())
        return Log::error(LOG, TypeKey::of<AppConfig>(), "Property socialNetwork is read-only.");
    _state->socialNetwork = std::move(network);
}

void AppConfig::setSocialUserID(std::string id) {
    if (Device::isBrowser())
        return Log::error(LOG, TypeKey::of<AppConfig>(), "Property socialUserID is read-only.");
    _state->socialUserID = std::move(id);
}

void AppConfig::setPreloaderVersion(std::string version) {
    Log::log(LOG, TypeKey::of<AppConfig>(), "(setPreloaderVersion)", version);
    _state->preloaderVersion = std::move(version);
}

std::string AppConfig::userAgent() {
    // The parameter wins as soon as it is present, even if empty; only without it is the page
    // asked.
    return given->parameters.contains("userAgent") ? launch("userAgent") : pageUserAgent();
}

std::string AppConfig::pageUserAgent() {
    const auto agent = Machine::current().page.call("window.navigator.userAgent.toString", Json::array());
    // Without an answer from the page the result is an empty text.
    return agent ? ObjectUtil::toText(*agent) : "";
}

// Looks at top-level keys only; a key that holds null counts as present.
bool AppConfig::has(std::string_view key) {
    return given->config.contains(key);
}

const Json& AppConfig::get(std::initializer_list<std::string_view> keys) {
    return ObjectUtil::getValueByKeys(given->config, keys);
}

std::string AppConfig::launch(std::string_view name) {
    return ObjectUtil::toText(parameter(name));
}

std::string AppConfig::promotion(std::string_view name) {
    // A launch parameter overrides the configured value, which lies under "tovu_cross_promo",
    // "android" and the name.
    return given->parameters.contains(name) ? launch(name) : text({"tovu_cross_promo", "android", name});
}

std::vector<std::string> AppConfig::languageCodeArray() {
    // Spaces are not trimmed: "en, fr" gives "en" and " fr", and the second would not match the
    // code "fr" in `languageCode`.
    return split(text({"lang_list"}), ",");
}

int AppConfig::lifeRecover() {
    int seconds = integer({"life_recover"});
    // Zero or a negative number falls back to 1500 seconds, which is 25 minutes, so callers always
    // get a positive time.
    return seconds > 0 ? seconds : 1500;
}

bool AppConfig::isBugReporterAttachLog() {
    std::string value = text({"is_bug_report_attach_log"});
    // A missing key means yes. Once the key is there, only these three exact spellings do, so
    // "True" or "yes" means no.
    return !has("is_bug_report_attach_log") || value == "1" || value == "on" || value == "true";
}

std::string AppConfig::getSocialAppIDBySocialNetwork(std::string_view network) {
    return text({Device::isMobile() ? "mobile_social_app_id" : "social_app_id", network});
}

std::string AppConfig::languageCode() {
    // A language given at launch is taken as it is, without a check against "lang_list".
    if (const std::string code = launch("language"); !code.empty())
        return code;
    // The saved choice goes before the device's language, and either counts only if listed. With
    // "en,fr" listed, "de" saved and a device in "fr", the result is "fr". Without a list neither
    // is considered.
    if (has("lang_list"))
        for (const std::string& code : {Preferences::getSetting(LANGUAGE_CHOICE, ""), Device::language()})
            if (std::ranges::count(languageCodeArray(), code) > 0)
                return code;
    return LanguageCode::EN;
}

std::string AppConfig::userABTestGroup() {
    std::string group = launch("ab_test");
    // "none" marks a parameter that was given but empty, to tell it from one that was not given.
    return group.empty() && given->parameters.contains("ab_test") ? "none" : group;
}

bool AppConfig::isFirstRun() {
    return ObjectUtil::isTrue(parameter("first_run"));
}

bool AppConfig::isTester() {
    return ObjectUtil::isTrue(parameter("tester"));
}

std::string AppConfig::characterKey() {
    return given->parameters.contains("character") ? launch("character") : text({"character"});
}

std::string AppConfig::referrer() {
    // "facebook::spring::banner" was sent by "spring".
    auto parts = split(acquisitionChannel(), "::");
    // A channel without "::" splits into a single part, so the size is checked before the second
    // is read; "facebook" alone gives an empty text.
    return given->parameters.contains("referrer") ? launch("referrer") : parts.size() > 1 ? parts[1] : "";
}

std::string AppConfig::inviterID() {
    return ObjectUtil::toText(ObjectUtil::getValueByKeys(given->parameters, {"invite", "inviter_id"}));
}

std::string AppConfig::inviteRequestID() {
    return ObjectUtil::toText(ObjectUtil::getValueByKeys(given->parameters, {"invite", "soc_request_id"}));
}

std::string AppConfig::IPv4Address() {
    std::string address = launch("your_ip");
    if (address.empty())
        for (auto& interface : Network::interfaces())
            if (interface.address.find(':') == std::string::npos)
                address = interface.address;
    return address.empty() ? "127.0.0.1" : address;
}

bool AppConfig::isLocalServer() {
    return URLConfig::loaderURL().find(".local") != std::string::npos;
}

void AppConfig::setVersion(std::string_view version, std::string_view revision, std::string_view timestamp) {
    auto parts = split(version, ".");
    // Pads or cuts to exactly three parts, so that the revision is always the fourth. "2.5" with
    // revision "77" becomes "2", "5", "", "77", and a fourth number inside `version` itself is
    // dropped.
    parts.resize(3);
    parts.emplace_back(revision);
    for (size_t index = 0; index < std::size(_state->version); ++index)
        _state->version[index] = ObjectUtil::toInteger(parts[index]);
    _state->versionTimestamp = timestamp;
    Log::log(LOG, TypeKey::of<AppConfig>(), "(setVersion)", versionString(), revision, timestamp);
}

std::string AppConfig::versionString() {
    return std::to_string(versionMajor()) + "." + std::to_string(versionMinor()) + "." +
           std::to_string(versionBuild()) + "." + std::to_string(versionRevision());
}
