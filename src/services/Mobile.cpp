/*
 * Starts the phone's services and then brings a player in. Once the game service is ready, the
 * save is synchronised, the last login is restored, and SocialManager::INITIALIZED leads to
 * authorize(), which ends in MOBILE_AUTHORIZED or in notLetIn(). A session refused later takes the
 * same way out through notLetIn(), but waits for a running level first. _isPlayerThere is false
 * between a login and the server's yes.
 */
#include "services/Mobile.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/Device.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"
#include "resource/MobileBackloadAssetsUpdater.h"

#include <nlohmann/json.hpp>

// Members are built in the order of their declaration: mobileConfigVO() reads _gameServerManager,
// and _social takes _socialManager and _billing, so those must stay declared before their users.
Mobile::Mobile(SystemManager& systemManager, GameServerManager& gameServerManager)
    : _systemManager(systemManager),
      _gameServerManager(gameServerManager),
      _socialManager(systemManager, mobileConfigVO()),
      _billing(systemManager, gameServerManager),
      _social(systemManager, _socialManager, _billing),
      _gameService(mobileConfigVO()),
      _videos(systemManager.clock()),
      _rateService(mobileConfigVO()),
      _notifications(systemManager, mobileConfigVO()),
      _slowOperations(systemManager, *this) {
    _listeners.push_back(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE,
                                                      [this] { dispatch(INTERNET_AVAILABLE_CHANGE); }));
    _listeners.push_back(_socialManager.on(SocialManager::INITIALIZED, [this] {
        // Cleared before the event goes out, so that its listeners don't take the former player
        // for the new one.
        _isPlayerThere = false;
        dispatch(SocialManager::INITIALIZED);
        authorize();
    }));
    _listeners.push_back(_socialManager.on(SocialManager::NOT_INITIALIZED,
                                           [this] { dispatch(SocialManager::NOT_INITIALIZED); }));
    _listeners.push_back(
        _socialManager.on(SocialManager::RESTORE_REFUSED, [this] { dispatch(LOGIN_REFUSED); }));
    _listeners.push_back(gameServerManager.on(GameServerManager::SESSION_REFUSED,
                                              [this](const std::string& why) { sessionRefused(why); }));
}

void Mobile::initialize() {
    _notifications.enrollForPush();
    _videos.registerConfiguredProviders();
    _gameService.initialize(_alive.guard([this] { servicesReady(); }));
}

void Mobile::servicesReady() {
    constexpr double LONGEST_WAIT_SECONDS = 3; // for a slow server; its save may come later
    _isInitialized = true;
    dispatch(MOBILE_INITIALIZED);

    // The timer and the synchronisation share this call, and whichever comes first ends the
    // other's through _starting. An answer after 1 second restores the login then, and the timer
    // at 3 does nothing; an answer after 5 seconds finds it restored already.
    auto restoreOnce = _starting.guard([this] {
        _starting.reset();
        _socialManager.restore();
    });
    Machine::current().clock.call(LONGEST_WAIT_SECONDS, restoreOnce);
    _gameServerManager.synchronize([restoreOnce](bool) mutable { restoreOnce(); });
}

void Mobile::authorize() {
    // Somebody has logged in, so a restore still waiting must not replace them, and a refusal
    // waiting for the end of a level was meant for the player before.
    _starting.reset();
    _levelListener.stop();
    _gameServerManager.authorize(_socialManager.login(), _alive.guard([this](const Json& response) {
        // Anything but an object under "data" counts as a refusal, a missing entry too.
        const Json& data = ObjectUtil::valueOf(response, "data");
        if (!data.is_object())
            return notLetIn(ObjectUtil::text(response, "error"));
        // Kept only after the server has agreed, and not for guests.
        if (isInSocialNetwork())
            _socialManager.remember();
        _isPlayerThere = true;
        dispatch(MOBILE_AUTHORIZED, data);
    }));
}

// A login that was kept outlives a server that says nothing, and is tried again in the next run.
void Mobile::notLetIn(const std::string& problem) {
    constexpr const char* NO_ANSWER = "Server Response Empty";
    Log::error(LOG, this, "the server has not let the player in:", problem);
    if (problem == NO_ANSWER)
        _socialManager.changeNetwork(SocialNetwork::NO);
    else
        socialLogOut();
    dispatch(LOGIN_REFUSED);
}

// Nobody has asked for this change: the next player begins at the start, and finds nothing of the last one's
// open. Somebody who plays already ends their level first: what they win there stays theirs.
void Mobile::sessionRefused(const std::string& problem) {
    ScreenManager* screens = _systemManager.screenManager();
    if (!screens || !screens->currentScreen())
        return notLetIn(problem);
    // A level that is still on its way counts as played, too.
    if (!screens->shows<PlayLevel>() && !screens->isComing(TypeKey::of<PlayLevel>())) {
        _systemManager.dialogManager()->closeAll();
        screens->show(Start{});
        return notLetIn(problem);
    }
    // Each completed show asks the whole question again: if it was the level itself that has just
    // appeared, the wait begins anew. A further refusal replaces this listener, so only one waits.
    _levelListener = screens->on(DialogConstants::SHOW_COMPLETE, [this, problem] {
        _levelListener.stop();
        sessionRefused(problem);
    });
}

bool Mobile::socialLogIn(const std::string& network) {
    if (_socialManager.isSocOfflineAndNoInitializing() || network == _socialManager.socialNetwork())
        return false;
    const bool isOnline = InternetChecker::isInternetAvailable();
    using Backload = MobileBackloadAssetsUpdater;
    // Asked before SOCIAL_CONNECT_BEGIN, so that a login stopped here is not announced as begun.
    if (Backload::isBaseContentUsed() && Backload::getInstance().canLoad()) {
        dispatch(LOGIN_NEEDS_CONTENT);
        return false;
    }
    dispatch(SOCIAL_CONNECT_BEGIN);
    // Going back to a guest needs no connection.
    if (network != SocialNetwork::NO && !_socialManager.isSocOffline() && !isOnline) {
        dispatch(SOCIAL_CONNECT_ERROR);
        return false;
    }
    return _socialManager.changeNetwork(network);
}

void Mobile::socialLogOut() {
    // The kept login is forgotten only if the change was accepted.
    if (_socialManager.changeNetwork(SocialNetwork::NO))
        _socialManager.forget();
}
