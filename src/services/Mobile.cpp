#include "services/Mobile.h"

#include "core/Device.h"
#include "core/InternetChecker.h"
#include "core/Log.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

static ValueGroup& settings() {
    return Machine::current().store.group("uinfo");
}

Mobile::Mobile(GameServerManager& gameServerManager) : _gameServerManager(gameServerManager) {
    _listeners.push_back(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE,
                                                      [this] { dispatch(INTERNET_AVAILABLE_CHANGE); }));
    _listeners.push_back(_socialManager.on(SocialManager::INITIALIZED, [this] {
        settings().set("last_soc_net", _socialManager.socialNetwork());
        dispatch(SocialManager::INITIALIZED);
        authorize();
    }));
    _listeners.push_back(_socialManager.on(SocialManager::NOT_INITIALIZED,
                                           [this] { dispatch(SocialManager::NOT_INITIALIZED); }));
}

void Mobile::initialize() {
    _gameService.initialize(_alive.guard([this] { servicesReady(); }));
}

void Mobile::servicesReady() {
    constexpr double LONGEST_WAIT_SECONDS = 3; // for a slow server; its save may come later
    _isInitialized = true;
    dispatch(MOBILE_INITIALIZED);

    auto go = [this, isDone = false]() mutable {
        if (!std::exchange(isDone, true))
            authorize();
    };
    auto once = std::make_shared<decltype(go)>(std::move(go));
    _gameServerManager.synchronize(_alive.guard([once](bool) { (*once)(); }));
    Machine::current().clock.call(LONGEST_WAIT_SECONDS, _alive.guard([once] { (*once)(); }));
}

void Mobile::authorize() {
    _gameServerManager.authorize(
        _socialManager.socialNetwork(), _socialManager.userID(), _alive.guard([this](const Json& response) {
            auto data = response.find("data");
            Log::log(LOG, "authorised:", _socialManager.socialNetwork());
            dispatch(MOBILE_AUTHORIZED, data == response.end() ? Json::object() : *data);
        }));
}

bool Mobile::socialLogIn(const std::string& network) {
    if (_socialManager.isSocOfflineAndNoInitializing() || network == _socialManager.socialNetwork() ||
        (isLoginHeldBack && isLoginHeldBack()))
        return false;
    dispatch(SOCIAL_CONNECT_BEGIN);
    if (network != SocialNetwork::NO && !_socialManager.isSocOffline() &&
        !InternetChecker::isInternetAvailable()) {
        dispatch(SOCIAL_CONNECT_ERROR);
        return false;
    }
    return _socialManager.changeNetwork(network);
}

void Mobile::socialLogOut() {
    _socialManager.changeNetwork(SocialNetwork::NO);
}

bool Mobile::isLocalPushEnabled() const {
    return settings().get("localpush") != "0";
}

void Mobile::setIsLocalPushEnabled(bool isEnabled) {
    settings().set("localpush", isEnabled ? "1" : "0");
}
