#include "services/MobileController.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/texts/LanguageManager.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "server/CacheService.h"
#include "server/ServerConnection.h"
#include "services/SlowOperation.h"

#include <nlohmann/json.hpp>

MobileController::MobileController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _server(*systemManager.getController<ServerConnection>()),
      _mobile(_server.gameServerManager()) {
    _listeners.push_back(
        _mobile.on(Mobile::MOBILE_AUTHORIZED, [this](const Json& data) { authorized(data); }));
    _listeners.push_back(_mobile.gameServerManager().on(
        GameServerManager::SAVE_UPDATED, [this](const Json& save) { _server.dispatchSections(save); }));
    if (auto* waits = systemManager.internetConnectionManager()) {
        waits->setInspector(WaitAction::SOCIALCONNECT,
                            std::make_shared<SocialConnection>(systemManager, _mobile));
        _listeners.push_back(_mobile.on(Mobile::SOCIAL_CONNECT_BEGIN, [this] { waitForLogin(); }));
    }
    _mobile.gameServerManager().onLongWait() = [this](const std::string& method, bool isWaiting) {
        longWait(method, isWaiting);
    };
    if (LanguageManager* texts = systemManager.languageManager())
        _listeners.push_back(texts->on(LanguageManager::LANGUAGE_UPDATE, [this] { tellOfRefusedSave(); }));
    // The phone may end a game that is out of sight without another word.
    if (Stage* stage = systemManager.stage())
        _listeners.push_back(stage->on(Stage::DEACTIVATED, [] {
            Machine::current().store.flush();
            Machine::current().storage.finishWork();
        }));
}

void MobileController::initialize() {
    _mobile.initialize();
}

void MobileController::authorized(const Json& data) {
    auto& players = *_systemManager.getController<PlayerController>();
    players.mePlayerModel().setSocialID(_mobile.gameServerManager().socialID());
    if (auto* cache = _systemManager.getController<CacheService>())
        cache->clear(); // it may have been somebody else's
    _server.dispatchSections(data.empty() ? getUserModelObject() : data);
    players.dispatch(PlayerController::AUTH_COMPLETE);

    _isReady = true;
    for (const auto& function : std::exchange(_waiting, {}))
        function();
    dispatch(Mobile::MOBILE_AUTHORIZED, data);
    tellOfRefusedSave();
}

// As soon as there are words for it.
void MobileController::tellOfRefusedSave() {
    OfflineGameModel& saves = _mobile.gameServerManager().offlineGameModel();
    LanguageManager* texts = _systemManager.languageManager();
    if (!saves.refused() || !texts || !texts->hasTranslation(saves.refused()->textKey))
        return;
    Machine::current().phone.alert(
        {.title = texts->get("error_text"), .text = texts->get(saves.refused()->textKey)});
    saves.playerWasTold();
}

void MobileController::whenReady(std::function<void()> function) {
    if (_isReady)
        function();
    else
        _waiting.push_back(std::move(function));
}

void MobileController::startOffline() {
    if (_isReady)
        _server.dispatchSections(getUserModelObject());
}

Json MobileController::getUserModelObject() {
    return _mobile.gameServerManager().getOfflineSave();
}

void MobileController::waitForLogin() {
    _loginListener = _systemManager.internetConnectionManager()->wait(
        WaitAction::SOCIALCONNECT,
        [this](WaitStatus status) {
            _loginListener.stop();
            if (status != WaitStatus::DONE)
                _systemManager.dialogManager()->showConnectionErrorDialogFacebook();
        },
        _alive.guard([this] { _mobile.socialManager().giveUp(); }));
}

void MobileController::longWait(const std::string& method, bool isWaiting) {
    SpinnerManager* spinner = _systemManager.spinnerManager();
    if (!spinner)
        return;
    if (isWaiting)
        _longWaitSpinner = spinner->showInternetLoading(method);
    else if (!(isSpinnerKept && isSpinnerKept(method)))
        _longWaitSpinner.reset();
}
