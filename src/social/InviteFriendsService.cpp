/*
 * Keeps the last known state of the friends permission. A check updates it quietly, while asking
 * also loads the friends after a grant and then tells the caller and the listeners.
 */
#include "social/InviteFriendsService.h"

#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/utils/ObjectUtil.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

static constexpr const char* FRIENDS_PERMISSION = "user_friends";

void InviteFriendsService::checkPermissionForFriends() {
    // Other networks have no such permission, so it counts as granted at once.
    if (AppConfig::socialNetwork() != SocialNetwork::FB) {
        _isGranted = true;
        return;
    }
    Social& social = _systemManager.getController<MobileController>()->mobile().social();
    social.fbCheckPermission(FRIENDS_PERMISSION, _alive.guard([this](const Json& answer) {
        // An answer without "granted" leaves the earlier state as it was.
        if (answer.contains("granted"))
            _isGranted = ObjectUtil::isTrue(answer["granted"]);
    }));
}

void InviteFriendsService::askForPermisssionForFriends(std::function<void(bool)> callback) {
    Social& social = _systemManager.getController<MobileController>()->mobile().social();
    social.fbAskForPermission(FRIENDS_PERMISSION, _alive.guard([this, callback](const Json& answer) {
        if (!answer.contains("granted"))
            return callback(false);
        _isGranted = ObjectUtil::isTrue(answer["granted"]);
        if (!_isGranted)
            return callback(false);
        PlayerController* players = _systemManager.getController<PlayerController>();
        // The callback waits for the friends, and runs before the event goes out.
        players->updateFriendsInRuntime([players, callback] {
            callback(true);
            players->dispatch(UPDATE_PERMISSION_FRIEND);
        });
    }));
}
