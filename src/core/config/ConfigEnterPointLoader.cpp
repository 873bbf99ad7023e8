/*
 * Asks the known addresses in turn and keeps the first non-empty "server_url" found in a JSON
 * answer. An attempt ends with an answer or with the timer; a failed one passes through
 * unavailable() back to tryNext(), a good one goes to finish(), which calls back. Without internet
 * no address is asked.
 */
#include "core/config/ConfigEnterPointLoader.h"

#include "core/Log.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

// The timer's function holds a bare this, so it must not outlive the loader.
ConfigEnterPointLoader::~ConfigEnterPointLoader() {
    if (_timeout)
        Machine::current().clock.cancel(_timeout);
}

void ConfigEnterPointLoader::load(std::function<void()> callback) {
    _callback = std::move(callback);
    if (InternetChecker::isInternetAvailable())
        tryNext();
    else if (auto last = std::exchange(_callback, nullptr))
        last();
}

void ConfigEnterPointLoader::tryNext() {
    if (_next == _enterPoints.size()) {
        finish();
        return;
    }
    // Moving on before the request goes out keeps a failing address from being asked twice.
    std::string url = _enterPoints[_next++];
    Log::info(LOG, this, "ConfigEnterPointLoader :: trying enterpoint '" + url + "' ...");
    if (timeoutDurationMSeconds > 0)
        _timeout = Machine::current().clock.call(timeoutDurationMSeconds / 1000.0, [this, url] {
            _timeout = 0;
            _requester.clear();
            unavailable(url);
        });
    // One dead address must not put the game offline; finish() does that once all have failed.
    _requester.isParseJSON = _requester.doNotGoOfflineOnNetwrorkError = true;
    _requester.load({.http = {.url = url},
                     .done = [this, url](const URLRequester::Answer& answer) { received(url, answer); }});
}

void ConfigEnterPointLoader::received(const std::string& url, const URLRequester::Answer& answer) {
    // Left running, the timer would later count this answered address as failed and start another
    // attempt.
    Machine::current().clock.cancel(std::exchange(_timeout, 0));
    if (answer.json)
        _configURL = ObjectUtil::text(*answer.json, "server_url");
    if (_configURL.empty())
        unavailable(url);
    else
        finish();
}

void ConfigEnterPointLoader::unavailable(const std::string& url) {
    Log::warn(LOG, this,
              "ConfigEnterPointLoader :: onCurrentUrlCompleted :: url '" + url +
                  "' is unavailable... try next");
    tryNext();
}

void ConfigEnterPointLoader::finish() {
    if (_configURL.empty())
        InternetChecker::goOfflineOnNetworkError();
    Log::info(LOG, this, "ConfigEnterPointLoader :: finalize, config host is '" + _configURL + "'");
    if (auto last = std::exchange(_callback, nullptr))
        last();
}
