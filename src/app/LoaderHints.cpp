/*
 * Brings together a language file and a function that shows hints, whichever comes first.
 * loadLanguage() and showWith() each end in start(), which does nothing until both are there. The
 * launch parameters may change the prefix of the hints' keys and the interval between them.
 */
#include "app/LoaderHints.h"

#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "platform/machine/Machine.h"
#include "resource/AssetFile.h"

#include <nlohmann/json.hpp>

LoaderHints::LoaderHints(Clock& clock, std::shared_ptr<const Json> launchParameters)
    : _launchParameters(std::move(launchParameters)),
      _changer(clock) {}

void LoaderHints::loadLanguage() {
    const std::string url = URLConfig::currentLanguageURL();
    Log::log(LOG, this, "[PRELOAD-STEP-5] Load Language currentLanguageURL:", url, AppConfig::languageCode());
    // Without a connection even the stored language is left unread, so no hints appear.
    if (!InternetChecker::isInternetAvailable())
        return;
    const std::string path =
        URLConfig::mobileAssetPathUrl() + URLConfig::platformDir() + AppConfig::languageCode() + ".json";
    // The stored copy is the answer itself where the address isn't a web one; otherwise the
    // requester gets it as its local content. A missing copy becomes an empty text, which take()
    // drops because it doesn't parse.
    std::string stored = AssetFile::placeOf(path).readText(path).value_or("");
    if (!url.starts_with("http"))
        return take(stored);
    _requester.localContent = std::move(stored);
    _requester.load(
        {.http = {.url = url}, .done = [this](const HttpAnswer& answer) { take(answer.text()); }});
}

void LoaderHints::take(std::string_view language) {
    std::string problem;
    if (auto json = parseJson(language, "the language", &problem)) {
        _language = std::make_shared<Json>(std::move(*json));
        start();
    }
}

void LoaderHints::showWith(std::function<void(const std::string&)> show) {
    _show = std::move(show);
    start();
}

void LoaderHints::start() {
    if (!_show || !_language)
        return;
    const std::string prefix = ObjectUtil::text(*_launchParameters, "textKeyPrefix");
    // atof gives 0 for a missing or unreadable number, and then the hints change every 2 seconds;
    // "1.5" is used as it is.
    const double seconds = std::atof(ObjectUtil::text(*_launchParameters, "changeTextIntervalSec").c_str());
    _changer.initialize(_show, *_language, prefix.empty() ? "help_in_loader_" : prefix,
                        seconds > 0 ? seconds : 2);
}

void LoaderHints::stop() {
    _requester.clear();
    // With no function to show them, a language that is taken later can't start the hints again.
    _show = nullptr;
    _changer.stop();
}
