// The player's friends in the order in which they are to be asked for something. Whoever was asked last
// comes last, and is left in peace for the rest of the run.
#pragma once

#include "platform/basics/Event.h"

#include <set>
#include <string>
#include <vector>

class PlayerController;
class PlayerModel;
class SystemManager;

enum class RequestType {
    ALL = 0,
    LIFE = 2,
    LIFE_ASK = 3,
    MOVE_ASK = 6,
    JAMMED_HELP = 46,
    RESOURCE_ASK = 51,
    RESOURCE = 52,
    INVITE = 101
};

class SmartViralQueueController : public EventDispatcher {
public:
    static constexpr Event<> USER_LOCK_CHANGED{"userLockChanged"}; // somebody was asked

    // The player must be registered before.
    explicit SmartViralQueueController(SystemManager& systemManager);

    // Those who may be asked for this, and those who may not. They stand until the network tells of other
    // friends.
    std::vector<PlayerModel*> getAllUsers(RequestType type) const;
    std::vector<PlayerModel*> getAllLockedUsers(RequestType type) const;
    std::vector<PlayerModel*> getAllInviteUsers(RequestType type) const; // who don't play yet

    bool checkRequestLocked(const std::string& userID, RequestType type) const; // was asked, for this or all
    // Nobody is asked for anything as long as an invitation is on its way.
    bool isLocked(const std::string& userID, RequestType type) const {
        return checkRequestLocked(userID, type) || checkRequestLocked(userID, RequestType::INVITE);
    }
    void setUserActivityDone(const std::string& userID, RequestType type) { // has just been asked
        setUsersActivityDone({userID}, type);
    }
    void setUsersActivityDone(const std::vector<std::string>& userIDs, RequestType type);
    void skipUserFromQueues(const std::string& userID); // could not be asked

private:
    std::vector<PlayerModel*> queue() const;

    PlayerController& _players;
    std::vector<std::string> _last; // who come after all others, the latest at the end
    std::set<std::pair<std::string, RequestType>> _locks;
};
