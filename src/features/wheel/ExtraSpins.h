// Another turn of the wheel for watching a video, or for asking or inviting a friend. The wheel's dialog
// offers only the video so far.
#pragma once

#include "social/FriendsService.h"

class PlayerModel;
class SmartViralQueueController;
class Social;
class SystemManager;
class WheelModel;

class ExtraSpins : public EventDispatcher {
public:
    // A turn was earned. The server is asked for its prize next, whether the wheel is shown or not.
    static constexpr Event<> ROLL_WHEEL_BY_VIDEO_ADS{"rollWheelByVideoAds"},
        ROLL_WHEEL_BY_FRIEND{"rollWheelByFriend"};
    static constexpr Event<> CHANGE_INVITE_FRIEND{"changeInviteFriend"}; // this friend could not be asked

    // The friends' queue and the wheel must be registered before.
    explicit ExtraSpins(SystemManager& systemManager);

    bool checkAvailableVideo() const;
    void showVideoAds();

    PlayerModel* getFriendPlayerModelForSpin() const; // who is to be asked next, or none
    bool askNextFriend();                             // false where nobody can be asked now
    void sendInvite(const std::string& friendID);

private:
    void sendFbInvite(const PlayerModel& user, const std::string& message);
    void socialCallback(const std::string& friendID, const Json& result);
    void skipCurrentUser(const std::string& friendID);
    void onRollWheelByFriend();
    Social& social() const;

    SystemManager& _systemManager;
    SmartViralQueueController& _queue;
    WheelModel& _model;
    FriendsService _friends;
    Alive _alive;
};
