/*
 * Earns another turn of the wheel in three ways: a watched video, a question to a friend, or an
 * invitation. The video ends in the model's own roll for videos, and both friend ways end in
 * onRollWheelByFriend(), which tells the listeners and then has the model roll. The friends' queue
 * decides who is asked next, and each outcome is written back to it so that the next call finds
 * somebody else. Results arrive in callbacks long after the methods have returned.
 */
#include "features/wheel/ExtraSpins.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "core/utils/StringUtil.h"
#include "framework/texts/LanguageManager.h"
#include "game/VideoAdsController.h"
#include "player/PlayerModel.h"
#include "services/MobileController.h"
#include "shop/WheelModel.h"
#include "social/SmartViralQueueController.h"
#include "social/SocialPostings.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

ExtraSpins::ExtraSpins(SystemManager& systemManager)
    : _systemManager(systemManager),
      _queue(*systemManager.getController<SmartViralQueueController>()),
      _model(*systemManager.getModel<WheelModel>()),
      _friends(systemManager) {}

Social& ExtraSpins::social() const {
    return _systemManager.getController<MobileController>()->mobile().social();
}

// ---- For a video

bool ExtraSpins::checkAvailableVideo() const {
    return _systemManager.getController<VideoAdsController>()->checkAvailableVideo();
}

// The turn is earned in the callback, not by the call. Listeners hear of it before the model is
// told to roll.
void ExtraSpins::showVideoAds() {
    _systemManager.getController<VideoAdsController>()->showVideo(_alive.guard([this] {
        dispatch(ROLL_WHEEL_BY_VIDEO_ADS);
        _model.rollWheelForVideoAds();
    }));
}

// ---- For a friend

PlayerModel* ExtraSpins::getFriendPlayerModelForSpin() const {
    return _queue.getNextUser(RequestType::SPIN_ASK);
}

// A friend who plays gets a posting, any other a request.
bool ExtraSpins::askNextFriend() {
    const PlayerModel* next = getFriendPlayerModelForSpin();
    // A second question isn't started while the social API is still busy with one.
    if (!next || social().isApiInProcess())
        return false;
    // The ID is taken now, so the answer is booked to the friend who was asked, whoever is next in
    // the queue by then.
    auto posted = _alive.guard([this, id = next->socialID()](const Json& result) {
        socialCallback(id, result);
        Statistics::trackPostSent(result);
    });
    // Only the posting is tracked as a post. The request brings its own callback, which leaves
    // that statistic alone.
    if (next->isInGame)
        _systemManager.getController<SocialPostings>()->postAskSpin(next->firstName(), next->socialID(),
                                                                    posted);
    else
        sendFbInvite(*next, _systemManager.languageManager()->get("fb_og_post_desc_ask_friend_whee",
                                                                  {next->firstName()}));
    // True means only that the question is on its way. Whether it earns a turn is decided in
    // socialCallback().
    return true;
}

void ExtraSpins::sendFbInvite(const PlayerModel& user, const std::string& message) {
    social().friendsRequest(
        {user.socialTokenOrigin()}, message,
        _alive.guard([this, id = user.socialID()](const Json& result) { socialCallback(id, result); }));
}

// A request that seemed lost may turn out to have been sent when another friend is next already.
void ExtraSpins::socialCallback(const std::string& friendID, const Json& result) {
    // All three must hold: {"sent": [5], "failed": []} counts as sent, but the same answer with 7
    // in "failed", or with an "error" beside it, doesn't.
    const bool isSent =
        result.contains("sent") && !result.contains("error") && ObjectUtil::valueOf(result, "failed").empty();
    if (isSent) {
        _queue.setUserActivityDone(friendID, RequestType::SPIN_ASK);
        onRollWheelByFriend();
    } else {
        skipCurrentUser(friendID);
        // Only a wheel that still waits for this answer becomes ready again. A late failure must
        // not end a turn that is being drawn or is turning by now.
        if (_model.state() == WheelState::EARNING)
            _model.setState(WheelState::READY);
        dispatch(CHANGE_INVITE_FRIEND);
    }
}

// The friend isn't locked, and may be asked again after all others.
void ExtraSpins::skipCurrentUser(const std::string& friendID) {
    _queue.skipUserFromQueues(friendID);
}

void ExtraSpins::onRollWheelByFriend() {
    dispatch(ROLL_WHEEL_BY_FRIEND);
    _model.rollWheel();
}

// Whoever was invited earns the turn, whatever the server says of it.
void ExtraSpins::sendInvite(const std::string& friendID) {
    const std::string message = _systemManager.languageManager()->getRange("post_invite");
    _friends.sendMultipleRequestOnly({friendID}, message, [=, this](const std::optional<SentRequest>& sent) {
        // Without a sent request there is no turn, and the server isn't told.
        if (!sent)
            return;
        const std::string requestID = sent->requestID.value_or("");
        // Several recipients become one text: 12 and 34 are sent as "12;34".
        const Json invitation = {{"user_to", StringUtil::join(sent->sent, ";")},
                                 {"soc_request_id", requestID}};
        _friends.tellServer("main/sendinvite", invitation, *sent, [=, this](const auto&) {
            onRollWheelByFriend();
            Statistics::trackInviteSent({friendID}, requestID, message);
            // Invitations are marked under their own type, apart from the questions for a spin.
            _queue.setUserActivityDone(friendID, RequestType::INVITE);
        });
    });
}
