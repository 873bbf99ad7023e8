/*
 * Turns a wish to reach friends into a message on their network and the bookkeeping that follows
 * it. Sending starts by looking up the players, cutting their number and choosing ids and words;
 * then the service carries the letter or the invitation. When the service reports success,
 * statistics are told and the friends are locked before the caller hears the result. Asking for
 * lives with a posting takes the same way once the posting has answered.
 */
#include "social/FriendsController.h"

#include "core/Log.h"
#include "core/Once.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "framework/texts/LanguageManager.h"
#include "player/PlayerController.h"
#include "social/SocialPostings.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

// An invitation has no letter either, so the caller must tell it apart from the kinds that can't
// be sent.
static std::optional<MailType> mailTypeOf(RequestType type) {
    switch (type) {
    case RequestType::LIFE:
        return MailType::LIFE;
    case RequestType::LIFE_ASK:
        return MailType::ASK_LIFE;
    case RequestType::RESOURCE:
        return MailType::RESOURCE;
    case RequestType::RESOURCE_ASK:
        return MailType::ASK_RESOURCE;
    default:
        return std::nullopt;
    }
}

FriendsController::FriendsController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _players(*systemManager.getController<PlayerController>()),
      _queue(*systemManager.getController<SmartViralQueueController>()),
      _service(systemManager) {}

void FriendsController::sendSaying(std::string message, RequestType type, const IDs& friendIDs, Done done) {
    if (!done)
        done = [](bool) {};
    Users friends = _players.getUsersByIDs(friendIDs);
    // Of 70 friends the first 50 go on; the other 20 are neither told nor locked, so they can
    // still be asked later.
    friends.resize(std::min(friends.size(), SEND_REQUEST_MAX_COUNT));
    const std::optional<MailType> letter = mailTypeOf(type);
    // INVITE alone may pass without a letter. MOVES, for instance, ends here with false before a
    // network is asked.
    if (friends.empty() || (!letter && type != RequestType::INVITE)) {
        Log::warn(LOG, this, "nobody to send this to:", static_cast<int>(type));
        return done(false);
    }

    // Facebook has its own ids for requests.
    IDs recipients;
    const bool isFacebook = AppConfig::socialNetwork() == SocialNetwork::FB;
    for (const PlayerModel* user : friends)
        recipients.push_back(isFacebook && !user->socialTokenOrigin().empty() ? user->socialTokenOrigin()
                                                                              : user->socialID());
    // Chosen after the cut, because the words depend on how many friends are left.
    if (message.empty())
        message = usualMessage(type, friends);

    // The service may call this twice, first with none and later with a request that went out
    // after all. The late one is still reported and locks the friends, while once() keeps the
    // caller from hearing a second result.
    auto completed = [this, type, message,
                      done = once(std::move(done))](const std::optional<SentRequest>& request) {
        if (request) {
            report(type, *request, message);
            lockUsers(request->sent, type);
        }
        done(request.has_value());
    };
    // Letters go first. An invitation on WQ drops the recipients and the message, since the player
    // picks the friends there.
    if (letter)
        _service.sendRequest(recipients, *letter, message, completed);
    else if (AppConfig::socialNetwork() == SocialNetwork::WQ)
        _service.sendInviteWQ(completed);
    else
        _service.sendInvite(recipients, message, completed);
}

void FriendsController::askLifeFriendsAndShare(IDs friendIDs, Done done) {
    // The answer of the posting is ignored, so a cancelled one still leads to the request. The ids
    // are moved into the callback because they must last until then.
    _systemManager.getController<SocialPostings>()->doCustomPosting(
        "ask_life", Json::object(), _alive.guard([this, ids = std::move(friendIDs), done](const Json&) {
            send(RequestType::LIFE_ASK, ids, done);
        }));
}

std::string FriendsController::usualMessage(RequestType type, const Users& friends) const {
    const LanguageManager& texts = *_systemManager.languageManager();
    const std::string name = friends.size() == 1 ? friends.front()->firstName() : "";
    switch (type) {
    case RequestType::LIFE:
        return texts.get("post_send_life", {name});
    case RequestType::RESOURCE:
        return texts.get("post_send_coin");
    case RequestType::RESOURCE_ASK:
        return texts.get("post_ask_resource");
    case RequestType::LIFE_ASK: {
        // Several friends get the plural text. Where that is empty, the singular one is used with
        // an empty name.
        const std::string toMany = friends.size() == 1 ? "" : texts.getRange("post_ask_life_many");
        return toMany.empty() ? texts.getRange("post_ask_life", {name}) : toMany;
    }
    default:
        return texts.getRange("post_invite");
    }
}

void FriendsController::report(RequestType type, const SentRequest& request,
                               const std::string& message) const {
    // An empty list of invited friends counts as none here, so gifts and wishes fall back on the
    // ids as sent. An invitation without named friends leaves no trace in the statistics.
    const bool areNamed = request.invited && !request.invited->empty();
    const IDs& ids = areNamed ? *request.invited : request.sent;
    const std::string requestID = request.requestID.value_or("");
    if (type == RequestType::LIFE)
        Statistics::trackSendGift(ids, "LIFE", "life", 1);
    else if (type == RequestType::RESOURCE)
        Statistics::trackSendGift(ids, "VIRAL_RESOURCE",
                                  _systemManager.languageManager()->get("viral_resource"), 1);
    else if (type != RequestType::INVITE)
        Statistics::trackAskFor(ids, type == RequestType::LIFE_ASK ? "LIFE" : "RESOURCE", requestID);
    else if (areNamed)
        Statistics::trackInviteSent(ids, requestID, message);
}

// The ids may be those that the network uses for requests. They are looked up again so that the
// lock and the queue both get the socialID, which is what the locks are kept under.
void FriendsController::lockUsers(const IDs& ids, RequestType type) {
    IDs socialIDs;
    for (const PlayerModel* user : _players.getUsersByIDs(ids))
        socialIDs.push_back(user->socialID());
    if (socialIDs.empty())
        return;
    _systemManager.getController<LockController>()->lockUsersRequest(socialIDs, type);
    _queue.setUsersActivityDone(socialIDs, type);
}
