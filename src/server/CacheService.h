// Remembers what the game server answered to a question about a level, for the rest of the run.
#pragma once

#include "server/ServerConnection.h"

class CacheService {
public:
    explicit CacheService(ServerConnection& server) : _server(server) {}

    // Like ServerConnection::apiRequest, which is asked once for each method and level ("id", "is_sublevel"),
    // and again when the other values are new, such as the player or their friends. A known answer comes
    // before this returns.
    void apiRequest(std::string_view method, const Json& parameters, ServerConnection::Callback callback);
    // The player's own new score, in a top that is known already.
    void updateTopScore(int level, bool isSublevel, int score, const std::string& userID);

private:
    struct Known;

    ServerConnection& _server;
    std::map<std::string, std::shared_ptr<Known>> _answers;
    Alive _alive;
};
