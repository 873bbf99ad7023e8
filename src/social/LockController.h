// Friends who were asked for something lately are left in peace for a while. The game server remembers these
// locks, and tells them at each login.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <map>
#include <string>
#include <vector>

class SystemManager;

enum class RequestType {
    ALL = 0,
    GIFT = 1,
    LIFE = 2,
    LIFE_ASK = 3,
    MOVES = 4,
    TIME = 5,
    MOVE_ASK = 6,
    TIME_ASK = 7,
    SPIN_ASK = 8,
    GIFT_THANKS = 47,
    LIFE_THANKS = 48,
    MOVES_THANKS = 49,
    TIME_THANKS = 50,
    RESOURCE_ASK = 51,
    RESOURCE = 52,
    INVITE = 101
};

struct LockedUsers {
    std::vector<std::string> userIDArray;
    RequestType request;
};

class LockController : public EventDispatcher {
public:
    static constexpr const char* LOG = "LockController";
    static constexpr Event<LockedUsers> USER_LOCK_CHANGED{"userLockChanged"};

    // The player must be registered before.
    explicit LockController(SystemManager& systemManager);

    static int lockSeconds(RequestType type);

    // Only on this device: the server hears nothing of it.
    void lockUserRequest(const std::string& userID, RequestType type, bool notify = true);
    void lockUsersRequest(const std::vector<std::string>& userIDs, RequestType type);

    bool isLockedFor(const std::string& userID, RequestType type) const;        // exactly this kind
    bool checkRequestLocked(const std::string& userID, RequestType type) const; // this kind, or all

private:
    void takeLocks(const Json& section);

    std::map<std::pair<std::string, RequestType>, int64_t> _ends; // moments of the server's time
    Listener _sectionListener, _playerListener;
};
