/*
 * Sends requests in two steps: the social network delivers them, then the game server records
 * them. The network's answer is first brought into one form, and a failure there ends the way
 * before the server is told. The caller gets the request back if the last step succeeds, and none
 * otherwise. Letters and invitations differ in the server's method and its parameters.
 */
#include "social/FriendsService.h"

#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/utils/ObjectUtil.h"
#include "core/utils/StringUtil.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

// Whatever is not a list gives no ids, which read() takes for a failure when it concerns "sent".
static SentRequest::IDs toIDs(const Json& list) {
    SentRequest::IDs ids;
    if (list.is_array())
        for (const Json& id : list)
            ids.push_back(ObjectUtil::toText(id));
    return ids;
}

std::optional<SentRequest> SentRequest::read(const Json& answer) {
    SentRequest request{toIDs(ObjectUtil::valueOf(answer, "sent"))};
    const Json& failed = ObjectUtil::valueOf(answer, "failed");
    // An empty JSON string is not empty() for nlohmann, so "" needs its own comparison. With
    // "sent" holding 7, a "failed" of "" or [] passes, while one that names 12 makes the whole
    // request fail.
    if (request.sent.empty() || answer.contains("error") || (!failed.empty() && failed != ""))
        return std::nullopt;
    // Left unset when the network doesn't report it, so that reached() falls back on the ids as
    // sent.
    if (answer.contains("invited"))
        request.invited = toIDs(answer["invited"]);
    if (answer.contains("soc_request_id"))
        request.requestID = ObjectUtil::text(answer, "soc_request_id");
    return request;
}

Social& FriendsService::social() const {
    return _systemManager.getController<MobileController>()->mobile().social();
}

Json FriendsService::letter(const IDs& recipients, MailType type) {
    const bool isOfResource = type == MailType::RESOURCE || type == MailType::ASK_RESOURCE;
    // Recipients 7 and 12 become "7;12".
    return {{"user_to", StringUtil::join(recipients, ";")},
            {"type", static_cast<int>(type)},
            {"attach_id", isOfResource ? HeroTypes::VIRAL_RESOURCE_ID : 0},
            {"soc_request_id", 1}};
}

void FriendsService::sendRequest(const IDs& recipients, MailType type, const std::string& message,
                                 Done done) {
    // The letter is addressed to those whom the network reports as reached, which may be other ids
    // than the recipients passed in.
    auto record = [this, type, done = std::move(done)](const std::optional<SentRequest>& request) {
        if (!request)
            return done(request);
        tellServer("mail/send", letter(request->reached(), type), *request, done);
    };
    // WQ is not asked to deliver letters: the recipients count as sent, the message is unused and
    // the server is told at once.
    if (AppConfig::socialNetwork() == SocialNetwork::WQ)
        record(SentRequest{recipients});
    else
        sendMultipleRequestOnly(recipients, message, record);
}

void FriendsService::sendInvite(const IDs& recipients, const std::string& message, Done done) {
    sendMultipleRequestOnly(recipients, message, [this, done = std::move(done)](const auto& request) {
        request ? recordInvitation(*request, done) : done(request);
    });
}

void FriendsService::sendInviteWQ(Done done) {
    social().friendsInvite(Json::object(), _alive.guard([this, done = std::move(done)](const Json& answer) {
        // Here the answer itself is the list of chosen friends. An empty one means that nobody was
        // invited.
        const SentRequest request{toIDs(answer)};
        request.sent.empty() ? done(std::nullopt) : recordInvitation(request, done);
        dispatch(INVITE_SENT_EVENT, answer);
    }));
}

void FriendsService::recordInvitation(const SentRequest& request, const Done& done) {
    // A copy, because the request must reach the caller unchanged. Ids of known players are
    // replaced by their socialID, and unknown ones stay as they are.
    IDs socialIDs = request.sent;
    for (std::string& id : socialIDs)
        if (const PlayerModel* user = _systemManager.getController<PlayerController>()->getUserByID(id))
            id = user->socialID();
    Json parameters = {{"user_to", StringUtil::join(socialIDs, ";")},
                       {"user_to_social_id", StringUtil::join(request.reached(), ";")}};
    if (request.requestID)
        parameters["soc_request_id"] = *request.requestID;
    tellServer("main/sendinvite", parameters, request, done);
}

void FriendsService::sendMultipleRequestOnly(const IDs& recipients, const std::string& message, Done done) {
    social().friendsRequest(recipients, message,
                            _alive.guard([this, done = std::move(done)](const Json& answer) {
                                // The caller comes first, then the listeners of the event, who
                                // also hear of failed answers. The callback keeps its done after a
                                // call, so a late second answer can still be passed on.
                                done(SentRequest::read(answer));
                                dispatch(INVITE_SENT_EVENT, answer);
                            }));
}

void FriendsService::tellServer(const char* method, const Json& parameters, const SentRequest& request,
                                Done done) {
    // The request is captured by value, since the caller's own may be gone when the server
    // answers. If the server refuses, done gets none although the network has already told the
    // friends.
    _systemManager.getController<ServerConnection>()->apiRequest(
        method, parameters, _alive.guard([request, done = std::move(done)](const ServerAnswer& answer) {
            done(answer.ok() ? std::optional(request) : std::nullopt);
        }));
}
