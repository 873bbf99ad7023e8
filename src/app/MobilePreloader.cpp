#include "app/MobilePreloader.h"

#include "app/ConfigCheck.h"
#include "app/ConsoleLog.h"
#include "app/DamageAlert.h"
#include "app/Main.h"
#include "app/PreloadPart.h"
#include "app/PreloaderView.h"
#include "app/Version.h"
#include "core/Log.h"
#include "core/Secrets.h"
#include "core/config/AppConfig.h"
#include "core/config/ConfigEnterPointLoader.h"
#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/net/NoInternetAlert.h"
#include "core/net/URLUtil.h"
#include "core/utils/FileUtil.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "resource/AssetFile.h"

#include "support/BugReporter.h"
#include "support/LogSender.h"

#include <nlohmann/json.hpp>

namespace {

constexpr double UPDATE_PERCENT_INTERVAL = 0.15, DISPLAY_PERCENT_INTERVAL = 0.017;
constexpr const char* CONFIG_FILE = "config.json";

std::string launched(const Json& parameters, std::string_view name) {
    return ObjectUtil::text(parameters, name);
}

// The address by which the configuration knows the program. Its path on the disk would not do, because a
// ".local" in it would be taken for a developer's server.
std::string programAddress() {
    return "app:/" + Machine::current().phone.facts.appId;
}

// Gives none for a configuration with which the game could not start.
std::optional<Json> readConfig(ByteView text) {
    std::string problem;
    auto json = parseJson(text, "the configuration", &problem);
    if (json && findConfigProblem(*json).empty())
        return json;
    return std::nullopt;
}

// The settings hold the salt that signs the player's save. Without it the save would be taken for a forged
// one.
bool areSettingsDamaged() {
    const auto content = Machine::current().install.read("embedded/settings.json");
    std::string problem;
    return !content || !parseJson(*content, "the settings", &problem).value_or(Json()).is_object();
}

// What goes wrong in a step is reported, and the start goes on.
void reportingErrors(const char* place, const std::function<void()>& step) {
    try {
        step();
    } catch (const std::exception& error) {
        Log::errorReport(std::string(MobilePreloader::LOG) + place, error);
    }
}

// Accepts only a host name and a port, so that an entry point can't choose the path that is requested.
bool isHost(std::string_view text) {
    return !text.empty() && text.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ"
                                                   "0123456789.-:") == std::string_view::npos;
}

}

MobilePreloader::MobilePreloader(Stage& stage, const Json& launchParameters,
                                 std::shared_ptr<Texture> background, std::shared_ptr<Texture> logo)
    : _logOutlets(stage),
      _stage(stage),
      _launchParameters(std::make_shared<Json>(launchParameters)),
      _background(std::move(background)),
      _logo(std::move(logo)),
      _settings(MobileConfigVO::read(Machine::current().install)),
      _debugMobileUtils(_settings.liveLogURL),
      _developerTools(stage, _settings.consoleKeys),
      _hints(stage.clock()) {
    Main::setUpLog();
    AppConfig::setPreloaderVersion(Version::VERSION);
}

MobilePreloader::~MobilePreloader() = default;

void MobilePreloader::start() {
    if (AppConfig::isDevVersion())
        _debugMobileUtils.startLiveLog();
    Log::log(LOG, this, "[PRELOAD-STEP-1] Create Preloader isMobile:", true, "loaderURL:", programAddress());
    Log::log(LOG, this, "[PRELOAD-STEP-2] Init Preloader");
    _stage.setFrameRate(60);
    _stage.setKeepAwake(true);
    Machine::current().phone.executesInBackground = Device::isAndroid();
    Device::SCALE_COEFF = 0.85;
    Device::initialize(true);
    PreloadPart::createOrUpdatePreloadPart(PreloadPart::PRELOADER, 10);
    _frameListener = _stage.on(Stage::FRAME, [this] { onFrame(); });
    _resizeListener = _stage.on(Stage::RESIZED, [this] {
        if (_view)
            reportingErrors(" onResize - view", [this] { _view->onResize(); });
    });
    _keyListener = _stage.on(
        Stage::KEY_DOWN,
        [this](const Key& key) {
            constexpr int BACKSPACE = 8;
            if (_isGameReady && (key.back || (key.control && key.code == BACKSPACE))) {
                _stage.stopEvent();
                _stage.quit();
            }
        },
        1);
    if (areSettingsDamaged()) {
        Log::fatal(LOG, this, "The embedded settings are damaged.");
        return showDamageAlert(nullptr, false, _alive.guard([this] { _stage.quit(); }));
    }
    loadEnterPoints();
}

// ---- The configuration

void MobilePreloader::loadEnterPoints() {
    Log::log(LOG, this, "[PRELOAD-STEP-2.5] Load Config-json's Enter point");
    if (_settings.configEnterPoints.empty()) {
        Log::warn(LOG, this, "(loadEnterPoints) There are no enter points.");
        return loadConfig("");
    }
    _enterPoints = std::make_unique<ConfigEnterPointLoader>(_settings.configEnterPoints);
    _enterPoints->load([this] {
        Log::log(LOG, this,
                 "[PRELOAD-STEP-2.6] Config-json's Enter point is loaded, url =", _enterPoints->configURL());
        loadConfig(_enterPoints->configURL());
    });
}

std::string MobilePreloader::configAddress(const std::string& host) const {
    if (!isHost(host))
        return launched(*_launchParameters, "config_url");
    return _settings.configScheme + "://" + host +
           "/server-rc/public/mobile.php?_url=/core/config/get/&ver=rc";
}

void MobilePreloader::loadConfig(const std::string& host) {
    constexpr double LOCAL_TIMEOUT = 5;
    Log::log(LOG, this, "[PRELOAD-STEP-3] Load Config-json");
    const std::string embedded = Machine::current().install.readText("embedded/config.json").value_or("{}");
    const std::string given = launched(*_launchParameters, "PRELOADER_CONFIG");
    const std::string url = configAddress(host);
    if (!given.empty())
        return configLoaded(given, "the launch parameters");
    if (url.empty()) {
        if (!InternetChecker::isInternetAvailable())
            Log::error(LOG, this, "(loadConfig) Config URL is empty! And internet has been disabled ");
        if (!readConfig(embedded)) { // retrying with a connection would not repair it
            Log::fatal(LOG, this, "The embedded configuration is damaged.");
            return showDamageAlert(nullptr, false, _alive.guard([this] { _stage.quit(); }));
        }
        return configLoaded(embedded, "the embedded copy");
    }
    _isRefusedByServer = false;
    _config.checkFileCallback = [this](ByteView config) { return isAccepted(config); };
    _config.loadAndUpdate(
        URLUtil::forceCacheFor(url), CONFIG_FILE,
        [this, embedded](const URLUpdater::Result& result) { downloadEnded(result, embedded); }, embedded,
        LOCAL_TIMEOUT);
}

// A download that is refused here does not replace the good configuration in the storage.
bool MobilePreloader::isAccepted(ByteView config) {
    std::string problem;
    const auto json = parseJson(config, "the configuration", &problem);
    Log::log(LOG, this, "[PRELOAD-STEP-4] Check Config-json configObject:", json ? "JSON" : "text", "of",
             config.size(), "bytes");
    if (json) {
        problem = findConfigProblem(*json);
        _isRefusedByServer = launched(*json, "result") == "error";
    } else {
        InternetChecker::goOfflineUntilGameLoaded();
    }
    if (!problem.empty())
        Log::error(LOG, this, "[PRELOAD-STEP-4] Check Config-json failed!", problem);
    return problem.empty();
}

void MobilePreloader::downloadEnded(const URLUpdater::Result& result, const std::string& embedded) {
    const Bytes text = result.content.value_or(Bytes());
    if (ByteView(text).text() != embedded && readConfig(text))
        return configLoaded(text, result.isStored ? "the server" : "the stored copy");
    const bool isStored = readConfig(FileUtil::read(CONFIG_FILE).value_or(Bytes())).has_value();
    if (_isRefusedByServer && !isStored && Machine::current().phone.supportsAlerts())
        return configRefused();
    configLoaded(embedded, "the embedded copy");
}

void MobilePreloader::configLoaded(ByteView config, const char* source) {
    auto json = readConfig(config);
    Log::log(LOG, this,
             "[PRELOAD-STEP-4'] Parse Config-json (Tip: sometimes %& symbols in json cause problems) "
             "launchVarsObject:",
             *_launchParameters, "from:", source, json);
    if (!json)
        return configRefused();
    (*json)["loaderURL"] = programAddress();
    AppConfig::initialize(*json, *_launchParameters);
    for (const JsonReader& part : JsonReader(AppConfig::preloadPartArray(), "preload_parts").list())
        PreloadPart::createOrUpdatePreloadPart(part.text("name"), static_cast<int>(part.number("max", 0)),
                                               part.text("text", ""));
    loadLanguage();
}

void MobilePreloader::configRefused() {
    Log::fatal(LOG, this, "(onConfigLoaded) Cannot load config.json");
    dispatch(CONFIG_LOAD_ERROR);
    Alert alert = NoInternetAlert::alert();
    alert.done = _alive.guard([this](int) { loadConfig(_enterPoints ? _enterPoints->configURL() : ""); });
    Machine::current().phone.alert(std::move(alert));
}

// ---- The hints

void MobilePreloader::loadLanguage() {
    const std::string url = URLConfig::currentLanguageURL();
    Log::log(LOG, this, "[PRELOAD-STEP-5] Load Language currentLanguageURL:", url, AppConfig::languageCode());
    if (!InternetChecker::isInternetAvailable())
        return;
    const std::string path =
        URLConfig::mobileAssetPathUrl() + URLConfig::platformDir() + AppConfig::languageCode() + ".json";
    auto take = [this, path](std::string_view text) {
        std::string problem;
        if (auto json = parseJson(text, path, &problem)) {
            _language = std::make_shared<Json>(std::move(*json));
            startHints();
        }
    };
    std::string stored = AssetFile::placeOf(path).readText(path).value_or("");
    if (!url.starts_with("http"))
        return take(stored);
    _languageRequester.localContent = std::move(stored);
    _languageRequester.load(
        {.http = {.url = url}, .done = [take](const HttpAnswer& answer) { take(answer.text()); }});
}

void MobilePreloader::startHints() {
    if (!_view || !_language)
        return;
    const std::string prefix = launched(*_launchParameters, "textKeyPrefix"),
                      interval = launched(*_launchParameters, "changeTextIntervalSec");
    const double seconds = std::atof(interval.c_str());
    _hints.initialize([this](const std::string& text) { _view->setText(text); }, *_language,
                      prefix.empty() ? "help_in_loader_" : prefix, seconds > 0 ? seconds : 2);
}

// ---- Each frame

void MobilePreloader::onFrame() {
    if (std::exchange(_isApplicationDue, false))
        reportingErrors("onLoadAPP - Game Main Class", [this] { createApplication(); });
    else if (!_application)
        checkLoading();
    if (!_view)
        return;
    const double now = _stage.clock().now();
    if (_realPercent < 100 && now - _percentTime >= UPDATE_PERCENT_INTERVAL) {
        _percentTime = now;
        setRealPercent(PreloadPart::totalPercent());
    }
    advanceDisplay();
}

void MobilePreloader::checkLoading() {
    const double now = _stage.clock().now();
    if (now - _percentTime < UPDATE_PERCENT_INTERVAL)
        return;
    _percentTime = now;
    // An installed program has nothing left to load.
    PreloadPart::setPreloadPartProgress(PreloadPart::PRELOADER, 1);
    if (!_view)
        reportingErrors("onLoadedView - Create View", [this] { createView(); });
    _isApplicationDue = AppConfig::isInitialized();
}

void MobilePreloader::createView() {
    Log::log(LOG, this, "[PRELOAD-STEP-8(9_mob)] Show Preloader View result:", TypeKey::of<PreloaderView>());
    _view = std::make_shared<PreloaderView>(_stage, std::exchange(_background, nullptr),
                                            std::exchange(_logo, nullptr));
    add(_view);
    startHints();
    dispatch(VIEW_ADDED);
}

void MobilePreloader::createApplication() {
    Log::log(LOG, this, "[PRELOAD-STEP-10] Show Application result:", TypeKey::of<Main>());
    ConsoleLog::log(toText(secrets::masked(*_launchParameters), 4));
    _application = std::make_unique<Main>(_stage);
    _readyListener = _application->on(Main::APPLICATION_READY, [this] { applicationReady(); });
    _application->start();
    Log::logSender = std::make_shared<LogSender>(_application->systemManager(), _debugMobileUtils);
    _developerTools.init(_application->systemManager());
    _logOutlets.bugReporter().reportLastCrash();
}

void MobilePreloader::applicationReady() {
    Log::log(LOG, this, "[PRELOAD-STEP-11] Application Ready");
    _readyListener.stop();
    _isGameReady = true;
    setRealPercent(100);
    if (_view)
        _view->gameReady();
}

void MobilePreloader::setRealPercent(double percent) {
    const int whole = static_cast<int>(std::clamp(percent, 0.0, 100.0));
    if (whole < _realPercent && whole > _displayPercent)
        _displayPercent = whole;
    _realPercent = whole;
}

// The displayed percent follows the real one in small steps, which grow when it is far behind.
void MobilePreloader::advanceDisplay() {
    constexpr double FINISH_STEP = 2, FAR = 20;
    const double now = _stage.clock().now(), gap = _realPercent - _displayPercent;
    if (_realPercent == 100)
        _displayStep = FINISH_STEP;
    else if (gap > FAR)
        _displayStep = FINISH_STEP / 2;
    if (gap <= 0 || (_realPercent < 100 && now - _displayTime <= DISPLAY_PERCENT_INTERVAL))
        return;
    _displayTime = now;
    _displayPercent = std::min(_displayPercent + _displayStep, 100.0);
    reportingErrors(" onEnterFrameAnimation - View::setPercent",
                    [this] { _view->setPercent(_displayPercent); });
    if (_displayPercent < 100)
        return;
    _frameListener.stop();
    _viewListener = _view->on(PreloaderView::COMPLETE, [this] { leave(); });
}

void MobilePreloader::leave() {
    constexpr double SECONDS = 2;
    Log::log(LOG, this, "[PRELOAD-STEP-12] (LAST) Preloader Dispose");
    _application->setVisible(true);
    setVisible(false);
    _viewListener.stop();
    _resizeListener.stop();
    _keyListener.stop();
    _hints.stop();
    Log::captureInitializationLog();
    _stage.clock().call(SECONDS, _alive.guard([this] {
        reportingErrors(" (dispose) - Remove preloader from stage", [this] {
            removeAll();
            removeFromParent(); // The splash keeps this object, which owns the running game.
        });
        _view.reset();
    }));
}
