// Puts the common keys around each request and sends it in its turn.
#pragma once

#include "server/GameServerQueue.h"
#include "server/MobileConfigVO.h"

class GameServerTransport {
public:
    explicit GameServerTransport(const MobileConfigVO& config);

    GameServerQueue& queue() { return _queue; }

    void setPlayer(std::string network, std::string socialID); // who has no session yet
    const std::string& network() const { return _network; }
    const std::string& socialID() const { return _socialID; }
    void setSessionKey(std::string key) { *_sessionKey = std::move(key); }
    void setCryptKey(std::string key); // ignored unless the settings allow scrambled requests

    // Of a request, by which the server knows it again: "INSTANCE/NUMBER".
    std::string newNumber() { return _instance + "/" + std::to_string(++_requestNumber); }
    // "{method}" in the address stands for the method. The parameters are asked for when the request's turn
    // comes; null where there is nothing to send any more. Without a number it gets a new one.
    using Parameters = std::function<Json()>;
    void send(const std::string& method, std::string url, Parameters parameters, GameServerQueue::Done done,
              std::string number = "");
    void send(const std::string& method, std::string url, Json parameters, GameServerQueue::Done done,
              std::string number = "");

private:
    HttpValues formOf(const Json& parameters) const;

    const MobileConfigVO& _config;
    GameServerQueue _queue;
    std::string _network, _socialID, _cryptKey;
    // Shared with the requests that wait, so that those behind a login leave with its key.
    std::shared_ptr<std::string> _sessionKey;
    std::string _instance; // tells this run of the game from all others
    int64_t _requestNumber = 0;
};
