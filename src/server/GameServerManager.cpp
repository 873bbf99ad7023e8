#include "server/GameServerManager.h"

#include "core/Log.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/utils/StringUtil.h"
#include "platform/machine/Machine.h"
#include "server/SaveSections.h"
#include "server/Timestamp.h"

#include <nlohmann/json.hpp>

struct GameServerManager::Pending {
    std::string method;
    Json parameters;
    Done done;
};

namespace {

bool hasData(const Json* answer) {
    return answer && ObjectUtil::valueOf(*answer, "data").is_object();
}

bool lacksSession(const Json* answer) {
    return answer && ObjectUtil::text(*answer, "error") == "no session";
}

}

GameServerManager::GameServerManager(MobileConfigVO config)
    : _config(std::move(config)),
      _book(_config.saveSalt),
      _transport(_config),
      _guest(_transport, _book) {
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
    if (login.network != SaveBook::GUEST)
        _guest.sendForLater();
    ++_player;
    _whilePlaying.reset();
    _win = {};
    _sync = Sync::IDLE;
    _login = std::move(login);
    _session = Session::NONE;
    _pending.clear();
    _transport.setPlayer(_login.network, _login.socialID);
    AppConfig::setSocialNetwork(_login.network);
    AppConfig::setSocialUserID(socialID());
    const bool isKnown = _book.open({_login.network, isGuest() ? "" : socialID()});

    auto authorized = [this, isKnown, done = std::move(done)](const Json& response) {
        if (response.is_null() && !isGuest() && !isKnown) // the player would begin anew
            return done({{"error", "Server Response Empty"}});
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
        else if (response.contains("error"))
            dispatch(SESSION_REFUSED, ObjectUtil::text(response, "error"));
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

        Json whole = takeAnswer(*answer);
        saveSections::copyKept(_book.now(), whole["data"]);
        syncOnline();
        done(whole);
    };
    _transport.send(
        "auth", URLConfig::mobileSocialMainURL(),
        {{"access_token", _login.accessToken}, {"friends_list", StringUtil::join(_login.friendIDs, ";")}},
        std::move(answered));
}

// ---- Requests

void GameServerManager::sendRequestToSocialServer(const std::string& method, const Json& parameters,
                                                  Done done) {
    const std::string number = numberOf(method, parameters);
    if (!isGuest())
        return send(method, parameters, std::move(done), number);
    _book.release(number);
    done(answerFromSave(method, parameters, number));
}

// The request that ends a won level has the number under which the win lies in the book.
std::string GameServerManager::numberOf(const std::string& method, const Json& parameters) {
    const bool isOfEvent = method == "event/endlevel";
    if (method != "level/end" && !isOfEvent)
        return _transport.newNumber();
    const bool isWin = ObjectUtil::integer(parameters, "complete") == 1;
    if (isWin && !isGuest() && !isOfEvent)
        keepWin(parameters); // the game may be killed before the answer
    else if (!isWin)
        _book.release(_win.number);
    const std::string number = std::exchange(_win, {}).number;
    return isWin && !number.empty() ? number : _transport.newNumber();
}

void GameServerManager::send(const std::string& method, const Json& parameters, Done done,
                             const std::string& number, bool mayRepeat) {
    openSessionIfMissing();
    syncOnline(); // what was played offline goes first
    const auto wasSent = std::make_shared<bool>(false);
    auto form = [wasSent, parameters] {
        *wasSent = true;
        return parameters.is_object() ? parameters : Json::object();
    };
    auto answered = [=, this, player = _player](const Json* answer) {
        if (player != _player)
            return done({{"error", "another player has come"}});
        if (lacksSession(answer) && _session == Session::OPEN)
            _session = Session::NONE;
        if (lacksSession(answer) && mayRepeat)
            return send(method, parameters, done, number, false);
        _book.release(number);
        if (!answer || lacksSession(answer))
            return done(answerFromSave(method, parameters, number, *wasSent));
        const Json response = takeAnswer(*answer, {number});
        const bool isPaidTurn =
            method == "wheel-fortune/rollwheel" && ObjectUtil::integer(parameters, "roll_type") == 0;
        if (isPaidTurn && hasData(answer) && !(*answer)["data"].contains(saveSections::OWED_SPINS))
            _book.set([](SaveEditor& save) { save.addOwedSpins(-1); }); // a server that doesn't count them
        sendPending();
        done(response);
    };
    _transport.send(method, URLConfig::mobileSocialMainURL(),
                    GameServerTransport::Parameters(std::move(form)), std::move(answered), number);
}

void GameServerManager::sendRequestToMobileServer(const std::string& method, const Json& parameters,
                                                  Done done) {
    sendTo(URLConfig::mobileAPIURL(), method, parameters, std::move(done));
}

void GameServerManager::verifyPurchase(const Json& parameters, Done done) {
    _guest.introduceDevice(); // the packs' bonuses are known before the order is confirmed
    openSessionIfMissing();
    sendTo(URLConfig::mobileVerifyPurchaseURL(), "payment/pay", parameters, std::move(done));
}

void GameServerManager::sendTo(const std::string& url, const std::string& method, const Json& parameters,
                               Done done, bool mayRepeat) {
    auto answered = [=, this, done = std::move(done)](const Json* answer) {
        if (lacksSession(answer) && _session == Session::OPEN)
            _session = Session::NONE;
        if (lacksSession(answer) && mayRepeat && !isGuest()) {
            openSessionIfMissing();
            return sendTo(url, method, parameters, done, false);
        }
        if (done)
            done(answer ? *answer : Json{{"error", "Server Response Empty"}});
    };
    _transport.send(method, url, parameters, std::move(answered));
}

// ---- Answers

// What a request has changed here is told to the server with the request's number, in case it has heard of
// it.
Json GameServerManager::answerFromSave(const std::string& method, const Json& parameters,
                                       const std::string& number, bool wasSent) {
    Json response;
    const auto answer = [&](SaveEditor& save) { response = emulate(method, parameters, save); };
    if (method == "auth")
        _book.set(answer); // a life timer that starts is nothing to tell the server
    else
        _book.enter(answer, number, false, wasSent);
    if (_book.isBehind())
        synchronizeSoon();
    return response;
}

// Everything that the server says passes here once, before the save or anybody else sees it.
Json GameServerManager::takeAnswer(Json response, const std::vector<std::string>& confirmed) {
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
    _book.take(data, confirmed);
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
    _guest.introduceDevice();
    if (isGuest())
        return _guest.synchronizeSoon();
    openSessionIfMissing();
    syncOnline();
    sendPending();
}

// ---- The save

void GameServerManager::saveOfflineSave(const Json& sections, bool flush, bool update) {
    _book.set([&](SaveEditor& save) { save.sections().update(sections); }, flush);
    if (update)
        tellSave();
}

void GameServerManager::takeOver(const std::function<void(SaveEditor&)>& edit) {
    _book.set(edit);
    tellSave();
}

void GameServerManager::saveOfflineSaveAndSync(const Json& sections) {
    change([&](SaveEditor& save) { save.sections().update(sections); });
}

void GameServerManager::change(const std::function<void(SaveEditor&)>& edit) {
    constexpr bool AT_ONCE = true;
    _book.enter(edit, "", AT_ONCE);
    synchronizeSoon();
    tellSave();
}

bool GameServerManager::give(const std::string& once, const std::function<void(SaveEditor&)>& edit,
                             const PlayerID& player) {
    if (!_book.give(once, edit, player))
        return false;
    if (player == this->player()) {
        synchronizeSoon();
        tellSave();
    }
    return true;
}

void GameServerManager::keepWin(const Json& parameters) {
    constexpr bool AT_ONCE = true; // a kill in the next instant must not take the win back
    if (const int level = ObjectUtil::integer(parameters, "id"); _win.level != level)
        _win = {level, _transport.newNumber()};
    _book.holdBack(_win.number);
    Json request = parameters;
    request["complete"] = 1;
    _book.enter([&](SaveEditor& save) { emulate("level/end", request, save); }, _win.number, AT_ONCE);
}

void GameServerManager::tellSave() {
    dispatch(SAVE_UPDATED, _book.now());
}

// ---- Bringing the save and the server together

void GameServerManager::synchronizeSoon() {
    if (isGuest())
        return _guest.synchronizeSoon();
    if (syncOnline())
        synchronizeLater();
}

// A server that gave no answer is asked again, more and more seldom.
void GameServerManager::synchronizeLater() {
    constexpr double LONGEST_SECONDS = 300;
    if (_syncTimer != 0)
        return;
    _syncTimer = Machine::current().clock.call(_syncSeconds, _alive.guard([this] {
        _syncTimer = 0;
        if (!isGuest())
            synchronizeSoon();
    }));
    _syncSeconds = std::min(_syncSeconds * 2, LONGEST_SECONDS);
}

bool GameServerManager::syncOnline() {
    if (isGuest() || !_book.isBehind() || !InternetChecker::isInternetAvailable())
        return false;
    if (_sync == Sync::WAITING)
        return true; // it takes along whatever is in the book when its turn comes
    openSessionIfMissing();
    _sync = Sync::WAITING;
    auto letter = std::make_shared<std::optional<SaveBook::Letter>>();
    auto parameters = [this, letter, player = _player]() -> Json {
        if (player != _player || !_book.isBehind())
            return nullptr; // the save of whoever has gone waits for their return
        _sync = Sync::SENT;
        *letter = _book.letter();
        return {{"save", toText((*letter)->save)}};
    };
    auto answered = [this, letter, player = _player](const Json* answer) {
        if (player != _player)
            return;
        if (!*letter || _sync == Sync::SENT) // else the next one waits already
            _sync = Sync::IDLE;
        if (lacksSession(answer) && _session == Session::OPEN)
            _session = Session::NONE;
        if (!*letter)
            return;
        if (!hasData(answer))
            return synchronizeLater();
        _syncSeconds = FIRST_SYNC_SECONDS;
        takeAnswer(*answer, (*letter)->numbers);
        tellSave();
        dispatch(SYNCHRONIZED);
    };
    _transport.send("mobile-sync/online", URLConfig::mobileSocialMainURL(),
                    GameServerTransport::Parameters(std::move(parameters)), std::move(answered));
    return true;
}
