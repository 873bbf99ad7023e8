/*
 * Logs the player in with "auth", sends the requests that need the session and passes what the
 * server says into the current save. Answers arrive later, so callbacks remember the player count
 * they began with and compare it. The state decides what follows: a failed first login leaves the
 * session missing, a failed refresh leaves it open. A request answered with "no session" can start
 * a login and is then sent once more.
 */
#include "server/ServerSession.h"

#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/utils/DateUtil.h"
#include "core/utils/StringUtil.h"
#include "server/SaveSections.h"
#include "server/Timestamp.h"
#include "server/offline/Answers.h"

#include <nlohmann/json.hpp>

// The save keeps this list, and a countdown would begin anew whenever it is read.
static void noteWhenChestsAreReady(Json& data, int64_t now) {
    // Turns the seconds left into a moment: with now at 1000 and a timeout of 60, ready_at becomes
    // 1060. A timeout of 0 or less adds nothing.
    if (const auto chests = data.find(saveSections::OPEN_CHESTS); chests != data.end())
        for (Json& chest : *chests)
            if (const int seconds = ObjectUtil::integer(chest, "timeout"); seconds > 0)
                chest["ready_at"] = now + seconds;
}

bool ServerSession::hasData(const Json& response) {
    return ObjectUtil::valueOf(response, "data").is_object() &&
           !ObjectUtil::isTrue(ObjectUtil::valueOf(response, "error"));
}

void ServerSession::changePlayer(ServerLogin login) {
    // Callbacks of the former player hold the old count and no longer match. Their open() then
    // never calls back, which is why _isRefreshing has to be cleared here too.
    ++_playerCount;
    _login = std::move(login);
    _state = State::NONE;
    _logins.forget();
    _refreshes.forget();
    _isRefreshing = false;
    _transport.setPlayer(_login.network, _login.socialID);
}

void ServerSession::open(std::function<void(const Json&)> done) {
    _state = isOpen() ? State::REFRESHING : State::OPENING;
    auto answered = [this, done = std::move(done), player = _playerCount](const Json* answer) {
        if (player != _playerCount)
            return;
        const bool isLetIn = answer && hasData(*answer);
        // After a failure isOpen() still holds for REFRESHING but not for OPENING, so the first
        // ends in OPEN and the second in NONE.
        _state = isLetIn || isOpen() ? State::OPEN : State::NONE;
        if (!isLetIn)
            return done(answer && answer->contains("error") ? *answer : Json());
        _toldAt = DateUtil::uptime();

        Json whole = *answer;
        whole["data"].emplace(saveSections::ENTRIES, Json::array()); // a server that names none counts none
        whole = take(std::move(whole));
        _books.bringGuestsBelongings();
        saveSections::copyKept(_books.current().now(), whole["data"]);
        dispatch(OPENED);
        done(whole);
    };
    const Json proof{{"access_token", _login.accessToken},
                     {"friends_list", StringUtil::join(_login.friendIDs, ";")}};
    _transport.send("auth", URLConfig::mobileSocialMainURL(), whilePlaying([proof] { return proof; }),
                    std::move(answered));
}

void ServerSession::openAgain(std::vector<std::string> friendIDs, std::function<void()> done) {
    _login.friendIDs = std::move(friendIDs);
    // A refused refresh leaves the state OPEN, so isMissing() is false and REFUSED_LATE isn't
    // dispatched.
    open([this, done = std::move(done)](const Json& response) {
        if (hasData(response))
            dispatch(OPENED_LATE, response["data"]);
        else if (isMissing() && response.contains("error"))
            dispatch(REFUSED_LATE, ObjectUtil::text(response, "error"));
        if (done)
            done();
    });
}

void ServerSession::openIfMissing() {
    const auto canOpen = [this] { return isMissing() && InternetChecker::isInternetAvailable(); };
    if (canOpen())
        _logins.make([this, canOpen] {
            if (canOpen())
                openAgain(_login.friendIDs, nullptr);
        });
}

void ServerSession::refresh(int64_t seconds) {
    constexpr int64_t MILLISECONDS = 1000, LONGEST_PAUSE = 300 * MILLISECONDS;
    // The pauses between attempts don't count the time that the phone sleeps, and this answer's age does.
    if (_state == State::OPEN && DateUtil::uptime() - _toldAt >= LONGEST_PAUSE)
        _refreshes.forget();
    // The limit is fixed at the call: at an uptime of 500,000 ms, 60 seconds give 440,000, and an
    // answer that came after that makes the attempt needless. During a refresh the state is
    // REFRESHING, so a second one isn't wanted.
    const auto isWanted = [this, latest = DateUtil::uptime() - seconds * MILLISECONDS] {
        return _state == State::OPEN && _toldAt <= latest && InternetChecker::isInternetAvailable();
    };
    if (isWanted())
        _refreshes.make([this, isWanted] {
            if (!isWanted())
                return;
            _isRefreshing = true;
            openAgain(_login.friendIDs, [this] { _isRefreshing = false; });
        });
}

void ServerSession::send(const std::string& method, const std::string& url,
                         GameServerTransport::Parameters parameters, GameServerQueue::Done done,
                         const std::string& number, bool mayRepeat) {
    auto answered = [=, this, player = _playerCount](const Json* answer) {
        if (!answer || ObjectUtil::text(*answer, "error") != "no session")
            return done(answer);
        if (player != _playerCount || isGuest())
            return done(nullptr);
        // If another request has begun the login already, the state is OPENING or REFRESHING and
        // must stay so.
        if (_state == State::OPEN)
            _state = State::NONE;
        if (mayRepeat)
            openIfMissing();
        if (!mayRepeat || (_state != State::OPENING && _state != State::REFRESHING))
            return done(nullptr);
        // With mayRepeat false, a second "no session" ends in null instead of a loop.
        send(method, url, parameters, done, number, false);
    };
    // The callback above has already copied the unwrapped parameters, so a repeat wraps them anew.
    // Requests that change something keep their parameters even after the player has changed.
    if (offline::onlyReads(method))
        parameters = whilePlaying(std::move(parameters));
    _transport.send(method, url, std::move(parameters), std::move(answered), number);
}

// What a player who has gone had asked would keep the next one waiting, and nobody hears the answer.
GameServerTransport::Parameters ServerSession::whilePlaying(GameServerTransport::Parameters parameters) {
    return [this, parameters = std::move(parameters), player = _playerCount] {
        return player == _playerCount ? parameters() : Json();
    };
}

Json ServerSession::take(Json response, const std::vector<std::string>& confirmed,
                         const SaveBook::Edit& deed) {
    if (!hasData(response))
        return response;
    Json& data = response["data"];
    if (const Json& key = ObjectUtil::getValueByKeys(data, {saveSections::PROFILE, "session_key"});
        !key.is_null()) {
        _transport.setSessionKey(ObjectUtil::toText(key));
        // The key may be a reference into data, so it is handed over before the erase. The book
        // then never receives it.
        data[saveSections::PROFILE].erase("session_key");
    }
    saveSections::refuseWrong(data, "the server's answer");
    SaveBook& book = _books.current();
    // The result is the clock's shift: if it read 1000 and the server says 1060, the entries are
    // postponed by 60.
    if (const int64_t time = JsonReader(data, "").longInteger("time", int64_t{0}); time > 0)
        book.postponeEntries(Timestamp::setServerTime(time, _login.network, _transport.queue().answerTook()));
    else
        data["time"] = book.time(); // by which the save knows that a server has told it
    noteWhenChestsAreReady(data, book.time());
    book.take(data, confirmed, deed);
    return response;
}
