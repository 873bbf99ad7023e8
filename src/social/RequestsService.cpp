#include "social/RequestsService.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/StringUtil.h"
#include "framework/texts/LanguageManager.h"
#include "player/PlayerModel.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

void RequestsService::sendHeart(const PlayerModel& user, Done done) {
    const std::string message = _systemManager.languageManager()->get("post_send_life", {user.firstName()});
    sendLetter(user.socialID(), MailType::LIFE, RequestType::LIFE, message,
               [this, id = user.socialID(), done](bool isSent) {
                   done(isSent);
                   if (!isSent)
                       return;
                   Log::log(LOG, this, "RequestsService::sendHeart userToId " + id);
                   Statistics::trackSendGift({id}, "LIFE", "life", 1);
               });
}

void RequestsService::sendResource(const PlayerModel& user, Done done) {
    sendLetter(user.socialID(), MailType::RESOURCE, RequestType::RESOURCE, "Resource sending message",
               std::move(done));
}

void RequestsService::sendLetter(const std::string& id, MailType type, RequestType lock,
                                 const std::string& message, Done done) {
    _service.sendMultipleRequestOnly({id}, message, [=, this](const std::optional<SentRequest>& request) {
        if (!request)
            return done(false);
        Json letter = FriendsService::letter(request->sent, type);
        letter["from"] = "top_panel";
        _service.tellServer("mail/send", letter, *request, lockingAfterwards(id, lock, done));
    });
}

void RequestsService::sendInvite(const PlayerModel& user, Done done) {
    const std::string message = _systemManager.languageManager()->getRange("post_invite");
    _service.sendMultipleRequestOnly(
        {user.socialTokenOrigin()}, message, [=, this, id = user.socialID()](const auto& request) {
            if (!request)
                return done(false);
            const std::string invited = StringUtil::join(request->reached(), ",");
            const std::string requestID = request->requestID.value_or("");
            _service.tellServer("main/sendinvite", {{"user_to", invited}, {"soc_request_id", requestID}},
                                *request, lockingAfterwards(id, RequestType::INVITE, [=](bool isSent) {
                                    done(isSent);
                                    if (isSent)
                                        Statistics::trackInviteSent({invited}, requestID, message);
                                }));
        });
}

FriendsService::Done RequestsService::lockingAfterwards(const std::string& id, RequestType lock, Done done) {
    return [this, id, lock, done = std::move(done)](const std::optional<SentRequest>& request) {
        if (request)
            _systemManager.getController<LockController>()->lockUserRequest(id, lock);
        done(request.has_value());
    };
}
