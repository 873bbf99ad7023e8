/*
 * Takes the game from a bare stage to its first screen as a chain in which each step subscribes to
 * or calls the next. start() builds the managers hidden beneath the preloader and leaves the
 * loading to a later frame; from preloadAndStart() control runs through loadLanguages(),
 * loadLevels() and startApplication() to applicationStarted(), which dispatches APPLICATION_READY.
 * Missing texts, levels or screens lead to tellOfDamage() instead, and a version that is too old
 * ends the chain at an alert. Reports of damaged files may arrive at different points of the run
 * and are kept in two flags, which decide what the player is told and when.
 */
#include "app/Main.h"

#include "app/ContentCheck.h"
#include "app/DamageAlert.h"
#include "app/DefaultConfigs.h"
#include "app/PreloadPart.h"
#include "app/Registrations.h"
#include "app/StartHeader.h"
#include "app/StartStatistics.h"
#include "app/Version.h"
#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/utils/FileUtil.h"
#include "features/start/StartScreen.h"
#include "framework/Managers.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/texts/LanguageManager.h"
#include "framework/widgets/ImageLoader.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "hud/dialogs/Curtain.h"
#include "map/MapBranchesModel.h"
#include "map/MapController.h"
#include "platform/display/Stage.h"
#include "platform/display/Texture.h"
#include "platform/machine/Machine.h"
#include "resource/AssetRepair.h"
#include "resource/AssetTrial.h"
#include "resource/LevelsManager.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "resource/ResourceManager.h"
#include "services/MobileController.h"
#include "services/MobileDeviceModel.h"
#include "statistics/Statistics.h"
#include "support/Support.h"

#include <cmath>
#include <nlohmann/json.hpp>

// A fraction is cut off. What is not a number from end to end, such as "1.27.0" or "nan", counts as 0.
static double wholeNumberOrZero(const std::string& text) {
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    // strtod stops at the first character it can't use, so `end` stands on the terminator only if
    // the whole text was read. "1270.9" gives 1270. "inf" is read to its end but isn't finite, and
    // an empty text leaves `end` on its terminator with the number 0, so both give 0.
    return *end == '\0' && std::isfinite(number) ? std::trunc(number) : 0;
}

// Static because the preloader calls it before a Main exists. The constructor calls it again,
// which sets the same values once more.
void Main::setUpLog() {
    Log::isShowChannel = false;
    Log::isVerboseAssetManager = true;
    Log::defaultPriority = Log::LOG_PRIORITY;

    for (const char* channel :
         {"main", "InGameBanner", "CrossPromo_Offers", "[GoViralService]", "FacebookStatService",
          "framework.dialog.manager", "framework.resize.manager", "framework.resource.manager",
          "framework.screen.manager", "framework.system.manager", "framework.resource.assetmanager",
          "framework.dialog.dialog", "framework.dialog.screen", "BaseAnimation", "FieldActionsModel",
          "GameScreen"})
        Log::setChannelPriority(channel, Log::INFO_PRIORITY);
    for (const char* channel :
         {"framework.audio.manager", "framework.component.manager", "framework.display.guiconstructor",
          "framework.display.guiview", "framework.component.component", "framework.component.guicomponent",
          "framework.dialog.container", "framework.dialog.screen.container",
          "basegamecommand"}) // a board has some hundred commands in each level
        Log::setChannelPriority(channel, Log::WARN_PRIORITY);

    for (const char* channel : {"framework.resource.version", "imageloader"})
        Log::setBlockChannelPriority(channel, Log::WARN_PRIORITY);
    // The asset manager's channel is in the first list too, so a change to how much it writes has
    // to look at both places.
    for (const char* channel :
         {"framework.net.requester", "framework.net.updater", "framework.resource.unzip",
          "framework.resource.unzipqueue", "framework.resource.assetmanager", "cashshopservice"})
        Log::setBlockChannelPriority(channel, Log::INFO_PRIORITY);
}

// The system manager is constructed before this body runs. What is logged meanwhile goes by the
// priorities which the preloader set in its own constructor.
Main::Main(Stage& stage) : _stage(stage), _systemManager(stage.clock(), &stage) {
    setUpLog();
    Log::log(LOG, this, "\n-Create-Main-");
    // The names are entered here, ahead of start(), so that the list stands before the resources
    // are loaded.
    FileUtil::addFileNamesToEncode({"branches_config.json", "chests_config.json", "hero_config.json",
                                    "mobile_shop.json", "resources_config.json", "levels.json",
                                    "locations.json"});
    AppConfig::setVersion(Version::VERSION, Version::REVISION, Version::BUILD_TIMESTAMP);
    Machine::current().phone.facts.appVersion = Version::VERSION;
}

Main::~Main() = default;

// Tells the statistics directly and everyone else through START_STEP, an event of the resource
// manager. It can therefore be called only after start() has added the managers. While
// _stepListener is active, the same event also reaches trackLoadStarted() with the time.
void Main::startStep(const std::string& label) {
    Statistics::trackPreloadStep(label);
    _systemManager.resourceManager()->dispatch(ResourceManager::START_STEP, label);
}

// Hides or shows everything the game draws, as it all hangs below the display root. start() hides
// it, and the preloader shows it again when it leaves.
void Main::setVisible(bool visible) {
    _systemManager.displayRoot()->setVisible(visible);
    Log::log(LOG, this, "(set visible) application:", visible,
             "root:", _systemManager.displayRoot()->visible());
}

void Main::start() {
    Log::log(LOG, this, "[START-STEP-1] Init Main");
    Log::log(LOG, this, Log::appTimeInfo(), "framework version:", Version::FRAMEWORK_VERSION);
    Log::log(LOG, this, "[START-STEP-2] Init display framework");
    // The header is taken before the managers exist and kept until Support is registered with it
    // further down.
    const std::string header = logStartHeader();
    Device::initialize(true);
    prepareStage();

    Log::log(LOG, this, "[START-STEP-3] Create Managers");
    addManagers(_systemManager);
    _systemManager.initialize();
    // The game lies beneath the preloader and stays hidden until that leaves.
    _stage.insert(_systemManager.displayRoot()->shared_from_this(), 0);
    setVisible(false);

    Log::log(LOG, this, "[START-STEP-4] Init Managers");
    createTextureFirst();
    initializeManagers();
    // Support is the last to be registered, after registerEverything() has run and before the
    // system manager is locked.
    _systemManager.registerController(std::make_shared<Support>(_systemManager, header));
    _systemManager.lock();
    // This has to come before the first startStep(), or step 5 would be missing from the count.
    countLoadSteps();
    Log::log(LOG, this, "[START-STEP-5] Start display framework");
    startStep("START-STEP-5/Start display framework");
    // The registrations were work enough for this frame.
    _frameListener = _stage.on(Stage::FRAME, [this] {
        // FRAME comes again with each frame. Without this stop the preload would be started anew
        // every time and its listeners would pile up.
        _frameListener.stop();
        preloadAndStart();
    });
}

void Main::prepareStage() {
    constexpr Color SKY = 0x7CCFF5;
    _stage.setColor(SKY);
    const std::string driver = _stage.driverInfo();
    Log::log(LOG, this, "driverInfo:", driver);
    // The word is searched for anywhere in the driver's text, with this exact capital letter. A
    // match is only logged, and the start goes on.
    if (driver.find("Software") != std::string::npos)
        Log::error(LOG, this, "The display framework runs in software rendering!");
}

// A driver takes long over its first texture, so that is made now and not while something moves.
void Main::createTextureFirst() {
    // The texture is dropped at once, since only the making of it matters. For the same reason a
    // failure is no more than a warning.
    try {
        Texture::fromBitmap(Bitmap(2, 2, 0xffffff, 1));
    } catch (const std::exception& error) {
        Log::warn(LOG, this, "createTextureFirst", error.what());
    }
}

// The addresses and the reader are set before preload() is called in a later frame.
// MobileController can be fetched only after registerEverything(), so its initialization comes
// last.
void Main::initializeManagers() {
    ResourceManager& resources = *_systemManager.resourceManager();
    resources.versionURL = MobileBackloadAssetsUpdater::isBaseContentUsed()
                               ? URLConfig::versionURLForBaseContent()
                               : URLConfig::versionURL();
    resources.loadRootPathURL = URLConfig::loadRootPathURL();
    AssetTrial::setReader(findContentProblem);
    registerEverything(_systemManager);
    Log::log(LOG, this, "(initializeManagers) startScreenType:", TypeKey::of<Start>());
    _systemManager.getController<MobileController>()->initialize();
}

// The statistics hear of each step up to the first screen, and of the background download's start and end.
void Main::countLoadSteps() {
    // The time is read when a step arrives, not when the listener is made. Both sources share this
    // function, but only _stepListener is stopped in startApplication(); the download may go on
    // while the game is played, so _contentListener stays.
    auto count = [this](const std::string& step) { Statistics::trackLoadStarted(step, secondsRunning()); };
    _stepListener = _systemManager.resourceManager()->on(ResourceManager::START_STEP, count);
    _contentListener =
        MobileBackloadAssetsUpdater::getInstance().on(MobileBackloadAssetsUpdater::LOAD_STEP, count);
}

int Main::secondsRunning() const {
    // The stage's clock is taken as it stands, without subtracting a starting time of this object.
    // The fraction is cut off: 12.9 gives 12.
    return static_cast<int>(_stage.clock().now());
}

void Main::preloadAndStart() {
    Log::log(LOG, this, "[START-STEP-6] [Load resources]");
    startStep("START-STEP-6/Load resources");
    ResourceManager& resources = *_systemManager.resourceManager();
    // All listeners are in place before preload() is called at the end, so that even a report made
    // during that call is heard.
    _loadListeners.push_back(resources.on(ResourceManager::UPDATE_RESOURCES_PROGRESS, [](double ratio) {
        PreloadPart::setPreloadPartProgress(PreloadPart::RESOURCES, ratio);
    }));
    _loadListeners.push_back(resources.on(ResourceManager::PRELOAD_PROGRESS, [](double ratio) {
        PreloadPart::setPreloadPartProgress(PreloadPart::ASSETS, ratio);
    }));
    _loadListeners.push_back(resources.on(ResourceManager::PRELOAD_COMPLETE, [this] { loadLanguages(); }));
    // Kept apart from _loadListeners, which are cleared twice during the start. Files can turn out
    // to be damaged while the game is played, and this listener has to hear of them as well.
    _damageListener =
        resources.on(ResourceManager::FILE_DAMAGED, [this](const std::string& path) { fileDamaged(path); });
    Log::log(LOG, this, "[START-STEP-7] [Preload Assets]");
    startStep("START-STEP-7/Preload Assets");
    resources.preload();
}

void Main::loadLanguages() {
    Log::log(LOG, this, "[START-STEP-14] [Resource Loading Complete]");
    startStep("START-STEP-14/Resource Loading Complete");
    // The progress of the preload is over, so its listeners go. The list is used again for the
    // levels and the first screen.
    _loadListeners.clear();
    Log::log(LOG, this, "[START-STEP-15] Load Languages");
    startStep("START-STEP-15/Load Languages");
    const Pack texts = _systemManager.resourceManager()->getAssetManagerByPackName("Translate");
    // The language is tested first because the alert of checkForceUpdateVersion() takes its words
    // from it. If either test fails, loadLevels() isn't called and the start ends here.
    _systemManager.languageManager()->loadLanguages(texts.get(), _alive.guard([this] {
        if (!_systemManager.languageManager()->hasLanguage())
            tellOfDamage("The texts");
        else if (checkForceUpdateVersion())
            loadLevels();
    }));
}

// False when the game stops here until it was updated.
bool Main::checkForceUpdateVersion() {
    const std::string required = AppConfig::requiredVersion();
    const int ours = MobileDeviceModel::versionNumber(Version::VERSION);
    Log::log(LOG, this, "(checkForceUpdateVersion) config.version:", required, ", app.version:", ours);
    Phone& phone = Machine::current().phone;
    // With a required "1270" and our 1265 the alert appears; with "1265" the game goes on. A text
    // that isn't one number counts as 0 and so holds up no version above it. Where alerts can't be
    // shown the game goes on too, because the player would otherwise be stuck without a word.
    if (wholeNumberOrZero(required) <= ours || !phone.supportsAlerts())
        return true;
    const LanguageManager& language = *_systemManager.languageManager();
    // There is one button, and its answer opens the store's page and quits. No way leads from this
    // alert into the game.
    phone.alert({.title = language.get("force_update_title"),
                 .text = language.get("force_update_message"),
                 .buttons = {language.get("force_update_button_ok")},
                 .done = _alive.guard([this](int) {
                     Machine::current().phone.openAddress(URLConfig::mobileAppInStoreURL());
                     _stage.quit();
                 })});
    return false;
}

void Main::loadLevels() {
    Log::log(LOG, this, "[START-STEP-16] Load Levels");
    startStep("START-STEP-16/Load Levels");
    // Languages report no progress in between, so their part of the bar goes from nothing to full
    // in one step.
    PreloadPart::setPreloadPartProgress(PreloadPart::LANGUAGES, 1);
    Log::log(LOG, this, "(loadLevels) levels url:", AppConfig::levelsUrl());
    // Without a network nothing is downloaded, and startApplication() reads what LevelsModel can
    // find. The LEVELS part gets no progress on this path; the bar still fills, because the
    // preloader sets it to 100 once the game is ready.
    if (!InternetChecker::isInternetAvailable())
        return startApplication();
    _loadListeners.push_back(_systemManager.levelsManager()->on(LevelsManager::DOWNLOAD_PARSED, [] {
        Statistics::trackPreloadStep("preload05/parse_levels_complete");
    }));
    _systemManager.levelsManager()->loadLevels(
        [this] { startApplication(); },
        [](double ratio) { PreloadPart::setPreloadPartProgress(PreloadPart::LEVELS, ratio); });
}

void Main::startApplication() {
    Log::log(LOG, this, "[START-STEP-17] [Start Application] Show screen:", TypeKey::of<Start>());
    startStep("START-STEP-17/Start Application");
    // Stopped after step 17 was sent, which makes that the last step counted with its time. The
    // "(LAST)" step of applicationStarted() still goes to trackPreloadStep().
    _stepListener.stop();
    _loadListeners.push_back(
        _systemManager.resourceManager()->on(ResourceManager::LOAD_PROGRESS, [](double ratio) {
            PreloadPart::setPreloadPartProgress(PreloadPart::DIALOGS, ratio);
        }));
    ScreenManager& screens = *_systemManager.screenManager();
    // Both listeners must stand before show(). The first is stopped in applicationStarted(), so
    // later screens don't repeat the start. The second stays, so a screen that fails later in the
    // run is reported as damage too.
    _screenListener = screens.on(DialogConstants::SHOW_COMPLETE, [this] { applicationStarted(); });
    _failureListener = screens.on(ScreenManager::SHOW_FAILED, [this] { tellOfDamage("A screen"); });

    _systemManager.getModel<LevelsModel>()->readLevels();
    // Without levels there is nothing to play, so no screen is shown and APPLICATION_READY is
    // never sent.
    if (_systemManager.getModel<LevelsModel>()->ids().empty())
        return tellOfDamage("The levels");
    cacheCatsFace();
    _systemManager.getController<MobileController>()->startOffline();
    screens.show(Start{});
}

// A developer may begin with a level. It has to wait for the default configurations, which bring the heroes,
// and for the list of lands: a level shows the land where the map is, and no map has been there yet.
void Main::startLaunchedLevel() {
    // atoi gives 0 for an empty text and for one that doesn't begin with a number, so both mean
    // that no level was asked for.
    const int level = std::atoi(AppConfig::launch("level").c_str());
    if (level == 0)
        return;
    const Pack lands = _systemManager.resourceManager()->getAssetManagerByPackName("Locations");
    lands->load(_alive.guard([this, level, lands] {
        MapController& map = *_systemManager.getController<MapController>();
        // If the pack has no such object, the list of lands is left as it is.
        if (const Json* list = lands->getObject("locations"))
            map.modelLocations().initList(*list);
        // Branches count from 1 and lands from 0: a level of branch 3 shows land 2. For 0, a level
        // of the main path, the map finds the land from the level itself.
        const int sidePath = MapBranchesModel::branchOf(level);
        map.showLocationSafely(sidePath > 0 ? sidePath - 1 : map.getLocationIndexByLevel(level), false);
        _systemManager.getController<GameController>()->startGame(level);
    }));
}

void Main::tellOfDamage(const char* what) {
    Log::fatal(LOG, this, what, "can't be had: the game's files are damaged.");
    // _canBeFetched is true from the beginning, so alone it would promise a repair even when no
    // damaged file was reported. Both flags together mean that there was one and that each one
    // reported can be fetched.
    showDamageAlert(_systemManager.languageManager(), _hasDamagedFile && _canBeFetched,
                    _alive.guard([this] { _stage.quit(); }));
}

void Main::fileDamaged(const std::string& path) {
    using Updater = MobileBackloadAssetsUpdater;
    Log::error(LOG, this, "a file is damaged:", path);
    const bool canBeFetched = AssetRepair::canBeFetched(path);
    // One file that can't be fetched turns this to false for the rest of the run, whatever is
    // reported after it.
    _canBeFetched &= canBeFetched;
    // fetchDamaged() is called only when the game is running and this file can be fetched. If it
    // accepts, the player hears nothing unless the loading fails. In all other cases
    // warnOfDamage() is called at once.
    if (_isApplicationStarted && canBeFetched && Updater::getInstance().fetchDamaged())
        _fetchListener = Updater::getInstance().on(Updater::LOADING_FAILED, [this] { warnOfDamage(); });
    else
        warnOfDamage();
}

// The player is told once in a run, and not before it is clear that the game can start at all.
void Main::warnOfDamage() {
    // The exchange stands on the left so that the flag is set even while the game is still
    // starting. Damage found then stays silent here and is told by applicationStarted(). Later
    // calls find the flag already set and show nothing.
    if (!std::exchange(_hasDamagedFile, true) && _isApplicationStarted)
        showDamageWarning(*_systemManager.languageManager(), _canBeFetched);
}

// A list of friends that shows the cat asks for its face like for any avatar, under the address "cat".
void Main::cacheCatsFace() {
    const Pack heroes = _systemManager.resourceManager()->getAssetManagerByPackName("HeroSkins");
    // If the pack doesn't have the picture, nothing is entered under that address.
    if (auto face = heroes->getTexture("ImageCatSkill1"))
        ImageLoader::cacheTexture(face, "cat");
}

void Main::applicationStarted() {
    constexpr double MEASURING_SECONDS = 30;
    _loadListeners.clear();
    // SHOW_COMPLETE comes for later screens as well, and this function must run only once.
    _screenListener.stop();
    Log::log(LOG, this, "[START-STEP-17] (LAST) Application Ready! (Screen show complete)");
    startStep("START-STEP-17/(LAST) Application Ready");
    // Set only now that the first screen stands, so it can bear only on the screens after it.
    _systemManager.screenManager()->preScreenHolder = TypeKey::of<Curtain>();
    Log::log(LOG, this, "(applicationStarted) <dispatch-APPLICATION_PARTIALLY_READY>");
    auto& mobile = *_systemManager.getController<MobileController>();
    if (mobile.isReady())
        _socialListener = mobile.mobile().socialManager().on(
            SocialManager::API_STARTED, [this] { _systemManager.spinnerManager()->hide(); });
    // Either the stored data or the login may be unreadable; both lead to the same single notice.
    if (Machine::current().store.hasUnreadable() || mobile.mobile().socialManager().isLoginUnreadable())
        mobile.mobile().gameServerManager().offlineGameModel().tellUnreadable();
    // The game counts as started for the statistics only when the default configurations are
    // there. The time is read at that moment, so it includes the wait for them.
    loadDefaultConfigs(_systemManager, _loginListener, _alive.guard([this] {
        StartStatistics::trackGameStarted(_systemManager, secondsRunning());
        startLaunchedLevel();
    }));
    // From here on fileDamaged() may fetch files and warnOfDamage() may speak. What was found
    // before is told right below, since warnOfDamage() only noted it.
    _isApplicationStarted = true;
    if (_hasDamagedFile)
        showDamageWarning(*_systemManager.languageManager(), _canBeFetched);
    // The counter exists only for the time of the measurement: it is read after 30 seconds and
    // then removed.
    _frameRate.emplace(_stage);
    _stage.clock().call(MEASURING_SECONDS, _alive.guard([this] {
        StartStatistics::trackDevice(_systemManager, _frameRate->fps());
        _frameRate.reset();
    }));
    InternetChecker::goOfflineUntilGameLoaded(false);
    InternetChecker::checkInternetConnection(); // whoever loses the network is told before a request fails
    // Sent last, so whoever hears it finds isApplicationStarted() true. The preloader answers by
    // filling its bar to the end.
    dispatch(APPLICATION_READY);
}
