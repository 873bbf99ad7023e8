/*
 * Maps each action to the inspector that watches it and hands waiters over to that inspector. A
 * waiter is refused at once, or subscribed to RESULT before inspect() starts. check() needs no
 * inspector: it asks InternetChecker and calls one of its two callbacks.
 */
#include "core/net/InternetConnectionManager.h"

#include "core/Log.h"
#include "core/net/InternetChecker.h"

void InternetConnectionManager::setInspector(WaitAction action,
                                             std::shared_ptr<OperationInspector> inspector) {
    _inspectors[action] = std::move(inspector);
}

bool InternetConnectionManager::check(const std::function<void()>& offline,
                                      const std::function<void()>& online) {
    bool isOnline = InternetChecker::isInternetAvailable();
    if (auto& call = isOnline ? online : offline)
        call();
    return isOnline;
}

std::optional<WaitStatus> InternetConnectionManager::refusal(WaitAction action) const {
    const auto found = _inspectors.find(action);
    return found == _inspectors.end() ? std::nullopt : found->second->refusal();
}

Listener InternetConnectionManager::wait(WaitAction action, std::function<void(WaitStatus)> result,
                                         std::function<void()> terminate) {
    auto found = _inspectors.find(action);
    if (found == _inspectors.end()) {
        Log::warn(LOG, this, "(wait) nobody watches this action:", action);
        return {};
    }
    // The copy keeps the inspector alive should a callback replace it or clear the map.
    auto inspector = found->second;
    if (const auto refused = inspector->refusal()) {
        result(*refused);
        return {};
    }
    // Subscribed before inspect(), so that a result sent from within it is heard too.
    Listener listener = inspector->on(OperationInspector::RESULT, std::move(result));
    inspector->inspect(std::move(terminate));
    return listener;
}

void InternetConnectionManager::dispose() {
    _inspectors.clear();
    BaseManager::dispose();
}
