#include "server/GameServerManager.h"

#include "core/Log.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/utils/DateUtil.h"
#include "core/utils/StringUtil.h"
#include "platform/machine/Machine.h"
#include "server/SaveSections.h"
#include "server/Timestamp.h"
#include "server/offline/Answers.h"

#include <nlohmann/json.hpp>

static constexpr const char* ANOTHER_PLAYER = "another player has come";

GameServerManager::GameServerManager(MobileConfigVO config)
    : _config(std::move(config)),
      _books(_config.saveSalt),
      _transport(_config),
      _device(_transport),
      _session(_transport, _books),
      _guest(_transport, _device, _books),
      _account(_session, _books) {
    auto listen = [this](EventDispatcher& sender, auto event, auto listener) {
        _listeners.push_back(sender.on(event, std::move(listener)));
    };
    listen(InternetChecker::events(), InternetChecker::INTERNET_AVAILABLE_CHANGE,
           [this] { internetChanged(); });
    listen(_device, REAL_PACK_BONUS, [this](const Json& bonuses) { dispatch(REAL_PACK_BONUS, bonuses); });
    listen(_session, SESSION_OPENED, [this](const Json& data) { dispatch(SESSION_OPENED, data); });
    listen(_session, SESSION_REFUSED, [this](const std::string& why) { dispatch(SESSION_REFUSED, why); });
    listen(_guest, GuestSynchronizer::MERGED, [this] {
        if (isGuest())
            tellSave();
    });
    listen(_account, SYNCHRONIZED, [this] {
        _guest.synchronizeSoon(); // it may have waited for this
        tellSave();
        dispatch(SYNCHRONIZED);
    });
}

GameServerManager::~GameServerManager() = default;

void GameServerManager::authorize(ServerLogin login, Done done) {
    Log::log(LOG, this, "authorize:", login.network);
    _whilePlaying.reset();
    _win = {};
    _account.changePlayer();
    _session.changePlayer(std::move(login));
    const std::string& network = _session.login().network;
    AppConfig::setSocialNetwork(network);
    AppConfig::setSocialUserID(socialID());
    _books.open({network, isGuest() ? "" : socialID()});
    const bool isKnown = book().isKnownToServer();
    _isLoggingIn = true;

    auto authorized = [this, isKnown, done = std::move(done)](const Json& response) {
        if (response.is_null() && !isGuest() && !isKnown) // the player would begin anew
            return done({{"error", "Server Response Empty"}});
        if (response.contains("error"))
            return done(response);
        _isLoggingIn = false;
        _authorizedNetwork = _session.login().network;
        Timestamp::follow(_authorizedNetwork); // the last player's countdowns have run on until now
        synchronizeSoon();
        done(response.is_null() ? answerFromSave("auth", Json::object()) : response);
    };
    if (isGuest())
        authorized(Json());
    else
        _session.open(std::move(authorized));
}

// ---- Requests

void GameServerManager::sendRequestToSocialServer(const std::string& method, const Json& parameters,
                                                  Done done) {
    Log::request(LOG, this, method, parameters);
    const bool isLevelsEnd = method == "level/end" || method == "event/endlevel";
    const std::string number = isLevelsEnd ? enterResult(method, parameters) : _transport.newNumber();
    if (!isGuest() && (method == "mail/send" || method == "main/sendinvite"))
        return sendLetter(method, parameters, std::move(done), number);
    if (!isGuest())
        return send(method, parameters, std::move(done), number, {DateUtil::uptime(), book().time()});
    book().release(number);
    done(answerFromSave(method, parameters, number));
}

// Writes a win into the book. The request that tells of it has the number under which it lies there. A win
// that was kept stays, whatever its level's end says, and the server hears of it in an entry then.
std::string GameServerManager::enterResult(const std::string& method, const Json& parameters) {
    const bool isWin = ObjectUtil::integer(parameters, "complete") == 1;
    if (isWin && !isGuest() && method == "level/end")
        keepWin(parameters); // the game may be killed before the answer
    else if (!isWin)
        book().release(_win.number);
    const std::string number = std::exchange(_win, {}).number;
    return isWin && !number.empty() ? number : _transport.newNumber();
}

// A sale may end while a request waits, and the clock may be put right. Some seconds more or less must not
// change a price that the player has seen.
int64_t GameServerManager::timeOf(Moment asked) {
    constexpr int64_t MILLISECONDS = 1000, MINUTE = 60;
    const int64_t putRight = book().time() - (DateUtil::uptime() - asked.uptime) / MILLISECONDS;
    return std::abs(putRight - asked.time) < MINUTE ? asked.time : putRight;
}

// A purchase rests on the coins that were got before it. So a deed is sent only to a server that has
// confirmed all others. Where it hasn't when the deed's turn comes, it is told them once more, and then the
// game answers itself.
void GameServerManager::send(const std::string& method, const Json& parameters, Done done,
                             const std::string& number, Moment asked, bool mayWait) {
    _session.openIfMissing();
    syncOnline();
    struct Turn {
        bool isTooEarly = false, isSent = false;
    };
    const auto turn = std::make_shared<Turn>();
    const int player = _session.playerCount();
    auto form = [=, this]() -> Json {
        turn->isTooEarly =
            player == _session.playerCount() && !offline::onlyReads(method) && book().isBehind();
        if (turn->isTooEarly)
            return nullptr;
        turn->isSent = true;
        Json values = parameters.is_object() ? parameters : Json::object();
        values["time"] = timeOf(asked);
        return values;
    };
    auto answered = [=, this](const Json* answer) {
        if (player != _session.playerCount())
            return done({{"error", ANOTHER_PLAYER}});
        if (turn->isTooEarly && mayWait)
            return send(method, parameters, done, number, asked, false);
        book().release(number);
        if (!answer)
            return done(answerFromSave(method, parameters, number, timeOf(asked), turn->isSent));
        const Json response = _session.take(*answer, {number}, [&](SaveEditor& save) {
            save.setAskedAt(timeOf(asked));
            offline::carryOut(method, parameters, (*answer)["data"], save);
        });
        // Another phone may have spent the coins that are seen here.
        if (!ServerSession::hasData(response) && !offline::onlyReads(method))
            _session.refresh();
        done(response);
    };
    _session.send(method, URLConfig::mobileSocialMainURL(), std::move(form), std::move(answered), number);
}

// A friend has heard of it from the network already. Where the answer is late or lost, the letter may have
// arrived, so it comes again under its number until the server has said so. Else the player would send two.
void GameServerManager::sendLetter(const std::string& method, const Json& parameters, Done done,
                                   const std::string& number, double pause) {
    constexpr double FIRST_PAUSE = 5, LONGEST_PAUSE = 300;
    _session.openIfMissing();
    const auto isSent = std::make_shared<bool>(pause > 0);
    auto form = [parameters, isSent] {
        *isSent = true;
        return parameters;
    };
    auto answered = [=, this, player = _session.playerCount()](const Json* answer) {
        if (player != _session.playerCount())
            return done({{"error", ANOTHER_PLAYER}});
        if (answer || !*isSent)
            return done(answer ? _session.take(*answer) : answerFromSave(method, parameters));
        const double next = std::clamp(2 * pause, FIRST_PAUSE, LONGEST_PAUSE);
        Machine::current().clock.call(next, _alive.guard([=, this] {
            if (player == _session.playerCount())
                sendLetter(method, parameters, done, number, next);
            else
                done({{"error", ANOTHER_PLAYER}});
        }));
    };
    _session.send(method, URLConfig::mobileSocialMainURL(), std::move(form), std::move(answered), number);
}

void GameServerManager::sendRequestToMobileServer(const std::string& method, const Json& parameters,
                                                  Done done) {
    sendTo(URLConfig::mobileAPIURL(), method, parameters, std::move(done));
}

void GameServerManager::verifyPurchase(const Json& parameters, Done done) {
    _device.introduce(); // the packs' bonuses are known before the order is confirmed
    _session.openIfMissing();
    sendTo(URLConfig::mobileVerifyPurchaseURL(), "payment/pay", parameters, std::move(done));
}

void GameServerManager::sendTo(const std::string& url, const std::string& method, const Json& parameters,
                               Done done) {
    auto form = [parameters] { return parameters.is_object() ? parameters : Json::object(); };
    auto answered = [=, this, player = _session.playerCount()](const Json* answer) {
        const bool isHere = player == _session.playerCount();
        Json response = answer ? *answer : Json{{"error", isHere ? "Server Response Empty" : ANOTHER_PLAYER}};
        // Others may have overtaken it: a save in it may be another player's, or older than what is known.
        if (ServerSession::hasData(response))
            saveSections::eraseKept(response["data"]);
        if (done)
            done(response);
    };
    _session.send(method, url, std::move(form), std::move(answered));
}

// What a request has changed here is told to the server with the request's number, in case it has heard of
// it.
Json GameServerManager::answerFromSave(const std::string& method, const Json& parameters,
                                       const std::string& number, int64_t askedAt, bool mayBeHeard) {
    if (book().isCounted(number))
        return answerFromSave("auth", Json::object());
    Json response;
    const auto answer = [&](SaveEditor& save) {
        save.setAskedAt(askedAt);
        response = emulate(method, parameters, save);
    };
    if (method == "auth" || offline::onlyReads(method))
        book().set(answer); // a life timer that starts is nothing to tell the server
    else
        book().enter(answer, number, false, mayBeHeard);
    if (book().isBehind())
        synchronizeSoon();
    return response;
}

void GameServerManager::internetChanged() {
    if (!InternetChecker::isInternetAvailable())
        return;
    _device.introduce();
    _session.openIfMissing();
    synchronizeSoon();
}

void GameServerManager::synchronizeSoon() {
    _account.synchronizeSoon();
    _guest.synchronizeSoon();
}

// ---- The save

void GameServerManager::saveOfflineSave(const Json& sections, bool flush, bool update) {
    book().set([&](SaveEditor& save) { save.sections().update(sections); }, flush);
    if (update)
        tellSave();
}

void GameServerManager::saveOfflineSaveAndSync(const Json& sections) {
    change([&](SaveEditor& save) { save.sections().update(sections); });
}

void GameServerManager::change(const std::function<void(SaveEditor&)>& edit) {
    constexpr bool AT_ONCE = true;
    book().enter(edit, "", AT_ONCE);
    synchronizeSoon();
    tellSave();
}

bool GameServerManager::give(const std::string& once, const std::function<void(SaveEditor&)>& edit,
                             const PlayerID& player) {
    if (!_books.give(once, edit, player))
        return false;
    synchronizeSoon();
    tellSave();
    return true;
}

bool GameServerManager::isKept(const std::string& once, const PlayerID& player) {
    const bool hasServer = player.network != SaveBook::GUEST || !URLConfig::mobileAPIURL().empty();
    return !hasServer || _books.isConfirmed(once, player);
}

void GameServerManager::keepWin(const Json& parameters) {
    constexpr bool AT_ONCE = true; // a kill in the next instant must not take the win back
    if (const int level = ObjectUtil::integer(parameters, "id"); _win.level != level)
        _win = {level, _transport.newNumber()};
    book().holdBack(_win.number);
    Json request = parameters;
    request["complete"] = 1;
    book().enter([&](SaveEditor& save) { emulate("level/end", request, save); }, _win.number, AT_ONCE);
    tellSave();
}

// Until a login has ended, the last player's belongings are seen.
void GameServerManager::tellSave() {
    if (_isLoggingIn)
        return;
    dispatch(SAVE_UPDATED, book().now());
}
