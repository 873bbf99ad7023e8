// Asks friends for something, sends them something or invites them into the game. Afterwards they are left in
// peace for a while:
//
//     friends->send(RequestType::LIFE_ASK, {"7", "12"}, forView([this](bool isSent) { ... }));
#pragma once

#include "social/FriendsService.h"
#include "social/SmartViralQueueController.h"

class FriendsController {
public:
    static constexpr const char* LOG = "FriendsController";
    static constexpr size_t SEND_REQUEST_MAX_COUNT = 50; // all others can be asked the next time

    using IDs = FriendsService::IDs;
    using Users = SmartViralQueueController::Users;
    using Done = std::function<void(bool isSent)>; // called once

    // The player and the queue of friends must be registered before.
    explicit FriendsController(SystemManager& systemManager);

    // A life, a resource, the wish for either, or an invitation. Strangers are left out.
    void send(RequestType type, const IDs& friendIDs, Done done = nullptr) {
        sendSaying("", type, friendIDs, std::move(done));
    }
    // The same with other words than the usual ones.
    void sendSaying(std::string message, RequestType type, const IDs& friendIDs, Done done = nullptr);
    // Tells all friends on the player's own page before it asks these. It asks them whatever comes of that.
    void askLifeFriendsAndShare(IDs friendIDs, Done done);
    void lockUsers(const IDs& ids, RequestType type); // leaves them in peace for a while

private:
    std::string usualMessage(RequestType type, const Users& friends) const;
    void report(RequestType type, const SentRequest& request, const std::string& message) const;

    SystemManager& _systemManager;
    PlayerController& _players;
    SmartViralQueueController& _queue;
    FriendsService _service;
    Alive _alive;
};
