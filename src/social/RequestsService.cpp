/*
 * Sends a letter in two steps: first the network delivers the request, then the game server is
 * told of it. The friend is locked only when the second step has succeeded too, and failure of
 * either step reaches the caller as false.
 */
#include "social/RequestsService.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/texts/LanguageManager.h"
#include "player/PlayerModel.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

void RequestsService::sendHeart(const PlayerModel& user, Done done) {
    const std::string message = _systemManager.languageManager()->get("post_send_life", {user.firstName()});
    // Noted before sending, so that isHeartOnItsWay is true until the answer comes.
    _hearts.insert(user.socialID());
    sendLetter(user.socialID(), MailType::LIFE, RequestType::LIFE, message,
               [this, id = user.socialID(), done](bool isSent) {
                   // Erased before done is called, so a caller who asks isHeartOnItsWay from there
                   // already gets false.
                   _hearts.erase(id);
                   done(isSent);
                   if (!isSent)
                       return;
                   Log::log(LOG, this, "RequestsService::sendHeart userToId " + id);
                   Statistics::trackSendGift({id}, "LIFE", "life", 1);
               });
}

void RequestsService::sendLetter(const std::string& id, MailType type, RequestType lock,
                                 const std::string& message, Done done) {
    _service.sendMultipleRequestOnly({id}, message, [=, this](const std::optional<SentRequest>& request) {
        // Nothing was sent, so the server isn't told and no lock is set.
        if (!request)
            return done(false);
        Json letter = FriendsService::letter(request->sent, type);
        letter["from"] = "top_panel";
        _service.tellServer("mail/send", letter, *request, lockingAfterwards(id, lock, done));
    });
}

FriendsService::Done RequestsService::lockingAfterwards(const std::string& id, RequestType lock, Done done) {
    return [this, id, lock, done = std::move(done)](const std::optional<SentRequest>& request) {
        // An empty request means failure; the friend then stays free to be asked again.
        if (request)
            _systemManager.getController<LockController>()->lockUserRequest(id, lock);
        done(request.has_value());
    };
}
