// The player's friends in the order in which they are to be asked for something. Whoever was asked last
// comes last, and is left in peace for the rest of the run.
#pragma once

#include "platform/Event.h"

#include <set>
#include <string>
#include <vector>

class PlayerController;
class PlayerModel;
class ServerConnection;
class SystemManager;

enum class RequestType { ALL = 0, LIFE = 2, MOVE_ASK = 6, INVITE = 101 };

class SmartViralQueueController : public EventDispatcher {
public:
    static constexpr Event<> USER_LOCK_CHANGED{"userLockChanged"}; // somebody was asked

    // The player and the server's connection must be registered before.
    explicit SmartViralQueueController(SystemManager& systemManager);

    // Those who may be asked for this. They stand until the network tells of other friends.
    std::vector<PlayerModel*> getAllUsers(RequestType type) const;
    std::vector<PlayerModel*> getAllInviteUsers(RequestType type) const; // who don't play yet

    bool checkRequestLocked(const std::string& userID, RequestType type) const; // was asked, for this or all
    void setUserActivityDone(const std::string& userID, RequestType type);      // has just been asked
    void skipUserFromQueues(const std::string& userID);                         // could not be asked

    void sendHeart(const std::string& userID); // gives a life away

private:
    void sendLife(const std::string& userID);

    SystemManager& _systemManager;
    PlayerController& _players;
    ServerConnection& _server;
    std::vector<std::string> _last; // who come after all others, the latest at the end
    std::set<std::pair<std::string, RequestType>> _locks;
    Alive _alive;
};
