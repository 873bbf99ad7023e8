#include "social/RequestsService.h"

#include "core/Log.h"
#include "core/SystemManager.h"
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
        _service.tellServer(
            "mail/send", letter, *request,
            lockingAfterwards(id, lock, [done](const auto& told) { done(told.has_value()); }));
    });
}

void RequestsService::sendInvite(const PlayerModel& user, Done done) {
    const std::string message = _systemManager.languageManager()->getRange("post_invite");
    auto track = [message, done = std::move(done)](const std::optional<SentRequest>& request) {
        done(request.has_value());
        if (request)
            Statistics::trackInviteSent(request->reached(), request->requestID.value_or(""), message);
    };
    _service.sendInvite({user.socialTokenOrigin()}, message,
                        lockingAfterwards(user.socialID(), RequestType::INVITE, std::move(track)));
}

FriendsService::Done RequestsService::lockingAfterwards(const std::string& id, RequestType lock,
                                                        FriendsService::Done done) {
    return [this, id, lock, done = std::move(done)](const std::optional<SentRequest>& request) {
        if (request)
            _systemManager.getController<LockController>()->lockUserRequest(id, lock);
        done(request);
    };
}
