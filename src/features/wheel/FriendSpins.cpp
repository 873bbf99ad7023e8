/*
 * Asks or invites a friend and reports the outcome by events alone: it never touches the wheel, so
 * a listener has to start the turn. A question goes to the friend whom the queue names next, and
 * an invitation to the friend whom the caller names. Both go out through the social network and
 * are answered in guarded callbacks. An invitation takes one step more, as the game's server is
 * told of it before the turn counts as earned.
 */
#include "features/wheel/FriendSpins.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/texts/LanguageManager.h"
#include "player/PlayerModel.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"
#include "social/SmartViralQueueController.h"
#include "social/SocialPostings.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

FriendSpins::FriendSpins(SystemManager& systemManager)
    : _systemManager(systemManager),
      _queue(*systemManager.getController<SmartViralQueueController>()) {}

Social& FriendSpins::social() const {
    return _systemManager.getController<MobileController>()->mobile().social();
}

PlayerModel* FriendSpins::getFriendPlayerModelForSpin() const {
    return _queue.getNextUser(RequestType::SPIN_ASK);
}

// A friend who plays gets a posting, any other a request.
bool FriendSpins::askNextFriend() {
    const PlayerModel* next = getFriendPlayerModelForSpin();
    // Nothing is sent, and no event follows, when the queue is empty or the social API is busy.
    if (!next || social().isApiInProcess())
        return false;
    if (next->isInGame)
        _systemManager.getController<SocialPostings>()->postAskSpin(next->firstName(), next->socialID(),
                                                                    _alive.guard([this](const Json& result) {
                                                                        // The outcome is settled first, and then the posting
                                                                        // is tracked. The request below has no such
                                                                        // tracking.
                                                                        socialCallback(result);
                                                                        Statistics::trackPostSent(result);
                                                                    }));
    else
        social().friendsRequest(
            {next->socialTokenOrigin()},
            _systemManager.languageManager()->get("fb_og_post_desc_ask_friend_whee", {next->firstName()}),
            _alive.guard([this](const Json& result) { socialCallback(result); }));
    return true;
}

void FriendSpins::socialCallback(const Json& result) {
    // A partial success is a failure here: one ID in "sent" and another in "failed" earns nothing.
    const bool isSent =
        result.contains("sent") && !result.contains("error") && ObjectUtil::valueOf(result, "failed").empty();
    if (const PlayerModel* asked = getFriendPlayerModelForSpin()) {
        if (isSent)
            _queue.setUserActivityDone(asked->socialID(), RequestType::SPIN_ASK);
        else
            _queue.skipUserFromQueues(asked->socialID());
    }
    // Exactly one of the two events follows each answer, even if the queue has nobody left to
    // mark.
    dispatch(isSent ? ROLL_WHEEL_BY_FRIEND : CHANGE_INVITE_FRIEND);
}

void FriendSpins::sendInvite(const std::string& friendID) {
    const std::string message = _systemManager.languageManager()->getRange("post_invite");
    social().friendsRequest({friendID}, message, _alive.guard([=, this](const Json& result) {
        inviteSent(friendID, message, result);
    }));
}

void FriendSpins::inviteSent(const std::string& friendID, const std::string& message, const Json& result) {
    std::string recipients;
    // The separator is put before each ID but the first, so 12 and 34 give "12;34", and a single
    // 12 stays "12".
    for (const Json& id : ObjectUtil::valueOf(result, "sent"))
        recipients += (recipients.empty() ? "" : ";") + ObjectUtil::toText(id);
    // Nobody was reached, perhaps because the player cancelled: the server isn't told and no turn
    // is earned.
    if (recipients.empty())
        return;
    const std::string requestID = ObjectUtil::text(result, "soc_request_id");
    _systemManager.getController<ServerConnection>()->apiRequest(
        "main/sendinvite", {{"user_to", recipients}, {"soc_request_id", requestID}},
        _alive.guard([=, this](const ServerAnswer&) {
            // This waits for the server's answer but doesn't look into it, so an answer of any
            // content earns the turn.
            dispatch(ROLL_WHEEL_BY_FRIEND);
            Statistics::trackInviteSent({friendID}, requestID, message);
            _queue.setUserActivityDone(friendID, RequestType::INVITE);
        }));
}
