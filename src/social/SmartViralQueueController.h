// The player's friends in the order in which they are to be asked for something. Whoever was asked last
// comes last, and is locked for a while.
#pragma once

#include "social/LockController.h"

class PlayerController;
class PlayerModel;
class ServerConnection;

class SmartViralQueueController {
public:
    using Users = std::vector<PlayerModel*>;

    // The player and the locks must be registered before.
    explicit SmartViralQueueController(SystemManager& systemManager);

    // A friend who was invited lately counts as locked for every kind of request.
    bool isLocked(const std::string& userID, RequestType type) const {
        return _locks.checkRequestLocked(userID, type) ||
               _locks.checkRequestLocked(userID, RequestType::INVITE);
    }

    // Of all friends: those who may be asked for this, and those who may not.
    Users getAllUsers(RequestType type) const;
    Users getAllLockedUsers(RequestType type) const; // first for this kind, then invited, then for all kinds
    PlayerModel* getNextUser(RequestType type) const { return getNextUserByIndex(type, 0); }
    PlayerModel* getNextUserByIndex(RequestType type, size_t index) const;

    // The same of those who don't play yet.
    Users getAllInviteUsers(RequestType type) const;
    Users getLockedInviteUsers(RequestType type) const;
    PlayerModel* getNextInviteUserByIndex(RequestType type, size_t index) const;
    PlayerModel* getNextInviteUserExcept(RequestType type, const Users& others) const;
    int getLengthOfInviteUserQueue(RequestType type) const;

    // They have just been asked: they are locked, and the server is told.
    void setUserActivityDone(const std::string& userID, RequestType type) {
        setUsersActivityDone({userID}, type);
    }
    void setUsersActivityDone(const std::vector<std::string>& userIDs, RequestType type);
    void skipUserFromQueues(const std::string& userID); // to the end of the queues, without a lock

private:
    Users queue(bool isOfInvitations) const;
    Users unlocked(Users users, RequestType type) const;
    Users locked(const Users& users, RequestType type) const;

    PlayerController& _players;
    ServerConnection& _server;
    LockController& _locks;
    std::vector<std::string> _last; // who come after all others, the latest at the end
    Listener _playerListener;
};
