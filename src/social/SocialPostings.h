// Tells the player's friends what has happened in the game, in the player's own name.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <functional>
#include <string>
#include <vector>

class SystemManager;

class SocialPostings {
public:
    static constexpr const char* LOG = "SocialPostings";

    // Called once. What went wrong stands under "error".
    using Callback = std::function<void(const Json& result)>;

    explicit SocialPostings(SystemManager& systemManager) : _systemManager(systemManager) {}

    // A posting by its name, with the values that its words need. The result tells both "postingKey" and
    // "postingID".
    void doCustomPosting(const std::string& key, const Json& values, Callback done = nullptr);
    // Asks people who don't play yet. The result tells who was "invited" and the "soc_request_id".
    void friendsRequest(const std::vector<std::string>& recipients, const std::string& message,
                        Callback done = nullptr);

private:
    void ask(const std::string& window, const Json& values, Callback done);

    SystemManager& _systemManager;
    Alive _alive;
};
