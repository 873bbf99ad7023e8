/*
 * Decides whether help from a friend is offered, picks the friend and sends the request. A friend
 * who plays gets a posting, another one an invitation through the social network; both answers end
 * in answered(), which judges them, updates the queues of friends and calls back. The picked
 * friend is remembered by ID between friendToAsk() and that answer. Whether the server has enabled
 * the feature is kept apart and isn't part of isHelpOffered().
 */
#include "features/results/AskMovesModel.h"

#include "core/SystemManager.h"
#include "core/config/Device.h"
#include "core/utils/ObjectUtil.h"
#include "framework/texts/LanguageManager.h"
#include "game/GameController.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "services/MobileController.h"
#include "social/SmartViralQueueController.h"
#include "social/SocialPostings.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

using ObjectUtil::getValueByKeys;

AskMovesModel::AskMovesModel(SystemManager& systemManager) : _systemManager(systemManager) {
    static constexpr Event<Json> STROKES_CHANGE{"strokes_change"};
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("strokes", STROKES_CHANGE);
    _strokesListener = server.on(STROKES_CHANGE, [this](const Json& value) {
        // A null value leaves the last setting as it was; anything whose text isn't "1" switches
        // the feature off.
        if (!value.is_null())
            _isAskMovesEnabled = ObjectUtil::toText(value) == "1";
    });
}

bool AskMovesModel::isHelpOffered() const {
    Mobile& mobile = _systemManager.getController<MobileController>()->mobile();
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    // Each of these rules the offer out by itself: no social login, the VK network, a player who
    // has paid real money, or a friend already asked. The flag isAskedFriend is only read here, so
    // it has to be set elsewhere.
    if (!mobile.isInSocialNetwork() || mobile.socialManager().socialNetwork() == SocialNetwork::VK ||
        player.hasRealCashPayment() || _systemManager.getController<GameController>()->isAskedFriend)
        return false;
    // After all that, the offline save must also hold a true value for this request.
    const Json& save = _systemManager.getController<ServerConnection>()->gameServerManager().getOfflineSave();
    return ObjectUtil::isTrue(getValueByKeys(save, {saveSections::PREFAIL_REQUEST}));
}

const PlayerModel* AskMovesModel::friendToAsk() {
    const PlayerController& players = *_systemManager.getController<PlayerController>();
    // The ID is kept instead of a pointer, so a friend who can no longer be found gives null here
    // and a new one is picked.
    if (const PlayerModel* held = _friendID.empty() ? nullptr : players.getFriendModelBySocialID(_friendID))
        return held;
    const auto& friends = players.sortedFriendsPlayerModelVec();
    if (friends.empty())
        return nullptr;
    // Remembered so that repeated calls name the same friend even if the list is sorted anew in
    // between.
    _friendID = friends.front()->socialID();
    return &*friends.front();
}

// Whoever doesn't play yet is asked by the network itself.
void AskMovesModel::askMoves(const PlayerModel& user, std::function<void(bool)> done) {
    auto& postings = *_systemManager.getController<SocialPostings>();
    // Copied, because the answer may come when the player model is no longer there.
    const std::string id = user.socialID();
    if (user.isInGame)
        return postings.doCustomPosting("ask_moves", {{"recipient", id}},
                                        _alive.guard([this, id, done = std::move(done)](const Json& result) {
                                            answered(id, result, done);
                                            Statistics::trackPostSent(result);
                                        }));
    Social& social = _systemManager.getController<MobileController>()->mobile().social();
    // The network is addressed with the friend's token, while the queues go by the social ID; that
    // is why the ID travels along in the callback.
    social.friendsRequest({user.socialTokenOrigin()},
                          _systemManager.languageManager()->get("fb_og_post_desc_bonusmoves_fromfriend"),
                          _alive.guard([this, id, done = std::move(done)](const Json& result) {
                              // Only the statistics depend on the list of invited friends, and
                              // they take its first entry. The answer is judged below in either
                              // case.
                              if (const Json& invited = getValueByKeys(result, {"invited"});
                                  invited.is_array() && !invited.empty())
                                  Statistics::trackAskFor(
                                      {ObjectUtil::toText(invited[0])}, "EXTRA_MOVE",
                                      ObjectUtil::toText(getValueByKeys(result, {"soc_request_id"})));
                              answered(id, result, done);
                          }));
}

void AskMovesModel::answered(const std::string& userID, const Json& result,
                             const std::function<void(bool)>& done) {
    auto& queue = *_systemManager.getController<SmartViralQueueController>();
    const Json& failed = getValueByKeys(result, {"failed"}); // a list of ids, or one text of them
    // A null or an empty list means no failure. The comparison with "" is needed as well, because
    // empty() is false for any JSON text, even one without characters. So [] and "" pass, while
    // ["17"] and "17" count as failed.
    const bool hasFailed = result.contains("error") || (!failed.empty() && failed != "");
    // Only a phone's network tells who was reached.
    const bool isUnconfirmed =
        Device::isMobile() && !result.is_null() && getValueByKeys(result, {"sent"}).is_null();
    const bool isSent = !hasFailed && !isUnconfirmed;
    // Forgotten after a failure too, so the next friendToAsk() starts from the top of the sorted
    // list.
    _friendID.clear();
    if (isSent)
        queue.setUserActivityDone(userID, RequestType::MOVE_ASK);
    else
        queue.skipUserFromQueues(userID);
    // Comes last, so a callback that asks for the next friend at once finds the ID cleared and the
    // queues up to date.
    done(isSent);
}
