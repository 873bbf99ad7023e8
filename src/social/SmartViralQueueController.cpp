#include "social/SmartViralQueueController.h"

#include "core/ObjectUtil.h"
#include "core/SystemManager.h"
#include "framework/LanguageManager.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "social/SocialPostings.h"

#include <nlohmann/json.hpp>

SmartViralQueueController::SmartViralQueueController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _players(*systemManager.getController<PlayerController>()),
      _server(*systemManager.getController<ServerConnection>()) {}

std::vector<PlayerModel*> SmartViralQueueController::getAllUsers(RequestType type) const {
    std::vector<PlayerModel*> users;
    for (const auto& user : _players.friendPlayerModelVec())
        if (const std::string& id = user->socialID();
            !checkRequestLocked(id, type) && !checkRequestLocked(id, RequestType::INVITE))
            users.push_back(user.get());
    auto turn = [this](const PlayerModel* user) {
        auto place = std::ranges::find(_last, user->socialID());
        return place == _last.end() ? -1 : place - _last.begin();
    };
    std::ranges::stable_sort(users, {}, turn);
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

void SmartViralQueueController::setUserActivityDone(const std::string& userID, RequestType type) {
    skipUserFromQueues(userID);
    _locks.insert({userID, type});
    dispatch(USER_LOCK_CHANGED);
}

void SmartViralQueueController::skipUserFromQueues(const std::string& userID) {
    std::erase(_last, userID);
    _last.push_back(userID);
}

// The network brings the friend a message, and the game server the life.
void SmartViralQueueController::sendHeart(const std::string& userID) {
    const PlayerModel* user = _players.getUserByID(userID);
    if (!user)
        return;
    _systemManager.getController<SocialPostings>()->friendsRequest(
        {user->socialTokenOrigin()},
        _systemManager.languageManager()->get("post_send_life", {user->firstName()}),
        _alive.guard([this, userID](const Json& result) {
            if (ObjectUtil::getValueByKeys(result, {"sent"}).empty())
                skipUserFromQueues(userID);
            else
                sendLife(userID);
        }));
}

void SmartViralQueueController::sendLife(const std::string& userID) {
    _server.apiRequest("mail/send",
                       {{"user_to", userID},
                        {"type", static_cast<int>(RequestType::LIFE)},
                        {"soc_request_id", 1},
                        {"attach_id", 0},
                        {"from", "top_panel"}},
                       _alive.guard([this, userID](const ServerAnswer& answer) {
                           if (answer.ok())
                               setUserActivityDone(userID, RequestType::LIFE);
                           else
                               skipUserFromQueues(userID);
                       }));
}
