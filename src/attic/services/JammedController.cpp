/*
 * Keeps a list of the friends who have stayed away too long and sends them help. The list is built
 * at construction and again whenever friends' data arrives or the login completes. Help takes two
 * steps: a request through the network, then a letter to the game server for those whom the
 * request was sent to. UPDATE_JAMMED follows a rebuilt list as well as the server's answer.
 */
#include "attic/services/JammedController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

JammedController::JammedController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _players(*systemManager.getController<PlayerController>()),
      _dataListener(
          _players.on(PlayerController::FRIENDS_DATA_UPDATED_FROM_GAME_SERVER, [this] { initJammedList(); })),
      _authListener(_players.on(PlayerController::AUTH_COMPLETE, [this] { initJammedList(); })) {
    // The listeners hear only of later events, so friends who are known already are gathered here.
    initJammedList();
}

void JammedController::initJammedList() {
    constexpr int LONGEST_DAYS = 2;
    _jammed.clear();
    // The limit itself does not count: 2 days away leaves a friend out, 3 takes him in.
    for (const auto& user : _players.friendPlayerModelVec())
        if (user->daysAfterLastVisit() > LONGEST_DAYS) {
            user->isJammed = true;
            _jammed.push_back(user.get());
        }
    dispatch(UPDATE_JAMMED);
}

PlayerModel* JammedController::getJammedFriendByID(const std::string& id) const {
    const auto found = std::ranges::find(_jammed, id, &PlayerModel::socialID);
    return found == _jammed.end() ? nullptr : *found;
}

void JammedController::sendHelp(const std::string& id) {
    Log::log(LOG, this, "send help  = " + id);
    PlayerModel* user = getJammedFriendByID(id);
    // Somebody outside the list, or with help already counted, gets nothing, and no event is
    // dispatched.
    if (!user || user->jammedHelp >= 1)
        return;
    Social& social = _systemManager.getController<MobileController>()->mobile().social();
    social.friendsRequest({id}, "help friend", _alive.guard([this, user](const Json& answer) {
        Log::log(LOG, this, "JammedController.social_sendHelpHandler " + toText(answer));
        if (const auto request = SentRequest::read(answer))
            sendHelpUsers(*user, *request);
    }));
}

void JammedController::sendHelpUsers(PlayerModel& user, const SentRequest& request) {
    Log::log(LOG, this, "JammedController.sendHelpUsers");
    auto answered = [this, &user](const ServerAnswer& answer) {
        Log::log(LOG, this, "sendHelpUpdate " + toText(answer.data));
        if (answer.data.contains("already_get_help"))
            Log::log(LOG, this, "already help");
        // Only the mark on the friend is cleared; the list keeps him until it is next built.
        if (answer.ok())
            user.isJammed = false;
        dispatch(UPDATE_JAMMED);
    };
    _systemManager.getController<ServerConnection>()->apiRequest(
        "mail/send", FriendsService::letter(request.sent, MailType::JAMMED_HELP), _alive.guard(answered));
}
