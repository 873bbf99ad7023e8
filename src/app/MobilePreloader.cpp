/*
 * Runs the start-up from a listener on each frame, which moves through the states of this object.
 * While CONFIGURING it creates the view and waits for the configuration that StartConfig finds and
 * apply() hands to AppConfig; in a later frame it creates Main and starts it. Meanwhile fillBar()
 * draws the progress that Main and others report through PreloadPart. Main's APPLICATION_READY
 * sets the bar's goal to 100, and when the view has finished, leave() uncovers the game. This
 * object then stays, because it owns Main.
 */
#include "app/MobilePreloader.h"

#include "app/ConsoleLog.h"
#include "app/DamageAlert.h"
#include "app/Main.h"
#include "app/PreloadPart.h"
#include "app/PreloaderView.h"
#include "app/Version.h"
#include "core/Log.h"
#include "core/Secrets.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "support/BugReporter.h"
#include "support/LogSender.h"

#include <nlohmann/json.hpp>

namespace {

// Seconds between two looks at the configuration and, later, at the progress of the parts. Both
// use _checkedAt.
constexpr double CHECK_INTERVAL = 0.15;

// The address by which the configuration knows the program. Its path on the disk would not do, because a
// ".local" in it would be taken for a developer's server.
std::string programAddress() {
    return "app:/" + Machine::current().phone.facts.appId;
}

// What goes wrong in a step is reported, and the start goes on.
void reportingErrors(const char* place, const std::function<void()>& step) {
    // Only exceptions derived from std::exception are held back here; others pass on to the
    // caller.
    try {
        step();
    } catch (const std::exception& error) {
        Log::errorReport(std::string(MobilePreloader::LOG) + place, error);
    }
}

}

MobilePreloader::MobilePreloader(Stage& stage, const Json& launchParameters,
                                 std::shared_ptr<Texture> background, std::shared_ptr<Texture> logo)
    : _logOutlets(stage),
      _stage(stage),
      _launchParameters(std::make_shared<Json>(launchParameters)),
      _background(std::move(background)),
      _logo(std::move(logo)),
      _settings(MobileConfigVO::installed()),
      _debugMobileUtils(_settings.liveLogURL),
      _developerTools(stage, _settings.consoleKeys),
      _config(_settings, _launchParameters),
      _hints(stage.clock(), _launchParameters) {
    // Done here already, so that what is logged before Main exists follows the same priorities.
    Main::setUpLog();
    AppConfig::setPreloaderVersion(Version::VERSION);
}

MobilePreloader::~MobilePreloader() {
    // This body runs before the members are destroyed, so the game still exists when the sender is
    // let go.
    Log::logSender.reset(); // it uses the game, which ends now
}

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
    // This part is there before the configuration names the others, so the bar has something to
    // count from the first frame.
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
            // Back, or Control with Backspace, quits only while the finished bar is waiting. In
            // the other states the key passes on untouched, and leave() stops this listener so
            // that the game gets it.
            if (_state == State::READY && (key.back || (key.control && key.code == BACKSPACE))) {
                _stage.stopEvent();
                _stage.quit();
            }
        },
        1);
    // They hold the salt that signs the player's save. Without it the save would be taken for a forged one.
    if (_settings.isDamaged) {
        Log::fatal(LOG, this, "The embedded settings are damaged.");
        return endDamaged();
    }
    // The listeners come first, so that an answer given within find() is heard too.
    _foundListener = _config.on(StartConfig::FOUND, [this](const Json& config) { apply(config); });
    _damageListener = _config.on(StartConfig::DAMAGED, [this] { endDamaged(); });
    _config.find();
}

void MobilePreloader::endDamaged() {
    // There is no game yet and so no language manager, hence the null. The false says that nothing
    // can be fetched.
    showDamageAlert(nullptr, false, _alive.guard([this] { _stage.quit(); }));
}

void MobilePreloader::apply(Json config) {
    Log::log(LOG, this,
             "[PRELOAD-STEP-4'] Parse Config-json (Tip: sometimes %& symbols in json cause problems) "
             "launchVarsObject:",
             *_launchParameters, config);
    // Written over whatever the configuration brought, and before AppConfig reads it. That is why
    // `config` is a copy.
    config["loaderURL"] = programAddress();
    AppConfig::initialize(config, *_launchParameters);
    // A part without "max" is entered with 0, and one without a text with an empty text.
    for (const JsonReader& part : JsonReader(AppConfig::preloadPartArray(), "preload_parts").list())
        PreloadPart::createOrUpdatePreloadPart(part.text("name"), static_cast<int>(part.number("max", 0)),
                                               part.text("text", ""));
    _hints.loadLanguage();
}

// ---- Each frame

void MobilePreloader::onFrame() {
    // Only one branch runs in a frame, so a state set by checkConfiguration() is acted on in the
    // next frame at the earliest.
    if (_state == State::CONFIGURING)
        checkConfiguration();
    else if (_state == State::CONFIGURED)
        reportingErrors("onLoadAPP - Game Main Class", [this] { createApplication(); });
    if (_view)
        fillBar();
}

void MobilePreloader::checkConfiguration() {
    const double now = _stage.clock().now();
    if (now - _checkedAt < CHECK_INTERVAL)
        return;
    _checkedAt = now;
    // An installed program has nothing left to load.
    PreloadPart::setPreloadPartProgress(PreloadPart::PRELOADER, 1);
    if (!_view)
        reportingErrors("onLoadedView - Create View", [this] { createView(); });
    if (AppConfig::isInitialized())
        _state = State::CONFIGURED;
}

void MobilePreloader::fillBar() {
    const double now = _stage.clock().now();
    // The real percentage is read at intervals, while the displayed one is advanced in each frame.
    // At 100 the parts are no longer asked, so the goal can't fall back.
    if (_percent.real() < 100 && now - _checkedAt >= CHECK_INTERVAL) {
        _checkedAt = now;
        _percent.setReal(PreloadPart::totalPercent());
    }
    if (!_percent.advance(now))
        return;
    reportingErrors(" onEnterFrameAnimation - View::setPercent",
                    [this] { _view->setPercent(_percent.value()); });
    if (_percent.value() < 100)
        return;
    // The bar is full and the frames have no more work here. The view decides when it is finished,
    // and its COMPLETE leads to leave().
    _frameListener.stop();
    _viewListener = _view->on(PreloaderView::COMPLETE, [this] { leave(); });
}

void MobilePreloader::createView() {
    Log::log(LOG, this, "[PRELOAD-STEP-8(9_mob)] Show Preloader View result:", TypeKey::of<PreloaderView>());
    _view = std::make_shared<PreloaderView>(_stage, std::exchange(_background, nullptr),
                                            std::exchange(_logo, nullptr));
    add(_view);
    _hints.showWith([this](const std::string& hint) { _view->setText(hint); });
    // Sent only after the view was added, so the splash takes its pictures away when something
    // already covers the stage.
    dispatch(VIEW_ADDED);
}

void MobilePreloader::createApplication() {
    // Set before anything can fail. If creating the game throws, the error is reported once and
    // not tried again in every frame.
    _state = State::STARTING;
    Log::log(LOG, this, "[PRELOAD-STEP-10] Show Application result:", TypeKey::of<Main>());
    ConsoleLog::log(toText(secrets::masked(*_launchParameters), 4));
    _application = std::make_unique<Main>(_stage);
    _readyListener = _application->on(Main::APPLICATION_READY, [this] { applicationReady(); });
    _application->start();
    // The sender and the developer tools need the system manager with its managers, which start()
    // has just added.
    Log::logSender = std::make_shared<LogSender>(_application->systemManager(), _debugMobileUtils);
    _developerTools.init(_application->systemManager());
    _logOutlets.bugReporter().reportLastCrash();
}

void MobilePreloader::applicationReady() {
    Log::log(LOG, this, "[PRELOAD-STEP-11] Application Ready");
    _readyListener.stop();
    _state = State::READY;
    // Set whatever the parts say, since some may not have reported their end, such as the levels
    // without a network.
    _percent.setReal(100);
    if (_view)
        _view->gameReady();
}

void MobilePreloader::leave() {
    constexpr double SECONDS = 2;
    Log::log(LOG, this, "[PRELOAD-STEP-12] (LAST) Preloader Dispose");
    // The game is shown before the preloader is hidden, so no empty stage can come between them.
    // The removal waits two more seconds.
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
        // Outside the guarded step, so the view is let go even if the removal reported an error.
        _view.reset();
    }));
}
