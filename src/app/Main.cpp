#include "app/Main.h"

#include "core/AppConfig.h"
#include "core/Device.h"
#include "core/FileUtil.h"
#include "core/Log.h"
#include "core/Preferences.h"
#include "core/URLConfig.h"
#include "dialogs/PlainDialogs.h"
#include "framework/AudioManager.h"
#include "framework/DialogManager.h"
#include "framework/FontProvider.h"
#include "framework/LanguageManager.h"
#include "framework/Managers.h"
#include "framework/ScreenManager.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "hud/Curtain.h"
#include "hud/GameButtons.h"
#include "hud/SystemDialogs.h"
#include "lobby/FbConnectDialog.h"
#include "lobby/PlainLobby.h"
#include "lobby/StartScreen.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "platform/Machine.h"
#include "platform/Stage.h"
#include "player/PlayerController.h"
#include "resource/LevelsManager.h"
#include "resource/ResourceManager.h"
#include "server/CacheService.h"
#include "server/MobileServerManager.h"
#include "services/BackKey.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

Main::Main(Stage& stage, int level) : _level(level), _systemManager(stage.clock(), &stage) {
    FileUtil::addFileNamesToEncode({"branches_config.json", "chests_config.json", "hero_config.json",
                                    "mobile_shop.json", "resources_config.json", "levels.json",
                                    "locations.json"});
    Device::initialize();
    Preferences::initialize("sorvanith");
    auto text = Machine::current().install.read("embedded/config.json");
    AppConfig::initialize(parseJson(text.value_or(Bytes()), "embedded/config.json").value_or(Json::object()),
                          {});
    addManagers(_systemManager);
    _systemManager.initialize();
    FontProvider::registerBitmapFonts();
    FontProvider::registerEmbedFonts();
    _systemManager.componentManager()->registerComponentType<ZButton, TQButton>();
    registerServices();
    bindDialogs();
    _systemManager.lock();

    ResourceManager& resources = *_systemManager.resourceManager();
    resources.mobileVersionPath = URLConfig::mobileVersionPath();
    resources.loadRootPathURL = URLConfig::loadRootPathURL();
    _listeners.push_back(resources.on(ResourceManager::PRELOAD_COMPLETE, [this] { preloaded(); }));
    resources.preloadAssetPackNameArray = {{"Levels"}, {"Translate"}};
    resources.preload();
}

// Every service, each after those that it asks for.
void Main::registerServices() {
    auto manager = std::make_shared<MobileServerManager>(MobileConfigVO::read(Machine::current().install));
    _systemManager.registerController(std::make_shared<ServerConnection>(std::move(manager)));
    _systemManager.registerController(
        std::make_shared<CacheService>(*_systemManager.getController<ServerConnection>()));
    _systemManager.registerController(std::make_shared<BackKey>(_systemManager));
    _systemManager.registerController(std::make_shared<PlayerController>(_systemManager));
    _systemManager.registerController(std::make_shared<MobileController>(_systemManager));
    _systemManager.registerModel(std::make_shared<LevelsModel>(_systemManager));
    _systemManager.registerController(std::make_shared<GameScoreController>());
    _systemManager.registerController(std::make_shared<TQSwapGamePlayController>(_systemManager.clock()));
    _systemManager.registerController(std::make_shared<GameController>(_systemManager));
}

void Main::bindDialogs() {
    ScreenManager& screens = *_systemManager.screenManager();
    screens.bind<StartScreen>();
    screens.bind<GameScreen>();
    screens.bind<PlainLobby>();
    DialogManager& dialogs = *_systemManager.dialogManager();
    dialogs.bind<BetweenScreensMediator>();
    dialogs.bind<ConnectionErrorDialog>();
    dialogs.bind<DisconnectDialog>();
    dialogs.bind<LoadOriginContentDialog>();
    dialogs.bind<ExitGameDialog>();
    dialogs.bind<PermissionDialog>();
    dialogs.bind<DuplicateGameStartedDialog>();
    dialogs.bind<FbConnectDialog>();
    dialogs.bind<PlainVictory>();
    dialogs.bind<PlainDefeat>();
    dialogs.bind<PlainOutOfMoves>();
    dialogs.bind<PlainExit>();
}

void Main::preloaded() {
    Pack texts = _systemManager.resourceManager()->getAssetManagerByPackName("Translate");
    _systemManager.languageManager()->loadLanguages(texts.get(), _alive.guard([this] {
        _systemManager.levelsManager()->loadLevels(_alive.guard([this] { startApplication(); }));
    }));
}

void Main::startApplication() {
    _systemManager.getModel<LevelsModel>()->readLevels();
    _systemManager.getController<MobileController>()->initialize();
    _listeners.push_back(_systemManager.screenManager()->on(DialogConstants::SHOW_COMPLETE, [this] {
        _listeners.clear();
        _systemManager.screenManager()->preScreenHolder = TypeKey::of<Curtain>();
        dispatch(APPLICATION_READY);
    }));
    if (!_level || !_systemManager.getController<GameController>()->startGame(_level))
        _systemManager.screenManager()->show(Start{});
}
