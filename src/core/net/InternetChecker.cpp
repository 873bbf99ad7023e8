#include "core/net/InternetChecker.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "core/net/Attempts.h"
#include "core/net/URLRequester.h"
#include "core/net/URLUtil.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"

namespace {

constexpr double CHECK_SECONDS = 3, MONITOR_SECONDS = 5;

enum class Connection {
    ONLINE,
    NO_NETWORK,     // until the device finds one
    REQUEST_FAILED, // until the check file is there; the device's own word no longer counts
};

struct State {
    EventDispatcher events;
    Connection connection = Connection::ONLINE;
    bool isHeld = false;     // offline whatever the connection
    bool isAvailable = true; // what follows from both, as it was told last
    std::function<void()> available, unavailable;
    URLRequester requester;
    Listener networkListener;
    // A device that tells nothing of its network is watched by asking for the check file.
    CallId monitoring = 0;
    bool isMonitorAvailable = true;
    HttpTransfer monitor;
    CallId timer = 0;
    // The network may be there, and the game's server out of reach. Whoever waits for a connection asks that
    // as soon as there is one, so it comes back less and less often. Who is silent is noticed after ten
    // seconds, and that was no calm.
    Attempts returns{5 * CHECK_SECONDS, 30};
    Alive alive;
};

PerRun<State> state;

void tellChange() {
    const bool isAvailable = state->connection == Connection::ONLINE && !state->isHeld;
    if (isAvailable == std::exchange(state->isAvailable, isAvailable))
        return;
    Log::log(InternetChecker::LOG, TypeKey::of<InternetChecker>(), "isInternetAvailable:", isAvailable);
    state->events.dispatch(InternetChecker::INTERNET_AVAILABLE_CHANGE);
}

std::string checkAddress() {
    const std::string url = URLConfig::mobileCheckInternetStaticURL();
    return url.empty() ? URLConfig::mobileCheckInternetURL() : url;
}

// A login page of a hotel answers as well, so the file must say 1. Many editors end it with a line break.
bool isTheCheckFile(std::string_view text) {
    const size_t start = text.find_first_not_of(" \t\r\n");
    return start != text.npos && text.substr(start, text.find_last_not_of(" \t\r\n") + 1 - start) == "1";
}

}

EventDispatcher& InternetChecker::events() {
    return state->events;
}

bool InternetChecker::isInternetAvailable() {
    refresh();
    return state->isAvailable;
}

bool InternetChecker::checkInternetConnection() {
    watchNetwork();
    return isInternetAvailable();
}

void InternetChecker::watchNetwork() {
    Machine& machine = Machine::current();
    if (state->networkListener.listening() || state->monitoring)
        return;
    if (machine.phone.facts.hasReachability) {
        state->networkListener = machine.network.on(Network::CHANGED, [] { refresh(); });
    } else if (!checkAddress().empty()) {
        state->monitoring = machine.clock.repeat(MONITOR_SECONDS, state->alive.guard([] { pollMonitor(); }));
        pollMonitor();
    }
}

void InternetChecker::pollMonitor() {
    if (state->monitor.running())
        return;
    state->monitor = Machine::current().http.send({.url = checkAddress()}, [](const HttpAnswer& answer) {
        state->isMonitorAvailable = answer.ok();
        refresh();
    });
}

void InternetChecker::refresh() {
    if (state->connection == Connection::REQUEST_FAILED ||
        !(state->networkListener.listening() || state->monitoring))
        return;
    const bool isReachable =
        state->monitoring ? state->isMonitorAvailable : Machine::current().network.reachable();
    if (isReachable != (state->connection == Connection::ONLINE))
        setInternetAvailable(isReachable);
}

void InternetChecker::goOfflineOnNetworkError() {
    Log::warn(LOG, TypeKey::of<InternetChecker>(), "InternetChecker :: goOfflineOnNetworkError()");
    goOffline();
}

void InternetChecker::goOfflineOnRequestTimeOut() {
    Log::warn(LOG, TypeKey::of<InternetChecker>(), "InternetChecker :: goOfflineOnRequestTimeOut()");
    goOffline();
}

void InternetChecker::goOffline() {
    watchNetwork();
    state->connection = Connection::REQUEST_FAILED;
    startChecking();
    setInternetAvailable(false);
}

void InternetChecker::startChecking() {
    if (state->timer != 0)
        return;
    Clock& clock = Machine::current().clock;
    state->timer = clock.repeat(CHECK_SECONDS, state->alive.guard([&clock, last = clock.now()]() mutable {
        const double passed = clock.now() - std::exchange(last, clock.now());
        Log::info(LOG, TypeKey::of<InternetChecker>(), "(tick) msec:", std::lround(passed * 1000));
        check();
    }));
}

void InternetChecker::goOfflineUntilGameLoaded(bool hold) {
    Log::warn(LOG, TypeKey::of<InternetChecker>(),
              std::string("InternetChecker :: goOfflineUntilGameLoaded() ") + (hold ? "true" : "false"));
    state->isHeld = hold;
    if (!hold)
        return tellChange();
    watchNetwork();
    setInternetAvailable(false);
}

void InternetChecker::waitForInternetStatus(std::function<void()> available,
                                            std::function<void()> unavailable) {
    state->available = std::move(available);
    state->unavailable = std::move(unavailable);
    check();
}

void InternetChecker::setInternetAvailable(bool isAvailable) {
    auto available = std::exchange(state->available, nullptr);
    auto unavailable = std::exchange(state->unavailable, nullptr);
    if (auto& waiting = isAvailable ? available : unavailable)
        waiting();

    if (isAvailable) {
        if (state->connection == Connection::REQUEST_FAILED)
            state->returns.noteOne();
        state->connection = Connection::ONLINE;
        state->isMonitorAvailable = true;
        Machine::current().clock.cancel(std::exchange(state->timer, 0));
    } else if (state->connection == Connection::ONLINE) {
        state->connection = Connection::NO_NETWORK;
        if (Device::isBrowser())
            startChecking();
    }
    tellChange();
}

void InternetChecker::check() {
    if (state->requester.busy())
        return;
    const std::string url = checkAddress();
    if (url.empty()) {
        // Before the configuration is there, nobody can be asked but the device.
        checked(Machine::current().network.reachable());
        return;
    }
    Log::info(LOG, TypeKey::of<InternetChecker>(), "(check) url:", url);
    state->requester.doNotGoOfflineOnNetwrorkError = true;
    state->requester.load(
        {.http = {.url = URLUtil::forceCacheFor(url)}, .done = [](const HttpAnswer& answer) {
             const bool isOne = isTheCheckFile(answer.text());
             if (answer.ok() && !isOne)
                 Log::log(LOG, TypeKey::of<InternetChecker>(), "NO internet because value != 1");
             checked(answer.ok() && isOne);
         }});
}

void InternetChecker::checked(bool isAvailable) {
    const bool isAwaited = state->available != nullptr; // by the player
    if (!isAvailable || isAwaited || state->returns.isDue())
        setInternetAvailable(isAvailable);
    state->events.dispatch(CHECK_INTERNET_COMPLETE);
}
