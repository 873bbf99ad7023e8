// Asks friends for something, sends them something or invites them into the game. Their network tells them,
// then the game server keeps the letter, and then they are left in peace:
//
//     friends->send(RequestType::LIFE_ASK, {"7", "12"}, forView([this](bool isSent) { ... }));
#pragma once

#include "platform/basics/Json.h"
#include "social/SmartViralQueueController.h"

#include <functional>

class ServerConnection;
class SocialPostings;

struct SentRequest {
    RequestType type;
    std::vector<std::string> friendIDs;
};

class FriendsController : public EventDispatcher {
public:
    static constexpr const char* LOG = "FriendsController";
    static constexpr Event<SentRequest> SEND_COMPLETE{"sendComplete"};
    static constexpr size_t SEND_REQUEST_MAX_COUNT = 50; // all others can be asked the next time

    // The player, the server's connection, the queue of friends and the network's windows must be registered
    // before.
    explicit FriendsController(SystemManager& systemManager);

    using Done = std::function<void(bool isSent)>; // called once
    // By their social ids; strangers are left out. `from` is a place in the game that the server knows.
    void send(RequestType type, std::vector<std::string> friendIDs, Done done = nullptr,
              const std::string& from = {});
    // Tells all friends on the player's own page before it asks these. It asks them whatever comes of that.
    void askLifeFriendsAndShare(std::vector<std::string> friendIDs);
    // Only the network tells them: the game server sends what they are promised by itself.
    void tell(RequestType type, std::vector<std::string> friendIDs, Done done);

    // Whoever has not come for three days must be stuck on a level and can be helped.
    std::vector<PlayerModel*> jammedFriends() const;

    // The player lets the game see their friends, or doesn't.
    void askForPermissionForFriends(std::function<void(bool isGranted)> done);

private:
    struct Sending;

    void begin(RequestType type, std::vector<std::string> friendIDs, Sending sending);
    std::string messageFor(const Sending& sending) const;
    void tellServer(const Sending& sending, const Json& answer);
    void complete(const Sending& sending, const Json& answer);
    static void report(const Sending& sending, const Json& answer); // to the statistics
    void fail(const Sending& sending);
    std::vector<std::string> toNetworkIDs(const std::vector<std::string>& friendIDs) const;

    SystemManager& _systemManager;
    PlayerController& _players;
    SmartViralQueueController& _queue;
    ServerConnection& _server;
    SocialPostings& _postings;
    Alive _alive;
};
