/*
 * Builds the queues anew from the player's friends on each call, then filters them by the locks.
 * The one state kept here is _last, the IDs of those already asked, which queue() moves to the
 * end. setUsersActivityDone changes both that order and the locks, so the next query gives other
 * friends first. The pointers handed out are borrowed from the PlayerController's models.
 */
#include "social/SmartViralQueueController.h"

#include "core/SystemManager.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <unordered_map>

namespace {

using Users = SmartViralQueueController::Users;

// An index past the end gives null, which callers of the getNext methods must expect when nobody
// is left.
PlayerModel* userAt(const Users& users, size_t index) {
    return index < users.size() ? users[index] : nullptr;
}

// Who doesn't play yet is locked as invited, whatever was asked. Who has been away for more than
// 86400 seconds is locked for all kinds; at exactly 86400 the kind asked for still holds.
RequestType lockFor(const PlayerModel& user, RequestType asked) {
    constexpr int DAY = 86400;
    if (!user.isInGame)
        return RequestType::INVITE;
    return user.secondsAfterLastVisit() > DAY ? RequestType::ALL : asked;
}

}

// Another player has other friends, so the order of those asked is forgotten with the change.
SmartViralQueueController::SmartViralQueueController(SystemManager& systemManager)
    : _players(*systemManager.getController<PlayerController>()),
      _server(*systemManager.getController<ServerConnection>()),
      _locks(*systemManager.getController<LockController>()),
      _playerListener(_players.on(PlayerController::PLAYER_CHANGED, [this] { _last.clear(); })) {}

// Friends can be asked also while nothing is known of their visits; then the network's order holds.
Users SmartViralQueueController::queue(bool isOfInvitations) const {
    const auto& sorted = isOfInvitations ? _players.sortedFriendsPlayerModelVecNotInApp()
                                         : _players.sortedFriendsPlayerModelVec();
    Users users;
    // The unsorted list also holds friends who play already or have no name, so invitations are
    // filtered here in either case.
    for (const auto& user : sorted.empty() ? _players.friendPlayerModelVec() : sorted)
        if (!isOfInvitations || (!user->isInGame && !user->firstName().empty()))
            users.push_back(user.get());
    // Places count from 1, leaving 0 for friends not asked yet. With _last holding A and B, A gets
    // 1 and B gets 2, so the queue ends with A, B. The keys are views into _last, which must not
    // change while they are used.
    std::unordered_map<std::string_view, size_t> places;
    for (const std::string& id : _last)
        places.emplace(id, places.size() + 1);
    // The sort has to be stable: all who share place 0 keep the order in which the list gave them.
    std::ranges::stable_sort(users, {}, [&](const PlayerModel* user) {
        const auto place = places.find(user->socialID());
        return place == places.end() ? 0 : place->second;
    });
    return users;
}

Users SmartViralQueueController::unlocked(Users users, RequestType type) const {
    std::erase_if(users, [&](const PlayerModel* user) { return isLocked(user->socialID(), type); });
    return users;
}

Users SmartViralQueueController::locked(const Users& users, RequestType type) const {
    Users found;
    // One pass for each kind gives the order of the result. A friend with several locks is kept at
    // the first match, and the count also prevents doubles when type is itself INVITE or ALL.
    for (const RequestType kind : {type, RequestType::INVITE, RequestType::ALL})
        for (PlayerModel* user : users)
            if (_locks.isLockedFor(user->socialID(), kind) && std::ranges::count(found, user) == 0)
                found.push_back(user);
    return found;
}

Users SmartViralQueueController::getAllUsers(RequestType type) const {
    return unlocked(queue(false), type);
}

Users SmartViralQueueController::getAllLockedUsers(RequestType type) const {
    return locked(queue(false), type);
}

PlayerModel* SmartViralQueueController::getNextUserByIndex(RequestType type, size_t index) const {
    return userAt(getAllUsers(type), index);
}

Users SmartViralQueueController::getAllInviteUsers(RequestType type) const {
    return unlocked(queue(true), type);
}

Users SmartViralQueueController::getLockedInviteUsers(RequestType type) const {
    return locked(queue(true), type);
}

PlayerModel* SmartViralQueueController::getNextInviteUserByIndex(RequestType type, size_t index) const {
    return userAt(getAllInviteUsers(type), index);
}

PlayerModel* SmartViralQueueController::getNextInviteUserExcept(RequestType type, const Users& others) const {
    Users users = getAllInviteUsers(type);
    // Compares pointers, so the others must be the same model objects that the queues hand out.
    std::erase_if(users, [&](PlayerModel* user) { return std::ranges::count(others, user) > 0; });
    return userAt(users, 0);
}

int SmartViralQueueController::getLengthOfInviteUserQueue(RequestType type) const {
    return static_cast<int>(getAllInviteUsers(type).size());
}

void SmartViralQueueController::setUsersActivityDone(const std::vector<std::string>& userIDs,
                                                     RequestType type) {
    // Grouped because one call may need several locks: of three friends asked for a life, one who
    // doesn't play gets INVITE, one away for two days ALL, and the third LIFE. The server still
    // gets a single request with three records.
    std::map<RequestType, std::vector<std::string>> byLock;
    Json records = Json::array();
    for (const PlayerModel* user : _players.getUsersByIDs(userIDs)) {
        const RequestType lock = lockFor(*user, type);
        skipUserFromQueues(user->socialID());
        byLock[lock].push_back(user->socialID());
        records.push_back({{"user_id", user->socialID()},
                           {"type", static_cast<int>(lock)},
                           {"duration", LockController::lockSeconds(lock)}});
    }
    if (records.empty())
        return;
    // They have been asked whatever the server says. A lock that came with its answer would find the player
    // choosing the next ones.
    for (const auto& [lock, ids] : byLock)
        _locks.lockUsersRequest(ids, lock);
    _server.apiRequest("lock/setmulti", {{"locks", records}});
}

void SmartViralQueueController::skipUserFromQueues(const std::string& userID) {
    // Removing the old entry first keeps each ID in _last once, at its latest place.
    std::erase(_last, userID);
    _last.push_back(userID);
}
