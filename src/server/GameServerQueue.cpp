/*
 * Sends requests one at a time from a list whose first element is the one under way. A request
 * passes from send() to begin(), which asks for its form and starts the timers, then through
 * post() and received() to finish(), which tells the caller and begins the next. An answer, a
 * missing connection, a missing form and too long a wait all end in finish(), which keeps the list
 * moving. Callbacks may add requests or destroy the queue, so the steps that follow them are
 * guarded by _alive.
 */
#include "server/GameServerQueue.h"

#include "core/Log.h"
#include "core/net/InternetChecker.h"
#include "core/utils/DateUtil.h"
#include "core/utils/ObjectUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

// Whoever is told or asked may throw. That must not keep the next request waiting for ever.
static void logIfThrown(const std::string method, const std::function<void()>& function) {
    // The name is a copy, because the function may end the queue and with it the request that held
    // the name.
    try {
        function();
    } catch (const std::exception& error) {
        Log::error(GameServerQueue::LOG, TypeKey::of<GameServerQueue>(), "an error around", method,
                   error.what());
    }
}

// Some servers write an empty object as a list or as null, and whole numbers as 3.0.
static void putInOrder(Json& value) {
    // Below 2^53 a double holds each whole number exactly, so 3.0 becomes 3 without loss; 3.5,
    // infinity and larger numbers stay as they are.
    constexpr double MOST = 0x1p53;
    if (value.is_structured())
        for (Json& element : value)
            putInOrder(element);
    if (value.is_number_float())
        if (const double number = value; number == std::trunc(number) && std::abs(number) < MOST)
            value = static_cast<int64_t>(number);
}

// A gate in front of the server may say something else, which refuses nothing.
static bool isAnswer(const Json& json) {
    // {"data": null} is an answer, {"error": false} alone is not.
    return json.is_object() &&
           (json.contains("data") || ObjectUtil::isTrue(ObjectUtil::valueOf(json, "error")));
}

static bool goesAside(std::string_view method) {
    constexpr std::string_view ASIDE[] = {"payment/pay", "sync", "core/auth/run", "core/auth/getpaidtype"};
    return std::ranges::count(ASIDE, method) > 0;
}

// Whoever has paid waits for the goods, and for what the packs bring besides.
static bool isForBuyers(std::string_view method) {
    return method == "payment/pay" || method == "core/auth/run";
}

GameServerQueue::GameServerQueue(double timeout, bool isAside) : _timeout(timeout) {
    // The inner queue makes none of its own, which ends the recursion; an empty _aside marks it
    // from here on.
    if (isAside)
        return;
    _aside = std::make_unique<GameServerQueue>(timeout, true);
    _asideListener = _aside->on(ANSWERED, [this] { dispatch(ANSWERED); });
}

GameServerQueue::~GameServerQueue() {
    // The timers' functions hold a bare pointer to this queue, so none may stay behind in the
    // machine's clock.
    for (const CallId timer : {_timer, _waitTimer, _endTimer})
        Machine::current().clock.cancel(timer);
}

void GameServerQueue::send(std::string method, std::string url, Form form, Done done) {
    auto place = _requests.end();
    // Only in the inner queue. With sync under way, then payment/pay and sync waiting, a new
    // core/auth/run lands between the last two: behind earlier buyers, before the rest, and never
    // before the first, which has already been sent.
    if (!_aside && !_requests.empty() && isForBuyers(method))
        while (std::prev(place) != _requests.begin() && !isForBuyers(std::prev(place)->method))
            --place;
    _requests.insert(place, {std::move(method), std::move(url), std::move(form), std::move(done)});
    // While finish() tells a caller, the ended request still holds the first place, so a send()
    // from there only lines up and finish() begins it.
    if (_requests.size() == 1)
        begin();
}

std::vector<std::string> GameServerQueue::methods() const {
    std::vector<std::string> methods;
    for (const Request& request : _requests)
        methods.push_back(request.method);
    return methods;
}

void GameServerQueue::begin() {
    constexpr double OFFLINE_SECONDS = 0.1, LONG_WAIT_SECONDS = 1.5;
    while (_aside && !_requests.empty() && goesAside(_requests.front().method)) {
        Request request = std::move(_requests.front());
        _requests.pop_front();
        sendAside(std::move(request));
    }
    if (_requests.empty())
        return;
    Clock& clock = Machine::current().clock;
    if (_requests.front().url.empty() || !InternetChecker::isInternetAvailable()) {
        _timer = clock.call(OFFLINE_SECONDS, [this] { finish(nullptr); });
        return;
    }
    std::optional<HttpValues> form;
    logIfThrown(_requests.front().method, [&] { form = _requests.front().form(); });
    if (!form) {
        // A form that threw counts as none. Ending through the clock, even after no time, keeps
        // the caller's function from running inside its own send().
        _timer = clock.call(0, [this] { finish(nullptr); });
        return;
    }
    _requests.front().sent = *std::move(form);
    _waitTimer = clock.call(LONG_WAIT_SECONDS, [this] {
        _isLongWait = true;
        dispatch(LONG_WAIT, _requests.front().method);
    });
    // Started once for both attempts: with a timeout of 10 seconds it strikes after 30. It also
    // cancels a repetition that is still to come.
    _endTimer = clock.call(longest(), [this] {
        Machine::current().clock.cancel(_timer);
        _requester.clear();
        received({.failure = HttpFailure::TIMEOUT, .problem = "the answer never ends"});
    });
    _requests.front().begunAt = DateUtil::uptime();
    post();
}

void GameServerQueue::sendAside(Request request) {
    auto answered = [this, done = std::move(request.done)](const Json* answer) {
        // Copied before the caller is told, who may ask this queue for answerTook() or end it.
        _answerTook = _aside->_answerTook;
        done(answer);
    };
    _aside->send(std::move(request.method), std::move(request.url), std::move(request.form),
                 std::move(answered));
}

void GameServerQueue::post() {
    const Request& request = _requests.front();
    Log::request(LOG, this, "sending", request.method);
    // received() decides about going offline, and only after the repetition.
    _requester.doNotGoOfflineOnNetwrorkError = true;
    _requester.load({.http = {.url = request.url,
                              .post = true,
                              .form = request.sent,
                              .body = {},
                              .headers = {},
                              .idleTimeout = _timeout,
                              .timeout = longest()}, // a server may also drip its answer for ever
                     .done = [this](const HttpAnswer& answer) { received(answer); }});
}

void GameServerQueue::received(const HttpAnswer& answer) {
    Request& request = _requests.front();
    constexpr double MILLISECONDS = 1000;
    _answerTook = DateUtil::uptime() - request.begunAt;
    // With a timeout of 10 seconds, anything above 31000 milliseconds is dropped, even a good
    // answer. The game does not go offline for it.
    if (static_cast<double>(_answerTook) > (longest() + 1) * MILLISECONDS) {
        Log::warn(LOG, this, "the phone has slept during", request.method);
        return finish(nullptr);
    }
    // Only a broken connection is tried again, and only once; a timeout goes straight on to the
    // failure below.
    if (answer.failure == HttpFailure::NETWORK && !std::exchange(request.isRepeated, true)) {
        constexpr double REPEAT_SECONDS = 0.5;
        _timer = Machine::current().clock.call(REPEAT_SECONDS, [this] { post(); });
        return;
    }

    std::string problem = answer.problem;
    std::optional<Json> json;
    if (!answer.isDecision())
        problem = "status " + std::to_string(answer.status);
    else if (!answer.body.empty())
        json = parseJson(answer.body, request.method, &problem);
    if (json && isAnswer(*json)) {
        putInOrder(*json);
        // An empty list, null and an empty object all become {}, so callers see one form of
        // "nothing".
        if (const auto data = json->find("data"); data != json->end() && data->empty())
            *data = Json::object();
        if (const Json& error = ObjectUtil::valueOf(*json, "error"); ObjectUtil::isTrue(error))
            Log::warn(LOG, this, request.method, "was refused:", ObjectUtil::toText(error));
        else if (!json->at("data").is_object())
            Log::error(LOG, this, request.method, "was answered with data that is no object");
        return finish(&*json);
    }

    Log::error(LOG, this, "no answer to", request.method, json ? "neither data nor an error" : problem);
    // Going offline tells listeners, one of whom may end this queue.
    auto failRequest = _alive.guard([this] { finish(nullptr); });
    // The inner queue passes NONE, so its failures never put the game offline. Nor does an
    // unreadable answer to either queue.
    logIfThrown(request.method, [failure = _aside ? answer.failure : HttpFailure::NONE] {
        if (failure == HttpFailure::TIMEOUT)
            InternetChecker::goOfflineOnRequestTimeOut();
        else if (failure == HttpFailure::NETWORK)
            InternetChecker::goOfflineOnNetworkError();
    });
    failRequest();
}

void GameServerQueue::finish(const Json* answer) {
    Clock& clock = Machine::current().clock;
    clock.cancel(std::exchange(_waitTimer, 0));
    clock.cancel(std::exchange(_endTimer, 0));
    // Moved out, since the caller may end the queue while its own function is still running. The
    // emptied element stays in the list until next() removes it.
    Request request = std::move(_requests.front());
    auto next = _alive.guard([this] {
        _requests.pop_front();
        if (!_requests.empty())
            begin();
    });
    if (std::exchange(_isLongWait, false))
        logIfThrown(request.method, [&] { dispatch(LONG_WAIT_END, request.method); });
    auto tell = _alive.guard([this] { dispatch(ANSWERED); });
    // A refusal is an answer too and leads to ANSWERED; a lost request does not, nor does a caller
    // who throws. next() runs in each of these cases if the queue still exists.
    logIfThrown(request.method, [&] {
        request.done(answer);
        if (answer)
            tell();
    });
    next();
}
