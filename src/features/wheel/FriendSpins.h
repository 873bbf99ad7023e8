// Another turn of the wheel for asking or inviting a friend. The wheel's dialog doesn't offer it yet.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

class PlayerModel;
class SmartViralQueueController;
class Social;
class SystemManager;

class FriendSpins : public EventDispatcher {
public:
    static constexpr Event<> ROLL_WHEEL_BY_FRIEND{"rollWheelByFriend"};  // a turn was earned
    static constexpr Event<> CHANGE_INVITE_FRIEND{"changeInviteFriend"}; // this friend could not be asked

    // The friends' queue must be registered before.
    explicit FriendSpins(SystemManager& systemManager);

    PlayerModel* getFriendPlayerModelForSpin() const; // who is to be asked next, or none
    bool askNextFriend();                             // false where nobody can be asked now
    void sendInvite(const std::string& friendID);

private:
    void socialCallback(const Json& result);
    void inviteSent(const std::string& friendID, const std::string& message, const Json& result);
    Social& social() const;

    SystemManager& _systemManager;
    SmartViralQueueController& _queue;
    Alive _alive;
};
