/*
 * Fetches one file over HTTP into the storage, and settles for the stored copy, or the text given
 * with the call, when the network brings nothing usable. loadAndUpdate() notes the request and
 * start() makes an attempt, which goes on in received() or, when offline or out of time, in
 * takeStored(). With nothing stored either, tryAgainLater() waits and calls start() again. These
 * paths meet in complete(), and until then a set _done marks the object as busy.
 */
#include "resource/URLUpdater.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "core/net/InternetChecker.h"
#include "core/net/NoInternetAlert.h"
#include "core/utils/FileUtil.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"

#include <nlohmann/json.hpp>

static PerRun<NoInternetAlert> updatersAlert; // once, until something could be downloaded again

void URLUpdater::loadAndUpdate(std::string url, std::string filePath, Done done,
                               std::optional<std::string> embedded, double localTimeout) {
    if (_done)
        return;
    _url = std::move(url);
    _filePath = std::move(filePath);
    _done = std::move(done);
    _embedded = std::move(embedded);
    _localTimeout = localTimeout;
    _wrongSizes = _failures = 0;
    start();
}

void URLUpdater::start() {
    if (!InternetChecker::isInternetAvailable())
        return takeStored();
    // The embedded default is older than any stored copy, so the server is given longer before that is used.
    constexpr double LONGEST = 15;
    // A stored copy allows _localTimeout seconds, so its default of 0 sets no limit. With only an
    // embedded text it is 15, and with neither there is nothing to fall back on, so no timer runs.
    const double limit = FileUtil::checkExists(_filePath) ? _localTimeout : _embedded ? LONGEST : 0;
    if (limit > 0)
        _timer = Machine::current().clock.call(limit, [this] {
            _timer = 0;
            _requester.clear();
            // Guarded before the next call, because whoever hears of going offline may clear()
            // this updater; then go() does nothing.
            auto go = _alive.guard([this] { takeStored(); });
            InternetChecker::goOfflineOnNetworkError();
            go();
        });
    _loaded = 0;
    constexpr uint64_t LARGEST_PACK = 512 << 20;
    const uint64_t largest = isParseJSON ? HttpRequest().largest : LARGEST_PACK;
    _requester.load({.http = {.url = _url, .idleTimeout = longestSilence, .largest = largest},
                     .done = [this](const HttpAnswer& answer) { received(answer); },
                     .progress =
                         [this](const HttpProgress& progress) {
                             if (progress.loaded > std::exchange(_loaded, progress.loaded))
                                 updatersAlert->networkIsBack();
                         }});
}

static bool isJsonObject(ByteView content, std::string& problem) {
    const auto json = parseJson(content, "the answer", &problem);
    if (json && !json->is_object())
        problem = "the answer: expected an object";
    return json && json->is_object();
}

void URLUpdater::received(const HttpAnswer& answer) {
    constexpr int MOST_RETRIES = 5;
    Machine::current().clock.cancel(std::exchange(_timer, 0));
    if (!answer.ok() || (checkFileCallback && !checkFileCallback(answer.body)))
        return takeStored();
    if (std::string problem; isParseJSON && !isJsonObject(answer.body, problem)) {
        Log::fatal(LOG, this, "Cannot parse URLUpdater result from url:", secrets::maskedUrl(_url),
                   "! isParseJSON(t):", isParseJSON, "Error:", problem);
        return takeStored();
    }
    const bool isWhole = fileSize == 0 || answer.body.size() == fileSize;
    if (!isWhole) {
        Log::error(LOG, this, "loaded file is invalid! it's size:", answer.body.size(),
                   ", should be:", fileSize);
        // The counter runs over the whole download: five answers of a wrong size each start again,
        // the sixth goes on. With keepsContent it is then written and handed over, but isStored
        // stays false.
        if (_wrongSizes++ < MOST_RETRIES)
            return start();
        if (!keepsContent) // whoever finds the file later would take it for the right one
            return complete({});
    }
    // The body is copied, since it belongs to the answer and the write may end later. Without
    // keepsContent the result carries empty content, not a missing one.
    auto written = [this, isWhole, content = keepsContent ? answer.body : Bytes()](bool success) {
        if (success)
            updatersAlert->allowAgain();
        complete({content, success && isWhole});
    };
    if (isAsyncWrite)
        FileUtil::write(_filePath, answer.body, _alive.guard(std::move(written)));
    else
        written(FileUtil::writeNow(_filePath, answer.body));
}

std::optional<Bytes> URLUpdater::loadFromFileSystem(const std::string& filePath) const {
    auto stored = FileUtil::read(filePath);
    return stored || !_embedded ? stored : ByteView(*_embedded).copy();
}

void URLUpdater::takeStored() {
    if (auto content = loadFromFileSystem(_filePath))
        complete({.content = std::move(content), .isEmbedded = !FileUtil::checkExists(_filePath)});
    else
        tryAgainLater();
}

void URLUpdater::tryAgainLater() {
    constexpr double SECONDS = 3;
    Log::error(LOG, this, "there is neither an answer nor a stored copy for:", secrets::maskedUrl(_url));
    // With 3 tries the first two failures wait three seconds each, and the third ends with an
    // empty result.
    if (++_failures >= tries)
        return complete({});
    if (!InternetChecker::isInternetAvailable())
        updatersAlert->showSoon();
    _timer = Machine::current().clock.call(SECONDS, [this] {
        _timer = 0;
        start();
    });
}

void URLUpdater::complete(Result result) {
    if (auto json = isParseJSON && result.content ? parseJson(*result.content, _filePath) : std::nullopt)
        result.json = std::make_shared<Json>(std::move(*json));
    // Emptied first, so that the callback may start the next download on this same object.
    if (auto done = std::exchange(_done, nullptr))
        done(std::move(result));
}

void URLUpdater::clear() {
    // Drops the guarded callbacks, such as that of a write still going on; the requester and the
    // timer hold plain ones and are stopped by hand.
    _alive.reset();
    _requester.clear();
    if (_timer != 0)
        Machine::current().clock.cancel(std::exchange(_timer, 0));
    _done = nullptr;
}
