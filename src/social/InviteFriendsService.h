// Facebook's permission to see the player's friends. A phone asks for it with the login, so there the buttons
// that lead here are never seen.
#pragma once

#include "platform/basics/Event.h"

class SystemManager;

class InviteFriendsService {
public:
    // Told on the PlayerController, when the friends have been loaded after a grant.
    static constexpr Event<> UPDATE_PERMISSION_FRIEND{"updatePermissionForFriends"};

    explicit InviteFriendsService(SystemManager& systemManager) : _systemManager(systemManager) {}

    bool isPermissionForFriends() const { return _isGranted; }
    void checkPermissionForFriends();
    // Calls back once: true when it is granted and the friends are there.
    void askForPermisssionForFriends(std::function<void(bool isGranted)> callback);

private:
    SystemManager& _systemManager;
    bool _isGranted = false;
    Alive _alive;
};
