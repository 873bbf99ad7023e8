/*
 * Carries one request from load() to finish(), which calls `done`. load() answers an empty address
 * or a stored file itself; otherwise send() starts a transfer and received() sorts the outcome:
 * finish, or wait for the network and send again. `_busy` holds from load() until finish() or
 * clear(), and `_alive` guards the steps that run after foreign code.
 */
#include "core/net/URLRequester.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/net/NoInternetAlert.h"
#include "core/utils/FileUtil.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"

#include <nlohmann/json.hpp>

static PerRun<NoInternetAlert> requestersAlert; // once in a run

bool URLRequester::load(Request request) {
    std::string url = secrets::maskedUrl(request.http.url);
    if (_busy) {
        Log::warn(LOG, this,
                  "Previous request is loading! This request will be skipped! (May be use URLRequestQueue) "
                  "current-url:",
                  secrets::maskedUrl(this->url()), "new-url:", url);
        return false;
    }
    _busy = true;
    _request = std::move(request);
    _request.http.url = URLConfig::treatURL(_request.http.url);
    // Ends through `done` before load() returns, and still returns true because the request was
    // taken. SECURITY also keeps prepared() from putting `localContent` in its place.
    if (_request.http.url.empty()) {
        Log::warn(LOG, this, "Empty URL! url:", url);
        finish({.failure = HttpFailure::SECURITY, .problem = "no address was given"});
        return true;
    }
    // Without "://" the address is tried as a stored file first; if none can be read, it goes to
    // send() like the rest.
    bool isAddress = _request.http.url.find("://") != std::string::npos;
    if (auto content = isAddress ? std::nullopt : FileUtil::read(_request.http.url))
        finish({.body = *std::move(content)});
    else
        send();
    return true;
}

void URLRequester::send() {
    if (!enabled)
        return;
    _sentAt = Machine::current().clock.now();
    _transfer = Machine::current().http.send(
        _request.http, [this](const HttpAnswer& answer) { received(answer); }, _request.progress);
}

void URLRequester::received(const HttpAnswer& answer) {
    std::string url = secrets::maskedUrl(this->url());
    bool isNetworkError = answer.failure == HttpFailure::NETWORK || answer.failure == HttpFailure::TIMEOUT;
    const auto milliseconds = std::lround((Machine::current().clock.now() - _sentAt) * 1000);
    if (answer.ok())
        Log::request(LOG, this, "Request Success url:", url, "msec:", milliseconds);
    else if (!isNetworkError || !doNotGoOfflineOnNetwrorkError)
        Log::error(LOG, this,
                   answer.failure == HttpFailure::SECURITY ? "(urlLoader_securityErrorHandler)"
                                                           : "(urlLoader_ioErrorHandler)",
                   "Request FAIL url:", url, "msec:", milliseconds, answer.problem);
    if (!isNetworkError) {
        finish(answer);
        return;
    }

    // Whoever hears that the game is offline may clear or destroy this requester.
    auto settle = _alive.guard([this, answer] {
        bool retries = retryOnInternetProblems || _request.retryOnInternetProblems;
        // Local content wins over waiting: with it the request ends now, and prepared() swaps it
        // in.
        if (retries && !localContent) {
            waitForInternet();
            return;
        }
        // `done` may destroy this requester, so nothing after this line may touch a member.
        finish(answer);
        InternetChecker::checkInternetConnection();
    });
    if (!doNotGoOfflineOnNetwrorkError && _request.done)
        InternetChecker::goOfflineOnNetworkError();
    settle();
}

void URLRequester::waitForInternet() {
    Log::log(LOG, this, "(urlLoader_ioErrorHandler) retry when internet is back");
    _internetListener = InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [this] {
        if (!InternetChecker::isInternetAvailable())
            return;
        // Stopped before sending, or a later change of the connection would send the same request
        // again.
        _internetListener.stop();
        requestersAlert->networkIsBack();
        send();
    });
    requestersAlert->showSoon();
}

void URLRequester::finish(const HttpAnswer& answer) {
    // The request is moved out and `_busy` reset before `done` runs, so that it can call load() on
    // this very requester.
    Request request = std::exchange(_request, {});
    _busy = false;
    // Bound before `done`, which may clear or destroy the requester; next() then does nothing.
    auto next = _alive.guard([this] { becameFree(); });
    try {
        if (request.done)
            request.done(prepared(answer, request.http.url));
    } catch (...) {
        next(); // whoever waits behind this request is not to blame
        throw;
    }
    next();
}

URLRequester::Answer URLRequester::prepared(const HttpAnswer& received, const std::string& url) const {
    const bool isLocal = localContent && !received.ok() && received.failure != HttpFailure::SECURITY;
    Answer answer{isLocal ? HttpAnswer{.body = ByteView(*localContent).copy()} : received};
    if (!isParseJSON || !answer.ok())
        return answer;

    std::string problem;
    // A body that is not JSON leaves `json` null without changing the answer's ok(), so callers
    // must test both.
    if (auto json = parseJson(answer.body, "the answer", &problem))
        answer.json = std::make_shared<const Json>(*std::move(json));
    else
        Log::fatal(LOG, this, "Cannot parse URLRequester result from url:", secrets::maskedUrl(url), problem);
    return answer;
}

void URLRequester::clear() {
    // Disarms a settle() or next() that is still to run further up the stack.
    _alive.reset();
    _transfer.cancel();
    _internetListener.stop();
    _request = {};
    _busy = false;
}

bool URLRequesterQueue::load(Request request) {
    _waiting.push_back(std::move(request));
    becameFree();
    return true;
}

void URLRequesterQueue::clear() {
    URLRequester::clear();
    becameFree();
}

void URLRequesterQueue::becameFree() {
    if (busy() || _waiting.empty())
        return;
    // Taken off the queue before load(), which may finish at once and come back here: two stored
    // files in a row are both answered before the outer call returns.
    Request next = std::move(_waiting.front());
    _waiting.pop_front();
    URLRequester::load(std::move(next));
}
