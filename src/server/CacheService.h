// Remembers what the game server answered to a question about a level, for the rest of the run, unless
// somebody wants to hear it anew.
#pragma once

#include "server/ServerConnection.h"

#include <limits>

class CacheService {
public:
    explicit CacheService(ServerConnection& server) : _server(server) {}

    // Like ServerConnection::apiRequest, which is asked once for each method and level ("id", "is_sublevel"),
    // and again when the other values are new, such as the player or their friends. A known answer comes
    // before this returns.
    void apiRequest(std::string_view method, const Json& parameters, ServerConnection::Callback callback) {
        refresh(method, parameters, FOR_THE_RUN, std::move(callback));
    }
    // The same, and what has been known for so many seconds is asked for once more. Then the callback comes
    // again with the new answer. The old one holds until then, and where the server doesn't answer.
    void refresh(std::string_view method, const Json& parameters, int64_t seconds,
                 ServerConnection::Callback callback);
    // What is known of it, or null.
    const Json* known(std::string_view method, const Json& parameters) const;
    // The player's own new score, in a top that is known already.
    void updateTopScore(int level, bool isSublevel, int score, const std::string& userID);

private:
    static constexpr int64_t FOR_THE_RUN = std::numeric_limits<int32_t>::max();

    struct Known;
    void keep(const std::string& key, const Json& question, const Json& answer);

    ServerConnection& _server;
    std::map<std::string, std::shared_ptr<Known>> _answers;
    Alive _alive;
};
