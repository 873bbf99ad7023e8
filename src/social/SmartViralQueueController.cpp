#include "social/SmartViralQueueController.h"

#include "core/SystemManager.h"
#include "player/PlayerController.h"

SmartViralQueueController::SmartViralQueueController(SystemManager& systemManager)
    : _players(*systemManager.getController<PlayerController>()) {}

std::vector<PlayerModel*> SmartViralQueueController::queue() const {
    std::vector<PlayerModel*> users;
    for (const auto& user : _players.friendPlayerModelVec())
        users.push_back(user.get());
    std::ranges::stable_sort(users, {}, [this](const PlayerModel* user) {
        auto place = std::ranges::find(_last, user->socialID());
        return place == _last.end() ? -1 : place - _last.begin();
    });
    return users;
}

std::vector<PlayerModel*> SmartViralQueueController::getAllUsers(RequestType type) const {
    std::vector<PlayerModel*> users = queue();
    std::erase_if(users, [&](const PlayerModel* user) { return isLocked(user->socialID(), type); });
    return users;
}

// Those who were asked for this come before those who are locked for another reason.
std::vector<PlayerModel*> SmartViralQueueController::getAllLockedUsers(RequestType type) const {
    std::vector<PlayerModel*> users = queue();
    std::erase_if(users, [&](const PlayerModel* user) { return !isLocked(user->socialID(), type); });
    std::ranges::stable_partition(
        users, [&](const PlayerModel* user) { return checkRequestLocked(user->socialID(), type); });
    return users;
}

std::vector<PlayerModel*> SmartViralQueueController::getAllInviteUsers(RequestType type) const {
    std::vector<PlayerModel*> users = getAllUsers(type);
    std::erase_if(users, [](const PlayerModel* user) { return user->isInGame || user->firstName().empty(); });
    return users;
}

bool SmartViralQueueController::checkRequestLocked(const std::string& userID, RequestType type) const {
    return _locks.contains({userID, type}) || _locks.contains({userID, RequestType::ALL});
}

void SmartViralQueueController::setUsersActivityDone(const std::vector<std::string>& userIDs,
                                                     RequestType type) {
    for (const std::string& id : userIDs) {
        skipUserFromQueues(id);
        _locks.insert({id, type});
    }
    dispatch(USER_LOCK_CHANGED);
}

void SmartViralQueueController::skipUserFromQueues(const std::string& userID) {
    std::erase(_last, userID);
    _last.push_back(userID);
}
