// Requests that wait for the connection. What was played without one reaches the server by itself, so the
// game has none that would have to wait.
#pragma once

#include "server/GameServerManager.h"

class PendingRequests {
public:
    explicit PendingRequests(GameServerManager& server);

    // Sent when the game is online again, unless it is cancelled or another player comes before. A guest
    // needs none of it.
    void addPendingRequest(
        std::string method, const Json& parameters, GameServerManager::Done done = [](const Json&) {});
    void cancelPendingRequest(std::string_view method);

private:
    void sendAll();

    struct Pending {
        std::string method;
        std::function<void()> send;
    };

    GameServerManager& _server;
    std::vector<Pending> _pending;
    Listener _listener;
};
