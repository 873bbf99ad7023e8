#include "server/GameServerManager.h"

#include "core/Log.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/utils/StringUtil.h"
#include "server/SaveSections.h"
#include "server/Timestamp.h"

#include <nlohmann/json.hpp>

struct GameServerManager::Pending {
    std::string method;
    Json parameters;
    Done done;
};

namespace {

using Sync = SaveKeeper::Sync;

bool hasData(const Json* answer) {
    return answer && ObjectUtil::valueOf(*answer, "data").is_object();
}

bool lacksSession(const Json* answer) {
    return answer && ObjectUtil::text(*answer, "error") == "no session";
}

}

GameServerManager::GameServerManager(MobileConfigVO config)
    : _config(std::move(config)),
      _keeper(_config.saveSalt),
      _transport(_config),
      _guest(_transport, _keeper.files()) {
    _listeners.push_back(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE,
                                                      [this] { internetChanged(); }));
    _listeners.push_back(
        _guest.on(REAL_PACK_BONUS, [this](const Json& bonuses) { dispatch(REAL_PACK_BONUS, bonuses); }));
    _listeners.push_back(_guest.on(GuestSynchronizer::MERGED, [this] {
        if (isGuest())
            tellSave();
    }));
}

GameServerManager::~GameServerManager() = default;

// ---- Who plays

void GameServerManager::authorize(ServerLogin login, Done done) {
    Log::log(LOG, this, "authorize:", login.network);
    ++_player;
    _login = std::move(login);
    _session = Session::NONE;
    _pending.clear();
    _transport.setPlayer(_login.network, _login.socialID);
    AppConfig::setSocialNetwork(_login.network);
    AppConfig::setSocialUserID(socialID());
    _keeper.open(_login.network, socialID());

    auto authorized = [this, done = std::move(done)](const Json& response) {
        _authorizedNetwork = _login.network;
        done(response.is_null() ? answerFromSave("auth", Json::object()) : response);
    };
    if (isGuest())
        authorized(Json());
    else
        openSession(std::move(authorized));
}

void GameServerManager::authorizeAgain(std::vector<std::string> friendIDs, std::function<void()> done) {
    _login.friendIDs = std::move(friendIDs);
    openSession([this, done = std::move(done)](const Json& response) {
        if (hasData(&response))
            dispatch(SESSION_OPENED, response["data"]);
        if (done)
            done();
    });
}

void GameServerManager::openSessionIfMissing() {
    if (!isGuest() && _session == Session::NONE && InternetChecker::isInternetAvailable())
        authorizeAgain(_login.friendIDs, nullptr);
}

// Calls back with null where the server said nothing that can be understood.
void GameServerManager::openSession(Done done) {
    _session = Session::OPENING;
    auto answered = [this, done = std::move(done), player = _player](const Json* answer) {
        if (player != _player)
            return;
        _session = hasData(answer) ? Session::OPEN : Session::NONE;
        if (!hasData(answer))
            return done(answer && answer->contains("error") ? *answer : Json());

        // What was played without the server goes to it first, and its answer to that is what holds.
        const Json response = takeAnswer(*answer, _keeper.sync() != Sync::KNOWN);
        auto finish = [this, done, response] {
            Json whole = response;
            saveSections::copyKept(_keeper.now(), whole["data"]);
            done(whole);
        };
        if (!syncOnline(finish))
            finish();
    };
    _transport.send(
        "auth", URLConfig::mobileSocialMainURL(),
        {{"access_token", _login.accessToken}, {"friends_list", StringUtil::join(_login.friendIDs, ";")}},
        std::move(answered));
}

// ---- Requests

void GameServerManager::sendRequestToSocialServer(const std::string& method, const Json& parameters,
                                                  Done done) {
    if (isGuest())
        done(answerFromSave(method, parameters));
    else
        send(method, parameters, std::move(done), true);
}

void GameServerManager::send(const std::string& method, const Json& parameters, Done done, bool mayRepeat) {
    openSessionIfMissing();
    syncOnline(); // what was played offline goes first
    const bool isWin = method == "level/end" && ObjectUtil::integer(parameters, "complete") == 1;
    if (isWin)
        keepWin(saveSections::winOf(parameters));

    auto answered = [=, this, player = _player](const Json* answer) {
        if (player != _player)
            return done({{"error", "another player has come"}});
        if (lacksSession(answer) && _session == Session::OPEN)
            _session = Session::NONE;
        if (lacksSession(answer) && mayRepeat)
            return send(method, parameters, done, false);
        if (!answer || lacksSession(answer))
            return done(answerFromSave(method, parameters));
        const Json response = takeAnswer(*answer);
        if (isWin && hasData(answer))
            _keeper.forgetUnsent(saveSections::winOf(parameters));
        sendPending();
        done(response);
    };
    _transport.send(method, URLConfig::mobileSocialMainURL(), parameters, std::move(answered));
}

void GameServerManager::sendRequestToMobileServer(const std::string& method, const Json& parameters,
                                                  Done done) {
    sendTo(URLConfig::mobileAPIURL(), method, parameters, std::move(done));
}

void GameServerManager::verifyPurchase(const Json& parameters, Done done) {
    openSessionIfMissing();
    sendTo(URLConfig::mobileVerifyPurchaseURL(), "payment/pay", parameters, std::move(done));
}

void GameServerManager::sendTo(const std::string& url, const std::string& method, const Json& parameters,
                               Done done) {
    _transport.send(method, url, parameters, [this, done = std::move(done)](const Json* answer) {
        if (lacksSession(answer) && _session == Session::OPEN)
            _session = Session::NONE;
        if (done)
            done(answer ? *answer : Json{{"error", "Server Response Empty"}});
    });
}

// ---- Answers

Json GameServerManager::answerFromSave(const std::string& method, const Json& parameters) {
    Json response;
    const bool isChanged =
        _keeper.change([&](SaveEditor& save) { response = emulate(method, parameters, save); });
    if (isChanged && isGuest())
        _guest.synchronizeSoon();
    else if (isChanged && method != "auth") // a life timer that starts is nothing to tell the server
        _keeper.change([](SaveEditor& save) { SaveKeeper::setSync(save.sections(), Sync::BEHIND); });
    return response;
}

// Everything that the server says passes here once, before the save or anybody else sees it.
Json GameServerManager::takeAnswer(Json response, bool isOlderThanSave) {
    if (!hasData(&response))
        return response;
    Json& data = response["data"];
    if (const Json& key = ObjectUtil::getValueByKeys(data, {PROFILE, "session_key"}); !key.is_null()) {
        _transport.setSessionKey(ObjectUtil::toText(key));
        data[PROFILE].erase("session_key");
    }
    saveSections::refuseWrong(data, "the server's answer");
    if (const int64_t time = JsonReader(data, "").longInteger("time", int64_t{0}); time > 0)
        Timestamp::setServerTime(time);
    if (!isOlderThanSave)
        _keeper.take(data);
    return response;
}

// ---- Requests that wait for the network

void GameServerManager::addPendingRequest(std::string method, const Json& parameters, Done done) {
    if (!isGuest())
        _pending.push_back(
            std::make_shared<Pending>(Pending{std::move(method), parameters, std::move(done)}));
}

void GameServerManager::cancelPendingRequest(std::string_view method) {
    std::erase_if(_pending, [&](const auto& pending) { return pending->method == method; });
}

void GameServerManager::sendPending() {
    for (const auto& pending : std::exchange(_pending, {}))
        sendRequestToSocialServer(pending->method, pending->parameters, [pending](const Json& response) {
            if (pending->done)
                pending->done(response);
        });
}

void GameServerManager::internetChanged() {
    if (!InternetChecker::isInternetAvailable())
        return;
    if (isGuest())
        return _guest.synchronizeSoon();
    openSessionIfMissing();
    syncOnline();
    sendPending();
}

// ---- The save

Json GameServerManager::getGameSaveData() {
    return _keeper.now();
}

void GameServerManager::saveOfflineSave(const Json& sections, bool flush, bool update) {
    _keeper.change([&](SaveEditor& save) { save.sections().update(sections); }, flush);
    if (update)
        tellSave();
}

void GameServerManager::saveOfflineSaveAndSync(const Json& sections) {
    change([&](SaveEditor& save) { save.sections().update(sections); });
}

void GameServerManager::change(const std::function<void(SaveEditor&)>& edit) {
    _keeper.change(
        [&](SaveEditor& save) {
            edit(save);
            if (!isGuest())
                SaveKeeper::setSync(save.sections(), Sync::BEHIND);
        },
        true);
    // It is sent before anybody is told, because a listener may go on to spend what was given.
    if (isGuest())
        _guest.synchronizeSoon();
    else
        syncOnline();
    tellSave();
}

void GameServerManager::tellSave() {
    dispatch(SAVE_UPDATED, _keeper.now());
}

bool GameServerManager::syncOnline(std::function<void()> done) {
    using namespace saveSections;
    if (isGuest() || _keeper.sync() != Sync::BEHIND || !InternetChecker::isInternetAvailable())
        return false;
    openSessionIfMissing();
    _keeper.change([](SaveEditor& save) { SaveKeeper::setSync(save.sections(), Sync::SENDING); });
    const Json& sent = getOfflineSave();

    auto answered = [this, done = std::move(done), player = _player, number = ++_syncNumber,
                     levels = ObjectUtil::valueOf(sent, USER_LEVELS),
                     coins = _deliveredCoins + ObjectUtil::integer(sent, UNSENT_COINS)](const Json* answer) {
        if (player != _player)
            return;
        if (lacksSession(answer) && _session == Session::OPEN)
            _session = Session::NONE;
        // Where the save has changed since it was sent, the answer to the next one counts.
        const bool isLatest = number == _syncNumber && _keeper.sync() == Sync::SENDING;
        // All in one write, or a kill would leave coins that both sides count.
        _keeper.change([&](SaveEditor& save) {
            if (isLatest)
                SaveKeeper::setSync(save.sections(), hasData(answer) ? Sync::KNOWN : Sync::BEHIND);
            if (!hasData(answer))
                return;
            const int64_t deliveredBefore = std::exchange(_deliveredCoins, coins);
            forgetUnsent(save.sections(), levels, static_cast<int>(coins - deliveredBefore));
            if (isLatest)
                save.sections().erase(AUTONOMIC);
        });
        if (isLatest && hasData(answer)) {
            takeAnswer(*answer);
            tellSave();
            dispatch(SYNCHRONIZED);
        }
        if (done)
            done();
    };
    _transport.send("mobile-sync/online", URLConfig::mobileSocialMainURL(), {{"save", toText(sent)}},
                    std::move(answered));
    return true;
}
