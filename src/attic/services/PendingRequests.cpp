/*
 * Stores requests as ready calls and sends them in the order they were added, once the connection
 * is reported as available.
 */
#include "attic/services/PendingRequests.h"

#include "core/net/InternetChecker.h"

#include <nlohmann/json.hpp>

PendingRequests::PendingRequests(GameServerManager& server)
    : _server(server),
      _listener(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [this] {
          if (InternetChecker::isInternetAvailable())
              sendAll();
      })) {}

void PendingRequests::addPendingRequest(std::string method, const Json& parameters,
                                        GameServerManager::Done done) {
    if (_server.isGuest())
        return;
    // The method is kept beside the call because cancelling looks for it; the call has its own
    // copies of everything it sends.
    _pending.push_back({method, _server.whilePlaying().guard(
                                    [&server = _server, method, parameters, done = std::move(done)] {
                                        server.sendRequestToSocialServer(method, parameters, done);
                                    })});
}

void PendingRequests::cancelPendingRequest(std::string_view method) {
    // Removes every waiting request of this method, whatever its parameters.
    std::erase_if(_pending, [&](const Pending& pending) { return pending.method == method; });
}

void PendingRequests::sendAll() {
    // The list is emptied before the first call, so a request added while sending goes into the
    // new list and does not disturb this loop.
    for (const Pending& pending : std::exchange(_pending, {}))
        pending.send();
}
