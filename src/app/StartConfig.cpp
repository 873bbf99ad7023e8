/*
 * Looks for a usable configuration in the launch parameters, on the network and in the install
 * folder, and hands it over with FOUND. find() settles the host, and load() makes a URL of it and
 * starts the updater, which gets isAccepted as its check and downloaded as its end. The parsed
 * JSON passes between those two through _accepted. If nothing usable came, either the embedded
 * copy is taken or refuse() shows an alert whose answer starts load() again.
 */
#include "app/StartConfig.h"

#include "app/ConfigCheck.h"
#include "core/Log.h"
#include "core/net/InternetChecker.h"
#include "core/net/NoInternetAlert.h"
#include "core/net/URLUtil.h"
#include "core/utils/ObjectUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

namespace {

// Gives none for a configuration with which the game could not start.
std::optional<Json> readConfig(ByteView text) {
    std::string problem;
    auto json = parseJson(text, "the configuration", &problem);
    if (json && findConfigProblem(*json).empty())
        return json;
    return std::nullopt;
}

// Accepts only a host name and a port, so that an entry point can't choose the path that is requested.
bool isHost(std::string_view text) {
    // "example.com:8080" passes, while "example.com/x" fails because of the slash.
    return !text.empty() && text.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ"
                                                   "0123456789.-:") == std::string_view::npos;
}

std::string embeddedConfig() {
    // A file that can't be read becomes an empty object, so findConfigProblem decides whether that
    // will do.
    return Machine::current().install.readText("embedded/config.json").value_or("{}");
}

}

StartConfig::StartConfig(const MobileConfigVO& settings, std::shared_ptr<const Json> launchParameters)
    : _scheme(settings.configScheme),
      _launchParameters(std::move(launchParameters)),
      _enterPoints(settings.configEnterPoints),
      _hasEnterPoints(!settings.configEnterPoints.empty()) {}

void StartConfig::find() {
    Log::log(LOG, this, "[PRELOAD-STEP-2.5] Load Config-json's Enter point");
    if (!_hasEnterPoints) {
        Log::warn(LOG, this, "(loadEnterPoints) There are no enter points.");
        return load("");
    }
    _enterPoints.load([this] {
        Log::log(LOG, this,
                 "[PRELOAD-STEP-2.6] Config-json's Enter point is loaded, url =", _enterPoints.configURL());
        load(_enterPoints.configURL());
    });
}

std::string StartConfig::address(const std::string& host) const {
    // find() passes an empty host when there are no enter points; isHost refuses it, and
    // config_url from the launch parameters then serves as the whole address.
    if (!isHost(host))
        return ObjectUtil::text(*_launchParameters, "config_url");
    return _scheme + "://" + host + "/server-rc/public/mobile.php?_url=/core/config/get/&ver=rc";
}

void StartConfig::load(const std::string& host) {
    constexpr double LOCAL_TIMEOUT = 5;
    Log::log(LOG, this, "[PRELOAD-STEP-3] Load Config-json");
    // A configuration given at launch goes before the network. If it is unusable, the way leads to
    // refuse() and not to the embedded copy.
    if (const std::string given = ObjectUtil::text(*_launchParameters, "PRELOADER_CONFIG"); !given.empty()) {
        auto json = readConfig(given);
        return json ? dispatch(FOUND, std::move(*json)) : refuse();
    }
    const std::string url = address(host);
    if (url.empty()) {
        if (!InternetChecker::isInternetAvailable())
            Log::error(LOG, this, "(loadConfig) Config URL is empty! And internet has been disabled ");
        return useEmbedded();
    }
    // refuse() leads back here, and a flag left from the last attempt would make downloaded()
    // refuse again where it should fall back.
    _isRefusedByServer = false;
    _updater.checkFileCallback = [this](ByteView config) { return isAccepted(config); };
    _updater.loadAndUpdate(
        URLUtil::forceCacheFor(url), "config.json",
        [this](const URLUpdater::Result& result) { downloaded(result); }, embeddedConfig(), LOCAL_TIMEOUT);
}

// A download that is refused here does not replace the good configuration in the storage.
bool StartConfig::isAccepted(ByteView config) {
    std::string problem;
    auto json = parseJson(config, "the configuration", &problem);
    Log::log(LOG, this, "[PRELOAD-STEP-4] Check Config-json configObject:", json ? "JSON" : "text", "of",
             config.size(), "bytes");
    if (json) {
        // For text that did not parse, the message must come from parseJson, because an empty
        // problem counts as acceptance below.
        problem = findConfigProblem(*json);
        _isRefusedByServer = ObjectUtil::text(*json, "result") == "error";
    } else {
        InternetChecker::goOfflineUntilGameLoaded();
    }
    if (!problem.empty())
        Log::error(LOG, this, "[PRELOAD-STEP-4] Check Config-json failed!", problem);
    else
        _accepted = std::move(json);
    return problem.empty();
}

void StartConfig::downloaded(const URLUpdater::Result& result) {
    // Takes the value out and clears it, so that a later attempt can't pick up an old
    // configuration.
    auto json = std::exchange(_accepted, std::nullopt);
    // Content that isAccepted did not leave behind is parsed and checked here. The embedded copy
    // is left to useEmbedded(), which can report it as damaged.
    if (!json && result.content && !result.isEmbedded)
        json = readConfig(*result.content);
    // A usable configuration goes before the server's refusal. The alert needs an answer of
    // "error", nothing usable and a phone that can show alerts.
    if (json)
        dispatch(FOUND, std::move(*json));
    else if (_isRefusedByServer && Machine::current().phone.supportsAlerts())
        refuse();
    else
        useEmbedded();
}

void StartConfig::useEmbedded() {
    if (auto json = readConfig(embeddedConfig()))
        return dispatch(FOUND, std::move(*json));
    Log::fatal(LOG, this, "The embedded configuration is damaged.");
    dispatch(DAMAGED); // trying again with a network would not mend it
}

void StartConfig::refuse() {
    Log::fatal(LOG, this, "(onConfigLoaded) Cannot load config.json");
    dispatch(REFUSED);
    Alert alert = NoInternetAlert::alert();
    // The number in the answer is ignored, so any answer loads again. The host found earlier is
    // used and find() is not repeated.
    alert.done = _alive.guard([this](int) { load(_enterPoints.configURL()); });
    Machine::current().phone.alert(std::move(alert));
}
