/*
 * Remembers for a user and a kind of request the moment when the lock ends. The server's section
 * and the player's own requests both write into the same map, and the checks compare its moments
 * with the server's time. A lock that has run out stays in the map but no longer counts, and no
 * event tells of its end.
 */
#include "social/LockController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"

#include <nlohmann/json.hpp>

LockController::LockController(SystemManager& systemManager) {
    static constexpr Event<Json> LOCKS{"locks_change"};
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("locks", LOCKS);
    _sectionListener = server.on(LOCKS, [this](const Json& section) { takeLocks(section); });
    _playerListener = systemManager.getController<PlayerController>()->on(PlayerController::PLAYER_CHANGED,
                                                                          [this] { _ends.clear(); });
}

// Who doesn't play, or doesn't any more, is asked more seldom.
int LockController::lockSeconds(RequestType type) {
    constexpr int DAY = 86400;
    // An invitation locks for 259200 seconds, a wish for a life for 86400.
    return type == RequestType::INVITE || type == RequestType::ALL ? 3 * DAY : DAY;
}

void LockController::takeLocks(const Json& section) {
    const JsonReader locks(section, "locks");
    locks.acceptLooseNumbers(); // some servers count fractions of a second
    // The section is read into a copy, so that a malformed one is refused as a whole and the
    // present locks stay.
    auto ends = _ends;
    std::map<RequestType, std::vector<std::string>> locked;
    for (const JsonReader& lock : locks.list()) {
        const auto type = static_cast<RequestType>(lock.integer("type"));
        ends[{lock.text("user_id"), type}] = Timestamp::time() + lock.integer("duration");
        // This still asks the old map, so users who were locked already get their new end without
        // being announced again.
        if (!isLockedFor(lock.text("user_id"), type))
            locked[type].push_back(lock.text("user_id"));
    }
    if (!locks.ok())
        return Log::error(LOG, this, "refused:", locks.problem());
    // Must come before the events, so that listeners who check a lock find the new state.
    _ends = std::move(ends);
    for (const auto& [type, ids] : locked)
        dispatch(USER_LOCK_CHANGED, {ids, type});
}

void LockController::lockUserRequest(const std::string& userID, RequestType type, bool notify) {
    // Replaces an earlier end, even one that lay further ahead.
    _ends[{userID, type}] = Timestamp::time() + lockSeconds(type);
    if (notify)
        dispatch(USER_LOCK_CHANGED, {{userID}, type});
}

void LockController::lockUsersRequest(const std::vector<std::string>& userIDs, RequestType type) {
    // Silent for the single users, so that listeners get one event for the whole list.
    for (const std::string& id : userIDs)
        lockUserRequest(id, type, false);
    if (!userIDs.empty())
        dispatch(USER_LOCK_CHANGED, {userIDs, type});
}

bool LockController::isLockedFor(const std::string& userID, RequestType type) const {
    const auto found = _ends.find({userID, type});
    // At the very second of its end a lock is over.
    return found != _ends.end() && found->second > Timestamp::time();
}

bool LockController::checkRequestLocked(const std::string& userID, RequestType type) const {
    return isLockedFor(userID, type) || isLockedFor(userID, RequestType::ALL);
}
