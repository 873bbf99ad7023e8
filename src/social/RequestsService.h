// What the player sends to one friend from the top list of a level. The friend is then locked on this device.
#pragma once

#include "social/FriendsService.h"
#include "social/LockController.h"

#include <set>

class PlayerModel;

class RequestsService {
public:
    static constexpr const char* LOG = "RequestsService";

    using Done = std::function<void(bool isSent)>; // called once

    explicit RequestsService(SystemManager& systemManager)
        : _systemManager(systemManager),
          _service(systemManager) {}

    void sendHeart(const PlayerModel& user, Done done);
    bool isHeartOnItsWay(const std::string& id) const { return _hearts.contains(id); }

protected:
    void sendLetter(const std::string& id, MailType type, RequestType lock, const std::string& message,
                    Done done);
    FriendsService::Done lockingAfterwards(const std::string& id, RequestType lock, Done done);

    SystemManager& _systemManager;
    FriendsService _service;
    std::set<std::string> _hearts; // to whom one is being sent
};
