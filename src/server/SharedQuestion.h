// A question to the game server that several may have at the same time. It is asked once, and its answer is
// everybody's.
#pragma once

#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

class SharedQuestion {
public:
    SharedQuestion(ServerConnection& server, std::string request)
        : _server(server),
          _request(std::move(request)) {}

    bool isAsked() const { return !_askers.empty(); }
    // Calls back when the server has answered, whatever it said.
    void ask(std::function<void()> answered = nullptr) {
        _askers.push_back(std::move(answered));
        if (_askers.size() > 1)
            return;
        _server.apiRequest(_request, Json::object(), _alive.guard([this](const ServerAnswer&) {
            for (const auto& answered : std::exchange(_askers, {}))
                if (answered)
                    answered();
        }));
    }
    // Nobody waits for the answer any more.
    void forget() {
        _askers.clear();
        _alive.reset();
    }

private:
    ServerConnection& _server;
    const std::string _request;
    std::vector<std::function<void()>> _askers;
    Alive _alive;
};
