/*
 * Watches the end of the base content and offers to load the rest when the player reaches it. A
 * win of the last base level is kept from later listeners and answered with a dialog, while other
 * wins go on to the updater. A login that has to wait for content is remembered in
 * _isLoginWaiting; whichever of mapUpdated, authorized and contentLoaded takes the flag first also
 * clears it, so one wait is followed up once.
 */
#include "map/MobileBackloadAssetsHelper.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "hud/dialogs/SystemDialogs.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

using Updater = MobileBackloadAssetsUpdater;

// A configured number of zero or less gives way to the fallback.
static int configured(std::string_view key, int otherwise) {
    const int number = AppConfig::integer({key});
    return number > 0 ? number : otherwise;
}

static int lastLevel() {
    return configured("max_base_content_level", 30);
}

static void logDispatch(std::string_view type, const Json& data = {}) {
    Log::log(Updater::LOG, "MobileBackloadAssetsHelper dispatch type - [" + std::string(type) +
                               "] . Data - [" + ObjectUtil::stringify(data, 400) + "]");
}

MobileBackloadAssetsHelper::MobileBackloadAssetsHelper(SystemManager& systemManager)
    : _systemManager(systemManager) {
    Mobile& mobile = systemManager.getController<MobileController>()->mobile();
    // The 1 is a priority: stopEvent in mapUpdated can keep the answer only from listeners that
    // are called later.
    _listeners.push_back(systemManager.getController<GameController>()->on(
        GameController::UPDATE_MAP, [this](const Json& answer) { mapUpdated(answer); }, 1));
    _listeners.push_back(systemManager.getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED,
                                                                             [this] { authorized(); }));
    _listeners.push_back(Updater::getInstance().on(
        Updater::CONTENT_COMPLETE, [this](const Json& locations) { contentLoaded(locations); }));
    _listeners.push_back(mobile.on(Mobile::LOGIN_NEEDS_CONTENT, [this] { showLoadContentDialog(); }));
}

// The last level itself still belongs to the base content: with the fallback of 30, level 30 is
// not beyond and 31 is. Once the base content is no longer in use, no level is beyond.
bool MobileBackloadAssetsHelper::isBeyond(int level) {
    return Updater::isBaseContentUsed() && level > lastLevel();
}

int MobileBackloadAssetsHelper::landCount() {
    return configured("max_base_content_locations", 2);
}

bool MobileBackloadAssetsHelper::askToLoad(DialogManager& dialogs, int level) {
    const bool mustLoad = isBeyond(level) && Updater::getInstance().canLoad();
    // Closing is hidden here because the player must load; the other places that show this dialog
    // leave that option at its default.
    if (mustLoad)
        dialogs.show(LoadOriginContent{.isCloseHidden = true});
    return mustLoad;
}

void MobileBackloadAssetsHelper::mapUpdated(const Json& answer) {
    const Json& wins = ObjectUtil::getValueByKeys(answer, {"user_level"});
    const int level = wins.is_array() && !wins.empty() ? ObjectUtil::integer(wins[0], "level") : 0;
    // The test is for equality: with 30 as the last level, a win of 29 passes on and a win of 30
    // stops here. This branch returns before the flag is taken, so a waiting login goes on
    // waiting.
    if (Updater::isBaseContentUsed() && level == lastLevel()) {
        _systemManager.getController<GameController>()->stopEvent();
        _systemManager.dialogManager()->stackAsFirst(LoadOriginContent{});
        return;
    }
    if (std::exchange(_isLoginWaiting, false)) {
        logDispatch(SHOW_DIALOG_CONNECT_TO_FB.name);
        dispatch(SHOW_DIALOG_CONNECT_TO_FB);
    }
    Updater::getInstance().mapUpdated();
}

void MobileBackloadAssetsHelper::authorized() {
    const Screen* screen = _systemManager.screenManager()->currentScreen();
    if (!screen)
        return;
    DialogManager& dialogs = *_systemManager.dialogManager();
    const int level = _systemManager.getController<PlayerController>()->mePlayerModel().level();
    // The dialog is forced only where nothing else is open, in the lobby or on the start screen.
    // If it is shown, the return below leaves a waiting login for contentLoaded.
    const bool isFree = !dialogs.currentDialog() && _systemManager.screenManager()->shows<Lobby, Start>();
    if (isFree && askToLoad(dialogs, level))
        return;
    if (std::exchange(_isLoginWaiting, false))
        _systemManager.getController<MobileController>()->mobile().socialLogIn(SocialNetwork::FB);
}

void MobileBackloadAssetsHelper::showLoadContentDialog() {
    // Whoever shares a win has logged in already.
    _isLoginWaiting = !_systemManager.getController<MobileController>()->mobile().isInSocialNetwork();
    // It lies above the dialog with the login, which stays open: a lost level would end with its own.
    _systemManager.dialogManager()->show(LoadOriginContent{});
}

// A player in the middle of a level is left alone: the map is built anew when they come back to it.
void MobileBackloadAssetsHelper::contentLoaded(const Json& locations) {
    DialogManager& dialogs = *_systemManager.dialogManager();
    const bool isOnMap = _systemManager.screenManager()->shows<Lobby>();
    if (!isOnMap && !dialogs.checkShowing<LoadOriginContent>())
        return;
    // The flag is taken only after the early return above, so content that arrives during a level
    // doesn't use up a waiting login. With a login waiting the whole dialog queue goes; otherwise
    // just the load dialog does.
    const bool isLoggingIn = std::exchange(_isLoginWaiting, false);
    if (isLoggingIn)
        dialogs.hideCurrDialogAndRemoveQueue();
    else
        dialogs.hide<LoadOriginContent>();
    if (isOnMap) {
        // The list of locations goes out first, because the second event carries no data and has
        // the map show what the list brought.
        logDispatch(UPDATE_LOCATIONS_INFO.name, locations);
        dispatch(UPDATE_LOCATIONS_INFO, locations);
        logDispatch(UPDATE_LOCATIONS.name);
        dispatch(UPDATE_LOCATIONS);
    }
    if (isLoggingIn)
        _systemManager.getController<MobileController>()->mobile().socialLogIn(SocialNetwork::FB);
}
